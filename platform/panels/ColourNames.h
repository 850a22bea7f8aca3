// Colours in the user's words.
#pragma once

#include <string>

#include "colour/Colour.h"

namespace panels {

/// As in "C0 M30 Y100 K0"; of an ink, how it looks.
std::string componentsOf(const colour::Colour& colour);
/// The name that an open palette has for it, or its components.
std::string nameOf(const colour::Colour& colour);

}  // namespace panels
