// Texts from the days when each country had its own characters for the same bytes.
#pragma once

#include <string>

#include "base/Files.h"

namespace filters {

/// A copy in UTF-8 of a file in a code page such as 1251. What is no character becomes U+FFFD.
Outcome<TemporaryFile> inUtf8(const InputFile& file, int codePage);

/// Words that were read as if they stood in the code page `taken`, as they are in `written`. What
/// could not stand in the first stays as it is; 0 is Unicode.
std::string readAnew(std::string_view text, int taken, int written);

/// All that can be written in it, in the order of Unicode; nothing for one that is not known.
std::u32string charactersOf(int codePage);

}  // namespace filters
