#include "module/pagesorter/PageOrder.h"

#include <algorithm>
#include <functional>
#include <numeric>
#include <optional>

#include "document/OneStep.h"
#include "document/operations/Pages.h"
#include "module/docview/PageCopy.h"
#include "module/docview/WVGDoc.h"

namespace {

int indexOf(const WVGDoc& document, const WNodeHandle& page) {
  const std::vector<const document::Node*> pages = document.version().pages();
  return int(std::ranges::find(pages, page.GetStaticID(), &document::Node::id) - pages.begin());
}

/// However they were chosen, they keep their order. Each comes directly beside the page at the gap,
/// so behind it the last one is first.
Result putEach(
    WVGDoc& document, const std::vector<WNodeHandle>& chosen, const PageGrid::Gap& gap,
    const std::function<Result(const WNodeHandle& page, const WNodeHandle& beside)>& put) {
  std::vector<WNodeHandle> pages;
  for (const document::Node* const page : document.version().pages())
    if (std::ranges::count(chosen, document.handle(*page)) > 0)
      pages.push_back(document.handle(*page));
  const WNodeHandle beside = document.handle(*document.version().pages()[gap.page]);
  if (!gap.isBefore) std::ranges::reverse(pages);
  return document::allOrNothing(document, [&] {
    Result result;
    for (const WNodeHandle& page : pages) {
      if (result) result = put(page, beside);
    }
    return result;
  });
}

/// The same gap, as one beside a page that stays; none when all are moved.
std::optional<PageGrid::Gap> gapAmongOthers(int count, const std::vector<int>& moved,
                                            const PageGrid::Gap& gap) {
  const auto stays = [&](int page) { return std::ranges::count(moved, page) == 0; };
  const int next = gap.isBefore ? gap.page : gap.page + 1;
  for (int page = next - 1; page >= 0; --page)
    if (stays(page)) return PageGrid::Gap{page, false};
  for (int page = next; page < count; ++page)
    if (stays(page)) return PageGrid::Gap{page, true};
  return std::nullopt;
}

}  // namespace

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
  if (std::ranges::is_sorted(orderAfter(count, moved, gap))) return {};
  const PageGrid::Gap place = *gapAmongOthers(count, moved, gap);
  return putEach(document, pages, place, [&](const WNodeHandle& page, const WNodeHandle& beside) {
    return LogPageMove(document, page, beside, place.isBefore);
  });
}

Outcome<document::Nodes> copyPages(WVGDoc& document, const std::vector<WNodeHandle>& pages,
                                   const PageGrid::Gap& gap) {
  document::Nodes made;
  const auto copy = [&](const WNodeHandle& page, const WNodeHandle& beside) {
    const auto copied =
        CopyPageToNewPage(document, page, indexOf(document, beside) + 1, gap.isBefore, false);
    if (copied) made.push_back(*copied);
    return copied.result();
  };
  const Result done = putEach(document, pages, gap, copy);
  if (!done) return done;
  if (!gap.isBefore) std::ranges::reverse(made);
  return made;
}
