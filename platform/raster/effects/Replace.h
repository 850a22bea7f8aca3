// Finding a colour in a picture, and giving it another one.
#pragma once

#include <array>

#include "raster/effects/Run.h"

namespace raster::effects {

using RgbParts = std::array<int, 3>;  ///< red, green and blue from 0 to 255

struct ColourMatch {
  RgbParts colour{};
  /// 0 finds this colour alone, more finds all colours of a similar hue: up to 100.
  int tolerance = 50;
  int leavesGreys = 0;
};

struct ColourReplacement {
  RgbParts from{};
  RgbParts to{};
  int tolerance = 50;
  int leavesGreys = 0;
  /// Paints with the new colour. Otherwise shades stay: only the hue is the new one's, and
  /// lightness and saturation shift as they do between the two colours.
  int isFlat = 0;
};
Outcome<ImagePtr> replaced(const Image& image, const ColourReplacement& replacement,
                           const Run& run);

/// How well each pixel matches. What the picture hides does not.
Outcome<ImagePtr> maskOf(const Image& image, const ColourMatch& match, const Run& run);

}  // namespace raster::effects
