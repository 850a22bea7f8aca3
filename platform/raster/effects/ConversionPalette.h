// The palette that a picture gets when its colours are limited.
#pragma once

#include "raster/Palettes.h"
#include "raster/effects/Run.h"

namespace raster::effects {

struct PaletteOptions {
  /// The numbers stand in macros.
  enum Kind {
    uniform = 0,
    standard = 1,
    adaptive = 2,   ///< the colours of the picture
    optimised = 3,  ///< the same, and a favourite counts more
    heat = 4,
    grey = 5,
    system = 6,
    web = 7,
    webFromWhite = 8,
  };
  int kind = optimised;
  int colours = 256;  ///< 2 to 256, for computed palettes
  /// Of the picture before its colours are counted, in percent.
  int smoothing = 0;
  std::optional<Favourite> favourite;
};

Outcome<PalettePtr> conversionPalette(const Image& image, const PaletteOptions& options,
                                      const Run& run);

}  // namespace raster::effects
