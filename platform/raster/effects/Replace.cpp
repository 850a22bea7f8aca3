#include "raster/effects/Replace.h"

#include <cstring>
#include <vector>

#include "raster/Rows.h"
#include "raster/effects/Hls.h"
#include "raster/effects/Pixels.h"

namespace raster::effects {

namespace {

using colour::PixelFormat;

using Bytes = std::array<std::uint8_t, 8>;

/// A colour as it lies in a row of pixels.
Bytes pixelOf(const RgbParts& colour, PixelFormat format, const colour::Conversion& conversion) {
  const auto byte = [&](std::size_t i) { return std::uint8_t(std::clamp(colour[i], 0, 255)); };
  const std::uint8_t rgb[] = {byte(2), byte(1), byte(0)};
  Bytes pixel{};
  conversion.pixels(PixelFormat::rgb8, format)->row(rgb, pixel.data(), 1);
  return pixel;
}

RgbLevels levelsOf(const std::uint8_t* pixel) {
  return {pixel[2], pixel[1], pixel[0]};
}

bool isNeutral(const std::uint8_t* rgb) {
  return rgb[0] == rgb[1] && rgb[1] == rgb[2];
}

class Matcher {
 public:
  Matcher(const ColourMatch& match, PixelFormat format, const colour::Conversion& conversion)
      : isExact_(match.tolerance <= 0),
        leavesGreys_(match.leavesGreys != 0),
        bytes_(colour::bytesPerPixel(format)),
        pixel_(pixelOf(match.colour, format, conversion)),
        hue_(toHls(match.colour, 255).hue) {
    const int tolerance = std::clamp(match.tolerance, 0, 100);
    reach_ = std::max((tolerance * tolerance * 16384 + 5000) / 10000, 1);
  }

  /// From 0 to 256, for a pixel as it lies in the picture and as RGB.
  int operator()(const std::uint8_t* pixel, const std::uint8_t* rgb) const {
    if (leavesGreys_ && isNeutral(rgb)) return 0;
    if (isExact_) return std::memcmp(pixel, pixel_.data(), bytes_) == 0 ? 256 : 0;
    const int apart = std::abs(toHls(levelsOf(rgb), 255).hue - hue_);
    const int distance = std::min(apart, fullTurn - apart) * 16384 / (fullTurn / 2);
    return distance > reach_ ? 0 : 256 - distance * 192 / reach_;
  }

 private:
  bool isExact_;
  bool leavesGreys_;
  std::size_t bytes_;
  Bytes pixel_;
  int hue_;
  int reach_;
};

/// How far a part of a colour goes towards the other end, of 256.
int shareOf(int from, int to, int full, int whole) {
  if (to < from) return (to - from) * whole / from;
  return from == full ? 0 : (to - from) * whole / (full - from);
}

int moved(int value, int share) {
  return share >= 0 ? value + ((fullPart - value) * share + 128) / 256
                    : ((share + 256) * value + 128) / 256;
}

}  // namespace

Outcome<ImagePtr> replaced(const Image& image, const ColourReplacement& replacement,
                           const Run& run) {
  const PixelFormat format = pixelFormatOf(image.kind());
  const std::size_t bytes = colour::bytesPerPixel(format);
  const Matcher matches({replacement.from, replacement.tolerance, replacement.leavesGreys}, format,
                        run.conversion);
  const bool isFlat = replacement.isFlat || replacement.tolerance <= 0;
  const Bytes flat = pixelOf(replacement.to, format, run.conversion);

  const Hls from = toHls(replacement.from, 255);
  const Hls to = toHls(replacement.to, 255);
  const int lighter = shareOf(from.lightness, to.lightness, fullPart, 256);
  const int stronger = shareOf(from.saturation, to.saturation, fullPart, 256);
  const auto recolour = [&](std::uint8_t* pixel) {
    Hls hls = toHls(levelsOf(pixel), 255);
    hls = {to.hue, moved(hls.lightness, lighter), moved(hls.saturation, stronger)};
    const auto [red, green, blue] = toRgb(hls, 255);
    pixel[0] = std::uint8_t(blue);
    pixel[1] = std::uint8_t(green);
    pixel[2] = std::uint8_t(red);
  };

  const auto toRgbRow = run.conversion.pixels(format, PixelFormat::rgb8);
  const auto back = run.conversion.pixels(PixelFormat::rgb8, format);
  return eachPixel(image, run,
                   [&](Kind, const std::uint8_t* source, std::uint8_t* target, int pixels) {
                     const std::size_t count = std::size_t(pixels);
                     std::vector<std::uint8_t> rgb(count * 3), changed(count * bytes);
                     std::vector<bool> isMatch(count);
                     toRgbRow->row(source, rgb.data(), count);
                     for (std::size_t x = 0; x < count; ++x) {
                       isMatch[x] = matches(source + x * bytes, &rgb[x * 3]) > 0;
                       if (isMatch[x] && !isFlat) recolour(&rgb[x * 3]);
                     }
                     if (!isFlat) back->row(rgb.data(), changed.data(), count);
                     // All others stay as they are, to the last bit.
                     for (std::size_t x = 0; x < count; ++x) {
                       const std::uint8_t* const pixel = !isMatch[x] ? source + x * bytes
                                                         : isFlat    ? flat.data()
                                                                     : &changed[x * bytes];
                       std::memmove(target + x * bytes, pixel, bytes);
                     }
                   });
}

Outcome<ImagePtr> maskOf(const Image& image, const ColourMatch& match, const Run& run) {
  const PixelFormat format = image.palette() ? PixelFormat::rgb8 : pixelFormatOf(image.kind());
  const std::size_t bytes = colour::bytesPerPixel(format);
  const Matcher matches(match, format, run.conversion);
  const Rows rows(image, format, run.conversion);
  const auto toRgbRow = run.conversion.pixels(format, PixelFormat::rgb8);
  auto mask = Builder::make(Kind::mask, image.size());
  if (!mask) return mask.result();
  const std::size_t width = std::size_t(image.width());
  const Result done = onStripes(run, image.size(), [&](int first, int last) {
    std::vector<std::uint8_t> plain(width * bytes), rgb(width * 3);
    for (int y = first; y < last; ++y) {
      rows.read(y, 0, image.width(), plain.data());
      toRgbRow->row(plain.data(), rgb.data(), width);
      for (std::size_t x = 0; x < width; ++x) {
        const int weight = std::min(matches(&plain[x * bytes], &rgb[x * 3]), 255);
        const int seen = image.alpha() ? image.alpha()->row(y)[x] : 255;
        mask->row(y)[x] = std::uint8_t(weight * seen / 255);
      }
    }
  });
  if (!done) return done;
  mask->properties.horizontal = image.properties().horizontal;
  mask->properties.vertical = image.properties().vertical;
  return mask->finish();
}

HlsShift shiftBetween(const colour::Colour& from, const colour::Colour& to,
                      const colour::Conversion& conversion) {
  const auto a = conversion.convert(from, colour::Model::hls);
  const auto b = conversion.convert(to, colour::Model::hls);
  const int hue = (b[0] - a[0] + 360) % 360;
  return {hue > 180 ? hue - 360 : hue, shareOf(a[1], b[1], 255, 100),
          shareOf(a[2], b[2], 255, 100)};
}

colour::Colour shifted(const colour::Colour& colour, const HlsShift& shift,
                       const colour::Conversion& conversion) {
  const auto hls = conversion.convert(colour, colour::Model::hls);
  const auto part = [](int value, int percent) {
    return percent < 0 ? (value * (percent + 100) + 50) / 100
                       : value + ((255 - value) * percent + 50) / 100;
  };
  return {colour::Model::hls,
          {((hls[0] + shift.hue) % 360 + 360) % 360, part(hls[1], shift.lightness),
           part(hls[2], shift.saturation), 0}};
}

}  // namespace raster::effects
