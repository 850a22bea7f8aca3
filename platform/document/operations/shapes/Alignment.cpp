#include "document/operations/shapes/Alignment.h"

#include <algorithm>
#include <unordered_map>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/Log.h"
#include "document/MeasuringGround.h"
#include "document/Paper.h"
#include "document/Reach.h"
#include "document/Recipe.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "document/TransactionTable.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Ties.h"
#include "document/snapping/ObjectPoints.h"
#include "names/texts/shapes.h"
#include "text/Layout.h"

Result LogAlign(const document::Subject& objects, IDrawAlignDistributeData data) {
  data.isDistributing = false;
  return document::log(objects, document::Operation::align, data);
}

Result LogDistribute(const document::Subject& objects, IDrawAlignDistributeData data) {
  data.isDistributing = true;
  data.plane = {};
  return document::log(objects, document::Operation::distribute, data);
}

namespace document::operations {

namespace {

using Data = IDrawAlignDistributeData;
using Side = Data::Side;
using Target = Data::Target;

/// The room that something takes in one direction.
struct Span {
  double low = 0;
  double high = 0;

  double at(Side side) const {
    return side == Side::first ? high : side == Side::second ? low : (low + high) / 2;
  }
  double size() const { return high - low; }
  Span moved(double by) const { return {low + by, high + by}; }
};

Span across(const Rect& box) {
  return {double(box.left), double(box.right)};
}

Span upwards(const Rect& box) {
  return {double(box.bottom), double(box.top)};
}

const DimensionRecipe* dimensionOf(const Node& node) {
  return node.details && node.details->recipe ? node.details->recipe->as<DimensionRecipe>()
                                              : nullptr;
}

/// The part that a dimension or callout tells about, if that is chosen with it. On a body one can
/// hold any of its sides.
NodeId chosenPartOf(const Work& work, const Node& node) {
  if (!dimensionOf(node)) return noNode;
  for (const Link& tie : node.details->links.to) {
    const Node* const part = work.version().find(shapeOfBody(work.version(), tie.node));
    if (part && isTie(node, tie) && work.isMoving(*part)) return part->id;
  }
  return noNode;
}

/// The end of a connector that is free, where the other one is held.
std::optional<Point> freeEndOf(const Node& node) {
  if (node.pathType != PathType::connector || !node.details || !node.path) return std::nullopt;
  const bool isStartHeld = node.details->links.find(LinkRole::start) != noNode;
  const bool isEndHeld = node.details->links.find(LinkRole::end) != noNode;
  if (isStartHeld == isEndHeld) return std::nullopt;
  const std::vector<Point>& points = node.path->points;
  return node.transformation.map(isStartHeld ? points.back() : points.front());
}

}  // namespace

Rect boxInLine(const Matrix& flat, const Version& version, const Node& node) {
  if (const auto end = freeEndOf(node)) return Rect::between(flat.map(*end), flat.map(*end));
  const DimensionRecipe* const dimension = dimensionOf(node);
  const auto isHeld = [&](const Link& tie) { return tie.node != noNode && isTie(node, tie); };
  const bool isCallout = dimension && dimension->kind == DimensionRecipe::Kind::leader;
  if (!dimension || (!isCallout && std::ranges::none_of(node.details->links.to, isHeld)))
    return wholeBoxIn(flat, version, {node.id});
  const Point place = rounded(flat.map(RealPoint(dimension->text)));
  if (!isCallout) return Rect::between(place, place);
  Rect words;
  version.forEachChild(node, [&](const Node& member) {
    const bool isBalloon =
        member.path && !member.path->isEmpty() && member.path->types.back().isClosed();
    if (isText(member) || isBalloon) words.include(wholeBoxIn(flat, version, {member.id}));
  });
  return words;
}

namespace {

/// Objects that keep their places to each other.
struct Block {
  std::vector<NodeId> nodes;
  Rect box;
};

/// A text can be brought into line by the foot of its letters.
Span upwardsOf(const Matrix& flat, const Work& work, const Block& block, Data::TextOrigin origin) {
  const Node& node = work.node(block.nodes.front());
  // Bent letters have left their lines.
  if (origin != Data::TextOrigin::box && isText(node) && !node.details->bends) {
    const auto lines = node.details->layout->lines(node.details->frame);
    if (!lines.empty()) {
      const text::Line& line = origin == Data::TextOrigin::firstLine ? lines.front() : lines.back();
      const double foot = flat.map(node.transformation.map(line.start)).y;
      return {foot, foot};
    }
  }
  return upwards(block.box);
}

/// Where it lies is up to others: a connector to both its ends, words to the shape that is chosen
/// with them, and dimensions to their part.
bool isPlacedByOthers(const Work& work, const Node& node) {
  const Node* const shape = isText(node) ? work.version().find(shapeOf(node)) : nullptr;
  return (shape && work.isMoving(*shape)) || chosenPartOf(work, node) != noNode ||
         (node.pathType == PathType::connector && node.details &&
          node.details->links.find(LinkRole::start) != noNode &&
          node.details->links.find(LinkRole::end) != noNode);
}

/// On the page bodies line up by all that is seen of them there. What is drawn on one, as a hole, a
/// label or a boss, is brought into line with its face.
bool countsBodies(const Work& work, const Data& data) {
  if (work.nodes.empty() || !data.plane.isIdentity()) return false;
  if (!data.isDistributing && data.target != Target::object) return true;
  const Version& version = work.version();
  const NodeId first = work.nodes.front();
  const Rect around = boxWithBody(version, work.node(first));
  return std::ranges::none_of(work.nodes, [&](NodeId id) {
    const Node& node = work.node(id);
    if (node.treeNodeType != TreeNodeType::object || isPlacedByOthers(work, node)) return false;
    const Node* const body = bodyOf(version, node);
    return !body || (!data.isDistributing && id != first && version.box(*body).touches(around));
  });
}

/// A blend that is selected as such is moved as a whole, with all that it leads between.
std::vector<Block> blocksOf(const Work& work, const Matrix& flat, bool hasBodies) {
  const Version& version = work.version();
  std::vector<Block> blocks;
  std::unordered_map<NodeId, std::size_t> blockOf;
  for (const NodeId chosen : work.nodes) {
    // Words that are chosen alone stand for the dimension or callout that they belong to.
    const Node& node = work.node(chosen);
    const NodeId id = isPartOfDimension(version, node) ? node.parent : chosen;
    if (isPlacedByOthers(work, work.node(id)) || blockOf.contains(id)) continue;
    blockOf.emplace(id, blocks.size());
    blocks.push_back({{id}, boxInLine(flat, version, work.node(id))});
    const Node* const body = hasBodies ? bodyOf(version, work.node(id)) : nullptr;
    if (body) blocks.back().box.include(version.box(*body));
  }
  const auto holderOf = [&](NodeId control) {
    const Node* node = version.find(control);
    while (node && !blockOf.contains(node->id)) node = version.parent(*node);
    return node ? &blocks[blockOf.at(node->id)] : nullptr;
  };
  for (const NodeId id : work.given) {
    const Node* const effect = version.find(id);
    if (!effect || !isEffectGroup(*effect)) continue;
    std::vector<Block*> parts;
    for (const NodeId control : nodesMeant(version, {id}, {}, Partners::controls)) {
      Block* const block = holderOf(control);
      if (block && std::ranges::count(parts, block) == 0) parts.push_back(block);
    }
    if (parts.size() < 2) continue;
    // The first one chosen tells where others are aligned to.
    Block& whole = **std::ranges::min_element(parts);
    const Rect seen = wholeBoxIn(flat, version, {effect->id});
    whole.box.include(seen);
    for (Block* const part : parts) {
      if (part == &whole) continue;
      whole.box.include(part->box);
      for (const NodeId node : part->nodes) blockOf[node] = std::size_t(&whole - blocks.data());
      whole.nodes.insert(whole.nodes.end(), part->nodes.begin(), part->nodes.end());
      part->nodes.clear();
    }
    // What flies is brought into line where it is now.
    if (isKeyFrameBlend(version, *effect)) whole.box = seen;
  }
  // Dimensions follow their part anyway. Callouts would stay behind.
  for (const NodeId id : work.nodes) {
    const DimensionRecipe* const dimension = dimensionOf(work.node(id));
    if (!dimension || dimension->kind != DimensionRecipe::Kind::leader) continue;
    if (Block* const block = holderOf(chosenPartOf(work, work.node(id))))
      block->nodes.push_back(id);
  }
  std::erase_if(blocks, [](const Block& block) { return block.nodes.empty(); });
  return blocks;
}

/// How far to go from a place to the nearest line of a grid.
double toGrid(double place, double line, double step) {
  return std::round((place - line) / step) * step + line - place;
}

/// One direction of the drawing: what the operation makes of it.
struct Direction {
  Side side = Side::none;
  std::vector<Span> spans;
  Span page;
  double point = 0;
  double gridStep = 0;

  std::vector<double> aligned(Target target) const {
    std::vector<double> ways(spans.size());
    if (side == Side::none || side == Side::gaps) return ways;
    for (std::size_t i = 0; i < spans.size(); ++i) {
      const double place = spans[i].at(side);
      switch (target) {
        case Target::object:
          ways[i] = spans.front().at(side) - place;
          break;
        case Target::page:
          ways[i] = page.at(side) - place;
          break;
        case Target::pageCentre:
          ways[i] = page.at(Side::centre) - place;
          break;
        case Target::grid:
          ways[i] = gridStep > 0 ? toGrid(place, point, gridStep) : 0;
          break;
        case Target::point:
          ways[i] = point - place;
          break;
      }
    }
    return ways;
  }

  std::vector<double> distributed(bool overPage) const {
    std::vector<double> ways(spans.size());
    if (side == Side::none || spans.size() < (overPage ? 2u : 3u)) return ways;
    std::vector<std::size_t> order(spans.size());
    for (std::size_t i = 0; i < order.size(); ++i) order[i] = i;
    std::ranges::stable_sort(order, {}, [&](std::size_t i) { return spans[i].at(side); });

    // The outermost stay, or go to the borders of the page.
    Span first = spans[order.front()], last = spans[order.back()];
    if (overPage) {
      first = first.moved(page.low - first.low);
      last = last.moved(page.high - last.high);
    }
    const double steps = double(spans.size() - 1);
    double gap = 0;
    if (side == Side::gaps) {
      gap = last.high - first.low;
      for (const Span& span : spans) gap -= span.size();
      gap /= steps;
    }
    double next = first.low;
    for (std::size_t i = 0; i < order.size(); ++i) {
      const Span& span = spans[order[i]];
      if (side == Side::gaps) {
        ways[order[i]] = next - span.low;
        next += span.size() + gap;
      } else {
        const double from = first.at(side), to = last.at(side);
        ways[order[i]] = from + (to - from) * double(i) / steps - span.at(side);
      }
    }
    return ways;
  }
};

}  // namespace

Result alignOrDistribute(Work& work, Data& data) {
  const Version& version = work.version();
  const Rect page = work.nodes.empty() ? Rect() : paperOf(version, work.node(work.nodes.front()));
  const bool isOn = data.isDistributing;
  const Matrix flat = data.plane.inverted();
  const RealPoint point = flat.map(RealPoint(data.point));
  Direction level{isOn || data.isHorizontal ? data.horizontal : Side::none,
                  {},
                  across(page),
                  point.x,
                  double(data.gridStep.x)};
  Direction upright{isOn || data.isVertical ? data.vertical : Side::none,
                    {},
                    upwards(page),
                    point.y,
                    double(data.gridStep.y)};
  const std::vector<Block> blocks = blocksOf(work, flat, countsBodies(work, data));
  for (const Block& block : blocks) {
    const bool isAlone = !isOn && block.nodes.size() == 1;
    level.spans.push_back(across(block.box));
    upright.spans.push_back(isAlone ? upwardsOf(flat, work, block, data.textOrigin)
                                    : upwards(block.box));
  }

  const auto dx = isOn ? level.distributed(data.overPage) : level.aligned(data.target);
  const auto dy = isOn ? upright.distributed(data.overPage) : upright.aligned(data.target);
  bool moved = false;
  for (std::size_t i = 0; i < blocks.size(); ++i) {
    const Point by = rounded(data.plane.mapVector({dx[i], dy[i]}));
    if (by == Point{}) continue;
    if (const auto plane = data.plane.isIdentity() ? planeOfMove(version, by) : data.plane)
      work.draft.moveOn(*plane);
    for (const NodeId id : nodesMeant(version, blocks[i].nodes, toMove, Partners::places))
      work.draft.shift(id, by.x, by.y);
    moved = true;
  }
  return moved ? Result() : refused(texts::operationInLineAlready);
}

}  // namespace document::operations
