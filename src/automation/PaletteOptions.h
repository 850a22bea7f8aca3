// The colours of a picture that has few of them, as macros choose them.
#pragma once

#include "module/automation/DrawingChoices.h"
#include "module/automation/Records.h"
#include "raster/Convert.h"

struct StructPaletteOptions : Record<StructPaletteOptions> {
  static const com::Class& type();

  std::int32_t colours = 256;
  std::int32_t ditherIntensity = 100;
  /// In percent; noise then takes no colours for itself.
  std::int32_t smoothing = 0;
  kvtDitherType dither = kvtDitherType::none;
  kvtImagePaletteType palette = kvtImagePaletteType::optimized;
  // One colour that an optimised palette should render well; see raster::Favourite.
  bool prefersColour = false;
  std::int32_t preferred = 0xFFFFFF;  // red in the lowest byte
  std::int32_t importance = 500;
  std::int32_t lightness = 300;
  std::int32_t toleranceA = 300;
  std::int32_t toleranceB = 100;
  /// A palette, the name of one, or an array of colours, as objects or as numbers.
  VARIANT custom;
};

/// At most so many colours, as they suit the picture.
raster::PalettePtr paletteOf(const StructPaletteOptions& wanted, int most,
                             const raster::Image& image, const colour::Conversion& conversion);
raster::Reduction ditheringOf(const StructPaletteOptions& wanted);
