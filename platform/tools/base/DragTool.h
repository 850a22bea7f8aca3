// A tool that works by pressing, dragging and releasing the left button. A drag is one undoable
// step or nothing: Escape, another tool, a lost mouse or whoever changes the drawing take it back.
#pragma once

#include <array>
#include <optional>

#include "application/snapping/CSnappingManager.h"
#include "document/UnderWay.h"
#include "tools/base/IDrawState.h"
#include "tools/base/PointerTip.h"
#include "tools/base/Readouts.h"

class ZAdadTransDoc;

namespace tools {

/// Where the pointer is, and what is held down with it.
struct Pointer {
  PixelPoint pixel;
  /// In the drawing, on what it has snapped to.
  Point place;
  /// The same unrounded, for what is measured on a projected plane.
  RealPoint exact{};
  /// The view's drawing plane.
  Matrix plane;
  bool shift = false;
  bool control = false;
  bool alt = false;
  /// The ways of the projection's x, y and z axis on the page.
  std::array<RealPoint, 3> axes{};
  bool hasSnapped = false;
  /// It has snapped to a place of its own, and not anywhere along a line.
  bool isOnPoint = false;

  /// Whether angles and sizes keep to steps: with Control, or with Shift for who prefers it so.
  bool constrains() const;
  /// The same for a way, which can also keep to an axis: then it ends where atSteps() says.
  bool keepsWay() const;
  /// Whether things grow around their middle: with the other of the two keys.
  bool centres() const;

  /// Whether a place is meant that lies no more than so many pixels from the hand: a point that
  /// this has snapped to comes first where it is clearly nearer.
  bool means(const WZoomManager& zoom, Point there, double pixels) const;
};

/// A way, and on which plane it is measured.
struct MeasuredWay {
  RealPoint way;
  Matrix plane;
};

/// Enough for a drag of so many pixels: a hand that only clicks still trembles.
bool hasMoved(PixelPoint from, PixelPoint to, int least = 4);

class DragTool : public IDrawState {
 public:
  void HandleMessage(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam) final;
  std::string GetReadout() const override { return readout_.status; }
  /// The letters of constraints, while a point is moved.
  bool TakesKey(CZozivorView& view, int key) override;

 protected:
  virtual void start(CZozivorView&, WPARAM /*command*/) {}
  virtual void end(CZozivorView&) {}
  /// The pointer moves while no button is held.
  virtual void hover(CZozivorView&, const Pointer&) {}
  /// It has left the view: what follows it goes.
  virtual void hideHover(CZozivorView&) {}
  virtual void press(CZozivorView&, const Pointer&) {}
  /// Pressed and released in one place.
  virtual void click(CZozivorView&, const Pointer&) {}
  virtual void doubleClick(CZozivorView&, const Pointer&) {}
  /// Before the menu for that place opens.
  virtual void rightClick(CZozivorView&, const Pointer&) {}
  /// Shows what a release would do. Also called when Shift, Control or Alt change.
  virtual void drag(CZozivorView&, const Pointer& from, const Pointer& to) = 0;
  virtual void release(CZozivorView&, const Pointer& from, const Pointer& to) = 0;
  /// Takes back what drag() shows.
  virtual void cancel(CZozivorView&) = 0;
  /// Whether what is being drawn goes on with the next click.
  virtual bool isGoingOn() const { return false; }
  /// The place where it is drawn goes: what can be kept of it becomes a step now.
  virtual void leaveLine(CZozivorView& view) { cancel(view); }
  /// Undo, while no button is held.
  virtual void takeBackClick(CZozivorView& view) { cancel(view); }
  /// True when the key meant something to the tool.
  virtual bool key(CZozivorView&, int /*key*/) { return false; }
  /// The same for commands that go to the tool in use, and for other messages.
  virtual bool handleCommand(CZozivorView&, UINT /*command*/) { return false; }
  virtual bool handleMessage(CZozivorView& view, UINT message, WPARAM, LPARAM) {
    return handleCommand(view, message);
  }
  /// Another tool that takes a press here, and comes back with SM_RESUME when the button is let go.
  virtual std::optional<GUID> lendPress(CZozivorView&, const Pointer&) { return std::nullopt; }

  /// In pixels. Where two clicks do what a drag does, a quick hand may move farther while it
  /// clicks.
  virtual int shortestDrag() const { return 4; }

  /// Whether what it draws is tied to the objects that it begins and ends at.
  virtual bool drawsTiedLines() const { return false; }
  /// What the pointer snaps to; nothing for tools, or moments, that mean the place itself.
  virtual std::optional<CSnappingManager::How> snapping(CZozivorView&, const Pointer& /*at*/) {
    return std::nullopt;
  }

  /// To which keys keep what is drawn or moved from a place; none while it may go anywhere.
  virtual std::optional<MeasuredWay> heldWay(const CZozivorView& view, RealPoint from,
                                             const Pointer& to) const;

  /// Shows beside the pointer what is being measured, until the drag or the line ends.
  void tell(CZozivorView& view, const Pointer& at, std::string text);
  void tell(CZozivorView& view, const Pointer& at, Readout readout);
  void tellNothing(CZozivorView& view);

  /// For press(): from now on the pointer stands for this place, however far beside it the button
  /// was pressed. It is this place that snaps.
  void holdBy(CZozivorView& view, RealPoint place);

  bool isDragging() const { return isDragging_; }
  /// Whether the last press was the second of two.
  bool isDoubleClick() const { return isDoubleClick_; }
  /// Where the button that is held was pressed.
  std::optional<Point> pressedPlace() const {
    return pressed_ ? std::optional(pressed_->place) : std::nullopt;
  }
  /// The right button was pressed during the drag: leave the original where it is.
  bool leavesCopy() const { return leavesCopy_; }

 private:
  void snap(CZozivorView& view, Pointer& pointer, const CSnappingManager::How& how) const;
  /// On an axis that leaves the drawing plane, a point beside it tells no height: nothing says how
  /// far behind that lies.
  bool isBesideWayOut(CZozivorView& view, RealPoint from, const Pointer& to) const;
  Pointer pointerAt(CZozivorView& view, PixelPoint pixel, UINT keys);
  void follow(CZozivorView& view, const Pointer& to);
  void begin(CZozivorView& view, UINT message, WPARAM keys, LPARAM place);
  void finish(CZozivorView& view, const Pointer& at);
  /// Answers whether a button was held.
  bool stop(CZozivorView& view);
  void giveUp(CZozivorView& view);
  void giveBack();
  void followLine(CZozivorView& view);
  void handle(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam);
  void handleKey(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam);

  PointerTip tip_;
  Readout readout_;
  /// From the pointer to the place that it holds.
  RealPoint reach_;
  /// Another tool has lent its press to this one.
  bool isBorrowed_ = false;
  std::optional<Pointer> pressed_;
  Pointer last_;
  bool isDragging_ = false;
  bool leavesCopy_ = false;
  bool isDoubleClick_ = false;
  /// The right button, while nothing is being dragged: it opens a menu.
  bool isRightPressed_ = false;
  /// While the button is held, and while a line goes on.
  std::optional<document::UnderWay> hold_;
  std::optional<document::UnderWay> line_;
};

}  // namespace tools
