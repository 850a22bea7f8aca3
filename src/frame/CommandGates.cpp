/*
 * Decides whether a command is held back for now, from its number and from the state of the active
 * drawing. The number is first looked up in two tables of ranges, and the drawing is asked for
 * only when it lies in one of them. CmdUIEnabled() joins that answer with what the document's own
 * update handlers say, so both have to agree before a command counts as usable.
 */
#include "module/frame/CommandGates.h"

#include <algorithm>
#include <span>

#include "module/app/AppCommands.h"
#include "module/display/ZAdadPreviewWindow.h"
#include "module/docview/WVGDoc.h"
#include "names/commands.h"

namespace {

using Range = std::pair<UINT, UINT>;

/// Those of the drawing and of its views, the items of the property bar, layers and pages, fills
/// and outlines, styles.
constexpr Range ofDrawings[] = {{cmd::firstOfDrawing, cmd::lastOfView},
                                {cmd::firstBarItem, cmd::lastBarItem},
                                {cmd::layerVisible, cmd::showSelectionInList},
                                {cmd::duplicatePage, cmd::lastPageItem},
                                {cmd::fillDialog, cmd::fills},
                                {cmd::firstStyleCommand, cmd::lastStyleCommand},
                                {cmd::noOutline, cmd::lastOutlineCommand}};
/// Those of the program: help, new drawings, tools, options, panels, the order of windows.
constexpr Range ofProgram[] = {{cmd::firstOfProgram, cmd::lastOfProgram},
                               {cmd::firstNewDrawingCommand, cmd::lastNewDrawingCommand},
                               {cmd::firstToolCommand, cmd::lastToolCommand},
                               {cmd::generalOptions, cmd::memoryOptions},
                               {cmd::firstPanel, cmd::lastPanel},
                               {cmd::arrangeMinimisedWindows, cmd::tileBeside}};
constexpr UINT usableInPreview[] = {cmd::fullScreenPreview, cmd::previewSelectionOnly, cmd::redraw,
                                    cmd::insertPagesBeforeThese, cmd::insertPagesAfterThese};

// Both ends of a range belong to it.
bool isIn(std::span<const Range> ranges, UINT command) {
  return std::ranges::any_of(
      ranges, [command](Range range) { return command >= range.first && command <= range.second; });
}

}  // namespace

bool isCommandBlocked(UINT command) {
  const bool isOfDrawing = isIn(ofDrawings, command);
  const WVGDoc* document = isOfDrawing || isIn(ofProgram, command) ? GetActiveVGDoc() : nullptr;
  // A number outside both tables is not blocked, and with no active drawing nothing is.
  if (!document) return false;
  const bool isPreviewed =
      ZAdadPreviewWindow::current() && std::ranges::count(usableInPreview, command) == 0;
  // A running exclusive operation holds back the commands of drawings only, while the preview and
  // the page sorter hold back those of the program as well.
  return (isOfDrawing && document->IsExclusiveOperationRunning()) || isPreviewed ||
         isUselessInPageSorter(command);
}

bool CmdUIEnabled(WVGDoc& document, UINT command) {
  CCmdUI state(command);
  // The handlers write into a temporary state here, so asking changes no menu. The gate after it
  // looks at the active drawing, not at the argument.
  state.DoUpdate(document);
  return state.isEnabled() && !isCommandBlocked(command);
}
