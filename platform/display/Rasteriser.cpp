#include "display/Rasteriser.h"

#include <utility>

namespace display {
namespace {

constexpr int pixelBits = 8;
static_assert(fineUnits == 1 << pixelBits);
constexpr int inPixel = fineUnits - 1;

/// Rounds down also below zero, without a call into the library.
int roundedDown(double value) {
  constexpr double lift = 1ll << 40;
  return static_cast<int>(static_cast<std::int64_t>(value + lift) - (1ll << 40));
}

}  // namespace

void Rasteriser::setSize(PixelSize size) {
  size_ = size;
  firstRow_ = size.height;
  lastRow_ = -1;
  if (touched_.size() < std::size_t(size.height)) {
    cells_.resize(std::size_t(size.height) * stride);
    touched_.resize(size.height);
  }
}

void Rasteriser::add(const FlatShape& shape, PixelPoint corner) {
  const FinePoint shift{(shape.origin().x - corner.x) * fineUnits,
                        (shape.origin().y - corner.y) * fineUnits};
  for (const FlatShape::Strip& strip : shape.strips()) {
    if (strip.most.y + shift.y <= 0 || strip.least.y + shift.y >= size_.height * fineUnits ||
        strip.least.x + shift.x >= size_.width * fineUnits) {
      continue;
    }
    const auto points = shape.points(strip);
    if (strip.most.x + shift.x < 0) {
      // Left of the tile only the way up or down counts.
      line({-1, points.front().y + shift.y}, {-1, points.back().y + shift.y});
      continue;
    }
    FinePoint a{points[0].x + shift.x, points[0].y + shift.y};
    for (std::size_t i = 1; i < points.size(); ++i) {
      const FinePoint b{points[i].x + shift.x, points[i].y + shift.y};
      line(a, b);
      a = b;
    }
  }
}

void Rasteriser::line(FinePoint a, FinePoint b) {
  if (a.y == b.y) return;
  int direction = 1;
  if (a.y > b.y) {
    std::swap(a, b);
    direction = -1;
  }
  const int firstRow = std::max(0, a.y >> pixelBits);
  const int lastRow = std::min(size_.height - 1, (b.y - 1) >> pixelBits);
  if (firstRow > lastRow || std::min(a.x, b.x) >= size_.width * fineUnits) return;
  firstRow_ = std::min(firstRow_, firstRow);
  lastRow_ = std::max(lastRow_, lastRow);

  if (firstRow == lastRow && a.y >= 0 && b.y <= size_.height * fineUnits) {
    return addToRow(firstRow, a.x, b.x, direction * (b.y - a.y));
  }
  const double slope = double(b.x - a.x) / (b.y - a.y);
  const auto xAt = [&](int y) { return y == b.y ? b.x : a.x + roundedDown((y - a.y) * slope); };
  int y = std::max(a.y, 0);
  int x = xAt(y);
  for (int row = firstRow; row <= lastRow; ++row) {
    const int nextY = std::min(b.y, (row + 1) * fineUnits);
    const int nextX = xAt(nextY);
    addToRow(row, x, nextX, direction * (nextY - y));
    y = nextY;
    x = nextX;
  }
}

/// A line within one row. `height` is negative for a line that goes up.
void Rasteriser::addToRow(int row, int from, int to, int height) {
  std::uint32_t* const cells = &cells_[std::size_t(row) * stride];
  const auto touch = [&](int cell) { touched_[row] |= 1ull << (cell / cellsPerBit); };
  const int left = std::min(from, to);
  const int right = std::max(from, to);
  const int firstCell = left >> pixelBits;
  const int lastCell = right >> pixelBits;
  if (firstCell >= size_.width) return;
  if (lastCell < 0) {
    cells[0] += height * 2 * fineUnits;
    touch(0);
    return;
  }
  // The area right of the line within its own cell; the cell behind gets the rest.
  const auto cover = [&](int cell, int part, int twiceMiddle) {
    cells[cell] += part * (2 * fineUnits - twiceMiddle);
    cells[cell + 1] += part * twiceMiddle;
    touch(cell);
  };
  if (firstCell == lastCell) {
    cover(firstCell, height, (left & inPixel) + (right & inPixel));
    touch(firstCell + 1);
    return;
  }

  // Heights are measured from the line's left end, so that they add up to the whole.
  const double rise = double(height) / (right - left);
  int done = 0;
  int cell = firstCell;
  int enter = left & inPixel;
  if (cell < 0) {
    done = static_cast<int>(-left * rise);
    cells[0] += done * 2 * fineUnits;
    touch(0);
    cell = 0;
    enter = 0;
  }
  for (; cell <= std::min(lastCell, size_.width - 1); ++cell) {
    const bool ends = cell == lastCell;
    const int upTo = ends ? height : static_cast<int>(((cell + 1) * fineUnits - left) * rise);
    cover(cell, upTo - done, enter + (ends ? right & inPixel : fineUnits));
    done = upTo;
    enter = 0;
  }
  touch(cell);
}

}  // namespace display
