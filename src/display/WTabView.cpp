/*
 * Divides one row between page tabs, or a finish button with rollover states, and a scroll bar,
 * with a navigator button at the right end. followPages() works out what is being edited, and
 * RecalcLayout() alone sets the rectangles and decides which child windows are shown. Painting and
 * the mouse handlers use the splitter and button rectangles it leaves behind. Dragging the
 * splitter changes only split_, from which the layout is computed anew.
 */
#include "module/display/WTabView.h"

#include "base/Strings.h"
#include "module/app/HelpTopics.h"
#include "module/display/CNavigator.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "names/commands.h"
#include "names/texts/symbols.h"
#include "names/texts/view.h"
#include "names/texts/web.h"
#include "windows/CWinApp.h"
#include "windows/HelpHitTest.h"
#include "windows/PaintDC.h"

namespace {

// All these widths are in pixels.
constexpr int splitterWidth = 7;
constexpr int splitterMargin = 6;
constexpr int shortestScrollBar = 48;
constexpr int finishWidth = 190;
constexpr UINT finishButtonId = 59394;

/// By which each is left, in the order of the numbers.
constexpr UINT finishCommands[] = {0, cmd::finishEditingContents, cmd::finishSymbol,
                                   cmd::finishEditingRollover};
// Indexed by Inside, like the commands above. The first entry of both only fills the place of
// `page`, for which the finish button is hidden.
constexpr TextId finishTexts[] = {
    {}, texts::finishEditingContents, texts::symbolsFinish, texts::rolloverFinish};

}  // namespace

bool WTabView::create(CWnd& parent) {
  // The row must exist before its children, and the first failure ends the creation. The finish
  // button and the scroll bar start hidden until RecalcLayout() shows them.
  if (!Create(&parent, {}) || !finish_.Create(this, {}, finishButtonId, WS_CHILD)) return false;
  return tabs_.create(*this) && states_.create(*this) && scrollBar_.Create(this, {}, 0, WS_CHILD);
}

const MessageMap& WTabView::GetMessageMap() const {
  static const auto map =
      MessageMapOf<WTabView>(CWnd::GetMessageMap())
          .command(finishButtonId,
                   [](WTabView& row) {
                     row.view_.SetFocus();
                     // Posted, not sent: the command runs after this handler has returned, though
                     // its number is read from inside_ right now.
                     AfxGetMainWnd()->PostMessage(WM_COMMAND, finishCommands[int(row.inside_)]);
                   })
          .message(WM_HELPHITTEST,
                   [](const WTabView& row, WPARAM, LPARAM place) {
                     return row.button_.contains(place.point()) ? helpTopics::navigator
                                                                : helpTopics::scrollBars;
                   })
          .message(WM_PAINT, &WTabView::OnPaint)
          .message(WM_SIZE, &WTabView::OnSize)
          .message(WM_LBUTTONDOWN, &WTabView::OnLButtonDown)
          .message(WM_LBUTTONUP,
                   [](WTabView& row) {
                     // Ends a drag of the splitter, if there was one; the keys go back to the
                     // drawing after any click on the row.
                     if (GetCapture() == &row) ReleaseCapture();
                     row.view_.SetFocus();
                   })
          .message(WM_MOUSEMOVE, &WTabView::OnMouseMove)
          .message(WM_MOUSELEAVE, [](WTabView& row) { row.hover(false); })
          .message(WM_TOOLTIP, &WTabView::OnToolTip)
          .message(WM_HSCROLL, [](WTabView& row, WPARAM what, LPARAM bar) {
            // The bar reports to this row as its parent window, so the message is handed on
            // unchanged.
            row.GetParent()->SendMessage(WM_HSCROLL, what, bar);
          });
  return map;
}

void WTabView::followPages() {
  behaviour_.update(tabs_);
  rolloverTabs_.update(states_);
  const WSelectionInfo& info = view_.GetDocument()->GetSelectionInfo();
  // From the general to the special: the later questions are asked only within a container, and
  // what is neither symbol nor rollover is a plain container.
  const Inside inside = !info.IsEditingContainerContents() ? Inside::page
                        : info.IsEditingSymbol()           ? Inside::symbol
                        : info.IsEditingRollover()         ? Inside::rollover
                                                           : Inside::container;
  // Done at each call, even if `inside` stays the same, because the command may have become
  // available or unavailable meanwhile.
  if (inside != Inside::page) {
    CCmdUI state(finishCommands[int(inside)]);
    state.DoUpdate(*AfxGetMainWnd());
    finish_.EnableWindow(state.isEnabled());
  }
  // The text and the layout depend only on the kind of editing, so further changes within it stop
  // here.
  if (inside == std::exchange(inside_, inside)) return;
  if (inside != Inside::page) finish_.SetWindowText(loadString(finishTexts[int(inside)]));
  RecalcLayout();
}

void WTabView::showScrollBar(bool isShown) {
  if (isShown != std::exchange(hasScrollBar_, isShown)) RecalcLayout();
}

LRESULT WTabView::OnSize() {
  RecalcLayout();
  return Default();
}

void WTabView::RecalcLayout() {
  // The navigator button is a square of 24 at the right end; the rest is shared. In a window
  // narrower than that, nothing is left to share.
  const int room = std::max(GetClientRect().width() - height, 0);
  button_ = {room, 0, room + height, height};
  int tabs = room;
  // An empty splitter contains no point, so without a scroll bar it can't be dragged.
  splitter_ = {};
  if (hasScrollBar_) {
    // Where there is too little for both, the scroll bar keeps what it needs.
    tabs = std::max(int(room * split_), tabs_.widthOfButtons());
    // Applied after the width of the tab buttons, so that it wins. In a room of 200 with half for
    // the tabs, 100 grows to 180 if the buttons need that, then shrinks to 200 - 7 - 48 = 145. In
    // a very narrow row the tabs get 0.
    tabs = std::max(std::min(tabs, room - splitterWidth - shortestScrollBar), 0);
    splitter_ = {tabs, 0, tabs + splitterWidth, height};
    const int top = (height - ViewScrollBar::thickness) / 2;
    scrollBar_.MoveWindow({splitter_.right, top, room, top + ViewScrollBar::thickness});
  }
  tabs_.MoveWindow({0, 0, tabs, height});
  tabs_.ShowWindow(inside_ == Inside::page ? SW_SHOW : SW_HIDE);
  // The finish button takes the place of the tabs, up to 190, and the states get the rest: of 400,
  // they lie from 190 to 400. With 100 or less for both, the button has it all and the states have
  // no width.
  const int finished = std::clamp(tabs, 1, finishWidth);
  finish_.MoveWindow({1, 1, finished, height - 1});
  finish_.ShowWindow(inside_ == Inside::page ? SW_HIDE : SW_SHOW);
  states_.MoveWindow({finished, 0, std::max(tabs, finished), height});
  states_.ShowWindow(inside_ == Inside::rollover ? SW_SHOW : SW_HIDE);
  scrollBar_.ShowWindow(hasScrollBar_ ? SW_SHOW : SW_HIDE);
  // The splitter line and the navigator icon are painted by the row itself and have to follow.
  Invalidate();
}

void WTabView::OnPaint() {
  CPaintDC dc(*this);
  const surface::Palette& colours = surface::Palette::current();
  dc.FillSolidRect(GetClientRect(), colours.window);
  if (hasScrollBar_) {
    // A line one pixel wide in the middle of the 7 that can be grabbed.
    const int x = splitter_.left + splitterWidth / 2;
    dc.FillSolidRect({x, splitterMargin, x + 1, height - splitterMargin}, colours.border);
  }
  if (isOverButton_) dc.FillSolidRect(button_, colours.hover);
  dc.DrawIcon(button_, "navigator", surface::IconLook::normal);
}

void WTabView::hover(bool isOverButton) {
  if (isOverButton != std::exchange(isOverButton_, isOverButton)) InvalidateRect(button_);
}

void WTabView::OnLButtonDown(WPARAM, LPARAM place) {
  // The capture is the only sign that a drag is going on; OnMouseMove() asks for it.
  if (splitter_.contains(place.point())) SetCapture();
  if (button_.contains(place.point())) CNavigator::open(view_, ClientToScreen(place.point()));
}

void WTabView::OnMouseMove(WPARAM, LPARAM place) {
  const PixelPoint at = place.point();
  const bool splits = GetCapture() == this;
  // During a drag the button stays unlit, even when the pointer crosses it.
  hover(!splits && button_.contains(at));
  SetCursor(splits || splitter_.contains(at) ? Cursor::splitHorizontal : Cursor::arrow);
  // button_.left is the shared room, by which the next line divides.
  if (!splits || button_.left == 0) return;
  // Half the splitter is taken off so that its middle follows the pointer: at 403 in a room of 800
  // the share is 400 / 800 = 0.5. The wish is kept as a share, before the least widths are
  // applied, so it holds when the window is resized.
  split_ = std::clamp(double(at.x - splitterWidth / 2) / button_.left, 0.0, 1.0);
  RecalcLayout();
}

void WTabView::OnToolTip(ToolTip& tip) {
  if (!button_.contains(tip.at)) return;
  tip.text = loadString(texts::pagesNavigator);
  tip.area = button_;
}
