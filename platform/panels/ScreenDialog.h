// Asks for the halftone screen with which the tints of an ink are printed.
#pragma once

#include "colour/Colour.h"
#include "fills/Screen.h"

namespace panels {

/// False, and no change, when the user thinks better of it.
bool askForScreen(fills::Screen& screen, const colour::Colour& ink);

}  // namespace panels
