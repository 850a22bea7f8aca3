// Keeps the structures of one size in a picture's light, and weakens finer and coarser ones.
#pragma once

#include "raster/effects/Run.h"

namespace raster::effects {

struct FrequencyBand {
  int position = 0;  ///< 0 for the coarsest structures, 100 for the finest
  int width = 50;    ///< of the band: 0 is the widest, 100 the narrowest
};
/// For greys and RGB.
Outcome<ImagePtr> bandPassed(const Image& image, const FrequencyBand& band, const Run& run);

}  // namespace raster::effects
