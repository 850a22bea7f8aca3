/*
 * Lets the user go on working with an object right after drawing it, without choosing another
 * tool. A place may lie on a companion of the selection box, on one of its handles or on a node,
 * and snapping(), hover() and lendPress() ask for these in the same order, so that the cursor
 * shows beforehand where a press will go. lendPress() drops the box and names the state that takes
 * the press; SM_RESUME brings the box back.
 */
#include "tools/base/DrawingTool.h"

#include "application/CZozivorApp.h"
#include "application/CZozivorDoc.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"

namespace tools {

namespace {

/// Who misses a handle or a node by more pixels wants to draw.
constexpr int reach = 3;

}  // namespace

void DrawingTool::showBox(CZozivorView& view) {
  // Both go first, so that nothing is left of them when the preference is off.
  box_.reset();
  companions_.clear();
  if (!preferences().GetSelectionAfterDrawing()) return;
  box_.emplace(view, SelectionBox::Use::drawing);
  companions_ = makeBoxCompanions(view, FrameOf::drawingTools);
}

Handle DrawingTool::handleAt(const Pointer& at) {
  // Between the clicks that make one object, every press belongs to the tool.
  if (!box_ || pressedPlace() || isGoingOn()) return Handle::none;
  return box_->current().handleAt(at.pixel, reach);
}

std::optional<GUID> DrawingTool::companionAt(const Pointer& at) const {
  if (pressedPlace() || isGoingOn()) return std::nullopt;
  for (const auto& companion : companions_) {
    // Where companions overlap, the first in the list wins.
    if (const auto state = companion->stateAt(at.pixel)) return state;
  }
  return std::nullopt;
}

bool DrawingTool::isOnNode(const CZozivorView& view, const Pointer& at) const {
  if (pressedPlace() || isGoingOn() || !preferences().GetNodeTracking()) return false;
  const document::Node* object = onlySelected(*view.GetDocument());
  if (!object || !canReshape(view.GetDocument()->version(), *object)) return false;
  const RealPoint pointed = view.zoom().toDrawing(at.pixel);
  for (std::size_t i = 0; i < object->path->points.size(); ++i) {
    const RealPoint node = object->transformation.map(RealPoint(object->path->points[i]));
    // Points that only shape a curve are passed over. The distance is 4 pixels at any zoom, one
    // more than for handles.
    if (object->path->types[i].isNode() &&
        length(node - pointed) <= view.zoom().pixelsInDrawing(reach + 1)) {
      return true;
    }
  }
  return false;
}

std::optional<CSnappingManager::How> DrawingTool::snapping(CZozivorView& view, const Pointer& at) {
  // Here the press is not meant for drawing, so the pointer keeps the place of the hand.
  if (companionAt(at) || handleAt(at) != Handle::none || isOnNode(view, at)) return std::nullopt;
  return CSnappingManager::How();
}

void DrawingTool::hover(CZozivorView& view, const Pointer& at) {
  if (companionAt(at)) return showCursor(view, Cursor::hand);
  if (const Handle handle = handleAt(at); handle != Handle::none) {
    return showCursor(view, box_->cursorFor(handle));
  }
  showCursor(view, isOnNode(view, at) ? std::optional(Cursor::nodes) : std::nullopt);
}

std::optional<GUID> DrawingTool::lendPress(CZozivorView& view, const Pointer& at) {
  if (const auto state = companionAt(at)) return state;
  // Has to be known before the box is dropped, since handleAt() finds no handle without it.
  const bool isOnHandle = handleAt(at) != Handle::none;
  if (!isOnHandle && !isOnNode(view, at)) return std::nullopt;
  box_.reset();
  return isOnHandle ? pickState : nodeState;
}

bool DrawingTool::handleCommand(CZozivorView& view, UINT command) {
  if (command != SM_RESUME) return false;
  // Built anew, because the other tool may have changed the object or the selection.
  showBox(view);
  return true;
}

}  // namespace tools
