#include "document/operations/Operations.h"

namespace document::operations {

namespace {

/// Calls `visit(id)` for every object among the nodes, members of groups too.
template <class Visit>
void forEachObject(Draft& draft, const std::vector<NodeId>& nodes, Visit&& visit) {
  for (const NodeId id : nodes) {
    const Node& node = *draft.find(id);
    if (node.treeNodeType == TreeNodeType::object) {
      visit(id);
      continue;
    }
    std::vector<NodeId> members;
    node.children.fromBack([&](NodeId child) { members.push_back(child); });
    forEachObject(draft, members, visit);
  }
}

}  // namespace

Result setFill(Work& work, IDrawFillData& data) {
  forEachObject(work.draft, work.nodes,
                [&](NodeId id) { work.draft.change(id, [&](Node& n) { n.fill = data.fill; }); });
  return {};
}

Result setOutline(Work& work, IDrawOutlineData& data) {
  forEachObject(work.draft, work.nodes, [&](NodeId id) {
    work.draft.change(id, [&](Node& n) { n.outline = data.outline; });
  });
  return {};
}

}  // namespace document::operations
