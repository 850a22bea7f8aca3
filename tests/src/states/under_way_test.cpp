// What the user has begun, when others take the ground away from it.
#include <gtest/gtest.h>

#include "com/Turn.h"
#include "document/PageTree.h"
#include "document/operations/Layers.h"
#include "document/operations/Transforms.h"
#include "module/states/ZAdadStateMachine.h"
#include "names/commands.h"
#include "src/states/Hand.h"
#include "tools/base/Pointing.h"

namespace {

/// Two pages, and on the second one three squares in a row; the last one is selected.
class UnderWay : public testing::Test {
 protected:
  // firstPage was read before this body ran, so it names the page that the insertion leaves. The
  // squares lie at -90 to -50, -40 to 0 and 10 to 50 across and from -10 to 30 up, all on the new
  // page.
  UnderWay() {
    EXPECT_TRUE(program.command(cmd::insertPageAfter));
    EXPECT_NE(drawing.version().data().activePage, firstPage);
    EXPECT_TRUE(program.command(cmd::rectangleTool));
    for (const double left : {-90, -40, 10}) hand.drag(at(left, 30), at(left + 40, -10));
    EXPECT_EQ(hand.objects().size(), 3u);
    EXPECT_TRUE(program.command(cmd::pickTool));
  }

  /// As a handler or a plug-in would, while the user is at work.
  template <class Work>
  void asMacro(Work&& work) {
    const com::MacrosTurn macros(com::MacrosTurn::Cause::event);
    EXPECT_TRUE(work());
  }
  // The front of hand.objects(), whereas the selected square is its back: work on it touches
  // something that the user is not holding.
  document::Subject first() { return {drawing, {drawing.handle(*hand.objects().front())}}; }
  int depth() { return program.view().GetStateMachine()->GetDepth(); }

  // Declared first because hand, drawing and firstPage are all set up from it.
  RunningProgram program;
  Hand hand{program};
  WVGDoc& drawing = program.document();
  const document::NodeId firstPage = drawing.version().data().activePage;
};

struct Beginning {
  const char* name;
  UINT command;
  std::vector<Point> clicks;
  /// Then the button is pressed and held.
  std::vector<Point> drag;
  /// What becomes a step when the place goes.
  std::size_t kept = 0;
};

// A curve of two clicked points is a line already, so one step is kept of it. One point of a
// straight line or connector is not enough, nor are two of the three places of a dimension. The
// last four rows drag from the selected square, whose corner is (50, 30).
const std::vector<Beginning>& beginnings() {
  static const std::vector<Beginning> all = {
      {"weld", cmd::weldToClickedObject, {}, {}},
      {"trim", cmd::trimClickedObject, {}, {}},
      {"copy in front", cmd::inFrontOfObject, {}, {}},
      {"place inside", cmd::placeInContainer, {}, {}},
      {"curve", cmd::bezierTool, {at(-60, 60), at(0, 70)}, {}, 1},
      {"curve in a drag", cmd::bezierTool, {at(-60, 60), at(0, 70)}, {at(20, 60), at(40, 80)}, 1},
      {"straight line", cmd::freehandTool, {at(-60, 60)}, {}},
      {"connector", cmd::connectorTool, {at(-60, 60)}, {}},
      {"dimension", cmd::horizontalDimensionTool, {at(-90, 30), at(-50, 30)}, {}},
      {"moved object", cmd::pickTool, {}, {at(20, 30), at(50, 60)}},
      {"pulled node", cmd::nodeTool, {}, {at(50, 30), at(60, 60)}},
      {"gradient", cmd::fillTool, {}, {at(15, 0), at(45, 20)}},
      {"contour", cmd::contourTool, {}, {at(50, 10), at(60, 10)}},
  };
  return all;
}

}  // namespace

TEST_F(UnderWay, LeavesNothingBehindWhoeverTakesItsGroundAway) {
  struct Leaving {
    const char* name;
    std::function<void()> leave;
    std::size_t steps;
    bool takesPlace;
  };
  const WNodeHandle otherPage = drawing.handle(firstPage);
  const WNodeHandle page = drawing.handle(drawing.version().data().activePage);
  const Leaving leavings[] = {
      {"a macro's step", [&] { asMacro([&] { return LogDistortMove(first(), at(0, -5)); }); }, 1,
       false},
      {"another page", [&] { drawing.SetActivePage(otherPage); }, 0, true},
      {"another selection", [&] { tools::selectOnly(drawing, {hand.objects().front()->id}); }, 0,
       false},
  };
  const std::vector<Rect> drawn{hand.boxOf(0), hand.boxOf(1), hand.boxOf(2)};
  for (const Beginning& begun : beginnings()) {
    for (const Leaving& leaving : leavings) {
      SCOPED_TRACE(std::string(begun.name) + ", then " + leaving.name);
      ASSERT_TRUE(program.command(cmd::pickTool));
      tools::selectOnly(drawing, {hand.objects().back()->id});
      const std::size_t steps = hand.steps();
      ASSERT_TRUE(program.command(begun.command));
      for (const Point& place : begun.clicks) hand.click(place);
      if (!begun.drag.empty()) hand.hold(begun.drag[0], begun.drag[1]);
      leaving.leave();
      // The button may still be down here: the temporary transaction of a drag has to end with the
      // leaving itself, not with the release.
      EXPECT_FALSE(drawing.GetTransactionMgr()->IsDoingTempTrans());
      if (!begun.drag.empty()) {
        // Late events of a drag whose ground is gone; the count of steps below holds only if they
        // add nothing.
        hand.move(at(0, 0));
        hand.release(at(0, 0));
      }
      // Lines that may go on do so.
      hand.key(VK_ESCAPE);
      // A curve gives 0 + 1 steps when the page changes, 1 + 0 beside a macro's step and 0 with
      // another selection, where Escape drops what could go on.
      EXPECT_EQ(hand.steps(), steps + leaving.steps + (leaving.takesPlace ? begun.kept : 0));
      EXPECT_EQ(depth(), 0);
      // The squares have to be on the active page again before they are counted and measured.
      drawing.SetActivePage(page);
      while (hand.steps() > steps) ASSERT_TRUE(drawing.GetTransactionMgr()->Undo());
      ASSERT_EQ(hand.objects().size(), 3u);
      for (std::size_t i = 0; i < drawn.size(); ++i) EXPECT_EQ(hand.boxOf(i), drawn[i]);
    }
  }
}

// A change of page makes no step by itself, so what is new since the mark is the line that was
// kept when its page was left.
TEST_F(UnderWay, ALineThatEndsWithItsPageIsStillToBeSaved) {
  drawing.markSaved(drawing.latest());
  ASSERT_TRUE(program.command(cmd::bezierTool));
  for (const Point place : {at(-60, 60), at(0, 70)}) hand.click(place);
  ASSERT_TRUE(program.command(cmd::previousPage));
  EXPECT_TRUE(drawing.IsModified());
}

// The layer command first makes a step of the open line and then its own. One undo therefore gives
// the layer back and leaves the line; the second takes the line.
TEST_F(UnderWay, ALineIsKeptWhenItsLayerIsLockedOrHidden) {
  for (const UINT command : {cmd::layerEditable, cmd::layerVisible}) {
    const std::size_t before = hand.objects().size();
    ASSERT_TRUE(program.command(cmd::bezierTool));
    for (const Point place : {at(-60, 60), at(0, 70)}) hand.click(place);
    ASSERT_TRUE(program.command(command));
    ASSERT_TRUE(drawing.GetTransactionMgr()->Undo());
    EXPECT_EQ(hand.objects().size(), before + 1) << command;
    ASSERT_TRUE(drawing.GetTransactionMgr()->Undo());

    ASSERT_TRUE(program.command(command));
    ASSERT_TRUE(drawing.GetTransactionMgr()->Undo());
    // The layer change was undone and waits to be redone. Redo() finishes the line first, and that
    // new step leaves nothing to redo.
    ASSERT_TRUE(program.command(cmd::bezierTool));
    for (const Point place : {at(-60, 60), at(0, 70)}) hand.click(place);
    EXPECT_FALSE(drawing.GetTransactionMgr()->Redo()) << "the line is the last step";
    EXPECT_EQ(hand.objects().size(), before + 1) << command;
    ASSERT_TRUE(drawing.GetTransactionMgr()->Undo());
  }
}

TEST_F(UnderWay, ALineIsNeverLostWithItsLayerNorTakenToAnotherPage) {
  const WNodeHandle first = drawing.handle(drawing.version().data().activeLayer);
  const auto begin = [&](double height) {
    ASSERT_TRUE(program.command(cmd::bezierTool));
    for (const Point place : {at(-60, height), at(0, height + 10)}) hand.click(place);
  };
  // While the first layer is editable, the line on Notes passes to it when Notes goes: 3 + 1 = 4
  // objects. While it is locked the line goes with its layer, and one undo brings both back: 4 + 1
  // = 5.
  for (const bool isOtherLocked : {false, true}) {
    const auto own = LogLayerCreate(drawing, {.name = "Notes"});
    ASSERT_TRUE(own);
    ASSERT_TRUE(LogLayerEditable(drawing, first, !isOtherLocked));
    begin(isOtherLocked ? 40 : 60);
    ASSERT_TRUE(LogLayerDelete(drawing, {*own}));
    hand.key(VK_RETURN);
    if (isOtherLocked) {
      ASSERT_TRUE(drawing.GetTransactionMgr()->Undo());
    }
    EXPECT_EQ(hand.objects().size(), isOtherLocked ? 5u : 4u);
  }
  ASSERT_TRUE(LogLayerEditable(drawing, first, true));
  begin(80);
  const std::size_t steps = hand.steps();
  const document::Node& elsewhere =
      *layerNamed(drawing.version(), *drawing.version().find(firstPage), first.GetName());
  // Going to the other page's layer ends the line as one step on the page where it was begun, so
  // the new page shows no objects.
  ASSERT_TRUE(drawing.SetActiveLayer(drawing.handle(elsewhere)));
  EXPECT_EQ(hand.steps(), steps + 1);
  EXPECT_TRUE(hand.objects().empty());
}

TEST_F(UnderWay, ALineGoesOnWhenMacrosUndoWhatWasDoneElsewhere) {
  const WNodeHandle page = drawing.handle(drawing.version().data().activePage);
  const WNodeHandle otherPage = drawing.handle(firstPage);
  drawing.SetActivePage(otherPage);
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  // The last step, and on the other page: the macro's undo takes it and leaves both the open line
  // and the active page alone.
  hand.drag(at(-40, 40), at(0, 0));
  drawing.SetActivePage(page);
  const std::size_t steps = hand.steps();

  ASSERT_TRUE(program.command(cmd::bezierTool));
  for (const Point place : {at(-60, 60), at(0, 70)}) hand.click(place);
  asMacro([&] { return drawing.GetTransactionMgr()->Undo(); });
  EXPECT_EQ(hand.steps(), steps - 1);
  EXPECT_EQ(drawing.version().data().activePage, page.GetStaticID());
  hand.click(at(30, 50));
  hand.key(VK_RETURN);
  // Index 3 follows the three squares; two clicks came before the undo and one after it.
  EXPECT_EQ(hand.nodesOf(3).size(), 3u);

  // With its page it goes, and redo brings back both.
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  const std::size_t inserted = hand.steps();
  ASSERT_TRUE(program.command(cmd::bezierTool));
  for (const Point place : {at(-60, 60), at(0, 70)}) hand.click(place);
  asMacro([&] { return drawing.GetTransactionMgr()->Undo(); });
  EXPECT_EQ(hand.steps(), inserted - 1);
  EXPECT_EQ(drawing.version().find(document::pagesRoot)->children.size(), 2u);
  for (int i = 0; i < 2; ++i) ASSERT_TRUE(program.command(cmd::redo));
  EXPECT_EQ(hand.objects().size(), 1u);
}

TEST_F(UnderWay, UndoTakesBackADragAndThenTheClicksOfALine) {
  const std::size_t steps = hand.steps();
  for (const UINT tool : {cmd::bezierTool, cmd::horizontalDimensionTool}) {
    ASSERT_TRUE(program.command(tool));
    for (const Point place : {at(-60, 60), at(0, 70)}) hand.click(place);
    hand.hold(at(20, 50), at(40, 80));
    // The curve gives back the drag and then its two clicks, 3 undos in all; the dimension goes
    // whole with 1. The undo after the release is the first to reach a step of the drawing.
    for (int i = 0; i < (tool == cmd::bezierTool ? 3 : 1); ++i) {
      ASSERT_TRUE(program.command(cmd::undo));
      EXPECT_EQ(hand.steps(), steps);
    }
    hand.release(at(40, 80));
    ASSERT_TRUE(program.command(cmd::undo));
    EXPECT_EQ(hand.steps(), steps - 1);
    ASSERT_TRUE(program.command(cmd::redo));
  }
}

TEST_F(UnderWay, UndoTakesAStepThatWasMadeBesideALineBeforeItsClicks) {
  const std::size_t steps = hand.steps();
  ASSERT_TRUE(program.command(cmd::bezierTool));
  for (const Point place : {at(-60, 60), at(0, 70)}) hand.click(place);
  // Newer than both clicks, so the first undo takes this step and the line stays open with its two
  // points.
  ASSERT_TRUE(LogDistortMove(first(), at(0, -5)));
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(hand.steps(), steps);
  ASSERT_TRUE(program.command(cmd::redo));
  // The next click is the last thing that was done.
  hand.click(at(30, 50));
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(hand.steps(), steps + 1);
  hand.key(VK_RETURN);
  EXPECT_EQ(hand.nodesOf(3).size(), 2u);
}
