// Reads SVG drawings.
#pragma once

#include "filters/foreign/Port.h"

namespace foreign {

/// What comes into another drawing has no layers but those that the file calls so: icons would come
/// apart there.
Result readSvg(std::string_view file, Port& port, bool comesIntoDrawing = false);

}  // namespace foreign
