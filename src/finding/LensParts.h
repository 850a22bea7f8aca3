// What can be said of a lens of each kind.
#pragma once

#include <span>

#include "base/TextId.h"
#include "fills/Lens.h"

namespace finding {

struct LensParts {
  fills::LensKind kind;
  TextId name;
  /// Of the amount; equal for those without one.
  int least;
  int most;
  bool hasFirst;
  bool hasSecond;

  bool hasRate() const { return least != most; }
};

/// In the order of lists and of criteria files.
std::span<const LensParts> lensParts();
const LensParts& partsOf(fills::LensKind kind);

}  // namespace finding
