// Lets an object cast a shadow.
#pragma once

#include "effects/shadow/Shadow.h"

namespace tools {

/// What the tool gives to objects that have no such effect yet. It takes after what was made last.
effects::Shadow& newShadow();

}  // namespace tools

/// Makes the tool and its effect known. Once, before any view is made.
void InitializeShadowTool();
