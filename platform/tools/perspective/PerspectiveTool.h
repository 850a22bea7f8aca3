// Lays objects on a plane that runs away from the eye.
#pragma once

#include "effects/perspective/Perspective.h"

/// Makes the tool and its effect known. Once, before any view is made.
void InitializePerspectiveTool();
