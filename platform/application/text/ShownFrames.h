// The frames of a text that can be seen and pointed at now.
#pragma once

#include <vector>

#include "document/WNodeHandle.h"

/// On the active page, or on all pages.
bool isOnShownPage(WNodeHandle frame);
/// Those on the shown page, in the order of the text.
std::vector<WNodeHandle> shownFrames(WNodeHandle text);
