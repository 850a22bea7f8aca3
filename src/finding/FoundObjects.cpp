#include "module/finding/FoundObjects.h"

#include <algorithm>

#include "document/DocumentData.h"
#include "document/Draft.h"
#include "document/Pick.h"
#include "document/operations/Containers.h"
#include "document/operations/Rollovers.h"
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
      setReached(layer);
      lookIn(layer);
    });
  }

  void lookAt(const Node& node) {
    const auto before = miss_;
    if (!node.flags.visible && !miss_) miss_ = &FoundObjects::hidden;
    // What a frozen lens keeps is only its picture.
    const bool isFrozen = node.treeNodeType == TreeNodeType::group &&
                          (effects::isFrozenLens(node) || effects::isFrozenTransparency(node));
    const bool isOpen = (node.treeNodeType == TreeNodeType::group && !isFrozen) ||
                        std::ranges::count(version_.data().openContainers, node.id) > 0;
    if (isOpen || (node.treeNodeType == TreeNodeType::object && !node.children.isEmpty()))
      lookIn(node);
    // The groups in which a rollover keeps its states are none that the user has made.
    const bool isState = document::stateOfGroup(node) != document::MouseState::none;
    if (!isState && test_(node)) miss_ ? void(++(found.*miss_)) : found.objects.push_back(node.id);
    miss_ = before;
  }

  void setReached(const Node& node) {
    miss_ = openContents_ != document::noNode && !version_.isWithin(node, openContents_)
                ? &FoundObjects::outsideContainer
            : document::isWithinReach(version_, node) ? nullptr
                                                      : &FoundObjects::onClosedLayers;
  }

 private:
  void lookIn(const Node& holder) {
    // The group in which a container keeps its contents is none that the user has made.
    const Node* const contents = document::contentsOf(version_, holder);
    const Node& members = contents ? *contents : holder;
    const auto before = miss_;
    if (members.id == openContents_) miss_ = nullptr;
    members.children.fromFront([&](NodeId id) { lookAt(*version_.find(id)); });
    miss_ = before;
  }

  const Version& version_;
  const ObjectTest& test_;
  const NodeId openContents_;
  /// What an object counts as that is found here; null where the user can work on it.
  std::size_t FoundObjects::*miss_ = nullptr;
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

Version withOpenContainers(const Version& version, std::size_t count) {
  if (version.data().openContainers.size() <= count) return version;
  NodeId unused = document::noNode;
  document::Draft draft(version, unused);
  draft.data().openContainers.resize(count);
  return draft.version();
}

bool isLocked(const Version& version, const Node& node) {
  const auto& open = version.data().openContainers;
  for (const Node* each = &node; each && each->treeNodeType != TreeNodeType::layer;
       each = version.parent(*each)) {
    if (std::ranges::count(open, each->id) > 0) return false;
    if (each->flags.locked) return true;
  }
  return false;
}

}  // namespace finding
