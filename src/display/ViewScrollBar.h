// A scroll bar that leads a view over its page and the desktop around it. Near its middle, where
// the page lies, the thumb moves the view less than near its ends.
#pragma once

#include "windows/controls/CSliderCtrl.h"

class WZoomManager;

/// From a place of the thumb to one of the view, both from 0 to 1; or back.
double MapScrollPosition(double place, bool inverse);

class ViewScrollBar : public CScrollBar {
 public:
  static constexpr int thickness = 12;
  static constexpr int lastPosition = 10000;

  /// In pixels, for a view of so many.
  static int lineStep(int size);

  explicit ViewScrollBar(bool isUpright) : isUpright_(isUpright) {}

  /// Some of the page is out of sight in this direction.
  bool isNeeded(const WZoomManager& zoom) const;
  /// Shows where the view is. `objects` is the box around those of the page.
  void follow(const WZoomManager& zoom, const Rect& objects);
  /// What the user has done, as WM_HSCROLL and WM_VSCROLL tell it.
  void OnScroll(WZoomManager& zoom, int code, int position);

 private:
  /// Along the bar, in document units that grow towards its end.
  double along(RealPoint place) const { return isUpright_ ? -place.y : place.x; }
  std::pair<double, double> along(const Rect& area) const;

  const bool isUpright_;
  /// Where the middle of the view lies at either end of the bar.
  double first_ = 0;
  double last_ = 0;
  int position_ = lastPosition / 2;
  /// The thumb is where the user holds it.
  bool isTracking_ = false;
};
