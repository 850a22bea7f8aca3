// A guide that the hand brings back to a ruler, where it came from.
#pragma once

#include "windows/Message.h"

class WVGView;

/// While a guide is on its way the view stays still, so that the rulers can be reached.
bool isGuideDragged(const WVGView& view);
/// Deletes the guide that is let go on a ruler. False for all other input.
bool takesGuideBack(WVGView& view, UINT message, const LPARAM& place);
