/*
 * Keeps a strip of buttons and tabs as a list of rectangles, places_, which painting, hit testing
 * and tool tips all read. Changes to the pages or frames go through measure(), which finds where
 * the tabs begin, then through EnsureVisible() and ScrollTabs() to arrange(), which rebuilds the
 * list and repaints. Clicks and drags end as calls to the owner; the selection here moves only
 * when setPages() is called with another one. A press lasts from OnLButtonDown() to
 * OnCaptureChanged(), and pressed_ tells the timer, the painting and the keys what is held
 * meanwhile.
 */
#include "module/display/WSheetTabWnd.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/commands.h"
#include "names/texts/view.h"
#include "windows/Keys.h"
#include "windows/PaintDC.h"
#include "windows/transfer/COleDropTarget.h"

namespace {

constexpr int buttonWidth = 24;
constexpr int tabMargin = 14;
constexpr int widestTab = 400;
constexpr int lineWidth = 2;
// In pixels along the row; a press that moves no further than this counts as a click and not as a
// drag.
constexpr int tremble = 4;

constexpr int scrollTimer = 1;
// Milliseconds: a held button waits this long before the first step, then repeats at the shorter
// delay.
constexpr int firstDelay = 400;
constexpr int repeatDelay = 100;

// Both tables below are indexed by Item, so their order must follow that enum.
struct Button {
  const char* icon;
  TextId tip;
};
// The status has no icon here because paintButton() writes its text instead.
constexpr Button buttons[] = {
    {"go-first", texts::pagesToFirst}, {"go-previous", texts::pagesPrevious},
    {"", texts::pagesChoose},          {"go-next", texts::pagesNext},
    {"go-last", texts::pagesToLast},   {"list-add", texts::pagesAddAtEnd}};

// There is no entry for `add`, so an index must be checked to lie below it first.
constexpr Button frameButtons[] = {{"media-skip-backward", texts::framesToFirst},
                                   {"media-seek-backward", texts::framesPrevious},
                                   {"media-playback-start", texts::framesPlay},
                                   {"media-seek-forward", texts::framesNext},
                                   {"media-skip-forward", texts::framesToLast}};

// Pages count from 0 inside and from 1 for the user: page 2 of 7 is filled in as 3 and 7.
std::string statusOf(int page, int count) {
  return filled(loadString(texts::pagesStatus), {std::to_string(page + 1), std::to_string(count)});
}

}  // namespace

/// What is dragged over a tab opens its page, where it can be dropped.
class WSheetTabWnd::DropTarget : public COleDropTarget {
 public:
  explicit DropTarget(WSheetTabWnd& tabs) : tabs_(tabs) { Register(tabs); }

  // Called again and again while the pointer rests on a tab; click() ignores the page that is
  // already selected, so the owner is not asked twice. The tab itself takes nothing, and the drag
  // can go on to the opened page.
  unsigned OnDragOver(CWnd&, const COleDataObject&, UINT, PixelPoint at) override {
    if (const int item = tabs_.HitTest(at); item >= firstTab) tabs_.click(item);
    return DROPEFFECT_NONE;
  }
  bool OnDrop(CWnd&, const COleDataObject&, unsigned, PixelPoint) override { return false; }

 private:
  WSheetTabWnd& tabs_;
};

WSheetTabWnd::WSheetTabWnd(Owner& owner, bool hasButtons)
    : owner_(owner), hasButtons_(hasButtons) {}
// Defined here, where DropTarget is complete; the header only declares it, and unique_ptr needs
// the whole type to delete it.
WSheetTabWnd::~WSheetTabWnd() = default;

bool WSheetTabWnd::create(CWnd& parent) {
  if (!Create(&parent, {})) return false;
  // Registering needs an existing window, hence after Create().
  dropTarget_ = std::make_unique<DropTarget>(*this);
  return true;
}

const MessageMap& WSheetTabWnd::GetMessageMap() const {
  static const auto map = MessageMapOf<WSheetTabWnd>(CWnd::GetMessageMap())
                              .message(WM_PAINT, &WSheetTabWnd::OnPaint)
                              .message(WM_SIZE, &WSheetTabWnd::OnSize)
                              .message(WM_MOUSEMOVE, &WSheetTabWnd::OnMouseMove)
                              .message(WM_MOUSELEAVE, [](WSheetTabWnd& tabs) { tabs.hover(none); })
                              .message(WM_LBUTTONDOWN, &WSheetTabWnd::OnLButtonDown)
                              .message(WM_LBUTTONUP, &WSheetTabWnd::OnLButtonUp)
                              .message(WM_LBUTTONDBLCLK, &WSheetTabWnd::OnDoubleClick)
                              .message(WM_MOUSEWHEEL, &WSheetTabWnd::OnWheel)
                              .message(WM_MOUSEHWHEEL, &WSheetTabWnd::OnWheel)
                              .message(WM_TIMER, &WSheetTabWnd::OnTimer)
                              .message(WM_CAPTURECHANGED, &WSheetTabWnd::OnCaptureChanged)
                              .message(WM_TOOLTIP, &WSheetTabWnd::OnToolTip)
                              .message(WM_CONTEXTMENU, &WSheetTabWnd::OnContextMenu);
  return map;
}

// Frames already count from 1, so they are shown as they are, while statusOf() adds 1 to a page.
std::string WSheetTabWnd::statusText() const {
  return frames_ ? std::to_string(frames_->active) + " / " + std::to_string(frames_->last)
                 : statusOf(selected_, count());
}

void WSheetTabWnd::setFrames(const std::optional<Frames>& frames) {
  if (frames == frames_) return;
  // When only the active frame or the playing state changes, the status keeps its width and a
  // repaint is enough. Otherwise the tabs may begin elsewhere and everything is laid out again.
  const bool isSameWidth = frames && frames_ && frames->last == frames_->last;
  frames_ = frames;
  if (isSameWidth) return Invalidate();
  measure();
  EnsureVisible(selected_);
}

/// The widest that the status can become.
void WSheetTabWnd::measure() {
  // tabsStart_ then stays 0 and the tabs begin at the left edge.
  if (!hasButtons_) return;
  CClientDC dc(*this);
  const std::string widest =
      frames_ ? std::to_string(std::max(frames_->last, 99)) : statusOf(count() - 1, count());
  // Up to 99 frames, the room is that of "99 / 99", so short animations share one width; 250
  // frames get "250 / 250". The play icon needs a further button's width.
  int width = dc.GetTextExtent(frames_ ? widest + " / " + widest : widest).width + tabMargin;
  if (frames_) width += buttonWidth;
  // `add` is 5, which is also the number of buttons with a fixed width: the four arrows and the
  // add button. A status of 60 pixels gives 120 + 60 + 7 = 187. arrange() takes the status width
  // back out of this sum, so both must change together.
  tabsStart_ = add * buttonWidth + width + tabMargin / 2;
}

void WSheetTabWnd::setPages(std::vector<std::string> names, int selected) {
  if (names == names_ && selected == selected_) return;
  selected_ = selected;
  // Measuring text is needed only for new names; another selection keeps the widths.
  if (names != names_) {
    names_ = std::move(names);
    CClientDC dc(*this);
    widths_.clear();
    for (const std::string& name : names_) {
      // A text of 50 pixels gives a tab of 78. Longer names stop at the widest tab, and paintTab()
      // ends them with an ellipsis.
      widths_.push_back(std::min(dc.GetTextExtent(name).width + 2 * tabMargin, widestTab));
    }
    // The number of pages is part of the status text, so its room may change with the names.
    measure();
  }
  EnsureVisible(selected_);
}

// Where things lie.

void WSheetTabWnd::arrange() {
  // An item without an entry here can be neither painted nor hit, and GetItemRect() answers an
  // empty area for it.
  places_.clear();
  int at = 0;
  const auto place = [&](int item, int width) {
    places_.push_back({item, {at, 0, at + width, height}});
    at += width;
  };
  // The reverse of the sum in measure(). Without buttons it is meaningless, but the loop that uses
  // it does not run then.
  const int statusWidth = tabsStart_ - add * buttonWidth - tabMargin / 2;
  // An animation has one page as a rule.
  const bool isOnePage = frames_ && count() == 1;
  // With a single page the row ends at the last arrow: no add button and no tabs.
  for (int item = first; item <= (isOnePage ? int(last) : int(add)) && hasButtons_; ++item) {
    place(item, item == status ? statusWidth : buttonWidth);
  }
  at = tabsStart_;
  const int end = GetClientRect().width();
  const int tabs = isOnePage ? 0 : count();
  // Starts at the first tab scrolled to and stops at the right edge, so the last one placed may be
  // cut off.
  for (int i = firstVisible_; i < tabs && at < end; ++i) place(firstTab + i, widths_[i]);
  Invalidate();
}

void WSheetTabWnd::ScrollTabs(int by) {
  // No further than to where the last tab is seen whole.
  int furthest = count() - 1;
  // Walks back from the last tab while the ones before it still fit. With widths 100, 80, 120, 90
  // and room for 250, the last leaves 160, the third leaves 40, and the second no longer fits:
  // scrolling stops at index 2.
  int room = GetClientRect().width() - tabsStart_ - (widths_.empty() ? 0 : widths_.back());
  while (furthest > 0 && widths_[furthest - 1] <= room) room -= widths_[--furthest];
  // The lower bound comes last because `furthest` is -1 when there are no pages. arrange() runs
  // even if nothing scrolled; callers rely on that to lay out new pages or a new size.
  firstVisible_ = std::max(std::min(firstVisible_ + by, furthest), 0);
  arrange();
}

void WSheetTabWnd::EnsureVisible(int page) {
  // No such page, for example in an empty row: only lay out again.
  if (page >= count()) return ScrollTabs(0);
  int from = page;
  // Scrolls as little as needed. From tab 0, with tabs of 100 and room for 250, page 4 goes back
  // to tab 3 and the row scrolls by 3. A page already in full view gets back to firstVisible_ and
  // scrolls by 0; one before it becomes the first.
  int room = GetClientRect().width() - tabsStart_ - widths_[page];
  while (from > firstVisible_ && widths_[from - 1] <= room) room -= widths_[--from];
  ScrollTabs(from - firstVisible_);
}

LRESULT WSheetTabWnd::OnSize() {
  // A narrower window could hide the selected tab, and places_ depends on the width in either
  // case.
  EnsureVisible(selected_);
  return Default();
}

int WSheetTabWnd::HitTest(PixelPoint place) const {
  const auto found = std::ranges::find_if(
      places_, [place](const Place& each) { return each.area.contains(place); });
  return found == places_.end() ? int(none) : found->item;
}

PixelRect WSheetTabWnd::GetItemRect(int item) const {
  const auto found = std::ranges::find(places_, item, &Place::item);
  return found == places_.end() ? PixelRect() : found->area;
}

bool WSheetTabWnd::isAtEnd(int item) const {
  // For an animation, the next button never counts as being at an end, even on the last frame, so
  // that click still reaches the owner.
  if (frames_ && item < add) {
    if (item == status) return frames_->last == 1;
    if (item == last) return frames_->active == frames_->last;
    return item != next && frames_->active == 1;
  }
  if (item == first || item == previous) return selected_ == 0;
  if (item == next || item == last) return selected_ + 1 >= count();
  // A choice needs two pages. The add button and the tabs are never at an end.
  return item == status && count() < 2;
}

// Painting.

void WSheetTabWnd::paintButton(CDC& dc, const Place& place) const {
  const surface::Palette& colours = surface::Palette::current();
  // While a tab is dragged, the buttons don't light up.
  const bool isHovered = place.item == hovered_ && pressed_ < firstTab;
  // A step beyond either end makes a page there.
  const bool adds = !frames_ && isHovered && isAtEnd(place.item) &&
                    (place.item == previous || place.item == next);
  // At an end, previous and next look disabled until the pointer is over them; then they show the
  // add icon, as a click would add a page.
  const bool isOn = adds || !isAtEnd(place.item);
  if (isOn && isHovered) dc.FillSolidRect(place.area, colours.hover);
  if (place.item == status) {
    PixelRect words = place.area;
    if (frames_) {
      // The first 24 pixels are the play or stop icon and the rest is the text, in the room that
      // measure() added.
      words.left += buttonWidth;
      dc.DrawIcon({place.area.left, place.area.top, words.left, place.area.bottom},
                  frames_->isPlaying ? "media-playback-stop" : frameButtons[status].icon,
                  isOn ? surface::IconLook::normal : surface::IconLook::disabled);
    }
    dc.SetTextColor(colours.label);
    dc.DrawText(statusText(), words, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
  } else if (frames_ && place.item < add) {
    dc.DrawIcon(place.area, frameButtons[place.item].icon,
                isOn ? surface::IconLook::normal : surface::IconLook::disabled);
  } else {
    dc.DrawIcon(place.area, buttons[adds ? int(add) : place.item].icon,
                isOn ? surface::IconLook::normal : surface::IconLook::disabled);
  }
}

void WSheetTabWnd::paintTab(CDC& dc, const Place& place) const {
  const surface::Palette& colours = surface::Palette::current();
  const int page = place.item - firstTab;
  const bool isSelected = page == selected_;
  const PixelRect& area = place.area;
  if (place.item == hovered_ && !isSelected) dc.FillSolidRect(area, colours.hover);
  dc.SetTextColor(isSelected ? colours.text : colours.label);
  // DT_NOPREFIX keeps an ampersand in a page name from being taken as the mark of an underlined
  // letter.
  dc.DrawText(names_[page],
              {area.left + tabMargin / 2, area.top, area.right - tabMargin / 2, area.bottom},
              DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS);
  if (isSelected) {
    dc.FillSolidRect({area.left, area.top, area.right, area.top + lineWidth}, colours.highlight);
  } else if (place.item == hovered_ && pressed_ >= firstTab) {
    // Where the dragged page will come to lie.
    const int x = page < selected_ ? area.left : area.right - lineWidth;
    // Pressing a tab asks for its selection first, so selected_ stands for the dragged page.
    // Dragging page 1 over page 4 marks the right edge, where it lands behind; dragging it over
    // page 0 marks the left.
    dc.FillSolidRect({x, area.top, x + lineWidth, area.bottom}, colours.highlight);
  }
}

void WSheetTabWnd::OnPaint() {
  CPaintDC dc(*this);
  dc.FillSolidRect(GetClientRect(), surface::Palette::current().window);
  dc.SetBkMode(TRANSPARENT);
  for (const Place& place : places_) {
    place.item < firstTab ? paintButton(dc, place) : paintTab(dc, place);
  }
}

// The hand.

void WSheetTabWnd::hover(int item) {
  if (item != std::exchange(hovered_, item)) Invalidate();
}

void WSheetTabWnd::click(int item) {
  // `none` is -1 and so also below `add`; it must be ruled out by name.
  if (frames_ && item != none && item < add) {
    if (!isAtEnd(item)) owner_.goToFrame(item);
    return;
  }
  switch (item) {
    case none:
      return;
    case status:
      if (!isAtEnd(item)) owner_.choosePage();
      return;
    case first:
      // Goes through the tab's own case, which does nothing if that page is selected already.
      return click(firstTab);
    case previous:
      return isAtEnd(item) ? owner_.addPage(true) : owner_.selectPage(selected_ - 1);
    case next:
      return isAtEnd(item) ? owner_.addPage(false) : owner_.selectPage(selected_ + 1);
    case last:
      return click(firstTab + count() - 1);
    case add:
      return owner_.addPage(false);
    default:
      if (item - firstTab != selected_) owner_.selectPage(item - firstTab);
  }
}

void WSheetTabWnd::OnLButtonDown(WPARAM, LPARAM place) {
  pointer_ = place.point();
  const int item = HitTest(pointer_);
  // A tab acts when pressed, so that it can be dragged as the selected page; a button waits for
  // the release in OnLButtonUp().
  if (item >= firstTab) click(item);
  pressed_ = item;
  pressedAt_ = pointer_.x;
  hasScrolled_ = false;
  // Moves and the release must arrive even when the pointer leaves the row, or a drag could not
  // scroll or end there.
  SetCapture();
  SetTimer(scrollTimer, firstDelay);
}

void WSheetTabWnd::OnMouseMove(WPARAM, LPARAM place) {
  // Kept for OnTimer(), whose message brings no place.
  pointer_ = place.point();
  hover(HitTest(pointer_));
}

/// The tabs scroll while an arrow is held down, and while one of them is dragged beyond the others.
void WSheetTabWnd::OnTimer() {
  // Setting the same timer again replaces its delay: 400 for the first tick, 100 from then on.
  SetTimer(scrollTimer, repeatDelay);
  const int before = firstVisible_;
  const bool drags = pressed_ >= firstTab;
  if (frames_ && (pressed_ == previous || pressed_ == next)) {
    click(pressed_);
    // Keeps the release from stepping one frame more.
    hasScrolled_ = true;
    return;
  }
  if (drags ? pointer_.x < tabsStart_ : pressed_ == previous) ScrollTabs(-1);
  if (drags ? pointer_.x >= GetClientRect().right : pressed_ == next) ScrollTabs(1);
  // Set only if the tabs really moved. An arrow held where nothing can scroll still turns the page
  // on release.
  hasScrolled_ |= firstVisible_ != before;
}

void WSheetTabWnd::OnLButtonUp(WPARAM keys, LPARAM place) {
  // OnCaptureChanged() resets pressed_, so it is copied first; hasScrolled_ survives that call.
  const int pressed = pressed_;
  // Else a tab that was cut off has only moved into sight, away from the pointer.
  const bool isDragged = std::abs(place.point().x - pressedAt_) > tremble;
  ReleaseCapture();
  OnCaptureChanged();
  const int item = HitTest(place.point());
  if (pressed < firstTab) {
    // A release elsewhere than on the pressed button does nothing.
    if (item == pressed && !hasScrolled_) click(item);
  } else if (isDragged && item >= firstTab && item != pressed) {
    owner_.movePage(item - firstTab, keys.number() & MK_CONTROL);
  }
}

// Also reached when the capture is lost midway: the drag is dropped without moving a page.
void WSheetTabWnd::OnCaptureChanged() {
  KillTimer(scrollTimer);
  pressed_ = none;
  Invalidate();
  owner_.leaveTabs();
}

bool WSheetTabWnd::PreTranslateMessage(MSG& message) {
  // During a press all key presses are swallowed. Escape gives up the capture, which clears
  // pressed_, and the later release then moves nothing.
  if (pressed_ == none || message.message != WM_KEYDOWN) return CWnd::PreTranslateMessage(message);
  if (message.wParam.number() == VK_ESCAPE) ReleaseCapture();
  return true;
}

void WSheetTabWnd::OnDoubleClick(WPARAM keys, LPARAM place) {
  // Windows sends this message in place of the second press, so anywhere but on the selected tab
  // it is treated as a press. Otherwise quick clicks on an arrow would lose every other one.
  HitTest(place.point()) == firstTab + selected_ ? owner_.renamePage() : OnLButtonDown(keys, place);
}

void WSheetTabWnd::OnWheel(WPARAM turn) {
  constexpr int notch = 120;
  turned_ += turn.high();
  // Fine wheels send parts of a notch. Three turns of 50 give 0, 0 and then one step at 150,
  // leaving 30. Division and remainder both round towards zero, so it works alike in either
  // direction.
  ScrollTabs(-turned_ / notch);
  turned_ %= notch;
}

void WSheetTabWnd::OnContextMenu(WPARAM, LPARAM screenPlace) {
  if (pressed_ != none) return;
  const int item = HitTest(ScreenToClient(screenPlace.point()));
  // The menu is for the selected page, so the tab under the pointer is selected first.
  if (item >= firstTab) click(item);
  owner_.leaveTabs();
  owner_.contextMenu(screenPlace.point());
}

void WSheetTabWnd::OnToolTip(ToolTip& tip) {
  const int item = HitTest(tip.at);
  if (item == none || item >= firstTab) return;
  tip.area = GetItemRect(item);
  if (frames_ && item < add) {
    const bool stops = item == status && frames_->isPlaying;
    tip.text = loadString(stops ? texts::framesStop : frameButtons[item].tip);
    return;
  }
  if (item == previous && isAtEnd(item)) {
    tip.text = loadString(texts::pagesAddAtStart);
  } else {
    // Next on the last page adds one, so it borrows the tip of the add button, just as its icon
    // does.
    tip.text = loadString(buttons[item == next && isAtEnd(item) ? int(add) : item].tip);
  }
}
