// Shapes that several tests need.
#pragma once

#include "geometry/Path.h"

namespace shapes {

inline geometry::Path rectangle(std::int32_t left, std::int32_t bottom, std::int32_t right,
                                std::int32_t top) {
  geometry::Path path;
  path.moveTo({left, bottom});
  path.lineTo({right, bottom});
  path.lineTo({right, top});
  path.lineTo({left, top});
  path.close();
  return path;
}

/// Four curves, counter-clockwise.
inline geometry::Path circle(Point centre, std::int32_t radius) {
  const auto at = [&](double x, double y) {
    return rounded(RealPoint(centre) + RealPoint{x, y} * radius);
  };
  constexpr double k = 0.5522847498;
  geometry::Path path;
  path.moveTo(at(1, 0));
  path.curveTo(at(1, k), at(k, 1), at(0, 1));
  path.curveTo(at(-k, 1), at(-1, k), at(-1, 0));
  path.curveTo(at(-1, -k), at(-k, -1), at(0, -1));
  path.curveTo(at(k, -1), at(1, -k), at(1, 0));
  path.close();
  return path;
}

}  // namespace shapes
