// The keyboard in the main window: the drawing, each bar and each panel is an area that can have
// it.
#pragma once

class QMainWindow;

namespace framework {

/// Gives the focus to the first control of the next area, or of the one before. False when the
/// turn has come to the drawing.
bool focusNextArea(QMainWindow& window, bool backwards);

/// Whether a control of a bar or a panel has the focus.
bool isFocusBesideDrawing(const QMainWindow& window);
/// Whether the control with the focus needs a key for itself, so that it must start no command.
bool isKeyOfFocus(int key);

/// Whether a dialog that stays open beside the drawing has the focus, and the key is its own:
/// arrows would move objects otherwise, and letters choose tools.
bool isKeyOfDialog(int key);

}  // namespace framework
