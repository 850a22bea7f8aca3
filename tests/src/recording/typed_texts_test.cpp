// Texts that are typed while a macro is recorded, and something else comes between the letters.
#include <gmock/gmock.h>

#include "document/TextFrames.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "document/operations/text/TextLog.h"
#include "module/selection/text/TextAttributes.h"
#include "src/recording/Comparison.h"
#include "src/recording/Recording.h"
#include "src/states/Hand.h"

namespace {

// Types letters through the text tool while a macro is recorded, lets undo, clicks or other
// commands come between them, and checks what the macro makes of it. Four tests replay the macro,
// and three of these compare the outcome with the drawing as it stood; the others look only at its
// lines. The order matters: record() starts it, drawing().latest() is kept before replay() makes a
// version of its own, and recorded() is asked before replay(), even where its lines are not
// needed.
class TypedTexts : public Recording {
 protected:
  void type(const std::string& words) {
    test_input::type(program.view(), words);
    program.settle();
  }
  // The assertion leaves only this helper when a command fails, so the test itself goes on.
  void command(UINT id) { ASSERT_TRUE(program.command(id)); }
  // The frame is 30 wide and 15 high: with left = -80 it reaches from (-80, 60) to (-50, 45).
  WNodeHandle frame(int left) {
    const Point a = at(left, 60), b = at(left + 30, 45);
    const WNodeHandle made = createFramedText(drawing(), {a.x, a.y, b.x, b.y});
    EXPECT_TRUE(LogObjectCreate({drawing(), {made}}));
    return made;
  }

  Hand hand{program};
};

}  // namespace

TEST_F(TypedTexts, ComeOutTheSameFromLinkedFramesAndOtherPages) {
  const WNodeHandle first = frame(-80), second = frame(-30);
  ASSERT_TRUE(LogTextLinkFrames(first, second));
  record();
  command(cmd::textTool);
  hand.click(at(-70, 55));
  type("Taken back");
  command(undo);
  // The text is too long for the first frame, so that the next click, in the second one, lands in
  // words that have flowed over.
  type("Pumps, valves, bolts and nuts, and more words than have room in here");
  hand.click(at(-20, 58));
  type("Here ");
  command(cmd::insertPageAfter);
  command(cmd::textTool);
  hand.click(at(-50, -20));
  type("Page 2");
  command(cmd::pickTool);
  const document::Version wanted = drawing().latest();
  std::string macro;
  for (const std::string& line : recorded()) macro += line + "\n";
  EXPECT_EQ(macro.find("not supported"), macro.npos) << macro;
  ASSERT_EQ(replay(), "") << macro;
  EXPECT_EQ(difference(wanted, version()), "") << macro;
}

TEST_F(TypedTexts, ComeOutTheSameInShapesAndAlongThem) {
  // The clicks below decide what becomes of the text: (-78, 25) lies just inside this square,
  // while (25, 50) lies on the upper side of the other.
  draw(square(-80, 0, 50));
  draw(square(0, 0, 50));
  record();
  command(cmd::textTool);
  hand.click(at(-78, 25));
  type("Pumps and valves");
  command(cmd::textTool);
  hand.click(at(25, 50));
  type("Around");
  command(cmd::pickTool);
  const document::Version wanted = drawing().latest();
  std::string macro;
  for (const std::string& line : recorded()) macro += line + "\n";
  EXPECT_THAT(macro, testing::HasSubstr(".PlaceTextInside "));
  EXPECT_THAT(macro, testing::HasSubstr(".Text.FitToPath "));
  EXPECT_EQ(macro.find("not supported"), macro.npos) << macro;
  ASSERT_EQ(replay(), "") << macro;
  EXPECT_EQ(difference(wanted, version()), "") << macro;
}

TEST_F(TypedTexts, StandUprightWhereNewTextsDo) {
  TXT_SetAttributes upright;
  upright.isVertical = true;
  upright.set = {text::Field::verticalWriting};
  // This comes before record(), so it belongs to what the macro starts from and not to its steps.
  ASSERT_TRUE(ApplyTextAttributes(drawing(), upright));
  record();
  command(cmd::textTool);
  hand.click(at(-50, 20));
  type("Pump");
  command(cmd::pickTool);
  const WNodeHandle text = selected().at(0);
  EXPECT_TRUE(node(text).details->story->isVertical());
  const document::Version wanted = drawing().latest();
  (void)recorded();
  ASSERT_EQ(replay(), "");
  EXPECT_EQ(difference(wanted, version()), "");
}

TEST_F(TypedTexts, ThatWereBegunBeforeComeBackWithTheirLastLetters) {
  command(cmd::textTool);
  hand.click(at(-50, 20));
  type("Pu");
  record();
  type("mp");
  command(undo);
  command(cmd::redo);
  command(cmd::pickTool);
  // "Pu" was there before the recording, so only the later letters may be inserted, and undo with
  // redo must not lose them.
  EXPECT_THAT(recorded(), testing::Contains(testing::HasSubstr(".InsertAfter \"mp\"")));
}

TEST_F(TypedTexts, AreNotAllObjectsWhenAllTheirLettersAreSelected) {
  record();
  command(cmd::textTool);
  hand.click(at(-50, -20));
  type("Bolt");
  command(cmd::selectAll);
  command(cmd::pickTool);
  ASSERT_TRUE(LogDistortMove(drawing(), {mm, 0}));
  EXPECT_THAT(recorded(), testing::Not(testing::Contains(testing::HasSubstr("Shapes.All"))));
}

TEST_F(TypedTexts, CopiesOfWhatTheMacroCannotConvertAreLeftAlone) {
  const WNodeHandle empty = frame(-80);
  record();
  select({empty});
  ASSERT_TRUE(LogTextConvertToArtistic(drawing()));
  ASSERT_TRUE(LogObjectDuplicate(drawing(), {mm, 0}));
  const WNodeHandle copy = selected().front();
  // The copy gets letters of its own, so that it has something to convert back.
  ASSERT_TRUE(LogTextEdit(copy, [](TEXT& text, document::Draft&) {
    text.SelectAll();
    return text.ReplaceSelection("Pump");
  }));
  select({copy});
  ASSERT_TRUE(LogTextConvertToParagraph(drawing()));
  const auto lines = recorded();
  EXPECT_EQ(replay(), "") << testing::PrintToString(lines);
}
