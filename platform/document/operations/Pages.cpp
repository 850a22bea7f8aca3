/*
 * Logs and carries out the steps that make, delete, move, size and turn pages, and those that set
 * up paper and nudging for the document. The Log functions fill or take a data struct and pass it
 * to document::log; the functions in document::operations work on such a struct, write to
 * work.draft and give results back through the struct. Handles are resolved by pageOf, where an
 * empty one stands for the active page. movePage counts on work.version() showing what the draft
 * has just changed, so old values are read before a change. PageData::hasOwnSize links the steps:
 * it decides which pages a later setUpPages resizes.
 */
#include "document/operations/Pages.h"

#include "document/DesktopObjects.h"
#include "document/DocumentData.h"
#include "document/Log.h"
#include "document/PageTree.h"
#include "document/PaperTypes.h"
#include "document/TransactionTable.h"
#include "names/texts/operations.h"

using document::Subject;

// The handles are read from `data` after the step has run, because createPages writes them there;
// a refused step returns its error instead.
Outcome<document::Nodes> LogPageCreate(const Subject& document, IDrawPageCreateData data) {
  if (Result result = document::log(document, document::Operation::createPages, data); !result)
    return result;
  return data.pages;
}

Result LogPageDelete(const Subject& document, int page, int count, bool isLast) {
  IDrawPageDeleteData data{page, count, isLast};
  return document::log(document, document::Operation::deletePages, data);
}

Result LogPageMove(const Subject& document, WNodeHandle page, WNodeHandle destination,
                   bool isBefore) {
  IDrawPageMoveData data{page, destination, isBefore};
  return document::log(document, document::Operation::movePage, data);
}

Result LogPageSetup(const Subject& document, IDrawPageSetupData data) {
  return document::log(document, document::Operation::setUpPages, data);
}

Result LogPageSize(const Subject& document, std::int32_t width, std::int32_t height,
                   std::int32_t paperType, WNodeHandle page) {
  IDrawPageSizeData data{width, height, paperType, page};
  return document::log(document, document::Operation::resizePage, data);
}

Result LogPageOrientation(const Subject& document, bool isLandscape, WNodeHandle page) {
  IDrawPageOrientationData data{isLandscape, page};
  return document::log(document, document::Operation::turnPage, data);
}

Result LogPageCleanupDesktop(const Subject& document, WNodeHandle page) {
  IDrawPageCleanupDesktopData data{page};
  return document::log(document, document::Operation::goToPage, data);
}

// Turns facing pages on in every case; the argument only picks the side on which the first page
// lies.
Result LogPageFacingOn(const Subject& document, bool isLeftPageFirst) {
  IDrawPageFacingData data{isLeftPageFirst, true};
  return document::log(document, document::Operation::facingPages, data);
}

Result LogNudgeSettings(const Subject& document, NUDGETRANS settings) {
  return document::log(document, document::Operation::nudgeDistance, settings);
}

namespace document::operations {

namespace {

/// 50 metres, more than any paper.
constexpr std::int32_t largestPage = 500'000'000;

// Each side must be from 1 to largestPage, so a zero or negative side is refused.
bool isPageSize(std::int32_t width, std::int32_t height) {
  return width > 0 && height > 0 && width <= largestPage && height <= largestPage;
}

// The page data is copied, edited and put back under a new pointer, so whoever still holds the old
// pointer sees the old values. The node must have page data, as it is dereferenced unchecked.
template <class Edit>
void changePage(Work& work, NodeId page, Edit&& edit) {
  work.draft.changeDetails(page, [&](Details& details) {
    auto data = std::make_shared<PageData>(*details.page);
    edit(*data);
    details.page = std::move(data);
  });
}

/// The page itself, or the active one for none; noNode when it is gone.
NodeId pageOf(const Work& work, const WNodeHandle& handle) {
  if (handle == WNodeHandle()) return work.version().data().activePage;
  const Node* page = work.find(handle);
  return page && page->treeNodeType == TreeNodeType::page ? page->id : noNode;
}

// Counted from 1. A page that is not in the list gives the number of pages plus 1, so callers make
// sure beforehand that it is there.
int indexOf(const Version& version, NodeId page) {
  const auto pages = version.pages();
  return int(std::ranges::find(pages, page, &Node::id) - pages.begin()) + 1;
}

// The master page is added by hand and comes first, so that setUpPages reaches it along with the
// others.
std::vector<NodeId> allPages(const Version& version) {
  std::vector<NodeId> ids = {masterPage};
  for (const Node* page : version.pages()) ids.push_back(page->id);
  return ids;
}

}  // namespace

Result createPages(Work& work, IDrawPageCreateData& data) {
  const auto pages = work.version().pages();
  if (data.count < 1 || data.page < 1 || data.page > int(pages.size()))
    return refused(texts::operationNoPage);
  // Subtracting on the right keeps a huge count from overflowing, which adding it to the number of
  // pages could do.
  if (data.count > mostPages - int(pages.size())) return refused(texts::operationTooManyPages);
  PageData page = work.version().data().newPage;
  // Zero for both sides means the size set for new pages; zero for just one goes on to the check
  // and is refused.
  if (data.width != 0 || data.height != 0) {
    if (!isPageSize(data.width, data.height)) return refused(texts::operationPageSize);
    // Compared before the new sides are assigned, since afterwards they would always be equal.
    page.hasOwnSize = data.width != page.width || data.height != page.height;
    page.width = data.width;
    page.height = data.height;
    page.paperType = data.paperType;
  }
  // An index from 0 of the page that will follow the new ones. With page 3, before gives 2, the
  // third page itself, and behind gives 3, the fourth. Behind the last page there is none, and
  // addPage gets a null pointer.
  const std::size_t next = data.isBefore ? data.page - 1 : data.page;
  const NodeId before = next < pages.size() ? pages[next]->id : noNode;
  std::vector<NodeId> made;
  for (int i = 0; i < data.count; ++i) {
    // The page that follows is kept as an id and looked up anew in each round, so no node pointer
    // is held while the draft changes.
    made.push_back(addPage(work.draft, page, before == noNode ? nullptr : &work.node(before)));
  }
  // Has to be noted before the active page is switched below.
  data.previousActivePage = work.document.handle(work.version().data().activePage);
  data.pages = work.document.handles(made);
  if (data.goesThere) work.draft.data().activePage = made.front();
  return {};
}

Result deletePages(Work& work, IDrawPageDeleteData& data) {
  const auto pages = work.version().pages();
  // With isLast, page 5 and count 2 give first = 4, so pages 4 and 5 go.
  const int first = data.isLast ? data.page - data.count + 1 : data.page;
  if (data.count < 1 || first < 1 || data.count > int(pages.size()) - first + 1) {
    return refused(texts::operationNoPage);
  }
  // One page has to remain; the choice of a neighbour below relies on it too.
  if (data.count == int(pages.size())) return refused(texts::operationLastPage);
  const NodeId active = work.version().data().activePage;
  const int behind = first - 1 + data.count;
  // The page behind the deleted ones, else the one in front. Deleting 4 and 5 of 5 gives behind =
  // 5, which is past the end, so pages[2], the third page, is taken. In that case first is at
  // least 2, because not all pages go.
  const Node* neighbour = behind < int(pages.size()) ? pages[behind] : pages[first - 2];
  const NodeId next = neighbour->id;
  // All ids are gathered before the first removal, so the node pointers in `pages` are not used
  // after it.
  std::vector<NodeId> gone;
  for (int i = 0; i < data.count; ++i) gone.push_back(pages[first - 1 + i]->id);
  for (const NodeId page : gone) work.draft.remove(page);
  // The active page changes only if it was among those removed.
  if (!work.draft.find(active)) work.draft.data().activePage = next;
  return {};
}

Result movePage(Work& work, IDrawPageMoveData& data) {
  const NodeId page = pageOf(work, data.page);
  const NodeId destination = pageOf(work, data.destination);
  if (page == noNode || destination == noNode || page == masterPage || destination == masterPage) {
    return refused(texts::operationNoPage);
  }
  // Taken before the move, and newIndex after it. Page 1 of 4 moved behind page 3 gives 1 and 3.
  data.oldIndex = indexOf(work.version(), page);
  // The first page is the frontmost child.
  const Node& beside = work.node(destination);
  work.draft.move(page,
                  data.isBefore ? Spot::directlyInFrontOf(beside) : Spot::directlyBehind(beside));
  data.newIndex = indexOf(work.version(), page);
  return {};
}

Result setUpPages(Work& work, IDrawPageSetupData& data) {
  // Checked even when changesSize is false, so the data needs a valid size in any case.
  if (!isPageSize(data.width, data.height)) return refused(texts::operationPageSize);
  const auto background = std::make_shared<PageBackground>(data.background);
  const auto resize = [&](PageData& page) {
    page.width = data.width;
    page.height = data.height;
    page.paperType = data.paperType;
  };
  if (data.forCurrentPage) {
    changePage(work, work.version().data().activePage, [&](PageData& page) {
      if (data.changesSize) resize(page);
      // A page that had its own size keeps that mark when only the background changes.
      page.hasOwnSize = page.hasOwnSize || data.changesSize;
      if (data.changesBackground) page.background = background;
    });
  } else {
    // Pages made later start from this copy, so it takes the new size as well.
    PageData page = work.version().data().newPage;
    if (data.changesSize) resize(page);
    const NodeId active = work.version().data().activePage;
    // What lies on one sheet, or side by side, has to be of one size.
    const bool areAlike = data.layout != 1 || data.hasFacingPages || data.paperType == labelPaper;
    setNewPage(work.draft, page);
    for (const NodeId id : allPages(work.version())) {
      changePage(work, id, [&](PageData& each) {
        // The user expects the size on the page that he looks at, whatever it had.
        if ((id == active || areAlike) && data.changesSize) each.hasOwnSize = false;
        // Pages with their own size are passed over, unless the line above has just cleared the
        // mark, as it does for the active page or when all must be alike.
        if (!each.hasOwnSize && data.changesSize) resize(each);
        // For the whole document the background goes to the master page alone; those of the other
        // pages stay as they are.
        if (id == masterPage && data.changesBackground) each.background = background;
      });
    }
  }
  WPrefsDoc& preferences = work.draft.preferences();
  // If the layout is refused, the bleed is not tried. The remaining preferences are set either
  // way, and the refusal is reported at the end.
  const bool isTaken = preferences.SetPageLayout(data.layout) && preferences.SetBleed(data.bleed);
  preferences.SetPageBorderVisible(data.isBorderVisible);
  preferences.SetFacingPages(data.hasFacingPages);
  preferences.SetLeftPageFirst(data.isLeftPageFirst);
  preferences.SetXRulerUnits(data.horizontalUnits);
  preferences.SetYRulerUnits(data.verticalUnits);
  preferences.SetPrintAndExportPageBackground(data.printsBackground);
  return isTaken ? Result() : refused(texts::operationOutOfRange);
}

Result resizePage(Work& work, IDrawPageSizeData& data) {
  const NodeId page = pageOf(work, data.page);
  if (page == noNode) return refused(texts::operationNoPage);
  if (!isPageSize(data.width, data.height)) return refused(texts::operationPageSize);
  changePage(work, page, [&](PageData& each) {
    each.width = data.width;
    each.height = data.height;
    each.paperType = data.paperType;
    // Keeps a later setUpPages from resizing this page, unless it is active then or all pages must
    // be alike.
    each.hasOwnSize = true;
  });
  return {};
}

Result turnPage(Work& work, IDrawPageOrientationData& data) {
  const NodeId page = pageOf(work, data.page);
  if (page == noNode) return refused(texts::operationNoPage);
  const PageData& now = *work.node(page).details->page;
  // A page that already lies as asked is left untouched and gets no mark of its own size. A square
  // one counts as upright.
  if ((now.width > now.height) == data.isLandscape) return {};
  changePage(work, page, [](PageData& each) {
    std::swap(each.width, each.height);
    each.hasOwnSize = true;
  });
  return {};
}

Result cleanUpDesktop(Work& work, IDrawPageCleanupDesktopData& data) {
  const NodeId next = pageOf(work, data.page);
  if (next == noNode) return refused(texts::operationNoPage);
  // Without a page the active one is tidied.
  if (data.page == WNodeHandle()) sortDesktop(work.draft, next);
  // Without a page this writes back the page that was active already.
  work.draft.data().activePage = next;
  return {};
}

Result setFacingPages(Work& work, IDrawPageFacingData& data) {
  work.draft.preferences().SetFacingPages(data.hasFacingPages);
  work.draft.preferences().SetLeftPageFirst(data.isLeftPageFirst);
  return {};
}

Result setNudge(Work& work, NUDGETRANS& data) {
  WPrefsDoc& preferences = work.draft.preferences();
  preferences.SetDupOffsetX(data.duplicateOffset.x);
  preferences.SetDupOffsetY(data.duplicateOffset.y);
  // Stops at the first value that is refused, so the ones after it keep their old settings.
  const bool isTaken = preferences.SetNudgeOffset(data.distance) &&
                       preferences.SetSuperNudgeMultiple(data.superMultiple) &&
                       preferences.SetMicroNudgeDivisor(data.microDivisor);
  preferences.SetNudgeAndDuplicateUnits(data.units);
  preferences.SetNudgeSameUnits(data.isSameUnits);
  return isTaken ? Result() : refused(texts::operationOutOfRange);
}

}  // namespace document::operations
