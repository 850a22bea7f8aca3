#include "module/selection/NodeTests.h"

#include <algorithm>

#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "document/Reach.h"
#include "document/Symbols.h"
#include "document/TextFrames.h"
#include "document/operations/Containers.h"
#include "document/operations/Rollovers.h"
#include "geometry/Path.h"
#include "raster/Image.h"

using document::Link;
using document::LinkRole;
using document::Node;
using document::PathType;
using document::TreeNodeType;
using document::Version;

namespace selection {

namespace {

/// The first of those that follow a node for which `test(follower, role)` holds.
template <class Test>
const Node* findFollower(const Version& version, const Node& node, Test&& test) {
  if (!node.details) return nullptr;
  for (const document::NodeId id : node.details->links.followers) {
    const Node* follower = version.find(id);
    if (!follower || !follower->details) continue;
    for (const Link& link : follower->details->links.to) {
      if (link.node == node.id && test(*follower, link.role)) return follower;
    }
  }
  return nullptr;
}

/// Dimensions and connectors only point at objects; they are not made from them.
bool isMadeFrom(const Node& follower, LinkRole role) {
  return role != LinkRole::master && role != LinkRole::nextFrame &&
         follower.pathType != PathType::dimension && follower.pathType != PathType::connector;
}

/// Of what lies in a definition a symbol on a page, the one nearest at hand. Other nodes show
/// themselves.
const Node* symbolShowing(const Version& version, const Node& node) {
  const Node* definition = &node;
  while (definition && definition->parent != document::symbolRoot)
    definition = version.parent(*definition);
  if (!definition) return &node;
  const Node* found = nullptr;
  int nearest = 0;
  for (const document::NodeId id : definition->details->links.followers) {
    const Node& follower = *version.find(id);
    if (definitionOf(follower) != definition->id || !version.pageOf(follower)) continue;
    const Node* const around = symbolAround(version, follower);
    const Node& symbol = around ? *around : follower;
    const int nearness = isFree(version, symbol, document::toClick)                         ? 3
                         : isFree(version, symbol, document::toClick - document::elsewhere) ? 2
                                                                                            : 1;
    if (nearness <= nearest) continue;
    nearest = nearness;
    found = &symbol;
    if (nearness == 3) break;
  }
  return found;
}

}  // namespace

bool isUnknown(const Node& node) {
  return node.pathType == PathType::filterObject || node.pathType > PathType::frameBehaviour;
}

bool isClone(const Node& node) {
  return node.details && node.details->links.find(LinkRole::master) != document::noNode;
}

bool isCloneMaster(const Version& version, const Node& node) {
  return findFollower(version, node,
                      [](const Node&, LinkRole role) { return role == LinkRole::master; });
}

bool isControl(const Version& version, const Node& node) {
  return findFollower(version, node, isMadeFrom);
}

bool isFittedText(const Node& node) {
  return document::isText(node) && document::frameOf(node).kind == text::Frame::Kind::curve;
}

bool carriesText(const Version& version, const Node& node) {
  return findFollower(version, node, [](const Node& follower, LinkRole role) {
    return role == LinkRole::control && isFittedText(follower);
  });
}

bool isTiedConnector(const Node& node) {
  return node.pathType == PathType::connector && node.details &&
         std::ranges::any_of(node.details->links.to, [](const Link& link) {
           return link.role != LinkRole::master && link.node != document::noNode;
         });
}

bool isConnectedToDimension(const Version& version, const Node& node) {
  return findFollower(version, node, [](const Node& follower, LinkRole role) {
    return follower.pathType == PathType::dimension && role != LinkRole::master;
  });
}

bool isDimensionText(const Version& version, const Node& node) {
  const Node* parent = document::isText(node) ? version.parent(node) : nullptr;
  return parent && parent->pathType == PathType::dimension;
}

const Node* effectOf(const Version& version, const Node& node, PathType kind) {
  if (node.pathType == kind) return &node;
  return findFollower(version, node, [kind](const Node& follower, LinkRole role) {
    return follower.pathType == kind && isMadeFrom(follower, role);
  });
}

const Node* followed(const Version& version, const Node& node, LinkRole role) {
  return node.details ? version.find(node.details->links.find(role)) : nullptr;
}

bool isInGroup(const Version& version, const Node& node) {
  const Node* parent = version.parent(node);
  if (!parent || document::isStructural(parent->treeNodeType)) return false;
  const Node* above = version.parent(*parent);
  return !above || (above->treeNodeType != TreeNodeType::object &&
                    above->treeNodeType != TreeNodeType::symbolInstance);
}

bool isInClosedContainer(const Version& version, const Node& node) {
  const Node* container = document::containerOf(version, node);
  const auto& open = version.data().openContainers;
  return container && (open.empty() || open.back() != container->id);
}

bool isPlainEditableObject(const Version& version, const Node& node) {
  if (isClone(node) || node.pathType == PathType::paragraphText ||
      node.pathType == PathType::embedded || node.pathType == PathType::guideline ||
      node.pathType == PathType::object3D) {
    return false;
  }
  bool hasControl = false;
  if (node.treeNodeType == TreeNodeType::group) {
    version.forEachChild(
        node, [&](const Node& member) { hasControl = hasControl || isControl(version, member); });
  }
  return !hasControl;
}

bool isCroppable(const Node& node) {
  if (node.pathType != PathType::bitmap || !node.details || !node.path) return false;
  Rect shown;
  for (const Point point : node.path->points) shown.include(point);
  const Rect& image = node.details->imageBox;
  return !shown.isEmpty() && (shown.left > image.left || shown.right < image.right ||
                              shown.bottom > image.bottom || shown.top < image.top);
}

bool isBlackAndWhite(const Node& node) {
  return node.pathType == PathType::bitmap && node.details && node.details->image &&
         node.details->image->kind() == raster::Kind::blackWhite;
}

const Node* seenAs(const Version& version, const Node& node) {
  const Node* seen = symbolAround(version, node);
  if (!seen) seen = symbolShowing(version, node);
  for (const Node* at = seen; at && !isStructural(at->treeNodeType); at = version.parent(*at)) {
    const document::MouseState state = document::stateOfGroup(*at);
    if (state == document::MouseState::none) continue;
    const Node* const rollover = document::containerOf(version, *at);
    if (rollover && document::shownStateOf(*rollover) != state) seen = rollover;
  }
  return seen;
}

bool hasPrintableContent(const Version& version) {
  const auto prints = [&version](const Node* page) {
    bool isFound = false;
    version.forEachChild(*page, [&](const Node& layer) {
      isFound = isFound || (layer.flags.isPrintableItself && !layer.children.isEmpty());
    });
    return isFound;
  };
  return prints(&version.masterPage()) || std::ranges::any_of(version.pages(), prints);
}

std::vector<const Node*> editedHolders(const Version& version) {
  const document::DocumentData& data = version.data();
  if (!data.openContainers.empty()) return {version.find(document::placeInUse(version))};
  std::vector<const Node*> holders;
  version.find(data.activePage)->children.fromFront([&](document::NodeId id) {
    const Node& layer = *version.find(id);
    if (isFree(version, layer, document::toClick)) {
      holders.push_back(&layer);
      if (layer.flags.master) holders.push_back(version.find(document::holderOf(layer)));
    }
  });
  return holders;
}

}  // namespace selection
