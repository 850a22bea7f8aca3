#include "module/docview/FacingPress.h"

#include <algorithm>

#include "document/DocumentData.h"
#include "document/Reach.h"
#include "document/UnderWay.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/states/ToolMeasures.h"
#include "names/commands.h"
#include "tools/base/Creation.h"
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

/// What a page has there of its own.
bool hasAt(const document::Version& version, Point place, double within, bool isGuideline) {
  return std::ranges::any_of(shownAt(version, place, within), [&](const document::Node* node) {
    return (node->pathType == document::PathType::guideline) == isGuideline &&
           version.pageOf(*node)->id == version.data().activePage;
  });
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
  const bool hasObject = hasAt(there, placeThere, line, false);
  const bool hasOwnGuideline = isPicking && hasAt(version, place, line, true);
  if (hasOwnGuideline && !hasObject) return;
  const bool isForGuideline = isPicking && !hasOwnGuideline && hasAt(there, placeThere, line, true);
  const bool isThere =
      !papers[0].area.contains(place) && (papers[1].area.contains(place) || hasObject);
  if (!isThere && !isForGuideline) return;
  Rect selected;
  for (const document::NodeId id : document.selection().ids())
    selected.include(version.box(*version.find(id)));
  constexpr int handle = 12;
  if (selected.grown(toUnit(view.zoom().pixelsInDrawing(handle))).contains(place)) return;
  if (!hasAt(version, place, line, false))
    tools::report(document.SetCurrentPage(document.handle(*other)));
}
