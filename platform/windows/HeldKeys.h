// Keys that went down before the program had a window.
#pragma once

/// For VK_F1 to VK_F12. False on desktops that keep it to themselves.
bool isFunctionKeyHeld(int key);
