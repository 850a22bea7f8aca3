// Zoom to this and that.

#include <algorithm>

#include "document/EffectGroups.h"
#include "document/MeasuringGround.h"
#include "module/display/ViewScrollBar.h"
#include "module/docview/ViewCommands.h"
#include "module/docview/WVGDoc.h"
#include "names/commands.h"

namespace {

// A factor rather than an amount, so that zooming out undoes zooming in: 100 percent becomes 150,
// and 150 becomes 100 again.
constexpr double step = 1.5;
/// Room around what is zoomed to, as a part of it.
constexpr double margin = 0.05;

void zoomIn(WVGView& view) {
  WZoomManager& zoom = *view.ZoomMgr();
  zoom.zoomTo(zoom.GetCurrentZoomPercent() * step);
}

void zoomOut(WVGView& view) {
  WZoomManager& zoom = *view.ZoomMgr();
  zoom.zoomTo(zoom.GetCurrentZoomPercent() / step);
}

void zoomTo(WVGView& view, const Rect& area) {
  // The longer side sets the room for both directions: an area of 2000 by 1000 is grown by 100. An
  // area with no height or no width therefore still gets room, which the page width and page
  // height commands rely on.
  view.ZoomMgr()->ZoomToRect(area.grown(double(std::max(area.width(), area.height())) * margin));
}

/// Empty for a guideline, which has no end.
Rect boxOf(const document::Version& version, document::NodeId id) {
  // An id that is no longer found gives an empty box too, so callers can include the result
  // without a check.
  const document::Node* node = version.find(id);
  return node && node->pathType != document::PathType::guideline ? version.paintedBox(*node)
                                                                 : Rect();
}

Rect boxOfSelection(const WVGView& view) {
  const document::Version& version = view.GetDocument()->version();
  const document::Selection& selection = view.GetDocument()->selection();
  Rect box;
  for (const document::NodeId id : withBodies(version, selection.ids()))
    box.include(boxOf(version, id));
  // Only a box that already has a size is widened by the object's own box. A lone guideline thus
  // stays empty and does not become something to zoom to.
  if (selection.size() == 1 && !box.isEmpty())
    box.include(boxAlone(version, *version.find(selection.first())));
  return box;
}

Rect boxOfAll(const WVGView& view) {
  return boxOfObjects(view.GetDocument()->version());
}

// The function that finds the box is a template argument, so each use is a plain function with the
// signature that the command map takes.
template <Rect (*box)(const WVGView&)>
void zoomToBox(WVGView& view) {
  zoomTo(view, box(view));
}

template <Rect (*box)(const WVGView&)>
void updateZoomToBox(WVGView& view, CCmdUI& ui) {
  // Works out the same box as the command does, so the command is off exactly when there is
  // nothing to zoom to.
  ui.Enable(!box(view).isEmpty());
}

/// Stops at the first object that has a size: thousands may be selected.
void updateZoomToSelection(WVGView& view, CCmdUI& ui) {
  const document::Version& version = view.GetDocument()->version();
  ui.Enable(std::ranges::any_of(view.GetDocument()->selection().ids(), [&](document::NodeId id) {
    return !boxOf(version, id).isEmpty();
  }));
}

void zoomToPage(WVGView& view) {
  view.ZoomMgr()->ResetZoom();
}

void zoomBack(WVGView& view) {
  view.ZoomMgr()->ZoomOut();
}

/// A page as wide or as high as the view, whatever becomes of its other side.
void zoomToPageWidth(WVGView& view) {
  const Rect page = view.ZoomMgr()->page();
  const int middle = toUnit(page.centre().y);
  // A line through the middle of the page, without height, so that only the width counts. For a
  // page 2000 wide and 3000 high it runs from 0 to 2000 at height 1500 and is then grown by 100.
  zoomTo(view, {page.left, middle, page.right, middle});
}

void zoomToPageHeight(WVGView& view) {
  const Rect page = view.ZoomMgr()->page();
  const int middle = toUnit(page.centre().x);
  // The same with the sides exchanged: a line without width from top to bottom.
  zoomTo(view, {middle, page.top, middle, page.bottom});
}

/// Where the drawing goes in the view.
struct Direction {
  UINT command;
  // 1 moves the drawing to the right, -1 to the left, and 0 leaves this axis alone. It is the
  // opposite of the command's name: scrolling left brings the drawing to the right.
  int right;
  int down;
};
// Both the registration below and scroll() read this table, so a new direction needs only a row
// here.
constexpr Direction directions[] = {
    {cmd::scrollLeft, 1, 0},         {cmd::scrollRight, -1, 0},
    {cmd::scrollUp, 0, 1},           {cmd::scrollDown, 0, -1},
    {cmd::scrollLeftAndUp, 1, 1},    {cmd::scrollRightAndUp, -1, 1},
    {cmd::scrollLeftAndDown, 1, -1}, {cmd::scrollRightAndDown, -1, -1}};

void scroll(WVGView& view, UINT command) {
  // The result is used without a check, so the command must be in the table. That holds because
  // addZoomCommands() ties scroll() to the commands of this table and no others.
  const Direction& direction = *std::ranges::find(directions, command, &Direction::command);
  const PixelSize size = view.zoom().size();
  // Each axis has a step of its own, taken from the size of the view on that axis.
  view.ZoomMgr()->ScrollView(direction.right * ViewScrollBar::lineStep(size.width),
                             direction.down * ViewScrollBar::lineStep(size.height));
}

}  // namespace

void addZoomCommands(ViewCommands& map) {
  for (const Direction& direction : directions) map.command(direction.command, &scroll);
  map.command(cmd::zoomIn, &zoomIn)
      .command(cmd::zoomOut, &zoomOut)
      .command(cmd::zoomToSelection, &zoomToBox<boxOfSelection>)
      .update(cmd::zoomToSelection, &updateZoomToSelection)
      .command(cmd::zoomToAllObjects, &zoomToBox<boxOfAll>)
      .update(cmd::zoomToAllObjects, &updateZoomToBox<boxOfAll>)
      .command(cmd::previousZoom, &zoomBack)
      .command(cmd::zoomToPage, &zoomToPage)
      .command(cmd::zoomToPageWidth, &zoomToPageWidth)
      .command(cmd::zoomToPageHeight, &zoomToPageHeight);
}
