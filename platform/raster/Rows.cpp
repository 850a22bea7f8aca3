#include "raster/Rows.h"

#include <algorithm>

#include "raster/Bits.h"

namespace raster {

namespace {

using colour::Model;
using colour::PixelFormat;

bool needsUnpacking(Kind kind) {
  return kind == Kind::blackWhite || kind == Kind::palette || kind == Kind::deviceN;
}

}  // namespace

PixelFormat pixelFormatOf(Kind kind) {
  switch (kind) {
    case Kind::rgb:
    case Kind::palette:
      return PixelFormat::rgb8;
    case Kind::cmyk:
    case Kind::deviceN:
      return PixelFormat::cmyk8;
    case Kind::lab:
      return PixelFormat::lab8;
    case Kind::rgb16:
      return PixelFormat::rgb16;
    case Kind::grey16:
      return PixelFormat::grey16;
    default:
      return PixelFormat::grey8;
  }
}

Rows::Rows(const Image& image, PixelFormat format, const colour::Conversion& conversion)
    : image_(image),
      plain_(pixelFormatOf(image.kind())),
      format_(format),
      isPacked_(needsUnpacking(image.kind())),
      conversion_(conversion.pixels(plain_, format, image.properties().profile)) {
  if (const Palette* palette = image.palette()) {
    for (std::size_t i = 0; i < palette_.size(); ++i) {
      const Rgb colour = (*palette)[static_cast<int>(i)];
      palette_[i] = {colour.blue, colour.green, colour.red, 255};
    }
  }
  for (const auto& ink : image.properties().inks) {
    const auto look = conversion.convert(ink, Model::cmyk255);
    auto& sample = inks_.emplace_back();
    for (std::size_t i = 0; i < 4; ++i) {
      sample[i] = static_cast<std::uint8_t>(std::clamp(look[i], 0, 255));
    }
  }
}

void Rows::read(int y, int left, int count, void* to) const {
  const std::uint8_t* row = image_.row(y);
  if (!isPacked_) {
    row += std::size_t(left) * colour::bytesPerPixel(plain_);
    conversion_->row(row, to, static_cast<std::size_t>(count));
    return;
  }
  constexpr int piece = 1024;
  std::uint8_t plain[piece * 4];
  auto* target = static_cast<std::uint8_t*>(to);
  while (count > 0) {
    const int next = std::min(count, piece);
    readPlain(row, left, next, plain);
    conversion_->row(plain, target, static_cast<std::size_t>(next));
    target += std::size_t(next) * colour::bytesPerPixel(format_);
    left += next;
    count -= next;
  }
}

void Rows::readPlain(const std::uint8_t* row, int left, int count, std::uint8_t* to) const {
  if (image_.kind() == Kind::blackWhite) {
    for (int x = left; x < left + count; ++x) *to++ = bit(row, x) ? 255 : 0;
  } else if (image_.kind() == Kind::palette) {
    for (int x = left; x < left + count; ++x, to += 3) {
      std::copy_n(palette_[row[x]].begin(), 3, to);
    }
  } else {
    const std::size_t planes = inks_.size();
    const std::uint8_t* from = row + std::size_t(left) * planes;
    for (int x = 0; x < count; ++x, from += planes, to += 4) {
      unsigned sum[4] = {};
      for (std::size_t ink = 0; ink < planes; ++ink) {
        for (std::size_t i = 0; i < 4; ++i) sum[i] += from[ink] * inks_[ink][i];
      }
      for (std::size_t i = 0; i < 4; ++i) {
        to[i] = static_cast<std::uint8_t>(std::min(255u, (sum[i] + 127) / 255));
      }
    }
  }
}

}  // namespace raster
