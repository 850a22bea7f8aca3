// Moves a view while the hand is busy: with the wheel, with the middle button, and when something
// is dragged beyond the edge.
#pragma once

#include <optional>

#include "windows/CWnd.h"

class WVGView;

class ViewMover {
 public:
  explicit ViewMover(WVGView& view) : view_(view) {}

  /// Sees the view's input first; true for what is no business of the tool in use.
  bool handle(UINT message, const WPARAM& wParam, const LPARAM& lParam);

 private:
  void grab(PixelPoint place);
  void letGo();
  void follow(PixelPoint place, UINT keys);
  void turnWheel(bool isSideways, UINT keys, int turn, PixelPoint place);
  void stopScrolling();
  void scroll();

  WVGView& view_;
  /// Where the middle button holds the drawing.
  std::optional<PixelPoint> held_;
  /// Where the pointer waits beyond the edge, and what is pressed.
  std::optional<PixelPoint> beyond_;
  UINT keys_ = 0;
};
