// Reads SVG drawings.
#pragma once

#include "filters/foreign/Port.h"

namespace foreign {

Result readSvg(std::string_view file, Port& port);

}  // namespace foreign
