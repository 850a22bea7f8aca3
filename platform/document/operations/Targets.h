// What operations on objects work on: copies of them instead, or the shapes of words as well.
#pragma once

#include <set>
#include <unordered_set>

#include "com/Turn.h"
#include "document/EffectGroups.h"
#include "document/LinkPlaces.h"
#include "document/Pick.h"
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

/// Words stand where the shape is that they fill: who moves, turns, copies or puts back them alone
/// means both, and so does who has chosen their shadow. Null where no shape goes along.
inline const Node* shapeAlongWith(const Version& version, NodeId words) {
  const Node* const shape = version.find(shapeFilledBy(sourceOf(version, *version.find(words))));
  return shape && isFree(version, *shape, toMove) ? shape : nullptr;
}

/// Those that go along with the words among some objects, but for what lies among these itself.
inline std::vector<NodeId> shapesAlongWith(const Version& version,
                                           const std::vector<NodeId>& objects) {
  std::set<NodeId> shapes;
  for (const NodeId id : objects)
    if (const Node* const shape = shapeAlongWith(version, id)) shapes.insert(shape->id);
  if (shapes.empty()) return {};
  const std::unordered_set<NodeId> given(objects.begin(), objects.end());
  std::erase_if(shapes, [&](NodeId id) {
    const Node* around = version.find(id);
    while (around && !given.contains(around->id)) around = version.parent(*around);
    return around != nullptr;
  });
  return {shapes.begin(), shapes.end()};
}

inline std::vector<NodeId> withShapes(const Version& version, std::vector<NodeId> objects) {
  const std::vector<NodeId> shapes = shapesAlongWith(version, objects);
  objects.insert(objects.end(), shapes.begin(), shapes.end());
  return objects;
}

/// The other way round: a shape is taken to the front or copied with the words that fill it beside
/// it, or on a layer that is named. Elsewhere they follow it by themselves.
inline std::vector<NodeId> withWords(const Version& version, std::vector<NodeId> objects,
                                     NodeId layer = noNode) {
  std::unordered_set<NodeId> known;
  for (std::size_t i = 0, count = objects.size(); i < count; ++i) {
    const Node& shape = sourceOf(version, *version.find(objects[i]));
    if (!shape.details) continue;
    for (const NodeId follower : shape.details->links.followers) {
      const Node& words = *version.find(follower);
      if (shapeFilledBy(words) != shape.id ||
          words.parent != (layer == noNode ? shape.parent : layer))
        continue;
      // Few shapes have any.
      if (known.empty()) known.insert(objects.begin(), objects.end());
      if (known.insert(follower).second) objects.push_back(follower);
    }
  }
  return objects;
}

/// What goes to another place as one: words and the shapes that they fill, whichever was chosen.
inline std::vector<NodeId> withWordsAndShapes(const Version& version, std::vector<NodeId> objects) {
  return withWords(version, withShapes(version, std::move(objects)));
}

/// The same for the nodes of an operation, with all effects on them.
inline std::vector<NodeId> nodesTogether(const Work& work, Partners partners = Partners::together) {
  std::vector<NodeId> whole = withWordsAndShapes(work.version(), work.nodes);
  const bool areGiven = partners == Partners::controls && whole.size() == work.nodes.size();
  return areGiven ? whole : nodesMeant(work.version(), whole, work.bars, partners);
}

/// Macros that list the objects to copy may go through shapes and words as well.
inline std::vector<NodeId> nodesToCopy(const Work& work) {
  return work.isOnSelection ? withWordsAndShapes(work.version(), work.nodes) : work.nodes;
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

/// What is to be transformed: the objects, or copies of them. Like duplicates, copies have the
/// effects of their originals; these follow what they were made of.
template <class Data>
std::vector<NodeId> targets(Work& work, Data& data, bool isBehind = false) {
  if (!data.leavesOriginals) return work.nodes;
  const auto originals = inStackingOrder(
      work.version(), nodesMeant(work.version(), nodesToCopy(work), {}, Partners::together));
  auto copies = work.draft.copy(
      originals, [](const Node& original) { return Spot::frontOf(original.parent); });
  if (isBehind) layCopiesBehind(work.draft, originals, copies);
  forgetBookmarks(work.draft, copies);
  work.result = copiesMeant(work, originals, originals, copies);
  data.copies = work.document.handles(*work.result);
  std::erase_if(copies, [&](NodeId copy) { return isEffectGroup(work.node(copy)); });
  return copies;
}

/// The targets, and the shapes of the words among them.
template <class Data>
std::vector<NodeId> targetsWithShapes(Work& work, Data& data, bool isBehind = false) {
  return data.leavesOriginals ? targets(work, data, isBehind)
                              : withShapes(work.version(), work.nodes);
}

/// The same for what turns, or comes onto a plane: words do that with their shape, also when it was
/// chosen alone. Wider or mirrored, it has them as they were.
template <class Data>
std::vector<NodeId> targetsWithWords(Work& work, Data& data) {
  return data.leavesOriginals ? targets(work, data) : nodesTogether(work, Partners::controls);
}

}  // namespace document::operations
