#include "module/states/SelectionDrag.h"

#include <algorithm>

#include "document/KeyFrames.h"
#include "document/Log.h"
#include "document/OneStep.h"
#include "document/PageTree.h"
#include "document/Paper.h"
#include "document/Reach.h"
#include "document/operations/Arranging.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/docview/transfer/ZAdadSrvrItem.h"
#include "module/states/ToolMeasures.h"
#include "module/states/ZAdadStateMachine.h"
#include "names/commands.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "tools/base/SelectionBox.h"

namespace {

/// One drag at a time.
struct Dragged {
  WVGDoc* from = nullptr;
  Point start;
  document::Nodes objects = {};
  /// It came back, so that nothing has left the drawing.
  bool stayed = false;
} dragged;

bool hasOtherUse() {
  return isToolInUse(cmd::nodeTool) || isToolInUse(cmd::zoomTool) || isToolInUse(cmd::panTool);
}

}  // namespace

void DragSelectionFromView(WVGView& view, PixelPoint from) {
  WVGDoc& document = *view.GetDocument();
  const document::Node* object = tools::FindObjectUnderRightPress(view, from);
  if (!object || !isFree(document.version(), *object, document::toMove) || hasOtherUse()) return;
  if (!document.selection().contains(object->id)) tools::selectOnly(document, {object->id});
  // It is held by the corner of it that was pressed on, or else by the grid, on which it then
  // stays.
  CSnappingManager& snapping = view.GetSnappingMgr();
  CSnappingManager::How how = tools::pointsOfSelection(document);
  how.showsMark = false;
  RealPoint start = snapping.Snap(view.ZoomMgr()->toDrawing(from), how);
  if (!snapping.last() || snapping.last()->kind != document::SnapKind::node) {
    start = snapping.Snap(start, {.counts = [](const document::Node&) { return false; },
                                  .findsGuides = false,
                                  .showsMark = false});
  }
  DragSelection(view, rounded(start));
}

unsigned DragSelection(WVGView& view, Point start) {
  WVGDoc& document = *view.GetDocument();
  const auto item =
      std::make_shared<const ZAdadSrvrItem>(document, document::selectedNow(document));
  const document::Nodes objects = document.handles(item->objects());
  if (objects.empty()) return DROPEFFECT_NONE;
  dragged = {&document, start, objects};
  const unsigned done = GetClipboardData(item).DoDragDrop(view, DROPEFFECT_COPY | DROPEFFECT_MOVE);
  const bool hasLeft = done == DROPEFFECT_MOVE && !dragged.stayed;
  dragged = {.start = start};
  if (!hasLeft) return done;
  tools::report(document::allOrNothing(document, [&] {
    document.GetTransactionMgr()->NameStep(document::Operation::deleteObjects);
    const Result separated = separateFromOthers({document, objects});
    return separated ? LogObjectDelete({document, objects}) : separated;
  }));
  return done;
}

Point GetDragPoint() {
  return dragged.start;
}

bool isDraggedFrom(const WVGDoc& document) {
  return dragged.from == &document;
}

void keepDragged() {
  dragged.stayed = true;
}

namespace {

/// The user has opened another page on the way: there they are selected. What all pages share is
/// there already.
Result bringToActivePage(WVGDoc& document, const document::Nodes& elsewhere, bool leavesOriginals) {
  const auto place = placeOfNewObjects(document.version());
  if (!place) return place.result();
  const document::Node& layer = *document.version().layerOf(*document.version().find(*place));
  const document::Subject objects(document, leavesOriginals ? dragged.objects : elsewhere);
  IDrawPageCopyToData copy;
  copy.layer = document.handle(layer);
  const Result come = leavesOriginals
                          ? document::log(objects, document::Operation::copyToPage, copy)
                          : takeOutOfGroups(document, elsewhere,
                                            [&] { return LogPageMoveTo(objects, copy.layer); });
  if (come) selection::choose(document, leavesOriginals ? copy.copies : dragged.objects);
  return come;
}

}  // namespace

bool dropDragged(WVGDoc& document, Point at, bool leavesOriginals) {
  keepDragged();
  const document::Version& version = document.version();
  RealPoint offset = RealPoint(at) - RealPoint(dragged.start);
  document::Nodes elsewhere;
  std::ranges::copy_if(dragged.objects, std::back_inserter(elsewhere),
                       [&](const WNodeHandle& each) {
                         const document::Node* const object = version.find(each.GetStaticID());
                         return object && !isFree(version, *object, {document::Bar::otherPage});
                       });
  const bool isElsewhere = !elsewhere.empty();
  // They come to the same place of a page that may have another size.
  if (isElsewhere) {
    const document::Node& first = *version.find(elsewhere.front().GetStaticID());
    offset = offset + zeroOf(version, *version.pageOf(first)) - zeroOf(version);
  }
  // Another page on the way has cleared the selection, also for who has come back.
  if (!isElsewhere && document.selection().isEmpty()) selection::choose(document, dragged.objects);
  const Result moved = document::allOrNothing(document, [&] {
    const Result come =
        isElsewhere ? bringToActivePage(document, elsewhere, leavesOriginals) : Result();
    return come ? LogDistortMove(document, rounded(offset), leavesOriginals && !isElsewhere) : come;
  });
  tools::report(moved);
  return moved.ok();
}
