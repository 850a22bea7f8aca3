// Texts from the days when each country had its own characters for the same bytes.
#pragma once

#include "base/Files.h"

namespace filters {

/// A copy in UTF-8 of a file in a code page such as 1251. What is no character becomes U+FFFD.
Outcome<TemporaryFile> inUtf8(const InputFile& file, int codePage);

}  // namespace filters
