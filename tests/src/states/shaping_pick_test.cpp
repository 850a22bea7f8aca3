#include <gmock/gmock.h>

#include "Hand.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/TUSR.h"
#include "document/operations/Properties.h"
#include "document/operations/TimeLines.h"
#include "fills/Alike.h"
#include "module/docview/ShapingCommands.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "src/docview/Walks.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"

namespace {

constexpr std::int32_t mm = unitsPerMillimetre;
constexpr test_input::Modifiers shift{.shift = true};

class ShapingPick : public testing::Test {
 protected:
  /// Three in a row, each covering the corner of the next; the last one is selected.
  ShapingPick() {
    for (int i = 0; i < 3; ++i) {
      document::Node square =
          tools::shapeOf(document::PathType::rectangle,
                         document::Recipe(document::RectangleRecipe{40 * mm, 40 * mm}),
                         Matrix::translation(i * 20 * mm, i * 20 * mm));
      square.fill = std::make_shared<fills::Fill>(colour::Colour::white());
      EXPECT_TRUE(tools::create(program.view(), std::move(square)));
    }
  }
  /// With feedback above the drawing.
  bool isMarked(Point place) {
    program.settle();
    const RealPoint at = program.view().zoom().toExactPixels(RealPoint(place));
    const PixelRect pixel{int(at.x), int(at.y), int(at.x) + 1, int(at.y) + 1};
    return program.view().GetTransientObjectMgr().touches(pixel);
  }
  std::size_t selected() const { return program.document().selection().size(); }

  mutable RunningProgram program;
  Hand hand{program};
};

}  // namespace

TEST_F(ShapingPick, WhatIsTrimmedStaysBelowWhatLiesOnIt) {
  EXPECT_TRUE(program.command(cmd::trim)) << "one object is enough: the panel asks for the other";
  const document::Version& version = program.document().version();
  const Rect box = version.box(*version.find(program.document().selection().first()));
  const Point edgeOfSelected{box.right, box.bottom + 5 * mm};
  ASSERT_TRUE(program.command(cmd::trimClickedObject));
  EXPECT_TRUE(isMarked(edgeOfSelected)) << "nothing is selected until the other is clicked";
  hand.click({30 * mm, 25 * mm});
  ASSERT_EQ(hand.objects().size(), 3u);
  EXPECT_EQ(hand.nodesOf(1).size(), 6u);
}

TEST_F(ShapingPick, IsLeftForThePreviousToolAndBegunAnewWithWhatIsSelectedSince) {
  const document::NodeId last = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::weldToClickedObject));
  ASSERT_TRUE(program.command(cmd::previousTool));
  EXPECT_EQ(program.document().selection().first(), last);
  hand.click({10 * mm, 10 * mm});
  EXPECT_EQ(hand.objects().size(), 3u) << "only selects";

  ASSERT_TRUE(program.command(cmd::weldToClickedObject));
  tools::selectOnly(program.document(), {last});
  ASSERT_TRUE(program.command(cmd::weldToClickedObject));
  hand.click({30 * mm, 25 * mm});
  ASSERT_EQ(hand.objects().size(), 2u);
  EXPECT_EQ(hand.boxOf(0), (Rect{0, 40 * mm, 40 * mm, 0}));
  EXPECT_EQ(SMGetCurrentStateID(SMGetActiveStateMachine()), 1);
}

TEST_F(ShapingPick, AlsoCutsWithATextWhoseLettersHaveHandles) {
  const document::NodeId last = program.document().selection().first();
  const WNodeHandle text = createArtisticText(program.document(), {70 * mm, 70 * mm}, "M8");
  tools::selectOnly(program.document(), {text.GetStaticID()});
  ASSERT_TRUE(program.command(cmd::nodeTool));
  program.settle();
  ASSERT_TRUE(program.command(cmd::trimClickedObject));
  hand.click({50 * mm, 50 * mm});
  const document::Node* const cut = program.document().version().find(last);
  EXPECT_TRUE(!cut || cut->pathType == document::PathType::curve);
}

TEST_F(ShapingPick, BesideAPartOfAGroupItsNeighbourIsMeant) {
  const document::NodeId part = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::selectAll));
  ASSERT_TRUE(program.command(cmd::groupObjects));
  tools::selectOnly(program.document(), {part});
  ASSERT_TRUE(program.command(cmd::weldToClickedObject));
  hand.click({30 * mm, 25 * mm});
  EXPECT_EQ(hand.objects().size(), 2u) << "and not the whole group";
}

TEST_F(ShapingPick, WithControlAPartOfAGroupIsMeant) {
  const document::NodeId cutter = hand.objects()[1]->id;
  tools::selectOnly(program.document(), {hand.objects()[0]->id, hand.objects()[2]->id});
  ASSERT_TRUE(program.command(cmd::groupObjects));
  tools::selectOnly(program.document(), {cutter});
  ASSERT_TRUE(program.command(cmd::trimClickedObject));
  hand.click({10 * mm, 10 * mm}, {.control = true});
  std::vector<std::size_t> nodes;
  for (std::size_t i = 0; i < hand.objects().size(); ++i) nodes.push_back(hand.nodesOf(i).size());
  EXPECT_THAT(nodes, testing::UnorderedElementsAre(4, 4, 6));
}

TEST_F(ShapingPick, WithShiftSeveralObjectsAreShapedAndThePanelSaysWhatIsKept) {
  ShapingKeeps& keeps = *shapingKeeps(IDrawShapingData::Kind::trim);
  const ShapingKeeps usual = std::exchange(keeps, {.sources = false, .target = false});
  ASSERT_TRUE(program.command(cmd::trimClickedObject));
  hand.click({10 * mm, 10 * mm}, shift);
  hand.click({30 * mm, 25 * mm}, shift);
  EXPECT_EQ(selected(), 2u);
  hand.click({10 * mm, 10 * mm}, shift);
  EXPECT_EQ(selected(), 1u);
  test_input::hold(program.view(), VK_SHIFT, true);
  test_input::hold(program.view(), VK_SHIFT, false);
  program.settle();
  keeps = usual;
  ASSERT_EQ(hand.objects().size(), 2u);
  EXPECT_EQ(hand.nodesOf(1).size(), 6u);
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(hand.objects().size(), 3u);
}

TEST_F(ShapingPick, GivesItsObjectsBackWithoutJoiningThemToWhatIsSelectedNext) {
  CTreeMgr& tree = *program.document().TreeMgr();
  const document::NodeId last = program.document().selection().first();
  const document::NodeId other = hand.objects().front()->id;
  ASSERT_TRUE(program.command(cmd::copy));
  ASSERT_TRUE(program.command(cmd::weldToClickedObject));
  tree.ClearSel();
  ASSERT_TRUE(tree.SelectNode(program.document().handle(other)));
  EXPECT_THAT(program.document().selection().ids(), testing::ElementsAre(other));

  tools::selectOnly(program.document(), {last});
  ASSERT_TRUE(program.command(cmd::weldToClickedObject));
  ASSERT_TRUE(program.command(cmd::paste));
  program.settle();
  ASSERT_EQ(hand.objects().size(), 4u);
  EXPECT_EQ(selected(), 1u);
  EXPECT_NE(program.document().selection().first(), last);
}

TEST_F(ShapingPick, LeavesAloneWhatAnotherFrameShows) {
  WVGDoc& drawing = program.document();
  const WNodeHandle last = drawing.TreeMgr()->FirstSelected();
  const WNodeHandle first = drawing.handle(*hand.objects().front());
  const Agreeing agreeing(program.frame());
  const auto weldToFirst = [&](int frame) {
    tools::selectOnly(drawing, {last.GetStaticID()});
    drawing.SetShownFrames({.active = frame, .before = 1, .behind = 1});
    const document::Version before = drawing.latest();
    EXPECT_TRUE(program.command(cmd::weldToClickedObject));
    hand.click({10 * mm, 10 * mm});
    hand.key(VK_ESCAPE);
    return !drawing.version().isSameAs(before);
  };
  ASSERT_TRUE(LogObjectTimeLine(first, {1, 4}));
  EXPECT_FALSE(weldToFirst(5)) << "it is only faint";
  ASSERT_TRUE(LogObjectTimeLine(last, {1, 4}));
  ASSERT_TRUE(LogObjectTimeLine(first, {1, 9}));
  EXPECT_FALSE(weldToFirst(5)) << "what was selected isn't seen now";
  EXPECT_TRUE(weldToFirst(4));
}

TEST_F(ShapingPick, ACurveThatCrossesItselfIsWeldedWithItself) {
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(program.command(cmd::deleteSelection));
  geometry::Path bow;
  bow.moveTo({0, 0});
  for (const Point corner : {Point{40 * mm, 40 * mm}, {40 * mm, 0}, {0, 40 * mm}})
    bow.lineTo(corner);
  bow.close();
  ASSERT_TRUE(tools::createCurve(program.view(), bow));
  ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::black()))));
  program.settle();
  ASSERT_TRUE(program.command(cmd::weldToClickedObject));
  hand.click({35 * mm, 20 * mm});
  ASSERT_EQ(hand.objects().size(), 1u);
  EXPECT_EQ(hand.nodesOf(0).size(), 6u) << "two triangles that meet";
  EXPECT_FALSE(program.command(cmd::trimClickedObject));
}
