/*
 * Turns mouse and key messages into the press, drag, release and click calls that tools override.
 * handle() has pointerAt() make a Pointer from the message, snapped and kept to a held direction,
 * and passes it to begin(), follow() or finish(). While a button is held, `pressed_` has a value,
 * and `hold_` lets the document take the drag back; `line_` does the same between the clicks of a
 * line that goes on. A press can also be lent to another tool, which gives control back when it is
 * over.
 */
#include "tools/base/DragTool.h"

#include <algorithm>
#include <cstdlib>

#include "application/CZozivorApp.h"
#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/Status.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/DocumentData.h"
#include "document/preferences/WPrefsApp.h"
#include "geometry/Crossings.h"
#include "tools/base/Constraints.h"
#include "tools/base/StandardResponse.h"
#include "tools/base/StateMachine.h"
#include "windows/Keys.h"

namespace tools {

namespace {

bool isModifier(int key) {
  return key == VK_SHIFT || key == VK_CONTROL || key == VK_MENU;
}

/// In place of the command that starts a tool.
constexpr UINT forOnePress = 1;

bool hasTraditionalKeys() {
  return DRAWGetAppInterface()->GetAppPrefs().GetTraditionalTesmavoreKeys();
}

bool areParallel(RealPoint a, RealPoint b) {
  // The cross product is both lengths times the sine of the angle, so this allows about 0.57
  // degrees, in either direction. A vector of length zero is parallel to nothing, as 0 is not less
  // than 0.
  return std::abs(cross(a, b)) < 0.01 * length(a) * length(b);
}

/// Who draws in a fixed direction up to an edge or a guide points beside the place where they meet.
/// At a corner that is as far as it along an edge that keeps to another axis, of the drawing plane
/// where the direction lies on that. Who points at the top of a circle, and not at where they meet,
/// means as far as that.
RealPoint onEdgeAlong(const MeasuredWay& held, const std::array<RealPoint, 3>& axes, RealPoint from,
                      const CZozivorView& view, const document::Snapped& snapped, RealPoint hand) {
  using document::SnapKind;
  const RealPoint way = held.way;
  const bool isOnPlane =
      view.activePlane() != EDrawingPlane::flat && held.plane == view.drawingPlane();
  const RealPoint across = view.drawingPlane().mapVector({1, 0}),
                  up = view.drawingPlane().mapVector({0, 1});
  const bool isCorner = snapped.kind == SnapKind::node || snapped.kind == SnapKind::crossing;
  const double pixel = view.zoom().pixelsInDrawing(1);
  const double reach = 2 * DRAWGetAppInterface()->GetAppPrefs().GetGravityRadius() * pixel;
  std::optional<RealPoint> met;
  const auto meet = [&](const geometry::Segment& edge) {
    const geometry::Segment::Nearest on = edge.nearest(snapped.place);
    // Only an edge that passes within 2 units of the drawing from the mark can be the one that was
    // pointed at.
    if (length(on.point - snapped.place) > 2) return;
    const RealPoint along = edge.tangent(on.t);
    const auto keepsTo = [&](RealPoint axis) { return areParallel(along, axis); };
    // Where it runs in that direction, they meet by chance.
    // An arc only begins so.
    const bool isAxis = edge.isLine && (keepsTo(across) || keepsTo(up) ||
                                        (!isOnPlane && std::ranges::any_of(axes, keepsTo)));
    if (keepsTo(way) || (isCorner && !isAxis)) return;
    for (const auto& crossing : crossingsWithLine(edge, from, from + way)) {
      const double distance = length(crossing.point - snapped.place);
      // The first crossing has to lie within twice the gravity radius of the mark, and a later one
      // has to be nearer than the best so far.
      const bool isNearest = distance < (met ? length(*met - snapped.place) : reach);
      const bool isMeant = snapped.kind != SnapKind::quadrant ||
                           length(crossing.point - hand) < length(snapped.place - hand);
      // A crossing within a pixel of the start is left out, since what is drawn would shrink to
      // nothing there.
      if (isNearest && isMeant && length(crossing.point - from) > pixel) met = crossing.point;
    }
  };
  for (const document::SnapLine& line : snapped.shown) {
    const RealPoint start = line.segment.start, end = line.segment.end;
    // Lengthens the guide backwards by its own length: from (10, 0) to (30, 0) it becomes (-10, 0)
    // to (30, 0), so that crossings on the other side of its start are found, too.
    if (line.kind == SnapKind::guide) meet(geometry::Segment::line(start * 2 - end, end));
  }
  const document::Node* const object = view.GetDocument()->version().find(snapped.object);
  if (object && object->path) {
    // The edges are taken where the snapping saw them, which may be `aside` to the left or right
    // of the object itself.
    const Matrix seen = then(object->transformation, Matrix::translation(snapped.aside, 0));
    for (const geometry::SegmentPlace place : segmentsOf(*object->path))
      meet(place.segment().mapped(seen));
  }
  return met.value_or(snapped.place);
}

}  // namespace

bool hasMoved(PixelPoint from, PixelPoint to, int least) {
  // The larger of the two distances counts, not the diagonal: with a least of 4, a move by (3, 3)
  // is still a click, and one by (4, 0) is a drag.
  return std::max(std::abs(to.x - from.x), std::abs(to.y - from.y)) >= least;
}

bool Pointer::constrains() const {
  return hasTraditionalKeys() ? control : shift;
}

bool Pointer::keepsWay() const {
  return constrains() || isConstraintKeyDown();
}

bool Pointer::centres() const {
  return hasTraditionalKeys() ? shift : control;
}

bool Pointer::means(const WZoomManager& zoom, Point there, double pixels) const {
  if (there == place) return true;
  const RealPoint hand(zoom.toDrawing(pixel));
  const double distance = length(hand - there), missed = length(hand - place);
  // Hands miss by so much: on a fine grid they would hardly ever get there.
  const double unsure = zoom.pixelsInDrawing(2);
  // With the hand 4 pixels from the point that it snapped to, a place 5 pixels away is still
  // meant, as 5 is less than 4 + 2, but one 6 pixels away is not. Both have to lie within `pixels`
  // anyway.
  return distance <= zoom.pixelsInDrawing(pixels) && (!isOnPoint || distance < missed + unsure);
}

Pointer DragTool::pointerAt(CZozivorView& view, PixelPoint pixel, UINT keys) {
  Pointer pointer{.pixel = pixel,
                  .place = rounded(RealPoint(view.ZoomMgr()->toDrawing(pixel)) + reach_),
                  .plane = view.drawingPlane(),
                  .shift = (keys & MK_SHIFT) != 0,
                  .control = (keys & MK_CONTROL) != 0,
                  .alt = (keys & MK_ALT) != 0};
  // Filled in before any snapping, because snap() and isBesideWayOut() read them from the pointer.
  pointer.axes = view.GetDocument()->version().data().drawingProfile.axes();
  if (auto how = snapping(view, pointer)) {
    how->onlyTies = drawsTiedLines();
    how->hand = view.zoom().toDrawing(pixel);
    // The grid of the drawing says nothing of a way that leaves the drawing plane.
    const Matrix plane = planeOfWay(view);
    if (how->anchor && plane != view.drawingPlane()) how->steps = {*how->anchor, plane};
    const Point hand = pointer.place;
    snap(view, pointer, *how);
    // The first pass has snapped to a point that says nothing about the way. The second starts
    // again from the place of the hand, which snap() has overwritten, and lets no object count.
    if (how->anchor && isBesideWayOut(view, *how->anchor, pointer)) {
      how->counts = [](const document::Node&) { return false; };
      pointer.place = hand;
      snap(view, pointer, *how);
    }
  } else {
    // A mark from an earlier move would otherwise stay on the view.
    view.GetSnappingMgr().hideMark();
    pointer.exact = pointer.place;
  }
  return pointer;
}

void DragTool::snap(CZozivorView& view, Pointer& pointer, const CSnappingManager::How& how) const {
  const RealPoint hand(pointer.place);
  pointer.exact = view.GetSnappingMgr().Snap(hand, how);
  pointer.place = rounded(pointer.exact);
  const document::Snapped* const snapped = view.GetSnappingMgr().last();
  pointer.hasSnapped = snapped;
  // This rests on the order of SnapKind: the kinds before `tangent` are points of their own. The
  // grid is named separately because it does not come before it.
  pointer.isOnPoint = snapped && (snapped->kind < document::SnapKind::tangent ||
                                  snapped->kind == document::SnapKind::grid);
  // What keeps to a direction ends there. The place stays at the mark, where tips leave it free.
  const auto held = snapped && how.anchor ? heldWay(view, *how.anchor, pointer) : std::nullopt;
  if (held && snapped->kind == document::SnapKind::grid)
    pointer.exact = onGridAlong(*held, view, *how.anchor, snapped->place, hand);
  else if (held)
    pointer.exact = onEdgeAlong(*held, pointer.axes, *how.anchor, view, *snapped, hand);
}

bool DragTool::isBesideWayOut(CZozivorView& view, RealPoint from, const Pointer& to) const {
  const document::Snapped* const snapped = view.GetSnappingMgr().last();
  // `isOnPoint` is set only where something was snapped to, so `snapped` is not null after the
  // first test. Where onEdgeAlong() has moved the end to a crossing, it lies on the way already
  // and is not beside it.
  if (!to.isOnPoint || snapped->kind == document::SnapKind::grid || to.exact != snapped->place)
    return false;
  const auto held = heldWay(view, from, to);
  // Without a length the way could not be divided by below.
  if (!held || held->plane == to.plane || held->way == RealPoint()) return false;
  // In cabinet projection what lies beside a height on the page does so in the drawing, too.
  const auto runsAcross = [&](RealPoint axis) {
    return std::abs(dot(axis, held->way)) < 1e-6 * length(axis) * length(held->way);
  };
  // The distance at right angles to the way: for a way of (0, 10) and an end at (3, 4) from the
  // start, the cross product is 30, and 30 / 10 gives 3.
  const double missed = std::abs(cross(to.exact - from, held->way)) / length(held->way);
  return missed > view.zoom().pixelsInDrawing(1) && std::ranges::none_of(to.axes, runsAcross);
}

std::optional<MeasuredWay> DragTool::heldWay(const CZozivorView& view, RealPoint from,
                                             const Pointer& to) const {
  const auto way = constraints().way(from, to);
  return way ? std::optional(MeasuredWay{*way, planeOfWay(view)}) : std::nullopt;
}

void DragTool::holdBy(CZozivorView& view, RealPoint place) {
  if (!pressed_) return;
  // Measured from the bare pixel and not from the snapped place, because pointerAt() adds it to
  // the bare pixel. Pressed at (100, 100) and held by (110, 95), it is (10, -5), so a pointer at
  // (120, 100) stands for (130, 95) before it snaps.
  reach_ = place - RealPoint(view.ZoomMgr()->toDrawing(pressed_->pixel));
  pressed_->exact = place;
  pressed_->place = rounded(place);
}

void DragTool::follow(CZozivorView& view, const Pointer& to) {
  // Kept even while nothing is dragged, because handleKey() uses it again when only a key changes.
  last_ = to;
  if (isDragging_) hold_->own([&] { drag(view, *pressed_, to); });
}

void DragTool::tell(CZozivorView& view, const Pointer& at, std::string text) {
  tell(view, at, Readout{text, text, {}});
}

void DragTool::tell(CZozivorView& view, const Pointer& at, Readout readout) {
  readout_ = std::move(readout);
  StatusSetCategoryText(readout_.details, StatusPane::details);
  tip_.show(view, at.place, readout_.tip);
}

void DragTool::tellNothing(CZozivorView& view) {
  // The pane is emptied only if this tool had written to it, so that the text of others stays.
  if (!std::exchange(readout_, {}).details.empty()) StatusSetCategoryText({}, StatusPane::details);
  tip_.hide(view);
}

void DragTool::begin(CZozivorView& view, UINT message, WPARAM keys, LPARAM place) {
  // The release of the last press got lost.
  stop(view);
  // Worked out while `pressed_` is empty, so that snapping() and lendPress() still see the tool as
  // it was before the press.
  const Pointer at = pointerAt(view, place.point(), UINT(keys.number()));
  // Who clicks and then drags at once wants to drag.
  isDoubleClick_ = message == WM_LBUTTONDBLCLK;
  if (const auto other = lendPress(view, at);
      other && machine().CallState(*other, document::Ground::drawing, SM_START, forOnePress, {})) {
    // The other tool is in use now and gets the same press again, as a plain one even if it was
    // the second of two. This tool keeps no press of its own. If the other cannot be started, the
    // press stays here.
    return machine().DispatchMessage(WM_LBUTTONDOWN, keys, place);
  }
  // Has to come before press(), since holdBy() does nothing without it.
  pressed_ = last_ = at;
  isDragging_ = leavesCopy_ = false;
  isRightPressed_ = false;
  view.SetCapture();
  const auto takeBack = [this, &view] {
    // Remembered first, because giveUp() clears it. The answer tells whether there was a drag to
    // take back, and not just a button held down.
    const bool wasDragging = isDragging_;
    giveUp(view);
    view.GetTransientObjectMgr().UpdateObjects();
    return wasDragging;
  };
  hold_.emplace(*view.GetDocument(), document::Ground::attention, takeBack, takeBack);
  // What the tool does itself, there and in drag(), does not end it.
  hold_->own([&] { press(view, at); });
}

void DragTool::finish(CZozivorView& view, const Pointer& at) {
  follow(view, at);
  // The last drag() in follow() may itself have ended the press, and then there is nothing left to
  // release.
  if (!pressed_) return;
  // Emptied before the mouse is released: Windows answers that with WM_CAPTURECHANGED, which leads
  // to giveUp(), and only without a press does stop() leave the finished drag alone.
  const Pointer from = *std::exchange(pressed_, std::nullopt);
  hold_.reset();
  reach_ = {};
  // Before the drawing changes: a listener may take the mouse for itself.
  CWnd::ReleaseCapture();
  view.GetSnappingMgr().hideMark();
  tellNothing(view);
  if (std::exchange(isDragging_, false)) {
    release(view, from, at);
  } else {
    // Where the button went down: a hand moves on while it lets go.
    isDoubleClick_ ? doubleClick(view, from) : click(view, from);
  }
  // What he has just clicked comes after the steps that he has made since the last click.
  line_.reset();
  giveBack();
}

bool DragTool::stop(CZozivorView& view) {
  if (!pressed_) return false;
  // Cleared before anything else is called, so that a second call from within finds no press and
  // does nothing.
  pressed_.reset();
  hold_.reset();
  reach_ = {};
  tellNothing(view);
  view.GetSnappingMgr().hideMark();
  // Only a drag has shown something that cancel() can take back; a mere press has not.
  if (std::exchange(isDragging_, false)) cancel(view);
  // Another window may have taken the mouse by now, and must not lose it.
  if (CWnd::GetCapture() == &view) CWnd::ReleaseCapture();
  return true;
}

void DragTool::giveUp(CZozivorView& view) {
  if (stop(view)) giveBack();
}

void DragTool::giveBack() {
  // What the tool did on release may have put another state on top, and going back would then end
  // the wrong one.
  if (isBorrowed_ && machine().GetStateAt(0) == this) goBack();
}

/// Called after each message: the clicks that make up one line come in several.
void DragTool::followLine(CZozivorView& view) {
  // Keeps `line_` in step with isGoingOn(): it is set up after the first message that leaves
  // something unfinished, and dropped after the one that finishes it.
  if (!isGoingOn()) return line_.reset();
  if (line_) return;
  const auto leave = [this, &view] {
    line_.reset();
    if (isGoingOn()) leaveLine(view);
    view.GetTransientObjectMgr().UpdateObjects();
  };
  const auto takeBack = [this, &view] {
    // False tells that there was no click to take back.
    if (!isGoingOn()) return false;
    takeBackClick(view);
    // If that was the first click, the line is over and `line_` has to go. Otherwise it stays for
    // the next undo.
    followLine(view);
    view.GetTransientObjectMgr().UpdateObjects();
    return true;
  };
  line_.emplace(*view.GetDocument(), document::Ground::place, leave, takeBack);
}

bool DragTool::TakesKey(CZozivorView&, int key) {
  // With Control or Alt held, a letter is not taken as a constraint.
  return (pressed_ || isGoingOn()) && isConstraintKey(key) && !isKeyDown(VK_CONTROL) &&
         !isKeyDown(VK_MENU);
}

void DragTool::handleKey(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam) {
  const int code = int(wParam.number());
  if (isModifier(code) || ((pressed_ || isGoingOn()) && isConstraintKey(code))) {
    // A key brings no new place, so the last pointer is used again with the new state of the keys.
    // It does not snap anew.
    last_.shift = isKeyDown(VK_SHIFT);
    last_.control = isKeyDown(VK_CONTROL);
    last_.alt = isKeyDown(VK_MENU);
    if (pressed_) {
      follow(view, last_);
    } else if (view.IsMouseOver()) {
      hover(view, last_);
    }
  } else if (pressed_) {
    // While the button is held, other keys are swallowed, so that no command can get in the way of
    // the drag.
    if (code == VK_ESCAPE) giveUp(view);
  } else if (message == WM_KEYUP || !key(view, code)) {
    SMStandardStateResponse(view, message, wParam, lParam);
  }
}

void DragTool::HandleMessage(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam) {
  handle(view, message, wParam, lParam);
  followLine(view);
}

void DragTool::handle(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam) {
  const auto pointer = [&] {
    // Once begun, a drag stays one. With a least of 4 pixels and a press at (100, 100), (102, 103)
    // is still a click, (104, 100) starts the drag, and coming back to (100, 100) does not end it.
    // It is settled before pointerAt(), so that snapping() can ask isDragging().
    isDragging_ =
        pressed_ && (isDragging_ || hasMoved(pressed_->pixel, lParam.point(), shortestDrag()));
    return pointerAt(view, lParam.point(), UINT(wParam.number()));
  };
  switch (message) {
    case SM_START:
      isBorrowed_ = wParam.number() == forOnePress;
      view.SetCursor(GetCursor(view));
      start(view, wParam);
      break;
    case SM_END:
      isBorrowed_ = false;
      // Not giveUp(), which would make a borrowed tool go back while it is already being ended.
      stop(view);
      end(view);
      tellNothing(view);
      view.GetSnappingMgr().hideMark();
      break;
    case SM_RETURN:
    case SM_RESUME:
      isRightPressed_ = false;
      // The press was lent further.
      if (isBorrowed_ && !pressed_) return goBack();
      handleMessage(view, message, wParam, lParam);
      break;
    case WM_CAPTURECHANGED:
    case WM_CANCELMODE:
      giveUp(view);
      break;
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
      begin(view, message, wParam, lParam);
      break;
    case WM_MOUSEMOVE:
      if (pressed_) {
        follow(view, pointer());
      } else {
        hover(view, last_ = pointer());
      }
      break;
    case WM_MOUSELEAVE:
      if (pressed_) break;
      view.GetSnappingMgr().hideMark();
      tellNothing(view);
      hideHover(view);
      break;
    case WM_LBUTTONUP:
      if (pressed_) finish(view, pointer());
      break;
    case WM_RBUTTONDOWN:
    case WM_RBUTTONDBLCLK:
      if (pressed_) {
        // Each right press during a drag switches between moving and leaving a copy, and following
        // at once shows the change.
        leavesCopy_ = !leavesCopy_;
        follow(view, pointer());
      } else {
        isRightPressed_ = true;
        // Without it there is still the menu.
        (void)machine().CallState(rightDragState, document::Ground::place, SM_START, wParam,
                                  lParam);
      }
      break;
    case WM_RBUTTONUP:
      // A right button that went down during a drag has not set this, so letting it go opens no
      // menu.
      if (!std::exchange(isRightPressed_, false)) break;
      rightClick(view, pointer());
      view.GetSnappingMgr().hideMark();
      view.GetTransientObjectMgr().UpdateObjects();
      view.ShowContextMenu(lParam.point());
      break;
    case WM_KEYDOWN:
    case WM_KEYUP:
      handleKey(view, message, wParam, lParam);
      break;
    default:
      if (!handleMessage(view, message, wParam, lParam)) {
        return SMStandardStateResponse(view, message, wParam, lParam);
      }
  }
  // Stands here once for the calls above, so that tools need not do it in each of them. What the
  // document calls back in begin() and followLine() can come outside of a message and therefore
  // does it itself.
  view.GetTransientObjectMgr().UpdateObjects();
}

}  // namespace tools
