/*
 * Moves or copies chosen pages to a gap in the page grid. orderAfter works on bare indexes and
 * changes no document; movePages uses it to see whether anything would change, then moves the
 * pages one by one. Both turn the gap into one beside a page that stays, since a moved page can't
 * serve as a landmark.
 */
#include "module/pagesorter/PageOrder.h"

#include <algorithm>
#include <numeric>
#include <optional>

#include "document/OneStep.h"
#include "document/operations/Pages.h"
#include "module/docview/PageCopy.h"
#include "module/docview/WVGDoc.h"

namespace {

int indexOf(const WVGDoc& document, const WNodeHandle& page) {
  const std::vector<const document::Node*> pages = document.version().pages();
  // A page that is not in the document gives the number of pages, one past the last index.
  return int(std::ranges::find(pages, page.GetStaticID(), &document::Node::id) - pages.begin());
}

/// However they were chosen.
document::Nodes inTheirOrder(const WVGDoc& document, const document::Nodes& chosen) {
  document::Nodes pages;
  for (const document::Node* const page : document.version().pages())
    if (std::ranges::count(chosen, document.handle(*page)) > 0)
      pages.push_back(document.handle(*page));
  return pages;
}

/// The same gap, as one beside a page that stays; none when all are moved.
std::optional<PageGrid::Gap> gapAmongOthers(int count, const std::vector<int>& moved,
                                            const PageGrid::Gap& gap) {
  const auto stays = [&](int page) { return std::ranges::count(moved, page) == 0; };
  // The index just behind the gap: {2, true} gives 2 and {2, false} gives 3. The search goes back
  // from there first, then forward.
  const int next = gap.isBefore ? gap.page : gap.page + 1;
  for (int page = next - 1; page >= 0; --page)
    if (stays(page)) return PageGrid::Gap{page, false};
  for (int page = next; page < count; ++page)
    if (stays(page)) return PageGrid::Gap{page, true};
  return std::nullopt;
}

}  // namespace

// With 5 pages, moved {3, 1} and gap {4, true}, page 2 is the nearest that stays. Without the
// moved ones the order is 0 2 4, and behind 2 come 1 and 3: 0 2 1 3 4.
std::vector<int> orderAfter(int count, std::vector<int> moved, const PageGrid::Gap& gap) {
  std::ranges::sort(moved);
  std::vector<int> order(count);
  std::iota(order.begin(), order.end(), 0);
  const auto place = gapAmongOthers(count, moved, gap);
  if (!place) return order;
  std::erase_if(order, [&](int page) { return std::ranges::count(moved, page) > 0; });
  const auto beside = std::ranges::find(order, place->page);
  order.insert(place->isBefore ? beside : std::next(beside), moved.begin(), moved.end());
  return order;
}

Result movePages(WVGDoc& document, const std::vector<WNodeHandle>& pages,
                 const PageGrid::Gap& gap) {
  std::vector<int> moved;
  for (const WNodeHandle& page : pages) moved.push_back(indexOf(document, page));
  const int count = int(document.version().pages().size());
  // A sorted order means that nothing would move, so no step is made. This also covers the case
  // that all pages are moved, and so the gap below always has a value.
  if (std::ranges::is_sorted(orderAfter(count, moved, gap))) return {};
  const PageGrid::Gap place = *gapAmongOthers(count, moved, gap);
  document::Nodes inOrder = inTheirOrder(document, pages);
  // A handle rather than an index, because indexes shift with each move.
  const WNodeHandle beside = document.handle(*document.version().pages()[place.page]);
  // Each comes directly beside that page, so behind it the last one is first.
  if (!place.isBefore) std::ranges::reverse(inOrder);
  return document::allOrNothing(document, [&] {
    Result result;
    for (const WNodeHandle& page : inOrder) {
      // After the first failure the remaining pages are skipped and the failed result goes to
      // allOrNothing.
      if (result) result = LogPageMove(document, page, beside, place.isBefore);
    }
    return result;
  });
}

Outcome<document::Nodes> copyPages(WVGDoc& document, const std::vector<WNodeHandle>& pages,
                                   const PageGrid::Gap& gap) {
  // Originals stay where they are, so the gap is used as it is. Page numbers count from 1 here:
  // {0, true} becomes page 1, before.
  return CopyPagesToNewPages(document, inTheirOrder(document, pages), gap.page + 1, gap.isBefore,
                             false);
}
