/*
 * Draws a few squares, turns them into a rollover by command and then checks the document version
 * for what its states hold, how large it is and what is left of it. Editing runs between
 * cmd::editRollover and cmd::finishEditingRollover, and RegroupRolloverState chooses between them
 * which state the next commands act on. What a rollover holds is read from the group of each
 * MouseState, not from the screen. Tests that go on to draw or select something else keep the id
 * or the handle of the rollover first.
 */
#include "module/web/Rollovers.h"
#include "base/Strings.h"
#include "document/DataFields.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "document/operations/Containers.h"
#include "document/operations/ObjectData.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/Symbols.h"
#include "document/operations/text/TextLog.h"
#include "fills/Fill.h"
#include "module/display/WDesktopPageView.h"
#include "module/display/WTabView.h"
#include "module/frame/PropertyPages.h"
#include "module/frame/WTBItemsMgr.h"
#include "module/web/Publication.h"
#include "src/docview/Editing.h"

using document::MouseState;
using document::Node;

class Rollovers : public Editing {
 protected:
  // Relies on the selection: it gives the rollover just after it was created, but another node as
  // soon as something else is the first selected object.
  const Node& rollover() { return node(drawing().TreeMgr()->FirstSelected()); }
  // Counts the direct children of the state's group, so nested objects don't add to the number. A
  // state without a group counts as 0, just like an empty one.
  std::size_t objectsIn(const Node& rollover, MouseState state) {
    const Node* const group = document::stateOf(version(), rollover, state);
    return group ? group->children.size() : 0;
  }
};

TEST_F(Rollovers, ObjectsThatAreDrawnGoIntoTheStateThatIsEdited) {
  draw(square(0, 0));
  ASSERT_TRUE(program.command(cmd::createRollover));
  // The id outlives the changes of selection and version below, where rollover() would no longer
  // do.
  const document::NodeId id = rollover().id;
  EXPECT_EQ(boxes().size(), 2u) << "the frame and what is normally seen";
  ASSERT_TRUE(program.command(cmd::editRollover));
  // The over state starts with its copy of the first square, gains the one at 20, loses both when
  // it is cleared and then gets those at 40 and 60. That makes 2, while normal keeps its 1.
  RegroupRolloverState(drawing(), MouseState::over);
  draw(square(20, 0));
  ASSERT_TRUE(program.command(cmd::clearRolloverState));
  draw(square(40, 0));
  draw(square(60, 0));
  ASSERT_TRUE(program.command(cmd::finishEditingRollover));

  const Node& finished = *version().find(id);
  EXPECT_EQ(document::shownStateOf(finished), MouseState::normal);
  EXPECT_EQ(objectsIn(finished, MouseState::normal), 1u);
  EXPECT_EQ(objectsIn(finished, MouseState::over), 2u);
  // The normal state is shown and has nothing at 60, so the box must take in the states that
  // aren't shown as well.
  EXPECT_TRUE(version().box(finished).contains(square(60, 0))) << "the frame has grown";

  select({drawing().handle(id)});
  ASSERT_TRUE(program.command(cmd::breakRolloverApart));
  EXPECT_EQ(version().find(id), nullptr);
  // Objects of the hidden states come out too: 1 from normal, 2 from over and the 1 copy in down
  // make 4.
  EXPECT_EQ(boxes().size(), 4u);
}

TEST_F(Rollovers, ShowWhatIsDrawnIntoThemInAllTheirFrames) {
  draw(square(0, 0));
  ASSERT_TRUE(program.command(cmd::createRollover));
  // The square is drawn while frame 30 is active. If it were tied to that frame, the boxes seen in
  // frame 1 would differ from those stored in seen.
  drawing().SetActiveFrame(30);
  ASSERT_TRUE(program.command(cmd::editRollover));
  draw(square(2, 2, 4));
  ASSERT_TRUE(program.command(cmd::finishEditingRollover));
  const auto seen = boxes();
  drawing().SetActiveFrame(1);
  EXPECT_EQ(boxes(), seen);
}

TEST_F(Rollovers, HaveNoLookOfTheirOwn) {
  draw(square(0, 0));
  ASSERT_TRUE(program.command(cmd::createRollover));
  // A command that does nothing must not leave an undo step either, so the number of steps is
  // compared instead of the colours.
  const std::size_t steps = history().GetNumUndos();
  WTBItemsMgr().applyFillColour(colour::Colour::black());
  WTBItemsMgr().applyOutlineColour(colour::Colour::black());
  ASSERT_TRUE(program.command(cmd::pen070));
  EXPECT_EQ(history().GetNumUndos(), steps);
  std::vector<std::string> sections;
  for (const PropertyPage* const page : GetPropertyPages())
    sections.push_back(loadString(page->caption));
  EXPECT_THAT(sections, testing::Contains("Rollover"));
  EXPECT_THAT(sections, testing::Not(testing::Contains("Curve")));
}

TEST_F(Rollovers, OneThatIsEmptiedGoes) {
  draw(square(0, 0));
  ASSERT_TRUE(program.command(cmd::createRollover));
  const document::NodeId id = rollover().id;
  ASSERT_TRUE(program.command(cmd::editRollover));
  // Each state has its own copy of the square, so every one has to be emptied before nothing is
  // left to keep the rollover for.
  for (const MouseState state : document::mouseStates) {
    RegroupRolloverState(drawing(), state);
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(program.command(cmd::deleteSelection));
  }
  ASSERT_TRUE(program.command(cmd::finishEditingRollover));
  EXPECT_EQ(version().find(id), nullptr);
}

TEST_F(Rollovers, StatesAreChosenByTabsBelowTheDrawing) {
  draw(square(0, 0));
  ASSERT_TRUE(program.command(cmd::createRollover));
  const document::NodeId id = rollover().id;
  ASSERT_TRUE(program.command(cmd::editRollover));
  // The row of tabs appears only once pending messages are handled, so its visibility and the
  // place of its tabs are asked for after this.
  program.settle();
  WTabView& row = program.view().pageView()->tabView();
  ASSERT_TRUE(row.states().IsWindowVisible());
  // Tab 2 belongs to the down state. The click goes 5 pixels inside its upper left corner, which
  // hits it whatever its width.
  const PixelRect down = row.states().GetTabRect(2);
  test_input::click(row.states(), {down.left + 5, down.top + 5});
  program.settle();
  EXPECT_EQ(document::shownStateOf(*version().find(id)), MouseState::down);
  // The command that ends the editing of contents is refused here. A rollover is left by the
  // button in its own row, which also brings back the normal state.
  EXPECT_FALSE(program.command(cmd::finishEditingContents));
  test_input::click(row.finishButton(), {10, 10});
  program.settle();
  EXPECT_FALSE(row.states().IsWindowVisible());
  EXPECT_EQ(document::shownStateOf(*version().find(id)), MouseState::normal);
}

TEST_F(Rollovers, ObjectsArePlacedIntoOneState) {
  draw(square(0, 0));
  ASSERT_TRUE(program.command(cmd::createRollover));
  // Drawing the mark comes next, so the handle is fetched while the rollover is still what is
  // selected.
  const WNodeHandle button = drawing().TreeMgr()->FirstSelected();
  const WNodeHandle mark = draw(square(20, 0));
  // Only the over state takes the mark: its copy of the square and the mark make 2, and normal
  // stays at 1.
  ASSERT_TRUE(LogROContents({drawing(), {mark}}, button, MouseState::over));
  EXPECT_EQ(objectsIn(node(button), MouseState::over), 2u);
  EXPECT_EQ(objectsIn(node(button), MouseState::normal), 1u);
  EXPECT_TRUE(version().box(node(button)).contains(square(20, 0)));
  // A rollover can't go into one of its own states, since it would then contain itself.
  EXPECT_FALSE(LogROContents({drawing(), {button}}, button, MouseState::over));
}

TEST_F(Rollovers, AreOnePartAndAsLargeAsTheyLook) {
  const WNodeHandle shape = draw(square(0, 0, 20));
  // The data sits on the shape before the rollover is made, so the copies for the other states
  // could carry it along and be counted as further parts.
  ASSERT_TRUE(LogObjectDataModifyData({drawing(), {shape}}, "Part number", "A7"));
  const WNodeHandle words = createFramedText(drawing(), square(0, 0, 20));
  ASSERT_TRUE(LogObjectCreate({drawing(), {words}}) && setWords(words, "Order"));
  ASSERT_TRUE(LogTextPlaceInsidePath(words, shape));
  select({shape, words});
  ASSERT_TRUE(program.command(cmd::createRollover));
  int parts = 0;
  for (const MouseState state : document::mouseStates) {
    EXPECT_EQ(objectsIn(rollover(), state), 2u) << int(state);
    for (const Node* const each :
         document::everythingIn(version(), {document::stateOf(version(), rollover(), state)->id}))
      parts += document::dataOf(*each, "Part number").has_value();
  }
  // Each state has the shape and the words, yet the part number is found once over all states
  // together. A list of parts would otherwise count one button several times.
  EXPECT_EQ(parts, 1);
  // The box keeps the 20 mm of the shape, give or take 1 mm, although there are letters in each
  // state.
  EXPECT_NEAR(version().box(rollover()).width(), 20 * mm, mm) << "letters reach no farther";
}

TEST_F(Rollovers, ShowASymbolAsThePartThatItIsOnce) {
  const WNodeHandle bolt = *LogSymbolCreate({drawing(), {draw(square(0, 0))}}, "Bolt");
  select({bolt});
  ASSERT_TRUE(program.command(cmd::createRollover));
  for (const MouseState state : document::mouseStates) {
    const Node& place =
        *version().find(document::stateOf(version(), rollover(), state)->children.front());
    const auto quantity = document::dataOf(place, document::quantityField);
    // Places of the symbol in the states other than normal must have a quantity of exactly 0. In
    // the normal state it must be absent or another number, so the bolt counts there alone.
    EXPECT_EQ(quantity && quantity->number == 0, state != MouseState::normal) << int(state);
  }
}

TEST_F(Rollovers, APressWhileTheyAreTriedLeavesThemWhereTheyAre) {
  // This square reaches from -10 to 20 and is filled, so it lies beneath the point that is pressed
  // later. A press that fell through the rollover would select it.
  draw(square(-10, -10, 30));
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(colour::Colour::grey(200)))));
  // Nothing is painted in its middle.
  draw(square(0, 0));
  ASSERT_TRUE(program.command(cmd::createRollover));
  const WNodeHandle button = drawing().TreeMgr()->FirstSelected();
  const Rect before = version().box(node(button));
  // With nothing selected beforehand, any selection at the end must come from the press.
  select({});
  ASSERT_TRUE(program.command(cmd::previewRollovers));
  // The point at 5 mm, 5 mm lies inside the rollover. Dragging 40 pixels from there would normally
  // move an object, so an unchanged box shows that the preview takes the mouse for itself.
  const PixelPoint at = program.view().zoom().toPixels({5 * mm, 5 * mm});
  test_input::press(program.view(), at);
  test_input::move(program.view(), {at.x + 40, at.y});
  test_input::release(program.view(), {at.x + 40, at.y});
  program.settle();
  EXPECT_EQ(version().box(node(button)), before);
  EXPECT_TRUE(selected().empty());
}
