// A stretch of a story as a story of its own.
#pragma once

#include "text/Story.h"

namespace text {

/// What is left of a paragraph, at a position of the story, begins none: it has no bullet, no drop
/// cap and no first line of its own.
std::shared_ptr<const Story> withoutBeginning(const Story& story, int position);

/// It is written in the same direction, and its lines may break at the same characters.
std::shared_ptr<const Story> excerpt(const Story& story, Range range);

}  // namespace text
