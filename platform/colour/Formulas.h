// The models that are only another way to write RGB, and RGB to CMYK without profiles.
#pragma once

#include "colour/Colour.h"

namespace colour::formulas {

/// Parts from 0 to 1.
struct RealRgb {
  double red = 0;
  double green = 0;
  double blue = 0;
};

struct RealCmyk {
  double cyan = 0;
  double magenta = 0;
  double yellow = 0;
  double black = 0;
};

RealRgb toRgb(const RealCmyk& ink);
RealCmyk toCmyk(const RealRgb& light);
double luminance(const RealRgb& light);

/// For cmy, rgb, rgb16, hsb, hls, yiq, grey and blackWhite. Values out of range are brought into
/// it.
RealRgb toRgb(const Colour& colour);
Colour fromRgb(const RealRgb& light, Model model);

/// For the three forms of CMYK and for registration colour.
RealCmyk toInk(const Colour& colour);
Colour fromInk(const RealCmyk& ink, Model model);

}  // namespace colour::formulas
