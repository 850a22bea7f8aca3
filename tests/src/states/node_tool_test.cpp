// Nodes edited with mouse and keys.
#include <gmock/gmock.h>

#include "geometry/Nodes.h"
#include "src/states/Hand.h"

namespace {

constexpr int mm = unitsPerMillimetre;

class NodeTool : public testing::Test {
 protected:
  NodeTool() {
    EXPECT_TRUE(program.command(37781));  // rectangles
    hand.drag({-30 * mm, 0 * mm}, {30 * mm, 40 * mm});
    EXPECT_TRUE(program.command(39901));  // nodes
    drawn = corners();
  }

  /// The nodes of the only object, on the page.
  std::vector<Point> corners() const {
    std::vector<Point> places;
    const document::Node& object = *hand.objects().at(0);
    for (std::size_t i = 0; i < object.path->points.size(); ++i) {
      if (object.path->types[i].isNode()) {
        places.push_back(object.transformation.map(object.path->points[i]));
      }
    }
    return places;
  }

  RunningProgram program;
  Hand hand{program};
  std::vector<Point> drawn;
};

}  // namespace

TEST_F(NodeTool, ADraggedNodeMovesAloneAndEscapeLeavesIt) {
  ASSERT_EQ(drawn.size(), 4u);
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
  moved[2] = drawn[2];
  EXPECT_EQ(moved, drawn);
  ASSERT_TRUE(program.command(33548));  // undo
  EXPECT_EQ(corners(), drawn);
}

TEST_F(NodeTool, NodesAreAddedAndDeletedByMouseKeysAndCommands) {
  const Point middle{drawn[0].x / 2 + drawn[1].x / 2, drawn[0].y / 2 + drawn[1].y / 2};
  hand.doubleClick(middle);
  EXPECT_EQ(corners().size(), 5u);
  hand.doubleClick(middle);
  EXPECT_EQ(corners().size(), 4u);

  EXPECT_FALSE(program.command(33922)) << "nothing to delete is chosen";
  hand.click(drawn[3]);
  EXPECT_TRUE(program.command(33922));
  EXPECT_EQ(corners().size(), 3u);
  hand.drag({-50 * mm, -20 * mm}, {60 * mm, 60 * mm});  // a frame around all
  EXPECT_TRUE(program.command(33923));
  EXPECT_EQ(corners().size(), 6u);
  EXPECT_TRUE(program.command(33930));  // to curves
  EXPECT_TRUE(program.command(33927));  // smooth
  for (const geometry::NodeType type : hand.objects()[0]->path->types) {
    EXPECT_TRUE(!type.isNode() || type.joint() == geometry::Joint::smooth);
  }
}

TEST_F(NodeTool, ABrokenCurveIsClosedByDroppingItsEndsOnEachOther) {
  hand.click(drawn[0]);
  EXPECT_TRUE(program.command(33925));  // break
  EXPECT_EQ(corners().size(), 5u);
  hand.click({-60 * mm, -70 * mm});
  ASSERT_TRUE(program.document().selection().size() == 1);
  hand.drag(drawn[0], {-50 * mm, -20 * mm});
  hand.drag({-50 * mm, -20 * mm}, drawn[0]);
  EXPECT_EQ(corners().size(), 4u);
}
