/*
 * Draws fills that repeat a tile, as pixels. A caller asks how many pixels one tile should have,
 * has its picture made for that size and hands it to the shading. The shading takes pixels back to
 * places counted in tiles, undoes shift and mirroring there and mixes the four nearest pixels of
 * the picture. That picture must not be null, as row reads it unchecked.
 */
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

// A pixel with room between its four parts, so that they are reckoned at once.
std::uint64_t spread(std::uint32_t pixel) {
  // 0xFF123456 becomes 0x00FF003400120056: alpha, green, red and blue, with 16 bits for each.
  return (pixel | std::uint64_t(pixel) << 24) & 0x00FF00FF00FF00FF;
}

// `part` is the share of b, from 0 to 256.
std::uint64_t between(std::uint64_t a, std::uint64_t b, std::uint32_t part) {
  // A part reaches at most 255 * 256 + 128 = 65408, below 65536, so nothing runs over into its
  // neighbour. The 128 rounds to the nearest.
  return (a * (256 - part) + b * part + 0x0080008000800080) >> 8 & 0x00FF00FF00FF00FF;
}

// The next whole number below: std::floor is a call on many machines, and this stands in the
// innermost loop.
int below(double value) {
  // The cast cuts towards zero: -0.25 gives 0 and needs 1 taken off, while -2.0 stays -2. The
  // value must fit into an int.
  const int whole = static_cast<int>(value);
  return whole - (value < whole);
}

}  // namespace

PixelSize tileSizeInPixels(const Fill& fill, const Frame& frame, const Matrix& pageToPixels) {
  const Matrix onPage = tileToPage(fill, frame);
  const Matrix tile = then(onPage, pageToPixels);
  const auto* const texture = fill.as<Texture>();
  const auto pixels = [&](double length, double lengthOnPage) {
    double most = widestTile;
    // Textures have no more dots than they are made of, however near one looks.
    if (texture) {
      const double dots = lengthOnPage * texture->resolution / unitsPerInch;
      most = std::min({most, dots, double(texture->greatestTileWidth)});
    }
    // A tiny texture can come to less than one dot, but std::clamp needs an upper limit that is
    // not below the lower.
    return static_cast<int>(std::lround(std::clamp(length, 1.0, std::max(most, 1.0))));
  };
  return {pixels(std::hypot(tile.a, tile.d), std::hypot(onPage.a, onPage.d)),
          pixels(std::hypot(tile.b, tile.e), std::hypot(onPage.b, onPage.e))};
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
    // Without pixels, for an unknown style, the texture falls through to the test for an image,
    // which gives null.
    if (!picture.pixels.empty()) {
      return std::make_shared<raster::Picture>(std::move(picture));
    }
  }
  const auto* pattern = fill.as<ImagePattern>();
  if (!pattern || !pattern->image) return nullptr;
  const raster::Image& image = *pattern->image;
  // An image of 1000 x 800 for a tile of 200 x 150 is halved twice, to 250 x 200; a third halving
  // would leave too few pixels. Resampling does the rest.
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

namespace {

/// Whether more than one tile is seen between the least and the greatest of these places, which are
/// counted in tiles.
bool isRepeated(std::initializer_list<double> places) {
  // From 0 to 1.00005 counts as one tile, since the sliver is ignored; from 0.5 to 1.5 counts as
  // two.
  constexpr double hardlySeen = 1e-4;
  const auto [least, most] = std::minmax(places);
  return std::ceil(most - hardlySeen) - std::floor(least + hardlySeen) > 1;
}

}  // namespace

TileShading::TileShading(const Fill& fill, std::shared_ptr<const raster::Picture> picture,
                         const Frame& frame, const Matrix& pageToPixels)
    : picture_(std::move(picture)),
      toTiles_(then(tileToPage(fill, frame), pageToPixels).inverted()) {
  if (const Tiling* tiling = fill.tiling()) {
    shift_ = tiling->shift / 100.0;
    shiftsColumns_ = tiling->shiftsColumns;
    mirrored_ = tiling->mirrored;
  }
  const Matrix toTile = then(frame.toPage, tileToPage(fill, frame).inverted());
  const Rect& box = frame.box;
  const RealPoint a = toTile.map(RealPoint(box.left, box.top));
  const RealPoint b = toTile.map(RealPoint(box.right, box.top));
  const RealPoint c = toTile.map(RealPoint(box.left, box.bottom));
  const RealPoint d = toTile.map(RealPoint(box.right, box.bottom));
  const bool isRegular = !mirrored_ && shift_ == 0;
  // Wrapping mixes an edge with the opposite one, which fits where the same tile follows without
  // an offset: along the rows if rows are shifted, along the columns if columns are. Mirrored
  // tiles meet at equal edges, so they stay at the edge pixel. A single tile must not take colour
  // from its far side.
  wrapsX_ = (isRegular || (!mirrored_ && !shiftsColumns_)) && isRepeated({a.x, b.x, c.x, d.x});
  wrapsY_ = (isRegular || (!mirrored_ && shiftsColumns_)) && isRepeated({a.y, b.y, c.y, d.y});
}

void TileShading::row(int x, int y, int count, std::uint32_t* pixels) const {
  const int width = picture_->width;
  const int height = picture_->height;
  const std::uint32_t* const tile = picture_->pixels.data();
  // With a size of 4, place 0.5 gives 512 + 128 - 256 = 384: half each of pixels 1 and 2. Place 0
  // gives -128, so first is -1 and becomes 3 or 0. Taking off 256 after the cast makes the cast
  // round down there too.
  const auto neighbours = [](double place, int size, bool wraps, int& first, int& second) {
    // In parts of 256, from the middle of the first pixel.
    const int fine = static_cast<int>(place * (size * 256) + 128) - 256;
    first = fine >> 8;
    second = first + 1;
    if (first < 0) first = wraps ? size - 1 : 0;
    if (second >= size) second = wraps ? 0 : size - 1;
    return static_cast<std::uint32_t>(fine & 255);
  };
  const RealPoint start = toTiles_.map(RealPoint{0.5, y + 0.5});
  for (int i = 0; i < count; ++i) {
    // Multiplying anew for each pixel keeps rounding errors from adding up along the row. The
    // negated test below also catches NaN, which can't be cast to int.
    RealPoint p{start.x + toTiles_.a * (x + i), start.y + toTiles_.d * (x + i)};
    // Far outside all numbers are the same to us.
    if (!(std::abs(p.x) < 1e9 && std::abs(p.y) < 1e9)) p = {};
    if (shiftsColumns_) {
      p.y -= below(p.x) * shift_;
    } else {
      p.x -= below(p.y) * shift_;
    }
    const int column = below(p.x);
    const int row = below(p.y);
    double u = p.x - column;
    double v = 1 - (p.y - row);
    // The lowest bit marks odd tiles below zero as well: -1 & 1 is 1.
    if (mirrored_ && column & 1) u = 1 - u;
    if (mirrored_ && row & 1) v = 1 - v;

    int left;
    int right;
    int above;
    int under;
    const std::uint32_t partX = neighbours(u, width, wrapsX_, left, right);
    const std::uint32_t partY = neighbours(v, height, wrapsY_, above, under);
    const std::uint32_t* const upper = tile + std::size_t(above) * width;
    const std::uint32_t* const lower = tile + std::size_t(under) * width;
    const std::uint64_t mixed =
        between(between(spread(upper[left]), spread(upper[right]), partX),
                between(spread(lower[left]), spread(lower[right]), partX), partY);
    // Alpha moves from bit 48 to 24 and green from 32 to 8, beside red and blue; the cast drops
    // the upper half.
    pixels[i] = static_cast<std::uint32_t>(mixed | mixed >> 24);
  }
}

}  // namespace fills
