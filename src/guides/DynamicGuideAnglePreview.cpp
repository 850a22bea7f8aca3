/*
 * Paints a framed box with a line through its middle for each shown angle, and the chosen one
 * thicker on top. Choosing only stores the place and invalidates the window; the drawing follows
 * with WM_PAINT.
 */
#include "module/guides/DynamicGuideAnglePreview.h"

#include <cmath>
#include <numbers>

#include "windows/PaintDC.h"

const MessageMap& DynamicGuideAnglePreview::GetMessageMap() const {
  static const auto map = MessageMapOf<DynamicGuideAnglePreview>(CWnd::GetMessageMap())
                              .message(WM_PAINT, &DynamicGuideAnglePreview::OnPaint);
  return map;
}

void DynamicGuideAnglePreview::choose(std::size_t angle) {
  chosen_ = angle;
  Invalidate();
}

void DynamicGuideAnglePreview::OnPaint() {
  CPaintDC dc(*this);
  const surface::Palette& colours = surface::Palette::current();
  const PixelRect room = GetClientRect();
  dc.FillSolidRect(room, colours.base);
  dc.FrameRect(room, colours.border);
  // Keeps the lines, which run past the edges, off the frame.
  dc.IntersectClipRect(room.grown(-1));
  const RealPoint middle{room.width() / 2.0, room.height() / 2.0};
  const auto draw = [&](const document::GuideAngle& angle, int width, COLORREF colour) {
    const double turn = angle.degrees * std::numbers::pi / 180;
    // Sine is negated because y grows downwards, so 90 degrees points up. Width plus height
    // exceeds the diagonal: in 40 by 30, 70 against 50.
    const RealPoint way =
        RealPoint{std::cos(turn), -std::sin(turn)} * (room.width() + room.height());
    const Point from = rounded(middle - way), to = rounded(middle + way);
    const auto pen = dc.select(CPen{PS_SOLID, width, colour});
    dc.MoveTo(from.x, from.y);
    dc.LineTo(to.x, to.y);
  };
  for (std::size_t i = 0; i < angles_.size(); ++i) {
    if (angles_[i].isShown && i != chosen_) draw(angles_[i], 1, colours.text);
  }
  // Drawn even if its angle is not shown. The initial value of chosen_ lies beyond any list, so it
  // fails this test.
  if (chosen_ < angles_.size()) draw(angles_[chosen_], 3, colours.highlight);
}
