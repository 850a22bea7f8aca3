// Shapes and pictures of vector movies.
#pragma once

#include <optional>
#include <string>

#include "colour/Conversion.h"
#include "filters/foreign/Port.h"

namespace foreign::swf {

/// The tag of a shape, which gets this number.
std::string shapeTag(std::uint16_t number, const Shape& shape, const colour::Conversion& colours);

/// The tag of the pixels; a failure for pictures that no movie can hold.
std::optional<std::string> pixelsTag(std::uint16_t number, const raster::Image& image,
                                     const colour::Conversion& colours);
/// The tag of a shape that shows them.
std::string pictureTag(std::uint16_t number, std::uint16_t pixels, const Picture& picture);

}  // namespace foreign::swf
