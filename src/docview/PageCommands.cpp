/*
 * Turns the page commands of a drawing into page operations and tells the user through
 * tools::report how they went. addPageCommands ties the command ids to handlers and to updaters
 * that grey them out. A handler reads the active page or its spread from the current version, may
 * let a dialog change those values, and hands them to an operation such as LogPageCreate or
 * LogPageDelete. Functions that answer a Result leave the reporting to their caller. Page numbers
 * count from 1 here, but WVGDoc::GoToPage takes an index from 0.
 */
#include "module/docview/PageCommands.h"

#include <algorithm>

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/FacingPages.h"
#include "document/OneStep.h"
#include "document/PageTree.h"
#include "document/PaperTypes.h"
#include "document/operations/Layers.h"
#include "document/operations/Pages.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/PageCopy.h"
#include "module/docview/PageDialogs.h"
#include "module/docview/PageSetup.h"
#include "module/docview/WTransactionManagerUser.h"
#include "module/selection/SelectionRecords.h"
#include "names/commands.h"
#include "names/texts/operations.h"
#include "names/texts/pages.h"
#include "tools/base/Creation.h"
#include "windows/Keys.h"

namespace {

using document::Node;
using document::Version;

int pageCount(const WVGDoc& document) {
  return int(document.version().find(document::pagesRoot)->children.size());
}

// Zero once the drawing holds mostPages; updateInsert then greys out the commands that add pages.
int roomForPages(const WVGDoc& document) {
  return document::mostPages - pageCount(document);
}

// The reference points into the document's version, so handlers copy the PageData before they open
// a dialog.
const Node& activePage(const WVGDoc& document) {
  return *document.version().find(document.version().data().activePage);
}

// Answers 0 for a size that none of the known papers has.
std::int32_t paperTypeOf(std::int32_t width, std::int32_t height) {
  const document::PaperType* paper = document::paperOfSize(width, height);
  return paper ? paper->number : 0;
}

// With facing pages a pair is asked for, but a single page when just one more fits. On the spread
// 4 and 5, inserting before refers to page 4 and inserting after to page 5, so the spread is not
// torn apart.
IDrawPageCreateData PrepareInsertPageRequest(const WVGDoc& document, bool isBefore) {
  const Spread spread = currentSpread(document);
  const bool isPair =
      document.version().preferences().GetFacingPages() && roomForPages(document) > 1;
  return {
      .count = isPair ? 2 : 1, .isBefore = isBefore, .page = isBefore ? spread.first : spread.last};
}

// The -1 stands for the current spread. InsertOnePage takes the page number from the request but
// not its count, so no pair is asked for here.
void insertPage(WVGDoc& document, UINT command) {
  tools::report(InsertOnePage(document, -1, command == cmd::insertPageBefore).result());
}

// The current spread gives what the dialog shows first; the user's answers then replace count,
// side and page. insertPages and insertPagesAfterThis both start with the side after.
void OnInsertPageDialog(WVGDoc& document, UINT command) {
  IDrawPageCreateData request =
      PrepareInsertPageRequest(document, command == cmd::insertPagesBeforeThis);
  const document::PageData page = *activePage(document).details->page;
  const WResizePageDialog size(page.width, page.height);
  WInsertPageDialog dialog(size, request.page, pageCount(document));
  dialog.count = request.count;
  dialog.before = request.isBefore;
  if (dialog.DoModal() != IDOK) return;
  // An unchanged size keeps the page's own paper type, since a search by size need not find the
  // same one again.
  const bool isSameSize = dialog.width == page.width && dialog.height == page.height;
  tools::report(
      LogPageCreate(document, {.count = dialog.count,
                               .isBefore = dialog.before,
                               .page = dialog.page,
                               .width = dialog.width,
                               .height = dialog.height,
                               .paperType = isSameSize ? page.paperType
                                                       : paperTypeOf(dialog.width, dialog.height)})
          .result());
}

/// Pages stay as they are while the user is inside a container.
void enableOutside(const WVGDoc& document, CCmdUI& ui, bool isPossible) {
  ui.Enable(isPossible && document.version().data().openContainers.empty());
}

void updateInsert(WVGDoc& document, CCmdUI& ui) {
  enableOutside(document, ui, roomForPages(document) > 0);
}

void DeletePageCommand(WVGDoc& document) {
  tools::report(LogPageDelete(document, currentPageNumber(document)));
}

void OnDeletePageDialog(WVGDoc& document) {
  const Spread spread = currentSpread(document);
  WDeletePageDialog dialog(spread.first, pageCount(document));
  // Two facing pages may be the whole drawing, so the spread's last page is preset from three
  // pages on.
  if (pageCount(document) > 2) dialog.last = spread.last;
  if (dialog.DoModal() != IDOK) return;
  // The operation wants a first page and a count: pages 4 to 5 are 5 - 4 + 1 = 2 pages.
  tools::report(LogPageDelete(document, dialog.first, dialog.last - dialog.first + 1));
}

// The last page cannot be deleted, so a drawing with one page offers neither command.
void updateWithSeveral(WVGDoc& document, CCmdUI& ui) {
  enableOutside(document, ui, pageCount(document) > 1);
}

void OnRenamePage(WVGDoc& document) {
  const WNodeHandle page = document.handle(activePage(document));
  // pageName counts from 0, unlike currentPageNumber.
  const std::string shown = document.pageName(currentPageNumber(document) - 1);
  WRenamePageDialog dialog(shown);
  // An unchanged name ends here, so that no step is made for it.
  if (dialog.DoModal() != IDOK || dialog.name == shown) return;
  tools::report(RenamePage(document, page, dialog.name));
}

void OnGotoPage(WVGDoc& document) {
  WGotoPageDialog dialog(currentPageNumber(document), pageCount(document));
  if (dialog.DoModal() == IDOK) document.GoToPage(dialog.page - 1);
}

// One less for the page before and one less for counting from 0: on page 3 this is index 1, which
// is page 2. On page 1 it is -1, which GoToPage ignores.
void goToPrevious(WVGDoc& document) {
  document.GoToPage(currentPageNumber(document) - 2);
}

// The number of a page, counted from 1, is the index of the next one: on page 3, index 3 is page
// 4. On the last page GoToPage ignores it.
void goToNext(WVGDoc& document) {
  document.GoToPage(currentPageNumber(document));
}

void updatePrevious(WVGDoc& document, CCmdUI& ui) {
  enableOutside(document, ui, currentPageNumber(document) > 1);
}

void updateNext(WVGDoc& document, CCmdUI& ui) {
  enableOutside(document, ui, currentPageNumber(document) < pageCount(document));
}

void updateOutside(WVGDoc& document, CCmdUI& ui) {
  enableOutside(document, ui, true);
}

void OnResizePage(WVGDoc& document) {
  const document::PageData before = *activePage(document).details->page;
  WResizePageDialog dialog(before.width, before.height);
  if (dialog.DoModal() != IDOK) return;
  // A size that was only looked at does not become the page's own.
  if (dialog.width == before.width && dialog.height == before.height) return;
  tools::report(
      LogPageSize(document, dialog.width, dialog.height, paperTypeOf(dialog.width, dialog.height)));
}

// When several pages share a sheet, the orientation is changed through the page size property,
// with nothing but the orientation marked as changed. Otherwise the active page itself is turned:
// 210 by 297 passes true, while a wide or square page passes false.
void ToggleActivePageOrientation(WVGDoc& document) {
  if (pagesOnSheet(pageSetupOf(document)) != std::pair(1, 1)) {
    const bool isLandscape = document.GetSelectionInfo().GetPropPageSize().isLandscape;
    return tools::report(ApplyPropPageSize(
        document, {.changed = WPropPageSize::orientation, .isLandscape = !isLandscape}));
  }
  const document::PageData& before = *activePage(document).details->page;
  tools::report(LogPageOrientation(document, before.width < before.height));
}

// The page's own number is given instead of -1, so the copy lands directly behind it and not
// behind the spread.
void duplicatePage(WVGDoc& document) {
  const WNodeHandle page = document.handle(activePage(document));
  const int number = currentPageNumber(document);
  tools::report(CopyPageToNewPage(document, page, number, false).result());
}

/// With Shift it goes around the selection.
void OnAddPageFrame(WVGDoc& document) {
  // Without a selection Shift makes no difference, as there is no box to go around.
  const bool isAround = isKeyDown(VK_SHIFT) && !document.selection().isEmpty();
  tools::report(isAround ? addFrameAround(document, document.GetSelectionInfo().facts().box)
                         : AddPageFrame(document));
}

}  // namespace

int currentPageNumber(const WVGDoc& document) {
  const Node& pages = *document.version().find(document::pagesRoot);
  return int(pages.children.indexOf(activePage(document).place)) + 1;
}

// Just the sign of the distance counts. If page 5 is active and its partner lies before it, the
// spread is 4 to 5; if page 4 is active and the partner follows, it is the same spread.
Spread currentSpread(const WVGDoc& document) {
  const int page = currentPageNumber(document);
  const document::FacingPage other = facing(document.version(), activePage(document));
  if (!other.page) return {page, page};
  return other.distance < 0 ? Spread{page - 1, page} : Spread{page, page + 1};
}

// Pages are renamed by the operation for layers. Naming the step inside allOrNothing lets it speak
// of a page.
Result RenamePage(WVGDoc& document, const WNodeHandle& page, const std::string& name) {
  return document::allOrNothing(document, [&] {
    document.GetTransactionMgr()->NameStep(loadString(texts::pagesRename));
    return LogLayerRename(document, page, name);
  });
}

Outcome<WNodeHandle> InsertOnePage(WVGDoc& document, int reference, bool isBefore, bool goesThere) {
  if (reference == -1) reference = PrepareInsertPageRequest(document, isBefore).page;
  const auto made =
      LogPageCreate(document, {.isBefore = isBefore, .page = reference, .goesThere = goesThere});
  if (!made) return made.result();
  return made->front();
}

Result InsertPageAtStartOrEnd(WVGDoc& document, bool isBefore) {
  return LogPageCreate(document, PrepareInsertPageRequest(document, isBefore)).result();
}

// The count is cut before anything is made: 5 wanted with room for 3 become 3, which the caller
// reads back even if the creation then fails. With nothing to insert it succeeds without a step.
// The active page stays active.
Result InsertPagesAfter(WVGDoc& document, int& count, int page) {
  count = std::clamp(count, 0, roomForPages(document));
  if (count == 0) return {};
  if (page < 1 || page > pageCount(document)) page = currentSpread(document).last;
  return LogPageCreate(document, {.count = count, .page = page, .goesThere = false}).result();
}

// An index outside the drawing is ignored without a message, which the commands for the previous
// and next page rely on at either end.
void WVGDoc::GoToPage(int page) {
  if (page < 0 || page >= pageCount(*this)) return;
  tools::report(SetCurrentPage(handle(*version().pages()[page])));
}

Result WVGDoc::SetCurrentPage(WNodeHandle page, bool isLogged, bool /*keepsTools*/) {
  // The document is compared as well, because the same id in another document would mean a
  // different page. The master page can't become the active one this way.
  if (page.GetDocument() != this || !page.IsPage() || page.GetStaticID() == document::masterPage) {
    return document::refused(texts::operationNoPage);
  }
  // This comes before the test for containers, so asking for the page that is already active
  // succeeds inside one too.
  if (page.GetStaticID() == version().data().activePage) return {};
  if (IsEditingContainer()) return document::refused(texts::operationPageStays);
  // When logged, the change is left to LogPageCleanupDesktop; otherwise the active page is set
  // directly.
  if (isLogged) return LogPageCleanupDesktop(*this, page);
  SetActivePage(page);
  return {};
}

void addPageCommands(DocumentCommands& map) {
  for (const UINT command : {cmd::insertPageAfter, cmd::insertPageBefore})
    map.command(command, &insertPage);
  for (const UINT command :
       {cmd::insertPages, cmd::insertPagesAfterThis, cmd::insertPagesBeforeThis})
    map.command(command, &OnInsertPageDialog);
  // Duplicating shares the updater for inserting, since a copy needs room for a new page as well.
  for (const UINT command :
       {cmd::insertPageAfter, cmd::insertPageBefore, cmd::insertPages, cmd::insertPagesAfterThis,
        cmd::insertPagesBeforeThis, cmd::duplicatePage}) {
    map.update(command, &updateInsert);
  }
  map.command(cmd::deletePage, &DeletePageCommand).command(cmd::deletePages, &OnDeletePageDialog);
  for (const UINT command : {cmd::deletePage, cmd::deletePages})
    map.update(command, &updateWithSeveral);
  map.command(cmd::renamePage, &OnRenamePage)
      .update(cmd::renamePage, &updateOutside)
      .command(cmd::goToPage, &OnGotoPage)
      .command(cmd::previousPage, &goToPrevious)
      .update(cmd::previousPage, &updatePrevious)
      .command(cmd::nextPage, &goToNext)
      .update(cmd::nextPage, &updateNext)
      .command(cmd::duplicatePage, &duplicatePage)
      .command(cmd::resizePage, &OnResizePage)
      .update(cmd::resizePage, &updateOutside)
      .command(cmd::switchPageOrientation, &ToggleActivePageOrientation)
      .update(cmd::switchPageOrientation, &updateOutside)
      .command(cmd::addPageFrame, &OnAddPageFrame);
}
