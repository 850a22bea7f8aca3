// Blurs as a lens out of focus does.
#pragma once

#include "raster/effects/Run.h"

namespace raster::effects {

struct Blur {
  int radius = 500;  ///< in hundredths of a pixel
};

constexpr int largestBlur = 100'000;

/// How many pixels around one still get something of its colour that can be seen.
constexpr int reachOf(const Blur& blur) {
  return (blur.radius * 5 / 2 + 99) / 100;
}

/// The colours of hidden pixels don't spread.
Outcome<ImagePtr> blurred(const Image& image, const Blur& blur, const Run& run);

}  // namespace raster::effects
