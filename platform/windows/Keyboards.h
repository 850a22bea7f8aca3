// What the user's keyboards can write.
#pragma once

#include <string>

/// What the key that went down last writes on the keyboard in use, with Shift as it was held; 0 for
/// keys that write nothing.
char32_t signOfPressedKey();

/// Whether one of the layouts that the user switches between has Arabic or Hebrew letters. False on
/// desktops that keep it to themselves.
bool hasRightToLeftKeyboard();

/// The layout in use, which is named after its country as a rule: "at". Empty on the same desktops.
std::string keyboardLayout();
