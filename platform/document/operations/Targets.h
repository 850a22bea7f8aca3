// What operations that can leave the originals alone work on.
#pragma once

#include "document/EffectGroups.h"
#include "document/NumberedProperties.h"
#include "document/Stacking.h"
#include "document/TransactionTable.h"
#include "document/ZAdadTransDoc.h"

namespace document::operations {

/// A bookmark leads to one object.
inline void forgetAnchorName(Draft& draft, NodeId copy) {
  const Node& node = *draft.find(copy);
  if (!node.details || !node.details->properties.contains(anchorNameProperty)) return;
  draft.changeDetails(copy, [](Details& details) { details.properties.erase(anchorNameProperty); });
}

/// What is to be transformed: the objects, or copies of them. Like duplicates, copies have the
/// effects of their originals; these follow what they were made of.
template <class Data>
std::vector<NodeId> targets(Work& work, Data& data) {
  if (!data.leavesOriginals) return work.nodes;
  const auto all = withPartners(work.version(), work.nodes, Partners::together);
  auto copies = work.draft.copy(inStackingOrder(work.version(), all), [](const Node& original) {
    return Spot::frontOf(original.parent);
  });
  for (const NodeId copy : copies) forgetAnchorName(work.draft, copy);
  data.copies = work.document.handles(copies);
  work.result = copies;
  std::erase_if(copies, [&](NodeId copy) { return isEffectGroup(work.node(copy)); });
  return copies;
}

}  // namespace document::operations
