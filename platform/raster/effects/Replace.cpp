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
Bytes pixelOf(const RgbParts& colour, const colour::PixelConversion& toPixels) {
  const auto byte = [&](std::size_t i) { return std::uint8_t(std::clamp(colour[i], 0, 255)); };
  const std::uint8_t rgb[] = {byte(2), byte(1), byte(0)};
  Bytes pixel{};
  toPixels.row(rgb, pixel.data(), 1);
  return pixel;
}

/// From colours as they are seen to the numbers of an image, which may have a profile of its own.
std::shared_ptr<const colour::PixelConversion> wayBack(const Image& image, PixelFormat format,
                                                       const colour::Conversion& conversion) {
  const colour::WorkingSpace& seen = conversion.space();
  colour::WorkingSpace own = seen;
  if (format == PixelFormat::rgb8) own.rgb = image.properties().profile;
  if (format == PixelFormat::cmyk8) own.cmyk = image.properties().profile;
  const auto inside = colour::Conversion::make(own);
  if (!image.properties().profile || !inside) return conversion.pixels(PixelFormat::rgb8, format);
  const colour::ProfilePtr& shown = seen.rgb ? seen.rgb : colour::Profile::sRgb();
  return (*inside)->pixels(PixelFormat::rgb8, format, shown);
}

RgbLevels levelsOf(const std::uint8_t* pixel) {
  return {pixel[2], pixel[1], pixel[0]};
}

bool isNeutral(const std::uint8_t* rgb) {
  return rgb[0] == rgb[1] && rgb[1] == rgb[2];
}

class Matcher {
 public:
  explicit Matcher(const ColourMatch& match)
      : isExact_(match.tolerance <= 0),
        leavesGreys_(match.leavesGreys != 0),
        hasHue_(spreadOf(match.colour) > greySpread),
        colour_(match.colour),
        hue_(toHls(match.colour, 255).hue) {
    const int tolerance = std::clamp(match.tolerance, 0, 100);
    reach_ = std::max((tolerance * tolerance * farthest + 5000) / 10000, 1);
  }

  /// From 0 to 256, for a pixel as it is seen, in whichever inks: so the user has picked it.
  int operator()(const std::uint8_t* rgb) const {
    if (leavesGreys_ && isNeutral(rgb)) return 0;
    if (isExact_) return levelsOf(rgb) == colour_ ? 256 : 0;
    const int distance = hasHue_ ? turnTo(levelsOf(rgb)) : wayTo(levelsOf(rgb));
    return distance > reach_ ? 0 : 256 - distance * 192 / reach_;
  }

 private:
  static constexpr int farthest = 16384;

  static int spreadOf(const RgbLevels& rgb) {
    return std::ranges::max(rgb) - std::ranges::min(rgb);
  }

  int turnTo(const RgbLevels& rgb) const {
    if (spreadOf(rgb) <= greySpread) return farthest;
    const int apart = std::abs(toHls(rgb, 255).hue - hue_);
    return std::min(apart, fullTurn - apart) * farthest / (fullTurn / 2);
  }

  /// Black, white and greys are found by how light they are, and by having no colour.
  int wayTo(const RgbLevels& rgb) const {
    int most = 0;
    for (std::size_t i = 0; i < 3; ++i) most = std::max(most, std::abs(rgb[i] - colour_[i]));
    return most * farthest / 255;
  }

  bool isExact_;
  bool leavesGreys_;
  bool hasHue_;
  RgbLevels colour_;
  int hue_;
  int reach_;
};

/// How far a part of a colour goes towards the other end, of 256.
int shareOf(int from, int to) {
  if (to < from) return (to - from) * 256 / from;
  return from == fullPart ? 0 : (to - from) * 256 / (fullPart - from);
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
  const Matcher matches({replacement.from, replacement.tolerance, replacement.leavesGreys});
  const bool isFlat = replacement.isFlat || replacement.tolerance <= 0;
  // As the dialog begins, and nobody wants all shades of a hue to become the same one.
  if (!isFlat && replacement.from == replacement.to) return image.with(image.properties());
  const auto toRgbRow =
      run.conversion.pixels(format, PixelFormat::rgb8, image.properties().profile);
  const auto back = wayBack(image, format, run.conversion);
  const Bytes flat = pixelOf(replacement.to, *back);

  const Hls from = toHls(replacement.from, 255);
  const Hls to = toHls(replacement.to, 255);
  const int lighter = shareOf(from.lightness, to.lightness);
  const int stronger = shareOf(from.saturation, to.saturation);
  const auto recolour = [&](std::uint8_t* pixel) {
    Hls hls = toHls(levelsOf(pixel), 255);
    hls = {to.hue, moved(hls.lightness, lighter), moved(hls.saturation, stronger)};
    const auto [red, green, blue] = toRgb(hls, 255);
    pixel[0] = std::uint8_t(blue);
    pixel[1] = std::uint8_t(green);
    pixel[2] = std::uint8_t(red);
  };

  return eachPixel(image, run,
                   [&](Kind, const std::uint8_t* source, std::uint8_t* target, int pixels) {
                     const std::size_t count = std::size_t(pixels);
                     std::vector<std::uint8_t> rgb(count * 3), changed(count * bytes);
                     std::vector<bool> isMatch(count);
                     toRgbRow->row(source, rgb.data(), count);
                     for (std::size_t x = 0; x < count; ++x) {
                       isMatch[x] = matches(&rgb[x * 3]) > 0;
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
  const Matcher matches(match);
  const Rows rows(image, PixelFormat::rgb8, run.conversion);
  auto mask = Builder::make(Kind::mask, image.size());
  if (!mask) return mask.result();
  const std::size_t width = std::size_t(image.width());
  const Result done = onStripes(run, image.size(), [&](int first, int last) {
    std::vector<std::uint8_t> rgb(width * 3);
    for (int y = first; y < last; ++y) {
      rows.read(y, 0, image.width(), rgb.data());
      for (std::size_t x = 0; x < width; ++x) {
        const int weight = std::min(matches(&rgb[x * 3]), 255);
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

}  // namespace raster::effects
