// The numbered colours of DXF files.
#pragma once

#include "colour/Colour.h"
#include "colour/Conversion.h"

namespace foreign::dxf {

/// From 1 to 255. 7 is no colour of its own, but what is seen on any ground: on paper the usual
/// black.
colour::Colour colourOf(int number);
int nearest(colour::Rgb colour);

/// Of 0xRRGGBB.
inline colour::Colour trueColourOf(int rgb) {
  return colour::Colour::rgb(rgb >> 16 & 255, rgb >> 8 & 255, rgb & 255);
}

}  // namespace foreign::dxf
