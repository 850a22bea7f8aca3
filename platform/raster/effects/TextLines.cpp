#include "raster/effects/TextLines.h"

#include <array>
#include <cmath>
#include <numbers>
#include <numeric>

namespace raster::effects {

namespace {

constexpr int widest = 45;  ///< degrees to both sides

/// Where ink is, in a part of a page.
class Ink {
 public:
  Ink(const Page& page, const PixelRect& area) : page_(page), area_(area) {}

  int width() const { return area_.width(); }
  int height() const { return area_.height(); }
  bool operator()(int x, int y) const { return page_.at(area_.left + x, area_.top + y) <= 128; }

 private:
  const Page& page_;
  PixelRect area_;
};

struct Direction {
  int angle = 0;
  double clearness = 0;  ///< how much better the angle is than most

  bool isClear() const { return clearness > 1.2; }
};

/// `edges(place, slope)` counts the ink's edges on a line, or answers none where it misses the
/// page.
template <class Count>
Direction bestDirection(int length, int breadth, int lines, Count edges) {
  std::array<double, 2 * widest + 1> spreads{};
  for (int angle = -widest; angle <= widest; ++angle) {
    const double slope = std::tan(angle * std::numbers::pi / 180);
    const double begin = std::min(0.0, -length * slope);
    const double end = breadth + std::max(0.0, -length * slope);
    double sum = 0, squares = 0;
    int count = 0;
    for (int i = 1; i < lines; ++i) {
      const double found = edges(begin + (end - begin) * i / lines, slope);
      sum += found;
      squares += found * found;
      ++count;
    }
    if (count == 0) continue;
    const double mean = sum / count;
    spreads[std::size_t(angle + widest)] = squares / count - mean * mean;
  }
  const double mean = std::accumulate(spreads.begin(), spreads.end(), 0.0) / spreads.size();
  const auto best = std::ranges::max_element(spreads);
  return {int(best - spreads.begin()) - widest, mean > 0 ? *best / mean : 0};
}

/// Along a line through (0, start), counted in one direction.
template <class At>
int edgesAlong(int length, int breadth, double start, double slope, At inkAt) {
  int edges = 0;
  bool wasInk = false;
  for (int i = 0; i < length; ++i) {
    const double place = start + i * slope;
    if (place < 0 || place >= breadth) continue;
    const bool isInk = inkAt(i, int(place));
    edges += isInk && !wasInk;
    wasInk = isInk;
  }
  return edges;
}

std::optional<int> directionIn(const Ink& ink) {
  const int width = ink.width(), height = ink.height();
  const Direction rows =
      bestDirection(width, height, std::min(height, 20), [&](double start, double slope) {
        return edgesAlong(width, height, start, slope, [&](int x, int y) { return ink(x, y); });
      });
  const Direction columns =
      bestDirection(height, width, std::min(width, 30), [&](double start, double slope) {
        return edgesAlong(height, width, start, slope, [&](int y, int x) { return ink(x, y); });
      });
  // What leans to the right going down, leans up going right.
  if (rows.isClear() && columns.isClear()) {
    if (rows.clearness == columns.clearness) return {};
    if (rows.clearness > columns.clearness) return rows.angle;
    // The text runs along the columns: the page lies on its side.
    return columns.angle >= 0 ? 90 - columns.angle : -90 - columns.angle;
  }
  if (rows.isClear()) return rows.angle;
  if (columns.isClear()) return -columns.angle;
  return {};
}

}  // namespace

std::optional<int> directionOfText(const Page& page, double dotsPerInch) {
  const int side = std::max(int(2 * dotsPerInch), 32);
  if (page.width() <= side && page.height() <= side) {
    return directionIn({page, {0, 0, page.width(), page.height()}});
  }
  // The busiest part of two inches says the most; others are asked while it is undecided.
  struct Block {
    int edges;
    PixelRect area;
  };
  std::vector<Block> blocks;
  const int width = std::min(side, page.width()), height = std::min(side, page.height());
  for (int top = 0; top + height <= page.height(); top += height) {
    for (int left = 0; left + width <= page.width(); left += width) {
      const PixelRect area{left, top, left + width, top + height};
      const Ink ink(page, area);
      int edges = 0;
      for (int y = 0; y < height; ++y) {
        for (int x = 1; x < width; ++x) edges += ink(x, y) != ink(x - 1, y);
      }
      if (edges > 0) blocks.push_back({edges, area});
    }
  }
  std::ranges::sort(blocks, std::greater(), &Block::edges);
  for (const Block& block : blocks) {
    if (const auto direction = directionIn({page, block.area})) return direction;
  }
  return {};
}

}  // namespace raster::effects
