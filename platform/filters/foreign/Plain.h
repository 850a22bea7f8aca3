// Gradients, transparent and turned pictures for formats that have none, or others.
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

/// One that was turned or leans, of the kind `rgb`, as a picture that stands upright around it. The
/// colours of its edges go on beyond them, to be cut off.
Outcome<Picture> upright(const Picture& picture);

}  // namespace foreign
