// Reads DXF drawings, as CAD programs exchange them.
#pragma once

#include "filters/foreign/Port.h"

namespace foreign {

Result readDxf(std::string_view file, Port& port);

}  // namespace foreign
