// A small map of the page that opens under the pointer. A frame on it marks what the view shows;
// moving the mouse moves the view, letting the button go closes the map and gives the pointer back.
#pragma once

#include "application/LivePicture.h"

class WVGView;

class CNavigator : public CWnd {
 public:
  /// The middle of the frame lies where the pointer is, as far as the screen has room.
  static void open(WVGView& view, PixelPoint pointer);

 protected:
  const MessageMap& GetMessageMap() const override;
  void PostNcDestroy() override { delete this; }
  void OnPaint();
  void OnMouseMove(WPARAM keys, LPARAM place);
  void OnKeyDown(WPARAM key);

 private:
  explicit CNavigator(WVGView& view) : view_(view) {}
  void show(PixelPoint pointer);
  /// Of the view, on the map.
  PixelRect frame() const;

  WVGView& view_;
  LivePicture picture_;
  /// From the drawing to the map, in pixels of the desktop.
  Matrix toMap_;
  /// Where the user took hold, on the screen.
  PixelPoint pointer_;
};
