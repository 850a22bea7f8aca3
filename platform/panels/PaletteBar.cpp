#include "panels/PaletteBar.h"

#include "application/Status.h"
#include "base/Strings.h"
#include "names/texts/panels.h"
#include "windows/Keys.h"

namespace panels {

PaletteBar::PaletteBar(OpenPalette palette, ColourUser& user)
    : palette_(std::move(palette)), user_(user) {}

const MessageMap& PaletteBar::GetMessageMap() const {
  static const auto map =
      MessageMapOf<PaletteBar>(SwatchGrid::GetMessageMap())
          .message(WM_LBUTTONDOWN, &PaletteBar::OnButtonDown)
          .message(WM_LBUTTONDBLCLK, &PaletteBar::OnButtonDown)
          .message(WM_RBUTTONDOWN, &PaletteBar::OnButtonDown)
          .message(WM_RBUTTONDBLCLK, &PaletteBar::OnButtonDown)
          .message(WM_CONTEXTMENU, [](PaletteBar&) { return 1; })
          .message(WM_LBUTTONUP,
                   [](PaletteBar& self, WPARAM keys, LPARAM point) {
                     self.release(point.point(), keys.low() & MK_SHIFT);
                   })
          .message(WM_RBUTTONUP, [](PaletteBar& self, WPARAM,
                                    LPARAM point) { self.release(point.point(), true); })
          .message(WM_MOUSEMOVE, &PaletteBar::OnMouseMove)
          .message(WM_KILLFOCUS,
                   [](PaletteBar& self) {
                     if (self.isDragged_) self.endDrag();
                     self.Invalidate();
                     return self.Default();
                   })
          .message(WM_KEYDOWN, &PaletteBar::OnKeyDown);
  return map;
}

bool PaletteBar::PreTranslateMessage(MSG& message) {
  // No command may work on a drawing in which a colour is only tried out.
  if (!isDragged_ || message.message != WM_KEYDOWN) return SwatchGrid::PreTranslateMessage(message);
  if (message.wParam.number() == VK_ESCAPE) endDrag();
  return true;
}

void PaletteBar::refresh() {
  std::vector<colour::PaletteEntry> all = palette_.content().entries;
  all.emplace(all.begin());
  setEntries(std::move(all));
  Invalidate();
}

std::string PaletteBar::tipOf(int place) const {
  return nameAt(place) + "\n" + loadString(texts::palettesHint);
}

void PaletteBar::pointAt(int place) {
  SwatchGrid::pointAt(place);
  if (!isDragged_) StatusSetCategoryText(place < 0 ? "" : nameAt(place), StatusPane::information);
}

LRESULT PaletteBar::OnButtonDown(WPARAM keys, LPARAM point) {
  endDrag();
  // Escape has to come here.
  SetFocus();
  if (const int place = placeAt(point.point()); place >= 0) held_ = entries()[place].colour;
  return OnLButtonDown(keys, point);
}

LRESULT PaletteBar::OnMouseMove(WPARAM keys, LPARAM point) {
  const LRESULT handled = SwatchGrid::OnMouseMove(keys, point);
  if (!held_) return handled;
  isDragged_ = isDragged_ || !GetClientRect().contains(point.point());
  if (isDragged_) {
    const bool isForOutline = keys.low() & (MK_SHIFT | MK_RBUTTON);
    const bool isTaken = user_.dragOver({*held_, isForOutline, ClientToScreen(point.point())});
    SetCursor(isTaken ? Cursor::bucket : Cursor::grabbing);
  }
  return handled;
}

LRESULT PaletteBar::OnKeyDown(WPARAM key) {
  const bool isUse = key.number() == VK_RETURN || key.number() == VK_SPACE;
  if (!isUse || chosen() < 0 || held_) return SwatchGrid::OnKeyDown(key);
  user_.use({entries()[chosen()].colour, isKeyDown(VK_SHIFT), {}});
  return 0;
}

void PaletteBar::release(PixelPoint point, bool isForOutline) {
  const std::optional<colour::Colour> colour = std::exchange(held_, {});
  if (colour && !GetClientRect().contains(point)) {
    user_.use({*colour, isForOutline, ClientToScreen(point)});
  } else if (colour && !isDragged_) {
    user_.use({*colour, isForOutline, {}});
  }
  endDrag();
}

void PaletteBar::endDrag() {
  held_.reset();
  if (!std::exchange(isDragged_, false)) return;
  SetCursor(Cursor::arrow);
  StatusSetCategoryText({}, StatusPane::information);
  user_.endDrag();
}

}  // namespace panels
