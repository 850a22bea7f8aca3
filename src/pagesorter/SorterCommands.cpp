/*
 * Joins each command of the page sorter with a test and an action, both of which get the chosen
 * pages. The test has to pass before the action runs, since the actions read front() or back() of
 * the chosen pages. Insertions go through insert() and answer the new pages; deleting, turning and
 * resizing go through changeEach(), which makes one step of all changes and answers no pages. Page
 * numbers count from 1 and are worked out by numbersOf() from the order that the document has at
 * that moment.
 */
#include "module/pagesorter/SorterCommands.h"

#include <algorithm>

#include "application/Desktop.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "document/PageTree.h"
#include "document/PaperTypes.h"
#include "document/operations/Pages.h"
#include "module/docview/PageDialogs.h"

#include "names/commands.h"
#include "tools/base/Creation.h"

namespace {

using document::Nodes;

// The page must still be in the document, as the result of find() is used directly. Callers read
// what they need from the answer before they change anything.
const document::PageData& dataOf(const WVGDoc& document, const WNodeHandle& page) {
  return *document.version().find(page.GetStaticID())->details->page;
}

/// Counted from 1, in their order.
std::vector<int> numbersOf(const WVGDoc& document, const Nodes& chosen) {
  // Each page gets its number, which becomes 0 if it is not chosen; the zeros stay until the end
  // because size() does the counting. With pages A, B, C and a choice of C, A this gives 1, 0, 3
  // and then 1, 3.
  std::vector<int> numbers;
  for (const document::Node* page : document.version().pages()) {
    numbers.push_back(int(numbers.size()) + 1);
    if (std::ranges::count(chosen, document.handle(*page)) == 0) numbers.back() = 0;
  }
  std::erase(numbers, 0);
  return numbers;
}

int pageCount(const WVGDoc& document) {
  return int(document.version().pages().size());
}

/// Those that share a sheet have one size.
bool canDiffer(const WVGDoc& document, const Nodes& chosen) {
  return !chosen.empty() && areSheetsWhole(document.version().preferences());
}

bool hasRoom(const WVGDoc& document, const Nodes& chosen) {
  return !chosen.empty() && pageCount(document) < document::mostPages;
}

Nodes insert(WVGDoc& document, int beside, bool isBefore, std::size_t count) {
  // Near the limit fewer pages are made than were asked for: with 3 places left and 5 pages
  // chosen, 3 are made.
  const int most = document::mostPages - pageCount(document);
  const auto made = LogPageCreate(document, {.count = std::min(int(count), most),
                                             .isBefore = isBefore,
                                             .page = beside,
                                             .goesThere = false});
  tools::report(made.result());
  return made ? *made : Nodes();
}

/// Beside the one that was chosen last, or clicked for the menu.
template <bool isBefore>
Nodes insertOne(WVGDoc& document, const Nodes& chosen) {
  return insert(document, numbersOf(document, {chosen.back()}).front(), isBefore, 1);
}

/// As many as are chosen.
template <bool isBefore>
Nodes insertAsMany(WVGDoc& document, const Nodes& chosen) {
  const std::vector<int> numbers = numbersOf(document, chosen);
  return insert(document, isBefore ? numbers.front() : numbers.back(), isBefore, chosen.size());
}

/// All or none of them, as one step.
template <class Change>
Nodes changeEach(WVGDoc& document, const Nodes& pages, Change&& change) {
  tools::report(document::allOrNothing(document, [&] {
    Result result;
    for (const WNodeHandle& page : pages) {
      // Once a change has failed the remaining ones are skipped, and that failure is what
      // allOrNothing() gets.
      if (result) result = change(page);
    }
    return result;
  }));
  return {};
}

Nodes remove(WVGDoc& document, const Nodes& chosen) {
  return changeEach(document, chosen, [&](const WNodeHandle& page) {
    // Looked up anew for each page, since a deletion moves the later ones up: once page 2 is gone,
    // the former page 3 has number 2.
    return LogPageDelete(document, numbersOf(document, {page}).front());
  });
}

/// The first one tells which way.
Nodes turn(WVGDoc& document, const Nodes& chosen) {
  const document::PageData& first = dataOf(document, chosen.front());
  // One direction for all, so a mixed choice ends up alike: landscape if the first page is
  // upright, otherwise not, which includes a square one.
  const bool isLandscape = first.width < first.height;
  return changeEach(document, chosen, [&](const WNodeHandle& page) {
    return LogPageOrientation(document, isLandscape, page);
  });
}

Nodes resize(WVGDoc& document, const Nodes& chosen) {
  const document::PageData& first = dataOf(document, chosen.front());
  WResizePageDialog dialog(first.width, first.height);
  if (dialog.DoModal() != IDOK) return {};
  // A size that belongs to no known paper is passed on with the number 0.
  const document::PaperType* const paper = document::paperOfSize(dialog.width, dialog.height);
  return changeEach(document, chosen, [&](const WNodeHandle& page) {
    return LogPageSize(document, dialog.width, dialog.height, paper ? paper->number : 0, page);
  });
}

constexpr SorterCommand commands[] = {
    {cmd::insertPageBefore, &hasRoom, &insertOne<true>},
    {cmd::insertPageAfter, &hasRoom, &insertOne<false>},
    {cmd::insertPagesBeforeThese, &hasRoom, &insertAsMany<true>},
    {cmd::insertPagesAfterThese, &hasRoom, &insertAsMany<false>},
    {cmd::deletePage,
     [](const WVGDoc& document, const Nodes& chosen) {
       // At least one page has to remain.
       return !chosen.empty() && int(chosen.size()) < pageCount(document);
     },
     &remove},
    {cmd::switchPageOrientation, &canDiffer, &turn},
    {cmd::resizePage, &canDiffer, &resize},
};

}  // namespace

const SorterCommand* sorterCommand(UINT command) {
  const auto found = std::ranges::find(commands, command, &SorterCommand::command);
  return found == std::end(commands) ? nullptr : &*found;
}
