#include "module/pagesorter/PageOrder.h"

#include <algorithm>
#include <functional>
#include <numeric>

#include "document/OneStep.h"
#include "document/operations/Pages.h"
#include "module/docview/PageCopy.h"
#include "module/docview/WVGDoc.h"

namespace {

int indexOf(const WVGDoc& document, const WNodeHandle& page) {
  const std::vector<const document::Node*> pages = document.version().pages();
  return int(std::ranges::find(pages, page.GetStaticID(), &document::Node::id) - pages.begin());
}

/// Each comes directly beside the page at the gap, so behind it the last one is first.
Result putEach(
    WVGDoc& document, std::vector<WNodeHandle> pages, const PageGrid::Gap& gap,
    const std::function<Result(const WNodeHandle& page, const WNodeHandle& beside)>& put) {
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

}  // namespace

std::vector<int> orderAfter(int count, const std::vector<int>& moved, const PageGrid::Gap& gap) {
  std::vector<int> order(count);
  std::iota(order.begin(), order.end(), 0);
  std::vector<int> put = moved;
  std::erase(put, gap.page);
  std::erase_if(order, [&](int page) { return std::ranges::count(put, page) > 0; });
  const auto beside = std::ranges::find(order, gap.page);
  if (beside != order.end()) {
    order.insert(gap.isBefore ? beside : std::next(beside), put.begin(), put.end());
  }
  return order;
}

Result movePages(WVGDoc& document, const std::vector<WNodeHandle>& pages,
                 const PageGrid::Gap& gap) {
  std::vector<int> moved;
  for (const WNodeHandle& page : pages) moved.push_back(indexOf(document, page));
  const int count = int(document.version().pages().size());
  if (std::ranges::is_sorted(orderAfter(count, moved, gap))) return {};
  return putEach(document, pages, gap, [&](const WNodeHandle& page, const WNodeHandle& beside) {
    return page == beside ? Result() : LogPageMove(document, page, beside, gap.isBefore);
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
