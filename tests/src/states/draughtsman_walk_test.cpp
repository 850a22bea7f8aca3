// A hand that knows where things belong, and misses that by up to two pixels: they come to lie
// there exactly.
#include "document/operations/Projection.h"
#include "document/snapping/DocumentGrid.h"
#include "geometry/Segment.h"
#include "harness/Seeds.h"
#include "names/commands.h"
#include "src/states/UnsteadyHand.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"

namespace {

using document::NodeId;
using document::PathType;
constexpr int mm = unitsPerMillimetre;

/// Some parts beside each other on a plane, all on a grid of 5 mm.
class Draughtsman : public testing::TestWithParam<int> {
 protected:
  Draughtsman() {
    if (hand.number(2)) {
      const DrawingProfileParams dimetric{.xAxis = 353 * angleUnitsPerDegree,
                                          .zAxis = 221 * angleUnitsPerDegree,
                                          .xScale = 0.943,
                                          .yScale = 0.943,
                                          .zScale = 0.471};
      EXPECT_TRUE(LogDrawingProfile(program.document(), CDrawingProfile(dimetric)));
    }
    EXPECT_TRUE(program.command(
        hand.oneOf(std::vector{cmd::flatPlane, cmd::planeXY, cmd::planeZY, cmd::planeXZ})));
    program.document().GetDocPrefs()->SetXGridFreq(0.2);
    program.document().GetDocPrefs()->SetYGridFreq(0.2);
    for (const Point cell : {at(-70, -35), at(0, -35), at(70, -35), at(-70, 35), at(0, 35)})
      addPart(cell);
  }

  void addPart(Point cell) {
    const int width = hand.oneOf(std::vector{20, 30}) * mm,
              height = hand.oneOf(std::vector{20, 30}) * mm;
    const RealPoint middle = document::DocumentGrid{{}, {5 * mm, 5 * mm}}.nearest(cell, plane());
    const Matrix place = then(then(Matrix::translation(-width / 2, -height / 2), plane()),
                              Matrix::translation(middle.x, middle.y));
    const bool isRound = hand.number(3) == 0;
    const document::Recipe recipe =
        isRound ? document::Recipe(document::EllipseRecipe{width, height})
                : document::Recipe(document::RectangleRecipe{width, height});
    EXPECT_TRUE(tools::create(
        program.view(),
        tools::shapeOf(isRound ? PathType::ellipse : PathType::rectangle, recipe, place)));
    parts_.push_back(program.document().selection().first());
  }

  Matrix plane() { return program.view().drawingPlane(); }
  const document::Node& node(NodeId id) { return *program.document().version().find(id); }

  /// Where one takes hold of a part, and what others are laid on: its nodes, the middles of its
  /// sides and its centre.
  std::vector<RealPoint> spotsOf(NodeId part) {
    const geometry::Path& path = *node(part).path;
    std::vector<RealPoint> spots{RealPoint(path.pointBox().centre())};
    for (const geometry::SegmentPlace side : segmentsOf(path)) {
      spots.push_back(side.segment().end);
      if (side.isLine()) spots.push_back(side.segment().at(0.5));
    }
    for (RealPoint& spot : spots) spot = node(part).transformation.map(spot);
    return spots;
  }

  void look(RealPoint from, RealPoint to, bool withGrid) {
    hand.look(from, to);
    program.document().GetDocPrefs()->SetSnapToGrid(withGrid);
  }
  void expectAt(RealPoint is, RealPoint meant) { EXPECT_LT(length(is - meant), 0.01 * mm); }

  /// Any spot of a part is laid on any other.
  void lay(NodeId part, NodeId other) {
    const std::size_t held = std::size_t(hand.number(int(spotsOf(part).size())));
    const RealPoint from = spotsOf(part)[held], to = hand.oneOf(spotsOf(other));
    look(from, to, false);
    hand.dragNear(from, to);
    expectAt(spotsOf(part)[held], to);
  }
  void moveBySteps(NodeId part) {
    const int right = hand.number(2) + 1, up = hand.number(5) - 2;
    const RealPoint way = plane().mapVector({right * 5.0 * mm, up * 5.0 * mm});
    const RealPoint from = hand.oneOf(spotsOf(part)), before = spotsOf(part).front();
    look(from, from + way, true);
    const Point start = hand.near(from), end = hand.near(start + way);
    hand.drag(start, end);
    expectAt(spotsOf(part).front(), before + way);
  }
  void draw(NodeId part, NodeId other) {
    const RealPoint from = hand.oneOf(spotsOf(part)), to = hand.oneOf(spotsOf(other));
    look(from, to, false);
    const RealPoint way = plane().inverted().mapVector(to - from);
    const bool isFlat = std::min(std::abs(way.x), std::abs(way.y)) < 10 * mm;
    const bool isLine = isFlat || hand.number(2);
    tools::selectOnly(program.document(), {});
    ASSERT_TRUE(program.command(isLine ? cmd::freehandTool : cmd::rectangleTool));
    if (isLine) {
      hand.clickNear(from);
      hand.clickNear(to);
    } else {
      hand.dragNear(from, to);
    }
    const std::vector<Point> drawn = hand.nodesOf(parts_.size());
    for (const RealPoint end : {from, to})
      expectAt(*std::ranges::min_element(drawn, {},
                                         [&](Point each) { return length(RealPoint(each) - end); }),
               end);
  }
  void moveNode(NodeId part, NodeId other) {
    ASSERT_TRUE(program.command(cmd::convertToCurves));
    ASSERT_TRUE(program.command(cmd::nodeTool));
    const RealPoint from(node(part).transformation.map(node(part).path->points.front()));
    const RealPoint to = hand.oneOf(spotsOf(other));
    look(from, to, false);
    hand.dragNear(from, to);
    expectAt(node(part).transformation.map(RealPoint(node(part).path->points.front())), to);
  }

  RunningProgram program;
  UnsteadyHand hand{program, GetParam()};
  std::vector<NodeId> parts_;
};

}  // namespace

TEST_P(Draughtsman, LaysThingsWhereTheyBelong) {
  for (int action = 0; action < 100 && !HasFailure(); ++action) {
    const int intention = hand.number(4), part = hand.number(5),
              other = (part + 1 + hand.number(4)) % 5;
    SCOPED_TRACE(std::to_string(action) + " intention " + std::to_string(intention));
    const std::size_t steps = hand.steps();
    ASSERT_TRUE(program.command(cmd::pickTool));
    tools::selectOnly(program.document(), {parts_[part]});
    switch (intention) {
      case 0:
        lay(parts_[part], parts_[other]);
        break;
      case 1:
        moveBySteps(parts_[part]);
        break;
      case 2:
        draw(parts_[part], parts_[other]);
        break;
      default:
        moveNode(parts_[part], parts_[other]);
    }
    while (hand.steps() > steps) ASSERT_TRUE(program.command(cmd::undo));
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, Draughtsman, seeds(3));
