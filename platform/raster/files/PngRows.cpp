#include "raster/files/PngRows.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <limits>
#include <span>
#include <utility>

namespace raster::files {

namespace {

constexpr int pieceSize = 1 << 18;

/// What a byte is foretold to be by those left of it, above, and above the left one.
using Foretell = int (*)(int left, int above, int corner);

int nearestOf(int left, int above, int corner) {
  const int toLeft = std::abs(above - corner);
  const int toAbove = std::abs(left - corner);
  const int toCorner = std::abs(left + above - 2 * corner);
  return toLeft <= toAbove && toLeft <= toCorner ? left : toAbove <= toCorner ? above : corner;
}

/// Keeps only how each byte differs from what was foretold, and answers by how much all do.
template <Foretell foretell>
unsigned filter(const std::uint8_t* row, const std::uint8_t* above, std::ptrdiff_t size,
                std::ptrdiff_t pixel, std::uint8_t* to) {
  unsigned sum = 0;
  for (std::ptrdiff_t i = 0; i < size; ++i) {
    const auto rest = std::uint8_t(row[i] - foretell(row[i - pixel], above[i], above[i - pixel]));
    to[i] = rest;
    sum += unsigned(std::abs(int(std::int8_t(rest))));
  }
  return sum;
}

/// In the order of their numbers in the file.
constexpr decltype(&filter<nearestOf>) filters[] = {
    filter<[](int, int, int) { return 0; }>, filter<[](int left, int, int) { return left; }>,
    filter<[](int, int above, int) { return above; }>,
    filter<[](int left, int above, int) { return (left + above) / 2; }>, filter<nearestOf>};

}  // namespace

PngRows::PngRows(const Image& image, bool joinsAlpha, bool isInterlaced)
    : image_(image),
      alpha_(joinsAlpha ? image.alpha() : nullptr),
      sampleBytes_(image.bitsPerPlane() == 16 ? 2 : 1),
      colourBytes_(image.planes() * sampleBytes_),
      pixelBytes_(colourBytes_ + (alpha_ ? sampleBytes_ : 0)) {
  static constexpr Pass whole[] = {{0, 0, 1, 1}};
  static constexpr Pass interlaced[] = {{0, 0, 8, 8}, {4, 0, 8, 8}, {0, 4, 4, 8}, {2, 0, 4, 4},
                                        {0, 2, 2, 4}, {1, 0, 2, 2}, {0, 1, 1, 2}};
  for (const Pass& pass : isInterlaced ? std::span<const Pass>(interlaced) : whole) {
    if (pass.x >= image.width()) continue;
    const int rows = std::max(1, pieceSize / int(image.rowBytes())) * pass.down;
    for (int y = pass.y; y < image.height(); y += rows) {
      pieces_.push_back({pass, y, std::min(image.height(), y + rows)});
    }
  }
}

void PngRows::take(const Pass& pass, int y, std::uint8_t* to) const {
  const std::uint8_t* const row = image_.row(y);
  if (isBits()) {
    for (int x = pass.x, i = 0; x < image_.width(); x += pass.across, ++i) {
      if (i % 8 == 0) to[i / 8] = 0;
      to[i / 8] |= (row[x / 8] >> (7 - x % 8) & 1) << (7 - i % 8);
    }
    return;
  }
  sampleBytes_ == 2 ? takeSamples<std::uint16_t>(pass, y, to)
                    : takeSamples<std::uint8_t>(pass, y, to);
}

/// Blue comes first in memory, and red in the file, where words begin with their higher byte.
template <class Sample>
void PngRows::takeSamples(const Pass& pass, int y, std::uint8_t* to) const {
  const std::uint8_t* const row = image_.row(y);
  const std::uint8_t* const opacities = alpha_ ? alpha_->row(y) : nullptr;
  for (int x = pass.x; x < image_.width(); x += pass.across) {
    for (int at = (x + 1) * colourBytes_; at > x * colourBytes_;) {
      at -= int(sizeof(Sample));
      Sample sample;
      std::memcpy(&sample, row + at, sizeof sample);
      if constexpr (sizeof sample == 2) *to++ = std::uint8_t(sample >> 8);
      *to++ = std::uint8_t(sample);
    }
    if (opacities) to = std::fill_n(to, sizeof(Sample), opacities[x]);
  }
}

std::string PngRows::piece(std::size_t number) const {
  const auto [pass, first, end] = pieces_[number];
  const int width = (image_.width() - pass.x + pass.across - 1) / pass.across;
  const std::ptrdiff_t size = isBits() ? (width + 7) / 8 : std::ptrdiff_t(width) * pixelBytes_;
  // Neighbours among bits and in a palette tell nothing about each other.
  const int tries = isBits() || image_.palette() ? 1 : int(std::ssize(filters));
  // Zeros stand left of the rows and above the first.
  std::vector<std::uint8_t> above(pixelBytes_ + size), row = above, best(size), tried(size);
  if (first > pass.y) take(pass, first - pass.down, &above[pixelBytes_]);
  std::string bytes;
  bytes.reserve(std::size_t((end - first + pass.down - 1) / pass.down) * std::size_t(size + 1));
  for (int y = first; y < end; y += pass.down, std::swap(above, row)) {
    take(pass, y, &row[pixelBytes_]);
    if (tries > 1 && row == above) {
      // Nothing is shorter than that it repeats the one above.
      constexpr char asAbove = 2;
      bytes += asAbove;
      bytes.append(std::size_t(size), '\0');
      continue;
    }
    unsigned least = std::numeric_limits<unsigned>::max();
    char chosen = 0;
    for (int i = 0; i < tries; ++i) {
      const unsigned sum =
          filters[i](&row[pixelBytes_], &above[pixelBytes_], size, pixelBytes_, tried.data());
      if (sum >= least) continue;
      least = sum;
      chosen = char(i);
      std::swap(best, tried);
    }
    bytes += chosen;
    bytes.append(reinterpret_cast<const char*>(best.data()), best.size());
  }
  return bytes;
}

}  // namespace raster::files
