/*
 * Lays colours out in rows of cells, and turns mouse and key messages into choices, scrolling and
 * drags to a ColourUser. scrollTo keeps first_, the entry in the first cell, a multiple of the
 * column count. Painting and hit testing both ask cellOf, so they agree on what is in sight. A
 * press may put a colour into held_, leaving the grid with it makes a drag, and letGo or endDrag
 * finishes it. setChosen only shows a choice, while choose also reports it.
 */
#include "panels/SwatchGrid.h"

#include <algorithm>

#include "application/Status.h"
#include "panels/ColourNames.h"
#include "panels/Swatch.h"
#include "windows/Keys.h"
#include "windows/PaintDC.h"

namespace panels {

namespace {

constexpr int swatch = 16;
constexpr int rowsPerNotch = 3;

}  // namespace

const MessageMap& SwatchGrid::GetMessageMap() const {
  // A new size can change the number of columns, so first_ is brought back to the start of a row
  // before painting.
  const auto paintAnew = [](SwatchGrid& self) {
    self.scrollTo(self.first_);
    self.Invalidate();
    return self.Default();
  };
  // Built once and shared by all grids, so the handlers must reach their grid through self and
  // capture nothing of it.
  static const auto map =
      MessageMapOf<SwatchGrid>(CWnd::GetMessageMap())
          .message(WM_PAINT, &SwatchGrid::OnPaint)
          .message(WM_SIZE, paintAnew)
          .message(WM_SETFOCUS, paintAnew)
          .message(WM_KILLFOCUS,
                   [paintAnew](SwatchGrid& self) {
                     // Without the focus, Escape would no longer arrive to break off the drag.
                     if (self.isDragged_) self.endDrag();
                     return paintAnew(self);
                   })
          .message(WM_SYSCOLORCHANGE, paintAnew)
          .message(WM_LBUTTONDOWN, &SwatchGrid::OnLButtonDown)
          .message(WM_LBUTTONDBLCLK,
                   [](SwatchGrid& self, WPARAM keys, LPARAM point) {
                     self.OnLButtonDown(keys, point);
                     if (self.onOpen && self.placeAt(point.point()) >= 0) self.onOpen();
                   })
          .message(WM_LBUTTONUP,
                   [](SwatchGrid& self, WPARAM keys, LPARAM point) {
                     // Asked before letGo, so that whatever the colour's user does there cannot
                     // alter the answer.
                     const bool isOnChosen =
                         self.chosen_ >= 0 && self.placeAt(point.point()) == self.chosen_;
                     const Drop drop = self.letGo(point.point(), keys.low() & MK_SHIFT);
                     if (self.onClick && isOnChosen) self.onClick();
                     if (self.onRelease && drop == Drop::onSwatches) self.onRelease();
                   })
          .message(WM_MOUSELEAVE, [](SwatchGrid& self) { self.pointAt(-1); })
          .message(WM_MOUSEMOVE, &SwatchGrid::OnMouseMove)
          .message(WM_KEYDOWN, &SwatchGrid::OnKeyDown)
          .message(WM_MOUSEWHEEL, [](SwatchGrid& self, WPARAM wheel) {
            const int rows = wheel.high() < 0 ? rowsPerNotch : -rowsPerNotch;
            self.scrollTo(self.first_ + rows * self.columns());
            return 1;
          });
  return map;
}

// Equal entries leave everything as it is, scroll position included. Otherwise the choice is held
// within the new list: of 5 entries, a chosen 7 becomes 4, and an empty list gives -1.
void SwatchGrid::setEntries(std::vector<colour::PaletteEntry> entries) {
  if (entries == entries_) return;
  entries_ = std::move(entries);
  chosen_ = std::min(chosen_, count() - 1);
  pointed_ = -1;
  scrollTo(first_);
  Invalidate();
}

void SwatchGrid::setChosen(int place) {
  if (std::exchange(chosen_, place) == place) return;
  if (place >= 0 && place < first_) scrollTo(place);
  // The added row makes up for scrollTo rounding down. With 5 columns and room for 14, choosing
  // place 14 from the top asks for 5, and places 5 to 18 come into sight.
  if (place >= first_ + room()) scrollTo(place - room() + columns());
  Invalidate();
}

int SwatchGrid::columns() const {
  return std::max(1, GetClientRect().width() / cell);
}

// At least two rows are assumed, so that a single column still has room for one colour beside the
// arrow.
int SwatchGrid::rows() const {
  return std::max(2, GetClientRect().height() / cell);
}

int SwatchGrid::room() const {
  // The arrow takes one cell: 5 columns and 3 rows hold 15 colours, but of 16 only 14 are seen at
  // once.
  return columns() * rows() - hasMore();
}

PixelRect SwatchGrid::rectOf(int cellNumber) const {
  const int margin = columns() > 1 ? 0 : (GetClientRect().width() - cell) / 2;
  const int left = margin + cellNumber % columns() * cell;
  const int top = cellNumber / columns() * cell;
  return {left, top, left + cell, top + cell};
}

PixelRect SwatchGrid::cellOf(int place) const {
  const bool isSeen = place >= first_ && place < std::min(first_ + room(), count());
  return isSeen ? rectOf(place - first_) : PixelRect();
}

int SwatchGrid::placeAt(PixelPoint point) const {
  if (!GetClientRect().contains(point)) return -1;
  // Clamping gives the strip beside the outer columns to the nearest column. The arrow's cell ends
  // up as -1, since cellOf is empty there.
  const int column = std::clamp((point.x - rectOf(0).left) / cell, 0, columns() - 1);
  const int place = first_ + point.y / cell * columns() + column;
  return cellOf(place).isEmpty() ? -1 : place;
}

void SwatchGrid::scrollTo(int first) {
  // Rounds up to the first row from which the end of the list can be seen. With 16 colours, 5
  // columns and room for 14 it is (16 - 14 + 4) / 5 = 1, so first_ can be 0 or 5.
  const int lastRow = std::max(0, (count() - room() + columns() - 1) / columns());
  const int now = std::clamp(first / columns(), 0, lastRow) * columns();
  if (std::exchange(first_, now) != now) Invalidate();
}

void SwatchGrid::choose(int place) {
  setChosen(place);
  if (onChoose) onChoose(place);
}

void SwatchGrid::pointAt(int place) {
  pointed_ = place;
  SetToolTip(place < 0 ? "" : tipOf(place));
  Invalidate();
  if (onPoint) onPoint(place);
}

std::string SwatchGrid::nameAt(int place) const {
  const colour::PaletteEntry& entry = entries_[place];
  return entry.name.empty() ? nameOf(entry.colour) : entry.name;
}

void SwatchGrid::OnPaint() {
  CPaintDC dc(*this);
  const surface::Palette& colours = surface::Palette::current();
  dc.FillSolidRect(GetClientRect(), colours.window);
  constexpr int margin = (cell - swatch) / 2;
  // cellOf is empty past the last colour in sight, which ends the loop before entries_ is read out
  // of range.
  for (int place = first_; !cellOf(place).isEmpty(); ++place) {
    const PixelRect box = cellOf(place);
    if (place == pointed_) dc.FillSolidRect(box, colours.border);
    // Painted after the mark of the pointer, so the highlight wins where both fall on one cell.
    if (place == chosen_ && marksChosen()) dc.FillSolidRect(box, colours.highlight);
    dc.DrawTransparent(
        {box.left + margin, box.top + margin, box.right - margin, box.bottom - margin},
        swatches::ofColour(entries_[place].colour, {swatch, swatch}));
  }
  if (hasMore()) dc.DrawIcon(rectOf(room()), first_ + room() < count() ? "step-down" : "step-up");
}

bool SwatchGrid::PreTranslateMessage(MSG& message) {
  // No command may work on a drawing in which a colour is only tried out.
  if (!isDragged_ || message.message != WM_KEYDOWN) return CWnd::PreTranslateMessage(message);
  if (message.wParam.number() == VK_ESCAPE) endDrag();
  // While a drag lasts, every key press is swallowed here, Escape included.
  return true;
}

LRESULT SwatchGrid::OnLButtonDown(WPARAM, LPARAM point) {
  endDrag();
  // held_ is filled only when there is a user. Later code relies on this and calls user without a
  // check, so user must not be set to null while a colour is held.
  if (user) {
    // Escape has to come here.
    SetFocus();
    if (const int place = placeAt(point.point()); place >= 0) held_ = entries_[place].colour;
  }
  if (const int place = placeAt(point.point()); place >= 0) {
    choose(place);
  } else if (hasMore() && rectOf(room()).contains(point.point())) {
    // From the last colours back to the first ones.
    scrollTo(first_ + room() >= count() ? 0 : first_ + room());
  }
  return 0;
}

LRESULT SwatchGrid::OnMouseMove(WPARAM keys, LPARAM point) {
  const int place = placeAt(point.point());
  if (onMove && keys.low() & MK_LBUTTON && place >= 0 && chosen_ >= 0 && place != chosen_) {
    onMove(place);
  }
  if (place != pointed_) pointAt(place);
  if (!held_) return Default();
  // Once the pointer has left the grid, it stays a drag even if the pointer comes back.
  isDragged_ = isDragged_ || !GetClientRect().contains(point.point());
  if (isDragged_) {
    // Shift or the right button means the outline instead of the fill.
    const bool isForOutline = keys.low() & (MK_SHIFT | MK_RBUTTON);
    const bool isTaken = user->dragOver({*held_, isForOutline, ClientToScreen(point.point())});
    SetCursor(isTaken ? Cursor::bucket : Cursor::grabbing);
  }
  return 0;
}

// Outside the grid the colour is handed to its user. A release inside counts as onSwatches only if
// the pointer had not left in between; coming back gives none, which is how a drag can be called
// off with the mouse.
SwatchGrid::Drop SwatchGrid::letGo(PixelPoint point, bool isForOutline) {
  const std::optional<colour::Colour> colour = std::exchange(held_, {});
  const bool isAway = colour && !GetClientRect().contains(point);
  const bool isPlain = colour && !isAway && !isDragged_;
  if (isAway) user->use({*colour, isForOutline, ClientToScreen(point)});
  endDrag();
  return isAway ? Drop::away : isPlain ? Drop::onSwatches : Drop::none;
}

void SwatchGrid::endDrag() {
  held_.reset();
  // The flag is cleared before anything is called, so a second call, such as one from the loss of
  // focus, does not tell the user twice.
  if (!std::exchange(isDragged_, false)) return;
  SetCursor(Cursor::arrow);
  StatusSetCategoryText({}, StatusPane::information);
  user->endDrag();
}

LRESULT SwatchGrid::OnKeyDown(WPARAM key) {
  // Each key stands for a step in places. Home and End step by the whole count and rely on the
  // clamping below, as does Up from place 3 of 5 columns: 3 - 5 = -2 becomes 0.
  const std::pair<int, int> ways[] = {
      {VK_LEFT, -1},       {VK_RIGHT, 1},     {VK_UP, -columns()}, {VK_DOWN, columns()},
      {VK_PRIOR, -room()}, {VK_NEXT, room()}, {VK_HOME, -count()}, {VK_END, count()}};
  const auto way = std::ranges::find(ways, int(key.number()), &std::pair<int, int>::first);
  if (way == std::end(ways) || count() == 0) return Default();
  // With nothing chosen yet, any of these keys starts at the first colour.
  choose(chosen_ < 0 ? 0 : std::clamp(chosen_ + way->second, 0, count() - 1));
  return 0;
}

}  // namespace panels
