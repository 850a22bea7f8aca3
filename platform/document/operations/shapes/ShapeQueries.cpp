#include "document/operations/shapes/ShapeQueries.h"
#include "document/Reach.h"
#include "document/Stacking.h"

#include <algorithm>

#include "document/operations/shapes/PagePaths.h"

using document::Node;
using document::NodeId;

namespace {

/// Empty when the node is gone.
std::vector<const Node*> objectsOf(WNodeHandle node) {
  std::vector<const Node*> objects;
  if (!node) return objects;
  const document::Version& version = node.GetDocument()->version();
  for (const NodeId id : objectsMeant(version, {node.GetStaticID()}, {})) {
    objects.push_back(version.find(id));
  }
  return objects;
}

}  // namespace

bool IsNodeValidForWeld(WNodeHandle node) {
  return std::ranges::any_of(objectsOf(node), [&](const Node* object) {
    return document::canBeShaped(node.GetDocument()->version(), *object);
  });
}

ENonCurves IsAnyNonCurvesInNode(WNodeHandle node) {
  auto found = ENonCurves::none;
  for (const Node* object : objectsOf(node)) {
    if (object->pathType == document::PathType::curve) continue;
    const bool isConvertible =
        document::hasPath(*object) && object->pathType != document::PathType::bitmap;
    found = std::max(found, isConvertible ? ENonCurves::convertible : ENonCurves::others);
  }
  return found;
}

document::Nodes OrderSelectedNodes(const ZAdadTransDoc& document, bool isHindmostFirst) {
  std::vector<NodeId> ids = inStackingOrder(document.version(), document.selection().ids());
  if (!isHindmostFirst) std::ranges::reverse(ids);
  return document.handles(ids);
}
