// The picture of a mask: how bright it is from place to place.
#pragma once

#include <functional>
#include <span>

#include "filters/foreign/Port.h"
#include "geometry/Segment.h"

namespace foreign {

/// Paints areas one upon the other, each with its fill, on black. `levelOf` tells how bright a
/// colour is, from 0 to 1. No image where that would take long.
Picture pictureOfLevels(std::span<const Shape> shapes, const geometry::Box& area,
                        const std::function<double(const colour::Colour&)>& levelOf);

}  // namespace foreign
