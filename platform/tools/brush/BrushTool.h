// Draws strokes that swell and taper.
#pragma once

#include "effects/brush/Brush.h"

namespace tools {

/// How new strokes look.
effects::Brush& newBrush();

}  // namespace tools

/// Makes the tool and its effect known. Once, before any view is made.
void InitializeBrushTool();
