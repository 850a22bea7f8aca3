// Puts the mouse pointer somewhere: only where the user holds something that moves with it.
#pragma once

#include "base/Geometry.h"

/// A place on the screen. Some desktops leave the pointer to the user alone.
void SetCursorPos(PixelPoint place);
