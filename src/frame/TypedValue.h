// What the user is typing into a bar or a panel counts for what he has typed it for. The drawing
// takes it before that goes, by whichever way: another selection, another page, undo.
#pragma once

class WCmnUI_MDIFrameWnd;

namespace typed_value {

/// Whenever the program comes to rest.
void hold(WCmnUI_MDIFrameWnd& frame);
/// What the field itself does next does not take it away from the user.
void release();

}  // namespace typed_value
