// Pages that face each other are worked on as one sheet.
#pragma once

#include "base/Geometry.h"

class WVGView;

/// Of two such pages that on which the user presses becomes the active one: that of the frontmost
/// object there, and where none lies or something new is drawn, that whose paper it is.
void goToFacingPage(WVGView& view, PixelPoint at);
