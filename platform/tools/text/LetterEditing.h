// Letters of a text, chosen and moved one by one with the node tool: states 17 and 18.
#pragma once

#include "base/Geometry.h"
#include "document/WNodeHandle.h"

class CZozivorView;

namespace tools {

/// All letters of a text on a curve follow the pointer from a pixel of the view on, until the
/// button is let go. False for other texts.
bool dragAllLetters(CZozivorView& view, WNodeHandle text, PixelPoint from);

void registerLetterEditing();

}  // namespace tools
