// Small and capital letters exchanged in a stretch of a story.
#pragma once

#include "text/Story.h"

namespace text {

/// The numbers are those of the commands. In sentences and words the first letter becomes a capital
/// and all others small.
enum class Case : std::uint8_t { sentences, lower, upper, words, swapped };

/// Every letter keeps its format. Letters whose capital is two letters make the text longer.
Edit changeCase(const Story& story, Range range, Case wanted);

}  // namespace text
