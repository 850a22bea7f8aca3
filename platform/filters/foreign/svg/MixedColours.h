// Colours that style sheets mix from others, or tell as the eye sees them.
#pragma once

#include <optional>
#include <string_view>

#include "colour/Colour.h"

namespace foreign::svg {

struct MixedColour {
  colour::Colour colour;
  double opacity = 1;
};

/// What color-mix(), color(), lab(), lch() and their newer forms mean; empty for all else.
std::optional<MixedColour> mixedColour(std::string_view text);

}  // namespace foreign::svg
