/*
 * Lays out and paints a row of buttons and page tabs, and turns mouse input into calls of the
 * owner. arrange() fills places_ from the names, the selection and the width of the window;
 * painting and hit testing both read only that list. An item number below firstTab is a button,
 * and from there on it is firstTab plus the page. The window changes no pages itself: the owner
 * does, and setPages() brings the new names and selection back here.
 */
#include "module/guides/WSheetTabWnd.h"

#include <algorithm>
#include <ranges>

#include "windows/PaintDC.h"

namespace {

constexpr int buttonWidth = 24;
constexpr int tabMargin = 14;
constexpr int underline = 2;

// Indexed by Item, so the order must follow the enum from first to map. The empty one belongs to
// status, which paints text instead.
constexpr const char* icons[] = {"go-first", "go-previous", "", "go-next", "go-last", "list-add", "navigator"};

}  // namespace

const MessageMap& WSheetTabWnd::GetMessageMap() const {
  static const auto map = MessageMapOf<WSheetTabWnd>(CWnd::GetMessageMap())
                              .message(WM_PAINT, &WSheetTabWnd::OnPaint)
                              .message(WM_SIZE, &WSheetTabWnd::OnSize)
                              .message(WM_MOUSEMOVE, &WSheetTabWnd::OnMouseMove)
                              .message(WM_MOUSELEAVE, &WSheetTabWnd::OnMouseLeave)
                              .message(WM_LBUTTONDOWN, &WSheetTabWnd::OnLButtonDown)
                              .message(WM_LBUTTONUP, &WSheetTabWnd::OnLButtonUp)
                              .message(WM_LBUTTONDBLCLK, &WSheetTabWnd::OnDoubleClick)
                              .message(WM_CONTEXTMENU, &WSheetTabWnd::OnContextMenu);
  return map;
}

void WSheetTabWnd::setPages(std::vector<std::string> names, int selected) {
  // Equal names and selection need neither a new layout nor a repaint.
  if (names == names_ && selected == selected_) return;
  names_ = std::move(names);
  selected_ = selected;
  arrange();
}

// With 5 pages and selected_ at 4, next and last are off since 4 + 1 is not below 5. Tabs, add,
// map and also none count as enabled.
bool WSheetTabWnd::isEnabled(int item) const {
  if (item == first || item == previous) return selected_ > 0;
  if (item == status) return count() > 1;
  if (item == next || item == last) return selected_ + 1 < count();
  return true;
}

void WSheetTabWnd::arrange() {
  CClientDC dc(*this);
  places_.clear();
  int at = 0;
  const auto place = [&](int item, int width) {
    places_.push_back({item, {at, 0, at + width, height}});
    at += width;
  };
  // The status is measured for the last page whichever is selected, so its width doesn't change
  // while the user walks through the pages.
  for (int item = first; item <= add; ++item) {
    place(item, item == status
                    ? dc.GetTextExtent(owner_.status(count() - 1, count())).width + tabMargin
                    : buttonWidth);
  }
  at += tabMargin / 2;
  // The selected tab is always seen: those before it give way.
  const int end = GetClientRect().width() - buttonWidth;
  const int room = end - at;
  std::vector<int> widths;
  for (const std::string& name : names_) {
    widths.push_back(dc.GetTextExtent(name).width + 2 * tabMargin);
  }
  // `from` becomes the first tab shown. With room for 200, four tabs of 80 and selected_ at 3, the
  // sum of 320 falls to 240 and then 160, so tabs 0 and 1 are left out. It stops at the selected
  // tab even when that alone is too wide.
  int from = 0;
  int width = 0;
  for (int i = 0; i <= selected_ && i < count(); ++i) width += widths[i];
  while (from < selected_ && width > room) width -= widths[from++];
  // The last tab placed may run past `end`, below the map button.
  for (int i = from; i < count() && at < end; ++i) place(firstTab + i, widths[i]);
  // In front of the list, the map button is found before a tab that reaches below it, and is
  // painted after that tab.
  places_.insert(places_.begin(), {map, {end, 0, end + buttonWidth, height}});
  Invalidate();
}

LRESULT WSheetTabWnd::OnSize() {
  arrange();
  return Default();
}

int WSheetTabWnd::itemAt(PixelPoint place) const {
  const auto found = std::ranges::find_if(
      places_, [place](const Place& each) { return each.area.contains(place); });
  // Gaps, such as the one between the add button and the first tab, give none.
  return found == places_.end() ? int(none) : found->item;
}

void WSheetTabWnd::paintButton(CDC& dc, const Place& place) const {
  const surface::Palette& colours = surface::Palette::current();
  if (place.item == status) {
    dc.SetTextColor(colours.label);
    dc.DrawText(owner_.status(selected_, count()), place.area,
                DT_CENTER | DT_VCENTER | DT_SINGLELINE);
    return;
  }
  const bool isOn = isEnabled(place.item);
  if (isOn && place.item == hovered_) dc.FillSolidRect(place.area, colours.hover);
  dc.DrawIcon(place.area, icons[place.item],
              isOn ? surface::IconLook::normal : surface::IconLook::disabled);
}

void WSheetTabWnd::paintTab(CDC& dc, const Place& place) const {
  const surface::Palette& colours = surface::Palette::current();
  // Needs places_ to have been arranged for the present names_, which setPages() sees to.
  const int page = place.item - firstTab;
  const bool isSelected = page == selected_;
  if (place.item == hovered_ && !isSelected) dc.FillSolidRect(place.area, colours.hover);
  dc.SetTextColor(isSelected ? colours.text : colours.label);
  // Without DT_NOPREFIX an ampersand in a page name would be taken for a mnemonic mark.
  dc.DrawText(names_[page], place.area, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX);
  if (isSelected) {
    PixelRect line = place.area;
    line.bottom = line.top + underline;
    dc.FillSolidRect(line, colours.highlight);
  }
}

void WSheetTabWnd::OnPaint() {
  CPaintDC dc(*this);
  dc.FillSolidRect(GetClientRect(), surface::Palette::current().window);
  dc.SetBkMode(TRANSPARENT);
  // The tabs give way to the button at the end.
  for (const Place& place : std::views::reverse(places_)) {
    // Wipes out the part of a tab that was painted here before the button.
    if (place.item == map) dc.FillSolidRect(place.area, surface::Palette::current().window);
    place.item < firstTab ? paintButton(dc, place) : paintTab(dc, place);
  }
}

void WSheetTabWnd::OnMouseMove(WPARAM, LPARAM place) {
  const int item = itemAt(place.point());
  // Only a change of item repaints. The hand of a drag therefore appears when the pointer leaves
  // the pressed tab, not on a plain click.
  if (item == std::exchange(hovered_, item)) return;
  if (dragged_ != none) SetCursor(Cursor::hand);
  Invalidate();
}

void WSheetTabWnd::OnMouseLeave() {
  hovered_ = none;
  Invalidate();
}

void WSheetTabWnd::press(int item, PixelPoint place) {
  if (!isEnabled(item)) return;
  switch (item) {
    // isEnabled() lets none through, so it has to be caught here before the default takes it for a
    // tab.
    case none:
      return;
    case status:
      return owner_.choosePage();
    case first:
      return owner_.selectPage(0);
    case previous:
      return owner_.selectPage(selected_ - 1);
    case next:
      return owner_.selectPage(selected_ + 1);
    case last:
      return owner_.selectPage(count() - 1);
    case add:
      return owner_.addPage();
    case map:
      // The owner expects a place of the screen, while mouse messages bring one of the window.
      return owner_.navigate(ClientToScreen(place));
    default:
      return owner_.selectPage(item - firstTab);
  }
}

void WSheetTabWnd::OnLButtonDown(WPARAM, LPARAM place) {
  // Found before press(), since the owner may call setPages() there and have the tabs laid out
  // anew.
  const int item = itemAt(place.point());
  press(item, place.point());
  if (item < firstTab) return;
  dragged_ = item;
  // With the capture, the button's release arrives here even when the pointer has left the window.
  SetCapture();
}

void WSheetTabWnd::OnLButtonUp(WPARAM keys, LPARAM place) {
  const int from = std::exchange(dragged_, int(none));
  if (from == none) return;
  ReleaseCapture();
  SetCursor(Cursor::arrow);
  const int to = itemAt(place.point());
  // A drop on a button, a gap or the same tab moves nothing. From the second tab to the fourth the
  // owner gets movePage(1, 3), as a copy when Ctrl is held at the release.
  if (to >= firstTab && to != from) {
    owner_.movePage(from - firstTab, to - firstTab, keys.number() & MK_CONTROL);
  }
}

void WSheetTabWnd::OnDoubleClick(WPARAM, LPARAM place) {
  const int item = itemAt(place.point());
  // The second press of a quick pair comes as a double click instead of a button down, so buttons
  // must act here too or fast stepping would lose every other click.
  item >= firstTab ? owner_.renamePage(item - firstTab) : press(item, place.point());
}

void WSheetTabWnd::OnContextMenu(WPARAM, LPARAM screenPlace) {
  const int item = itemAt(ScreenToClient(screenPlace.point()));
  if (item < firstTab) return;
  // Selected first, so that the menu opens with its page as the current one.
  owner_.selectPage(item - firstTab);
  owner_.contextMenu(item - firstTab, screenPlace.point());
}
