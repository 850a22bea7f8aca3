// The number by which the desktop knows a window, for a program of ours whose own window belongs in
// front of it.
#pragma once

#include "windows/CWnd.h"

/// That of the whole window in which this one lies; 0 for none.
std::uint64_t screenNumberOf(const CWnd& window);
