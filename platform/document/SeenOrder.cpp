#include "document/SeenOrder.h"

#include <algorithm>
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

/// Siblings of which some have to lie behind others.
class Siblings {
 public:
  void lay(const Node* behind, const Node* before) {
    hasOthers_ |= behind->place > before->place;
    behind_[before].push_back(behind);
    for (const Node* const each : {behind, before}) all_[each->place] = each;
  }
  /// Each only goes back, right behind the next one: so what tells about it stays before it.
  void carryOut(Draft& draft, const Version& version) const {
    if (!hasOthers_) return;
    const auto wholeOf = [&](const Node* part) {
      return inStackingOrder(version, withPartners(version, {part->id}, Partners::effects));
    };
    const std::vector<const Node*> order = inOrder();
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
  /// As they were, but each after all that lies behind it.
  std::vector<const Node*> inOrder() const {
    std::vector<const Node*> order;
    std::unordered_set<const Node*> known, done;
    for (const Node* const each : all_ | std::views::values) {
      std::vector<const Node*> open{each};
      while (!open.empty()) {
        const Node* const part = open.back();
        if (!known.insert(part).second) {
          open.pop_back();
          if (done.insert(part).second) order.push_back(part);
        } else if (const auto behind = behind_.find(part); behind != behind_.end()) {
          std::vector<const Node*> first = behind->second;
          std::erase_if(first, [&](const Node* other) { return known.contains(other); });
          std::ranges::sort(first, std::ranges::greater(), &Node::place);
          open.insert(open.end(), first.begin(), first.end());
        }
      }
    }
    return order;
  }

  std::map<std::uint64_t, const Node*> all_;
  std::unordered_map<const Node*, std::vector<const Node*>> behind_;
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

SeenOrder::Place SeenOrder::compare(const Part& one, const Part& other) const {
  double least = HUGE_VAL, most = -HUGE_VAL;
  for (const BuiltBody::Block& own : one.blocks)
    for (const BuiltBody::Block& its : other.blocks) {
      const std::vector<double> passage = passageOver(its.foot, own.foot, out_);
      if (passage.empty()) continue;
      // How much higher the first one is where both are seen in one place.
      const double low = std::max(passage.front(), own.low - its.high - touching),
                   high = std::min(passage.back(), own.high - its.low + touching);
      if (high - low <= touching) continue;
      least = std::min(least, low);
      most = std::max(most, high);
    }
  if (least > most) return Place::apart;
  const bool isBefore = least >= -touching, isBehind = most <= touching;
  // One reaches into the other.
  if (isBefore == isBehind) return Place::unknown;
  return isBefore ? Place::before : Place::behind;
}

Rect SeenOrder::boxOf(const Part& part) const {
  Rect box;
  for (const BuiltBody::Block& each : part.blocks)
    for (const RealPoint up : {out_ * each.low, out_ * each.high})
      box.include(Matrix::translation(up.x, up.y).mapBox(each.foot.pointBox()));
  return box;
}

void SeenOrder::layAnew(Draft& draft, const Matrix& change, double growth) const {
  std::vector<std::pair<Rect, Part>> seen;
  for (Part part : parts_) {
    for (BuiltBody::Block& each : part.blocks) {
      each.foot.transform(change);
      each.low *= growth;
      each.high *= growth;
    }
    const Rect box = boxOf(part);
    seen.emplace_back(box, std::move(part));
  }
  std::ranges::sort(seen, {}, [](const auto& each) { return each.first.left; });
  const Version version = draft.version();
  std::map<NodeId, Siblings> families;
  for (auto one = seen.begin(); one != seen.end(); ++one)
    for (auto other = one + 1; other != seen.end() && other->first.left < one->first.right;
         ++other) {
      if (!one->first.touches(other->first)) continue;
      auto [behind, before] = siblingsAround(version, one->second.id, other->second.id);
      if (behind == before) continue;
      const Place place = compare(one->second, other->second);
      if (place == Place::apart) continue;
      if (place == Place::before || (place == Place::unknown && behind->place > before->place))
        std::swap(behind, before);
      families[behind->parent].lay(behind, before);
    }
  for (const auto& [parent, siblings] : families) siblings.carryOut(draft, version);
}

}  // namespace document
