// Where on the page the pixels of a bitmap lie, and their colours.
#pragma once

#include <optional>

#include "colour/Colour.h"
#include "document/Node.h"

namespace document {

/// Where a place on the page lies in the picture of a bitmap: in pixels from its upper left corner,
/// also beside it. Nothing for other objects, and for a bitmap that was squeezed flat.
std::optional<RealPoint> inPixels(const Node& bitmap, Point place);

/// The other way round, for a node that is a bitmap.
RealPoint onPage(const Node& bitmap, RealPoint pixel);

/// On the page. Nothing beside the bitmap, and for other objects.
std::optional<colour::Colour> pixelAt(const Node& bitmap, Point place);

}  // namespace document
