#include "document/Clones.h"

#include <algorithm>

#include "document/ClonedParts.h"
#include "document/ColourMasks.h"
#include "document/EffectGroups.h"
#include "document/Masters.h"
#include "document/Reach.h"
#include "document/Symbols.h"
#include "document/TextFrames.h"
#include "document/Within.h"
#include "document/operations/Rollovers.h"
#include "document/operations/shapes/Ties.h"

namespace document {

namespace {

/// An effect is made from what its clone consists of, and takes its record from its master. False
/// when some of that is missing.
bool linkEffect(Draft& draft, NodeId clone, NodeId master) {
  std::vector<Link> links{{LinkRole::master, master}};
  const Node& whole = wholeOf(draft.version(), *draft.find(clone), *draft.find(master));
  const std::vector<Link> own = controlLinks(*draft.find(clone));
  const std::vector<Link> theirs = controlLinks(*draft.find(master));
  for (std::size_t i = 0; i < theirs.size(); ++i) {
    links.push_back(own[i]);
    if (own[i].node == noNode)
      links.back().node = likenessOf(draft.version(), whole, theirs[i].node);
    if (links.back().node == noNode) return false;
  }
  draft.link(clone, std::move(links));
  return true;
}

void takeMaster(Draft& draft, NodeId clone) {
  const NodeId masterId = masterOf(*draft.find(clone));
  const Node* const master = draft.find(masterId);
  if (tieToOthers(draft, clone, false)) return;
  if (!master || isShownBeside(draft.version(), *draft.find(clone), *master) ||
      isNeededAsText(draft.version(), *draft.find(clone), *master))
    return leaveWithMembers(draft, clone);
  const auto middle = [&] { return draft.version().box(*draft.find(clone)).centre(); };
  const RealPoint before = middle();
  bool isLed = layLikeMaster(draft, clone, masterId);
  const TreeNodeType type = draft.find(masterId)->treeNodeType;
  if (type == TreeNodeType::object) {
    takeLook(draft, clone, masterId);
    followFigure(draft, clone, *draft.find(masterId));
    takePath(draft, clone, *draft.find(masterId));
    isLed |= takeFrame(draft, clone, *draft.find(masterId));
  }
  if (type == TreeNodeType::symbolInstance) takeSymbol(draft, clone, masterId);
  if (isDimension(*draft.find(clone))) takeMeasures(draft, clone, masterId);
  // Connectors know their place by their path alone.
  const Node &now = *draft.find(clone), &theirs = *draft.find(masterId);
  isLed |= theirs.pathType == PathType::connector;
  if (!isLed || !staysInPlace(draft.version(), now, theirs)) return;
  const Point back = rounded(before - middle());
  draft.shift(clone, back.x, back.y);
}

}  // namespace

void linkToMaster(Draft& draft, NodeId clone, NodeId master) {
  // A master that follows another one has kept some of that from it; its clone has kept nothing.
  const std::shared_ptr<const Details> copied = draft.find(clone)->details;
  if (copied && copied->links.own != OwnOfClone())
    draft.changeDetails(clone, [](Details& details) { details.links.own = {}; });
  if (isEffectGroup(*draft.find(clone))) {
    if (linkEffect(draft, clone, master)) return;
    // Its parts alone are cloned.
    draft.changeDetails(clone, [](Details& details) { details.recipe = nullptr; });
    draft.change(clone, [](Node& node) {
      node.treeNodeType = TreeNodeType::group;
      node.pathType = PathType::none;
    });
  }
  std::vector<Link> links{{LinkRole::master, master}};
  const Node& node = *draft.find(clone);
  const bool isSymbol = node.treeNodeType == TreeNodeType::symbolInstance;
  std::vector<LinkRole> roles{LinkRole::nextFrame, LinkRole::definition};
  // It runs along, or fills, what was cloned with it.
  if (isText(node)) roles.push_back(LinkRole::control);
  for (const LinkRole role : roles) {
    const NodeId other = node.details ? node.details->links.find(role) : noNode;
    if (other != noNode) links.push_back({role, other});
  }
  draft.link(clone, std::move(links));
  // What it shows comes from its definition.
  if (isSymbol) return;
  std::vector<NodeId> clones;
  std::vector<NodeId> masters;
  draft.find(clone)->children.fromBack([&](NodeId id) { clones.push_back(id); });
  draft.find(master)->children.fromBack([&](NodeId id) { masters.push_back(id); });
  for (std::size_t i = 0; i < clones.size(); ++i) linkToMaster(draft, clones[i], masters[i]);
}

NodeId addClone(Draft& draft, NodeId master, const Spot& spot) {
  // A group that has been measured tells its other clones that nothing in it has changed.
  (void)draft.version().box(*draft.find(master));
  const NodeId clone = draft.copy(master, spot);
  linkToMaster(draft, clone, master);
  return clone;
}

OwnOfClone ownOfClone(const Version& earlier, const Node& before, const Version& version,
                      const Node& after, const Node& master) {
  OwnOfClone own = after.details->links.own;
  // An effect or a dimension is what its parts are.
  if (after.treeNodeType == TreeNodeType::linkGroup) return own;
  own.fill |= !isSame(before.fill, after.fill) && !isSame(after.fill, master.fill);
  own.outline |= !isSame(before.outline, after.outline) && !isSame(after.outline, master.outline);
  const Node was = laidFlat(before), now = laidFlat(after);
  // An envelope that was put on both has left nothing when it is cleared, and the frame of a
  // rollover fits what that holds.
  if (!hasSameShape(was, now))
    own.shape = !hasSameShape(now, laidFlat(master)) && shownStateOf(after) == MouseState::none;
  own.transformation = hasOwnPlace(earlier, before, version, after, master);
  own.colourMask |= !hasSameColourMask(before, after) && !hasSameColourMask(after, master);
  return own;
}

std::vector<NodeId> clonesIn(const Version& version, const std::vector<NodeId>& given) {
  std::vector<NodeId> clones;
  for (const NodeId id : withPartners(version, given, Partners::controls)) {
    forEachWithin(version, *version.find(id), [&](const Node& node) {
      if (masterOf(node) != noNode && (isFree(version, node, toChange) || isHolder(version, node)))
        clones.push_back(node.id);
      return node.treeNodeType != TreeNodeType::symbolInstance && !isEffectGroup(node);
    });
  }
  return clones;
}

void leaveToClones(Draft& draft, NodeId master, OwnOfClone what,
                   const std::vector<NodeId>& changedAlike) {
  for (const NodeId id : clonesOf(draft.version(), *draft.find(master))) {
    if (std::ranges::count(changedAlike, id) > 0) continue;
    if (wayAround(draft.version(), *draft.find(id), *draft.find(master))) continue;
    draft.changeDetails(id, [&](Details& details) {
      details.links.own.outline |= what.outline;
      details.links.own.shape |= what.shape;
    });
  }
}

void rebuildClone(Draft& draft, NodeId clone) {
  const Node& node = *draft.find(clone);
  // What a symbol shows follows its definition, but figures can be read wherever that is turned to.
  const Node* const around = draft.version().parent(node);
  if (around && symbolAround(draft.version(), *around) && !isDimension(*around)) return;
  const std::shared_ptr<const geometry::Path> path = node.path;
  std::optional<Version> before;
  if (path && !node.details->links.followers.empty()) before = draft.version();
  takeMaster(draft, clone);
  const Node& now = *draft.find(clone);
  if (before && now.path && now.path != path) keepTiesToNodes(draft, *before, clone);
}

}  // namespace document
