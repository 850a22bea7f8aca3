#include "document/ZAdadTransDoc.h"
#include "document/operations/Operations.h"

namespace document::operations {

Result nothingMore(Work&) {
  return {};
}

Result deleteObjects(Work& work) {
  for (const NodeId id : work.nodes) work.draft.remove(id);
  return {};
}

Result duplicate(Work& work, IDrawDuplicateData& data) {
  std::vector<NodeId> copies;
  copies.reserve(work.nodes.size());
  for (const NodeId id : work.nodes) {
    const NodeId copy = work.draft.copy(id, Spot::frontOf(work.node(id).parent));
    work.draft.shift(copy, data.offset.x, data.offset.y);
    copies.push_back(copy);
  }
  data.duplicates = work.document.handles(copies);
  work.result = std::move(copies);
  return {};
}

}  // namespace document::operations
