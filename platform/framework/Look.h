// How the program looks, light or dark as the desktop is.
#pragma once

#include "surface/Palette.h"

namespace framework {

/// Colours, fonts and shapes of all windows. Follows the desktop when it turns light or dark.
void applyLook();

/// Puts all windows into other colours.
void applyColours(const surface::Palette& colours);

}  // namespace framework
