// Lets a text flow on: the user clicks the frame, or the shape, in which it goes on after a frame,
// or drags out a new one.
#pragma once

#include "document/WNodeHandle.h"

namespace tools {

/// Not `onwards`: the chosen frame comes before the text instead.
void linkFrame(WNodeHandle from, bool onwards);

void registerLinkFrames();

}  // namespace tools
