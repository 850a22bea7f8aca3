// What the status bar says beside the selection.

#include "application/Status.h"

#include "application/StatusTexts.h"
#include "base/Strings.h"
#include "document/operations/Layers.h"
#include "geometry/Nodes.h"
#include "module/selection/StatusBar.h"
#include "names/commands.h"
#include "names/texts/tools.h"
#include "src/selection/Showcase.h"
#include "text/Attributes.h"

namespace {

using StatusBar = Showcase;

}  // namespace

TEST_F(StatusBar, TellsWhereTheToolDrawsOrWhyItCannot) {
  // Kept for comparison: the drawing tool must bring a prompt of its own, neither empty nor left
  // over from selecting.
  const std::string ofSelecting = status::prompt().text;
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  EXPECT_EQ(status::information().text, "New rectangle on Layer 1");
  EXPECT_NE(status::prompt().text, "");
  EXPECT_NE(status::prompt().text, ofSelecting);

  IDrawLayerEditData change;
  change.layers = {doc().handle(doc().version().data().activeLayer)};
  // Locking the active layer leaves the rectangle tool with nowhere to draw, so the line gives the
  // reason in place of the layer.
  change.isEditable = false;
  ASSERT_TRUE(LogLayerEdit(doc(), change));
  EXPECT_EQ(status::information().text, "Nothing can be drawn: Layer 1 is locked");
}

// Written texts end at different moments. A new selection replaces the information and the
// message, but leaves the prompt, which gives way when a command or a tool brings its own.
TEST_F(StatusBar, KeepsWhatWasWrittenOnlyWhileItIsTrue) {
  StatusSetCategoryText("Measured", StatusPane::information);
  StatusSetCategoryText("Click", StatusPane::prompt);
  EXPECT_EQ(status::information().text, "Measured");
  StatusSetMessageText("Saved");
  rectangle();
  select({rectangle()});
  EXPECT_EQ(status::information().text, "Rectangle on Layer 1");
  EXPECT_EQ(status::prompt().text, "Click");
  ASSERT_TRUE(program.command(cmd::behindObject));
  EXPECT_EQ(status::prompt().text, "Click an object; Esc cancels");
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  EXPECT_NE(status::prompt().text, "Click");
}

TEST_F(StatusBar, TellsOfTurningOnlyWhileTheHandlesTurn) {
  select({rectangle()});
  doc().SetDistortMode(EDistortMode::turn);
  // The pointer is brought over the middle of the rectangle before the prompt is read.
  hand.move({20 * mm, 10 * mm});
  const std::string turning = status::prompt().text;
  EXPECT_EQ(turning, loadString(texts::turningHint));
  // A new selection ends the hint, although the mode was not set back here.
  select({rectangle()});
  EXPECT_NE(status::prompt().text, turning);
}

TEST_F(StatusBar, FollowsTheNodeToolAndTheEyedropper) {
  document::Node line;
  line.pathType = PathType::curve;
  line.path = std::make_shared<geometry::Path>(geometry::rectangle({0, 20 * mm, 40 * mm, 0}));
  select({add(line)});
  ASSERT_TRUE(program.command(cmd::nodeTool));
  // Hits the upper right corner of the 40 by 20 mm path, which is the node described below.
  hand.click({40 * mm, 20 * mm});
  EXPECT_EQ(status::details().text, "Node after a line (corner) at 40, 20 mm");

  filled(info().GetFirstSelected(), fills::Fill(colour::Colour::black()));
  ASSERT_TRUE(program.command(cmd::eyedropperTool));
  // Without a selection, the fill shown afterwards can come only from what the eyedropper clicked.
  // Changing the tool clears it again.
  select({});
  hand.click({20 * mm, 10 * mm});
  EXPECT_EQ(status::fill().text, "Black");
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  EXPECT_EQ(status::fill().text, "");
}

TEST_F(StatusBar, ShowsLongWorkAndKeepsMessagesUntilItsEnd) {
  select({rectangle()});
  {
    StatusProgress progress("Working");
    // Posting merely queues the command. The object must still be unlocked while the work goes on,
    // and locked once settle() has let the queue run.
    program.frame().PostMessage(WM_COMMAND, cmd::lock);
    EXPECT_TRUE(progress.reach(1, 4));
    EXPECT_EQ(status::information().text, "Working");
    // Step 1 of 4 is a quarter. The value is absent, not zero, after the block ends and the
    // progress object is gone.
    EXPECT_EQ(status::progress(), 0.25);
    EXPECT_FALSE(info().AreAllLocked());
  }
  EXPECT_FALSE(status::progress());
  program.settle();
  EXPECT_TRUE(info().AreAllLocked());
}

TEST_F(StatusBar, TellsThatWhatLiesInALockedGroupIsLocked) {
  const WNodeHandle part = rectangle();
  const auto group = LogGroup({doc(), {part, rectangle()}});
  ASSERT_TRUE(group);
  // The lock is set on the group alone; the part inside has to be reported as locked because of
  // it.
  ASSERT_TRUE(LogObjectLock({doc(), {*group}}));
  select({part});
  EXPECT_TRUE(info().AreAllLocked());
  EXPECT_EQ(status::information().text, "Locked: Rectangle in a group on Layer 1");
}

TEST_F(StatusBar, LetsEscapeStopOnlyWorkThatCanBeCancelled) {
  select({rectangle()});
  for (const bool isCancellable : {true, false}) {
    StatusProgress progress("Working", isCancellable);
    test_input::postKey(program.view(), VK_DELETE);
    // Delete does not stop the work, whether it can be cancelled or not. Escape makes the next
    // reach() return false if it can.
    EXPECT_TRUE(progress.reach(0.1));
    test_input::postKey(program.view(), VK_ESCAPE);
    EXPECT_EQ(progress.reach(0.2), !isCancellable);
  }
  program.settle();
  // The object is still there after the queue has run, so Delete pressed during the work was
  // dropped and not carried out later.
  EXPECT_EQ(info().GetNumSelected(), 1u);
}

TEST_F(StatusBar, HasWordsForEveryMeasure) {
  const Measures measures(doc().version());
  geometry::Path path = geometry::rectangle({0, 20 * mm, 40 * mm, 0});
  path.moveTo({50 * mm, 0});
  path.lineTo({60 * mm, 0});
  geometry::Path one = path, all = path;
  geometry::enableAll(one, false);
  // Chooses the last node alone, the end of the line at 60, 0 mm. Moved up by 1 mm it is described
  // at 60, 1 mm.
  geometry::setEnabled(one, one.points.size() - 1, true);
  geometry::enableAll(all, true);

  // Equal angles mean a full turn, not an empty one. A radius of 10 mm is 50 % of half the shorter
  // side, 20 mm, with the sign of the height ignored; a height of zero gives 0 % instead of a
  // division by zero.
  const std::pair<std::string, std::string> cases[] = {
      {status::ellipseAngles(measures, toAngle(270), toAngle(90)), "From 270° to 90°, 180° in all"},
      {status::ellipseAngles(measures, 0, 0), "From 0° to 0°, 360° in all"},
      {status::rectangleCorner(measures, 100 * mm, -40 * mm, 10 * mm),
       "Corner radius 10 mm (50 %)"},
      {status::rectangleCorner(measures, 100 * mm, 0, 10 * mm), "Corner radius 10 mm (0 %)"},
      {status::nodeCount(path), "6 nodes in 2 parts"},
      {status::chosenNodes(measures, all, {}), "6 nodes chosen in 2 parts"},
      {status::chosenNodes(measures, one, Matrix::translation(0, mm)),
       "Node after a line (corner) at 60, 1 mm"},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);

  // At 1 : 10 a place is a thousandth of a millimetre, and may be one off.
  doc().GetDocPrefs()->SetWorldScale(10);
  // 12,345 units are 1.2345 mm, at 1 : 10 12.345 mm, shown as 12.35. The single extra unit in the
  // width is 0.001 mm and vanishes in rounding.
  EXPECT_EQ(Measures(doc().version()).size(10 * mm + 1, 12'345), "100 × 12.35 mm");
  EXPECT_EQ(decimalsInFields(Unit::millimetre, 10), 2);
  EXPECT_EQ(decimalsInFields(Unit::millimetre, 50), 1);
  // Nothing could be measured at such a scale.
  EXPECT_FALSE(doc().GetDocPrefs()->SetWorldScale(0));
}

TEST_F(StatusBar, HasTheFieldsFollowDraggedLetters) {
  // Static, because a local class cannot use the automatic variables of the function around it,
  // and GetPreview() hands out this address.
  static SelectionPreview drag;
  struct MovingLetters : IDrawState {
    void HandleMessage(CZozivorView&, UINT, WPARAM, LPARAM) override {}
    int GetStateNumber() const override { return 18; }
    GUID GetStateID() const override { return stateClass(4); }
    const SelectionPreview* GetPreview() const override { return &drag; }
  };
  const auto percent = [&](UINT command) {
    const auto& field = program.numberField(command);
    return *field.value() * field.format().scale;
  };
  select({freeText()});
  const double size = info().GetPropText().character.types[0].size;
  // Half the letter size to the right and a quarter down, which the fields must show as 50 and -25
  // percent.
  drag.change = Matrix::translation(size / 2, -size / 4);
  RegisterStateFactory(stateClass(4), [] { return std::make_unique<MovingLetters>(); });
  ASSERT_TRUE(SMCallState(stateClass(4), document::Ground::drawing));
  EXPECT_DOUBLE_EQ(percent(cmd::horizontalCharacterShift), 50);
  EXPECT_DOUBLE_EQ(percent(cmd::verticalCharacterShift), -25);
}

// Makes its own programs, one after the other, so it uses no fixture. The first leaves a message
// and a begun progress behind, and the second must start with neither.
TEST(StatusBarOfANewWindow, HasNoOldNews) {
  {
    RunningProgram before;
    StatusSetMessageText("Saved");
    StatusBeginProgress(false);
  }
  RunningProgram program;
  EXPECT_EQ(status::information().text, "");
  EXPECT_FALSE(status::progress());
}
