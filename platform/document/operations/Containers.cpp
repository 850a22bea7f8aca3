#include "document/operations/Containers.h"

#include "document/Log.h"
#include "document/TransactionTable.h"
#include "geometry/Path.h"

using document::Subject;

Result LogInsetraPlaceInside(const Subject& objects, WNodeHandle container, bool centres) {
  IDrawInsetraPlaceInsideData data{container, centres};
  return document::log(objects, 39, data, 40);
}

Result LogInsetraExtract(const Subject& document, WNodeHandle container) {
  IDrawInsetraExtractData data{container};
  return document::log(document, 38, data);
}

namespace document {

bool canHoldObjects(const Node& node) {
  return node.treeNodeType == TreeNodeType::object && node.path && !node.path->isEmpty() &&
         node.pathType != PathType::guideline && node.pathType != PathType::bitmap;
}

const Node* contentsOf(const Version& version, const Node& node) {
  if (node.treeNodeType != TreeNodeType::object) return nullptr;
  return version.find(node.children.front());
}

const Node* containerOf(const Version& version, const Node& node) {
  const Node* container = version.parent(node);
  while (container && container->treeNodeType != TreeNodeType::object) {
    container = version.parent(*container);
  }
  return container;
}

namespace operations {

Result placeInside(Work& work, IDrawInsetraPlaceInsideData& data) {
  const Node* container = work.find(data.container);
  if (!container || !canHoldObjects(*container) || work.isMoving(*container)) {
    return refused("no-container");
  }
  const NodeId id = container->id;
  const RealPoint middle = work.version().box(*container).centre();
  const Node* present = contentsOf(work.version(), *container);
  NodeId contents = present ? present->id : noNode;
  if (!present) {
    Node group;
    group.treeNodeType = TreeNodeType::group;
    contents = work.draft.add(std::move(group), Spot::frontOf(id));
  }
  Rect box;
  for (const NodeId object : work.nodes) box.include(work.version().box(work.node(object)));
  const Point offset = data.centres ? rounded(middle - box.centre()) : Point();
  for (const NodeId object : work.stacked()) {
    work.draft.move(object, Spot::frontOf(contents));
    if (offset != Point()) work.draft.shift(object, offset.x, offset.y);
  }
  work.result = std::vector{id};
  return {};
}

Result extract(Work& work, IDrawInsetraExtractData& data) {
  const Node* container = work.find(data.container);
  const Node* contents = container ? contentsOf(work.version(), *container) : nullptr;
  if (!contents) return refused("no-container");
  const NodeId id = container->id;
  const NodeId group = contents->id;
  std::vector<NodeId> objects;
  contents->children.fromFront([&](NodeId object) { objects.push_back(object); });
  for (const NodeId object : objects) {
    work.draft.move(object, Spot::directlyInFrontOf(work.node(id)));
  }
  work.draft.remove(group);
  work.result = std::move(objects);
  return {};
}

}  // namespace operations

}  // namespace document
