#include "raster/ColourMode.h"

#include <algorithm>

#include "raster/Builder.h"
#include "raster/Palettes.h"

namespace raster {
namespace {

using colour::Conversion;

constexpr int full = 255;

/// From 0 to 1. Between its handles the curve runs straight.
double coverage(const Duotone::Ink& ink, int darkness) {
  if (ink.curve.empty()) return 0;
  const auto next = std::ranges::lower_bound(ink.curve, darkness, {}, &Duotone::Handle::darkness);
  if (next == ink.curve.begin()) return double(next->ink) / full;
  const Duotone::Handle& before = next[-1];
  if (next == ink.curve.end()) return double(before.ink) / full;
  const double part = double(darkness - before.darkness) / (next->darkness - before.darkness);
  return (before.ink + part * (next->ink - before.ink)) / full;
}

/// Each ink takes its share of the light that the others have left.
PalettePtr paletteOf(const Duotone& duotone, const Conversion& conversion) {
  std::vector<Rgb> colours;
  for (int grey = 0; grey <= full; ++grey) {
    double red = full, green = full, blue = full;
    for (int i = 0; i < std::min<int>(duotone.inkCount, duotone.inks.size()); ++i) {
      const Rgb ink = conversion.rgb(duotone.inks[i].colour);
      const double covered = std::clamp(coverage(duotone.inks[i], full - grey), 0.0, 1.0) / full;
      red *= 1 - covered * (full - ink.red);
      green *= 1 - covered * (full - ink.green);
      blue *= 1 - covered * (full - ink.blue);
    }
    colours.push_back(
        {std::uint8_t(red + 0.5), std::uint8_t(green + 0.5), std::uint8_t(blue + 0.5)});
  }
  return std::make_shared<const Palette>(std::move(colours));
}

Outcome<ImagePtr> made(const Image& image, Kind kind, const Conversion& conversion) {
  return converted(image, kind, conversion);
}

Outcome<ImagePtr> made(const Image& image, const BlackAndWhite& how, const Conversion& conversion) {
  return how.halftone ? halftoned(image, *how.halftone, conversion)
                      : converted(image, Kind::blackWhite, conversion, how.reduction);
}

Outcome<ImagePtr> made(const Image& image, const Paletted& how, const Conversion& conversion) {
  const auto palette = [&] {
    switch (how.colours) {
      case Paletted::Colours::uniform:
        return uniformPalette();
      case Paletted::Colours::standard:
        return standardPalette();
      case Paletted::Colours::grey:
        return greyPalette();
      default:
        return optimisedPalette(image, how.count, conversion);
    }
  };
  return converted(image, Kind::palette, conversion, {.dither = how.dither, .palette = palette()});
}

Outcome<ImagePtr> made(const Image& image, const Duotone& duotone, const Conversion& conversion) {
  // The pixels of a duotone are the greys that it was made from.
  const Outcome<ImagePtr> grey = image.isDuotone()
                                     ? Outcome<ImagePtr>(image.with(image.properties()))
                                     : converted(image, Kind::grey, conversion);
  if (!grey) return grey;
  Outcome<Builder> builder = Builder::make(Kind::palette, image.size());
  if (!builder) return builder.result();
  for (int y = 0; y < image.height(); ++y) {
    std::copy_n((*grey)->row(y), image.width(), builder->row(y));
  }
  builder->properties = (*grey)->properties();
  builder->properties.palette = paletteOf(duotone, conversion);
  builder->properties.duotone = std::make_shared<const Duotone>(duotone);
  return builder->finish();
}

}  // namespace

Outcome<ImagePtr> inMode(const Image& image, const ColourMode& mode, const Conversion& conversion) {
  return std::visit([&](const auto& how) { return made(image, how, conversion); }, mode);
}

}  // namespace raster
