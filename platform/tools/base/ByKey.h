// Drawing without the mouse: Control and Return draw with the tool in use, at what is selected or
// in sight.
#pragma once

#include "base/Geometry.h"

class CZozivorView;

namespace tools {

/// Return alone would draw by accident: it also ends what is typed into bars and dialogs.
bool isDrawingKey(int key);

/// Where things come that say nothing of it: the middle of the page, unless the user would not see
/// them there.
Point placeInSight(const CZozivorView& view);

}  // namespace tools
