// Ways on the page without their length.
#pragma once

#include <cmath>

#include "base/Geometry.h"

/// None for a way that leads nowhere.
inline RealPoint unit(RealPoint way) {
  const double size = length(way);
  return size > 0 ? way * (1 / size) : RealPoint{};
}
/// The same, for who needs one in any case.
inline RealPoint unitOrRight(RealPoint way) {
  const RealPoint one = unit(way);
  return one == RealPoint() ? RealPoint{1, 0} : one;
}

/// Whether a way leads along an axis, to either end. One that leads nowhere does.
inline bool isAlong(RealPoint way, RealPoint axis) {
  return std::abs(cross(way, axis)) <= 1e-3 * length(way) * length(axis);
}

inline RealPoint turnedLeft(RealPoint way) {
  return {-way.y, way.x};
}
