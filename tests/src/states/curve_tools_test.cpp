// Lines drawn by hand, by clicks and node by node.
#include <gmock/gmock.h>

#include <numbers>

#include "application/Status.h"
#include "document/preferences/WPrefsApp.h"
#include "geometry/Subpaths.h"
#include "names/commands.h"
#include "src/states/Hand.h"
#include "tools/base/Creation.h"

namespace {

using testing::ElementsAre;

// Draws with the line tools as a user would, by pointer and keys, and checks the nodes, joints and
// measurements that come of it. The hand turns places in millimetres into pixels of the view, the
// tool in use changes the document, and the tests read the objects back from its current version.
// Objects are counted from the hindmost, so tests that draw in rounds undo or delete before the
// next one. The hand refers to the program, which is therefore declared first.
class CurveTools : public testing::Test {
 protected:
  // Belongs to the document's current version, so it is asked for again after each change. There
  // has to be an object with a path on the page.
  const geometry::Path& path() const { return *hand.objects().at(0)->path; }

  RunningProgram program;
  Hand hand{program};
};

}  // namespace

TEST_F(CurveTools, LinesThatMeetBecomeOneCurveAndCloseIt) {
  hand.snapToMillimetres();
  ASSERT_TRUE(program.command(cmd::freehandTool));
  hand.click(at(0, 0));
  hand.move(at(20, 30));
  // Halfway between (0; 0) and (20; 30), so ink here is the line that still follows the pointer.
  // Escape has to take it away.
  EXPECT_TRUE(hand.seesInk(at(10, 15)));
  hand.key(VK_ESCAPE);
  EXPECT_FALSE(hand.seesInk(at(10, 15)));

  hand.click(at(0, 0));
  // A double click ends one line and begins the next at the same place. The three lines join into
  // one object, whose last click closes it; a single undo opens it again.
  hand.doubleClick(at(40, 0));
  hand.doubleClick(at(40, 30));
  hand.click(at(0, 0));
  ASSERT_EQ(hand.objects().size(), 1u);
  EXPECT_THAT(hand.nodesOf(0), testing::UnorderedElementsAre(at(0, 0), at(40, 0), at(40, 30)));
  EXPECT_FALSE(geometry::hasOpenSubpath(path()));
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_TRUE(geometry::hasOpenSubpath(path()));
}

TEST_F(CurveTools, ClicksMeanThePlaceThatWasPressedAlsoWhereTheHandMovesOn) {
  hand.snapToMillimetres();
  for (const UINT tool : {cmd::freehandTool, cmd::bezierTool, cmd::connectorTool}) {
    for (const int pixels : {3, 5}) {
      ASSERT_TRUE(program.command(tool));
      for (const Point place : {at(0, 0), at(40, 0)}) {
        // Pressing and letting go happen some pixels apart, and the pressed place counts. With a
        // pixel above 0.4 mm, as the next test demands, 3 pixels are more than 1.2 mm, so the
        // place of release would snap to another millimetre.
        hand.hold(place, hand.beside(place, pixels, 0));
        hand.release(hand.beside(place, pixels, 0));
      }
      hand.key(VK_RETURN);
      ASSERT_EQ(hand.objects().size(), 1u) << pixels;
      EXPECT_THAT(path().points, ElementsAre(at(0, 0), at(40, 0))) << pixels;
      ASSERT_TRUE(program.command(cmd::undo));
    }
  }
}

TEST_F(CurveTools, LinesJoinTheOpenEndThatIsPointedAtAndNoneBesideIt) {
  // Makes sure that 2 mm are within five pixels. Otherwise the line that begins 2 mm from an open
  // end would be too far away to show that it stays separate.
  ASSERT_LT(at(0, 2).y, 5 * hand.pixel());
  for (const UINT tool : {cmd::freehandTool, cmd::bezierTool}) {
    const auto draw = [&](Point from, Point to) {
      ASSERT_TRUE(program.command(tool));
      hand.click(from);
      hand.click(to);
      hand.key(VK_RETURN);
    };
    // The round before left snapping on. Without it the first line can end off the grid, at about
    // (40.5; 0.4).
    program.document().GetDocPrefs()->SetSnapToGrid(false);
    draw(at(0.5, 0.4), at(40.5, 0.4));
    const Point end = hand.nodesOf(0)[1];
    hand.snapToMillimetres();
    // Begins at that end although the grid is on again: joining has to win over the nearest grid
    // point, so there is still one object.
    draw(end, at(40, 20));
    EXPECT_EQ(hand.objects().size(), 1u);
    // The open end lies at (40; 20) and this line begins on the grid 2 mm above it, so it has to
    // stay an object of its own.
    draw(at(40, 22), at(0, 22));
    ASSERT_EQ(hand.objects().size(), 2u);
    EXPECT_THAT(hand.nodesOf(1), ElementsAre(at(40, 22), at(0, 22)));
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::deleteSelection));
  }
}

TEST_F(CurveTools, OutlinesCloseWhereTheyBeganAlsoWhereTheHandMissesThat) {
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(0, 0), at(60, -40));
  // The last click misses the start by some pixels and still has to close the outline, leaving
  // three nodes and not four. Undo leaves the rectangle for the next call.
  const auto draw = [&](Point start, double missed) {
    ASSERT_TRUE(program.command(cmd::bezierTool));
    for (const Point place : {start, at(15, 30), at(45, 30), hand.beside(start, missed, 0)})
      hand.click(place);
    ASSERT_EQ(hand.objects().size(), 2u);
    EXPECT_EQ(hand.nodesOf(1).size(), 3u);
    EXPECT_FALSE(geometry::hasOpenSubpath(*hand.objects()[1]->path));
    ASSERT_TRUE(program.command(cmd::undo));
  };
  // This start lies on the rectangle's upper edge, and so does the missed click. The outline's own
  // beginning has to win over the edge.
  draw(at(15, 0), 4);
  hand.snapToMillimetres();
  draw(at(15, 10), 2);
}

TEST_F(CurveTools, SlantingLinesThatKeepToStepsEndOnTheGrid) {
  hand.snapToMillimetres();
  // Rounding alone would take (20.4; 19.4) to (20; 19) and (19.4; 20.4) to (19; 20), both off the
  // slope. Step and grid together leave (20; 20).
  for (const Point pointed : {at(20.2, 19.9), at(20.4, 19.4), at(19.4, 20.4)}) {
    ASSERT_TRUE(program.command(cmd::freehandTool));
    hand.click(at(0, 0));
    hand.click(pointed, {.control = true});
    EXPECT_THAT(hand.nodesOf(0), ElementsAre(at(0, 0), at(20, 20)));
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

TEST_F(CurveTools, SlantingLinesThatKeepToStepsEndOnBothSidesOfTheCornerThatIsPointedAt) {
  for (const Point pointed : {at(38, 40), at(40, 38)}) {
    ASSERT_TRUE(program.command(cmd::rectangleTool));
    hand.drag(pointed, at(60, 60));
    const Rect part = hand.boxOf(0);
    ASSERT_TRUE(program.command(cmd::freehandTool));
    hand.click(at(0, 0));
    hand.click(pointed, {.control = true});
    const Point end = hand.nodesOf(1)[1];
    // For a corner at (38; 40) the slope meets the lower edge at (40; 40): the larger of 38 - 40
    // and 40 - 40 is 0. Ending at (38; 38), short of the rectangle, would give 2 mm. The other
    // corner is the mirror image.
    EXPECT_NEAR(std::max(part.left - end.x, part.bottom - end.y), 0, 2);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::deleteSelection));
  }
}

TEST_F(CurveTools, LinesThatKeepToStepsEndLevelWithACornerAndNotOnASlantingEdgeBesideIt) {
  ASSERT_TRUE(program.command(cmd::freehandTool));
  hand.click(at(40, 40));
  hand.click(at(60, 60));
  program.document().TreeMgr()->ClearSel();
  hand.click(at(0, 42));
  // The step makes this line level at height 42, where it would cross the slanting one at (42;
  // 42). It has to stop at 40, straight above the corner that is pointed at.
  hand.click(at(40, 40), {.control = true});
  EXPECT_NEAR(hand.nodesOf(1)[1].x, hand.nodesOf(0)[0].x, 2);
}

TEST_F(CurveTools, SlantingLinesThatKeepToStepsEndOnTheDynamicGuideThatIsPointedAt) {
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(60, 0), at(80, 30));
  const Point corner = hand.nodesOf(0)[1];
  ASSERT_TRUE(tools::preferences().SetDynamicGuideOn(true));
  for (const double beside : {-1, 1}) {
    ASSERT_TRUE(program.command(cmd::freehandTool));
    hand.click(at(0, 0));
    // Passing over the corner comes first, so that a guide can start from it. The points of the
    // slope nearest to the two clicks are (29.5; 29.5) and (30.5; 30.5); the guide has to bring
    // both to the corner's height.
    hand.move(corner);
    hand.click(at(30 + beside, 30), {.control = true});
    EXPECT_NEAR(hand.nodesOf(1)[1].y, corner.y, 2) << beside;
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

TEST_F(CurveTools, TheHandsLineIsTheSmootherTheMoreTheBarSays) {
  ASSERT_TRUE(program.command(cmd::freehandTool));
  const auto nodesWith = [&](int smoothing) {
    EXPECT_TRUE(tools::preferences().SetCurveTightness(smoothing));
    hand.press(at(-60, 0));
    // A wave of 10 mm with a ripple of 1 mm on it. Full smoothing has to leave fewer than half the
    // nodes that none leaves; each call undoes its line, so the next is object 0 again.
    for (int x = -59; x <= 60; ++x) hand.move(at(x, 10 * std::sin(x / 20.0 + 3) + std::sin(x)));
    hand.release(at(60, -3));
    const std::size_t nodes = hand.nodesOf(0).size();
    EXPECT_TRUE(program.command(cmd::undo));
    return nodes;
  };
  EXPECT_LT(2 * nodesWith(100), nodesWith(0));
  EXPECT_EQ(hand.objects().size(), 0u);
}

TEST_F(CurveTools, RoundLinesGetNoCornersWhereTheyArePulled) {
  const auto corners = [&] {
    return std::ranges::count_if(path().types, [](geometry::NodeType type) {
      return type.isNode() && type.joint() == geometry::Joint::cusp;
    });
  };
  ASSERT_TRUE(program.command(cmd::freehandTool));
  hand.press(at(30, 0));
  // Sixty steps of 6° lead once round a circle of 30 mm and back to the start, where closing must
  // not make a corner either.
  for (int i = 1; i <= 60; ++i)
    hand.move(
        at(30 * std::cos(i * std::numbers::pi / 30), 30 * std::sin(i * std::numbers::pi / 30)));
  hand.release(at(30, 0));
  EXPECT_EQ(corners(), 0);
  ASSERT_TRUE(program.command(cmd::undo) && program.command(cmd::ellipseTool));
  hand.drag(at(-30, -30), at(30, 30));
  ASSERT_TRUE(program.command(cmd::convertToCurves));
  EXPECT_EQ(corners(), 0);
  ASSERT_TRUE(program.command(cmd::knifeTool));
  // At height 10 the cut crosses the circle of radius 30 twice, near x = -28.3 and x = 28.3. Those
  // are the two corners expected.
  hand.drag(at(-50, 10), at(50, 10));
  EXPECT_EQ(corners(), 2) << "where it was cut";
}

TEST_F(CurveTools, BezierNodesAreSetTakenBackAndMeasured) {
  hand.snapToMillimetres();
  ASSERT_TRUE(program.command(cmd::bezierTool));
  hand.click(at(0, 0));
  hand.click(at(30, 0));
  hand.move(at(30, 40));
  // The curve so far is 30 mm, and the segment still following the pointer adds 40.
  EXPECT_EQ(hand.readout(), "Segment 40 mm, whole curve 70 mm, angle 90°");
  EXPECT_EQ(StatusGetCategoryText(StatusPane::details), "From (30; 0) to (30; 40)");

  // Undo while drawing takes back just this node. The drag given up with Escape adds none either,
  // and the tool goes on from (30; 0).
  hand.click(at(70, 70));
  ASSERT_TRUE(program.command(cmd::undo));
  hand.hold(at(-50, 50), at(-60, 60));
  hand.key(VK_ESCAPE);
  hand.release(at(-60, 60));
  hand.drag(at(30, 40), at(20, 50));
  hand.doubleClick(at(0, 40));

  EXPECT_THAT(hand.nodesOf(0), ElementsAre(at(0, 0), at(30, 0), at(30, 40), at(0, 40)));
  // Dragging pulled handles out of the third node, so points 2 and 3 are the handles of the
  // segment before it and the node itself is point 4.
  EXPECT_EQ(path().types[4].joint(), geometry::Joint::symmetrical);
  EXPECT_EQ(hand.steps(), 1u);
}

TEST_F(CurveTools, OnAPlaneLinesKeepToItsAxesAndAreMeasuredThere) {
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix plane = program.view().drawingPlane();
  hand.snapToMillimetres();
  ASSERT_TRUE(program.command(cmd::bezierTool));
  hand.click({});
  // The place is 50 mm along the plane's first axis and 3 mm off it. Keeping to steps drops the 3
  // mm, and length and angle are given in the plane; the angle may be shown as a negative zero.
  hand.move(plane.map(at(50, 3)), {.control = true});
  EXPECT_THAT(hand.readout(), testing::MatchesRegex("Segment 50 mm, .* angle -?0°"));
  hand.key(VK_ESCAPE);
  EXPECT_EQ(hand.objects().size(), 0u);
}
