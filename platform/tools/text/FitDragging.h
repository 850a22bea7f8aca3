// Text on a curve, dragged along that and away from it: state 48. The pick tool shows the handle
// for it where the text begins.
#pragma once

#include "text/Frame.h"

namespace tools {

void registerFitDragging();

/// How the text would sit if the user let go now; null while none is dragged.
const FITTEXTDATA* draggedFit();

}  // namespace tools
