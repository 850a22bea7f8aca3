// The outlines of simple shapes.
#pragma once

#include "geometry/Path.h"

namespace geometry {

/// From the bottom left corner, counter-clockwise.
Path rectangle(const Rect& box);
/// From the rightmost point, counter-clockwise.
Path ellipse(const Rect& box);

}  // namespace geometry
