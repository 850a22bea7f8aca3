#include "module/docview/SelectionTests.h"

#include "document/DocumentData.h"

namespace selection {

document::Nodes lockedObjects(const WVGDoc& document) {
  const document::Version& version = document.version();
  const document::Node* page = version.find(version.data().activePage);
  document::Nodes locked;
  const auto look = [&](const document::Node& node, const auto& self) -> void {
    const bool isObject = !document::isStructural(node.treeNodeType);
    if (isObject && node.flags.locked) locked.push_back(document.handle(node));
    version.forEachChild(node, [&](const document::Node& child) { self(child, self); });
  };
  if (page) look(*page, look);
  return locked;
}

}  // namespace selection
