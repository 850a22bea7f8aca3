// Dialogs that show their effect at once must not cover it.
#pragma once

#include "base/Geometry.h"

class CWnd;

/// Moves the dialog to where it covers least of a part of the screen: it stays where the user has
/// left it, or else stands in the middle of its parent or beside that part.
void placeBeside(CWnd& dialog, const PixelRect& part);
