// A value that the user is typing into a bar or a panel, and has not entered yet.
#pragma once

#include <functional>

class WCmnUI_MDIFrameWnd;

namespace framework {

/// What takes it: the keyboard goes back to the drawing, but for who goes on with his next key, and
/// so `staysInField`. Nothing happens once the user has entered the value or left the field. Null
/// while nothing is half typed.
std::function<void(bool staysInField)> halfTyped(WCmnUI_MDIFrameWnd& frame);

}  // namespace framework
