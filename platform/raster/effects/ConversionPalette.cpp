#include "raster/effects/ConversionPalette.h"

#include "base/Strings.h"
#include "names/texts/bitmap-effects.h"
#include "raster/effects/Convolution.h"

namespace raster::effects {

Outcome<PalettePtr> conversionPalette(const Image& image, const PaletteOptions& options,
                                      const Run& run) {
  switch (options.kind) {
    case PaletteOptions::standard:
      return standardPalette();
    case PaletteOptions::adaptive:
    case PaletteOptions::optimised:
      break;
    case PaletteOptions::heat:
      return heatPalette();
    case PaletteOptions::grey:
      return greyPalette();
    case PaletteOptions::web:
      return webPalette();
    case PaletteOptions::webFromWhite:
      return webPalette(true);
    default:
      return uniformPalette();
  }
  if (options.colours < 2 || options.colours > 256) {
    return Result::failure(texts::effectPaletteSize);
  }
  ImagePtr smooth;
  if (options.smoothing > 0) {
    const auto softer = softened(image, {options.smoothing}, run);
    if (!softer) return softer.result();
    smooth = *softer;
  }
  const bool hasFavourite = options.kind == PaletteOptions::optimised;
  return optimisedPalette(smooth ? *smooth : image, options.colours, run.conversion,
                          hasFavourite ? options.favourite : std::nullopt);
}

}  // namespace raster::effects
