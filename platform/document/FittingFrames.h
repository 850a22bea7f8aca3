// Frames that are just as large as their text.
#pragma once

#include "document/Draft.h"

namespace document {

/// Makes the last box of a story just as high as its text, or as wide where the lines are vertical.
/// False for other frames, which stay as they are.
bool fitFrameToText(Draft& draft, NodeId frame);

}  // namespace document
