#pragma once

#include "windows/CWnd.h"

namespace framework {

/// The panel whose tab the user has just clicked: the pointer still rests there, and the keyboard
/// belongs to something else. Null otherwise.
CWnd* clickedPanel();

}  // namespace framework
