// Meshes of colours, and shapes that follow their points, as the hand changes them.
#include <gtest/gtest.h>

#include "application/PropertyRecords.h"
#include "document/Measure.h"
#include "document/MeshObjects.h"
#include "document/PageData.h"
#include "document/Recipe.h"
#include "document/operations/Transforms.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/WTBItemsMgr.h"
#include "names/commands.h"
#include "src/states/Hand.h"
#include "tools/base/Creation.h"

namespace {

// Each test drives a running program through a simulated hand. object() and mesh() look up the
// last object of the drawing anew at each call, so an assertion reads the state after the latest
// edit. Both need at least one object, and mesh() one whose path type is already mesh.
class MeshFill : public testing::Test {
 protected:
  const document::Node& object() { return *hand.objects().back(); }
  const fills::Mesh& mesh() { return *meshOf(object()); }

  RunningProgram program;
  Hand hand{program};
};

}  // namespace

// The 80 mm disc is turned about its own centre (40, 40). Its painted box is taken before the
// click turns it into a mesh, and the mesh measured from its node has to match that box exactly.
TEST_F(MeshFill, ATurnedDiscTakesTheSameRoomAsBefore) {
  program.command(cmd::ellipseTool);
  hand.drag(at(0, 0), at(80, 80));
  ASSERT_TRUE(LogDistortRotate(program.document(), toAngle(20), at(40, 40)));
  const Rect room = program.document().version().paintedBox(object());
  ASSERT_TRUE(program.command(cmd::meshFillTool));
  hand.click(at(40, 40));
  ASSERT_EQ(object().pathType, document::PathType::mesh);
  document::Extent whenOpened;
  ASSERT_TRUE(measure(object(), whenOpened));
  EXPECT_EQ(whenOpened.painted, room);
}

TEST_F(MeshFill, NodesAreColouredPulledAddedAndRemoved) {
  program.command(cmd::rectangleTool);
  hand.drag(at(0, 0), at(40, 40));
  ASSERT_TRUE(program.command(cmd::meshFillTool));
  hand.click(at(10, 0));
  ASSERT_EQ(object().pathType, document::PathType::mesh);
  // Two columns of patches have three nodes on a line, and 3 x 3 makes 9; the middle one is (1,
  // 1).
  ASSERT_EQ(mesh().nodes.size(), 9u);

  hand.click(at(20, 20));
  const auto red = colour::Colour::rgb(255, 0, 0);
  WTBItemsMgr().applyFillColour(red);
  program.settle();
  EXPECT_EQ(mesh().at(1, 1).colour, red);
  EXPECT_NE(mesh().at(0, 0).colour, red);
  constexpr std::uint64_t style = 7;
  const auto styled = WTBItemsMgr::inColour(red, style).of(object().fill.get());
  EXPECT_EQ(styled->styleOf(mesh().index(1, 1)), style);

  const std::size_t steps = hand.steps();
  hand.drag(at(20, 20), at(30, 10));
  EXPECT_EQ(hand.steps(), steps + 1);
  EXPECT_NEAR(length(mesh().at(1, 1).place - RealPoint{0.75, 0.25}), 0, 0.01);
  // At the border they only slide.
  hand.drag(at(20, 0), at(10, 10));
  // The hand goes 10 mm left and 10 mm up, but only the way along the side counts: 10 / 40 gives
  // 0.25, and the height stays 0.
  EXPECT_NEAR(length(mesh().at(1, 0).place - RealPoint{0.25, 0}), 0, 0.01);

  hand.doubleClick(at(5, 35));
  EXPECT_EQ(mesh().columns, 3);
  hand.click(at(30, 10));
  hand.key(VK_DELETE);
  EXPECT_EQ(mesh().columns, 2);

  // A plain fill brings the rectangle back.
  program.command(cmd::pickTool);
  WTBItemsMgr().applyFillColour(red);
  program.settle();
  EXPECT_EQ(object().pathType, document::PathType::rectangle);
}

TEST_F(MeshFill, ALiveShapeIsPulledAtItsDiamonds) {
  using document::LiveShapeRecipe;
  const auto drawn = [&] { return object().details->recipe->as<LiveShapeRecipe>(); };
  const auto& form =
      std::get<framework::ChoiceField>(program.frame().fieldsOf(cmd::liveShapeForm)[0]);
  hand.snapToMillimetres();
  ASSERT_TRUE(program.command(cmd::bannerTool));
  form.choose(0);
  program.settle();
  EXPECT_EQ(form.shown(), form.choices()[0]) << "the tool draws arrows now";
  hand.drag(at(0, 0), at(60, 40));
  ASSERT_TRUE(drawn());

  // Both by the tool that has drawn it and by the pick tool.
  const Rect before = hand.boxOf(0);
  // The first round still runs under the drawing tool and the second under the pick tool, which is
  // chosen at the end of the loop. Controls are shares of the 60 mm width, so 40 gives 0.67 and 20
  // gives 0.33.
  for (const double head : {40, 20}) {
    const std::size_t steps = hand.steps();
    hand.drag(rounded(drawn()->controlPoint(0)), at(head, 36));
    EXPECT_EQ(hand.steps(), steps + 1);
    EXPECT_NEAR(drawn()->controls[0].x, head / 60, 0.01);
    EXPECT_EQ(hand.boxOf(0), before);
    program.command(cmd::pickTool);
    program.settle();
  }

  // New arrows can be like this one.
  const auto pulled = drawn()->controls;
  ASSERT_TRUE(program.command(cmd::useAsDefaults));
  ASSERT_TRUE(program.command(cmd::arrowTool));
  hand.drag(at(-80, 0), at(-50, 40));
  EXPECT_NEAR(length(drawn()->controls[0] - pulled[0]), 0, 1e-4);

  // The second arrow is selected now, so the choice changes that object, while choose(0) above
  // came before anything was drawn.
  form.choose(2);
  EXPECT_LT(hand.boxOf(1).bottom, before.bottom);
  EXPECT_EQ(program.document().GetSelectionInfo().GetPropLiveShape().recipe.kind,
            LiveShapeRecipe::Kind::callout);
}
