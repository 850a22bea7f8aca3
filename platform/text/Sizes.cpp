#include "text/Sizes.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "text/Format.h"

namespace text {

namespace {

constexpr std::array<std::int16_t, 24> listed{6,  7,  8,  9,  10, 11, 12, 14, 16,  18,  20,  24,
                                              28, 32, 36, 40, 48, 56, 64, 72, 100, 150, 200, 300};
constexpr std::int32_t onePoint = 3528;

}  // namespace

std::span<const std::int16_t> listedSizes() {
  return listed;
}

std::int32_t nextListedSize(std::int32_t size, bool larger) {
  // Sizes are rounded to whole units, so one that is nearly of the list counts as being on it.
  const auto isAbove = [&](std::int16_t points) { return fromPoints(points) > size + 2; };
  const auto isBelow = [&](std::int16_t points) { return fromPoints(points) < size - 2; };
  if (larger) {
    const auto next = std::ranges::find_if(listed, isAbove);
    return next == listed.end() ? size : fromPoints(*next);
  }
  const auto next = std::find_if(listed.rbegin(), listed.rend(), isBelow);
  return next == listed.rend() ? size : fromPoints(*next);
}

std::int32_t steppedSize(std::int32_t size, std::int32_t by) {
  const std::int64_t stepped = std::int64_t(size) + by;
  if (stepped <= 0) return onePoint;
  return std::int32_t(std::min<std::int64_t>(stepped, largestSize));
}

}  // namespace text

std::int32_t sizeUnder(const Matrix& matrix, std::int32_t size, bool toLook) {
  // Along the letters' stems, which keep their true length on a projected plane.
  const double scale = length(matrix.mapVector({0, 1}));
  if (!(scale > 0)) return size;
  return std::clamp(toUnit(toLook ? size * scale : size / scale), text::smallestSize,
                    text::largestSize);
}
