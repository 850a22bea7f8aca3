// How a tool lets the user write the text of what it has just drawn.
#pragma once

#include <memory>

#include "document/WNodeHandle.h"

namespace document {
struct BegunText;
}

namespace tools {

/// What was drawn is no step of the history yet: it becomes one with the first letters, and goes
/// without a trace when there are none. A text in the drawing is still being written when this
/// returns; the state that has asked gets SM_RETURN after that. False when it cannot be written.
bool writeNewText(WNodeHandle text, std::shared_ptr<document::BegunText> begun);

/// The text tool says how.
void setNewTextWriter(bool (*write)(WNodeHandle text, std::shared_ptr<document::BegunText> begun));

}  // namespace tools
