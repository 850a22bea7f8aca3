/*
 * Averages source pixels over the area that each result pixel covers, first across and then down.
 * Every source row is narrowed to the new width once and then weighted into the sums of the result
 * rows that it touches. Rows are asked of `read` from top to bottom, and one narrowed row is
 * remembered in between.
 */
#include "fills/Resample.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace fills {
namespace {

using Sums = std::vector<std::array<float, 4>>;

/// The source pixels that one pixel of the result covers.
struct Cover {
  Cover(int place, int from, int to)
      : start(double(place) * from / to), end(double(place + 1) * from / to) {}

  int first() const { return static_cast<int>(start); }
  // The tiny subtraction keeps a rounding error just above a whole number from drawing in one more
  // pixel. From 5 pixels to 2, the first covers 0 to 2.5, so pixels 0 to 2 with parts 0.4, 0.4 and
  // 0.2.
  int last(int size) const { return std::min(size, static_cast<int>(std::ceil(end - 1e-9))) - 1; }
  float partOf(int i) const {
    return static_cast<float>((std::min(end, i + 1.0) - std::max(start, double(i))) /
                              (end - start));
  }

  double start;
  double end;
};

void add(std::array<float, 4>& sum, const std::array<float, 4>& colour, float part) {
  for (int k = 0; k < 4; ++k) sum[k] += colour[k] * part;
}

}  // namespace

raster::Picture resampled(PixelSize from, PixelSize to,
                          const std::function<void(int row, std::uint32_t* pixels)>& read) {
  raster::Picture picture{to.width, to.height,
                          std::vector<std::uint32_t>(std::size_t(to.width) * to.height)};
  if (from.isEmpty() || to.isEmpty()) return picture;

  std::vector<std::uint32_t> source(from.width);
  Sums narrow(to.width);
  int narrowed = -1;
  const auto narrowRow = [&](int row) {
    // Neighbouring result rows can share a source row, as when enlarging. Their order never goes
    // back, so one remembered row saves reading any twice.
    if (std::exchange(narrowed, row) == row) return;
    read(row, source.data());
    for (int x = 0; x < to.width; ++x) {
      const Cover cover(x, from.width, to.width);
      narrow[x] = {};
      for (int i = cover.first(); i <= cover.last(from.width); ++i) {
        const std::uint32_t p = source[i];
        add(narrow[x],
            {float(p >> 24), float(p >> 16 & 0xFF), float(p >> 8 & 0xFF), float(p & 0xFF)},
            cover.partOf(i));
      }
    }
  };

  Sums sums(to.width);
  auto pixel = picture.pixels.begin();
  for (int y = 0; y < to.height; ++y) {
    const Cover cover(y, from.height, to.height);
    std::ranges::fill(sums, std::array<float, 4>{});
    for (int i = cover.first(); i <= cover.last(from.height); ++i) {
      narrowRow(i);
      for (int x = 0; x < to.width; ++x) add(sums[x], narrow[x], cover.partOf(i));
    }
    for (const auto& sum : sums) {
      const auto byte = [&](int k) { return static_cast<std::uint32_t>(sum[k] + 0.5f); };
      *pixel++ = byte(0) << 24 | byte(1) << 16 | byte(2) << 8 | byte(3);
    }
  }
  return picture;
}

}  // namespace fills
