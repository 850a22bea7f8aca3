/*
 * Turns boxes placed freely on a page into an HTML table. Grid cuts the page at the edges of the
 * boxes, gives the cells to the boxes and joins what is left into free blocks, until no cell is
 * without an owner. Blocks are numbered: those below placed() are the places in the caller's
 * order, the later ones are free. freeAreas() returns the free ones in pixels, and tableMarkup()
 * writes both kinds as cells that span rows and columns.
 */
#include "module/web/TableLayout.h"

#include <algorithm>

namespace web {

namespace {

/// The bands between all edges, and what lies in each cell of them.
class Grid {
 public:
  static constexpr int nothing = -1;

  /// A row begins at each of `tops`, too.
  Grid(PixelSize page, const std::vector<TablePlace>& places, const std::vector<int>& tops = {})
      : columns_(edges(page.width, places, &PixelRect::left, &PixelRect::right, {})),
        rows_(edges(page.height, places, &PixelRect::top, &PixelRect::bottom, tops)),
        owners_(columnCount() * rowCount(), nothing) {
    // The order matters. Places come first, so that a block has the number of its place; they grow
    // once the others have their cells, so none grows over another; free blocks take what remains.
    for (const auto& [box, mayGrow] : places) {
      take({index(columns_, box.left), index(rows_, box.top), index(columns_, box.right),
            index(rows_, box.bottom)});
    }
    placed_ = blocks_.size();
    for (std::size_t i = 0; i < placed_; ++i)
      if (places[i].mayGrow) grow(i);
    takeFree();
  }

  /// In cells; the first ones are those of the places.
  const std::vector<PixelRect>& blocks() const { return blocks_; }
  std::size_t placed() const { return placed_; }
  PixelRect pixelsOf(const PixelRect& block) const {
    return {columns_[std::size_t(block.left)], rows_[std::size_t(block.top)],
            columns_[std::size_t(block.right)], rows_[std::size_t(block.bottom)]};
  }

  std::size_t columnCount() const { return columns_.size() - 1; }
  std::size_t rowCount() const { return rows_.size() - 1; }
  int width(std::size_t column) const { return columns_[column + 1] - columns_[column]; }
  int top(std::size_t row) const { return rows_[row]; }
  int height(std::size_t row) const { return rows_[row + 1] - rows_[row]; }
  int owner(std::size_t column, std::size_t row) const {
    return owners_[row * columnCount() + column];
  }

 private:
  // 0 and the end are in the list even without places, so the bands cover the page. A width of 100
  // with a box from 20 to 60 gives 0, 20, 60, 100: three columns. What sticks out is cut at the
  // page.
  static std::vector<int> edges(int end, const std::vector<TablePlace>& places,
                                int PixelRect::*from, int PixelRect::*to, std::vector<int> all) {
    all.insert(all.end(), {0, end});
    for (const TablePlace& place : places) {
      all.push_back(std::clamp(place.box.*from, 0, end));
      all.push_back(std::clamp(place.box.*to, 0, end));
    }
    std::ranges::sort(all);
    all.erase(std::unique(all.begin(), all.end()), all.end());
    return all;
  }
  // Clamps as edges() does, so the search meets the very edge that was put in: 60 in 0, 20, 60,
  // 100 is 2.
  static int index(const std::vector<int>& edges, int edge) {
    return int(std::ranges::lower_bound(edges, std::clamp(edge, 0, edges.back())) - edges.begin());
  }

  bool isFree(int column, int row) const {
    return owner(std::size_t(column), std::size_t(row)) == nothing;
  }

  bool isRowFree(const PixelRect& block, int row) const {
    for (int column = block.left; column < block.right; ++column)
      if (!isFree(column, row)) return false;
    return true;
  }

  // Doesn't ask who had the cells before, so places must not overlap: a later one would take cells
  // that the block of an earlier one still counts as its own.
  void own(const PixelRect& block, std::size_t owner) {
    for (int row = block.top; row < block.bottom; ++row) {
      std::fill_n(owners_.begin() + row * std::ptrdiff_t(columnCount()) + block.left, block.width(),
                  int(owner));
    }
  }

  void take(const PixelRect& block) {
    own(block, blocks_.size());
    blocks_.push_back(block);
  }

  // Goes down, not sideways, and takes a row if it is free across the whole width of the block.
  void grow(std::size_t owner) {
    PixelRect& block = blocks_[owner];
    while (block.bottom < int(rowCount()) && isRowFree(block, block.bottom)) ++block.bottom;
    own(block, owner);
  }

  // Starts at the first free cell, goes as far right as it can and then down. With the middle of
  // three by three cells taken, this gives the top row, the two cells left of the bottom right and
  // left sides, and the bottom middle: four blocks. Taking a block at once keeps the scan from
  // meeting its cells again.
  void takeFree() {
    const int lastColumn = int(columnCount()), lastRow = int(rowCount());
    for (int row = 0; row < lastRow; ++row) {
      for (int column = 0; column < lastColumn; ++column) {
        if (!isFree(column, row)) continue;
        PixelRect block{column, row, column + 1, row + 1};
        while (block.right < lastColumn && isFree(block.right, row)) ++block.right;
        while (block.bottom < lastRow && isRowFree(block, block.bottom)) ++block.bottom;
        take(block);
      }
    }
  }

  // Columns and rows have to be declared before owners_: members are initialised in this order,
  // and the size of owners_ is counted from both.
  std::vector<int> columns_;
  std::vector<int> rows_;
  std::vector<int> owners_;
  std::vector<PixelRect> blocks_;
  std::size_t placed_ = 0;
};

std::string sized(int width, int height) {
  return " WIDTH=" + std::to_string(width) + " HEIGHT=" + std::to_string(height) + '>';
}

}  // namespace

std::vector<PixelRect> freeAreas(PixelSize page, const std::vector<PixelRect>& taken) {
  std::vector<TablePlace> places;
  for (const PixelRect& box : taken) places.push_back({box});
  const Grid grid(page, places);
  std::vector<PixelRect> areas;
  for (std::size_t i = grid.placed(); i < grid.blocks().size(); ++i)
    areas.push_back(grid.pixelsOf(grid.blocks()[i]));
  return areas;
}

std::string tableMarkup(PixelSize page, const std::vector<TablePlace>& places,
                        const std::vector<TableAnchor>& anchors,
                        const std::function<std::string(std::size_t)>& content) {
  // The lower edge of the page begins no row, so an anchor there or below moves up by what is
  // needed: on a page of 600 pixels, 600 becomes 599. The page must be at least one pixel high.
  const auto topOf = [&page](const TableAnchor& anchor) {
    return std::clamp(anchor.top, 0, page.height - 1);
  };
  std::vector<int> tops;
  std::ranges::transform(anchors, std::back_inserter(tops), topOf);
  const Grid grid(page, places, tops);
  // One pixel more for the column of measures at the left.
  std::string all = "<TABLE BORDER=0 WIDTH=" + std::to_string(page.width + 1) +
                    " CELLSPACING=0 CELLPADDING=0 STYLE=\"table-layout: fixed\">\r\n";
  // The first row and the first column hold the measures of all others.
  all += "<TR ALIGN=LEFT VALIGN=TOP>\r\n\t<TD" + sized(1, 1) + "</TD>\r\n";
  // With a fixed layout, browsers take the column widths from the first row, so this one has a
  // cell without span for each column.
  for (std::size_t column = 0; column < grid.columnCount(); ++column)
    all += "\t<TD" + sized(grid.width(column), 1) + "</TD>\r\n";
  all += "</TR>\r\n\r\n";
  for (std::size_t row = 0; row < grid.rowCount(); ++row) {
    all += "<TR ALIGN=LEFT VALIGN=TOP>\r\n\t<TD" + sized(1, grid.height(row));
    // Comparing for equality is enough, because the same tops went into the grid and a row begins
    // at each of them.
    for (const TableAnchor& anchor : anchors)
      if (topOf(anchor) == grid.top(row)) all += anchor.markup;
    all += "</TD>\r\n";
    for (std::size_t column = 0; column < grid.columnCount();) {
      // The cast needs an owner for the cell, which takeFree() has seen to.
      const auto block = std::size_t(grid.owner(column, row));
      const PixelRect& cells = grid.blocks()[block];
      // A block is written in its top row; lower down ROWSPAN covers it and the loop just steps
      // over it. One of two by two cells beginning in row 0 gets COLSPAN=2 ROWSPAN=2 there and
      // nothing in row 1.
      if (cells.top == int(row)) {
        const PixelRect pixels = grid.pixelsOf(cells);
        all += "\t<TD COLSPAN=" + std::to_string(cells.width()) +
               " ROWSPAN=" + std::to_string(cells.height()) +
               sized(pixels.width(), pixels.height());
        // Free blocks stay empty: they have no place whose number content() could be given.
        if (block < grid.placed()) all += content(block);
        all += "</TD>\r\n";
      }
      column = std::size_t(cells.right);
    }
    all += "</TR>\r\n\r\n";
  }
  return all + "</TABLE>\r\n";
}

}  // namespace web
