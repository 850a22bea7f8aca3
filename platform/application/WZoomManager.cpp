#include "application/WZoomManager.h"

#include "application/TrueSize.h"

namespace {

constexpr double pagePart = 0.92;
constexpr std::size_t mostSteps = 50;
/// Pictures count their pixels from the middle of the page, in whole numbers.
constexpr double furthestPixel = 9e8;
constexpr int roomInSight = 8;

/// How far a stretch of pixels has to move to lie in the view.
int wayIntoSight(double from, double to, int size) {
  const double room = from - roomInSight;
  if (room < 0) return toUnit(-room);
  return to > size ? toUnit(-std::min(to + roomInSight - size, room)) : 0;
}

}  // namespace

double WZoomManager::zoomAt(double percent) const {
  return std::clamp(percent, smallestPercent, largestPercent) / 100 * pixelsPerInch(scale_) /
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
  zoom_ = std::min(zoom_, furthestPixel / std::max({std::abs(middle.x), std::abs(middle.y), 1.0}));
  anchor_.reset();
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
  // Once: with each zoom the drawing is drawn anew.
  if (showsWholePage_ && !size_.isEmpty() && page_.width() > 0 && page_.height() > 0)
    return RecalcZoomOnResize();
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

WZoomManager::Anchor WZoomManager::anchorAt(PixelPoint pixel) const {
  return {pixel,
          toScreen().inverted().map(RealPoint{(pixel.x + 0.5) * scale_, (pixel.y + 0.5) * scale_})};
}

void WZoomManager::zoomAbout(double percent, Anchor anchor) {
  const double zoom = zoomAt(percent);
  const RealPoint fromMiddle{(anchor.pixel.x + 0.5 - size_.width / 2.0) * scale_ / zoom,
                             -(anchor.pixel.y + 0.5 - size_.height / 2.0) * scale_ / zoom};
  set(zoom, anchor.place - fromMiddle);
}

void WZoomManager::zoomTo(double percent, PixelPoint fixed) {
  rememberStep();
  zoomAbout(percent, anchorAt(fixed));
}

void WZoomManager::zoomGradually(double factor, PixelPoint fixed) {
  if (!anchor_) rememberStep();
  const Anchor anchor = anchor_ && anchor_->pixel == fixed ? *anchor_ : anchorAt(fixed);
  zoomAbout(GetCurrentZoomPercent() * factor, anchor);
  anchor_ = anchor;
}

void WZoomManager::zoomTo(double percent) {
  rememberStep();
  set(zoomAt(percent), middle());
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
  // By whole pixels of the screen, so that the way there and back is the same.
  set(zoom_, middle() - RealPoint{std::round(dx * scale_), -std::round(dy * scale_)} * (1 / zoom_));
}

void WZoomManager::countFrom(Point origin) {
  for (Step& step : earlier_) step.middle = step.middle - RealPoint(origin);
  set(zoom_, middle() - RealPoint(origin));
}

void WZoomManager::centreOn(RealPoint place) {
  showsWholePage_ = false;
  set(zoom_, place);
}

bool WZoomManager::scrollIntoView(const Rect& area) {
  if (area.isEmpty()) return false;
  const RealPoint first = toExactPixels(Point{area.left, area.top});
  const RealPoint last = toExactPixels(Point{area.right, area.bottom});
  const int dx = wayIntoSight(first.x, last.x, size_.width);
  const int dy = wayIntoSight(first.y, last.y, size_.height);
  ScrollView(dx, dy);
  return dx != 0 || dy != 0;
}

Rect WZoomManager::GetCurrentZoomRect() const {
  return toDrawing(PixelRect{0, 0, size_.width, size_.height});
}

RealPoint WZoomManager::toExactPixels(RealPoint point) const {
  return toScreen().map(point) * (1 / scale_);
}

PixelPoint WZoomManager::toPixels(Point point) const {
  // The window's coordinates are those of pixels, not of the corners between them.
  const Point place = rounded(toExactPixels(point) - RealPoint{0.5, 0.5});
  return {place.x, place.y};
}

Point WZoomManager::toDrawing(PixelPoint point) const {
  return rounded(
      toScreen().inverted().map(RealPoint{(point.x + 0.5) * scale_, (point.y + 0.5) * scale_}));
}

Rect WZoomManager::toDrawing(const PixelRect& rect) const {
  const Matrix back = toScreen().inverted();
  return Rect::between(rounded(back.map(RealPoint{rect.left * scale_, rect.top * scale_})),
                       rounded(back.map(RealPoint{rect.right * scale_, rect.bottom * scale_})));
}
