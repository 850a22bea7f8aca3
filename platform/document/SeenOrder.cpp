#include "document/SeenOrder.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <ranges>
#include <tuple>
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

SeenOrder::SeenOrder(std::shared_ptr<Standing> standing, const Version& version,
                     const std::vector<NodeId>& nodes, double level, bool leadAway)
    : standing_(std::move(standing)), level_(level), leadAway_(leadAway), out_(standing_->way(1)) {
  bool hasBodies = false;
  for (const Node* const piece : piecesOf(version, nodes, {})) {
    auto part = partOf(version, *piece);
    if (!part) continue;
    if (parts_.empty() && originalUnder(version, *piece)) {
      copies_ = nodes;
      withOriginals_ = version.toKeep();
    }
    hasBodies |= !standing_->built(*piece).blocks().empty();
    parts_.push_back(std::move(*part));
  }
  if (!hasBodies) parts_.clear();
}

std::optional<SeenOrder::Part> SeenOrder::partOf(const Version& version, const Node& piece) const {
  if (isPartOfDimension(version, piece) || bodyAround(version, piece)) return std::nullopt;
  std::vector<BuiltBody::Block> blocks = standing_->built(piece).blocks();
  if (blocks.empty() && piece.path &&
      surelyLiesOn(standing_->ground().plane, piece, version.data().drawingProfile))
    blocks = {{areaOf(piece)}};
  if (blocks.empty()) return std::nullopt;
  const double level = standing_->levelOf(standing_->below(piece)) - level_;
  const RealPoint down = standing_->way(-level);
  for (BuiltBody::Block& each : blocks) {
    each.foot.transform(Matrix::translation(down.x, down.y));
    each.low += level;
    each.high += level;
  }
  const Node* const symbol = symbolAround(version, piece);
  return Part{symbol ? symbol->id : piece.id, std::move(blocks)};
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
      constexpr double standing = 2 * touching;
      const bool isBefore = least > -standing, isBehind = most < standing;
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
  std::vector<Changed> all;
  for (const Part& before : parts_) {
    Part part = before;
    for (BuiltBody::Block& each : part.blocks) {
      each.foot.transform(change);
      each.low *= growth;
      each.high *= growth;
    }
    const Rect room = roomOf(part);
    all.push_back({std::move(part), &before, room});
  }
  if (!change.isTranslation()) layTogether(draft, all);
  if (!copies_.empty() && !all.empty()) layAmongOthers(draft, all);
}

void SeenOrder::layTogether(Draft& draft, std::vector<Changed> all) const {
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

void SeenOrder::layAmongOthers(Draft& draft, const std::vector<Changed>& all) const {
  Rect around;
  std::unordered_set<NodeId> known;
  for (const Changed& each : all) {
    around.include(each.room);
    known.insert(each.part.id);
  }
  const Version version = draft.version();
  // By parents and places: how much speaks for lying behind each, or before it.
  std::map<NodeId, std::map<std::uint64_t, std::pair<const Node*, double>>> families;
  const Node& page = *withOriginals_.pageShowing(*withOriginals_.find(all.front().part.id));
  for (const Node* const piece : withOriginals_.drawn(page, around)) {
    const Node& shape = shapeOfBody(withOriginals_, *piece);
    if (!known.insert(shape.id).second) continue;
    const auto other = partOf(withOriginals_, shape);
    if (!other || (other->id != shape.id && known.contains(other->id))) continue;
    const Rect room = roomOf(*other);
    for (const Changed& copy : all) {
      if (!room.touches(copy.room)) continue;
      const auto [own, its] = siblingsAround(version, copy.part.id, other->id);
      if (own == its) continue;
      const auto [place, isSeen] = compare(*other, copy.part);
      const bool isBehind = place == Place::before || (place == Place::unknown && leadAway_);
      if (!isBehind && place != Place::behind) continue;
      constexpr double wouldBeSeen = 1e-4;
      auto& [node, reasons] = families[its->parent][its->place];
      node = its;
      reasons += (isBehind ? 1 : -1) * (isSeen ? 1 : wouldBeSeen);
    }
  }
  const auto wholeOf = [&](const std::vector<NodeId>& nodes) {
    return inStackingOrder(version, withPartners(version, nodes, Partners::effects));
  };
  for (const auto& [parent, others] : families) {
    const Node* next = nullptr;
    double most = 0, sum = 0;
    for (const auto& [node, reasons] : others | std::views::values | std::views::reverse) {
      sum += reasons;
      if (sum > most) std::tie(most, next) = std::pair(sum, node);
    }
    if (!next) continue;
    std::vector<NodeId> moved = wholeOf(copies_);
    std::erase_if(moved, [&](NodeId id) { return version.find(id)->parent != next->parent; });
    layBehind(draft, wholeOf({next->id}).front(), moved);
  }
}

}  // namespace document
