// Who follows whom, and how the two lie to each other.
#include "document/Masters.h"

#include <unordered_set>

#include "document/Clones.h"
#include "document/EffectGroups.h"
#include "document/Within.h"

namespace document {

namespace {

bool isMadeFrom(const Version& version, NodeId node, NodeId other,
                std::unordered_set<NodeId>& seen) {
  if (node == other) return true;
  const Node* const here = version.find(node);
  if (!here || !seen.insert(node).second) return false;
  bool isMade = isMadeFrom(version, masterOf(*here), other, seen);
  const auto look = [&](NodeId id) { isMade = isMade || isMadeFrom(version, id, other, seen); };
  if (isEffectGroup(*here)) std::ranges::for_each(controlsOf(*here), look);
  here->children.fromBack(look);
  return isMade;
}

}  // namespace

NodeId masterOf(const Node& node) {
  return node.details ? node.details->links.find(LinkRole::master) : noNode;
}

std::vector<NodeId> clonesOf(const Version& version, const Node& master) {
  if (!master.details) return {};
  std::vector<NodeId> clones = master.details->links.followers;
  std::erase_if(clones, [&](NodeId id) { return masterOf(*version.find(id)) != master.id; });
  return clones;
}

bool hasMaster(const Node* node) {
  return node && node->details &&
         std::ranges::count(node->details->links.to, LinkRole::master, &Link::role) > 0;
}

const Node& wholeOf(const Version& version, const Node& clone, const Node& master) {
  const Node* whole = &clone;
  for (const Node* at = version.parent(clone); at; at = version.parent(*at))
    if (version.find(masterOf(*at)) && version.isWithin(master, masterOf(*at))) whole = at;
  return *whole;
}

std::vector<NodeId> clonesWithin(const Version& version, const Node& whole, const Node& master) {
  const std::size_t all = master.details ? master.details->links.followers.size() : 0;
  std::vector<NodeId> clones;
  std::size_t members = 1;
  forEachWithin(version, whole, [&](const Node& each) {
    if (masterOf(each) == master.id) clones.push_back(each.id);
    members += each.children.size();
    return members < all;
  });
  // Few members are asked sooner than many clones, but don't tell which of several is the oldest.
  if (members < all && clones.size() < 2) return clones;
  clones = clonesOf(version, master);
  std::erase_if(clones, [&](NodeId id) { return !version.isWithin(*version.find(id), whole.id); });
  return clones;
}

NodeId likenessOf(const Version& version, const Node& whole, NodeId master) {
  const Node* const node = version.find(master);
  const auto clones = node ? clonesWithin(version, whole, *node) : std::vector<NodeId>();
  return clones.empty() ? noNode : clones.front();
}

std::optional<Matrix> wayOfParts(const Version& version, NodeId clone) {
  std::optional<Matrix> way;
  if (const Node* const node = version.find(clone)) {
    version.forEachChild(*node, [&](const Node& part) {
      const Node* const master = version.find(masterOf(part));
      if (!way && master && master->transformation.isInvertible())
        way = then(master->transformation.inverted(), part.transformation);
    });
  }
  return way;
}

std::optional<Matrix> wayInto(const Version& version, const Node* clone, const Node* master) {
  NodeId dimension = noNode;
  while (clone && master && masterOf(*clone) == master->id) {
    if (clone->treeNodeType != TreeNodeType::linkGroup && master->transformation.isInvertible())
      return then(master->transformation.inverted(), clone->transformation);
    if (clone->pathType == PathType::dimension) dimension = clone->id;
    clone = version.parent(*clone);
    master = version.parent(*master);
  }
  return wayOfParts(version, dimension);
}

bool isMadeFrom(const Version& version, NodeId node, NodeId other) {
  std::unordered_set<NodeId> seen;
  return isMadeFrom(version, node, other, seen);
}

bool canBeCloned(const Version& version, const Node& node) {
  constexpr PathType never[] = {PathType::paragraphText, PathType::embedded, PathType::guideline,
                                PathType::object3D};
  if (masterOf(node) != noNode || std::ranges::count(never, node.pathType) > 0) return false;
  bool holdsControl = false;
  if (node.treeNodeType == TreeNodeType::group) {
    version.forEachChild(node, [&](const Node& member) {
      if (!member.details) return;
      for (const NodeId follower : member.details->links.followers) {
        holdsControl |= version.find(follower)->details->links.find(LinkRole::control) == member.id;
      }
    });
  }
  return !holdsControl;
}

}  // namespace document
