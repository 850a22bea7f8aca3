/*
 * Counts the levels of a picture row by row, after cutting the area to the picture and reducing 16
 * bits to 8. Each row is read in its own colour model without the profile, and a row of greys is
 * derived from it. Every pixel that is not hidden then adds one to the grey counts and one to each
 * channel.
 */
#include "raster/Histogram.h"

#include "raster/Rows.h"

namespace raster {

namespace {

using colour::PixelFormat;

/// 256 levels are enough.
PixelFormat formatOf(Kind kind) {
  const PixelFormat format = pixelFormatOf(kind);
  if (format == PixelFormat::rgb16) return PixelFormat::rgb8;
  return format == PixelFormat::grey16 ? PixelFormat::grey8 : format;
}

/// The sample of a pixel that belongs to a channel: red comes first, though it lies last.
std::size_t placeOf(std::size_t channel, PixelFormat format) {
  // RGB samples lie as blue, green, red, so channel 0 is read from place 2 and channel 2 from
  // place 0.
  return format == PixelFormat::rgb8 ? 2 - channel : channel;
}

}  // namespace

Histogram histogram(const Image& image, const PixelRect& area, const colour::Conversion& conversion,
                    const Image* mask) {
  const PixelRect inside = area.intersected(image.area());
  const PixelFormat format = formatOf(image.kind());
  const std::size_t samples = colour::bytesPerPixel(format);
  Histogram result;
  // Sized before the return below, so that an empty area still yields a full set of channels, all
  // zero.
  result.channels.resize(samples);
  if (inside.isEmpty()) return result;
  // A mask that doesn't fit is ignored rather than reported; its rows could not be read at the
  // same places.
  if (mask && (!mask->isMask() || mask->size() != image.size())) mask = nullptr;

  // The numbers as they stand in the picture, whatever its profile makes of them.
  const ImagePtr bare = [&] {
    Properties properties = image.properties();
    properties.profile = nullptr;
    return image.with(std::move(properties));
  }();
  const Rows rows(*bare, format, conversion);
  const auto greys = conversion.pixels(format, PixelFormat::grey8);
  const auto width = static_cast<std::size_t>(inside.width());
  std::vector<std::uint8_t> pixels(width * samples);
  std::vector<std::uint8_t> grey(width);
  for (int y = inside.top; y < inside.bottom; ++y) {
    rows.read(y, inside.left, inside.width(), pixels.data());
    if (format == PixelFormat::lab8) {
      // L is the first sample and serves as the grey without conversion.
      for (std::size_t x = 0; x < width; ++x) grey[x] = pixels[x * samples];
    } else {
      greys->row(pixels.data(), grey.data(), width);
    }
    // Both pointers start at the left edge of the area, so that x counts from there as it does in
    // `pixels`.
    const std::uint8_t* alpha = image.alpha() ? image.alpha()->row(y) + inside.left : nullptr;
    const std::uint8_t* shown = mask ? mask->row(y) + inside.left : nullptr;
    for (std::size_t x = 0; x < width; ++x) {
      // Only a value of 0 leaves a pixel out; one that is barely visible counts as much as an
      // opaque one.
      if ((alpha && alpha[x] == 0) || (shown && shown[x] == 0)) continue;
      ++result.all[grey[x]];
      for (std::size_t i = 0; i < samples; ++i) {
        ++result.channels[i][pixels[x * samples + placeOf(i, format)]];
      }
    }
  }
  return result;
}

}  // namespace raster
