#pragma once

#include "macros/library/Library.h"

namespace macros::library {

/// What SendKeys is to press. A text that is no such notation throws.
std::vector<KeyStroke> keyStrokesOf(std::string_view notation);

}  // namespace macros::library
