// How a tool hands a place of the view on to the text that is being edited.
#pragma once

#include "windows/Message.h"

/// Sets the caret. lParam: the pixel.
constexpr UINT SM_TEXT_POINT = 0x4025;
