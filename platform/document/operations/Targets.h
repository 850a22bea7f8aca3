// What operations on objects work on: copies of them instead, or all that moves with them.
#pragma once

#include <unordered_map>

#include "com/Turn.h"
#include "document/EffectGroups.h"
#include "document/LinkPlaces.h"
#include "document/Reach.h"
#include "document/Stacking.h"
#include "document/TransactionTable.h"
#include "document/ZAdadTransDoc.h"

namespace document::operations {

/// Who copies objects gets the copies of those, in their order. The user goes on with all that
/// comes of his selection, as he may want to move or delete it: `all` are the originals of that.
inline std::vector<NodeId> copiesMeant(const Work& work, const std::vector<NodeId>& all,
                                       const std::vector<NodeId>& originals,
                                       const std::vector<NodeId>& copies) {
  std::unordered_map<NodeId, NodeId> copyOf;
  for (std::size_t i = 0; i < copies.size(); ++i) copyOf.emplace(originals[i], copies[i]);
  const bool isUsers = work.isOnSelection && !com::MacrosTurn::now();
  std::vector<NodeId> result;
  for (const NodeId id : isUsers ? all : work.given)
    if (const auto copy = copyOf.find(id); copy != copyOf.end()) result.push_back(copy->second);
  return result;
}

/// Right behind all of the originals that lie beside them, which are told from the back.
inline void layCopiesBehind(Draft& draft, const std::vector<NodeId>& originals,
                            const std::vector<NodeId>& copies) {
  std::unordered_map<NodeId, std::vector<NodeId>> beside;
  for (const NodeId copy : copies) beside[draft.find(copy)->parent].push_back(copy);
  for (const NodeId original : originals)
    if (const auto those = beside.extract(draft.find(original)->parent))
      layBehind(draft, original, those.mapped());
}

/// What gets another place with the nodes of an operation.
inline std::vector<NodeId> nodesPlaced(const Work& work) {
  std::vector<NodeId> all = withPartners(work.version(), work.nodes, Partners::places);
  // Few objects have company.
  return all.size() == work.nodes.size()
             ? all
             : nodesMeant(work.version(), all, work.bars, Partners::none);
}

/// What gets another place: the objects, or copies of them. Like duplicates, copies have the
/// effects of their originals; these follow what they were made of.
template <class Data>
std::vector<NodeId> targets(Work& work, Data& data, bool isBehind = false) {
  if (!data.leavesOriginals) return nodesPlaced(work);
  const auto originals = inStackingOrder(
      work.version(),
      nodesMeant(work.version(), work.nodes, {}, work.partnersOf(Partners::copies)));
  auto copies = work.draft.copy(
      originals, [](const Node& original) { return Spot::frontOf(original.parent); });
  if (isBehind) layCopiesBehind(work.draft, originals, copies);
  forgetBookmarks(work.draft, copies);
  work.result = copiesMeant(work, originals, originals, copies);
  data.copies = work.document.handles(*work.result);
  std::erase_if(copies, [&](NodeId copy) { return isEffectGroup(work.node(copy)); });
  return copies;
}

}  // namespace document::operations
