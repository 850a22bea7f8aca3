// Colours as text: in palette files, settings and macros. Every colour comes back as it was.
//
//   rgb(255, 0, 0)                      a colour by its components
//   rgb(255, 0, 0, in 25)               one that came from palette 25
//   spot(36, 18, 50)                    half of colour 18 of palette 36
//   ink("Varnish", cmyk(0, 0, 9, 0), 40)  40 percent of a named ink; its quotation marks are
//   doubled
#pragma once

#include <string>
#include <string_view>

#include "colour/Colour.h"

namespace colour {

/// Empty for no colour.
std::string toText(const Colour& colour);

/// Reads the colour at the beginning of a text and takes it away from there. No colour, and the
/// text untouched, where there is none.
Colour takeColour(std::string_view& text);

/// No colour for a text that is anything else than one colour.
Colour fromText(std::string_view text);

}  // namespace colour
