// Palettes that are known beforehand, and those computed from a picture.
#pragma once

#include <optional>

#include "raster/Image.h"

namespace raster {

/// 256 levels.
PalettePtr greyPalette();
/// Colours spread evenly over all there are.
PalettePtr uniformPalette();
/// The 16 colours that every screen has had, then 216 even ones and greys between them.
PalettePtr standardPalette();

/// What a body shows as it grows hotter: black, red, yellow, white.
PalettePtr heatPalette();
/// The 216 colours that web browsers agree on, from black or from white.
PalettePtr webPalette(bool fromWhite = false);

/// A colour that a computed palette should render well, at the cost of others.
struct Favourite {
  Rgb colour;
  /// By how many percent its neighbourhood counts more: -100 to 500.
  int importance = 0;
  /// How far the neighbourhood reaches in L, a and b, in tenths.
  int lightness = 300;
  int greenToRed = 300;
  int blueToYellow = 100;
};

/// The 2 to 256 colours that come closest to a picture.
PalettePtr optimisedPalette(const Image& image, int colours, const colour::Conversion& conversion,
                            const std::optional<Favourite>& favourite = {});

}  // namespace raster
