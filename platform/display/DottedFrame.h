// The thin dotted rectangles that show in a view how far a printer reaches and how large the bleed
// is.
#pragma once

#include "display/Scene.h"

namespace display {

/// In front of all objects, one pixel wide at any zoom. The area counts as the scene does.
Decoration dottedFrame(const Rect& area, Pixel colour);

}  // namespace display
