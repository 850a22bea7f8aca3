// What the numbers of a DXF file count.
#pragma once

#include <numbers>

#include "filters/foreign/dxf/Entities.h"

namespace foreign::dxf {

/// In radians.
inline constexpr double degree = std::numbers::pi / 180;

/// One unit of the file, in ours.
double unitOf(const File& file);

}  // namespace foreign::dxf
