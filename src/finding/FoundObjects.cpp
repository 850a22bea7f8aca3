#include "module/finding/FoundObjects.h"

#include "document/Pick.h"
#include "document/operations/Containers.h"
#include "effects/lens/Lens.h"

using document::Node;
using document::NodeId;
using document::PathType;
using document::TreeNodeType;
using document::Version;

namespace finding {

namespace {

class Gathering {
 public:
  Gathering(const Version& version, const ObjectTest& test)
      : version_(version), test_(test), openContents_(document::openContents(version)) {}

  FoundObjects found;

  void lookOn(const Node& page) {
    page.children.fromFront([&](NodeId id) {
      const Node& layer = *version_.find(id);
      if (layer.pathType == PathType::gridLayer || layer.pathType == PathType::guidesLayer) return;
      isReached_ = openContents_ == document::noNode && document::isWithinReach(version_, layer);
      lookIn(layer);
    });
  }

  void lookAt(const Node& node) {
    if (!node.flags.visible) return;
    // What a frozen lens keeps is only its picture.
    const bool isFrozen = node.treeNodeType == TreeNodeType::group &&
                          (effects::isFrozenLens(node) || effects::isFrozenTransparency(node));
    const bool isOpen = node.treeNodeType == TreeNodeType::group && !isFrozen;
    if (isOpen || (node.treeNodeType == TreeNodeType::object && !node.children.isEmpty()))
      lookIn(node);
    if (!test_(node)) return;
    if (isReached_) {
      found.objects.push_back(node.id);
    } else {
      ++found.outOfReach;
    }
  }

  void setReached(const Node& node) { isReached_ = document::isWithinReach(version_, node); }

 private:
  void lookIn(const Node& holder) {
    // The group in which a container keeps its contents is none that the user has made.
    const Node* const contents = document::contentsOf(version_, holder);
    const Node& members = contents ? *contents : holder;
    const bool wasReached = isReached_;
    isReached_ = wasReached || members.id == openContents_;
    members.children.fromFront([&](NodeId id) { lookAt(*version_.find(id)); });
    isReached_ = wasReached;
  }

  const Version& version_;
  const ObjectTest& test_;
  const NodeId openContents_;
  bool isReached_ = true;
};

}  // namespace

FoundObjects GatherFoundObjects(const Version& version, const ObjectTest& test,
                                const std::vector<NodeId>* within) {
  Gathering gathering(version, test);
  if (within) {
    for (const NodeId id : *within) {
      const Node* const node = version.find(id);
      if (!node) continue;
      gathering.setReached(*node);
      gathering.lookAt(*node);
    }
  } else {
    for (const Node* const page : version.pages()) gathering.lookOn(*page);
    gathering.lookOn(version.masterPage());
  }
  return std::move(gathering.found);
}

}  // namespace finding
