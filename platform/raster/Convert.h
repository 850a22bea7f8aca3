// Turns images of one kind into another.
#pragma once

#include <span>

#include "base/Result.h"
#include "raster/Image.h"

namespace raster {

/// How colours that the target lacks are made up from its others. The numbers stand in macros.
enum class Dither {
  none = 1,
  floydSteinberg = 2,
  ordered = 3,
  stucki = 7,
  jarvis = 8,
  scattered = 9,  ///< as quick as an ordered pattern, without its regularity
};

struct Reduction {
  Dither dither = Dither::none;
  /// Of the dithering, in percent.
  int strength = 100;
  /// For the kind `palette`; null computes the best one.
  PalettePtr palette = nullptr;
  /// For black and white: the grey from which on a pixel is white.
  int threshold = 128;
};

/// Resolution and alpha stay. The numbers become those of the drawing's colours, so that a profile
/// of the picture's own is used up. Into deviceN there is no way.
Outcome<ImagePtr> converted(const Image& image, Kind kind, const colour::Conversion& conversion,
                            const Reduction& reduction = {});

/// Painted pixels as those of an RGB image and of its alpha. Answers whether all are opaque.
bool toRgb(std::span<const std::uint32_t> painted, std::uint8_t* rgb, std::uint8_t* alpha);
/// A painted picture as an RGB image, with alpha unless all of it is opaque.
Outcome<ImagePtr> imageOf(const Picture& picture);

}  // namespace raster
