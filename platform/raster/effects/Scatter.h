// Effects that play dice: the same ones each time.
#pragma once

#include "raster/effects/Replace.h"

namespace raster::effects {

struct Noise {
  enum Kind { gaussian = 0, impulse = 1, uniform = 2 };
  enum ColourMode {
    grey = 0,      ///< all channels change alike
    coloured = 1,  ///< each for itself
    blended = 2,   ///< towards the colour
  };
  int kind = gaussian;
  int colourMode = grey;
  int level = 50;    ///< 0 to 100
  int density = 50;  ///< percent of all pixels, from 1
  RgbParts colour{};
};
Outcome<ImagePtr> withNoise(const Image& image, const Noise& noise, const Run& run);

struct Scatter {
  int width = 10;  ///< of the rectangle around each pixel from which it is taken: 1 to 1000
  int height = 10;
};
Outcome<ImagePtr> scattered(const Image& image, const Scatter& scatter, const Run& run);

}  // namespace raster::effects
