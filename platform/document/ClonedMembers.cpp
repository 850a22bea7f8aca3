// What clones of groups and containers hold. A member goes where its original has gone, so that it
// keeps what it has of its own: only what is not there is cloned.
#include <algorithm>
#include <map>
#include <unordered_set>

#include "document/ClonedParts.h"
#include "document/Clones.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/Masters.h"
#include "document/Succession.h"
#include "document/Symbols.h"
#include "document/TextFrames.h"
#include "document/operations/Rollovers.h"
#include "document/operations/TimeLines.h"

namespace document {

namespace {

/// Whether a connector, dimension or effect holds on to clones of what another one of its kind
/// does, perhaps along another path.
bool isTiedAlike(const Version& version, const Node& line, const Node& other) {
  const std::vector<Link> ties = controlLinks(other);
  return line.pathType == other.pathType && !ties.empty() &&
         std::ranges::all_of(ties, [&](const Link& tie) {
           return tie.role == LinkRole::path ||
                  std::ranges::any_of(line.details->links.to, [&](const Link& own) {
                    const Node* const held = version.find(own.node);
                    return own.role == tie.role && held && masterOf(*held) == tie.node;
                  });
         });
}

std::vector<NodeId> membersOf(const Version& version, NodeId id) {
  std::vector<NodeId> members;
  version.find(id)->children.fromBack([&](NodeId member) { members.push_back(member); });
  return members;
}

bool isMember(const Version& version, NodeId id, NodeId group) {
  const Node* const node = version.find(id);
  return node && node->parent == group;
}

/// Groups and containers: what symbols and effects hold is made by these.
bool holdsMembers(const Node& node) {
  return node.treeNodeType == TreeNodeType::group || node.treeNodeType == TreeNodeType::object;
}

/// Whether it is a member of a group, or of one of its members.
bool liesAmongMembers(const Version& version, const Node& node, NodeId group) {
  const Node* at = version.parent(node);
  while (at && at->id != group && holdsMembers(*at)) at = version.parent(*at);
  return at && at->id == group;
}

class Members {
 public:
  Members(Draft& draft, const Version& before, bool isReverted)
      : draft_(draft), before_(before), isReverted_(isReverted) {}

  /// Of all at once: what one of them loses may have gone to another one.
  void follow(const std::vector<NodeId>& clones);

 private:
  const Version& now() const { return draft_.version(); }
  const Node& node(NodeId id) const { return *draft_.find(id); }

  bool isUpToDate(NodeId clone) const;
  const Node* earlier(NodeId clone) const;
  const Node* wholeWith(NodeId clone, NodeId member) const;
  bool isOfEffect(NodeId member) const;
  bool hasNothingToShow(NodeId member, NodeId whole) const;
  Matrix wayTo(NodeId clone) const;
  bool hasOtherWords(NodeId clone, NodeId member) const;
  bool wasTakenOut(NodeId clone, NodeId member) const;
  bool stoodWithMaster(NodeId member) const;
  NodeId comingWith(NodeId clone, NodeId member) const;
  void bring(NodeId member, NodeId clone);
  void add(NodeId clone, NodeId member);
  void take(NodeId clone, bool makesEffects);
  void takeControls(NodeId effect);
  void takeSeparated(NodeId effect);
  bool isStillIn(NodeId original, NodeId whole) const;
  void removeLeftOver(NodeId member);
  void removeCloned(NodeId member, NodeId whole);

  Draft& draft_;
  const Version& before_;
  const bool isReverted_;
  std::vector<NodeId> clones_;
};

/// Most are, and have nothing of their own.
bool Members::isUpToDate(NodeId clone) const {
  const std::vector<NodeId> members = membersOf(now(), clone);
  return std::ranges::equal(members, membersOf(now(), masterOf(node(clone))), {},
                            [&](NodeId id) { return masterOf(node(id)); });
}

/// As it was. A group that was just made in a clone was that, and a copy was nothing.
const Node* Members::earlier(NodeId clone) const {
  const Node* at = draft_.find(clone);
  while (!before_.find(at->id)) at = now().parent(*at);
  return before_.find(at->id);
}

/// The clone that was there when its original had the member already; null for none.
const Node* Members::wholeWith(NodeId clone, NodeId member) const {
  const Node* const theirs = before_.find(member);
  const Node* whole = nullptr;
  for (const Node* at = theirs ? earlier(clone) : nullptr; at; at = before_.parent(*at))
    if (hasMaster(at) && liesAmongMembers(before_, *theirs, masterOf(*at))) whole = at;
  return whole;
}

/// Or was made by one that has been dissolved.
bool Members::isOfEffect(NodeId member) const {
  const Node* const was = before_.find(member);
  return isEffectGroup(node(member)) || (was && isEffectGroup(*was));
}

/// Whether it is an effect on something that the clone does not have, or that has such an effect of
/// its own there.
bool Members::hasNothingToShow(NodeId member, NodeId whole) const {
  return isEffectGroup(node(member)) &&
         std::ranges::any_of(controlsOf(node(member)), [&](NodeId control) {
           const NodeId like = likenessOf(now(), node(whole), control);
           return like == noNode ||
                  std::ranges::any_of(node(like).details->links.followers, [&](NodeId id) {
                    return isTiedAlike(now(), node(id), node(member));
                  });
         });
}

/// From where members of the master lie to where they do in the clone.
Matrix Members::wayTo(NodeId clone) const {
  return wayInto(now(), draft_.find(clone), draft_.find(masterOf(node(clone))))
      .value_or(wayOfParts(before_, clone).value_or(Matrix()));
}

/// Words that have parted from their original, such as the number of a seat, lie where those of
/// that would.
bool Members::hasOtherWords(NodeId clone, NodeId member) const {
  if (!isText(node(member))) return false;
  const Rect place = wayTo(clone).mapBox(now().box(node(member)));
  return std::ranges::any_of(membersOf(now(), clone), [&](NodeId id) {
    return isText(node(id)) && !hasMaster(&node(id)) && now().box(node(id)).touches(place);
  });
}

bool Members::wasTakenOut(NodeId clone, NodeId member) const {
  if (isReverted_) return hasOtherWords(clone, member);
  // The lines of a dimension have come out of that in the clone, if there was one.
  const Node* const theirs = before_.find(member);
  if (theirs && before_.parent(*theirs)->pathType == PathType::dimension) return true;
  // Effects go with what they are made from, and are made anew from what takes its place.
  if (const Node* const whole = wholeWith(clone, member)) {
    const Node* const was =
        isOfEffect(member) ? before_.find(likenessOf(before_, *whole, member)) : nullptr;
    return !was || (isEffectGroup(*was) && isEffectGroup(node(member)) &&
                    std::ranges::all_of(controlsOf(*was),
                                        [&](NodeId control) { return draft_.find(control); }));
  }
  // What has just been made a symbol holds copies now, but nothing new.
  const NodeId master = masterOf(node(clone));
  const Node* const was = before_.find(clone);
  if (hasMaster(was) && masterOf(*was) != master && isShownBySymbol(now(), node(master)))
    return true;
  for (const Node* at = earlier(clone); at; at = before_.parent(*at))
    if (hasMaster(at)) return false;
  // A copy of a clone has come without it, maybe together with a copy of its master.
  return isMember(before_, member, master) ||
         (!before_.find(master) && node(master).treeNodeType == TreeNodeType::group);
}

/// Whether it lay in the clone where its original lay in the master: in no group that somebody has
/// made there.
bool Members::stoodWithMaster(NodeId member) const {
  const Node* const was = before_.find(member);
  const Node* const theirs = was ? before_.find(masterOf(*was)) : nullptr;
  return theirs && masterOf(*before_.parent(*was)) == theirs->parent;
}

/// What has to come along with a new member of the master.
NodeId Members::comingWith(NodeId clone, NodeId member) const {
  const NodeId master = masterOf(node(clone));
  const Node& whole = wholeOf(now(), node(clone), node(master));
  for (const NodeId id : clonesWithin(now(), whole, node(member))) {
    const Node& like = node(id);
    if (!liesAmongMembers(now(), like, whole.id) || now().isWithin(node(clone), id) ||
        masterOf(node(like.parent)) == master)
      continue;
    if (isReverted_ || (!isMember(before_, member, master) && stoodWithMaster(id))) return id;
  }
  return noNode;
}

/// It stays where somebody has put all that it lay in, and as it was seen there.
void Members::bring(NodeId member, NodeId clone) {
  std::vector<NodeId> left;
  for (const Node* at = now().parent(node(member)); !now().isWithin(node(clone), at->id);
       at = now().parent(*at))
    left.push_back(at->id);
  bool hasOwnPlace = false;
  for (const NodeId id : left) {
    hasOwnPlace |= node(id).details && node(id).details->links.own.transformation;
    takeTimesAlong(draft_, member, id);
    if (!draft_.find(masterOf(node(id)))) stayClear(draft_, id, {member});
  }
  draft_.move(member, Spot::frontOf(clone));
  if (hasOwnPlace)
    draft_.changeDetails(member, [](Details& details) { details.links.own.transformation = true; });
  for (const NodeId effect : effectsOn(now(), node(member)))
    if (masterOf(node(effect)) == noNode) draft_.move(effect, spotOfEffect(now(), node(effect)));
  // The state of a rollover that was taken apart is an ordinary group.
  const Node master = node(masterOf(node(member)));
  if (stateOfGroup(master) == stateOfGroup(node(member))) return;
  draft_.changeDetails(member, [&](Details& details) {
    details.name = master.name();
    details.properties = master.details->properties;
  });
  draft_.change(member, [&](Node& changed) { changed.flags = master.flags; });
}

/// What holds others is made empty, and then gets what its original has.
void Members::add(NodeId clone, NodeId member) {
  const Matrix way = wayTo(clone);
  // A container has one group for all that lies in it.
  const Node* const inside =
      node(clone).treeNodeType == TreeNodeType::object ? groupInside(now(), node(clone)) : nullptr;
  const bool isWhole =
      !holdsMembers(node(member)) || node(member).children.isEmpty() || isOfEffect(member);
  if (!inside && isWhole)
    return draft_.transform(addClone(draft_, member, Spot::frontOf(clone)), way);
  NodeId made = inside ? inside->id : noNode;
  if (!inside) {
    Node empty = node(member);
    if (empty.details) {
      auto details = std::make_shared<Details>(*empty.details);
      details->links = {};
      empty.details = std::move(details);
    }
    made = draft_.add(std::move(empty), Spot::frontOf(clone));
  }
  draft_.link(made, {{LinkRole::master, member}});
  const Matrix place = then(node(member).transformation, way);
  draft_.change(made, [&](Node& changed) { changed.transformation = place; });
  clones_.push_back(made);
}

void Members::take(NodeId clone, bool makesEffects) {
  const NodeId master = masterOf(node(clone));
  const NodeId whole = wholeOf(now(), node(clone), node(master)).id;
  std::unordered_set<NodeId> there;
  for (const NodeId id : membersOf(now(), clone)) there.insert(followedBy(draft_, before_, id));
  for (const NodeId id : membersOf(now(), master)) {
    if (there.contains(id)) continue;
    if (const NodeId coming = comingWith(clone, id); coming != noNode) {
      bring(coming, clone);
      continue;
    }
    // Members of the clone may have been made a symbol.
    const bool isElsewhere = likenessOf(now(), node(whole), id) != noNode;
    if (!isElsewhere && isOfEffect(id) == makesEffects && !hasNothingToShow(id, whole) &&
        !wasTakenOut(clone, id))
      add(clone, id);
  }
}

/// An effect in the master may be made from other members now: so is that in its clone.
void Members::takeControls(NodeId effect) {
  const Node* const master =
      isEffectGroup(node(effect)) ? draft_.find(masterOf(node(effect))) : nullptr;
  const Node* const before = master ? before_.find(master->id) : nullptr;
  if (!before || !isEffectGroup(*master) || !isEffectGroup(*before) ||
      controlLinks(*master) == controlLinks(*before))
    return;
  const Node& whole = wholeOf(now(), node(effect), *master);
  std::vector<Link> links = controlLinks(*master);
  for (Link& link : links) link.node = likenessOf(now(), whole, link.node);
  if (std::ranges::count(links, noNode, &Link::node) > 0) return;
  links.insert(links.begin(), {LinkRole::master, master->id});
  draft_.link(effect, std::move(links));
}

bool Members::isStillIn(NodeId original, NodeId whole) const {
  const Node* const there = draft_.find(original);
  return there && liesAmongMembers(now(), *there, whole);
}

/// A member whose original is none of the master any more goes, wherever somebody has put it in the
/// clone. A second one that he has made stays.
void Members::removeLeftOver(NodeId member) {
  const Node& clone = node(member);
  const Node* const was = before_.find(member);
  if (!hasMaster(&clone)) return;
  const Node* const original = was ? before_.find(masterOf(*was)) : nullptr;
  const Node* whole = nullptr;
  NodeId master = noNode;
  for (const Node* at = original ? earlier(clone.parent) : nullptr; at; at = before_.parent(*at)) {
    if (!hasMaster(at) || !liesAmongMembers(before_, *original, masterOf(*at))) continue;
    // It may follow what has taken the place of its master. One that stands alone loses nothing.
    const NodeId followed = followedBy(draft_, before_, at->id);
    if (!draft_.find(followed)) continue;
    whole = at;
    master = followed;
  }
  if (whole && !isStillIn(masterOf(clone), master) &&
      likenessOf(before_, *whole, original->id) == member)
    removeCloned(member, master);
}

/// But for what somebody has put into it, and members of the master that he has.
void Members::removeCloned(NodeId member, NodeId whole) {
  const auto isOwn = [&](const Node& each) {
    return hasMaster(&each) ? isStillIn(masterOf(each), whole) : !isHolder(now(), each);
  };
  if (holdsMembers(node(member))) {
    for (const NodeId id : membersOf(now(), member))
      if (draft_.find(id) && !isOwn(node(id))) removeCloned(id, whole);
    if (!node(member).children.isEmpty()) {
      if (hasMaster(draft_.find(member))) leaveMaster(draft_, member);
      return;
    }
  }
  draft_.remove(member);
}

/// What an effect in the master has made may stand alone by now: so does that in its clone.
void Members::takeSeparated(NodeId effect) {
  const Node* const master =
      isEffectGroup(node(effect)) ? draft_.find(masterOf(node(effect))) : nullptr;
  const NodeId clone = node(effect).parent;
  if (!master || isEffectGroup(*master) || masterOf(node(clone)) != master->parent) return;
  draft_.remove(effect);
  clones_.push_back(clone);
}

void Members::follow(const std::vector<NodeId>& clones) {
  for (const NodeId id : clones)
    if (draft_.find(id)) takeSeparated(id);
  for (const NodeId id : clones) {
    const Node* const clone = draft_.find(id);
    const Node* const master = clone ? draft_.find(masterOf(*clone)) : nullptr;
    if (!master || (clone->children.isEmpty() && master->children.isEmpty()) ||
        clone->treeNodeType == TreeNodeType::symbolInstance ||
        master->treeNodeType == TreeNodeType::symbolInstance || isEffectGroup(*clone) ||
        isShownBeside(now(), *clone, *master))
      continue;
    const bool isInClone = now().isWithin(*master, id);
    if (isUpToDate(id) && !isInClone) continue;
    if (!isInClone && !isMadeFrom(now(), master->id, id)) {
      if (likenessOf(now(), *master, master->id) == noNode) clones_.push_back(id);
    } else if (clone->treeNodeType != TreeNodeType::object) {
      // A clone that was put into its own master would grow without end, as would all others, and
      // one into which its master was put would be replaced together with that.
      leaveWithMembers(draft_, id);
    }
  }
  const std::size_t given = clones_.size();
  std::unordered_set<NodeId> ordered;
  for (const NodeId id : clones_)
    if (!isReverted_ && hasOwnOrder(draft_, before_, id)) ordered.insert(id);
  const auto forEach = [&](auto&& see) {
    for (std::size_t i = 0; i < clones_.size(); ++i)
      if (const Node* const clone = draft_.find(clones_[i]); clone && masterOf(*clone) != noNode)
        see(clones_[i]);
  };
  forEach([&](NodeId id) { take(id, false); });
  for (const NodeId id : clones)
    if (draft_.find(id)) takeControls(id);
  for (const NodeId id : clones)
    if (draft_.find(id)) removeLeftOver(id);
  forEach([&](NodeId id) {
    take(id, true);
    orderMembers(draft_, before_, id, ordered.contains(id));
  });
  // Somebody has taken all out that a new group is made of.
  for (std::size_t i = given; i < clones_.size(); ++i)
    if (draft_.find(clones_[i]) && node(clones_[i]).children.isEmpty()) draft_.remove(clones_[i]);
}

/// Clones of clones come when these have got and lost their members.
void follow(Draft& draft, const std::vector<NodeId>& clones, const Version& before,
            bool isReverted) {
  constexpr int mostGenerations = 8;
  std::map<int, std::vector<NodeId>> generations;
  for (const NodeId id : clones) {
    int generation = 0;
    for (NodeId at = id; generation < mostGenerations; ++generation) {
      at = followedBy(draft, draft.before(), at);
      if (at == noNode) break;
    }
    if (generation > 0) generations[generation].push_back(id);
  }
  for (const auto& [generation, each] : generations)
    Members(draft, before, isReverted).follow(each);
}

/// Connectors, dimensions and effects that have gone their own way are cloned anew.
void removeStrayed(Draft& draft, NodeId clone) {
  const auto node = [&](NodeId id) -> const Node& { return *draft.find(id); };
  const auto holdsOn = [&](NodeId id) { return isTiedLine(node(id)) || isEffectGroup(node(id)); };
  std::vector<NodeId> members = membersOf(draft.version(), clone);
  for (const NodeId line : membersOf(draft.version(), masterOf(node(clone)))) {
    const auto follows = [&](NodeId id) { return masterOf(node(id)) == line; };
    if (!holdsOn(line) || std::ranges::any_of(members, follows)) continue;
    const auto own = std::ranges::find_if(members, [&](NodeId id) {
      return holdsOn(id) && masterOf(node(id)) == noNode &&
             isTiedAlike(draft.version(), node(id), node(line));
    });
    if (own == members.end()) continue;
    draft.remove(*own);
    members.erase(own);
  }
}

}  // namespace

void followMembers(Draft& draft, const std::vector<NodeId>& clones, const Version& before) {
  follow(draft, clones, before, false);
}

bool lacksMembers(const Version& version, NodeId clone) {
  const Node& node = *version.find(clone);
  const Node& master = *version.find(masterOf(node));
  if (!holdsMembers(node) || !holdsMembers(master) || isShownBeside(version, node, master))
    return false;
  std::unordered_set<NodeId> there;
  version.forEachChild(node, [&](const Node& member) { there.insert(masterOf(member)); });
  const std::vector<NodeId> members = membersOf(version, master.id);
  return !std::ranges::all_of(members, [&](NodeId id) { return there.contains(id); });
}

void revertMembers(Draft& draft, const std::vector<NodeId>& clones) {
  for (const NodeId clone : clones)
    if (draft.find(clone)) removeStrayed(draft, clone);
  follow(draft, clones, draft.before(), true);
}

}  // namespace document
