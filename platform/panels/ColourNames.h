// Colours in the user's words.
#pragma once

#include <string>

#include "colour/Colour.h"

namespace panels {

/// The name that an open palette has for it, or its components.
std::string nameOf(const colour::Colour& colour);

}  // namespace panels
