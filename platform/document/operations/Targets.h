// What operations that can leave the originals alone work on.
#pragma once

#include <set>

#include "com/Turn.h"
#include "document/EffectGroups.h"
#include "document/LinkPlaces.h"
#include "document/Reach.h"
#include "document/Stacking.h"
#include "document/TextShapes.h"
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

/// Words stand where the shape is that they fill: who moves, turns, stretches or copies them
/// alone means both. noNode where there is none that has to be taken along.
inline NodeId shapeMeant(const Work& work, NodeId id) {
  const Node* const shape = work.draft.find(shapeFilledBy(work.node(id)));
  const bool isMeant = shape && !work.isMoving(*shape) && isFree(work.version(), *shape, toMove);
  return isMeant ? shape->id : noNode;
}

inline std::vector<NodeId> withShapesMeant(const Work& work) {
  std::vector<NodeId> nodes = work.nodes;
  std::set<NodeId> shapes;
  for (const NodeId id : nodes) shapes.insert(shapeMeant(work, id));
  shapes.erase(noNode);
  nodes.insert(nodes.end(), shapes.begin(), shapes.end());
  return nodes;
}

/// Macros that list the objects to copy may go through the shapes as well.
inline std::vector<NodeId> nodesToCopy(const Work& work) {
  return work.isOnSelection ? withShapesMeant(work) : work.nodes;
}

/// What is to be transformed: the objects, or copies of them. Like duplicates, copies have the
/// effects of their originals; these follow what they were made of.
template <class Data>
std::vector<NodeId> targets(Work& work, Data& data) {
  if (!data.leavesOriginals) return work.nodes;
  const auto originals = inStackingOrder(
      work.version(), nodesMeant(work.version(), nodesToCopy(work), {}, Partners::together));
  auto copies = work.draft.copy(
      originals, [](const Node& original) { return Spot::frontOf(original.parent); });
  forgetBookmarks(work.draft, copies);
  work.result = copiesMeant(work, originals, originals, copies);
  data.copies = work.document.handles(*work.result);
  std::erase_if(copies, [&](NodeId copy) { return isEffectGroup(work.node(copy)); });
  return copies;
}

/// They follow a shape that is moved.
inline NodeId movedFor(const Work& work, NodeId id) {
  const NodeId shape = shapeMeant(work, id);
  return shape == noNode ? id : shape;
}

/// The targets, and the shapes of the words among them.
template <class Data>
std::vector<NodeId> targetsWithShapes(Work& work, Data& data) {
  return data.leavesOriginals ? targets(work, data) : withShapesMeant(work);
}

}  // namespace document::operations
