// Where on the page the pixels of a bitmap lie, and their colours.
#pragma once

#include <array>
#include <optional>

#include "colour/Colour.h"
#include "document/Node.h"
#include "raster/Image.h"

namespace document {

/// Where a place on the page lies in the picture of a bitmap: in pixels from its upper left corner,
/// also beside it. Nothing for other objects, and for a bitmap that was squeezed flat.
std::optional<RealPoint> inPixels(const Node& bitmap, Point place);

/// The other way round, for a node that is a bitmap.
RealPoint onPage(const Node& bitmap, RealPoint pixel);

/// On the page, as the picture itself shows it. Nothing beside the bitmap, and for other objects.
std::optional<colour::Colour> pixelAt(const Node& bitmap, Point place,
                                      const colour::Conversion& conversion);

/// Black-and-white pictures show the colours of their object in place of black and of white: that
/// of its outline and that of its fill. Nothing where a picture shows its own.
std::optional<std::array<colour::Colour, 2>> dotColoursOf(const Node& bitmap);
/// The same, with these colours.
std::optional<colour::Colour> colourSeenAt(const Node& bitmap, Point place,
                                           const colour::Conversion& conversion);
/// The picture as people see it. One with two colours has them in `kind` then: RGB or CMYK.
raster::ImagePtr inDotColours(const Node& bitmap, const colour::Conversion& conversion,
                              raster::Kind kind = raster::Kind::rgb);

}  // namespace document
