// Dimensions say what they measure until somebody writes something else there.
#pragma once

#include "document/Draft.h"

namespace text {
class Story;
}

namespace document {

/// After the story of a text has changed. What a dimension says no longer follows its measure when
/// the words are others; a different look leaves it as it is.
void keepWritten(Draft& draft, NodeId text, const text::Story& before);

}  // namespace document
