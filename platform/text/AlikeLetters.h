// Goes through the letters of a story by their look.
#pragma once

#include <vector>

#include "text/Story.h"

namespace text {

/// Letters of one paragraph that look the same.
struct AlikeLetters {
  Range letters;
  std::shared_ptr<const CharacterFormat> format;
};

/// Those of a range. A paragraph without letters has an empty one, which looks as what is typed
/// there.
std::vector<AlikeLetters> alikeLettersOf(const Story& story, Range range);

}  // namespace text
