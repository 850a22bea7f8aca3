/*
 * Turns mouse drags over a drawn ball into a rotation. A press maps the pixel onto a unit sphere
 * as start_, later messages map the pointer to current_, and updateDrag makes rotation_ from the
 * two. With Ctrl, points are bound to great circles and rounded to angle steps. OnRelease gives
 * back the mouse capture and OnCaptureChanged ends the drag, so a release and an interruption take
 * the same way. The hooks run before the parent is notified.
 */
#include "windows/controls/arcball/CArcball.h"

#include <array>
#include <numbers>
#include <vector>

#include "surface/Palette.h"
#include "windows/Keys.h"
#include "windows/PaintDC.h"

namespace {

constexpr int margin = 8;
constexpr double steps = 24;
constexpr double half = 0.7071067811865;

// Unit vectors: x points right, y up and z to the viewer. Mode::axes and axis_ are indices into
// this array.
constexpr std::array<WVector3D, 5> axes{
    {{0, 0, 1}, {0, 1, 0}, {1, 0, 0}, {half, half, 0}, {-half, half, 0}}};

/// Where a drag with Ctrl can begin, and about which axes it then turns.
struct Mode {
  WVector3D direction;
  // Each is at right angles to the direction, so the start lies on the circles of all axes listed.
  std::vector<int> axes;
};
const std::array<Mode, 9>& modes() {
  static const std::array<Mode, 9> all{{{{0, 0, 1}, {1, 2, 3, 4}},
                                        {{1, 0, 0}, {0, 1}},
                                        {{-1, 0, 0}, {0, 1}},
                                        {{0, 1, 0}, {0, 2}},
                                        {{0, -1, 0}, {0, 2}},
                                        {{-half, half, 0}, {0, 3}},
                                        {{half, -half, 0}, {0, 3}},
                                        {{half, half, 0}, {0, 4}},
                                        {{-half, -half, 0}, {0, 4}}}};
  return all;
}

int nearestMode(const WVector3D& start) {
  int nearest = 0;
  double best = 0;
  for (std::size_t i = 0; i < modes().size(); ++i) {
    const double likeness = modes()[i].direction.dot(start);
    if (likeness <= best) continue;
    best = likeness;
    nearest = int(i);
  }
  return nearest;
}

/// Onto the great circle about an axis, on the side of the viewer.
WVector3D onCircle(const WVector3D& point, const WVector3D& axis, const WVector3D& otherwise) {
  // Takes away the part along the axis and brings the rest to length 1: about the z axis, (0.3,
  // 0.4, 0.87) becomes (0.3, 0.4, 0), then (0.6, 0.8, 0).
  const WVector3D flat = point - axis * point.dot(axis);
  const double length = flat.length();
  if (length <= 1e-12) return otherwise;
  return flat * ((flat.z < 0 ? -1 : 1) / length);
}

/// Moves a point to the nearest of these circles, and answers which it is.
template <class Axes>
int constrain(WVector3D& point, const Axes& candidates, int before, const WVector3D& otherwise) {
  const WVector3D free = point;
  int chosen = before;
  double best = 0;
  for (const int each : candidates) {
    // The cosine of the angle between the point and its place on the circle: the largest is the
    // nearest. If none is above 0, the axis from before stays.
    const double likeness = onCircle(free, axes[each], otherwise).dot(free);
    if (likeness <= best) continue;
    best = likeness;
    chosen = each;
  }
  point = onCircle(free, axes[chosen], otherwise);
  return chosen;
}

double toStep(double angle) {
  constexpr double step = 2 * std::numbers::pi / steps;
  // A step is 15 degrees, so 40 degrees are 2.67 steps and become 45 degrees.
  return std::round(angle / step) * step;
}

// Rounds the angle about the z axis and the angle from it separately. Points on the circles of the
// five axes stay there, since one of their two angles is a multiple of 15 degrees already.
WVector3D snapToAngleSteps(const WVector3D& point) {
  const double azimuth = toStep(std::atan2(point.y, point.x));
  const double polar = toStep(std::acos(std::clamp(point.z, -1.0, 1.0)));
  return {std::cos(azimuth) * std::sin(polar), std::sin(azimuth) * std::sin(polar),
          std::cos(polar)};
}

/// A part of a great circle, from a point on.
void drawCircle(CDC& dc, const W3DView& view, const WVector3D& from, const WVector3D& axis,
                double angle) {
  constexpr int segments = 32;
  std::vector<PixelPoint> points;
  for (int i = 0; i <= segments; ++i) {
    const double turn = angle * i / segments / 2;
    const WVector3D part = axis * std::sin(turn);
    points.push_back(
        view.toPixel(WQuaternion{part.x, part.y, part.z, std::cos(turn)}.rotate(from)));
  }
  dc.Polyline(points);
}

}  // namespace

W3DView W3DView::in(const PixelRect& client) {
  // An area of 200 by 100 gives the centre (100, 50) and the radius 50 - 8 = 42. At least 1,
  // because toSphere divides by it.
  return {{client.width() / 2, client.height() / 2},
          std::max(std::min(client.width(), client.height()) / 2 - margin, 1)};
}

PixelPoint W3DView::toPixel(const WVector3D& point) const {
  return {centre.x + int(std::lround(point.x * radius)),
          centre.y - int(std::lround(point.y * radius))};
}

WVector3D W3DView::toSphere(PixelPoint pixel) const {
  const double x = double(pixel.x - centre.x) / radius;
  const double y = double(centre.y - pixel.y) / radius;
  const double square = x * x + y * y;
  if (square <= 1) return {x, y, std::sqrt(1 - square)};
  // Outside the ball the point moves to the rim: 1.5 radii to the right gives (1, 0, 0).
  return {x / std::sqrt(square), y / std::sqrt(square), 0};
}

const MessageMap& CArcball::GetMessageMap() const {
  static const auto map = MessageMapOf<CArcball>(CWnd::GetMessageMap())
                              .message(WM_PAINT, [](CArcball& ball) { ball.OnPaint(); })
                              .message(WM_LBUTTONDOWN, &CArcball::OnPress)
                              .message(WM_MOUSEMOVE, &CArcball::OnMove)
                              .message(WM_LBUTTONUP, &CArcball::OnRelease)
                              .message(WM_KEYDOWN, &CArcball::OnKey<MK_CONTROL>)
                              .message(WM_KEYUP, &CArcball::OnKey<0>)
                              .message(WM_CAPTURECHANGED, &CArcball::OnCaptureChanged);
  return map;
}

COLORREF CArcball::GetArcColor() const {
  return surface::Palette::current().highlight;
}

void CArcball::NotifyParent(int code) {
  if (CWnd* parent = GetParent())
    parent->SendMessage(WM_COMMAND, {GetDlgCtrlID(), code}, GetSafeHwnd());
}

void CArcball::OnPress(WPARAM keys, LPARAM at) {
  if (!isBallShown()) return;
  SetFocus();
  SetCapture();
  SetCursor(Cursor::grabbing);
  isDragging_ = true;
  isConstrained_ = keys.number() & MK_CONTROL;
  axis_ = 0;
  start_ = W3DView::in(GetClientRect()).toSphere(at.point());
  if (isConstrained_) {
    mode_ = nearestMode(start_);
    start_ = modes()[mode_].direction;
    axis_ = modes()[mode_].axes.front();
  }
  // Replaces current_ and rotation_ of the last drag, which would be reported if the capture went
  // before the first move.
  updateDrag(isConstrained_, at.point());
  OnBeginDrag(start_);
  Invalidate();
  NotifyParent(ARN_BEGINDRAG);
}

void CArcball::updateDrag(bool isConstrained, PixelPoint at) {
  current_ = W3DView::in(GetClientRect()).toSphere(at);
  if (isConstrained) {
    constexpr std::array all{0, 1, 2, 3, 4};
    // A drag begun without Ctrl has its start moved to the nearest circle. It stays there when
    // Ctrl is let go.
    if (!isConstrained_) axis_ = constrain(start_, all, axis_, start_);
    start_ = snapToAngleSteps(start_);
    // Before the rounding, which keeps the point on its circle; afterwards it could end between
    // two steps.
    if (isConstrained_) axis_ = constrain(current_, modes()[mode_].axes, axis_, start_);
    current_ = snapToAngleSteps(current_);
  }
  rotation_ = WQuaternion::RotationCreate(start_, current_);
}

void CArcball::OnMove(WPARAM keys, LPARAM at) {
  if (!isDragging_) return SetCursor(isBallShown() ? Cursor::grab : Cursor::arrow);
  updateDrag(keys.number() & MK_CONTROL, at.point());
  OnDragRotate(rotation_);
  Invalidate();
  NotifyParent(ARN_DRAG);
}

template <UINT held>
void CArcball::OnKey(WPARAM key, LPARAM repeats) {
  const bool isNew = key.number() == VK_CONTROL && repeats.high() == 0;
  // Acts as a move at the pointer's place, so that Ctrl takes effect while the mouse rests.
  if (isDragging_ && isNew) OnMove(held, ScreenToClient(GetCursorPos()));
}

void CArcball::OnRelease(WPARAM keys, LPARAM at) {
  if (!isDragging_) return;
  updateDrag(keys.number() & MK_CONTROL, at.point());
  // isDragging_ is still set here, because OnCaptureChanged ignores the message without it.
  ReleaseCapture();
}

/// Also when another window takes the mouse away: the ball stays as it is seen.
void CArcball::OnCaptureChanged() {
  if (!std::exchange(isDragging_, false)) return;
  SetCursor(Cursor::grab);
  OnEndDrag(current_, rotation_);
  Invalidate();
  NotifyParent(ARN_ENDDRAG);
}

void CArcball::OnPaint() {
  CPaintDC dc(*this);
  const surface::Palette& colours = surface::Palette::current();
  const W3DView view = W3DView::in(GetClientRect());
  dc.FillSolidRect(GetClientRect(), colours.window);
  const int radius = view.radius + 1;
  {
    const auto drawn = dc.select(CPen{PS_SOLID, 1, colours.border}, CBrush(colours.base));
    dc.Ellipse(PixelRect{view.centre.x - radius, view.centre.y - radius, view.centre.x + radius + 1,
                         view.centre.y + radius + 1});
  }
  DrawContents(dc, view);
  if (!isDragging_) return;
  if (isConstrained_) drawConstraintCircle(dc, view);
  drawArc(dc, view);
}

void CArcball::drawArc(CDC& dc, const W3DView& view) const {
  WVector3D axis{rotation_.x, rotation_.y, rotation_.z};
  // Without a turn the quaternion has no axis that could be scaled to length 1.
  axis = axis.length() > 1e-12 ? axis * (1 / axis.length()) : axes[axis_];
  const auto pen = dc.select(CPen{PS_SOLID, 2, GetArcColor()});
  drawCircle(dc, view, start_, axis, rotation_.RotationTheta() / 2);
}

/// The half of it that can be seen.
void CArcball::drawConstraintCircle(CDC& dc, const W3DView& view) const {
  const WVector3D& axis = axes[axis_];
  const double slope = std::sqrt(1 - axis.z * axis.z);
  const auto pen = dc.select(CPen{PS_SOLID, 0, surface::Palette::current().label});
  // The axis points at the viewer, so the circle is the whole rim.
  if (slope <= 0) return drawCircle(dc, view, {1, 0, 0}, axis, 2 * std::numbers::pi);
  // The point of the circle closest to the viewer, a quarter turn from the rim on both sides. For
  // the y axis it is (0, 0, 1), and the arcs form a level line.
  const WVector3D nearest{-axis.x * axis.z / slope, -axis.y * axis.z / slope, slope};
  for (const double quarter : {std::numbers::pi / 2, -std::numbers::pi / 2})
    drawCircle(dc, view, nearest, axis, quarter);
}
