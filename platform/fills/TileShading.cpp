#include <algorithm>
#include <cmath>

#include "colour/Conversion.h"
#include "fills/Resample.h"
#include "fills/Shading.h"
#include "fills/TextureCatalogue.h"

namespace fills {
namespace {

constexpr int widestTile = 2048;

std::uint32_t opaque(colour::Rgb c) {
  return 0xFF000000u | std::uint32_t(c.red) << 16 | std::uint32_t(c.green) << 8 | c.blue;
}

// `part` is the share of b, from 0 to 256.
std::uint32_t between(std::uint32_t a, std::uint32_t b, std::uint32_t part) {
  constexpr std::uint32_t everySecondByte = 0x00FF00FF;
  const auto mix = [&](std::uint32_t x, std::uint32_t y) {
    return (x * (256 - part) + y * part + 0x00800080) >> 8 & everySecondByte;
  };
  return mix(a >> 8 & everySecondByte, b >> 8 & everySecondByte) << 8 |
         mix(a & everySecondByte, b & everySecondByte);
}

}  // namespace

PixelSize tileSizeInPixels(const Fill& fill, const Frame& frame, const Matrix& pageToPixels) {
  const Matrix tile = then(tileToPage(fill, frame), pageToPixels);
  const auto pixels = [](double length) {
    return static_cast<int>(std::lround(std::clamp(length, 1.0, double(widestTile))));
  };
  return {pixels(std::hypot(tile.a, tile.d)), pixels(std::hypot(tile.b, tile.e))};
}

std::shared_ptr<const raster::Picture> tilePicture(const Fill& fill, PixelSize size,
                                                   const colour::Conversion& conversion) {
  if (size.isEmpty()) return nullptr;
  if (const auto* pattern = fill.as<DotPattern>()) {
    const DotPattern::Dots& dots = pattern->dots;
    const std::uint32_t colours[] = {opaque(conversion.rgb(pattern->background)),
                                     opaque(conversion.rgb(pattern->foreground))};
    return std::make_shared<raster::Picture>(
        resampled({dots.width, dots.height}, size, [&](int row, std::uint32_t* pixels) {
          for (int x = 0; x < dots.width; ++x) pixels[x] = colours[dots.at(x, row)];
        }));
  }
  if (const auto* texture = fill.as<Texture>()) {
    auto picture = paintTexture(*texture, size, conversion);
    if (!picture.pixels.empty()) {
      return std::make_shared<raster::Picture>(std::move(picture));
    }
  }
  const auto* pattern = fill.as<ImagePattern>();
  if (!pattern || !pattern->image) return nullptr;
  const raster::Image& image = *pattern->image;
  int halvings = 0;
  while (image.width() >> (halvings + 1) >= size.width &&
         image.height() >> (halvings + 1) >= size.height) {
    ++halvings;
  }
  const auto picture = image.picture(halvings, conversion);
  // Larger ones than the image itself would show no more of it.
  if (!picture || (size.width >= picture->width && size.height >= picture->height)) return picture;
  return std::make_shared<raster::Picture>(
      resampled({picture->width, picture->height}, size, [&](int row, std::uint32_t* pixels) {
        std::copy_n(picture->row(row), picture->width, pixels);
      }));
}

TileShading::TileShading(const Fill& fill, std::shared_ptr<const raster::Picture> picture,
                         const Frame& frame, const Matrix& pageToPixels)
    : picture_(std::move(picture)),
      toTiles_(then(tileToPage(fill, frame), pageToPixels).inverted()) {
  if (const Tiling* tiling = fill.tiling()) {
    shift_ = tiling->shift / 100.0;
    shiftsColumns_ = tiling->shiftsColumns;
    mirrored_ = tiling->mirrored;
  }
}

void TileShading::row(int x, int y, int count, std::uint32_t* pixels) const {
  const int width = picture_->width;
  const int height = picture_->height;
  const std::uint32_t* const tile = picture_->pixels.data();
  // Beyond a border lies the opposite one of the next tile, unless tiles are shifted or mirrored.
  const bool wrapsX = !mirrored_ && !(shift_ != 0 && shiftsColumns_);
  const bool wrapsY = !mirrored_ && !(shift_ != 0 && !shiftsColumns_);
  const auto neighbours = [](double place, int size, bool wraps, int& first, int& second) {
    const double from = place * size - 0.5;
    const double whole = std::floor(from);
    first = static_cast<int>(whole);
    second = first + 1;
    if (first < 0) first = wraps ? size - 1 : 0;
    if (second >= size) second = wraps ? 0 : size - 1;
    return static_cast<std::uint32_t>((from - whole) * 256);
  };
  for (int i = 0; i < count; ++i) {
    RealPoint p = toTiles_.map(RealPoint{x + i + 0.5, y + 0.5});
    // Far outside all numbers are the same to us.
    if (!(std::abs(p.x) < 1e9 && std::abs(p.y) < 1e9)) p = {};
    if (shiftsColumns_) {
      p.y -= std::floor(p.x) * shift_;
    } else {
      p.x -= std::floor(p.y) * shift_;
    }
    const double column = std::floor(p.x);
    const double row = std::floor(p.y);
    double u = p.x - column;
    double v = 1 - (p.y - row);
    if (mirrored_ && std::fmod(column, 2) != 0) u = 1 - u;
    if (mirrored_ && std::fmod(row, 2) != 0) v = 1 - v;

    int left;
    int right;
    int above;
    int below;
    const std::uint32_t partX = neighbours(u, width, wrapsX, left, right);
    const std::uint32_t partY = neighbours(v, height, wrapsY, above, below);
    const std::uint32_t* const upper = tile + std::size_t(above) * width;
    const std::uint32_t* const lower = tile + std::size_t(below) * width;
    pixels[i] = between(between(upper[left], upper[right], partX),
                        between(lower[left], lower[right], partX), partY);
  }
}

}  // namespace fills
