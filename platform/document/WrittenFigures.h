// Dimensions say what they measure until somebody writes something else there.
#pragma once

#include "document/Draft.h"

namespace text {
class Story;
}

namespace document {

/// After the story of a text has changed. Words around the measure of a dimension stay around it,
/// such as a tolerance; others stay in its place. A different look leaves it as it is.
void keepWritten(Draft& draft, NodeId text, const text::Story& before);

}  // namespace document
