// Quick changes of size inside a filter.
#pragma once

#include "raster/effects/Grid.h"

namespace raster::effects {

/// Each new pixel is the mean of the area that it covers.
template <class Sample>
void shrink(const Grid<const Sample>& from, const Grid<Sample>& to);

/// Blends from one pixel to the next.
template <class Sample>
void enlarge(const Grid<const Sample>& from, const Grid<Sample>& to);

}  // namespace raster::effects
