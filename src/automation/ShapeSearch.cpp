#include "module/automation/ShapeSearch.h"

#include <ranges>

#include "document/PageTree.h"
#include "document/operations/Containers.h"

using document::Node;
using document::NodeId;
using document::Version;

std::vector<NodeId> childrenOf(const Version& version, const Node& holder, bool allOfLayers) {
  std::vector<NodeId> children;
  if (allOfLayers && holder.treeNodeType == document::TreeNodeType::layer) {
    for (const Node* const object : objectsOfLayer(version, holder) | std::views::reverse)
      children.push_back(object->id);
  } else {
    holder.children.fromFront([&](NodeId id) { children.push_back(id); });
  }
  return children;
}

bool ShapeSearch::matches(const Version& version, const Node& node) const {
  return (name.empty() || node.name() == name) && (staticId == 0 || node.id == NodeId(staticId)) &&
         (type == kvtShapeType::none || shapeTypeOf(node) == type) &&
         (!isSelectable || isFree(version, node, toSelectThere));
}

bool ShapeSearch::look(const Version& version, const std::vector<NodeId>& nodes, bool onlyFirst,
                       std::vector<NodeId>& found) const {
  for (const NodeId id : nodes) {
    const Node& node = *version.find(id);
    const bool isShape = !isStructural(node.treeNodeType);
    if (isShape && matches(version, node)) {
      found.push_back(id);
      if (onlyFirst) return true;
    }
    const Node* const inside = node.treeNodeType == document::TreeNodeType::group ? &node
                               : isShape ? contentsOf(version, node)
                                         : &node;
    if (inside && (isRecursive || !isShape) &&
        look(version, childrenOf(version, *inside, isSelectable), onlyFirst, found))
      return true;
  }
  return false;
}

std::vector<NodeId> ShapeSearch::among(const Version& version, const std::vector<NodeId>& nodes,
                                       bool onlyFirst) const {
  std::vector<NodeId> found;
  look(version, nodes, onlyFirst, found);
  return found;
}

std::vector<VARIANT> flattened(const com::Rest& list) {
  std::vector<VARIANT> all;
  const auto add = [&all](const VARIANT& value, const auto& self) -> void {
    if (!value.isArray()) return all.push_back(value);
    const com::ArrayContent& array = value.arrayContent();
    for (std::size_t i = 0; i < array.size(); ++i) self(array.at(i), self);
  };
  for (const VARIANT& value : list) add(value, add);
  return all;
}

std::optional<std::size_t> placeIn(std::size_t count, const VARIANT& index) {
  const std::int64_t number = index.toInteger();
  const std::int64_t place = number > 0 ? number - 1 : number + std::int64_t(count);
  if (number == 0 || place < 0 || place >= std::int64_t(count)) return {};
  return std::size_t(place);
}
