#include "module/display/ViewScrollBar.h"

#include "application/WZoomManager.h"

namespace {

constexpr int leastStep = 8;

int stepOf(int size, double part) {
  return std::max(int(std::lround(size * part)), leastStep);
}

}  // namespace

double MapScrollPosition(double place, bool inverse) {
  const double fromMiddle = std::min(std::abs(2 * place - 1), 1.0);
  const double mapped = inverse ? std::sqrt(fromMiddle) : fromMiddle * fromMiddle;
  return 0.5 + std::copysign(mapped / 2, place - 0.5);
}

int ViewScrollBar::lineStep(int size) {
  return stepOf(size, 0.1);
}

std::pair<double, double> ViewScrollBar::along(const Rect& area) const {
  return {along(Point{area.left, area.top}), along(Point{area.right, area.bottom})};
}

bool ViewScrollBar::isNeeded(const WZoomManager& zoom) const {
  const auto [first, last] = along(zoom.GetCurrentZoomRect());
  const auto [start, end] = along(zoom.page());
  return isTracking_ || start < first || end > last;
}

void ViewScrollBar::follow(const WZoomManager& zoom, const Rect& objects) {
  if (isTracking_) return;
  Rect all = zoom.page();
  all.include(objects);
  const auto [start, end] = along(all);
  const auto [first, last] = along(zoom.GetCurrentZoomRect());
  // At the ends the last of them is just leaving the view.
  const double seen = last - first;
  first_ = start - seen / 2;
  last_ = end + seen / 2;
  const double range = last_ - first_;
  const double place = range > 0 ? (along(zoom.middle()) - first_) / range : 0.5;
  position_ = int(std::lround(lastPosition * MapScrollPosition(place, true)));
  const int thumb = range > 0 ? std::max(int(lastPosition * seen / range), 1) : lastPosition;
  SetScrollRange(0, lastPosition + thumb, thumb);
  SetScrollPos(position_);
}

void ViewScrollBar::OnScroll(WZoomManager& zoom, int code, int position) {
  const int size = isUpright_ ? zoom.size().height : zoom.size().width;
  const auto scroll = [&](int way) { zoom.ScrollView(isUpright_ ? 0 : way, isUpright_ ? way : 0); };
  switch (code) {
    case SB_LINEUP:
      return scroll(lineStep(size));
    case SB_LINEDOWN:
      return scroll(-lineStep(size));
    case SB_PAGEUP:
      return scroll(stepOf(size, 0.6));
    case SB_PAGEDOWN:
      return scroll(-stepOf(size, 0.6));
    case SB_ENDSCROLL:
      return;
  }
  if (position == std::exchange(position_, position)) return;
  const double place =
      first_ + (last_ - first_) * MapScrollPosition(double(position) / lastPosition, false);
  isTracking_ = true;
  scroll(toUnit((along(zoom.middle()) - place) / zoom.pixelsInDrawing(1)));
  isTracking_ = false;
}
