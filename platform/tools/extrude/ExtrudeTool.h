// Gives an object depth, towards a vanishing point.
#pragma once

#include "effects/extrusion/Extrusion.h"

namespace tools {

/// What the tool gives to objects that have no such effect yet. It takes after what was made last.
effects::Extrusion& newExtrusion();

}  // namespace tools

/// Makes the tool and its effect known. Once, before any view is made.
void InitializeExtrudeTool();
