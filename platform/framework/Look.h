// How the program looks, light or dark as the desktop is.
#pragma once

namespace framework {

/// Colours, fonts and shapes of all windows. Follows the desktop when it turns light or dark.
void applyLook();

}  // namespace framework
