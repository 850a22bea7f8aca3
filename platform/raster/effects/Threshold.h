// Effects that leave only light and dark.
#pragma once

#include "raster/effects/Run.h"

namespace raster::effects {

struct Threshold {
  /// 0 for the colour's luminance; 1 to 4 for red, green, blue or for an ink alone.
  int channel = 0;
  /// 0 changes what is not above the threshold, 1 what is not below it, 2 everything.
  int mode = 0;
  int low = 0;
  int threshold = 127;
  int high = 255;
};
Outcome<ImagePtr> thresholded(const Image& image, const Threshold& threshold, const Run& run);

/// Pure black and white out of a scan, whose paper may be dark or unevenly lit.
struct TwoLevels {
  /// One threshold for all of the picture, instead of one that follows the paper.
  int isGlobal = 0;
  /// 0 is all black, 50 what the picture says, 100 all white.
  int bias = 50;
};
/// The answer is a picture of greys that are 0 or 255.
Outcome<ImagePtr> inTwoLevels(const Image& image, const TwoLevels& levels, const Run& run);

}  // namespace raster::effects
