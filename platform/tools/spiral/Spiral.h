// The outline of spirals.
#pragma once

#include "geometry/Path.h"

namespace tools {

struct Spiral {
  double turns = 4;
  /// By how many per cent each turn is farther from the next one; 0 keeps them all alike.
  double growth = 0;
};

/// Ends at the right side of a box whose lower left corner lies at the origin, and begins in its
/// middle.
geometry::Path outlineOf(const Spiral& spiral, std::int32_t width, std::int32_t height);

}  // namespace tools
