// The ways in which framed text can flow around the selected objects.
#pragma once

#include "windows/CWnd.h"

/// Opens below a button on the screen, and does what the user chooses.
void showTextWrapMenu(CWnd& owner, const PixelRect& button);
