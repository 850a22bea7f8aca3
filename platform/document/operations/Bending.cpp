/*
 * Finds the objects that an effect can bend, and adds, replaces or removes bends on them. Groups
 * are looked into for their members, and each object is handled by itself. changeBends lets its
 * caller make the effect, given the one that is there, and both operations refuse when no object
 * was changed.
 */
#include "document/operations/Bending.h"

#include <algorithm>

#include "document/Reach.h"
#include "document/TransactionTable.h"
#include "document/operations/shapes/PagePaths.h"
#include "names/texts/operations.h"

namespace document {

bool isBentBy(const Version& version, const Node& node, EffectKind kind) {
  if (lastBend(node, kind)) return true;
  bool isBent = false;
  if (node.treeNodeType == TreeNodeType::group) {
    version.forEachChild(
        node, [&](const Node& child) { isBent = isBent || isBentBy(version, child, kind); });
  }
  return isBent;
}

// The first object with any bend decides. If its last bend is of another kind, or its place cannot
// be inverted, the answer is nothing and later objects are not asked.
std::optional<Matrix> placeOfBend(const Version& version, const Node& node, EffectKind kind) {
  for (const NodeId id : objectsMeant(version, {node.id}, {})) {
    const Node& object = *version.find(id);
    if (!object.details || !object.details->bends) continue;
    const Bend& last = object.details->bends->all.back();
    const Matrix place = placeOf(object, last);
    return last.effect->kind() == kind && place.isInvertible() ? std::optional(place)
                                                               : std::nullopt;
  }
  return std::nullopt;
}

namespace operations {

std::vector<NodeId> bendable(const Version& version, const std::vector<NodeId>& nodes) {
  std::vector<NodeId> objects = objectsMeant(version, nodes, toChange);
  std::erase_if(objects, [&](NodeId id) {
    const Node& node = *version.find(id);
    return !canBend(node) || !canBeShaped(version, node);
  });
  return objects;
}

Rect boxAround(const Version& version, const std::vector<NodeId>& objects) {
  Rect box;
  for (const NodeId id : objects) box.include(version.box(*version.find(id)));
  return box;
}

Result changeBends(Work& work, EffectKind kind, const std::function<EffectPtr(const Effect*)>& next,
                   bool isNew, double tolerance, TextId refusal) {
  bool isDone = false;
  for (const NodeId id : bendable(work.version(), work.nodes)) {
    // With isNew the caller's function gets null even where a bend of this kind exists, and the
    // effect is added rather than put in its place.
    const Bend* const last = isNew ? nullptr : lastBend(work.node(id), kind);
    EffectPtr effect = next(last ? last->effect.get() : nullptr);
    // No effect means that this object is left as it is; the others still get theirs.
    if (!effect) continue;
    isDone = true;
    if (last) {
      changeBend(work.draft, id, std::move(effect), tolerance);
    } else {
      addBend(work.draft, id, std::move(effect), tolerance);
    }
  }
  return isDone ? Result() : refused(refusal);
}

Result clearBend(Work& work, EffectKind kind) {
  bool isDone = false;
  for (const NodeId id : work.objects()) {
    // The removal runs for each object, as |= does not stop at the first success.
    isDone |= removeBend(work.draft, id, kind);
  }
  return isDone ? Result() : refused(texts::operationNoEffect);
}

}  // namespace operations
}  // namespace document
