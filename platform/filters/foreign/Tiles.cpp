#include "filters/foreign/Tiles.h"

#include <cmath>

namespace foreign {

bool forEachTile(const geometry::Box& area, RealPoint size, const Matrix& toPage,
                 const std::function<void(const Matrix& tileToPage)>& draw) {
  constexpr double most = 5000;
  if (!(size.x > 0) || !(size.y > 0) || !toPage.isInvertible() || area.isEmpty()) return false;
  const Matrix back = toPage.inverted();
  geometry::Box tiles;
  for (const RealPoint corner : {RealPoint{area.left, area.bottom},
                                 {area.right, area.bottom},
                                 {area.right, area.top},
                                 {area.left, area.top}}) {
    const RealPoint p = back.map(corner);
    tiles.include(RealPoint{p.x / size.x, p.y / size.y});
  }
  // Edges that meet need no further tile.
  constexpr double slack = 1e-3;
  const double left = std::floor(tiles.left + slack), right = std::ceil(tiles.right - slack);
  const double bottom = std::floor(tiles.bottom + slack), top = std::ceil(tiles.top - slack);
  if (!((right - left) * (top - bottom) <= most)) return false;
  for (double y = bottom; y < top; ++y) {
    for (double x = left; x < right; ++x) {
      draw(then(Matrix::translation(x * size.x, y * size.y), toPage));
    }
  }
  return true;
}

}  // namespace foreign
