// A slider that opens below a button and closes like a menu.
#pragma once

#include <functional>

#include "windows/CWnd.h"

struct SliderRange {
  int lowest = 0;
  int highest = 100;
  int position = 0;
};

/// Opens below a place on the screen, such as that of the button, and waits. `follow` hears each
/// position while the user slides; the answer is the last one.
int trackPopUpSlider(CWnd& owner, const PixelRect& below, const SliderRange& range,
                     const std::function<void(int)>& follow);
