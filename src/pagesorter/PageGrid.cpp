/*
 * Turns page indexes, counted from 0, into places in pixels and back. Everything follows from the
 * count, columns and heights that in sets, so a new width or number of pages needs a new grid.
 */
#include "module/pagesorter/PageGrid.h"

#include <algorithm>

namespace {

constexpr int columnWidth = PageGrid::side + PageGrid::gapAcross;
constexpr int linesOfName = 3;

}  // namespace

PageGrid PageGrid::in(int width, int count, int imageHeight, int lineHeight) {
  return {.count = count,
          .columns = std::max((width - margin) / columnWidth, 1),
          .imageHeight = imageHeight,
          .nameHeight = linesOfName * lineHeight};
}

int PageGrid::height() const {
  // Rounds up: 7 pages in 3 columns take 9 / 3 = 3 rows.
  return (count + columns - 1) / columns * rowHeight() + margin;
}

PixelPoint PageGrid::corner(int page) const {
  return {page % columns * columnWidth + margin, page / columns * rowHeight() + margin};
}

int PageGrid::rowAt(int y) const {
  // Half of gapDown is added so that rows part in the middle of the space between them.
  return std::max(y - margin + gapDown / 2, 0) / rowHeight();
}

std::optional<int> PageGrid::at(PixelPoint place) const {
  const int column = std::max(place.x - margin, 0) / columnWidth;
  const int page = rowAt(place.y) * columns + column;
  // Without the test of the column, a place right of the last column would hit the next row's
  // first page.
  return column < columns && page < count ? std::optional(page) : std::nullopt;
}

std::optional<PageGrid::Gap> PageGrid::gapAt(PixelPoint place) const {
  if (count == 0) return std::nullopt;
  // The nearest gap: the middle of a page parts them.
  const int column = std::max(place.x - margin + columnWidth / 2, 0) / columnWidth;
  const int row = rowAt(place.y);
  // With 3 columns, a place beyond the third page of the first row gives {2, false}, not {3,
  // true}, so the mark stays in that row.
  const Gap gap =
      column >= columns ? Gap{(row + 1) * columns - 1, false} : Gap{row * columns + column, true};
  return gap.page < count ? gap : Gap{count - 1, false};
}
