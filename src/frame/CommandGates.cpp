#include "module/frame/CommandGates.h"

#include <algorithm>
#include <span>

#include "module/app/AppCommands.h"
#include "module/display/ZAdadPreviewWindow.h"
#include "module/docview/WVGDoc.h"

namespace {

using Range = std::pair<UINT, UINT>;

/// Those of the drawing and of its views, the items of the property bar, layers and pages, fills
/// and outlines, styles.
constexpr Range ofDrawings[] = {{33536, 35071}, {35584, 36351}, {36592, 36632}, {36905, 36999},
                                {37100, 37109}, {37200, 37299}, {39701, 39732}};
/// Those of the program: help, new drawings, tools, options, panels, the order of windows.
constexpr Range ofProgram[] = {{32769, 32799}, {32853, 32869}, {32893, 32964},
                               {33200, 33214}, {35072, 35199}, {57649, 57652}};
constexpr UINT usableInPreview[] = {34572, 34574, 34582, 34583};

bool isIn(std::span<const Range> ranges, UINT command) {
  return std::ranges::any_of(
      ranges, [command](Range range) { return command >= range.first && command <= range.second; });
}

}  // namespace

bool isCommandBlocked(UINT command) {
  const bool isOfDrawing = isIn(ofDrawings, command);
  const WVGDoc* document = isOfDrawing || isIn(ofProgram, command) ? GetActiveVGDoc() : nullptr;
  if (!document) return false;
  const bool isPreviewed =
      ZAdadPreviewWindow::current() && std::ranges::count(usableInPreview, command) == 0;
  return (isOfDrawing && document->IsExclusiveOperationRunning()) || isPreviewed ||
         IsCommandBlockedInState121(command);
}

bool CmdUIEnabled(WVGDoc& document, UINT command) {
  CCmdUI state(command);
  state.DoUpdate(document);
  return state.isEnabled() && !isCommandBlocked(command);
}
