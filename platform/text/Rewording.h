// What was said anew between two versions of a story, however they look.
#pragma once

#include "text/Story.h"

namespace text {

/// Characters of the old version, and those of the new one in their place.
struct Rewording {
  Range replaced;
  Range inserted;

  /// Both versions say the same.
  bool isEmpty() const { return replaced.isEmpty() && inserted.isEmpty(); }
};

/// Quick for versions that came from one another.
Rewording rewording(const Story& before, const Story& after);

}  // namespace text
