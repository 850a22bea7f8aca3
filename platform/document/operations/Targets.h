// What operations that can leave the originals alone work on.
#pragma once

#include "document/TransactionTable.h"
#include "document/ZAdadTransDoc.h"

namespace document::operations {

/// What is to be transformed: the objects, or copies of them.
template <class Data>
std::vector<NodeId> targets(Work& work, Data& data) {
  if (!data.leavesOriginals) return work.nodes;
  auto copies = work.draft.copy(
      work.stacked(), [](const Node& original) { return Spot::frontOf(original.parent); });
  data.copies = work.document.handles(copies);
  work.result = copies;
  return copies;
}

}  // namespace document::operations
