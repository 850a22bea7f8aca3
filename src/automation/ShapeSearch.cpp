#include "module/automation/ShapeSearch.h"

#include <ranges>

#include "document/PageTree.h"
#include "document/operations/Containers.h"

using document::Node;
using document::NodeId;
using document::Version;

namespace {

/// The node whose children a search looks through; null for what it leaves closed.
const Node* insideOf(const Version& version, const Node& node) {
  const bool isOpen =
      isStructural(node.treeNodeType) || node.treeNodeType == document::TreeNodeType::group;
  return isOpen ? &node : contentsOf(version, node);
}

}  // namespace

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
    const Node* const inside = insideOf(version, node);
    if (inside && (isRecursive || !isShape) &&
        look(version, childrenOf(version, *inside, isSelectable), onlyFirst, found))
      return true;
  }
  return false;
}

bool ShapeSearch::leadsTo(const Version& version, const Node& node,
                          const std::vector<NodeId>& nodes) const {
  const Node* each = &node;
  while (std::ranges::count(nodes, each->id) == 0) {
    const Node* const parent = version.parent(*each);
    if (!parent) return false;
    // The group in a container is no shape.
    const Node* const around = version.parent(*parent);
    const bool isInContainer = around && around->treeNodeType == document::TreeNodeType::object;
    const Node& holder = isInContainer ? *around : *parent;
    if (insideOf(version, holder) != parent) return false;
    if (!isRecursive && !isStructural(holder.treeNodeType)) return false;
    each = &holder;
  }
  return true;
}

std::vector<NodeId> ShapeSearch::among(const Version& version, const std::vector<NodeId>& nodes,
                                       bool onlyFirst) const {
  std::vector<NodeId> found;
  // Only one has the number: there is no need to look at all the others.
  if (staticId != 0 && !isSelectable) {
    const Node* const node = version.find(NodeId(staticId));
    if (node && !isStructural(node->treeNodeType) && matches(version, *node) &&
        leadsTo(version, *node, nodes))
      found.push_back(node->id);
    return found;
  }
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
