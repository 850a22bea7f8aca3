// Pictures made of tiles of one colour.
#pragma once

#include "raster/effects/Run.h"

namespace raster::effects {

struct Mosaic {
  enum Shape { square = 0, rectangle = 1, round = 2 };
  int shape = square;
  /// In pixels, 1 to 1000. Round tiles lie in rings as wide as their height; their width is an
  /// angle, of 0.8 degrees for each.
  int width = 10;
  int height = 10;
  int opacity = 100;  ///< 1 to 100
  /// Of the rings, in percent of the picture's width and height.
  int centreX = 50;
  int centreY = 50;
};
Outcome<ImagePtr> tiled(const Image& image, const Mosaic& mosaic, const Run& run);

}  // namespace raster::effects
