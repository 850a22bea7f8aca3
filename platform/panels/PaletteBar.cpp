/*
 * Turns mouse and key input on a grid of palette colours into calls of the colour user's use().
 * Presses go to the inherited grid, and release() decides what became of the held colour. The grid
 * shows a copy of the entries, which refresh() has to renew after a change.
 */
#include "panels/PaletteBar.h"

#include "application/Status.h"
#include "base/Strings.h"
#include "names/texts/panels.h"
#include "windows/Keys.h"

namespace panels {

PaletteBar::PaletteBar(OpenPalette palette, ColourUser& user) : palette_(std::move(palette)) {
  this->user = &user;
}

const MessageMap& PaletteBar::GetMessageMap() const {
  // Windows sends a double-click message in place of a second press, so these go to the press
  // handler too; otherwise every other quick click would be lost.
  static const auto map =
      MessageMapOf<PaletteBar>(SwatchGrid::GetMessageMap())
          .message(WM_LBUTTONDBLCLK, &PaletteBar::OnLButtonDown)
          .message(WM_RBUTTONDOWN, &PaletteBar::OnLButtonDown)
          .message(WM_RBUTTONDBLCLK, &PaletteBar::OnLButtonDown)
          .message(WM_CONTEXTMENU, [](PaletteBar&) { return 1; })
          .message(WM_LBUTTONUP,
                   [](PaletteBar& self, WPARAM keys, LPARAM point) {
                     self.release(point.point(), keys.low() & MK_SHIFT);
                   })
          .message(WM_RBUTTONUP, [](PaletteBar& self, WPARAM,
                                    LPARAM point) { self.release(point.point(), true); })
          .message(WM_KEYDOWN, &PaletteBar::OnKeyDown);
  return map;
}

void PaletteBar::refresh() {
  std::vector<colour::PaletteEntry> all = palette_.content().entries;
  // An empty entry goes first, so entry 0 of the palette sits at place 1.
  all.emplace(all.begin());
  setEntries(std::move(all));
  Invalidate();
}

std::string PaletteBar::tipOf(int place) const {
  return nameAt(place) + "\n" + loadString(texts::palettesHint);
}

void PaletteBar::pointAt(int place) {
  SwatchGrid::pointAt(place);
  if (!isDragged()) StatusSetCategoryText(place < 0 ? "" : nameAt(place), StatusPane::information);
}

LRESULT PaletteBar::OnKeyDown(WPARAM key) {
  const bool isUse = key.number() == VK_RETURN || key.number() == VK_SPACE;
  // While the mouse holds a colour, the keys are left to the grid.
  if (!isUse || chosen() < 0 || held()) return SwatchGrid::OnKeyDown(key);
  user->use({entries()[chosen()].colour, isKeyDown(VK_SHIFT), {}});
  return 0;
}

void PaletteBar::release(PixelPoint point, bool isForOutline) {
  // Read before letGo(), which settles the press. Only a drop on the swatches counts as a click
  // here.
  const std::optional<colour::Colour> colour = held();
  if (letGo(point, isForOutline) == Drop::onSwatches) user->use({*colour, isForOutline, {}});
}

}  // namespace panels
