// The inks that come with the program and are known by their number.
#pragma once

#include <span>

#include "colour/Colour.h"

namespace colour {

constexpr int inkPalette = 36;

std::span<const Ink> deliveredInks();

/// Null where the palette has no such colour.
const Ink* deliveredInk(int palette, int number);

}  // namespace colour
