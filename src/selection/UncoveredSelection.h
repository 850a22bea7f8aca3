// Windows that stay open beside the drawing, and should not hide what they are about.
#pragma once

#include "windows/CWnd.h"

/// Moves a window away from the selected letters or objects, as far as there is room.
void uncoverSelection(CWnd& window);
