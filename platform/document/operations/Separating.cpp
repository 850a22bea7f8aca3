#include "document/operations/Separating.h"

#include "document/Clones.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/Making.h"
#include "document/Masters.h"
#include "document/Succession.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "document/TransactionTable.h"
#include "document/operations/TimeLines.h"
#include "names/texts/operations.h"

Outcome<document::Nodes> LogSeparateLink(const document::Subject& objects) {
  return document::make(objects, document::Operation::separate);
}

namespace document {

namespace {

bool isMadeFromLinks(const Node& node) {
  return node.treeNodeType == TreeNodeType::linkGroup || node.pathType == PathType::connector;
}

/// Not the blends between key frames: they are what an object becomes, and no effect on it.
std::vector<NodeId> ownEffectsOn(const Version& version, const Node& control) {
  std::vector<NodeId> effects = effectsOn(version, control);
  std::erase_if(effects, [&](NodeId id) { return isKeyFrameBlend(version, *version.find(id)); });
  return effects;
}

bool followsShape(const Node& node) {
  return isText(node) && shapeOf(node) != noNode;
}

/// The members of a cloned group are clones too. Dimensions and connectors among them go on with
/// the others.
void leaveMasters(Draft& draft, NodeId clone) {
  const Children members = draft.find(clone)->children;
  members.fromBack([&](NodeId member) { leaveMasters(draft, member); });
  if (masterOf(*draft.find(clone)) == noNode) return;
  leaveMaster(draft, clone);
  draft.changeDetails(clone, [](Details& details) { details.links.own = {}; });
  const Node* const was = draft.before().find(clone);
  std::vector<Link> ties = was ? tiesInClone(draft.before(), *was) : std::vector<Link>();
  std::erase_if(ties, [&](const Link& tie) { return !draft.find(tie.node); });
  if (!ties.empty()) draft.link(clone, std::move(ties));
}

/// Answers what it has become.
std::vector<NodeId> dissolve(Draft& draft, NodeId id) {
  if (draft.find(id)->treeNodeType == TreeNodeType::object) {
    draft.link(id, {});
    draft.changeDetails(id, [](Details& details) { details.recipe = nullptr; });
    draft.change(id, [](Node& node) { node.pathType = PathType::curve; });
    return {id};
  }
  std::vector<NodeId> parts;
  draft.find(id)->children.fromBack([&](NodeId part) { parts.push_back(part); });
  stayClear(draft, id, parts);
  for (const NodeId part : parts) {
    draft.change(part, [](Node& node) { node.flags.isLockedByProgram = false; });
    takeTimesAlong(draft, part, id);
    draft.move(part, Spot::directlyBehind(*draft.find(id)));
  }
  giveWay(draft, id, parts);
  return parts;
}

/// Its clones stand alone from now on. But in a cloned group words leave their outline with those
/// in its original, and a dimension comes apart, or its lines would lie there twice. Words that
/// were turned to be read stay so.
void letGo(Draft& draft, NodeId id) {
  for (const NodeId clone : clonesOf(draft.version(), *draft.find(id))) {
    const Node &node = *draft.find(clone), &master = *draft.find(id);
    const bool isMember = wholeOf(draft.version(), node, master).id != clone;
    if (isMember && followsShape(master)) continue;
    if (!isMember || node.treeNodeType != TreeNodeType::linkGroup) {
      leaveMasters(draft, clone);
      continue;
    }
    const Matrix way = wayInto(draft.version(), &node, &master).value_or(Matrix());
    letGo(draft, clone);
    for (const NodeId part : dissolve(draft, clone)) {
      const Node* const theirs = draft.find(masterOf(*draft.find(part)));
      if (theirs &&
          !isNearlyTurnedAlike(draft.find(part)->transformation, then(theirs->transformation, way)))
        leaveMaster(draft, part);
    }
  }
}

}  // namespace

bool isSeparableAlone(const Version& version, const Node& node) {
  return isMadeFromLinks(node) || followsShape(node) || masterOf(node) != noNode ||
         !ownEffectsOn(version, node).empty();
}

bool isSeparable(const Version& version, const Node& node) {
  return isSeparableAlone(version, node) || !clonesOf(version, node).empty();
}

Result operations::separate(Work& work) {
  std::vector<NodeId> result;
  bool isDone = false;
  for (const NodeId id : work.nodes) {
    if (!work.draft.find(id)) continue;
    isDone |= isSeparable(work.version(), work.node(id));
    // What an effect has made stays together. One that was cloned with its object goes on with it.
    const std::vector<NodeId> effects = ownEffectsOn(work.version(), work.node(id));
    // The shadow of words falls from where they stand without their line.
    if (!effects.empty() && masterOf(work.node(id)) == noNode && followsShape(work.node(id))) {
      standAlone(work.draft, id);
      for (const NodeId effect : effects) rebuildEffect(work.draft, effect);
    }
    std::vector<NodeId> made;
    for (const NodeId effect : effects) {
      const bool isCloned =
          masterOf(work.node(id)) != noNode && masterOf(work.node(effect)) != noNode;
      isCloned ? leaveMaster(work.draft, effect) : dissolveEffect(work.draft, effect);
      if (!isCloned && work.draft.find(effect)) made.push_back(effect);
    }
    if (isEffectGroup(work.node(id))) {
      // The slanted edges of a body go with it.
      if (work.node(id).pathType == PathType::extrude) {
        for (const NodeId control : controlsOf(work.node(id))) {
          const NodeId bevel = effectFor(work.version(), work.node(control), PathType::bevel);
          if (bevel != noNode) dissolveEffect(work.draft, bevel);
        }
      }
      dissolveEffect(work.draft, id);
      if (work.draft.find(id)) result.push_back(id);
      continue;
    }
    // Who takes an effect off an original means that, and not its clones.
    if (effects.empty()) letGo(work.draft, id);
    // One that has a master and a path, or ends, leaves them one after the other.
    const bool isClone = masterOf(work.node(id)) != noNode;
    if (isClone)
      leaveMasters(work.draft, id);
    else if (followsShape(work.node(id)))
      standAlone(work.draft, id);
    const auto parts =
        !isClone && isMadeFromLinks(work.node(id)) ? dissolve(work.draft, id) : std::vector{id};
    result.insert(result.end(), parts.begin(), parts.end());
    // The shape alone may lie hidden in its body.
    result.insert(result.end(), made.begin(), made.end());
  }
  if (!isDone) return refused(texts::operationNothingLinked);
  work.result = std::move(result);
  return {};
}

}  // namespace document
