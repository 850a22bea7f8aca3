#include "document/SeenOrder.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <ranges>
#include <unordered_map>
#include <unordered_set>

#include "document/CoveredAreas.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "document/Reach.h"
#include "document/Stacking.h"
#include "document/Standing.h"
#include "document/Symbols.h"

namespace document {

namespace {

/// Those in one group or layer that hold two parts, or are these. Null where there are none.
std::pair<const Node*, const Node*> siblingsAround(const Version& version, NodeId one,
                                                   NodeId other) {
  const auto above = [&](const Node* node) {
    const Node* const parent = version.parent(*node);
    return isStructural(parent->treeNodeType) ? nullptr : parent;
  };
  for (const Node* a = version.find(one); a; a = above(a))
    for (const Node* b = version.find(other); b; b = above(b))
      if (a->parent == b->parent) return {a, b};
  return {};
}

using Parts = std::vector<const Node*>;
using Behind = std::unordered_map<const Node*, Parts>;

/// As they are given, but each after all that lies behind it.
Parts inOrder(const Parts& all, const Behind& behind) {
  std::unordered_map<const Node*, std::size_t> places;
  for (std::size_t i = 0; i < all.size(); ++i) places[all[i]] = i;
  Parts order;
  std::unordered_set<const Node*> known, done;
  for (const Node* const each : all) {
    Parts open{each};
    while (!open.empty()) {
      const Node* const part = open.back();
      if (!known.insert(part).second) {
        open.pop_back();
        if (done.insert(part).second) order.push_back(part);
      } else if (const auto others = behind.find(part); others != behind.end()) {
        Parts first = others->second;
        std::erase_if(first, [&](const Node* other) { return known.contains(other); });
        std::ranges::sort(first, std::ranges::greater(),
                          [&](const Node* other) { return places.at(other); });
        open.insert(open.end(), first.begin(), first.end());
      }
    }
  }
  return order;
}

/// Siblings of which some have to lie behind others.
class Siblings {
 public:
  void lay(const Node* behind, const Node* before, bool isSeen) {
    hasOthers_ |= behind->place > before->place;
    if (isSeen) behind_[before].push_back(behind);
    likely_[before].push_back(behind);
    for (const Node* const each : {behind, before}) all_[each->place] = each;
  }
  /// Each only goes back, right behind the next one: so what tells about it stays before it.
  void carryOut(Draft& draft, const Version& version) const {
    if (!hasOthers_) return;
    const auto wholeOf = [&](const Node* part) {
      return inStackingOrder(version, withPartners(version, {part->id}, Partners::effects));
    };
    const auto parts = all_ | std::views::values;
    // What is seen decides where it contradicts the rest.
    const Parts order = inOrder(inOrder({parts.begin(), parts.end()}, likely_), behind_);
    const Node* next = order.back();
    std::vector<NodeId> moved;
    const auto moveAll = [&] {
      std::ranges::reverse(moved);
      layBehind(draft, wholeOf(next).front(), moved);
      moved.clear();
    };
    for (const Node* const each : order | std::views::reverse | std::views::drop(1)) {
      if (each->place > next->place) {
        std::ranges::copy(wholeOf(each) | std::views::reverse, std::back_inserter(moved));
      } else {
        moveAll();
        next = each;
      }
    }
    moveAll();
  }

 private:
  std::map<std::uint64_t, const Node*> all_;
  Behind behind_, likely_;
  bool hasOthers_ = false;
};

}  // namespace

SeenOrder::SeenOrder(Standing& standing, const Version& version, const std::vector<NodeId>& nodes)
    : out_(standing.way(1)) {
  const StandingGround& ground = standing.ground();
  bool hasBodies = false;
  for (const Node* const piece : piecesOf(version, nodes, {})) {
    if (isPartOfDimension(version, *piece) || bodyAround(version, *piece)) continue;
    std::vector<BuiltBody::Block> blocks = standing.built(*piece).blocks();
    hasBodies |= !blocks.empty();
    if (blocks.empty() && piece->path &&
        surelyLiesOn(ground.plane, *piece, version.data().drawingProfile))
      blocks = {{areaOf(*piece)}};
    if (blocks.empty()) continue;
    const double level = standing.levelOf(standing.below(*piece));
    const RealPoint down = standing.way(-level);
    for (BuiltBody::Block& each : blocks) {
      each.foot.transform(Matrix::translation(down.x, down.y));
      each.low += level;
      each.high += level;
    }
    const Node* const symbol = symbolAround(version, *piece);
    parts_.push_back({symbol ? symbol->id : piece->id, std::move(blocks)});
  }
  if (!hasBodies) parts_.clear();
}

SeenOrder::Relation SeenOrder::compare(const Part& one, const Part& other) const {
  struct Range {
    double least = HUGE_VAL, most = -HUGE_VAL;
    void include(double low, double high) {
      least = std::min(least, low);
      most = std::max(most, high);
    }
    Place place() const {
      if (least > most) return Place::apart;
      const bool isBefore = least >= -touching, isBehind = most <= touching;
      // One reaches into the other.
      if (isBefore == isBehind) return Place::unknown;
      return isBefore ? Place::before : Place::behind;
    }
  };
  // How much higher the first one is where both are seen in one place, or would be.
  Range seen, likely;
  for (const BuiltBody::Block& own : one.blocks)
    for (const BuiltBody::Block& its : other.blocks) {
      const std::vector<double> passage = passageOver(its.foot, own.foot, out_);
      if (passage.empty()) continue;
      const double low = std::max(passage.front(), own.low - its.high - touching),
                   high = std::min(passage.back(), own.high - its.low + touching);
      if (high - low > touching) seen.include(low, high);
      // What stands higher than the other one reaches isn't beside that.
      if (std::min(own.high, its.high) - std::max(own.low, its.low) > touching)
        likely.include(passage.front(), passage.back());
    }
  const bool isSeen = seen.place() != Place::apart;
  return {(isSeen ? seen : likely).place(), isSeen};
}

Rect SeenOrder::roomOf(const Part& part) const {
  constexpr double growth = 4;
  Rect room;
  for (const BuiltBody::Block& each : part.blocks)
    for (const double level : {each.low, std::lerp(each.low, each.high, growth)}) {
      const RealPoint up = out_ * level;
      room.include(Matrix::translation(up.x, up.y).mapBox(each.foot.pointBox()));
    }
  return room;
}

void SeenOrder::layAnew(Draft& draft, const Matrix& change, double growth) const {
  struct Changed {
    Rect room;
    Part part;
    const Part* before;
  };
  std::vector<Changed> all;
  for (const Part& before : parts_) {
    Part part = before;
    for (BuiltBody::Block& each : part.blocks) {
      each.foot.transform(change);
      each.low *= growth;
      each.high *= growth;
    }
    const Rect room = roomOf(part);
    all.emplace_back(room, std::move(part), &before);
  }
  std::ranges::sort(all, {}, [](const Changed& each) { return each.room.left; });
  const Version version = draft.version();
  std::map<NodeId, Siblings> families;
  for (auto one = all.begin(); one != all.end(); ++one)
    for (auto other = one + 1; other != all.end() && other->room.left < one->room.right; ++other) {
      if (!one->room.touches(other->room)) continue;
      auto [behind, before] = siblingsAround(version, one->part.id, other->part.id);
      if (behind == before) continue;
      const auto [place, isSeen] = compare(one->part, other->part);
      if (place == Place::apart || (place == Place::unknown && !isSeen)) continue;
      if (place == Place::before || (place == Place::unknown && behind->place > before->place))
        std::swap(behind, before);
      // Who had laid them otherwise goes on with that until one covers the other.
      if (!isSeen && behind->place > before->place &&
          compare(*one->before, *other->before).place == place)
        continue;
      families[behind->parent].lay(behind, before, isSeen);
    }
  for (const auto& [parent, siblings] : families) siblings.carryOut(draft, version);
}

}  // namespace document
