// Colours in the user's words.
#pragma once

#include <string>

#include "colour/Colour.h"
#include "styles/ColourStyles.h"

namespace panels {

/// As in "C0 M30 Y100 K0"; of an ink, how it looks.
std::string componentsOf(const colour::Colour& colour);
/// The name that an open palette has for it, or its components.
std::string nameOf(const colour::Colour& colour);
/// For a colour style that the user gives none: after its colour, and unlike all others there.
std::string styleNameOf(const styles::ColourStyle& style, const styles::ColourStyle* parent,
                        const styles::ColourStyles& others);

}  // namespace panels
