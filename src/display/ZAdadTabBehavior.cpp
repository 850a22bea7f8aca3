/*
 * Fills the tab strip from the drawing and turns what is done on the strip into calls on the
 * document or commands to the main window. update() carries page names, the active page and the
 * state of the animation to the tabs; the overridden methods answer the strip through
 * WSheetTabWnd::Owner. Places of pages count from 0. movePage() is told only the target, so what
 * it moves or copies is the active page.
 */
#include "module/display/ZAdadTabBehavior.h"

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/operations/Pages.h"
#include "module/app/WVGApp.h"
#include "module/docview/PageCopy.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "names/texts/start.h"
#include "tools/base/Creation.h"

namespace {

// The active page has to be in the list: without a match the result is pages.size(), one past the
// last place.
int activePageOf(const document::Version& version,
                 const std::vector<const document::Node*>& pages) {
  return int(std::ranges::find(pages, version.data().activePage, &document::Node::id) -
             pages.begin());
}

// SendMessage() returns after the command has been handled, so the caller goes on with its effect
// in place.
void start(UINT command) {
  g_pVGApp->mainFrame()->SendMessage(WM_COMMAND, command);
}

}  // namespace

void ZAdadTabBehavior::update(WSheetTabWnd& tabs) const {
  const document::Version& version = view_.GetDocument()->version();
  const std::vector<const document::Node*> pages = version.pages();
  const std::string word = loadString(texts::pageWord);
  std::vector<std::string> names;
  for (const document::Node* page : pages) {
    const std::string number = std::to_string(names.size() + 1);
    // The third page gets the loaded word followed by 3 when it has no name, and "3: Plan" when it
    // is called Plan.
    names.push_back(page->name().empty() ? word + number : number + ": " + page->name());
  }
  tabs.setPages(std::move(names), activePageOf(version, pages));
  const WVGDoc& drawing = *view_.GetDocument();
  // Frames show once a frame after the first is used or active. The animation mode belongs to the
  // application, so it counts only for the active drawing.
  const bool isAnimation =
      g_pVGApp && (drawing.GetLastFrameUsed() > 1 || drawing.GetActiveFrame() > 1 ||
                   (GetActiveVGDoc() == &drawing && g_pVGApp->IsInAnimationMode()));
  // The active frame may lie past the last used one: with 3 used and frame 5 active, the strip
  // runs to 5.
  tabs.setFrames(isAnimation
                     ? std::optional(WSheetTabWnd::Frames{
                           .active = drawing.GetActiveFrame(),
                           .last = std::max(drawing.GetLastFrameUsed(), drawing.GetActiveFrame()),
                           .isPlaying = drawing.IsAnimationPlaying()})
                     : std::nullopt);
}

void ZAdadTabBehavior::selectPage(int page) {
  WVGDoc& drawing = *view_.GetDocument();
  if (!drawing.IsExclusiveOperationRunning()) drawing.GoToPage(page);
}

void ZAdadTabBehavior::addPage(bool atStart) {
  // The insert command carries no page number, so the page it goes beside is made active first: of
  // 5 pages, place 0 or place 4.
  selectPage(atStart ? 0 : int(view_.GetDocument()->version().pages().size()) - 1);
  start(atStart ? cmd::insertPageBefore : cmd::insertPageAfter);
}

void ZAdadTabBehavior::movePage(int to, bool copies) {
  WVGDoc& drawing = *view_.GetDocument();
  if (drawing.IsExclusiveOperationRunning()) return;
  const std::vector<const document::Node*> pages = drawing.version().pages();
  const int from = activePageOf(drawing.version(), pages);
  if (copies) {
    const WNodeHandle page = drawing.handle(*pages[from]);
    // The copy takes its target as a number from 1, hence to + 1, while the move below takes page
    // handles. Going from place 3 to place 1 passes 2 and true.
    return tools::report(CopyPageToNewPage(drawing, page, to + 1, to < from).result());
  }
  tools::report(
      LogPageMove(drawing, drawing.handle(*pages[from]), drawing.handle(*pages[to]), to < from));
}

void ZAdadTabBehavior::renamePage() {
  start(cmd::renamePage);
}

void ZAdadTabBehavior::choosePage() {
  start(cmd::goToPage);
}

void ZAdadTabBehavior::contextMenu(PixelPoint place) {
  g_pVGApp->mainFrame()->showContextMenu(pageMenu, place);
}

void ZAdadTabBehavior::goToFrame(int item) {
  const bool isPlaying = view_.GetDocument()->IsAnimationPlaying();
  // The order is that of the items on the strip, and item must be 0 to 4. Item 2 stops a running
  // animation and otherwise plays it.
  const UINT commands[] = {cmd::firstFrame, cmd::previousFrame,
                           isPlaying ? cmd::stopAnimation : cmd::playAnimation, cmd::nextFrame,
                           cmd::lastFrame};
  start(commands[item]);
}

void ZAdadTabBehavior::leaveTabs() {
  view_.SetFocus();
}
