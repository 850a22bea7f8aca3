#include "raster/ColourMode.h"

#include <algorithm>

#include "raster/Builder.h"
#include "raster/Palettes.h"

namespace raster {
namespace {

using colour::Conversion;

Outcome<ImagePtr> made(const Image& image, Kind kind, const Conversion& conversion) {
  return converted(image, kind, conversion);
}

Outcome<ImagePtr> made(const Image& image, const BlackAndWhite& how, const Conversion& conversion) {
  return how.halftone ? halftoned(image, *how.halftone, conversion)
                      : converted(image, Kind::blackWhite, conversion, how.reduction);
}

Outcome<ImagePtr> made(const Image& image, const Paletted& how, const Conversion& conversion) {
  const auto palette = [&] {
    if (how.palette) return how.palette;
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
  return converted(image, Kind::palette, conversion,
                   {.dither = how.dither, .strength = how.strength, .palette = palette()});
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
