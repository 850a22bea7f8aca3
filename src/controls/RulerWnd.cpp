#include "module/controls/RulerWnd.h"

#include <cmath>
#include <cstdlib>

#include "windows/Keys.h"
#include "windows/PaintDC.h"

namespace {

constexpr int longestTick = 8;
constexpr int tremble = 2;
constexpr double labelSize = 10;

}  // namespace

const MessageMap& RulerWnd::GetMessageMap() const {
  static const auto map =
      MessageMapOf<RulerWnd>(CWnd::GetMessageMap())
          .message(WM_PAINT, &RulerWnd::OnPaint)
          .message(WM_MOUSEMOVE, &RulerWnd::OnMouseMove)
          .message(WM_LBUTTONDOWN, &RulerWnd::OnLButtonDown)
          .message(WM_LBUTTONUP, &RulerWnd::OnLButtonUp)
          .message(WM_LBUTTONDBLCLK, [](RulerWnd& ruler, WPARAM keys) {
            ruler.owner_.doubleClick(ruler.part_, keys.number() & MK_SHIFT);
          })
          .message(WM_CAPTURECHANGED, &RulerWnd::OnCaptureChanged)
          .message(WM_CONTEXTMENU, &RulerWnd::OnContextMenu);
  return map;
}

void RulerWnd::setPlace(const RulerPlace& place) {
  if (place == place_) return;
  place_ = place;
  Invalidate();
}

void RulerWnd::track(std::optional<int> pixel) {
  if (pixel == pointer_) return;
  for (const std::optional<int> at : {std::exchange(pointer_, pixel), pixel}) {
    if (at) InvalidateRect(area(*at, *at + 1, 0, thickness));
  }
}

void RulerWnd::setSelection(std::optional<std::pair<double, double>> pixels) {
  if (pixels == selection_) return;
  selection_ = pixels;
  Invalidate();
}

PixelRect RulerWnd::area(int from, int to, int top, int bottom) const {
  return part_ == Part::vertical ? PixelRect{top, from, bottom, to}
                                 : PixelRect{from, top, to, bottom};
}

void RulerWnd::OnPaint() {
  CPaintDC dc(*this);
  const surface::Palette& colours = surface::Palette::current();
  dc.FillSolidRect(GetClientRect(), colours.window);
  if (part_ == Part::corner) {
    const auto font = dc.select(CFont{.size = labelSize});
    dc.SetTextColor(colours.label);
    dc.DrawText(units::name(place_.unit), GetClientRect(), DT_CENTER | DT_VCENTER | DT_SINGLELINE);
    return;
  }
  if (selection_) {
    dc.FillSolidRect(
        area(int(std::floor(selection_->first)), int(std::ceil(selection_->second)), 0, thickness),
        colours.selected);
  }
  paintScale(dc);
  if (pointer_) {
    dc.FillSolidRect(area(*pointer_, *pointer_ + 1, 0, thickness), colours.highlight);
  }
}

void RulerWnd::paintScale(CDC& dc) const {
  const bool isUpright = part_ == Part::vertical;
  const PixelRect client = GetClientRect();
  const int length = isUpright ? client.height() : client.width();
  const surface::Palette& colours = surface::Palette::current();
  const auto font = dc.select(CFont{.size = labelSize, .angle = isUpright ? 90.0 : 0.0});
  dc.SetTextColor(colours.label);
  dc.SetBkMode(TRANSPARENT);
  dc.SetTextAlign(TA_CENTER | TA_TOP);
  double labelled = -HUGE_VAL;
  for (const RulerScale::Tick& tick : RulerScale(place_).ticks(0, length)) {
    const int at = int(std::floor(tick.pixel));
    const int size = std::max(longestTick * tick.length / 16, 1);
    dc.FillSolidRect(area(at, at + 1, thickness - size, thickness), colours.label);
    if (tick.label.empty()) continue;
    const int width = dc.GetTextExtent(tick.label).width;
    if (std::abs(tick.pixel - labelled) < width + 4) continue;
    labelled = tick.pixel;
    dc.TextOut(isUpright ? PixelPoint{0, at} : PixelPoint{at, 0}, tick.label);
  }
}

RulerWnd::Pulled RulerWnd::pulled(UINT keys) const {
  if (movesRuler_) return Pulled::ruler;
  return keys & MK_ALT ? Pulled::crossGuide : Pulled::guide;
}

void RulerWnd::OnLButtonDown(WPARAM keys, LPARAM place) {
  movesRuler_ = keys.number() & MK_SHIFT;
  pressed_ = ClientToScreen(place.point());
  pull_ = Pull::pressed;
  SetCapture();
}

void RulerWnd::OnMouseMove(WPARAM keys, LPARAM place) {
  if (pull_ == Pull::none) return;
  const PixelPoint at = ClientToScreen(place.point());
  const int way = std::max(std::abs(at.x - pressed_.x), std::abs(at.y - pressed_.y));
  if (pull_ == Pull::pressed && way <= tremble) return;
  pull_ = Pull::running;
  owner_.pull(part_, pulled(UINT(keys.number())), at);
}

void RulerWnd::OnLButtonUp(WPARAM keys, LPARAM place) {
  const Pull pull = std::exchange(pull_, Pull::none);
  ReleaseCapture();
  if (pull != Pull::running) return;
  owner_.stopPulling();
  owner_.drop(part_, pulled(UINT(keys.number())), ClientToScreen(place.point()));
}

void RulerWnd::OnCaptureChanged() {
  if (std::exchange(pull_, Pull::none) == Pull::running) owner_.stopPulling();
}

void RulerWnd::OnContextMenu(WPARAM, LPARAM place) {
  owner_.contextMenu(part_, place.point());
}
