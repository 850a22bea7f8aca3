// A character on its way from the panel into a drawing.
#pragma once

#include "base/Geometry.h"

/// The button is held at a place of the screen: the chosen character follows it until it is let go.
void dragSymbol(PixelPoint place);
