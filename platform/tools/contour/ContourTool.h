// Draws lines that follow the outline of an object.
#pragma once

#include "effects/contour/Contour.h"

namespace tools {

/// What the tool gives to objects that have no such effect yet. It takes after what was made last.
effects::Contour& newContour();

}  // namespace tools

/// Makes the tool and its effect known. Once, before any view is made.
void InitializeContourTool();
