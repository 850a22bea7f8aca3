// Finds how much of each pixel of a tile a shape covers.
//
// Each line leaves in the cells of its rows how the covered area changes there; one sweep from left
// to right adds the changes up. All numbers are whole, so the answer does not depend on where the
// tile begins.
#pragma once

#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstdlib>
#include <vector>

#include "display/FlatShape.h"

namespace display {

class Rasteriser {
 public:
  static constexpr int widest = 128;

  /// Tiles up to 128 pixels wide, and of any height.
  void setSize(PixelSize size);

  /// Adds a shape; `corner` is the tile's first pixel, counted as the shape's pixels are.
  void add(const FlatShape& shape, PixelPoint corner);

  /// Adds a line in 1/256 pixel from the tile's corner. Lines of a shape must close.
  void line(FinePoint a, FinePoint b);

  /// Calls span(y, from, to, coverage) for all that is covered, row by row from left to right, with
  /// coverage from 1 to 255. Then the rasteriser is empty again.
  template <class Span>
  void sweep(geometry::FillRule rule, Span&& span) {
    if (rule == geometry::FillRule::evenOdd) {
      sweepRows([](int area) { return evenOddCoverage(area); }, span);
    } else {
      sweepRows([](int area) { return nonZeroCoverage(area); }, span);
    }
  }

 private:
  // A cell counts twice the area in 1/256 pixel squared.
  static constexpr int fullBits = 17;
  static constexpr int full = 1 << fullBits;
  // One bit of a row's mask stands for this many cells.
  static constexpr int cellsPerBit = 4;
  // Room for the cell behind the last pixel.
  static constexpr int stride = widest + cellsPerBit;

  static int toCoverage(int area) { return (area * 255 + full / 2) >> fullBits; }
  static int nonZeroCoverage(int area) { return toCoverage(std::min(std::abs(area), full)); }
  static int evenOddCoverage(int area) {
    const int folded = area & (2 * full - 1);
    return toCoverage(folded > full ? 2 * full - folded : folded);
  }

  void addToRow(int row, int from, int to, int height);

  template <class Coverage, class Span>
  void sweepRows(Coverage coverage, Span&& span);

  PixelSize size_;
  int firstRow_ = 0;
  int lastRow_ = -1;
  // Sums may wrap around: a picture of nonsense, but never undefined.
  std::vector<std::uint32_t> cells_;
  std::vector<std::uint64_t> touched_;
};

template <class Coverage, class Span>
void Rasteriser::sweepRows(Coverage coverage, Span&& span) {
  for (int y = firstRow_; y <= lastRow_; ++y) {
    std::uint64_t mask = touched_[y];
    if (mask == 0) continue;
    touched_[y] = 0;
    std::uint32_t* const cells = &cells_[std::size_t(y) * stride];
    std::uint32_t sum = 0;
    int x = 0;
    while (mask != 0) {
      const int first = std::countr_zero(mask) * cellsPerBit;
      mask &= mask - 1;
      if (first >= size_.width) {
        std::fill_n(cells + first, cellsPerBit, 0);
        continue;
      }
      if (first > x) {
        if (const int covered = coverage(int(sum))) span(y, x, first, covered);
      }
      for (x = first; x < first + cellsPerBit; ++x) {
        sum += cells[x];
        cells[x] = 0;
        if (x >= size_.width) continue;
        if (const int covered = coverage(int(sum))) span(y, x, x + 1, covered);
      }
    }
    if (x < size_.width) {
      if (const int covered = coverage(int(sum))) span(y, x, size_.width, covered);
    }
  }
  firstRow_ = size_.height;
  lastRow_ = -1;
}

}  // namespace display
