/*
 * Shows a ruler's scale, selection and pointer, and turns mouse input into calls on `owner_`. The
 * setters store what changed and invalidate; `OnPaint` draws from the fields. A pull goes through
 * `pull_`: `OnLButtonDown` sets `pressed`, `OnMouseMove` makes it `running` once the pointer has
 * gone far enough, and button up or loss of the capture sets it back to `none`.
 */
#include "module/controls/RulerWnd.h"

#include <cmath>
#include <cstdlib>

#include "module/app/HelpTopics.h"
#include "windows/HelpHitTest.h"
#include "windows/Keys.h"
#include "windows/PaintDC.h"

namespace {

constexpr int tremble = 2;

}  // namespace

const MessageMap& RulerWnd::GetMessageMap() const {
  static const auto map =
      MessageMapOf<RulerWnd>(CWnd::GetMessageMap())
          .message(WM_PAINT, &RulerWnd::OnPaint)
          .message(WM_MOUSEMOVE, &RulerWnd::OnMouseMove)
          .message(WM_LBUTTONDOWN, &RulerWnd::OnLButtonDown)
          .message(WM_LBUTTONUP, &RulerWnd::OnLButtonUp)
          .message(WM_LBUTTONDBLCLK,
                   [](RulerWnd& ruler, WPARAM keys) {
                     ruler.owner_.doubleClick(ruler.part_, UINT(keys.number()));
                   })
          .message(WM_CAPTURECHANGED, &RulerWnd::OnCaptureChanged)
          .message(WM_CONTEXTMENU, &RulerWnd::OnContextMenu)
          .message(WM_HELPHITTEST, [](RulerWnd&) { return helpTopics::rulers; });
  return map;
}

void RulerWnd::setPlace(const RulerPlace& place, bool namesUnit) {
  if (place == place_ && namesUnit == namesUnit_) return;
  place_ = place;
  namesUnit_ = namesUnit;
  Invalidate();
}

void RulerWnd::track(std::optional<int> pixel) {
  if (pixel == pointer_) return;
  // Both the old and the new place are repainted, so that the old mark goes and the new one comes.
  for (const std::optional<int> at : {std::exchange(pointer_, pixel), pixel}) {
    if (at) InvalidateRect(area(*at, *at + 1, 0, thickness));
  }
}

void RulerWnd::setSelection(std::optional<std::pair<double, double>> pixels) {
  if (pixels == selection_) return;
  selection_ = pixels;
  Invalidate();
}

void RulerWnd::setCovered(std::vector<CoveredPart> parts) {
  if (parts == covered_) return;
  covered_ = std::move(parts);
  Invalidate();
}

PixelRect RulerWnd::area(int from, int to, int top, int bottom) const {
  // On a vertical ruler, 30 to 31 along and 0 to 20 across become left 0, top 30, right 20, bottom
  // 31.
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
    const std::string name = units::name(place_.unit);
    if (namesUnit_) dc.DrawText(name, GetClientRect(), DT_CENTER | DT_VCENTER | DT_SINGLELINE);
    return;
  }
  if (selection_) {
    // Far places are cut before they become `int`, which might not hold them.
    const auto near = [](double pixel) { return int(std::clamp(pixel, -1.0, 1e5)); };
    dc.FillSolidRect(area(near(selection_->first), near(selection_->second + 1), 0, thickness),
                     colours.selected);
  }
  paintRuler(dc, place_, GetClientRect(), part_ == Part::vertical, namesUnit_, covered_);
  if (pointer_) {
    dc.FillSolidRect(area(*pointer_, *pointer_ + 1, 0, thickness), colours.highlight);
  }
}

bool RulerWnd::PreTranslateMessage(MSG& message) {
  if (pull_ == Pull::none || message.message != WM_KEYDOWN) {
    return CWnd::PreTranslateMessage(message);
  }
  // Losing the capture brings `OnCaptureChanged`, which ends the pull. Other keys pressed
  // meanwhile are swallowed.
  if (message.wParam.number() == VK_ESCAPE) ReleaseCapture();
  return true;
}

RulerWnd::Pulled RulerWnd::pulled(UINT keys) const {
  // Shift counts as it was at the press, Alt as it is now.
  if (movesRuler_) return Pulled::ruler;
  return keys & MK_ALT ? Pulled::crossGuide : Pulled::guide;
}

void RulerWnd::OnLButtonDown(WPARAM keys, LPARAM place) {
  movesRuler_ = keys.number() & MK_SHIFT;
  // On the screen, as are the places that `OnMouseMove` compares with it.
  pressed_ = ClientToScreen(place.point());
  pull_ = Pull::pressed;
  SetCapture();
}

void RulerWnd::OnMouseMove(WPARAM keys, LPARAM place) {
  if (pull_ == Pull::none) return;
  const PixelPoint at = ClientToScreen(place.point());
  // A move by 2 pixels either way is still a click, one by 3 starts the pull.
  const int way = std::max(std::abs(at.x - pressed_.x), std::abs(at.y - pressed_.y));
  if (pull_ == Pull::pressed && way <= tremble) return;
  pull_ = Pull::running;
  owner_.pull(part_, pulled(UINT(keys.number())), at);
}

void RulerWnd::OnLButtonUp(WPARAM keys, LPARAM place) {
  // Cleared before the capture is released, so that `OnCaptureChanged` finds `none` and does not
  // call `stopPulling` as well.
  const Pull pull = std::exchange(pull_, Pull::none);
  ReleaseCapture();
  owner_.stopPulling();
  // A mere click ends without a drop.
  if (pull != Pull::running) return;
  owner_.drop(part_, pulled(UINT(keys.number())), ClientToScreen(place.point()));
}

void RulerWnd::OnCaptureChanged() {
  if (std::exchange(pull_, Pull::none) != Pull::none) owner_.stopPulling();
}

void RulerWnd::OnContextMenu(WPARAM, LPARAM place) {
  if (pull_ == Pull::none) owner_.contextMenu(part_, place.point());
}
