// What the user's keyboards can write.
#pragma once

/// Whether one of the layouts that the user switches between has Arabic or Hebrew letters. False on
/// desktops that keep it to themselves.
bool hasRightToLeftKeyboard();
