/*
 * Sorts nodes by the order in which they are painted, finds where a combined object belongs, lists
 * what lies behind a part, and inserts nodes behind another one. Sorting compares chains of
 * places, from the layer down to the node itself, and nodes with the same parent share one chain.
 */
#include "document/Stacking.h"

#include <algorithm>
#include <ranges>
#include <unordered_map>
#include <utility>

#include "document/EffectGroups.h"

namespace document {

namespace {

using Levels = std::vector<std::uint64_t>;

/// The places of a node and of all that it lies in, from its layer down. Layers are counted, since
/// those of the master page have places of their own.
Levels placesOf(const Version& version, const Node* node) {
  Levels places;
  for (; node && !isStructural(node->treeNodeType); node = version.parent(*node)) {
    places.push_back(node->place);
  }
  if (const Node* page = node ? version.parent(*node) : nullptr) {
    places.push_back(page->children.tree().indexOf(node->place));
  }
  std::ranges::reverse(places);
  return places;
}

struct Entry {
  const Levels* around;
  std::uint64_t place;
  NodeId id;

  // Beyond the chain of its parents a node answers with its own place, so chains of different
  // length can be compared level by level.
  std::uint64_t at(std::size_t depth) const {
    return depth < around->size() ? (*around)[depth] : place;
  }
};

// The loop includes the depth `shared`, where the shorter chain gives the node's own place. A
// group with chain {0} and place 5 and its member with chain {0, 5} and place 7 agree at depths 0
// and 1; the shorter chain then puts the group first.
bool isBehind(const Entry& a, const Entry& b) {
  if (a.around == b.around) return a.place < b.place;
  const std::size_t shared = std::min(a.around->size(), b.around->size());
  for (std::size_t depth = 0; depth <= shared; ++depth) {
    if (a.at(depth) != b.at(depth)) return a.at(depth) < b.at(depth);
  }
  return std::pair(a.around->size(), a.id) < std::pair(b.around->size(), b.id);
}

}  // namespace

std::vector<NodeId> inStackingOrder(const Version& version, const std::vector<NodeId>& nodes) {
  std::unordered_map<NodeId, Levels> parents;
  std::vector<Entry> entries;
  entries.reserve(nodes.size());
  for (const NodeId id : nodes) {
    const Node& node = *version.find(id);
    const auto [parent, isNew] = parents.try_emplace(node.parent);
    if (isNew) parent->second = placesOf(version, version.parent(node));
    // The pointer stays valid while more parents are added, because an unordered_map doesn't move
    // its elements when it rehashes.
    entries.push_back({&parent->second, node.place, id});
  }
  std::ranges::sort(entries, isBehind);
  std::vector<NodeId> sorted;
  sorted.reserve(entries.size());
  for (const Entry& entry : entries) sorted.push_back(entry.id);
  return sorted;
}

// `parts` must not be empty: if none lies on a page of its own, the last one is taken.
NodeId placeOfWhole(const Version& version, const std::vector<NodeId>& parts) {
  const auto isOfOnePage = [&](NodeId id) {
    const Node* const page = version.pageOf(*version.find(id));
    return page && page->id != masterPage;
  };
  const auto frontmost = std::ranges::find_if(parts | std::views::reverse, isOfOnePage);
  return frontmost == parts.rend() ? parts.back() : *frontmost;
}

std::vector<const Node*> partsBehind(const Version& version, const Node& part, const Rect& around) {
  std::vector<const Node*> parts;
  const Node* const page = version.pageShowing(part);
  if (!page) return parts;
  const std::vector<const Node*> drawn = version.drawn(*page, around);
  const auto end = std::ranges::partition_point(
      drawn, [&](const Node* each) { return version.isBehind(*each, part); });
  const Node* last = nullptr;
  for (const Node* const each : std::ranges::subrange(drawn.begin(), end) | std::views::reverse) {
    const Node* const group = bodyOf(version, *each);
    // Members of one body that follow each other count once. A free part between them doesn't
    // reset `last`, but another body does.
    if (group && group == std::exchange(last, group)) continue;
    parts.push_back(group ? version.find(controlsOf(*group).front()) : each);
  }
  return parts;
}

/// The middle one first: so each half has half of the room between two neighbours, where one after
/// the other would soon have used it up.
void layBehind(Draft& draft, NodeId reference, std::span<const NodeId> nodes) {
  // Of five nodes the third goes right behind the reference, then the first two behind the third,
  // and the last two between it and the reference, so their order is kept.
  if (nodes.empty()) return;
  const std::size_t half = nodes.size() / 2;
  draft.move(nodes[half], Spot::directlyBehind(*draft.find(reference)));
  layBehind(draft, nodes[half], nodes.first(half));
  layBehind(draft, reference, nodes.subspan(half + 1));
}

}  // namespace document
