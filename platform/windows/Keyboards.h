// What the user's keyboards can write.
#pragma once

#include <cstddef>
#include <string>
#include <vector>

/// What the key that went down last writes on the keyboard in use, with Shift as it was held; 0 for
/// keys that write nothing.
char32_t signOfPressedKey();

/// Whether one of the layouts that the user switches between has Arabic or Hebrew letters. False on
/// desktops that keep it to themselves.
bool hasRightToLeftKeyboard();

/// Those that the user switches between, as a rule named after countries: "us", "at". None on the
/// same desktops.
std::vector<std::string> keyboardLayouts();
/// Which of them is in use.
std::size_t keyboardLayout();
/// In which of them the key that went down last was typed. Costs nothing.
std::size_t layoutOfPressedKey();
void chooseKeyboardLayout(std::size_t layout);
