#include "tools/base/DragTool.h"

#include <cstdlib>

#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "tools/base/StandardResponse.h"
#include "windows/Keys.h"

namespace tools {

namespace {

/// A hand that only clicks still trembles.
constexpr int tremble = 3;

bool hasMoved(PixelPoint from, PixelPoint to) {
  return std::abs(to.x - from.x) > tremble || std::abs(to.y - from.y) > tremble;
}

/// The states of dimensions, callouts and connectors.
bool drawsTiedLines(int state) {
  return (state >= 54 && state <= 59) || state == 110 || state == 115;
}

bool isModifier(int key) {
  return key == VK_SHIFT || key == VK_CONTROL || key == VK_MENU;
}

}  // namespace

Pointer DragTool::pointerAt(CZozivorView& view, PixelPoint pixel, UINT keys) {
  Pointer pointer{.pixel = pixel,
                  .place = view.ZoomMgr()->ZMCgiDPtoLP(pixel),
                  .plane = view.drawingPlane(),
                  .shift = (keys & MK_SHIFT) != 0,
                  .control = (keys & MK_CONTROL) != 0,
                  .alt = (keys & MK_ALT) != 0};
  if (auto how = snapping(view, pointer)) {
    how->wantsTies = drawsTiedLines(GetStateNumber());
    pointer.exact = view.GetSnappingMgr().Snap(pointer.place, *how);
  } else {
    view.GetSnappingMgr().hideMark();
    pointer.exact = pointer.place;
  }
  pointer.place = rounded(pointer.exact);
  return pointer;
}

void DragTool::follow(CZozivorView& view, const Pointer& to) {
  last_ = to;
  isDragging_ = isDragging_ || hasMoved(pressed_->pixel, to.pixel);
  if (isDragging_) drag(view, *pressed_, to);
}

void DragTool::tell(CZozivorView& view, const Pointer& at, std::string text) {
  readout_.show(view, at.place, std::move(text));
}

void DragTool::tellNothing(CZozivorView& view) {
  readout_.hide(view);
}

void DragTool::stop(CZozivorView& view) {
  if (!pressed_) return;
  pressed_.reset();
  tellNothing(view);
  if (std::exchange(isDragging_, false)) cancel(view);
  if (CWnd::GetCapture() == &view) CWnd::ReleaseCapture();
}

void DragTool::HandleMessage(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam) {
  const auto pointer = [&] { return pointerAt(view, lParam.point(), UINT(wParam.number())); };
  switch (message) {
    case SM_START:
      start(view, wParam);
      break;
    case SM_END:
      stop(view);
      end(view);
      view.GetSnappingMgr().hideMark();
      break;
    case WM_CAPTURECHANGED:
    case WM_CANCELMODE:
      stop(view);
      break;
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
      // Who clicks and then drags at once wants to drag.
      isDoubleClick_ = message == WM_LBUTTONDBLCLK;
      pressed_ = last_ = pointer();
      isDragging_ = leavesCopy_ = false;
      view.SetCapture();
      press(view, *pressed_);
      break;
    case WM_MOUSEMOVE:
      if (pressed_) {
        follow(view, pointer());
      } else if (rightPressed_ && hasMoved(*rightPressed_, lParam.point())) {
        view.GetSnappingMgr().hideMark();
        view.DragSelection(*std::exchange(rightPressed_, std::nullopt));
      } else {
        hover(view, pointer());
      }
      break;
    case WM_LBUTTONUP: {
      if (!pressed_) break;
      follow(view, pointer());
      const Pointer from = *std::exchange(pressed_, std::nullopt);
      const Pointer to = last_;
      // Before the drawing changes: a listener may take the mouse for itself.
      CWnd::ReleaseCapture();
      view.GetSnappingMgr().hideMark();
      tellNothing(view);
      if (std::exchange(isDragging_, false)) {
        release(view, from, to);
      } else {
        isDoubleClick_ ? doubleClick(view, to) : click(view, to);
      }
      break;
    }
    case WM_RBUTTONDOWN:
      if (isDragging_) {
        leavesCopy_ = !leavesCopy_;
        follow(view, last_);
      } else {
        rightPressed_ = lParam.point();
      }
      break;
    case WM_RBUTTONUP:
      if (!std::exchange(rightPressed_, std::nullopt)) break;
      view.GetSnappingMgr().hideMark();
      view.ShowContextMenu(lParam.point());
      break;
    case WM_KEYDOWN:
    case WM_KEYUP: {
      const int pressedKey = int(wParam.number());
      if (pressed_ && isModifier(pressedKey)) {
        last_.shift = isKeyDown(VK_SHIFT);
        last_.control = isKeyDown(VK_CONTROL);
        last_.alt = isKeyDown(VK_MENU);
        if (isDragging_) follow(view, last_);
      } else if (pressed_ && pressedKey == VK_ESCAPE) {
        stop(view);
      } else if (message == WM_KEYUP || !key(view, pressedKey)) {
        SMStandardStateResponse(view, message, wParam, lParam);
      }
      break;
    }
    default:
      if (!handleCommand(view, message))
        return SMStandardStateResponse(view, message, wParam, lParam);
  }
  view.GetTransientObjectMgr().UpdateObjects();
}

}  // namespace tools
