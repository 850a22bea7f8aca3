// Nodes edited with mouse and keys.
#include <gmock/gmock.h>

#include "document/Recipe.h"
#include "document/operations/Projection.h"
#include "document/operations/Properties.h"
#include "effects/extrusion/Extrusion.h"
#include "fills/Alike.h"
#include "fills/Fill.h"
#include "geometry/Nodes.h"
#include "geometry/Subpaths.h"
#include "module/states/ToolMeasures.h"
#include "names/commands.h"
#include "src/states/Hand.h"
#include "tools/base/Pointing.h"

namespace {

constexpr int mm = unitsPerMillimetre;

// The fixture draws a rectangle 60 mm wide and 40 mm high and takes the node tool. Its nodes run
// from the lower left (0) over the upper left (1) and upper right (2) to the lower right (3);
// drawn keeps these places for comparison.
class NodeTool : public testing::Test {
 protected:
  // A constructor cannot use the ASSERT macros, which return from the function, so these checks
  // only record a failure.
  NodeTool() {
    EXPECT_TRUE(program.command(cmd::rectangleTool));
    hand.drag({-30 * mm, 0 * mm}, {30 * mm, 40 * mm});
    EXPECT_TRUE(program.command(cmd::nodeTool));
    drawn = corners();
  }

  /// The nodes of the only object, on the page.
  std::vector<Point> corners() const { return hand.nodesOf(0); }

  RunningProgram program;
  Hand hand{program};
  std::vector<Point> drawn;
};

}  // namespace

// The rectangle becomes a curve first, because pulling the corner of a true rectangle would round
// it. Escape comes while the button is still down, so the release after it must not move anything
// either.
TEST_F(NodeTool, ADraggedNodeMovesAloneAndEscapeLeavesIt) {
  ASSERT_EQ(drawn.size(), 4u);
  ASSERT_TRUE(program.command(cmd::convertToCurves));
  const Point target{60 * mm, 70 * mm};
  hand.move(drawn[2]);
  hand.press(drawn[2]);
  hand.move({40 * mm, 50 * mm});
  hand.key(VK_ESCAPE);
  hand.release({40 * mm, 50 * mm});
  EXPECT_EQ(corners(), drawn);

  hand.drag(drawn[2], target);
  std::vector<Point> moved = corners();
  const double pixel = program.view().zoom().pixelsInDrawing(1);
  EXPECT_LT(length(RealPoint(moved[2]) - RealPoint(target)), 2 * pixel);
  // With the old corner put back into the copy, one comparison shows that the other three nodes
  // have stayed.
  moved[2] = drawn[2];
  EXPECT_EQ(moved, drawn);
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(corners(), drawn);
}

// The body ends only 1 mm away from the shape, so its corners lie close to the dragged node. A
// pull of 6 pixels must still arrive as 6 pixels instead of jumping to one of them.
TEST_F(NodeTool, ADraggedNodeIsNotHeldByTheBodyOfItsCurve) {
  ASSERT_TRUE(program.command(cmd::convertToCurves));
  const document::NodeId curve = program.document().selection().first();
  ASSERT_TRUE(LogExtrude({program.document(), {program.document().handle(curve)}},
                         Each<effects::Extrusion>::alike(
                             {.type = effects::Extrusion::Type::parallelBack, .point = {mm, mm}})));
  tools::selectOnly(program.document(), {curve});
  hand.drag(drawn[2], hand.beside(drawn[2], 6, 0));
  const document::Node& changed = *program.document().version().find(curve);
  const Point corner = changed.transformation.map(changed.path->points[2]);
  EXPECT_NEAR(corner.x - drawn[2].x, 6 * hand.pixel(), hand.pixel());
}

// The shape reaches from 0 to 40 mm and its front end, shifted by 20, from 20 to 60. The click at
// height 50 therefore meets the end alone, yet the node tool has to offer the nodes of the shape
// below, whichever of the two tools made the click.
TEST_F(NodeTool, ABodyThatIsClickedShowsTheNodesOfItsShape) {
  ASSERT_TRUE(program.command(cmd::convertToCurves));
  const document::NodeId curve = program.document().selection().first();
  ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::white()))));
  // Its end covers all of the shape.
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelFront,
                                .point = at(0, 20)};
  ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
  for (const UINT tool : {cmd::pickTool, cmd::nodeTool}) {
    ASSERT_TRUE(program.command(tool));
    tools::selectOnly(program.document(), {});
    hand.click(at(10, 50));
    ASSERT_TRUE(program.command(cmd::nodeTool));
    const auto corner = [&] {
      const document::Node& shape = *program.document().version().find(curve);
      return shape.transformation.map(shape.path->points[1]);
    };
    const Point before = corner();
    hand.drag(before, {before.x, before.y - at(0, 15).y});
    EXPECT_NEAR(before.y - corner().y, at(0, 15).y, 2 * hand.pixel());
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

TEST_F(NodeTool, ANodeIsLaidOnTheGridRightBesideAnotherOne) {
  ASSERT_TRUE(program.command(cmd::convertToCurves));
  hand.snapToMillimetres();
  hand.drag(drawn[2], at(30, 1));
  EXPECT_EQ(corners()[2], at(30, 1));
  ASSERT_TRUE(program.command(cmd::undo));
  hand.drag(drawn[2], drawn[3]);
  EXPECT_EQ(corners()[2], drawn[3]);
}

// Node 3 goes 9 pixels to the right of (-30, 40), which is a grid point once the lines are 10 mm
// apart. Node 2 is then dropped 3 pixels left of node 3, so it is 6 pixels from the grid point and
// the node is nearer.
TEST_F(NodeTool, ANodeIsLaidOnAnotherOneAndNotOnTheGridSomePixelsBesideThat) {
  ASSERT_TRUE(program.command(cmd::convertToCurves));
  hand.drag(drawn[3], hand.beside(at(-30, 40), 9, 0));
  const Point other = corners()[3];
  program.document().GetDocPrefs()->SetXGridFreq(0.1);
  program.document().GetDocPrefs()->SetYGridFreq(0.1);
  program.document().GetDocPrefs()->SetSnapToGrid(true);
  hand.drag(drawn[2], hand.beside(other, -3, 0));
  EXPECT_EQ(corners()[2], other);
}

TEST_F(NodeTool, ANodeIsLaidOnWhatLiesBehindItsPlateWhereBothEnd) {
  const document::NodeId plate = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::convertToCurves));
  ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::white()))));
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(-20, 0), hand.beside(at(20, 20), 12, 0));
  ASSERT_TRUE(program.command(cmd::toBack));
  const Rect behind = hand.boxOf(0);
  // The right side lies 12 pixels beyond 20 mm, which puts the middle of the lower side 6 pixels
  // right of the grid point (0, 0). The drop 2 pixels further right is thus 8 pixels from the
  // grid. Dividing by 2.0 keeps a half unit, hence the tolerance of 1.
  const RealPoint middle{(behind.left + behind.right) / 2.0, double(behind.bottom)};
  program.document().GetDocPrefs()->SetXGridFreq(0.1);
  program.document().GetDocPrefs()->SetYGridFreq(0.1);
  program.document().GetDocPrefs()->SetSnapToGrid(true);
  tools::selectOnly(program.document(), {plate});
  ASSERT_TRUE(program.command(cmd::nodeTool));
  hand.drag(drawn[2], hand.beside(rounded(middle), 2, 0));
  EXPECT_LE(length(RealPoint(hand.nodesOf(1)[2]) - middle), 1);
}

// Pulling one corner 10 mm along the side rounds all four, and the property bar shows the radius
// before the button is let go.
TEST_F(NodeTool, RectanglesAreRoundedAndEllipsesOpenedAsLongAsTheyAreSuch) {
  const Point inward{drawn[2].x - 10 * mm, drawn[2].y};
  const double pixel = program.view().zoom().pixelsInDrawing(1);
  hand.hold(drawn[2], inward);
  EXPECT_NEAR(shownMeasures<document::RectangleRecipe>()->corners[0], 10 * mm, 2 * pixel)
      << "the bar follows the hand";
  hand.release(inward);
  const auto recipe = [&]() -> const document::Recipe& {
    return *hand.objects().at(0)->details->recipe;
  };
  ASSERT_TRUE(recipe().as<document::RectangleRecipe>());
  for (const std::int32_t corner : recipe().as<document::RectangleRecipe>()->corners) {
    EXPECT_NEAR(corner, 10 * mm, 2 * pixel);
  }
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(corners(), drawn);

  // The undo above took back the rounding; this one takes back the rectangle itself, so that the
  // ellipse becomes object 0.
  ASSERT_TRUE(program.command(cmd::undo));
  ASSERT_TRUE(program.command(cmd::ellipseTool));
  hand.drag({-30 * mm, 0}, {30 * mm, 60 * mm});
  ASSERT_TRUE(program.command(cmd::nodeTool));
  // The ellipse has its centre at (0, 30). The hand lets go 10 mm straight below that, inside the
  // outline, which makes a pie that ends at -90 degrees.
  hand.drag({30 * mm, 30 * mm}, {0, 20 * mm});
  const auto* ellipse = recipe().as<document::EllipseRecipe>();
  ASSERT_TRUE(ellipse);
  EXPECT_TRUE(ellipse->isPie);
  EXPECT_NEAR(toDegrees(ellipse->end), -90, 3);
}

// The frame holds nodes 2 and 3 only. Both lie at x = 30, so the box around them has no width, and
// pulling its upper handle stretches upwards from node 3.
TEST_F(NodeTool, ChosenNodesAreTurnedAndNudgedTogether) {
  ASSERT_TRUE(program.command(cmd::convertToCurves));
  hand.drag({10 * mm, -10 * mm}, {40 * mm, 50 * mm});  // a frame around the right side
  hand.key(VK_LEFT);
  EXPECT_EQ(corners()[2].x, drawn[2].x - mm);
  ASSERT_TRUE(program.command(cmd::undo));
  ASSERT_TRUE(program.command(cmd::scaleNodes));
  // The upper handle of the box around the two nodes; the lower one stays.
  hand.drag(hand.beside(drawn[2], 0, 8), {drawn[2].x, drawn[2].y + 20 * mm});
  EXPECT_GT(corners()[2].y, drawn[2].y + 10 * mm);
  EXPECT_EQ(corners()[3], drawn[3]);
  EXPECT_EQ(corners()[0], drawn[0]);
}

// The curve lies on one plane while another is made the drawing plane before the handle is pulled.
// The height must grow by more than 10 mm with each x within 2 units of its old place.
TEST_F(NodeTool, ChosenNodesAreScaledOnThePlaneOnWhichTheirCurveLies) {
  const CDrawingPlane wall = program.document().version().data().drawingProfile.GetPlaneXY();
  ASSERT_TRUE(LogDistortProject(program.document(), wall, {}));
  ASSERT_TRUE(program.command(cmd::convertToCurves));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  ASSERT_TRUE(program.command(cmd::chooseAllNodes));
  ASSERT_TRUE(program.command(cmd::scaleNodes));
  const std::vector<Point> before = corners();
  const std::int64_t height = hand.boxOf(0).height();
  const Point top = rounded(wall.GetMatrix().map(at(0, 40)));
  hand.drag(hand.beside(top, 0, 8), {top.x, top.y + 20 * mm});
  EXPECT_GT(hand.boxOf(0).height(), height + 10 * mm);
  for (std::size_t i = 0; i < before.size(); ++i) EXPECT_NEAR(corners()[i].x, before[i].x, 2);
}

TEST_F(NodeTool, NodesAreAddedAndDeletedByMouseKeysAndCommands) {
  const Point middle{drawn[0].x / 2 + drawn[1].x / 2, drawn[0].y / 2 + drawn[1].y / 2};
  hand.doubleClick(middle);
  EXPECT_EQ(corners().size(), 5u);
  hand.doubleClick(middle);
  EXPECT_EQ(corners().size(), 4u);

  EXPECT_FALSE(program.command(cmd::deleteNodes)) << "nothing to delete is chosen";
  hand.click(drawn[3]);
  EXPECT_TRUE(program.command(cmd::deleteNodes));
  EXPECT_EQ(corners().size(), 3u);
  hand.drag({-50 * mm, -20 * mm}, {60 * mm, 60 * mm});  // a frame around all
  // One new node for each of the three segments makes six.
  EXPECT_TRUE(program.command(cmd::addNodes));
  EXPECT_EQ(corners().size(), 6u);
  EXPECT_TRUE(program.command(cmd::makeSegmentCurved));
  EXPECT_TRUE(program.command(cmd::smoothNode));
  // The path also holds the control points of its curves; they have no joint to look at and are
  // passed over.
  for (const geometry::NodeType type : hand.objects()[0]->path->types) {
    EXPECT_TRUE(!type.isNode() || type.joint() == geometry::Joint::smooth);
  }
}

// Breaking puts two ends on the same spot, so four nodes become five. The click on empty ground
// drops the choice of nodes but keeps the curve selected; only one end then follows the drag, and
// bringing it back joins the two.
TEST_F(NodeTool, ABrokenCurveIsClosedByDroppingItsEndsOnEachOther) {
  hand.click(drawn[0]);
  EXPECT_TRUE(program.command(cmd::breakCurve));
  EXPECT_EQ(corners().size(), 5u);
  hand.click({-60 * mm, -70 * mm});
  ASSERT_TRUE(program.document().selection().size() == 1);
  hand.drag(drawn[0], {-50 * mm, -20 * mm});
  hand.drag({-50 * mm, -20 * mm}, drawn[0]);
  EXPECT_EQ(corners().size(), 4u);
}

TEST_F(NodeTool, AClickedSegmentIsDeletedAndAPartOfTheCurveTakenOut) {
  const auto path = [&] { return *hand.objects().at(0)->path; };
  hand.click(at(0, 40));
  EXPECT_FALSE(program.command(cmd::joinNodes)) << "no two ends are chosen";
  hand.key(VK_DELETE);
  // The upper side from node 1 to node 2 is gone, so the open path now starts at 2 and ends at 1.
  EXPECT_THAT(corners(), testing::ElementsAre(drawn[2], drawn[3], drawn[0], drawn[1]));
  EXPECT_TRUE(path().isWellFormed());
  EXPECT_FALSE(geometry::hasClosedSubpath(path()));

  hand.click(at(0, 0));
  hand.key(VK_DELETE);
  EXPECT_EQ(geometry::subpathsOf(path()).size(), 2u);
  hand.click(drawn[0]);
  ASSERT_TRUE(program.command(cmd::extractPartOfCurve));
  EXPECT_THAT(corners(), testing::ElementsAre(drawn[2], drawn[3]));
  EXPECT_THAT(hand.nodesOf(1), testing::ElementsAre(drawn[0], drawn[1]));
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(hand.objects().size(), 1u);
}

// From node 2 it is 40 mm to node 3, 60 to node 1 and about 72 to node 0. The shifts shrink in
// that order, and the farthest node stays where it was.
TEST_F(NodeTool, ElasticNodesFollowTheLessTheFartherTheyLie) {
  ASSERT_TRUE(program.command(cmd::convertToCurves));
  ASSERT_TRUE(program.command(cmd::elasticNodes));
  hand.drag(drawn[2], {drawn[2].x + 30 * mm, drawn[2].y});
  const auto moved = [&](int corner) { return corners()[corner].x - drawn[corner].x; };
  EXPECT_NEAR(moved(2), 30 * mm, 2 * hand.pixel());
  EXPECT_GT(moved(3), moved(1));
  EXPECT_GT(moved(1), 0);
  EXPECT_EQ(moved(0), 0);
}

TEST_F(NodeTool, TheSliderSmoothesAsOneStepWhenItIsLetGo) {
  ASSERT_TRUE(program.command(cmd::convertToCurves));
  ASSERT_TRUE(program.command(cmd::chooseAllNodes));
  ASSERT_TRUE(program.command(cmd::addNodes));
  const geometry::Path before = *hand.objects().at(0)->path;
  const std::size_t steps = hand.steps();
  // The slider sends 1 when it is taken, 2 while it moves and 3 when it is let go. Only the last
  // may add a step to the history.
  SMDispatchMessage(cmd::curveSmoothness, 1, 0);
  for (const int amount : {30, 60, 100}) SMDispatchMessage(cmd::curveSmoothness, 2, amount);
  EXPECT_EQ(hand.steps(), steps);
  SMDispatchMessage(cmd::curveSmoothness, 3, 100);
  EXPECT_EQ(hand.steps(), steps + 1);
  EXPECT_NE(hand.objects().at(0)->path->points, before.points);
}
