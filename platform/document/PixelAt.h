// The colour that a bitmap has at a place.
#pragma once

#include <optional>

#include "colour/Colour.h"
#include "document/Node.h"

namespace document {

/// On the page. Nothing beside the bitmap, and for other objects.
std::optional<colour::Colour> pixelAt(const Node& bitmap, Point place);

}  // namespace document
