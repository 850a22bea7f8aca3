// A room is furnished with blocks that stand on one ground, some below a lid or a table top that
// juts out. They are as far apart as they stand, and on a floor that is drawn as much higher than
// others, whichever of their corners are measured and whatever is moved.
#include "document/operations/Transforms.h"
#include "src/technical/BuildingHand.h"

namespace {

using document::NodeId;

class StandingWalk : public BuildingHand {
 protected:
  struct Furniture {
    Place low, high;
    /// The last one is its top.
    std::vector<NodeId> parts;

    Place corner(int number) const {
      return {number & 1 ? high[0] : low[0], number & 2 ? high[1] : low[1], high[2]};
    }
  };

  /// By its foot, by its top, or by its front.
  NodeId addAnyhow(Place low, Place high) {
    using enum effects::Extrusion::Type;
    const int way = hand.number(4);
    if (way == 0)
      return addBody(EDrawingPlane::xz, {low[0], low[1], high[2]}, high, {0, 0, low[2] - high[2]},
                     parallelBack);
    if (way == 1)
      return addBody(EDrawingPlane::xy, low, {high[0], low[1], high[2]}, {0, high[1] - low[1], 0},
                     parallelBack);
    return addBlock(low, high);
  }

  void addFurniture(Place low) {
    Furniture all{low, low, {}};
    for (double& each : all.high) each += hand.between(14, 40);
    const bool isTable = hand.number(4) == 0, hasTop = isTable || hand.number(3) == 0;
    Place top = all.high;
    if (hasTop) top[2] -= hand.between(2, 6);
    const double over = hasTop ? hand.number(4) : 0;
    const auto addBelow = [&](double left, double front, double width, double depth) {
      all.parts.push_back(addAnyhow({left, front, 0}, {left + width, front + depth, top[2]}));
    };
    if (isTable) {
      for (const double front : {top[1] - over - 3, low[1] + over})
        for (const double left : {low[0] + over, top[0] - over - 3}) addBelow(left, front, 3, 3);
    } else {
      addBelow(low[0] + over, low[1] + over, top[0] - low[0] - 2 * over,
               top[1] - low[1] - 2 * over);
    }
    if (hasTop) all.parts.push_back(addAnyhow({low[0], low[1], top[2]}, all.high));
    room_.push_back(all);
  }

  void furnish() {
    room_.clear();
    hand.chooseProjection(3);
    hasFloor_ = hand.number(2);
    // Also one without any thickness.
    if (hasFloor_) (void)addBlock({-10, -10, -2. * hand.number(2)}, {190, 140, 0});
    for (const double back : {90., 45., 0.})
      for (const double left : {0., 60., 120.}) {
        // So no corner is seen in line with that of another one.
        const double x = left + hand.number(15) + 0.1 * double(room_.size());
        addFurniture({x, back + hand.number(5), 0});
      }
    for (const document::Node* const piece : hand.objects())
      if (piece->path) see(*piece);
  }

  bool isClear(RealPoint place) const override {
    return MeasuringHand::isClear(place) && isAwayFromCorners(place) && !isAmidEdge(place);
  }
  /// Where a corner is seen right before the edge of another piece, that can be meant as well.
  bool isAmidEdge(RealPoint place) const {
    constexpr double same = document::samePlace;
    return std::ranges::any_of(seen, [&](const SeenLine& edge) {
      return length(nearestOn(edge, place) - place) < same &&
             std::min(length(edge[0].start - place), length(edge[0].end - place)) > same;
    });
  }

  void measure() {
    Furniture &from = room_[std::size_t(hand.number(int(room_.size())))],
              &to = room_[std::size_t(hand.number(int(room_.size())))];
    const Place start = from.corner(hand.number(4)), end = to.corner(hand.number(4));
    const int way = hand.number(hasFloor_ ? 3 : 2);
    const double size = std::abs(end[way] - start[way]);
    if (size < 3 || isHidden(from.parts.back(), start) || isHidden(to.parts.back(), end)) return;
    // What is seen side by side, or right above each other, is measured on the front.
    const RealPoint seenWay =
        planeOf(EDrawingPlane::xy).GetInverseMatrix().mapVector(onPage(end) - onPage(start));
    if (std::min(std::abs(seenWay.x), std::abs(seenWay.y)) < 0.5 * mm) return;
    const bool isOnSide = way == 2 && hand.number(2);
    ASSERT_TRUE(program->command(way < 2 ? cmd::planeXZ : isOnSide ? cmd::planeZY : cmd::planeXY));
    const RealPoint beside = (onPage(start) + onPage(end)) * 0.5 +
                             onPage(way == 0 || isOnSide ? Place{0, -10, 0} : Place{-10, 0, 0});
    const NodeId dimension =
        MeasuringHand::measure(way == 0 ? cmd::horizontalDimensionTool : cmd::verticalDimensionTool,
                               {onPage(start), onPage(end)}, beside);
    if (!dimension) return;
    SCOPED_TRACE(profile().GetName() + ", " + testing::PrintToString(start) + " to " +
                 testing::PrintToString(end));
    EXPECT_NEAR(figureOf(dimension), size, 0.015);
    if (&from != &to) moveEnd(to, dimension, way, end[way] - start[way]);
    while (hand.steps() > steps_) ASSERT_TRUE(program->command(cmd::undo));
  }

  void moveEnd(const Furniture& moved, NodeId dimension, int way, double before) {
    Place step{};
    step[std::size_t(hand.number(3))] = hand.between(4, 9);
    // What leads to another depth can be seen along the same line as what is measured.
    const document::DimensionRecipe& seen = *tools::dimensionOf(node(dimension));
    Place measured{};
    measured[std::size_t(way)] = before + step[std::size_t(way)];
    const RealPoint along = onPage(measured),
                    rest = RealPoint(seen.end) + onPage(step) - seen.start - along;
    if (length(rest) > 0.1 * mm &&
        std::abs(cross(rest, along)) < 0.01 * length(rest) * length(along))
      return;
    EXPECT_TRUE(LogDistortMove({drawing(), drawing().handles(moved.parts)}, rounded(onPage(step))));
    EXPECT_NEAR(figureOf(dimension), std::abs(before + step[way]), 0.015)
        << "moved by " << testing::PrintToString(step);
  }

  std::vector<Furniture> room_;
  bool hasFloor_ = false;
  std::size_t steps_ = 0;
};

}  // namespace

TEST_P(StandingWalk, TellsHowFarApartFurnitureStands) {
  for (int round = 0; round < 3; ++round) {
    SCOPED_TRACE(round);
    furnish();
    steps_ = hand.steps();
    for (int i = 0; i < 40; ++i) measure();
    clear();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, StandingWalk, seeds(1));
