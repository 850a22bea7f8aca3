#include "application/WZoomManager.h"

namespace {

constexpr double pixelsPerInch = 96;
constexpr double pagePart = 0.92;
constexpr std::size_t mostSteps = 50;

}  // namespace

double WZoomManager::zoomAt(double percent) const {
  return std::clamp(percent, smallestPercent, largestPercent) / 100 * pixelsPerInch * scale_ /
         unitsPerInch;
}

double WZoomManager::GetCurrentZoomPercent() const {
  return zoom_ / zoomAt(100) * 100;
}

RealPoint WZoomManager::middle() const {
  return toScreen().inverted().map(
      RealPoint{size_.width * scale_ / 2.0, size_.height * scale_ / 2.0});
}

void WZoomManager::set(double zoom, RealPoint middle) {
  zoom_ = std::clamp(zoom, zoomAt(smallestPercent), zoomAt(largestPercent));
  constexpr double limit = std::numeric_limits<std::int32_t>::max();
  middle.x = std::clamp(middle.x, -limit, limit);
  middle.y = std::clamp(middle.y, -limit, limit);
  origin_ = {std::round(size_.width * scale_ / 2 - middle.x * zoom_),
             std::round(size_.height * scale_ / 2 + middle.y * zoom_)};
  changed.tell();
}

void WZoomManager::resize(PixelSize size, double scale) {
  if (size == size_ && scale == scale_) return;
  const RealPoint before = middle();
  const double zoom = zoom_ * scale / scale_;
  size_ = size;
  scale_ = scale;
  set(zoom, before);
}

void WZoomManager::ResetZoom() {
  earlier_.clear();
  showsWholePage_ = true;
  RecalcZoomOnResize();
}

void WZoomManager::RecalcZoomOnResize() {
  if (!showsWholePage_ || size_.isEmpty() || page_.width() <= 0 || page_.height() <= 0) return;
  set(pagePart * scale_ *
          std::min(size_.width / double(page_.width()), size_.height / double(page_.height())),
      page_.centre());
}

void WZoomManager::rememberStep() {
  showsWholePage_ = false;
  earlier_.push_back({zoom_, middle()});
  if (earlier_.size() > mostSteps) earlier_.erase(earlier_.begin());
}

void WZoomManager::ZoomToRect(const Rect& area) {
  if (area.isEmpty() || size_.isEmpty()) return;
  rememberStep();
  // A line has only one side that counts, and a point none.
  const double across = area.width() > 0 ? size_.width / double(area.width()) : 0;
  const double down = area.height() > 0 ? size_.height / double(area.height()) : 0;
  const double zoom = across > 0 && down > 0 ? std::min(across, down) : std::max(across, down);
  set(zoom > 0 ? zoom * scale_ : zoom_, area.centre());
}

void WZoomManager::zoomTo(double percent, PixelPoint fixed) {
  rememberStep();
  const RealPoint kept = toScreen().inverted().map(RealPoint{fixed.x * scale_, fixed.y * scale_});
  const double zoom = zoomAt(percent);
  const RealPoint fromMiddle{(fixed.x - size_.width / 2.0) * scale_ / zoom,
                             -(fixed.y - size_.height / 2.0) * scale_ / zoom};
  set(zoom, kept - fromMiddle);
}

void WZoomManager::zoomTo(double percent) {
  zoomTo(percent, {size_.width / 2, size_.height / 2});
}

void WZoomManager::ZoomOut() {
  if (earlier_.empty()) return zoomTo(GetCurrentZoomPercent() / 2);
  const Step step = earlier_.back();
  earlier_.pop_back();
  set(step.zoom, step.middle);
}

void WZoomManager::ScrollView(int dx, int dy) {
  if (dx == 0 && dy == 0) return;
  showsWholePage_ = false;
  set(zoom_, middle() - RealPoint{dx * scale_ / zoom_, -dy * scale_ / zoom_});
}

void WZoomManager::centreOn(RealPoint place) {
  showsWholePage_ = false;
  set(zoom_, place);
}

Rect WZoomManager::GetCurrentZoomRect() const {
  return ZMCgiDPtoLP(PixelRect{0, 0, size_.width, size_.height});
}

RealPoint WZoomManager::ZMCgiLPtoDPDbl(RealPoint point) const {
  return toScreen().map(point) * (1 / scale_);
}

PixelPoint WZoomManager::ZMCgiLPtoDP(Point point) const {
  // The window's coordinates are those of pixels, not of the corners between them.
  const Point place = rounded(ZMCgiLPtoDPDbl(point) - RealPoint{0.5, 0.5});
  return {place.x, place.y};
}

Point WZoomManager::ZMCgiDPtoLP(PixelPoint point) const {
  return rounded(
      toScreen().inverted().map(RealPoint{(point.x + 0.5) * scale_, (point.y + 0.5) * scale_}));
}

Rect WZoomManager::ZMCgiDPtoLP(const PixelRect& rect) const {
  const Matrix back = toScreen().inverted();
  return Rect::between(rounded(back.map(RealPoint{rect.left * scale_, rect.top * scale_})),
                       rounded(back.map(RealPoint{rect.right * scale_, rect.bottom * scale_})));
}
