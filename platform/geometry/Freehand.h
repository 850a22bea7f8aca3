// A line drawn by hand, as few curves that keep close to it.
#pragma once

#include <span>

#include "geometry/Path.h"

namespace geometry {

/// Stays within the tolerance of the points. Sharp turns become corners, all else runs smoothly. An
/// end near to the beginning does not close the path by itself.
Path freehand(std::span<const RealPoint> points, double tolerance, bool isClosed = false);

}  // namespace geometry
