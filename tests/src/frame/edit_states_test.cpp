// Commands that make no sense are grey.

#include "Shapes.h"
#include "document/Paper.h"
#include "document/operations/Containers.h"
#include "document/operations/Pages.h"
#include "document/operations/Properties.h"
#include "harness/User.h"
#include "module/docview/GuidelineCommands.h"
#include "module/docview/ShapingCommands.h"
#include "names/commands.h"

namespace {

struct EditStates : WithShapes {
  std::vector<UINT> enabled() {
    std::vector<UINT> found;
    for (const UINT command :
         {cmd::cut, cmd::copy, cmd::deleteSelection, cmd::duplicate, cmd::toFront,
          cmd::reverseOrder, cmd::groupObjects, cmd::ungroup, cmd::combine, cmd::breakApart}) {
      if (state(command).isEnabled()) found.push_back(command);
    }
    return found;
  }
  Rect paperInUse() {
    const document::Version& version = drawing().version();
    return version.find(version.data().activePage)->details->page->area();
  }
};

}  // namespace

TEST_F(EditStates, FollowWhatIsSelected) {
  using All = std::vector<UINT>;
  EXPECT_EQ(enabled(), All());
  const auto first = draw();
  EXPECT_EQ(enabled(), (All{cmd::cut, cmd::copy, cmd::deleteSelection, cmd::duplicate}));
  const auto second = draw({60 * mm, 0});
  EXPECT_EQ(enabled(),
            (All{cmd::cut, cmd::copy, cmd::deleteSelection, cmd::duplicate, cmd::toFront}));
  select({first, second});
  EXPECT_EQ(enabled(), (All{cmd::cut, cmd::copy, cmd::deleteSelection, cmd::duplicate,
                            cmd::reverseOrder, cmd::groupObjects, cmd::combine}));
  program->command(cmd::groupObjects);
  EXPECT_EQ(enabled(), (All{cmd::cut, cmd::copy, cmd::deleteSelection, cmd::duplicate,
                            cmd::reverseOrder, cmd::ungroup}));
  EXPECT_TRUE(state(cmd::convertToCurves).isEnabled());
  program->command(undo);
  program->command(cmd::combine);
  EXPECT_EQ(enabled(),
            (All{cmd::cut, cmd::copy, cmd::deleteSelection, cmd::duplicate, cmd::breakApart}));
  EXPECT_FALSE(state(cmd::convertToCurves).isEnabled());
  EXPECT_EQ(state(cmd::breakApart).text(), "Break apart: Curve");

  const auto combined = drawing().GetSelectionInfo().single()->id;
  program->command(cmd::lock);
  select({combined});
  EXPECT_EQ(enabled(), All());
}

TEST_F(EditStates, RepeatAsksTheCommandThatItRepeatsAndChangesNothingByAsking) {
  const auto a = draw(), b = draw({10 * mm, 5 * mm}), c = draw({20 * mm, 10 * mm});
  select({a, b});
  using enum IDrawShapingData::Kind;
  IDrawShapingData both = usualShaping(intersect), joined = usualShaping(weld);
  ASSERT_TRUE(RunShapingOnSelection(drawing(), both));
  select({c});
  EXPECT_FALSE(state(cmd::repeat).isEnabled());
  EXPECT_FALSE(state(cmd::repeat).isEnabled());
  select({b, c});
  EXPECT_TRUE(state(cmd::repeat).isEnabled());

  ASSERT_TRUE(RunShapingOnSelection(drawing(), joined));
  select({a});
  EXPECT_FALSE(state(cmd::repeat).isEnabled());
}

TEST_F(EditStates, NothingOfADrawingIsOfferedWhileATaskHasItForItself) {
  const auto shape = draw();
  const WVGDoc::ExclusiveOperation task(drawing());
  EXPECT_TRUE(enabled().empty());
  EXPECT_FALSE(state(undo).isEnabled());
  EXPECT_TRUE(state(cmd::showToolbox).isEnabled());
  frame().SendMessage(WM_COMMAND, undo);
  EXPECT_TRUE(drawing().version().find(shape));
}

TEST_F(EditStates, NewDrawingsBeginWithTheSettingsAndDefaultsThatWereSaved) {
  const fills::Fill blue(colour::Colour::rgb(0, 0, 255));
  draw();
  ASSERT_TRUE(LogLook(drawing(), fills::alike(blue)));
  ASSERT_TRUE(program->command(cmd::useAsDefaults));
  drawing().GetDocPrefs()->SetNudgeOffset(7 * mm);
  drawing().GetDocPrefs()->SetUseNubixPresets(true);
  drawing().GetDocPrefs()->SetPageBorderMargin(true);
  drawing().GetDocPrefs()->SetJPEGDlgData("JPEG, high quality");
  ASSERT_TRUE(LogPageOrientation(drawing(), true));
  const Rect paper = paperInUse();
  ASSERT_TRUE(program->command(cmd::saveSettingsAsDefault));

  restart();
  EXPECT_EQ(paperInUse(), paper);
  EXPECT_EQ(zeroOf(drawing().version()), (Point{paper.left, paper.bottom}));
  EXPECT_FALSE(drawing().IsModified() || state(undo).isEnabled());
  EXPECT_EQ(drawing().GetDocPrefs()->GetNudgeOffset(), 7 * mm);
  EXPECT_EQ(drawing().GetDocPrefs()->GetJPEGDlgData(), "JPEG, high quality");
  EXPECT_EQ(guidelinesOnPage(drawing()).size(), 4u);
  EXPECT_EQ(fillOf(draw()), blue);
  restart({"-FACTORY"});
  EXPECT_TRUE(fillOf(draw()).isNone());
}

TEST_F(EditStates, OverprintAndWrapTakeTheirDirectionFromWhatIsSelectedWhenTheyRun) {
  const auto red = draw(), blue = draw({60 * mm, 0});
  EXPECT_FALSE(state(cmd::overprintFill).isEnabled());
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(colour::Colour::rgb(0, 0, 255)))));
  select({red});
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(colour::Colour::rgb(255, 0, 0)))));

  for (const UINT command : {cmd::overprintFill, cmd::wrapText}) {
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
  EXPECT_TRUE(state(cmd::overprintFill).check());
  ASSERT_TRUE(program->command(cmd::overprintFill));
  EXPECT_FALSE(fillOf(red).overprints || fillOf(blue).overprints);
}

TEST_F(EditStates, QuitInsideAContainerTellsWhyItDoesNot) {
  const auto container = draw();
  draw({10 * mm, 0});
  ASSERT_TRUE(LogInsetraPlaceInside(drawing(), drawing().handle(container), false));
  select({container});
  ASSERT_TRUE(program->command(cmd::editContents));
  User user(frame());
  user.answers("Finish editing", IDOK);
  ASSERT_TRUE(program->command(cmd::quit));
  program->settle();
  EXPECT_TRUE(frame().IsWindowVisible());
}
