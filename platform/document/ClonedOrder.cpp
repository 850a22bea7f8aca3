// The order of what a clone holds: that of its master, but for what somebody has put elsewhere in
// the clone itself.
#include <algorithm>
#include <functional>
#include <unordered_map>

#include "document/ClonedParts.h"
#include "document/Clones.h"
#include "document/EffectGroups.h"
#include "document/Masters.h"

namespace document {

namespace {

struct Places {
  std::uint64_t here, there;
};

/// Of the members beside those that they follow, from the back: before this change, or as they have
/// come by that. Effects go with these.
std::vector<std::pair<NodeId, Places>> placesBefore(const Draft& draft, const Version& before,
                                                    NodeId clone) {
  const auto asItCame = [&](NodeId id) {
    const Node* const was = before.find(id);
    return was ? was : draft.find(id);
  };
  std::vector<std::pair<NodeId, Places>> places;
  asItCame(clone)->children.fromBack([&](NodeId id) {
    const Node& member = *asItCame(id);
    const Node* const theirs = asItCame(masterOf(member));
    if (theirs && theirs->parent == masterOf(*draft.find(clone)) && !isEffectGroup(*theirs))
      places.emplace_back(id, Places{member.place, theirs->place});
  });
  return places;
}

/// What is new, or has gone elsewhere in the master, goes where it lies on and below the same as
/// there, but for what somebody has put elsewhere himself.
std::vector<NodeId> inOwnOrder(const Draft& draft, const Version& version, NodeId clone,
                               const std::vector<NodeId>& likeMaster) {
  const auto before = placesBefore(draft, version, clone);
  const auto goesAlong = [&](NodeId id) {
    const auto found = std::ranges::find(before, id, &std::pair<NodeId, Places>::first);
    if (found == before.end()) return true;
    const Places& was = found->second;
    const Node* const theirs = draft.find(masterOf(*draft.find(id)));
    return theirs && theirs->place != was.there &&
           std::ranges::all_of(before, [&](const auto& other) {
             return (other.second.here < was.here) == (other.second.there < was.there);
           });
  };
  std::unordered_map<NodeId, std::size_t> levels;
  for (const NodeId id : likeMaster) levels.emplace(id, levels.size());
  std::vector<NodeId> order = likeMaster;
  const auto moving = std::ranges::stable_partition(order, std::not_fn(goesAlong));
  const std::vector<NodeId> moved(moving.begin(), moving.end());
  order.erase(moving.begin(), moving.end());
  std::ranges::sort(order, {}, [&](NodeId id) { return draft.find(id)->place; });
  for (const NodeId id : moved) {
    auto spot = order.begin();
    int wrong = 0, fewest = 0;
    for (auto next = order.begin(); next != order.end();) {
      wrong += levels[*next++] < levels[id] ? -1 : 1;
      if (wrong >= fewest) continue;
      fewest = wrong;
      spot = next;
    }
    order.insert(spot, id);
  }
  return order;
}

/// What only the clone has, such as a label of its own, stays on top when it was there. Otherwise
/// it goes with what it lies on, and an effect with its object.
std::vector<NodeId> withOwn(const Draft& draft, const Version& before, NodeId clone,
                            const std::vector<NodeId>& cloned) {
  const auto lastCloned = [&](const Version& version) {
    std::uint64_t last = 0;
    if (const Node* const group = version.find(clone))
      version.forEachChild(*group, [&](const Node& member) {
        if (hasMaster(&member)) last = member.place;
      });
    return last;
  };
  const std::uint64_t lastBefore = lastCloned(before), lastNow = lastCloned(draft.version());
  const auto isOnTop = [&](const Node& member) {
    const Node* const was = before.find(member.id);
    const bool hasStayed = was && was->parent == clone && was->place == member.place;
    return member.place > (hasStayed ? lastBefore : lastNow);
  };
  std::unordered_map<NodeId, std::vector<NodeId>> with;
  for (const NodeId id : cloned) with[id];
  std::vector<NodeId> onTop;
  NodeId below = noNode;
  draft.version().forEachChild(*draft.find(clone), [&](const Node& member) {
    if (with.contains(member.id)) {
      with[below = member.id].push_back(member.id);
      return;
    }
    const auto controls = isEffectGroup(member) ? controlsOf(member) : std::vector<NodeId>();
    const auto object =
        std::ranges::find_if(controls, [&](NodeId at) { return with.contains(at); });
    if (object != controls.end())
      with[*object].push_back(member.id);
    else
      (isOnTop(member) ? onTop : with[below]).push_back(member.id);
  });
  std::vector<NodeId> all = with[noNode];
  for (const NodeId id : cloned) all.insert(all.end(), with[id].begin(), with[id].end());
  all.insert(all.end(), onTop.begin(), onTop.end());
  return all;
}

}  // namespace

NodeId followedBy(const Draft& draft, const Version& before, NodeId member) {
  const Node *const now = draft.find(member), *const was = before.find(member);
  const NodeId master = now ? masterOf(*now) : noNode;
  return master == noNode && was ? masterOf(*was) : master;
}

bool hasOwnOrder(const Draft& draft, const Version& before, NodeId clone) {
  return !std::ranges::is_sorted(placesBefore(draft, before, clone), {},
                                 [](const auto& member) { return member.second.there; });
}

void orderMembers(Draft& draft, const Version& before, NodeId clone, bool isOwn) {
  const auto node = [&](NodeId id) -> const Node& { return *draft.find(id); };
  std::unordered_map<NodeId, NodeId> members;
  node(clone).children.fromBack(
      [&](NodeId id) { members.emplace(followedBy(draft, before, id), id); });
  std::vector<NodeId> ordered;
  node(masterOf(node(clone))).children.fromBack([&](NodeId id) {
    if (const auto found = members.find(id); found != members.end())
      ordered.push_back(found->second);
  });
  if (isOwn) {
    for (const NodeId id : ordered)
      if (isEffectGroup(node(id)) && !before.find(id))
        draft.move(id, spotOfEffect(draft.version(), node(id)));
    std::erase_if(ordered, [&](NodeId id) { return isEffectGroup(node(id)); });
    ordered = inOwnOrder(draft, before, clone, ordered);
  }
  if (ordered.size() < node(clone).children.size())
    ordered = withOwn(draft, before, clone, ordered);
  if (!std::ranges::is_sorted(ordered, {}, [&](NodeId id) { return node(id).place; }))
    draft.rearrange(ordered);
}

}  // namespace document
