// Input as the window system would bring it, for tests that use the program like a person.
#pragma once

#include <cstdint>
#include <string_view>

#include "windows/CWnd.h"

namespace test_input {

struct Modifiers {
  bool control = false;
  bool shift = false;
  bool alt = false;
};

/// Returns when the dialog that is open has the focus.
void awaitFocus();

/// Presses and releases a key (VK_..., a letter or a digit).
void key(CWnd& window, int key, Modifiers modifiers = {});
/// The same for a dialog that is no window of ours, such as a message box. False: none is open.
bool keyInDialog(int key, Modifiers modifiers = {});
/// A press that waits until somebody looks for input.
void postKey(CWnd& window, int key);
/// A key goes down and stays there, or comes up.
void hold(CWnd& window, int key, bool down);
/// What the system sends again and again while a key is held.
void repeat(CWnd& window, int key);
/// The dialog that the program waits for; null for none, and for a message box.
CWnd* modalDialog();
void type(CWnd& window, std::string_view text);
/// What an input method does: it finishes some words and goes on with others.
void compose(CWnd& window, std::string_view finished, std::string_view unfinished);

enum class Button { left, right, middle };
void press(CWnd& window, PixelPoint at, Button button = Button::left, Modifiers modifiers = {});
void move(CWnd& window, PixelPoint to, Modifiers modifiers = {});
void release(CWnd& window, PixelPoint at, Button button = Button::left, Modifiers modifiers = {});
void click(CWnd& window, PixelPoint at, Button button = Button::left, Modifiers modifiers = {});
void doubleClick(CWnd& window, PixelPoint at);

/// The user turns to another program.
void leaveProgram();

/// Drags what is on the clipboard over a window and lets it go there. Answers what the window did.
unsigned drop(CWnd& window, PixelPoint at, Modifiers modifiers = {}, Button button = Button::left);

/// 0xAARRGGBB as the window shows it now.
std::uint32_t colourAt(CWnd& window, PixelPoint at);
/// Writes what the window shows as a PNG file.
bool savePicture(CWnd& window, const std::string& path);

}  // namespace test_input
