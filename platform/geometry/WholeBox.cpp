/*
 * Compares the points themselves and not the area, so a box with further nodes along its sides is
 * not recognised.
 */
#include "geometry/WholeBox.h"

#include <algorithm>

namespace geometry {

bool isBox(const Path& path, const Rect& box) {
  constexpr std::size_t corners = 4;
  const std::size_t count = path.points.size();
  if (count < corners || count > corners + 1 || path.pointBox() != box) return false;
  for (std::size_t i = 0; i < count; ++i) {
    const Point here = path.points[i], next = path.points[(i + 1) % corners];
    const bool isCorner =
        (here.x == box.left || here.x == box.right) && (here.y == box.bottom || here.y == box.top);
    // Exactly one coordinate may change: a diagonal changes both, a repeated corner neither.
    const bool goesAlongSide = (here.x == next.x) != (here.y == next.y);
    if (path.types[i].isControl() || !isCorner || (i < corners && !goesAlongSide)) return false;
  }
  return true;
}

}  // namespace geometry
