// A stretch of a story as a story of its own.
#pragma once

#include "text/Story.h"

namespace text {

/// It is written in the same direction, and its lines may break at the same characters.
std::shared_ptr<const Story> excerpt(const Story& story, Range range);

}  // namespace text
