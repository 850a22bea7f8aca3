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
};

/// An SVG drawing as large as the picture is on paper. White paper and hidden parts stay empty; on
/// clear ground white is a colour like all others.
Outcome<std::string> traced(const raster::Image& image, const Tracing& tracing);

}  // namespace foreign
