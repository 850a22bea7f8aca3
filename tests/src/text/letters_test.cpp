// Single letters chosen and moved with the node tool, and text dragged along its curve.
#include "application/Status.h"
#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/TextFrames.h"
#include "document/operations/Arranging.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Curves.h"
#include "module/states/ZAdadStateMachine.h"
#include "names/commands.h"
#include "names/texts/text.h"
#include "src/text/Writing.h"
#include "windows/CFrameWnd.h"

namespace writing {
namespace {

// Plays user actions through commands, clicks and drags, then reads back the text's look, its fit
// to a curve and the tool state. Letters are found by their position in the text, and footOf turns
// that into the point where the mouse takes hold of them. State changes are checked after
// program.settle(), and undo serves both as a check and as the way back to the starting shape
// between rounds. Lengths are multiples of mm, so 2 * mm is 20,000 units.
constexpr int mm = 10'000;

class Letters : public Writing {
 protected:
  /// Where the node of a letter lies, which was not moved yet.
  static Point footOf(WNodeHandle text, int position) {
    // The layout gives the caret line in the text's own coordinates; the text's matrix takes its
    // base into those the mouse is driven in.
    const auto line = textOf(text)->layout()->caretLine({position});
    return rounded(matrixOfText(text).map(line->base));
  }
  // Asks whichever state machine is active, so the answer changes with the window in front.
  int state() { return SMGetCurrentStateID(SMGetActiveStateMachine()); }
  std::int32_t sizeAt(WNodeHandle text, int position) {
    return lookAt(text, position).types[0].size;
  }
};

TEST_F(Letters, ThoseChosenMoveTogetherAndTakeTheLook) {
  const WNodeHandle text = writeAt(middle, "Bearing");
  select({text});
  ASSERT_TRUE(program.command(cmd::nodeTool));
  program.settle();
  ASSERT_EQ(state(), 17);

  hand.click(footOf(text, 1));
  hand.click(footOf(text, 3), {.shift = true});
  // Counted after both clicks, so that the one step expected below is the drag alone.
  const std::size_t steps = hand.steps();
  const Point held = footOf(text, 3);
  hand.drag(held, {held.x + 2 * mm, held.y + 5 * mm});
  EXPECT_EQ(hand.steps(), steps + 1);
  for (const int position : {0, 1, 2, 3, 4}) {
    SCOPED_TRACE(position);
    const bool moves = position == 1 || position == 3;
    // Shifts are kept relative to the letter's size, so they are multiplied by it to compare them
    // with the drag. For letters 1 and 3 the horizontal result must lie between 17,000 and 23,000
    // units, for the others within 3,000 of zero.
    const double size = double(sizeAt(text, position)) / text::whole;
    EXPECT_NEAR(lookAt(text, position).horizontalShift * size, moves ? 2 * mm : 0, 3'000);
    EXPECT_NEAR(lookAt(text, position).verticalShift * size, moves ? 5 * mm : 0, 3'000);
  }

  ASSERT_TRUE(program.command(bold));
  // Letter 2 stands between the chosen ones and must stay plain, which shows that the choice is
  // not taken as a range.
  EXPECT_TRUE(lookAt(text, 1).types[0].style != lookAt(text, 0).types[0].style);
  EXPECT_EQ(lookAt(text, 2), lookAt(text, 0));
  // The first undo takes back the bold, the second the drag of both letters.
  ASSERT_TRUE(program.command(undo));
  ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(lookAt(text, 1), lookAt(text, 0));
  EXPECT_EQ(state(), 17);

  ASSERT_TRUE(program.command(cmd::selectAllNodes));
  ASSERT_TRUE(program.command(bold));
  // With every letter chosen they all take the same look; had the choice stayed at 1 and 3, these
  // would differ from letter 0.
  EXPECT_EQ(lookAt(text, 2), lookAt(text, 0));
  EXPECT_EQ(lookAt(text, 1), lookAt(text, 0));

  // Another object leaves the letters.
  program.command(selectAll);
  select({});
  program.settle();
  EXPECT_NE(state(), 17);

  // Those in a locked group stay where they are.
  const WNodeHandle other = writeAt(at(0, 40), "Shaft");
  select({text, other});
  const auto group = LogGroup(document());
  ASSERT_TRUE(group && LogObjectLock({document(), {*group}}));
  select({text});
  program.command(cmd::nodeTool);
  program.settle();
  EXPECT_NE(state(), 17);
}

TEST_F(Letters, AreLeftByATextThatIsNoneAnyMore) {
  const WNodeHandle text = writeAt(middle, "Bearing");
  select({text});
  ASSERT_TRUE(program.command(cmd::nodeTool));
  program.settle();
  ASSERT_EQ(state(), 17);
  // The text is converted while its letters are being edited, so the state has to go with it, and
  // undo has to bring it back.
  ASSERT_TRUE(LogConvertToCurves({document(), {text}}));
  program.settle();
  EXPECT_NE(state(), 17);
  ASSERT_TRUE(program.command(undo));
  program.settle();
  EXPECT_EQ(state(), 17);
}

TEST_F(Letters, EachWindowHasItsOwn) {
  const WNodeHandle text = writeAt(middle, "Bearing");
  select({text});
  ASSERT_TRUE(program.command(cmd::nodeTool));
  program.settle();
  // Kept as a reference, because program.view() gives another view once a second drawing is open.
  WVGView& first = program.view();
  ASSERT_TRUE(program.command(cmd::newWindow));
  document().TreeMgr()->ClearSel();
  program.settle();
  hand.click(placeOf(text, 2));
  EXPECT_EQ(state(), 1) << "the node tool is in use in the other window";
  ASSERT_TRUE(program.command(cmd::closeWindow));
  program.settle();
  EXPECT_EQ(state(), 17);

  ASSERT_TRUE(program.command(cmd::newDrawing));
  WVGView& second = program.view();
  const WNodeHandle other = writeAt(middle, "Shaft");
  // The frame is activated first, as the selection and the command that follow are meant for that
  // window. A failed ASSERT_TRUE in here leaves the lambda, not the test.
  const auto choose = [&](WVGView& view, WNodeHandle of, int letter) {
    view.GetParentFrame()->ActivateFrame();
    program.settle();
    select({of});
    ASSERT_TRUE(program.command(cmd::nodeTool));
    program.settle();
    hand.click(footOf(of, letter));
  };
  choose(first, text, 1);
  choose(second, other, 3);
  // Sent straight to the first view's machine while the second window is active. Letter 1 must
  // move there; a shift of letter 3 in either text would mean that the other window's choice was
  // used.
  first.GetStateMachine()->DispatchMessage(cmd::nudgeRight, {}, {});
  EXPECT_GT(lookAt(text, 1).horizontalShift, 0);
  EXPECT_EQ(lookAt(text, 3).horizontalShift, 0);
  EXPECT_EQ(lookAt(other, 3).horizontalShift, 0);
  // This goes through the program instead, and so reaches the letter chosen in the active second
  // window.
  ASSERT_TRUE(program.command(bold));
  EXPECT_NE(lookAt(other, 3), lookAt(other, 1));
  ASSERT_TRUE(program.command(cmd::previousTool));
  program.settle();
  EXPECT_NE(state(), 17);
}

TEST_F(Letters, AClickAnywhereWithinAnObjectWritesAlongIt) {
  for (const bool isFilled : {true, false}) {
    const WNodeHandle text = writeAt(at(-60, 40), "Along");
    program.command(cmd::ellipseTool);
    hand.drag(at(-40, 30), at(40, -30));
    const fills::Fill red(colour::Colour::rgb(255, 0, 0));
    if (isFilled) ASSERT_TRUE(LogLook(document(), fills::alike(red)));
    select({text});
    ASSERT_TRUE(program.command(cmd::fitTextToPath));
    EXPECT_EQ(StatusGetCategoryText(StatusPane::prompt), loadString(texts::textHintPath));
    // The ellipse reaches 40 mm sideways and 30 mm up and down from the middle, so this click is
    // far from its outline, with or without a fill.
    hand.click(middle);
    EXPECT_TRUE(isFittedText(text));
    EXPECT_EQ(StatusGetCategoryText(StatusPane::prompt), "");
    // Clears the page, so that the next round meets neither the old ellipse nor the old text.
    program.command(cmd::selectAllObjects);
    program.command(cmd::deleteSelection);
  }
}

TEST_F(Letters, TextIsDraggedAlongItsCurveAndAwayFromIt) {
  const WNodeHandle text = writeAt(at(-60, 40), "Along");
  program.command(cmd::ellipseTool);
  hand.drag(at(-40, 30), at(40, -30));
  const document::NodeId ellipse = document().selection().ids().front();
  // With text and curve both selected the command fits at once, without a click on the curve.
  select({text, document().handle(ellipse)});
  ASSERT_TRUE(program.command(cmd::fitTextToPath));
  // Looks the text up in the current version at each call, so it shows the fit after a drag or an
  // undo.
  const auto fit = [&] {
    return document::frameOf(*document().version().find(text.GetStaticID())).fit;
  };
  const FITTEXTDATA before = fit();
  const auto start = footOf(text, 0);
  hand.drag(start, {start.x + 10 * mm, start.y + 10 * mm});
  // The drag goes both along the curve and away from it: the first changes the offset, the second
  // turns the vertical placement into a distance.
  EXPECT_EQ(fit().vertical, FITTEXTDATA::Vertical::byDistance);
  EXPECT_NE(fit().offset, before.offset);
  const Point now = footOf(text, 0);
  EXPECT_NEAR(now.x, start.x + 10 * mm, 2 * mm);
  EXPECT_NEAR(now.y, start.y + 10 * mm, 2 * mm);
  ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(fit(), before);
}

TEST_F(Letters, WordsStayOnTheirLineWhenThatIsCutOpenedOrClosed) {
  const auto drag = [this](UINT tool, Point from, Point to) {
    ASSERT_TRUE(program.command(tool));
    hand.drag(from, to);
  };
  for (const bool isClosed : {true, false}) {
    ASSERT_TRUE(program.command(cmd::bezierTool));
    for (const Point corner : {at(-40, -30), at(-40, 30), at(40, 30), at(40, -30)})
      hand.click(corner);
    // A click on the first corner closes the shape; Return ends it open, without the side between
    // the two lower corners.
    isClosed ? hand.click(at(-40, -30)) : hand.key(VK_RETURN);
    const WNodeHandle shape = document().TreeMgr()->FirstSelected();
    // The point lies on the upper side, at height 30, so the words are fitted to the shape.
    const WNodeHandle text = writeAt(at(20, 30), "Pump");
    ASSERT_TRUE(isFittedText(text));
    const Point before = footOf(text, 0);
    // Knife and eraser cross the upper side at 0, left of the words starting at 20; the third
    // change breaks the curve at the corner (40, 30). The last one closes the open shape and does
    // nothing in the closed round.
    const std::vector<std::function<void()>> changes = {
        [&] { drag(cmd::knifeTool, at(0, 50), at(0, -50)); },
        [&] { drag(cmd::eraserTool, at(0, 50), at(0, -50)); },
        [&] {
          ASSERT_TRUE(program.command(cmd::nodeTool));
          hand.click(at(40, 30));
          ASSERT_TRUE(program.command(cmd::breakCurve));
        },
        [&] { ASSERT_TRUE(isClosed || LogCurveClose(document())); }};
    for (std::size_t i = 0; i < changes.size(); ++i) {
      select({shape});
      // Undo runs until this count is reached again, as a change may take more than one step.
      const std::size_t steps = hand.steps();
      changes[i]();
      const Point now = footOf(text, 0);
      EXPECT_LT(length(RealPoint(now) - before), 0.1 * mm) << isClosed << " " << i;
      while (hand.steps() > steps) ASSERT_TRUE(program.command(undo));
    }
    // The line goes below the first letters, and the rest holds the others.
    const WNodeHandle side = writeAt(at(40, 28), "Valve");
    // Position 4 is the last letter of the word, which must stay when the line under the first
    // ones is erased.
    const Point last = footOf(side, 4);
    select({shape});
    // Passes over the corner at (40, 30), just above the start of the word at (40, 28).
    drag(cmd::eraserTool, at(30, 30), at(50, 30));
    EXPECT_LT(length(RealPoint(footOf(side, 4)) - last), 0.1 * mm) << isClosed;
    select({shape, text, side});
    ASSERT_TRUE(program.command(cmd::deleteSelection));
  }
}

TEST_F(Letters, WordsOnOneSideOfAShapeStayThereWhenThatIsEnlarged) {
  program.command(rectangleTool);
  hand.drag(at(-20, 10), at(20, -10));
  const WNodeHandle shape = document().TreeMgr()->FirstSelected();
  beginAnew();
  hand.click(at(-20, 0));
  type("Pump");
  const WNodeHandle text = OnscreenText::current()->frame();
  ASSERT_TRUE(isFittedText(text));
  for (const bool isDragged : {false, true}) {
    if (isDragged) {
      // In the second round the text is first dragged level from the left side to the right one,
      // at 20.
      select({text});
      const Point start = footOf(text, 0);
      hand.drag(start, {at(20, 0).x, start.y});
    }
    // Doubles the size about the middle: x becomes 2x - middle.x, so the middle stays and a side
    // 20 mm away ends up 40 mm away.
    const Matrix larger{2, 0, -double(middle.x), 0, 2, -double(middle.y)};
    ASSERT_TRUE(LogDistortMatrix({document(), {shape}}, larger));
    const Point now = rounded(text.GetObjectBBox().centre());
    // The sides are now 80 mm apart, so 5 mm of tolerance cannot hide a jump to the other one.
    EXPECT_NEAR(now.x, at(isDragged ? 40 : -40, 0).x, 5 * mm);
    EXPECT_NEAR(now.y, middle.y, 15 * mm);
    ASSERT_TRUE(program.command(undo));
  }
}

}  // namespace
}  // namespace writing
