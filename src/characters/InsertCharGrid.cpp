/*
 * Shows the characters of the current font as a scrolling grid and turns mouse and keys into a
 * choice. The font, its characters and the chosen place live in the shared SYMBOLINFO; the grid
 * itself keeps just the first visible place and whether the mouse button is held. Clicks and
 * movement keys end in choose, which stores the place, scrolls it into sight and then tells the
 * owner. Columns and cell size are worked out from the window's width each time, so nothing has to
 * be updated when it changes except the first place.
 */
#include "module/characters/InsertCharGrid.h"

#include <algorithm>

#include "display/Painting.h"
#include "fills/Fill.h"
#include "text/Format.h"
#include "text/Layout.h"
#include "windows/Keys.h"
#include "windows/PaintDC.h"

namespace {

// Cells stretch to fill the width. A window 200 wide gets 200 / 36 = 5 columns of 40; one that is
// 100 wide would get 2, is raised to 3, and has cells of 33.
constexpr int usualCell = 36;
constexpr int fewestColumns = 3;
constexpr int rowsPerNotch = 2;
// Of a cell.
constexpr double typeSize = 0.6;
constexpr double baseline = 0.72;

// A COLORREF keeps red in its lowest byte, then green, then blue.
colour::Colour colourOf(COLORREF colour) {
  return colour::Colour::rgb(colour & 0xFF, colour >> 8 & 0xFF, colour >> 16 & 0xFF);
}

}  // namespace

const MessageMap& InsertCharGrid::GetMessageMap() const {
  using Self = InsertCharGrid;
  // The chosen cell has other colours with the focus than without it, so a change of focus needs a
  // new picture.
  const auto paintAnew = [](Self& self) {
    self.Invalidate();
    return self.Default();
  };
  static const auto map =
      MessageMapOf<Self>(CWnd::GetMessageMap())
          .message(WM_PAINT, &Self::OnPaint)
          .message(WM_SETFOCUS, paintAnew)
          .message(WM_KILLFOCUS, paintAnew)
          .message(WM_SYSCOLORCHANGE, paintAnew)
          .message(WM_SIZE,
                   [](Self& self) {
                     // Brings first_ back to the start of a row once the number of columns has
                     // changed. With first_ at 10 and now 4 columns, the row is 2 and first_
                     // becomes 8.
                     self.scrollTo(self.firstRow());
                     self.Invalidate();
                     return self.Default();
                   })
          .message(WM_LBUTTONDOWN,
                   [](Self& self, WPARAM, LPARAM point) {
                     self.SetFocus();
                     const int place = self.InsertCharHitTest(point.point());
                     self.isHeld_ = place >= 0;
                     if (place >= 0) self.choose(place);
                     return 0;
                   })
          .message(WM_LBUTTONDBLCLK,
                   [](Self& self, WPARAM, LPARAM point) {
                     // The first click has chosen the cell already. The check for 0 or more is
                     // needed because a click beside the cells gives -1, which would equal a
                     // chosen place of -1.
                     if (self.InsertCharHitTest(point.point()) == self.info_.chosen &&
                         self.info_.chosen >= 0 && self.onInsert) {
                       self.onInsert();
                     }
                     return 0;
                   })
          .message(WM_LBUTTONUP,
                   [](Self& self) {
                     self.isHeld_ = false;
                     return 0;
                   })
          .message(WM_MOUSEMOVE,
                   [](Self& self, WPARAM keys, LPARAM point) {
                     // The button may have been released over another window, so its state is read
                     // from the message too.
                     self.isHeld_ = self.isHeld_ && (keys.number() & MK_LBUTTON) != 0;
                     if (!self.isHeld_ || self.GetClientRect().contains(point.point())) return 0;
                     self.isHeld_ = false;
                     if (self.onDrag) self.onDrag(self.ClientToScreen(point.point()));
                     return 0;
                   })
          .message(
              WM_MOUSEWHEEL,
              [](Self& self, WPARAM wheel) {
                self.scrollTo(self.firstRow() + (wheel.high() < 0 ? rowsPerNotch : -rowsPerNotch));
                return 1;
              })
          .message(WM_KEYDOWN, &Self::OnKeyDown);
  return map;
}

int InsertCharGrid::columns() const {
  return std::max(fewestColumns, GetClientRect().width() / usualCell);
}

int InsertCharGrid::cell() const {
  // At least 1, since rows and InsertCharHitTest divide by it even when the window has no width.
  return std::max(1, GetClientRect().width() / columns());
}

int InsertCharGrid::rows() const {
  return std::max(1, GetClientRect().height() / cell());
}

int InsertCharGrid::allRows() const {
  // Rounds up: 11 characters in 5 columns need (11 + 4) / 5 = 3 rows.
  return (int(info_.characters.size()) + columns() - 1) / columns();
}

void InsertCharGrid::scrollTo(int row) {
  // Stops where the last row stands at the bottom: of 9 rows with 4 in sight, row 5 is the
  // furthest. first_ stays a multiple of the columns, which cellOf and the hit test rely on.
  const int now = std::clamp(row, 0, std::max(0, allRows() - rows())) * columns();
  if (std::exchange(first_, now) != now) Invalidate();
  // Told even when first_ stays, because a new size can change the number of rows.
  if (onScroll) onScroll();
}

void InsertCharGrid::showChosen() {
  // The highlight moves even when no scrolling follows.
  Invalidate();
  const int row = std::max(0, info_.chosen) / columns();
  if (row < firstRow()) return scrollTo(row);
  // Scrolls no further than needed. With rows 2 to 5 in sight, row 7 gives max(2, 7 - 4 + 1) = 4,
  // while row 3 leaves the view as it is.
  scrollTo(std::max(firstRow(), row - rows() + 1));
}

PixelRect InsertCharGrid::cellOf(int place) const {
  // Places above the view have an empty cell; those below it get one outside the window.
  if (place < first_) return {};
  const int left = (place - first_) % columns() * cell(),
            top = (place - first_) / columns() * cell();
  return {left, top, left + cell(), top + cell()};
}

int InsertCharGrid::InsertCharHitTest(PixelPoint point) const {
  // Division leaves a strip at the right: 203 wide has 5 columns of 40 and 3 left over. Without
  // this check a point there would count as the first cell of the next row.
  if (!GetClientRect().contains(point) || point.x >= columns() * cell()) return -1;
  const int place = first_ + point.y / cell() * columns() + point.x / cell();
  return place < int(info_.characters.size()) ? place : -1;
}

void InsertCharGrid::choose(int place) {
  info_.chosen = place;
  showChosen();
  if (onChoose) onChoose();
}

void InsertCharGrid::OnPaint() {
  // Needed even when there is no face: making it is what tells Windows that the area has been
  // painted.
  CPaintDC dc(*this);
  const surface::Palette& colours = surface::Palette::current();
  const PixelRect room = GetClientRect();
  dc.FillSolidRect(room, colours.base);
  // One row more than fits whole, for the one that is cut off at the bottom.
  const int last = std::min(int(info_.characters.size()), first_ + (rows() + 1) * columns());
  if (!info_.face) return;

  // The glyphs keep its address, so it has to outlive the loop.
  static const text::CharacterFormat look;
  std::vector<text::PlacedGlyph> glyphs, chosen;
  // Pixels for each unit of the font: in a cell of 40, an em takes 24.
  const double size = cell() * typeSize / fonts::em;
  for (int place = first_; place < last; ++place) {
    const PixelRect box = cellOf(place);
    dc.FrameRect({box.left, box.top, box.right + 1, box.bottom + 1}, colours.border);
    const bool isChosen = place == info_.chosen;
    if (isChosen) dc.FillSolidRect(box, HasFocus() ? colours.highlight : colours.selected);
    const fonts::GlyphId glyph = info_.face->glyph(info_.characters[std::size_t(place)]);
    // Centres by advance: a glyph 12 wide in a cell of 40 starts 14 from its left edge.
    const double left = box.left + (cell() - info_.face->advance(glyph) * size) / 2;
    const double foot = box.top + cell() * baseline;
    (isChosen && HasFocus() ? chosen : glyphs)
        .push_back({.face = info_.face.get(),
                    .glyph = glyph,
                    .matrix = {size, 0, left, 0, size, -foot},
                    .format = &look});
  }

  CBitmap letters({room.width(), room.height()}, GetScale());
  const PixelSize all = letters.picture().size();
  // The bitmap may have more pixels than the window has units: 450 for 300 gives a zoom of 1.5.
  const double zoom = double(all.width) / std::max(room.width(), 1);
  // The glyphs were placed with y upward, hence -foot above; the negative zoom turns them the
  // right way for the bitmap.
  display::Painting painting(all, {zoom, 0, 0, 0, -zoom, 0});
  for (const auto& [some, colour] :
       {std::pair(&glyphs, colours.text), std::pair(&chosen, colours.highlightedText)}) {
    painting.port().text(
        {.glyphs = *some, .fill = std::make_shared<const fills::Fill>(colourOf(colour))});
  }
  letters.picture().put({0, 0, all.width, all.height}, painting.finish().pixels);
  // Laid over the cells, so backgrounds and frames have to be drawn before.
  dc.DrawTransparent(room, letters);
}

LRESULT InsertCharGrid::OnKeyDown(WPARAM key) {
  const int count = int(info_.characters.size());
  const int page = rows() * columns();
  // Steps from the chosen place. Home and End go a whole count and rely on the clamp below.
  const std::pair<int, int> ways[] = {{VK_LEFT, -1},        {VK_RIGHT, 1},     {VK_UP, -columns()},
                                      {VK_DOWN, columns()}, {VK_PRIOR, -page}, {VK_NEXT, page},
                                      {VK_HOME, -count},    {VK_END, count}};
  if (key.number() == VK_RETURN && info_.chosen >= 0 && onInsert) {
    onInsert();
    return 0;
  }
  const auto way = std::ranges::find(ways, int(key.number()), &std::pair<int, int>::first);
  if (way == std::end(ways) || count == 0) return Default();
  // With nothing chosen, each of these keys picks the first character. Otherwise the ends hold:
  // Down from 8 among 11 in 5 columns gives 13, which becomes 10.
  choose(info_.chosen < 0 ? 0 : std::clamp(info_.chosen + way->second, 0, count - 1));
  return 0;
}
