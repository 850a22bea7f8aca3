// Pictures with hidden parts, for filters that mix neighbours: each colour counts as much as it is
// seen, and alpha is one more sample of every pixel.
#pragma once

#include "raster/Stripes.h"
#include "raster/effects/Grid.h"

namespace raster::effects {

OwnGrid<std::uint16_t> weighted(const Image& image);

/// Fills an image that is as large as the samples, and gives it their alpha.
Result unweighted(const Grid<const std::uint16_t>& samples, Builder& image);

}  // namespace raster::effects
