// Reads DXF drawings, as CAD programs exchange them.
#pragma once

#include "filters/foreign/Port.h"

namespace foreign {

/// Things are `worldScale` times as large as they are drawn; 0 for as large as they are, unless
/// that is too large for a drawing.
Result readDxf(std::string_view file, Port& port, double worldScale = 0);

/// The one that a file which begins so must be converted from; 0 for none.
int codePageOfDxf(std::string_view start);

}  // namespace foreign
