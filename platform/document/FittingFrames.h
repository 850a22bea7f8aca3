// Frames that are just as large as their text.
#pragma once

#include "document/Draft.h"

namespace document {

/// Who knows the preferences says here how to ask whether boxes grow with their text.
void setAreBoxesGrowing(bool (*areThey)());
/// The boxes whose text an operation has changed grow with it, if the user wants that. Locked ones
/// stay as they are.
void growWithText(Draft& draft);

/// Makes the last box of a story just as high as its text, or as wide where the lines are vertical.
/// False for other frames, which stay as they are.
bool fitFrameToText(Draft& draft, NodeId frame);

}  // namespace document
