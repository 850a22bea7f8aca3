#include "panels/PaletteBar.h"

#include "base/Strings.h"
#include "windows/Keys.h"

namespace panels {

PaletteBar::PaletteBar(OpenPalette palette, std::function<void(const ColourUse&)> use)
    : palette_(std::move(palette)), use_(std::move(use)) {}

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
          .message(WM_MOUSEMOVE,
                   [](PaletteBar& self, WPARAM keys, LPARAM point) {
                     const bool isAway = !self.GetClientRect().contains(point.point());
                     self.SetCursor(self.held_ >= 0 && isAway ? Cursor::cross : Cursor::arrow);
                     return self.OnMouseMove(keys, point);
                   })
          .message(WM_KEYDOWN, [](PaletteBar& self, WPARAM key) -> LRESULT {
            const bool isUse = key.number() == VK_RETURN || key.number() == VK_SPACE;
            if (!isUse || self.chosen() < 0) return self.OnKeyDown(key);
            self.use_({self.entries()[self.chosen()].colour, isKeyDown(VK_SHIFT), {}});
            return 0;
          });
  return map;
}

void PaletteBar::refresh() {
  std::vector<colour::PaletteEntry> all = palette_.content().entries;
  all.emplace(all.begin());
  setEntries(std::move(all));
  Invalidate();
}

std::string PaletteBar::tipOf(int place) const {
  return SwatchGrid::tipOf(place) + "\n" + loadString("palettes.hint");
}

LRESULT PaletteBar::OnButtonDown(WPARAM keys, LPARAM point) {
  held_ = placeAt(point.point());
  return OnLButtonDown(keys, point);
}

void PaletteBar::release(PixelPoint point, bool isForOutline) {
  SetCursor(Cursor::arrow);
  const int place = std::exchange(held_, -1);
  if (place < 0 || place >= int(entries().size())) return;
  ColourUse use{entries()[place].colour, isForOutline, {}};
  if (!GetClientRect().contains(point)) use.at = ClientToScreen(point);
  use_(use);
}

}  // namespace panels
