// The frames of a text that can be seen and pointed at now.
#pragma once

#include <vector>

#include "document/WNodeHandle.h"

/// Those on the active page, in the order of the text.
std::vector<WNodeHandle> shownFrames(WNodeHandle text);
