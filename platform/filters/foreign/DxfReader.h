// Reads DXF drawings, as CAD programs exchange them.
#pragma once

#include "filters/foreign/Port.h"

namespace foreign {

Result readDxf(std::string_view file, Port& port);

/// The one that a file which begins so must be converted from; 0 for none.
int codePageOfDxf(std::string_view start);

}  // namespace foreign
