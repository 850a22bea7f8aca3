// Fills the way from one shape to another with steps between both.
#pragma once

#include "effects/blend/Blend.h"

namespace tools {

/// What the tool gives to objects that have no such effect yet. It takes after what was made last.
effects::Blend& newBlend();

}  // namespace tools

/// Makes the tool and its effect known. Once, before any view is made.
void InitializeBlendTool();
