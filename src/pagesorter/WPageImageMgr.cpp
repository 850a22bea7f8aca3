/*
 * Shows the pages of a document as a scrolling grid and turns mouse and keys into choosing,
 * moving, copying, renaming and opening them. When the document changes, followDocument()
 * refreshes pages_, selected_ and the thumbnails and calls layOut(), which ends in scrollTo();
 * that places the name field, asks for thumbnails and repaints. A press of the left button lives
 * in press_ until cancel(), and while it has a gap OnPaint() shows what a drop would do. A rename
 * lives in nameBox_ and naming_ until EndRename(). Positions in pages_ count from 0, numberOf()
 * counts from 1.
 */
#include "module/pagesorter/WPageImageMgr.h"

#include <algorithm>
#include <numeric>

#include "document/DocumentData.h"
#include "document/NodeIds.h"
#include "module/app/WVGApp.h"
#include "module/display/WDesktopPageView.h"
#include "module/display/ZAdadTabBehavior.h"
#include "module/docview/PageCommands.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/frame/CMainFrame.h"
#include "module/pagesorter/PageOrder.h"
#include "module/pagesorter/WSortViewPageNameEditBox.h"
#include "names/commands.h"
#include "tools/base/Creation.h"
#include "windows/Keys.h"

namespace {

/// Of the chosen pages.
constexpr GUID sorterMenu = "5e982e26-0cf6-446f-9940-2ae42c5ec3b8"_guid;

constexpr int barWidth = 12;
constexpr int frameWidth = 3;
constexpr int aroundName = 3;
/// The frame and the margins of the field in which one is typed.
constexpr int aroundNameBox = 6;
constexpr TextFormat nameFormat = DT_CENTER | DT_WORDBREAK | DT_NOPREFIX;

constexpr int pictureTimer = 1, pictureDelay = 15;
constexpr int dragTimer = 2, dragDelay = 30;
/// So near to the edge the pages scroll under what is dragged.
constexpr int rim = 24;
constexpr int lineStep = 60;
constexpr int notch = 120;

/// The field for a name can't end in the middle of a message of its own.
constexpr UINT WM_ENDRENAME = WM_USER + 1;

/// Commands that end the page sorter are not started from within it.
void post(UINT command) {
  AfxGetMainWnd()->PostMessage(WM_COMMAND, command);
}

}  // namespace

WPageImageMgr::WPageImageMgr(WVGDoc& document) : document_(document) {}

// Defined here, where the class of the name field is complete, as the unique_ptr needs that to
// delete it.
WPageImageMgr::~WPageImageMgr() {
  EndRename();
}

const MessageMap& WPageImageMgr::GetMessageMap() const {
  using Sorter = WPageImageMgr;
  static const auto map =
      MessageMapOf<Sorter>(CWnd::GetMessageMap())
          .message(WM_PAINT, &Sorter::OnPaint)
          .message(WM_SIZE, &Sorter::OnSize)
          .message(WM_TIMER, &Sorter::OnTimer)
          .message(WM_VSCROLL, &Sorter::OnVScroll)
          .message(WM_MOUSEWHEEL, &Sorter::OnWheel)
          .message(WM_MOUSEMOVE, &Sorter::OnMouseMove)
          .message(WM_LBUTTONDOWN, &Sorter::OnLButtonDown)
          .message(WM_LBUTTONUP, &Sorter::OnLButtonUp)
          .message(WM_LBUTTONDBLCLK, &Sorter::OnLButtonDblClk)
          .message(WM_CONTEXTMENU, &Sorter::OnContextMenu)
          .message(WM_CAPTURECHANGED, &Sorter::cancel)
          .message(WM_ENDRENAME, &Sorter::EndRename)
          .control(EN_CHANGE, WSortViewPageNameEditBox::id, &Sorter::placeNameBox)
          .control(EN_KILLFOCUS, WSortViewPageNameEditBox::id, &Sorter::keepName);
  return map;
}

bool WPageImageMgr::create(CWnd& parent) {
  // The bar is created hidden; layOut() shows it once the grid is higher than the window.
  if (!Create(&parent, {}) || !scrollBar_.Create(this, {}, 0, WS_CHILD | SBS_VERT)) return false;
  documentChanged_ =
      document_.changed.listen([this](const ZAdadTransDoc::Changed&) { followDocument(); });
  // Objects that were selected before a step come back with it, and nobody sees them here. In
  // another window the user goes on with them.
  stepTaken_ = document_.stepDone.listen([this](const document::StepNews& step) {
    const WVGView* const view = GetActiveVGView();
    if (step.phase != document::Phase::done && view && view->pageView() == GetParent())
      document_.TreeMgr()->ClearSel();
  });
  followDocument();
  return true;
}

void WPageImageMgr::followDocument() {
  const document::Version version = document_.latest();
  std::vector<document::NodeId> pages;
  for (const document::Node* page : version.pages()) pages.push_back(page->id);
  // What the hand holds may be gone, or stand elsewhere.
  if (std::exchange(pages_, std::move(pages)) != pages_) cancel();
  // Removed pages leave the choice, and the others keep their order in it.
  std::erase_if(selected_, [this](document::NodeId id) { return !std::ranges::count(pages_, id); });
  // The thumbnails must have a version before layOut() asks for any, because drawing starts from
  // it.
  thumbnails_.show(version);
  layOut();
}

// Where things lie.

LRESULT WPageImageMgr::OnSize() {
  layOut();
  return Default();
}

void WPageImageMgr::layOut() {
  const PixelRect client = GetClientRect();
  int tallest = 0;
  for (int page = 0; page < pageCount(); ++page) tallest = std::max(tallest, sizeOf(page).height);
  // The width of the bar is kept free even while it is hidden. Showing or hiding it therefore
  // never changes the number of columns, and with it the height that decides whether the bar is
  // needed.
  grid_ = PageGrid::in(client.width() - barWidth, pageCount(), tallest,
                       CClientDC(*this).GetTextMetrics().height);
  scrollBar_.MoveWindow({client.right - barWidth, 0, client.right, client.bottom});
  scrollBar_.SetScrollRange(0, grid_.height(), client.height());
  scrollBar_.ShowWindow(grid_.height() > client.height() ? SW_SHOW : SW_HIDE);
  // The grid may have become shorter than the old position; scrollTo() brings that back into
  // range.
  scrollTo(scroll_);
}

void WPageImageMgr::scrollTo(int position) {
  // If the whole grid fits into the window the upper limit is 0, and it stays at the top.
  scroll_ = std::clamp(position, 0, std::max(grid_.height() - GetClientRect().height(), 0));
  scrollBar_.SetScrollPos(scroll_);
  placeNameBox();
  wantThumbnails();
  Invalidate();
}

/// Those in sight first, then the screens after and before them.
void WPageImageMgr::wantThumbnails() {
  const int height = GetClientRect().height();
  const auto firstBelow = [&](int y) {
    return std::clamp(grid_.rowAt(y) * grid_.columns, 0, pageCount());
  };
  const int first = firstBelow(scroll_);
  // One row more, as the row at the lower edge is in sight too. With 4 columns and rows 10 to 12
  // in sight, first is 40, last is 52 and shown is 12, so the pages are wanted in the order 40 to
  // 51, 52 to 63, 28 to 39. The loop below cuts off what lies outside the document.
  const int last = firstBelow(scroll_ + height) + grid_.columns;
  const int shown = last - first;
  std::vector<document::NodeId> wanted;
  for (const int from : {first, last, first - shown}) {
    for (int page = std::max(from, 0); page < std::min(from + shown, pageCount()); ++page) {
      wanted.push_back(pages_[page]);
    }
  }
  thumbnails_.want(std::move(wanted), GetScale());
  // The timer runs only while something is being drawn: OnTimer() collects the pictures and stops
  // it after the last one.
  if (!thumbnails_.isFinished()) SetTimer(pictureTimer, pictureDelay);
}

// Scrolls just far enough to bring the whole cell into sight. The second test reads the scroll_
// that the first may have changed; in a window lower than the cell it has the last word, and the
// lower end of the cell is shown.
void WPageImageMgr::ScrollIntoView(int page) {
  const int top = grid_.corner(page).y - PageGrid::margin;
  const int bottom = top + PageGrid::margin + grid_.imageHeight + grid_.nameHeight;
  const int height = GetClientRect().height();
  if (top < scroll_) scrollTo(top);
  if (bottom > scroll_ + height) scrollTo(bottom - height);
}

PixelSize WPageImageMgr::sizeOf(int page) const {
  return thumbnails_.sizeOf(*document_.version().find(pages_[page])->details->page);
}

// `page` decides the size and `cell` the place. They differ only during a drag, when a page is
// painted where a drop would put it. The picture is centred in its cell, and taking off scroll_
// turns a place in the grid into one in the window.
PixelRect WPageImageMgr::imageRect(int page, int cell) const {
  const PixelSize size = sizeOf(page);
  const PixelPoint corner = grid_.corner(cell);
  const int left = corner.x + (PageGrid::side - size.width) / 2;
  const int top = corner.y + (grid_.imageHeight - size.height) / 2 - scroll_;
  return {left, top, left + size.width, top + size.height};
}

// The name hangs directly below its own picture, not at a common height for the row. It is centred
// by its measured width, and a name with more lines than the grid has room for is cut off at the
// bottom.
PixelRect WPageImageMgr::nameRect(int page, int cell) {
  const int left = grid_.corner(cell).x;
  const int top = imageRect(page, cell).bottom + PageGrid::gapAboveName;
  const PixelRect room{left, top, left + PageGrid::side, top + grid_.nameHeight};
  const PixelRect text = CClientDC(*this).MeasureText(document_.pageName(page), room, nameFormat);
  const int width = std::min(text.width(), PageGrid::side);
  const int start = left + (PageGrid::side - width) / 2;
  return {start, top, start + width, std::min(top + text.height(), room.bottom)};
}

// Takes each page to lie in its own cell, which is not so while a drag shows another order. That
// is why OnLButtonUp() and OnContextMenu() call cancel() first. The empty parts of a cell around
// picture and name count as no page.
WPageImageMgr::Hit WPageImageMgr::HitTest(PixelPoint place) {
  const auto page = grid_.at({place.x, place.y + scroll_});
  if (!page) return {};
  if (imageRect(*page, *page).contains(place)) return {*page, Part::image};
  if (nameRect(*page, *page).grown(aroundName).contains(place)) return {*page, Part::name};
  return {};
}

// Painting.

std::vector<int> WPageImageMgr::shownOrder() const {
  std::vector<int> moved;
  // With Ctrl held a drop copies, so the pages stay in their places and OnPaint() marks the gap
  // with a bar instead.
  if (press_ && press_->gap && !isKeyDown(VK_CONTROL)) {
    for (const WNodeHandle& page : GetSelectedPageNodes()) moved.push_back(numberOf(page) - 1);
  }
  return orderAfter(pageCount(), moved, press_ && press_->gap ? *press_->gap : PageGrid::Gap());
}

void WPageImageMgr::paintPage(CDC& dc, int page, int cell) {
  const surface::Palette& colours = surface::Palette::current();
  const PixelRect image = imageRect(page, cell);
  // White paper stands in for the picture until the first thumbnail is ready.
  dc.FillSolidRect(image, RGB(255, 255, 255));
  if (const CBitmap picture = thumbnails_.of(pages_[page])) dc.DrawTransparent(image, picture);
  dc.FrameRect(image.grown(1), colours.border);
  const bool isChosen = isSelected(pages_[page]);
  // The border takes the first pixel around the picture, so the rings of the frame follow at 2, 3
  // and 4.
  for (int i = 0; isChosen && i < frameWidth; ++i) {
    dc.FrameRect(image.grown(2 + i), colours.highlight);
  }
  if (nameBox_ && nameBox_->page().GetStaticID() == pages_[page]) return;
  const PixelRect name = nameRect(page, cell);
  if (isChosen) dc.FillSolidRect(name.grown(aroundName), colours.highlight);
  dc.SetTextColor(isChosen ? colours.highlightedText : colours.text);
  dc.DrawText(document_.pageName(page), name, nameFormat);
}

void WPageImageMgr::OnPaint() {
  CPaintDC dc(*this);
  const surface::Palette& colours = surface::Palette::current();
  dc.FillSolidRect(dc.invalid(), colours.desktop);
  dc.SetBkMode(TRANSPARENT);
  const std::vector<int> order = shownOrder();
  // Only rows that touch the invalid area are painted: from the one at its upper edge to the last
  // before a cell that begins below it. The area is in window coordinates, so scroll_ is added to
  // reach the grid.
  const int first = grid_.rowAt(scroll_ + dc.invalid().top) * grid_.columns;
  for (int cell = first; cell < pageCount(); ++cell) {
    if (grid_.corner(cell).y - scroll_ - PageGrid::margin > dc.invalid().bottom) break;
    paintPage(dc, order[cell], cell);
  }
  if (!press_ || !press_->gap || !isKeyDown(VK_CONTROL)) return;
  // Where the copies will come to lie; pages that move are there already.
  const PageGrid::Gap& gap = *press_->gap;
  const PixelPoint corner = grid_.corner(gap.page);
  const int x = gap.isBefore ? corner.x - PageGrid::gapAcross / 2
                             : corner.x + PageGrid::side + PageGrid::gapAcross / 2;
  dc.FillSolidRect({x - 1, corner.y - scroll_, x + 2, corner.y - scroll_ + grid_.imageHeight},
                   colours.highlight);
}

void WPageImageMgr::OnTimer(WPARAM timer) {
  if (timer.number() == dragTimer) {
    if (!press_) return;
    const int height = GetClientRect().height();
    // How far the pointer is inside the rim or beyond the window, negative at the top. In a window
    // 500 high, 10 gives -14, 490 gives 14, and 24 to 476 give 0. The further out the pointer is,
    // the faster the pages scroll.
    const int beyond =
        std::min(press_->last.y - rim, 0) + std::max(press_->last.y + rim - height, 0);
    if (beyond != 0) scrollTo(scroll_ + beyond);
    // The pages may have moved under a resting pointer, so the gap is looked up again at its last
    // place.
    return drag(press_->last);
  }
  if (!thumbnails_.collect().empty()) Invalidate();
  if (thumbnails_.isFinished()) KillTimer(pictureTimer);
}

void WPageImageMgr::OnVScroll(WPARAM what) {
  const int page = GetClientRect().height();
  switch (what.low()) {
    case SB_LINEUP:
      return scrollTo(scroll_ - lineStep);
    case SB_LINEDOWN:
      return scrollTo(scroll_ + lineStep);
    case SB_PAGEUP:
      return scrollTo(scroll_ - page);
    case SB_PAGEDOWN:
      return scrollTo(scroll_ + page);
    // This one carries no position and must not reach the default, which takes the high word for
    // one.
    case SB_ENDSCROLL:
      return;
    default:
      scrollTo(what.high());
  }
}

void WPageImageMgr::OnWheel(WPARAM turn) {
  // A full notch of 120 moves two line steps, 120 pixels, and a finer turn of 30 moves 30.
  // Multiplying before dividing keeps such small turns, and what the division leaves over waits in
  // turned_ for the next message.
  turned_ += turn.high() * lineStep * 2;
  scrollTo(scroll_ - turned_ / notch);
  turned_ %= notch;
}

// Choosing pages.

document::Nodes WPageImageMgr::GetSelectedPageNodes() const {
  return document_.handles(selected_);
}

// A page that is not there gets the number after the last, 6 if there are 5 pages. placeNameBox()
// recognises a removed page by that.
int WPageImageMgr::numberOf(const WNodeHandle& page) const {
  return int(std::ranges::find(pages_, page.GetStaticID()) - pages_.begin()) + 1;
}

bool WPageImageMgr::isSelected(document::NodeId page) const {
  return std::ranges::count(selected_, page) > 0;
}

void WPageImageMgr::select(const document::Nodes& pages) {
  selected_ = document::idsOf(pages);
  if (!pages.empty()) ScrollIntoView(numberOf(pages.front()) - 1);
  selectionChanged();
}

/// The bars show the size of the chosen pages, and no longer an object that a panel has selected.
void WPageImageMgr::selectionChanged() {
  document_.TreeMgr()->ClearSel();
  document_.GetSelectionInfo().Invalidate();
  Invalidate();
}

void WPageImageMgr::selectOnly(int page) {
  selected_ = {pages_[page]};
  selectionChanged();
}

void WPageImageMgr::ToggleThumbnail(int page) {
  if (std::erase(selected_, pages_[page]) == 0) selected_.push_back(pages_[page]);
  selectionChanged();
}

// The range starts at the page that was chosen last, or at the first page if none is chosen. Pages
// in it that are chosen already keep their place in selected_, and those outside stay chosen.
void WPageImageMgr::SelectRange(int page) {
  const auto anchor =
      selected_.empty() ? 0 : std::ranges::find(pages_, selected_.back()) - pages_.begin();
  const auto [first, last] = std::minmax(int(anchor), page);
  for (int i = first; i <= last; ++i) {
    if (!isSelected(pages_[i])) selected_.push_back(pages_[i]);
  }
  selectionChanged();
}

// Without a choice the way starts at the active page of the document. The clamp lets Home and End
// pass the whole page count: from position 2 of 10 pages, -10 leads to -8 and so to 0.
void WPageImageMgr::moveChoice(int way, bool extends) {
  const document::NodeId from =
      selected_.empty() ? document_.version().data().activePage : selected_.back();
  const int now = int(std::ranges::find(pages_, from) - pages_.begin());
  const int next = std::clamp(now + way, 0, pageCount() - 1);
  extends ? SelectRange(next) : selectOnly(next);
  ScrollIntoView(next);
}

// The hand.

void WPageImageMgr::OnLButtonDown(WPARAM keys, LPARAM place) {
  SetFocus();
  const Hit hit = HitTest(place.point());
  const bool isControl = keys.number() & MK_CONTROL, isShift = keys.number() & MK_SHIFT;
  // Noted before the choice changes, because OnLButtonUp() starts a rename only on a page that was
  // chosen before the press.
  const bool wasSelected = hit.page >= 0 && isSelected(pages_[hit.page]);
  // A press on a chosen page leaves the choice alone, so that several pages can be dragged
  // together; only the release narrows it to one. A press with Ctrl also waits for the release,
  // which adds the page or takes it out.
  if (!wasSelected && !isControl && !isShift) {
    selected_.clear();
    selectionChanged();
  }
  if (hit.page < 0) return;
  if (isShift) {
    SelectRange(hit.page);
  } else if (!isControl && !wasSelected) {
    selectOnly(hit.page);
  }
  press_ = {.at = place.point(), .last = place.point(), .hit = hit, .wasSelected = wasSelected};
  SetCapture();
}

void WPageImageMgr::OnMouseMove(WPARAM, LPARAM place) {
  if (!press_) return;
  press_->last = place.point();
  if (!press_->isDragging) {
    if (!tools::hasMoved(press_->at, place.point())) return;
    press_->isDragging = true;
    // A page pressed with Ctrl is not chosen yet, as that would happen at the release, but the
    // drag has to take it along.
    if (!isSelected(pages_[press_->hit.page])) ToggleThumbnail(press_->hit.page);
    SetTimer(dragTimer, dragDelay);
  }
  drag(place.point());
}

void WPageImageMgr::drag(PixelPoint place) {
  SetCursor(Cursor::grabbing);
  const auto gap = grid_.gapAt({place.x, place.y + scroll_});
  if (press_->gap != gap) Invalidate();
  press_->gap = gap;
}

// ReleaseCapture() sends WM_CAPTURECHANGED, which leads here a second time. press_ is cleared
// before that, so the inner call returns at once. When another window takes the capture, the press
// ends the same way.
void WPageImageMgr::cancel() {
  if (!press_) return;
  press_.reset();
  KillTimer(dragTimer);
  SetCursor(Cursor::arrow);
  Invalidate();
  if (GetCapture() == this) ReleaseCapture();
}

void WPageImageMgr::OnLButtonUp(WPARAM keys, LPARAM place) {
  if (!press_) return;
  // A copy, since cancel() clears press_. cancel() has to come before HitTest(), which needs the
  // pages back in their own cells.
  const Press press = *press_;
  const bool isControl = keys.number() & MK_CONTROL, isShift = keys.number() & MK_SHIFT;
  cancel();
  if (press.isDragging) {
    if (press.gap) drop(*press.gap, isControl);
    return;
  }
  const Hit hit = HitTest(place.point());
  // Shift did its work at the press. A release over another page without a drag changes nothing.
  if (hit.page != press.hit.page || isShift) return;
  if (isControl) return ToggleThumbnail(hit.page);
  const bool isNamed = press.wasSelected && hit.part == Part::name && press.hit.part == Part::name;
  selectOnly(hit.page);
  if (isNamed) BeginRename(hit.page);
}

void WPageImageMgr::drop(const PageGrid::Gap& gap, bool copies) {
  if (!copies) return tools::report(movePages(document_, GetSelectedPageNodes(), gap));
  const auto made = copyPages(document_, GetSelectedPageNodes(), gap);
  tools::report(made.result());
  // The copies become the choice in place of their originals.
  if (made) select(*made);
}

void WPageImageMgr::OnLButtonDblClk(WPARAM keys, LPARAM place) {
  const bool hasKeys = keys.number() & (MK_CONTROL | MK_SHIFT);
  // Windows sends a double click in place of the second press. With Ctrl or Shift, or beside the
  // pages, it is treated as that press, or quick clicks would be lost.
  if (hasKeys || HitTest(place.point()).page < 0) return OnLButtonDown(keys, place);
  openPage();
}

void WPageImageMgr::openPage() {
  if (selected_.empty()) return;
  document_.GoToPage(numberOf(GetSelectedPageNodes().front()) - 1);
  post(cmd::pageSorter);
}

void WPageImageMgr::OnContextMenu(WPARAM, LPARAM screenPlace) {
  cancel();
  const Hit hit = HitTest(ScreenToClient(screenPlace.point()));
  if (hit.part != Part::image) return;
  // A page outside the choice replaces it, while a chosen one leaves the others chosen.
  if (!isSelected(pages_[hit.page])) selectOnly(hit.page);
  // New pages come beside this one.
  std::erase(selected_, pages_[hit.page]);
  selected_.push_back(pages_[hit.page]);
  CMainFrame& frame = *g_pVGApp->mainFrame();
  // Workspaces that were saved earlier may lack it.
  if (!frame.showContextMenu(sorterMenu, screenPlace.point()))
    frame.showContextMenu(pageMenu, screenPlace.point());
}

bool WPageImageMgr::PreTranslateMessage(MSG& message) {
  // Only keys for this window itself are taken; what is typed into the name field goes to the
  // field.
  const bool isKey = message.hwnd == GetSafeHwnd() && message.message == WM_KEYDOWN;
  return (isKey && onKey(int(message.wParam.number()))) || CWnd::PreTranslateMessage(message);
}

// Has to agree with onKey(), whose last branch chooses all pages: a key that is let through here
// without a branch of its own there would do the same. VK_F1 + 1 is F2.
bool WPageImageMgr::takesKey(int key) const {
  constexpr int keys[] = {VK_LEFT, VK_RIGHT, VK_UP,     VK_DOWN,   VK_PRIOR,  VK_NEXT,
                          VK_HOME, VK_END,   VK_ESCAPE, VK_RETURN, VK_DELETE, VK_F1 + 1};
  return std::ranges::count(keys, key) > 0 || (key == 'A' && isKeyDown(VK_CONTROL));
}

bool WPageImageMgr::onKey(int key) {
  if (!takesKey(key)) return false;
  // At least one row, so that Page Up and Page Down still move in a window lower than a row.
  const int screen = std::max(GetClientRect().height() / grid_.rowHeight(), 1) * grid_.columns;
  const std::pair<int, int> ways[] = {
      {VK_LEFT, -1},       {VK_RIGHT, 1},     {VK_UP, -grid_.columns}, {VK_DOWN, grid_.columns},
      {VK_PRIOR, -screen}, {VK_NEXT, screen}, {VK_HOME, -pageCount()}, {VK_END, pageCount()}};
  const auto way = std::ranges::find(ways, key, &std::pair<int, int>::first);
  if (way != std::end(ways)) {
    moveChoice(way->second, isKeyDown(VK_SHIFT));
  } else if (key == VK_ESCAPE) {
    // During a press Escape only takes that back; without one it ends the page sorter.
    press_ ? cancel() : post(cmd::pageSorter);
  } else if (key == VK_RETURN) {
    openPage();
  } else if (key == VK_DELETE) {
    post(cmd::deletePage);
  } else if (key == VK_F1 + 1) {
    RenameSelected();
  } else {
    selected_ = pages_;
    selectionChanged();
  }
  return true;
}

// Names.

void WPageImageMgr::RenameSelected() {
  if (selected_.size() != 1) return;
  const int page = numberOf(GetSelectedPageNodes().front()) - 1;
  ScrollIntoView(page);
  BeginRename(page);
}

void WPageImageMgr::BeginRename(int page) {
  // There is one field at most, so an open one goes before the next is made.
  EndRename();
  nameBox_ = std::make_unique<WSortViewPageNameEditBox>(document_.handle(pages_[page]));
  nameBox_->Create(this, {}, WSortViewPageNameEditBox::id);
  nameBox_->LimitText(WSortViewPageNameEditBox::longestName);
  nameBox_->SetWindowText(document_.pageName(page));
  nameBox_->SetModify(false);
  placeNameBox();
  nameBox_->SelectAll();
  nameBox_->SetFocus();
  naming_.emplace(document_, document::Ground::version, [this] { keepName(); });
  Invalidate();
}

// Runs after each scroll and whenever the text changes, so the field follows its page and grows
// with its name.
void WPageImageMgr::placeNameBox() {
  if (!nameBox_) return;
  const int page = numberOf(nameBox_->page()) - 1;
  // The page has been removed meanwhile. The field is closed by a posted message, because this may
  // be running inside the field's own EN_CHANGE.
  if (page >= pageCount()) {
    PostMessage(WM_ENDRENAME);
    return;
  }
  const int left = grid_.corner(page).x;
  const int top = imageRect(page, page).bottom + PageGrid::gapAboveName;
  const PixelRect room{left, top, left + PageGrid::side, top + grid_.nameHeight};
  // A field that is emptied keeps one line.
  const PixelRect text =
      CClientDC(*this).MeasureText(nameBox_->GetWindowText() + " ", room, nameFormat);
  nameBox_->MoveWindow(
      PixelRect{room.left, top, room.right, top + text.height()}.grown(aroundNameBox));
}

void WPageImageMgr::keepName() {
  if (!nameBox_) return;
  const std::optional<std::string> name = nameBox_->newName();
  nameBox_->SetModify(false);
  // The page may have gone while its name was being typed, and then there is nothing to rename.
  if (name && nameBox_->page().NodeInUse()) {
    tools::report(RenamePage(document_, nameBox_->page(), *name));
  }
  PostMessage(WM_ENDRENAME);
}

void WPageImageMgr::EndRename() {
  naming_.reset();
  // nameBox_ is empty before the field is destroyed at the end of this statement, so a message
  // that its end sets off finds no field in keepName() or placeNameBox().
  if (const auto ended = std::move(nameBox_)) Invalidate();
}
