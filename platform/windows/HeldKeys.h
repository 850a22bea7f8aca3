// What no message tells of keys: those that went down before the program had a window, and those
// that are locked.
#pragma once

/// For VK_F1 to VK_F12. False on desktops that keep it to themselves.
bool isFunctionKeyHeld(int key);
enum class KeyLock { caps, num, scroll };
/// False on the same desktops.
bool isOn(KeyLock lock);
