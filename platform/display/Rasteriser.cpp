#include "display/Rasteriser.h"

#include <array>
#include <utility>

namespace display {
namespace {

constexpr int pixelBits = 8;
static_assert(fineUnits == 1 << pixelBits);
constexpr int inPixel = fineUnits - 1;
constexpr int layerBits = 4;
constexpr int layerHeight = 1 << layerBits;
constexpr int layersInPixel = fineUnits / layerHeight;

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

/// Calls take(points, shift) for all runs of lines that change what is covered in the tile.
template <class Take>
void Rasteriser::forEachStrip(const FlatShape& shape, PixelPoint corner, Take&& take) const {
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
      take(std::array{FinePoint{-1 - shift.x, points.front().y},
                      FinePoint{-1 - shift.x, points.back().y}},
           shift);
    } else {
      take(points, shift);
    }
  }
}

void Rasteriser::add(const FlatShape& shape, PixelPoint corner) {
  if (shape.mayOverlap()) takeOverlaps(shape, corner);
  firstRow_ = std::min(firstRow_, std::max(shape.box().top - corner.y, 0));
  lastRow_ = std::max(lastRow_, std::min(shape.box().bottom - corner.y, size_.height) - 1);
  // Divided all at once: what a line does next depends on it, and the processor would guess wrong.
  std::array<double, longestStrip> slopes;
  forEachStrip(shape, corner, [&](std::span<const FinePoint> points, FinePoint shift) {
    for (std::size_t i = 1; i < points.size(); ++i) {
      slopes[i] = double(points[i].x - points[i - 1].x) / double(points[i].y - points[i - 1].y);
    }
    FinePoint a{points[0].x + shift.x, points[0].y + shift.y};
    bool isInside = contains(a);
    for (std::size_t i = 1; i < points.size(); ++i) {
      const FinePoint b{points[i].x + shift.x, points[i].y + shift.y};
      const bool staysInside = std::exchange(isInside, contains(b)) && isInside;
      if (staysInside) {
        innerLine(a, b, slopes[i]);
      } else {
        line(a, b);
      }
      a = b;
    }
  });
}

/// As line(), but nothing is cut off.
inline void Rasteriser::innerLine(FinePoint a, FinePoint b, double slope) {
  int direction = 1;
  if (a.y > b.y) {
    std::swap(a, b);
    direction = -1;
  }
  int row = a.y >> pixelBits;
  const int lastRow = (b.y - 1) >> pixelBits;
  if (row >= lastRow) {
    if (a.y != b.y) addToInnerRow(row, a.x, b.x, direction * (b.y - a.y));
    return;
  }
  int y = a.y;
  int x = a.x;
  for (; row < lastRow; ++row) {
    const int nextY = (row + 1) * fineUnits;
    const int nextX = a.x + roundedDown((nextY - a.y) * slope);
    addToInnerRow(row, x, nextX, direction * (nextY - y));
    y = nextY;
    x = nextX;
  }
  addToInnerRow(row, x, b.x, direction * (b.y - y));
}

/// As addToRow().
inline void Rasteriser::addToInnerRow(int row, int from, int to, int height) {
  std::uint32_t* const cells = &cells_[std::size_t(row) * stride];
  const int left = std::min(from, to);
  const int right = std::max(from, to);
  int cell = left >> pixelBits;
  const int lastCell = right >> pixelBits;
  touched_[row] |= (2ull << ((lastCell + 1) / cellsPerBit)) - (1ull << (cell / cellsPerBit));
  const auto cover = [&](int part, int twiceMiddle) {
    cells[cell] += part * (2 * fineUnits - twiceMiddle);
    cells[cell + 1] += part * twiceMiddle;
  };
  int enter = left & inPixel;
  int done = 0;
  if (cell < lastCell) {
    const double rise = double(height) / (right - left);
    for (; cell < lastCell; ++cell) {
      const int upTo = static_cast<int>(((cell + 1) * fineUnits - left) * rise);
      cover(upTo - done, enter + fineUnits);
      done = upTo;
      enter = 0;
    }
  }
  cover(height - done, enter + (right & inPixel));
}

void Rasteriser::takeOverlaps(const FlatShape& shape, PixelPoint corner) {
  const int top = std::max(shape.box().top - corner.y, 0);
  const int bottom = std::min(shape.box().bottom - corner.y, size_.height);
  if (crossings_.size() < std::size_t(size_.height) * layersInPixel)
    crossings_.resize(std::size_t(size_.height) * layersInPixel);
  forEachStrip(shape, corner, [this](std::span<const FinePoint> points, FinePoint shift) {
    for (std::size_t i = 1; i < points.size(); ++i) {
      cross({points[i - 1].x + shift.x, points[i - 1].y + shift.y},
            {points[i].x + shift.x, points[i].y + shift.y});
    }
  });
  const auto excess = [](int winding) {
    return winding > 1 ? winding - 1 : winding < -1 ? winding + 1 : 0;
  };
  for (int layer = top * layersInPixel; layer < bottom * layersInPixel; ++layer) {
    int winding = 0;
    for (const std::int32_t crossing : crossings_[layer].takeSorted()) {
      const int before = excess(winding);
      winding += crossing & 1 ? -1 : 1;
      const int change = before - excess(winding);
      const int x = crossing >> 1;
      if (change != 0) addToRow(layer / layersInPixel, x, x, change * layerHeight);
    }
  }
}

std::span<const std::int32_t> Rasteriser::Crossings::takeSorted() {
  const std::uint32_t count = std::exchange(count_, 0);
  if (count > few_.size()) {
    std::ranges::sort(many_);
    return many_;
  }
  // Lines that go round nothing but each other: the second one ends what the first began.
  if (count == 2 && ((few_[0] ^ few_[1]) & 1)) return {};
  for (std::uint32_t i = 1; i < count; ++i) {
    const std::int32_t crossing = few_[i];
    std::uint32_t place = i;
    for (; place > 0 && few_[place - 1] > crossing; --place) few_[place] = few_[place - 1];
    few_[place] = crossing;
  }
  return {few_.data(), count};
}

void Rasteriser::Crossings::addToMany(std::int32_t crossing) {
  if (count_ == few_.size()) many_.assign(few_.begin(), few_.end());
  many_.push_back(crossing);
  ++count_;
}

/// Notes where a line crosses the middles of layers.
void Rasteriser::cross(FinePoint a, FinePoint b) {
  const bool goesUp = a.y > b.y;
  if (goesUp) std::swap(a, b);
  const auto layerFrom = [](int y) { return (y + layerHeight / 2 - 1) >> layerBits; };
  const int first = std::max(0, layerFrom(a.y));
  const int end = std::min(size_.height * layersInPixel, layerFrom(b.y));
  if (first >= end || std::min(a.x, b.x) >= size_.width * fineUnits) return;
  const double slope = double(b.x - a.x) / (b.y - a.y);
  for (int layer = first; layer < end; ++layer) {
    const int y = layer * layerHeight + layerHeight / 2;
    const int x = a.x + roundedDown((y - a.y) * slope);
    if (x < size_.width * fineUnits) crossings_[layer].add(std::max(x, 0) << 1 | int(goesUp));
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
