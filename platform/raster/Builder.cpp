#include "raster/Builder.h"

#include <algorithm>
#include <array>
#include <cstring>

#include "raster/Bits.h"
#include "raster/PixelMemory.h"

namespace raster {

namespace {

int planesOf(Kind kind, int wanted) {
  switch (kind) {
    case Kind::rgb:
    case Kind::lab:
    case Kind::rgb16:
      return 3;
    case Kind::cmyk:
      return 4;
    case Kind::deviceN:
      return wanted;
    default:
      return 1;
  }
}

/// One pixel as it lies in memory; for black and white its bit.
using Pixel = std::array<std::uint8_t, std::max(mostPlanes, 6)>;

Pixel pixelOf(const colour::Colour& colour, Kind kind, const Properties& properties,
              const colour::Conversion& conversion) {
  using colour::Model;
  Pixel pixel{};
  const auto bytes = [&](Model model, std::initializer_list<std::size_t> order) {
    const auto converted = conversion.convert(colour, model);
    std::size_t place = 0;
    for (const std::size_t i : order) {
      pixel[place++] = static_cast<std::uint8_t>(std::clamp(converted[i], 0, 255));
    }
  };
  const auto words = [&](std::initializer_list<std::size_t> order) {
    const auto converted = conversion.convert(colour, Model::rgb16);
    std::size_t place = 0;
    for (const std::size_t i : order) {
      const auto word = static_cast<std::uint16_t>(std::clamp(converted[i], 0, 65535));
      std::memcpy(&pixel[place++ * 2], &word, 2);
    }
  };
  switch (kind) {
    case Kind::rgb:
      bytes(Model::rgb, {2, 1, 0});
      break;
    case Kind::cmyk:
      bytes(Model::cmyk255, {0, 1, 2, 3});
      break;
    case Kind::lab:
      bytes(Model::lab255, {0, 1, 2});
      break;
    case Kind::blackWhite:
      bytes(Model::blackWhite, {0});
      break;
    case Kind::palette:
      if (properties.palette) {
        pixel[0] = static_cast<std::uint8_t>(properties.palette->nearest(conversion.rgb(colour)));
      }
      break;
    case Kind::rgb16:
      words({2, 1, 0});
      break;
    case Kind::grey16: {
      const auto level = conversion.convert(conversion.convert(colour, Model::grey), Model::rgb16);
      const auto word = static_cast<std::uint16_t>(level[0]);
      std::memcpy(pixel.data(), &word, 2);
      break;
    }
    case Kind::deviceN:
      for (std::size_t i = 0; i < properties.inks.size(); ++i) {
        if (colour.withTint(100) != properties.inks[i]) continue;
        pixel[i] = static_cast<std::uint8_t>(std::clamp(colour.tint(), 0, 100) * 255 / 100);
      }
      break;
    default:
      bytes(Model::grey, {0});
  }
  return pixel;
}

}  // namespace

Outcome<Builder> Builder::make(Kind kind, PixelSize size, int planes) {
  if (size.isEmpty()) return Result::failure("The picture has no size.");
  planes = planesOf(kind, planes);
  if (planes < 1 || planes > mostPlanes) {
    return Result::failure("The picture has an impossible number of colour channels.");
  }
  if (size.width > longestSide || size.height > longestSide) {
    return Result::failure(
        "The picture is too large: no side may have more than a million pixels.");
  }
  const std::uint64_t bytes = std::uint64_t(raster::rowBytes(kind, size.width, planes)) *
                              static_cast<std::uint64_t>(size.height);
  if (bytes > largestImage)
    return Result::failure("The picture is too large: its pixels would take more than 4 GB.");

  auto pixels = zeros(bytes);
  if (!pixels) return lacksMemory();

  Builder builder;
  builder.kind_ = kind;
  builder.size_ = size;
  builder.planes_ = planes;
  builder.rowBytes_ = raster::rowBytes(kind, size.width, planes);
  builder.pixels_ = std::move(pixels);
  return builder;
}

void Builder::fill(const PixelRect& area, const colour::Colour& colour,
                   const colour::Conversion& conversion) {
  const PixelRect inside = area.intersected({0, 0, size_.width, size_.height});
  if (inside.isEmpty()) return;
  const Pixel pixel = pixelOf(colour, kind_, properties, conversion);
  if (kind_ == Kind::blackWhite) {
    for (int y = inside.top; y < inside.bottom; ++y) {
      for (int x = inside.left; x < inside.right; ++x) setBit(row(y), x, pixel[0] != 0);
    }
    return;
  }
  const std::size_t bytes = bytesPerPixel();
  std::uint8_t* first = row(inside.top) + std::size_t(inside.left) * bytes;
  const std::size_t length = std::size_t(inside.width()) * bytes;
  for (std::size_t at = 0; at < length; at += bytes) std::memcpy(first + at, pixel.data(), bytes);
  for (int y = 1; y < inside.height(); ++y) {
    std::memcpy(first + std::size_t(y) * rowBytes_, first, length);
  }
}

void Builder::copy(PixelPoint to, const Image& from, const PixelRect& area) {
  if (from.kind() != kind_ || from.planes() != planes_) return;
  const int dx = to.x - area.left;
  const int dy = to.y - area.top;
  const PixelRect target =
      area.intersected(from.area()).moved(dx, dy).intersected({0, 0, size_.width, size_.height});
  const std::size_t bytes = bytesPerPixel();
  for (int y = target.top; y < target.bottom; ++y) {
    const std::uint8_t* source = from.row(y - dy);
    if (kind_ == Kind::blackWhite) {
      for (int x = target.left; x < target.right; ++x) setBit(row(y), x, bit(source, x - dx));
    } else {
      std::memcpy(row(y) + std::size_t(target.left) * bytes,
                  source + std::size_t(target.left - dx) * bytes,
                  std::size_t(target.width()) * bytes);
    }
  }
}

ImagePtr Builder::finish() {
  return ImagePtr(new Image(kind_, size_, planes_, std::move(pixels_), std::move(properties)));
}

}  // namespace raster
