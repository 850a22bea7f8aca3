// Pushes, ruffles or twists an object around a centre.
#pragma once

#include "effects/distortion/Distortion.h"

namespace tools {

/// What the tool gives to objects that have no such effect yet. It takes after what was made last.
effects::Distortion& newDistortion();

}  // namespace tools

/// Makes the tool and its effect known. Once, before any view is made.
void InitializeDistortTool();
