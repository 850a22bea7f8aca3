#include "module/display/ViewMover.h"

#include <cmath>

#include "module/app/WVGApp.h"
#include "module/display/ReturnedGuide.h"
#include "module/display/ViewScrollBar.h"
#include "module/docview/WVGView.h"
#include "module/states/ToolMeasures.h"
#include "module/states/ZAdadStateMachine.h"
#include "names/commands.h"
#include "windows/Keys.h"
#include "windows/transfer/DragScroll.h"

namespace {

constexpr int scrollTimer = 0x5C01;
constexpr int interval = 25;
/// Of the way that the pointer has gone beyond the edge, at each tick.
constexpr double part = 0.25;
constexpr int longestStep = 60;

constexpr int notch = 120;
constexpr double zoomOfNotch = 1.25;

/// The state that moves the view itself.

int beyond(int place, int from, int to) {
  if (place < from) return from - place;
  return place >= to ? to - 1 - place : 0;
}

int stepFor(int distance) {
  const int step = int(std::ceil(std::abs(distance) * part));
  return distance < 0 ? -std::min(step, longestStep) : std::min(step, longestStep);
}

/// What comes from elsewhere would be dropped elsewhere beyond the edge, so a rim inside it
/// scrolls.
void scrollUnderDrag(WVGView& view, PixelPoint place) {
  constexpr int rim = 24;
  if (!g_pVGApp->GetAppPrefs().GetAutoPan()) return;
  const PixelRect inside = view.GetClientRect().grown(-rim);
  view.ZoomMgr()->ScrollView(beyond(place.x, inside.left, inside.right),
                             beyond(place.y, inside.top, inside.bottom));
}

}  // namespace

bool ViewMover::handle(UINT message, const WPARAM& wParam, const LPARAM& lParam) {
  switch (message) {
    case WM_MOUSEWHEEL:
    case WM_MOUSEHWHEEL:
      turnWheel(message == WM_MOUSEHWHEEL, wParam.low(), wParam.high(),
                view_.ScreenToClient(lParam.point()));
      return true;
    case WM_MBUTTONDOWN:
    case WM_MBUTTONDBLCLK:
      grab(lParam.point());
      return true;
    case WM_DRAGSCROLL:
      scrollUnderDrag(view_, lParam.point());
      return true;
    case WM_MBUTTONUP:
      letGo();
      return true;
    case WM_MOUSEMOVE:
      // The button may have gone up while another window had the mouse.
      if (held_ && !(wParam.number() & MK_MBUTTON)) letGo();
      if (held_) {
        const PixelPoint now = lParam.point();
        const PixelPoint before = std::exchange(*held_, now);
        view_.ZoomMgr()->ScrollView(now.x - before.x, now.y - before.y);
        return true;
      }
      follow(lParam.point(), UINT(wParam.number()));
      return false;
    case WM_LBUTTONUP:
    case WM_CAPTURECHANGED:
      stopScrolling();
      return false;
    case WM_TIMER:
      if (wParam.number() != scrollTimer) return false;
      scroll();
      return true;
    default:
      return false;
  }
}

void ViewMover::turnWheel(bool isSideways, UINT keys, int turn, PixelPoint place) {
  if (CWnd::GetCapture() == &view_ && keys & (MK_LBUTTON | MK_RBUTTON)) return;
  const double notches = double(turn) / notch;
  WZoomManager& zoom = *view_.ZoomMgr();
  const int distance = int(std::lround(notches * ViewScrollBar::lineStep(zoom.size().height)));
  if (isSideways || keys & MK_SHIFT) {
    zoom.ScrollView(distance, 0);
  } else if (keys & MK_CONTROL) {
    zoom.ScrollView(0, distance);
  } else {
    zoom.zoomGradually(std::pow(zoomOfNotch, notches), place);
  }
  // The tool sees what has come to lie below the pointer.
  if (!held_) view_.SendMessage(WM_MOUSEMOVE, keys & ~(MK_SHIFT | MK_CONTROL), place);
}

void ViewMover::grab(PixelPoint place) {
  held_ = place;
  view_.SetCursor(Cursor::move);
}

void ViewMover::letGo() {
  held_.reset();
  view_.SendMessage(WM_SETCURSOR);
}

void ViewMover::follow(PixelPoint place, UINT keys) {
  const bool drags =
      keys & MK_LBUTTON && g_pVGApp->GetAppPrefs().GetAutoPan() && !isToolInUse(cmd::panTool);
  if (!drags || view_.GetClientRect().contains(place) || isGuideDragged(view_)) {
    return stopScrolling();
  }
  if (!beyond_) view_.SetTimer(scrollTimer, interval);
  beyond_ = place;
  keys_ = keys;
}

void ViewMover::stopScrolling() {
  if (!std::exchange(beyond_, std::nullopt)) return;
  view_.KillTimer(scrollTimer);
}

void ViewMover::scroll() {
  if (!beyond_) return;
  const PixelRect view = view_.GetClientRect();
  view_.ZoomMgr()->ScrollView(stepFor(beyond(beyond_->x, view.left, view.right)),
                              stepFor(beyond(beyond_->y, view.top, view.bottom)));
  // What is being dragged stays below the pointer.
  view_.SendMessage(WM_MOUSEMOVE, keys_, *beyond_);
}
