/*
 * Keeps an orientation as a quaternion of length 1 and draws it as a shaded cube, whose sides are
 * the three axes turned by that quaternion. A reset, typed numbers and the end of a drag all go
 * through SetRotation, which stores the value, refreshes the number fields, repaints and then
 * tells the parent. While a drag lasts, OnDragRotate writes rotation_ directly, so
 * ARCBALL_ROTATIONCHANGED waits for the release. Attach must come first, as it creates the buttons
 * and fields that the other methods work on.
 */
#include "windows/controls/arcball/CArcballRTN.h"

#include "base/Strings.h"
#include "names/texts/dialogs.h"
#include "surface/Palette.h"
#include "windows/PaintDC.h"

namespace {

constexpr int toggleButton = 10;
constexpr int resetButton = 11;
constexpr int firstNumber = 110;

constexpr int buttonSize = 24;
constexpr int rowHeight = 28;
constexpr int captionWidth = 20;
constexpr double hundredth = 0.01;

/// How much of its colour a face has that lies in the shadow, and how much the light adds.
constexpr double ambient = 0.375, direct = 0.625;
// About 1 / sqrt(3), which gives the light vector length 1: its dot product with a unit normal is
// then the cosine of the angle between them.
constexpr double slant = 0.57735;
constexpr WVector3D light{-slant, slant, slant};

COLORREF shaded(COLORREF colour, const WVector3D& normal) {
  // A face turned away from the light has a negative cosine and keeps 0.375 of its colour. One
  // that faces it squarely gets 0.375 + 0.625 = 1, so no channel can grow past 255 and spill into
  // the next one.
  const double brightness = ambient + direct * std::max(normal.dot(light), 0.0);
  const auto part = [&](int shift) {
    return COLORREF(std::lround((colour >> shift & 0xFF) * brightness)) << shift;
  };
  return part(0) | part(8) | part(16);
}

}  // namespace

bool CArcballRTN::Attach(CWnd& dialog, int id, bool hasNumbers) {
  if (!SubclassDlgItem(id, dialog)) return false;
  reset_.Create(this, {}, resetButton);
  reset_.SetIcon("edit-undo");
  reset_.SetToolTip(loadString(texts::arcballReset));
  if (hasNumbers) {
    toggle_.Create(this, {}, toggleButton);
    toggle_.SetIcon("document-edit");
    toggle_.SetToolTip(loadString(texts::arcballNumbers));
    // WS_CHILD without WS_VISIBLE: the title, captions and fields stay hidden until OnToggle opens
    // the panel.
    title_.Create(this, {}, 0, WS_CHILD);
    title_.SetWindowText(loadString(texts::arcballTitle));
    for (int i = 0; i < 3; ++i) {
      captions_[i].Create(this, {}, 0, WS_CHILD);
      captions_[i].SetWindowText(std::string(1, char('X' + i)) + ':');
      numbers_[i].Create(this, {}, firstNumber + i, WS_CHILD);
      numbers_[i].Initialize({.range = {-100, 100}, .unit = Unit::integer, .increment = 1}, 0);
    }
  }
  // The children were created with empty rectangles and would keep them until the next WM_SIZE.
  layout();
  return true;
}

const MessageMap& CArcballRTN::GetMessageMap() const {
  // Built once, by the first object that asks, and shared by all. That works because the entries
  // are member pointers and not bound to an object.
  static const auto map = [this] {
    MessageMapOf<CArcballRTN> map(CArcball::GetMessageMap());
    map.message(WM_SIZE, &CArcballRTN::layout)
        .command(resetButton, &CArcballRTN::ResetRotation)
        .command(toggleButton, &CArcballRTN::OnToggle);
    for (int i = 0; i < 3; ++i)
      map.control(NBN_CHANGE, firstNumber + i, &CArcballRTN::OnNumericChange);
    return map;
  }();
  return map;
}

void CArcballRTN::ResetRotation() {
  SetRotation({});
}

void CArcballRTN::SetRotation(const WQuaternion& rotation) {
  rotation_ = rotation;
  showNumbers();
  Invalidate();
  NotifyParent(ARCBALL_ROTATIONCHANGED);
}

void CArcballRTN::OnBeginDrag(const WVector3D&) {
  atStart_ = rotation_;
}

void CArcballRTN::OnDragRotate(const WQuaternion& rotation) {
  // The argument covers the whole drag so far, hence the product with atStart_. Multiplying
  // rotation_ itself would apply the earlier part of the drag again at each move.
  rotation_ = rotation * atStart_;
}

void CArcballRTN::OnEndDrag(const WVector3D&, const WQuaternion& rotation) {
  // Each drag starts from the result of the last one, so the length is brought back to 1 here
  // before rounding errors can add up.
  SetRotation((rotation * atStart_).NoError());
}

void CArcballRTN::DrawContents(CDC& dc, const W3DView& view) {
  // A cube: of its faces only those are seen that look at the viewer.
  constexpr double edge = 0.5;
  const surface::Palette& colours = surface::Palette::current();
  const std::array<WVector3D, 3> sides{rotation_.rotate({1, 0, 0}), rotation_.rotate({0, 1, 0}),
                                       rotation_.rotate({0, 0, 1})};
  for (int i = 0; i < 3; ++i) {
    for (const int way : {1, -1}) {
      const WVector3D normal = sides[i] * way;
      // z points towards the viewer. The cube is convex, so the faces left over, at most three,
      // never cover each other and need no sorting.
      if (normal.z <= 0) continue;
      const WVector3D across = sides[(i + 1) % 3], up = sides[(i + 2) % 3];
      std::array<PixelPoint, 4> corners;
      constexpr std::array<std::pair<int, int>, 4> signs{{{1, 1}, {-1, 1}, {-1, -1}, {1, -1}}};
      for (int c = 0; c < 4; ++c) {
        // The signs go round the face in order; another order would make the polygon cross itself.
        // A corner lies sqrt(3) / 2, about 0.87, from the centre and so stays inside the ball of
        // radius 1.
        corners[c] = view.toPixel((normal + across * signs[c].first + up * signs[c].second) * edge);
      }
      const COLORREF colour = !IsWindowEnabled() ? colours.border
                              : way > 0          ? colours.highlight
                                                 : colours.label;
      const auto drawn = dc.select(CPen{PS_SOLID, 1, colours.base}, CBrush(shaded(colour, normal)));
      dc.Polygon(corners);
    }
  }
}

void CArcballRTN::OnPaint() {
  if (!isPanelOpen_) return CArcball::OnPaint();
  CPaintDC dc(*this);
  dc.FillSolidRect(GetClientRect(), surface::Palette::current().window);
}

void CArcballRTN::OnToggle() {
  isPanelOpen_ = !isPanelOpen_;
  const int panel = isPanelOpen_ ? SW_SHOW : SW_HIDE;
  reset_.ShowWindow(isPanelOpen_ ? SW_HIDE : SW_SHOW);
  title_.ShowWindow(panel);
  for (CStatic& each : captions_) each.ShowWindow(panel);
  for (WNumbox& each : numbers_) each.ShowWindow(panel);
  Invalidate();
}

void CArcballRTN::showNumbers() {
  // A quaternion and its negative are the same rotation. The fields show the one with w not below
  // zero, because OnNumericChange takes the positive root: x = 0.5 with w = -0.87 is shown as -50.
  const double sign = rotation_.w < 0 ? -100 : 100;
  shown_ = {std::round(rotation_.x * sign), std::round(rotation_.y * sign),
            std::round(rotation_.z * sign)};
  for (int i = 0; i < 3; ++i) {
    if (numbers_[i]) numbers_[i].SetValue(shown_[i]);
  }
}

/// Three numbers that are no direction are refused.
void CArcballRTN::OnNumericChange() {
  std::array<double, 3> typed;
  double square = 0;
  for (int i = 0; i < 3; ++i) {
    typed[i] = numbers_[i].GetValue() * hundredth;
    square += typed[i] * typed[i];
  }
  // No w can complete such numbers to length 1: 60, 60, 60 gives 3 * 0.36 = 1.08, and the fields
  // go back to the current rotation. With 60, 0, 0 the root below gives w = 0.8.
  if (square > 1) return showNumbers();
  SetRotation({typed[0], typed[1], typed[2], std::sqrt(1 - square)});
}

void CArcballRTN::layout() {
  const PixelRect client = GetClientRect();
  const int top = client.height() - buttonSize;
  // WM_SIZE can come before Attach has created the button.
  if (reset_) reset_.MoveWindow({0, top, buttonSize, client.height()});
  if (!toggle_) return;
  toggle_.MoveWindow({client.width() - buttonSize, top, client.width(), client.height()});
  title_.MoveWindow({0, 0, client.width(), rowHeight});
  for (int i = 0; i < 3; ++i) {
    const int row = (i + 1) * rowHeight;
    captions_[i].MoveWindow({0, row, captionWidth, row + buttonSize});
    numbers_[i].MoveWindow({captionWidth, row, client.width(), row + buttonSize});
  }
}
