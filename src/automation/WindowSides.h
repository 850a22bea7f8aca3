// Where a window stands and how large it is, side by side, as macros read and set it.
#pragma once

#include <algorithm>

#include "windows/CWnd.h"

enum class Side { left, top, width, height };

template <Side which>
int sideOf(const CWnd& window) {
  const PixelRect place = window.GetNormalRect();
  if constexpr (which == Side::left) return place.left;
  if constexpr (which == Side::top) return place.top;
  return which == Side::width ? place.width() : place.height();
}

template <Side which>
void setSideOf(CWnd& window, int value) {
  // No screen reaches farther, and what a window shows needs memory for all of it.
  constexpr int farthest = 32767;
  value = std::clamp(value, -farthest, farthest);
  PixelRect place = window.GetNormalRect();
  const int width = which == Side::width ? value : place.width();
  const int height = which == Side::height ? value : place.height();
  if constexpr (which == Side::left) place.left = value;
  if constexpr (which == Side::top) place.top = value;
  window.MoveWindow({place.left, place.top, place.left + width, place.top + height});
}
