// Pages that face each other are worked on as one sheet.
#pragma once

#include "base/Geometry.h"

class WVGView;

/// Of two such pages that on which the user presses becomes the active one, on its paper or on
/// something that lies beside it; unless he means something of the active page that reaches over
/// there.
void goToFacingPage(WVGView& view, PixelPoint at);
