// A colour of the drawing as a part of a tool's feedback.
#pragma once

#include "colour/Conversion.h"
#include "display/Pixel.h"

namespace tools {

inline display::Pixel pixelOf(const colour::Colour& colour) {
  const colour::Rgb rgb = colour::Conversion::plain()->rgb(colour);
  return display::pixel(rgb.red, rgb.green, rgb.blue);
}

}  // namespace tools
