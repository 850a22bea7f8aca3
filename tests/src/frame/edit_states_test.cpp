// Commands that make no sense are grey.

#include "Shapes.h"
#include "document/operations/Containers.h"
#include "document/operations/Properties.h"
#include "harness/User.h"

namespace {

constexpr UINT repeat = 33550, cut = 33551, copy = 33552, erase = 33555, duplicate = 33556;
constexpr UINT toFront = 33573, reverse = 33579, group = 33580, ungroup = 33581, combine = 33583;
constexpr UINT breakApart = 33584, toCurves = 33586, lock = 33710, weld = 33877, intersect = 33879;

struct EditStates : WithShapes {
  std::vector<UINT> enabled() {
    std::vector<UINT> found;
    for (const UINT command :
         {cut, copy, erase, duplicate, toFront, reverse, group, ungroup, combine, breakApart}) {
      if (state(command).isEnabled()) found.push_back(command);
    }
    return found;
  }
};

}  // namespace

TEST_F(EditStates, FollowWhatIsSelected) {
  using All = std::vector<UINT>;
  EXPECT_EQ(enabled(), All());
  const auto first = draw();
  EXPECT_EQ(enabled(), (All{cut, copy, erase, duplicate}));
  const auto second = draw({60 * mm, 0});
  EXPECT_EQ(enabled(), (All{cut, copy, erase, duplicate, toFront}));
  select({first, second});
  EXPECT_EQ(enabled(), (All{cut, copy, erase, duplicate, reverse, group, combine}));
  program->command(group);
  EXPECT_EQ(enabled(), (All{cut, copy, erase, duplicate, reverse, ungroup}));
  EXPECT_TRUE(state(toCurves).isEnabled());
  program->command(undo);
  program->command(combine);
  EXPECT_EQ(enabled(), (All{cut, copy, erase, duplicate, breakApart}));
  EXPECT_FALSE(state(toCurves).isEnabled());
  EXPECT_EQ(state(breakApart).text(), "Break apart Curve");

  const auto combined = drawing().GetSelectionInfo().single()->id;
  program->command(lock);
  select({combined});
  EXPECT_EQ(enabled(), All());
}

TEST_F(EditStates, RepeatAsksTheCommandThatItRepeatsAndChangesNothingByAsking) {
  const auto a = draw(), b = draw({10 * mm, 5 * mm}), c = draw({20 * mm, 10 * mm});
  select({a, b});
  ASSERT_TRUE(program->command(intersect));
  select({c});
  EXPECT_FALSE(state(repeat).isEnabled());
  EXPECT_FALSE(state(repeat).isEnabled());
  select({b, c});
  EXPECT_TRUE(state(repeat).isEnabled());

  // One object can be welded, where it crosses itself.
  ASSERT_TRUE(program->command(weld));
  select({a});
  EXPECT_TRUE(state(repeat).isEnabled());
  EXPECT_EQ(state(repeat).text(), "Repeat Weld");
}

TEST_F(EditStates, NothingOfADrawingIsOfferedWhileATaskHasItForItself) {
  const auto shape = draw();
  const WVGDoc::ExclusiveOperation task(drawing());
  EXPECT_TRUE(enabled().empty());
  EXPECT_FALSE(state(undo).isEnabled());
  EXPECT_TRUE(state(32966).isEnabled());  // the toolbox
  frame().SendMessage(WM_COMMAND, undo);
  EXPECT_TRUE(drawing().version().find(shape));
}

TEST_F(EditStates, NewDrawingsBeginWithTheSettingsAndDefaultsThatWereSaved) {
  const fills::Fill blue(colour::Colour::rgb(0, 0, 255));
  draw();
  ASSERT_TRUE(LogFill(drawing(), blue));
  ASSERT_TRUE(program->command(35606));  // use as defaults
  drawing().GetDocPrefs()->SetNudgeOffset(7 * mm);
  ASSERT_TRUE(program->command(33339));

  restart();
  EXPECT_FALSE(drawing().IsModified() || state(undo).isEnabled());
  EXPECT_EQ(drawing().GetDocPrefs()->GetNudgeOffset(), 7 * mm);
  EXPECT_EQ(fillOf(draw()), blue);
  restart({"-FACTORY"});
  EXPECT_TRUE(fillOf(draw()).isNone());
}

TEST_F(EditStates, OverprintAndWrapTakeTheirDirectionFromWhatIsSelectedWhenTheyRun) {
  constexpr UINT overprintFill = 33740, wrap = 33833;
  const auto red = draw(), blue = draw({60 * mm, 0});
  EXPECT_FALSE(state(overprintFill).isEnabled());
  ASSERT_TRUE(LogFill(drawing(), fills::Fill(colour::Colour::rgb(0, 0, 255))));
  select({red});
  ASSERT_TRUE(LogFill(drawing(), fills::Fill(colour::Colour::rgb(255, 0, 0))));

  for (const UINT command : {overprintFill, wrap}) {
    select({red});
    ASSERT_TRUE(program->command(command));
    // The last that was asked about is on; a key starts the command for another without asking.
    EXPECT_TRUE(state(command).check());
    drawing().TreeMgr()->ClearSel();
    drawing().TreeMgr()->SelectNode(drawing().handle(blue));
    drawing().OnCmdMsg(command, CN_COMMAND);
    EXPECT_TRUE(state(command).check()) << command;
  }

  // Fills that differ otherwise overprint together, and stop together.
  select({red, blue});
  EXPECT_TRUE(state(overprintFill).check());
  ASSERT_TRUE(program->command(overprintFill));
  EXPECT_FALSE(fillOf(red).overprints || fillOf(blue).overprints);
}

TEST_F(EditStates, QuitInsideAContainerTellsWhyItDoesNot) {
  constexpr UINT quit = 32773, editContents = 33605;
  const auto container = draw();
  draw({10 * mm, 0});
  ASSERT_TRUE(LogInsetraPlaceInside(drawing(), drawing().handle(container), false));
  select({container});
  ASSERT_TRUE(program->command(editContents));
  User user(frame());
  user.answers("Finish editing", IDOK);
  ASSERT_TRUE(program->command(quit));
  program->settle();
  EXPECT_TRUE(frame().IsWindowVisible());
}
