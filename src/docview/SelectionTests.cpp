#include "module/docview/SelectionTests.h"

#include "document/DocumentData.h"
#include "document/Pick.h"
#include "document/Reach.h"

namespace selection {

document::Nodes lockedObjects(const WVGDoc& document) {
  const document::Version& version = document.version();
  const document::Node* page = version.find(version.data().activePage);
  document::Nodes locked;
  const auto look = [&](const document::Node& node, const auto& self) -> void {
    const bool isObject = !document::isStructural(node.treeNodeType);
    if (isObject && node.flags.locked && isWithinReach(version, node) &&
        isFree(version, node, {document::Bar::copy})) {
      locked.push_back(document.handle(node));
    }
    version.forEachChild(node, [&](const document::Node& child) { self(child, self); });
  };
  look(version.masterPage(), look);
  if (page) look(*page, look);
  return locked;
}

void choose(WVGDoc& document, const document::Nodes& nodes) {
  document::Selection chosen;
  for (const WNodeHandle& node : nodes) chosen.add(node.GetStaticID());
  document.TreeMgr()->restore(chosen);
}

bool isSelected(const WVGDoc& document, document::NodeId object) {
  const document::Version& version = document.version();
  const document::Node* node = version.find(object);
  while (node && !document.selection().contains(node->id)) node = version.parent(*node);
  return node != nullptr;
}

}  // namespace selection
