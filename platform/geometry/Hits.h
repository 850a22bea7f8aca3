// What lies under a point or in a rectangle.
#pragma once

#include <optional>

#include "geometry/Segment.h"

namespace geometry {

/// Open subpaths are filled as if a line closed them.
bool isInFill(const Path& path, RealPoint point, FillRule rule = FillRule::evenOdd);

/// The rectangle touches the path's line, borders included.
bool touchesOutline(const Path& path, const Rect& rect);
/// The rectangle touches the filled area or its border.
bool touchesFill(const Path& path, const Rect& rect, FillRule rule = FillRule::evenOdd);

/// A place on a path: a parameter on the segment that ends at point `last`.
struct PathPlace {
  std::size_t last = 0;
  double t = 0;
  RealPoint point;
  double distance = 0;
};

/// The place of the path nearest to a point; none when nothing lies within the given distance. With
/// a matrix both are measured where that takes the path, however unevenly it stretches it.
std::optional<PathPlace> nearestPlace(const Path& path, RealPoint point, double within = HUGE_VAL,
                                      const Matrix& placement = {});

}  // namespace geometry
