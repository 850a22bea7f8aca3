#include "filters/foreign/Tiles.h"

#include <cmath>

#include "filters/foreign/Mapping.h"

namespace foreign {

bool forEachTile(const geometry::Box& area, RealPoint size, const Matrix& toPage,
                 const std::function<void(const Matrix& tileToPage)>& draw) {
  constexpr double most = 5000;
  if (!(size.x > 0) || !(size.y > 0) || !toPage.isInvertible() || area.isEmpty()) return false;
  const geometry::Box tiles =
      mapped(area, then(toPage.inverted(), Matrix::scaling(1 / size.x, 1 / size.y)));
  // Edges that meet need no further tile.
  constexpr double slack = 1e-3;
  const double left = std::floor(tiles.left + slack), right = std::ceil(tiles.right - slack);
  const double bottom = std::floor(tiles.bottom + slack), top = std::ceil(tiles.top - slack);
  const double columns = right - left, rows = top - bottom;
  if (!(columns <= most && rows <= most && columns * rows <= most)) return false;
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column) {
      draw(then(Matrix::translation((left + column) * size.x, (bottom + row) * size.y), toPage));
    }
  }
  return true;
}

}  // namespace foreign
