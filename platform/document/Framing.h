// Bends that fit what lies in a box into a frame.
#pragma once

#include "document/Effect.h"

namespace document {

class Framing {
 public:
  virtual ~Framing() = default;
  /// The same frame, filled by what lies in `now` as it was by what lay in `before`: a text that
  /// gets other words.
  virtual EffectPtr filledBy(const Rect& now, const Rect& before) const = 0;
};

}  // namespace document
