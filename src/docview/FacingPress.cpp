#include "module/docview/FacingPress.h"

#include "document/DocumentData.h"
#include "document/FacingPages.h"
#include "document/Pick.h"
#include "document/UnderWay.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/states/ToolMeasures.h"
#include "names/commands.h"
#include "tools/base/Creation.h"
#include "tools/base/DrawingTool.h"
#include "tools/base/IDrawState.h"
#include "tools/base/StateMachine.h"

namespace {

/// Whether a press is for what stands on the active page or its selection: a line half drawn, a
/// command that waits for an object, a closer look.
bool isBusyHere(const WVGView& view) {
  const WVGDoc& document = *view.GetDocument();
  IDrawStateMachine* const machine = SMGetActiveStateMachine();
  const IDrawState* const state = machine ? machine->GetStateAt(0) : nullptr;
  const bool isWaiting = state && state != machine->GetBaseState();
  const UINT tool = state ? state->GetCommandID() : 0;
  return isUnderWay(document, document::Ground::place) ||
         (isWaiting && isUnderWay(document, document::Ground::selection)) ||
         tool == cmd::zoomTool || tool == cmd::panTool;
}

/// Whether the tool makes something new, whatever lies there.
bool isDrawing() {
  const IDrawStateMachine* const machine = SMGetActiveStateMachine();
  return machine && dynamic_cast<const tools::DrawingTool*>(machine->GetStateAt(0));
}

/// The frontmost object, or guideline, that the active page has there of its own.
const document::Node* ownAt(const document::Version& version, Point place, double within,
                            bool isGuideline = false) {
  const document::Node& page = *version.find(version.data().activePage);
  for (const document::Node* const node : objectsAt(version, page, place, within)) {
    if ((node->pathType == document::PathType::guideline) == isGuideline &&
        version.pageOf(*node) == &page)
      return node;
  }
  return nullptr;
}

}  // namespace

void goToFacingPage(WVGView& view, PixelPoint at) {
  WVGDoc& document = *view.GetDocument();
  const std::vector<Desktop::Paper>& papers = view.desktop().papers;
  const Point place = view.zoom().toDrawing(at);
  // Guidelines lead across both papers, and are taken wherever they are seen.
  const bool isPicking = isToolInUse(cmd::pickTool);
  if (papers.size() < 2 || (papers[0].area.contains(place) && !isPicking)) return;
  if (document.IsEditingContainer() || isBusyHere(view)) return;
  const document::Version& version = document.version();
  const double line = view.zoom().pixelsInDrawing(3);
  const document::Node* const other = version.find(papers[1].page.id);
  if (!other) return;
  const document::Version there = version.atPage(*other);
  const Point offset = papers[1].page.offset;
  const Point placeThere{place.x - offset.x, place.y - offset.y};
  const bool isForObject = !isDrawing();
  const document::Node* const own = isForObject ? ownAt(version, place, line) : nullptr;
  const document::Node* const others = isForObject ? ownAt(there, placeThere, line) : nullptr;
  const bool hasInFront = isInFront(version, others, own);
  const bool hasOwnGuideline = isPicking && ownAt(version, place, line, true);
  if (hasOwnGuideline && !others) return;
  const bool isForGuideline =
      isPicking && !own && !hasOwnGuideline && ownAt(there, placeThere, line, true);
  const bool isOnPaper = !own && !papers[0].area.contains(place) && papers[1].area.contains(place);
  if (!hasInFront && !isForGuideline && !isOnPaper) return;
  Rect selected;
  for (const document::NodeId id : document.selection().ids())
    selected.include(version.box(*version.find(id)));
  const std::int32_t handle = toUnit(view.zoom().pixelsInDrawing(12));
  // Upon a large object one takes what lies there, and not its handles.
  const bool isUponIt = isPicking && hasInFront && selected.grown(-handle).contains(place);
  if (selected.grown(handle).contains(place) && !isUponIt) return;
  tools::report(document.SetCurrentPage(document.handle(*other)));
}
