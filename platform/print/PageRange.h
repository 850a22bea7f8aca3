// Pages as a person writes them down: "1-3, 7, 9-".
#pragma once

#include <string_view>
#include <vector>

#include "base/Result.h"

namespace print {

/// Counted from 1, in the order that was written. "5-2" runs backwards, and "9-" to the end. Fails
/// for anything else, and for pages that are not there.
Outcome<std::vector<int>> pagesIn(std::string_view text, int pageCount);

}  // namespace print
