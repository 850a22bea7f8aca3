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

Result setBend(Work& work, const EffectPtr& effect, bool isNew, double tolerance) {
  const std::vector<NodeId> objects = bendable(work.version(), work.nodes);
  if (objects.empty()) return refused(texts::operationNoEffectHere);
  for (const NodeId id : objects) {
    if (isNew || !lastBend(work.node(id), effect->kind())) {
      addBend(work.draft, id, effect, tolerance);
    } else {
      changeBend(work.draft, id, effect, tolerance);
    }
  }
  return {};
}

Result clearBend(Work& work, EffectKind kind) {
  bool isDone = false;
  for (const NodeId id : work.objects()) {
    isDone |= removeBend(work.draft, id, kind);
  }
  return isDone ? Result() : refused(texts::operationNoEffect);
}

}  // namespace operations
}  // namespace document
