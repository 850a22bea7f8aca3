// Dialogs that show their effect at once must not cover it.
#pragma once

#include "base/Geometry.h"

class CWnd;

/// The dialog stands in the middle of its parent unless that covers a part of the screen, and else
/// goes to the side of that part on which it covers least.
void placeBeside(CWnd& dialog, const PixelRect& part);
