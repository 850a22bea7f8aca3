// Where words may be divided.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "text/Format.h"

namespace text {

/// The offsets in a word before which it may be divided, in ascending order. Empty when no
/// dictionary for the language is installed.
std::vector<int> dividingPlaces(std::u32string_view word, const std::string& language,
                                const Hyphenation& rules);

}  // namespace text
