// Turns a picture into curves.
#pragma once

#include <string>

#include "base/Result.h"
#include "raster/Image.h"

namespace foreign {

struct Tracing {
  /// 2 to 32: each becomes shapes of one colour.
  int colours = 2;
  /// Spots of fewer pixels are left out.
  int smallestSpot = 4;
  /// Of corners, in percent: 0 leaves polygons.
  int smoothness = 75;
  /// What is white is paper then and stays empty, as hidden parts do. On clear ground, where this
  /// is 0, it is a colour like all others.
  int isOnPaper = 1;
};

/// An SVG drawing as large as the picture is on paper.
Outcome<std::string> traced(const raster::Image& image, const Tracing& tracing);

}  // namespace foreign
