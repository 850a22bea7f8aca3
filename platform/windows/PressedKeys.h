// What macros do with the program's windows in place of the user: they press keys and bring a
// window to the front.
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct PressedKey {
  int code = 0;  // VK_RETURN and its like; 0: the key that writes `text`
  std::string text = {};
  bool hasShift = false, hasControl = false, hasAlt = false;
};

/// They come to whatever window is in use as soon as the user's own keys would: not while work
/// keeps the thread. False when another program is in use.
bool pressKeys(const std::vector<PressedKey>& keys);
bool areKeysToCome();

/// By its title, or what that begins with. False: there is no such window.
bool raiseWindow(std::string_view title);
