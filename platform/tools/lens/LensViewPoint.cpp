/*
 * Lets the user place a mark in the drawing and reports its position through callbacks.
 * EnterLensViewPointEditing() stores the callbacks in shared() and calls the ViewPoint state on
 * top of the pick state. ViewPoint shows the mark, nudges it, and lends a press on it to
 * MoveViewPoint, which does the dragging. The shared view is set from start() to end() of
 * ViewPoint, and it being null is how the other functions know that no editing is going on.
 */
#include "tools/lens/LensViewPoint.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "tools/base/Creation.h"
#include "tools/base/DragTool.h"
#include "tools/base/StandardResponse.h"
#include "tools/base/StateMachine.h"
#include "windows/Keys.h"

namespace {

using tools::Pointer;

constexpr int viewPointNumber = 45;
constexpr int moveNumber = 46;
constexpr GUID viewPointState = stateClass(0xD7);
constexpr GUID moveState = stateClass(0xD6);

/// A cross in a ring.
class Mark : public Tarmis::CBaseTransientObject {
 public:
  static constexpr int size = 13;

  void move(Point place) {
    place_ = place;
    changed();
  }
  Point place() const { return place_; }

  void Draw(Tarmis::IDrawingSurface& surface) override {
    // The pen stays pushed for both ellipses, while each has a brush of its own; every push needs
    // its pop, in reverse order.
    surface.PushPenStyle({.width = 2});
    surface.PushBrushStyle({display::white});
    surface.DrawEllipseOnPoint(place_, {size, size});
    surface.PopBrushStyle();
    surface.PushBrushStyle({Tarmis::accent});
    surface.DrawEllipseOnPoint(place_, {size / 3, size / 3});
    surface.PopBrushStyle();
    surface.PopPenStyle();
  }

 private:
  Point place_;
};

/// What both states work on.
struct Shared {
  LensViewPointEditing editing;
  Mark mark;
  /// The user may have gone to another one.
  CZozivorView* view = nullptr;
  // Set together with view and not cleared at the end, so check view before using it.
  IDrawStateMachine* machine = nullptr;
};

Shared& shared() {
  static Shared state;
  return state;
}

void moveTo(Point place) {
  // The mark moves first, so a callback that asks for its place gets the new one.
  shared().mark.move(place);
  if (shared().editing.moved) shared().editing.moved(place);
}

bool isOnMark(const CZozivorView& view, const Pointer& at) {
  const PixelPoint mark = view.zoom().toPixels(shared().mark.place());
  // Compared in pixels, so the mark is equally easy to hit at every zoom. Half of 13 is 6 in whole
  // numbers, which accepts 6 pixels to each side of the centre, 13 in all.
  return std::abs(mark.x - at.pixel.x) <= Mark::size / 2 &&
         std::abs(mark.y - at.pixel.y) <= Mark::size / 2;
}

/// Drags the mark, from the press on it to the end.
class MoveViewPoint : public tools::DragTool {
 public:
  int GetStateNumber() const override { return moveNumber; }
  GUID GetStateID() const override { return moveState; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::move; }

 protected:
  std::optional<CSnappingManager::How> snapping(CZozivorView&, const Pointer&) override {
    return CSnappingManager::How();
  }
  void press(CZozivorView& view, const Pointer&) override {
    // Remembered for cancel(), which puts the mark back.
    before_ = shared().mark.place();
    holdBy(view, before_);
  }
  void drag(CZozivorView&, const Pointer&, const Pointer& to) override { moveTo(to.place); }
  void release(CZozivorView&, const Pointer&, const Pointer& to) override {
    // The final place is reported through moved before dropped is called, so the receiver already
    // has it.
    moveTo(to.place);
    if (shared().editing.dropped) shared().editing.dropped();
  }
  // Going through moveTo() reports the old place as well, so the receiver takes the change back
  // too; dropped is not called.
  void cancel(CZozivorView&) override { moveTo(before_); }

 private:
  Point before_;
};

class ViewPoint : public tools::DragTool {
 public:
  int GetStateNumber() const override { return viewPointNumber; }
  GUID GetStateID() const override { return viewPointState; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::cross; }

 protected:
  void start(CZozivorView& view, WPARAM) override {
    shared().view = &view;
    shared().machine = &machine();
    view.GetTransientObjectMgr().AddObject(shared().mark);
  }
  void end(CZozivorView& view) override {
    // Clearing the view at the start makes a repeated end harmless, and IsEditingLensViewPoint()
    // is already false when the ended callback runs.
    if (!std::exchange(shared().view, nullptr)) return;
    view.GetTransientObjectMgr().RemoveObject(shared().mark);
    // The callbacks are taken out of the shared state before ended is called, so an editing begun
    // inside it would not be wiped out afterwards.
    const LensViewPointEditing ended = std::exchange(shared().editing, {});
    if (ended.ended) ended.ended();
  }

  void hover(CZozivorView& view, const Pointer& at) override {
    view.SetCursor(isOnMark(view, at) ? Cursor::move : Cursor::cross);
  }
  std::optional<GUID> lendPress(CZozivorView& view, const Pointer& at) override {
    return isOnMark(view, at) ? std::optional(moveState) : std::nullopt;
  }
  /// Beside the mark the press is for the tool below.
  void press(CZozivorView& view, const Pointer& at) override {
    // The order matters: this state first gives up the press, then leaves, and only then is the
    // press sent again, so that it reaches the state below.
    HandleMessage(view, WM_CANCELMODE, {}, {});
    goBack();
    const UINT keys = MK_LBUTTON | (at.shift ? MK_SHIFT : 0) | (at.control ? MK_CONTROL : 0);
    machine().DispatchMessage(WM_LBUTTONDOWN, keys, at.pixel);
  }

  // Nothing to do in these three: a press on the mark is lent to the other state, and a press
  // beside it leaves this one.
  void drag(CZozivorView&, const Pointer&, const Pointer&) override {}
  void release(CZozivorView&, const Pointer&, const Pointer&) override {}
  void cancel(CZozivorView&) override {}

  bool key(CZozivorView&, int key) override {
    if (key != VK_ESCAPE) return false;
    goBack();
    return true;
  }
  bool handleCommand(CZozivorView& view, UINT command) override {
    const auto way = nudgeOf(command, view.GetDocument()->version().preferences());
    if (way) {
      const Point place = shared().mark.place();
      moveTo({place.x + way->x, place.y + way->y});
    }
    // A nudge is a complete move, so dropped follows at once, as after letting go of the button.
    if (way && shared().editing.dropped) shared().editing.dropped();
    return way.has_value();
  }
};

}  // namespace

void EnterLensViewPointEditing(LensViewPointEditing editing) {
  // An earlier editing has to be over before its callbacks and mark are overwritten.
  LeaveLensViewPointEditing();
  // Placed before the state is called, because start() shows the mark, and before editing is moved
  // from.
  shared().mark.move(editing.place);
  shared().editing = std::move(editing);
  const Result started = SMStartAtState(pickState);
  tools::report(started ? SMCallState(viewPointState, document::Ground::selection) : started);
}

void LeaveLensViewPointEditing() {
  if (!shared().view) return;
  // Emptied before leaving, so end() finds no ended callback: that one is for the user going on,
  // not for a caller who stops the editing.
  shared().editing = {};
  shared().machine->GotoPreviousState(viewPointState, SM_RESUME, {}, {});
}

bool IsEditingLensViewPoint() {
  return shared().view != nullptr;
}

void MoveLensViewPoint(Point place) {
  if (!shared().view) return;
  // Bypasses moveTo(), so the moved callback does not send a typed value back to where it came
  // from.
  shared().mark.move(place);
  shared().view->GetTransientObjectMgr().UpdateObjects();
}

void InitializeLensViewPoint() {
  RegisterStateFactory(viewPointState, [] { return std::make_unique<ViewPoint>(); });
  RegisterStateFactory(moveState, [] { return std::make_unique<MoveViewPoint>(); });
}
