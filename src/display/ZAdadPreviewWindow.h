// The page of a drawing alone on the whole screen, until a key or a button is pressed. Page keys
// and arrows turn the pages or, in an animation, go from frame to frame.
#pragma once

#include "application/LivePicture.h"
#include "application/WZoomManager.h"

class WVGView;

class ZAdadPreviewWindow : public CWnd {
 public:
  /// Selected objects are shown alone when `onlySelected`.
  static void open(WVGView& view, bool onlySelected);
  /// Null when there is none; never are there two.
  static ZAdadPreviewWindow* current() { return current_; }
  bool showsOnlySelected() const { return onlySelected_; }

  bool PreTranslateMessage(MSG& message) override;

 protected:
  const MessageMap& GetMessageMap() const override;
  void OnPaint();
  LRESULT OnSize();
  void PostNcDestroy() override;

 private:
  ZAdadPreviewWindow(WVGView& view, bool onlySelected);
  void showPage();
  void onKey(int key);
  void turnTo(int page);

  static ZAdadPreviewWindow* current_;

  WVGView& view_;
  bool onlySelected_;
  WZoomManager zoom_;
  LivePicture picture_;
};
