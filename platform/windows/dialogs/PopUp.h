// Pages that open below a button and close like a menu.
#pragma once

#include <functional>

#include "base/Geometry.h"

class CDialog;

/// Shows a page that was created for this below a place on the screen, or above where there is no
/// room, and waits until it is done with or the user clicks beside it. It begins where a button
/// does and has its middle at a mere point.
void trackPopUp(CDialog& page, const PixelRect& below, const std::function<bool()>& isDone);
