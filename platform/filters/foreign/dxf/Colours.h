// The numbered colours of DXF files.
#pragma once

#include "colour/Conversion.h"

namespace foreign::dxf {

/// From 1 to 255. 7 is black on paper.
colour::Rgb colourOf(int number);
int nearest(colour::Rgb colour);

}  // namespace foreign::dxf
