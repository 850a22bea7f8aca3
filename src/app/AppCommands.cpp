/*
 * Decides whether a command of the application can be given at the moment. updateCommandEnable
 * joins the handler's own answer with two states of the whole program: the preview, which disables
 * everything, and the page sorter, which leaves only a fixed list of commands. The page sorter is
 * recognised by the lowest state of the active view's state machine.
 */
#include "module/app/AppCommands.h"

#include <algorithm>

#include "module/display/ZAdadPreviewWindow.h"
#include "module/docview/WVGView.h"
#include "module/states/ZAdadStateMachine.h"
#include "names/commands.h"

namespace {

// Sorted.
constexpr UINT usableInPageSorter[] = {cmd::quit,
                                       cmd::technicalSupport,
                                       cmd::whatsNew,
                                       cmd::colourManagement,
                                       cmd::newDrawing,
                                       cmd::newFromTemplate,
                                       cmd::openDrawings,
                                       cmd::closeAllDrawings,
                                       cmd::alsoCustomise,
                                       cmd::saveSettingsAsDefault,
                                       cmd::setUpPrintMerge,
                                       cmd::editPrintMerge,
                                       cmd::exportDrawing,
                                       cmd::print,
                                       cmd::printMergedCopies,
                                       cmd::printerSetup,
                                       cmd::printNow,
                                       cmd::drawingInformation,
                                       cmd::undo,
                                       cmd::redo,
                                       cmd::repeat,
                                       cmd::insertPages,
                                       cmd::deletePages,
                                       cmd::goToPage,
                                       cmd::pageSetup,
                                       cmd::exportForOffice,
                                       cmd::options,
                                       cmd::pageBackground,
                                       cmd::closeDrawing,
                                       cmd::exportForPublishing,
                                       cmd::alsoExportForPublishing,
                                       cmd::publishAsWebPage,
                                       cmd::insertPageAfter,
                                       cmd::insertPageBefore,
                                       cmd::deletePage,
                                       cmd::renamePage,
                                       cmd::switchPageOrientation,
                                       cmd::resizePage,
                                       cmd::previewAsWebImage,
                                       cmd::undoSteps,
                                       cmd::redoSteps,
                                       cmd::pageSorter,
                                       cmd::redraw,
                                       cmd::insertPagesBeforeThese,
                                       cmd::insertPagesAfterThese,
                                       cmd::closeWindow,
                                       cmd::paperType,
                                       cmd::pageSize,
                                       cmd::sameSizeForAllPages,
                                       cmd::sizeForThisPageOnly,
                                       cmd::portrait,
                                       cmd::landscape,
                                       cmd::pickTool,
                                       cmd::saveDrawing,
                                       cmd::cascade,
                                       cmd::tileAbove,
                                       cmd::tileBeside,
                                       cmd::whatsThis,
                                       cmd::helpOnWindow};
// The search below halves the list and would miss entries that are out of order. What counts is
// the value of the constants, not their names, so a new command goes where its number belongs. In
// the wrong place it stops the build here.
static_assert(std::ranges::is_sorted(usableInPageSorter));

}  // namespace

// Without a view or a state machine there is no page sorter, and the answer is false for every
// command.
bool isUselessInPageSorter(UINT command) {
  const WVGView* view = GetActiveVGView();
  const ZAdadStateMachine* machine = view ? view->GetStateMachine() : nullptr;
  // The state at full depth is the one below all others. The answer therefore stays the same while
  // a further state lies on top of the page sorter, where asking for the uppermost state would
  // miss it.
  const IDrawState* bottom = machine ? machine->GetStateAt(machine->GetDepth()) : nullptr;
  // With the page sorter at the bottom, cmd::undo is in the list and gives false, while
  // cmd::newLayer is not and gives true. A new command is thus disabled in the page sorter until
  // it is entered above.
  return bottom && bottom->GetStateNumber() == pageSorterNumber &&
         !std::ranges::binary_search(usableInPageSorter, command);
}

void updateCommandEnable(CCmdUI& ui, bool wanted) {
  // All three must agree, so `wanted` can disable a command but never enable it alone. For
  // cmd::newLayer with `wanted` true, the result is still disabled in the page sorter.
  ui.Enable(wanted && !ZAdadPreviewWindow::current() && !isUselessInPageSorter(ui.m_nID));
}
