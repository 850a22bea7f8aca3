// The ways in which the user can have a picture's colours changed, each with its settings.
#pragma once

#include <optional>
#include <variant>

#include "raster/Convert.h"
#include "raster/Duotone.h"
#include "raster/Halftone.h"

namespace raster {

struct BlackAndWhite {
  Reduction reduction = {};
  /// In place of the reduction.
  std::optional<Halftone> halftone = {};
};

struct Paletted {
  enum class Colours { optimised, uniform, standard, grey };
  Colours colours = Colours::optimised;
  /// Of an optimised palette.
  int count = 256;
  Dither dither = Dither::none;
  /// Of the dithering, in percent.
  int strength = 100;
  /// In place of one of these.
  PalettePtr palette = nullptr;
};

using ColourMode = std::variant<Kind, BlackAndWhite, Paletted, Duotone>;

Outcome<ImagePtr> inMode(const Image& image, const ColourMode& mode,
                         const colour::Conversion& conversion);

}  // namespace raster
