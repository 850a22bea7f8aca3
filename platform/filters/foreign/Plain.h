// Gradients and transparent pictures for formats that have neither, or others.
#pragma once

#include "colour/Conversion.h"
#include "filters/foreign/Port.h"
#include "geometry/Segment.h"

namespace foreign {

/// Areas of one colour, each upon the ones before, that together cover the page's area.
std::vector<Shape> bandsOf(const Gradient& gradient, const geometry::Box& area,
                           const colour::Conversion& colours);

/// With more stops where inks run into each other: programs mix light, and inks mix otherwise.
std::vector<Stop> stopsInLight(const std::vector<Stop>& stops, const colour::Conversion& colours);

/// The picture as it looks on white paper.
Outcome<raster::ImagePtr> onPaper(const raster::Image& image, raster::Kind kind,
                                  const colour::Conversion& colours);

}  // namespace foreign
