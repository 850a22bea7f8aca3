// How a window tells what the user can read about it.
#pragma once

#include "windows/Message.h"

/// Asks for the number of the help topic at a place of the window, which lParam tells. 0: the
/// window around it may know more.
constexpr UINT WM_HELPHITTEST = 0x0366;
