// What the numbers of a DXF file count.
#pragma once

#include "filters/foreign/dxf/Entities.h"

namespace foreign::dxf {

/// One unit of the file, in ours.
double unitOf(const File& file);

}  // namespace foreign::dxf
