#include "module/frame/CommandGates.h"

#include <algorithm>

#include "module/app/AppCommands.h"
#include "module/display/ZAdadPreviewWindow.h"
#include "module/docview/WVGDoc.h"

namespace {

/// Those of the drawing and of its views, and the items of the property bar.
constexpr std::pair<UINT, UINT> ranges[] = {{33536, 35071}, {35584, 36351}};
constexpr UINT usableInPreview[] = {34572, 34574, 34582, 34583};

}  // namespace

bool isDocumentCommandBlocked(UINT command) {
  const bool isOfDrawing = std::ranges::any_of(
      ranges, [command](auto range) { return command >= range.first && command <= range.second; });
  const WVGDoc* document = isOfDrawing ? GetActiveVGDoc() : nullptr;
  if (!document) return false;
  const bool isPreviewed =
      ZAdadPreviewWindow::current() && std::ranges::count(usableInPreview, command) == 0;
  return document->IsExclusiveOperationRunning() || isPreviewed ||
         IsCommandBlockedInState121(command);
}

bool CmdUIEnabled(WVGDoc& document, UINT command) {
  CCmdUI state(command);
  state.DoUpdate(document);
  return state.isEnabled() && !isDocumentCommandBlocked(command);
}
