// Effects that ask for the hue of each pixel.
#pragma once

#include <array>

#include "raster/effects/Run.h"

namespace raster::effects {

/// Values for all colours, for red, yellow, green, cyan, blue and magenta, and for greys. Between
/// two hues they blend.
using ByHue = std::array<int, 8>;

struct HueSaturation {
  int shown = 0;       ///< which of the eight the user saw last
  ByHue hue{};         ///< -180 to 180 degrees; a single hue moves by a third of that
  ByHue saturation{};  ///< -100 to 100
  ByHue lightness{};
};
Outcome<ImagePtr> recoloured(const Image& image, const HueSaturation& change, const Run& run);

/// Percent of ink for red, yellow, green, cyan, blue and magenta parts, then for black, middle and
/// white greys: all from -100 to 100.
struct SelectiveColour {
  using Inks = std::array<int, 9>;

  int shown = 0;  ///< which of the nine the user saw last
  Inks cyan{};
  Inks magenta{};
  Inks yellow{};
  Inks black{};
  int isRelative = 0;  ///< a share of the ink that is there, instead of so much more
};
Outcome<ImagePtr> selectivelyInked(const Image& image, const SelectiveColour& change,
                                   const Run& run);

/// Greys of the colours' lightness. The picture keeps its colour mode.
Outcome<ImagePtr> withoutColour(const Image& image, const Run& run);

}  // namespace raster::effects
