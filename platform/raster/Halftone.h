// Greys made of black dots, as in print.
#pragma once

#include "base/Result.h"
#include "raster/Image.h"

namespace raster {

/// The numbers stand in macros.
enum class Dot { square = 0, round = 1, line = 2, cross = 3 };

struct Halftone {
  Dot dot = Dot::round;
  /// Of the rows of dots, in degrees.
  int angle = 45;
  /// From one dot to the next, in pixels.
  int distance = 4;
};

/// A black and white picture.
Outcome<ImagePtr> halftoned(const Image& image, const Halftone& halftone,
                            const colour::Conversion& conversion);

}  // namespace raster
