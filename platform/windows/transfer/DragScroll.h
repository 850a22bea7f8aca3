// Lets a window scroll while something is dragged over it.
#pragma once

#include "windows/Message.h"

/// Comes again and again to the window of a drop target once a drag has stayed in it for a moment,
/// also while the pointer rests. lParam is the place of the pointer.
constexpr UINT WM_DRAGSCROLL = 0x5420;
