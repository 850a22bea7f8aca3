// A macro works where the user did, and finds the same things in a drawing that has others by now.
#include "base/Folders.h"
#include "document/DrawingProfilePreset.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "document/Paper.h"
#include "document/Symbols.h"
#include "document/TUSR.h"
#include "document/operations/Effects.h"
#include "document/operations/Layers.h"
#include "document/operations/ObjectData.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "document/operations/Projection.h"
#include "document/operations/Properties.h"
#include "document/operations/Symbols.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Division.h"
#include "effects/distortion/Distortion.h"
#include "effects/extrusion/Extrusion.h"
#include "effects/lens/Lens.h"
#include "effects/shadow/Shadow.h"
#include "module/docview/ViewInUse.h"
#include "module/symbols/ISymbolManager.h"
#include "module/writing/FindTextDialog.h"
#include "names/dialogs/FindText.h"
#include "src/recording/Comparison.h"
#include "src/recording/Recording.h"
#include "src/states/Hand.h"
#include "tools/dimension/Dimension.h"
#include "windows/controls/CButton.h"

namespace {

using document::NodeId;
using testing::Contains;
using testing::HasSubstr;

class LaterRuns : public Recording {
 protected:
  /// Answers the lines of the macro, which has done the same when it has run.
  std::string repeat() {
    std::string text;
    for (const std::string& line : recorded()) text += line + "\n";
    const document::Version wanted = drawing().latest();
    EXPECT_EQ(replay(), "") << text;
    EXPECT_EQ(difference(wanted, version()), "") << text;
    return text;
  }
  /// In the drawing as it is now.
  void runAgain() {
    WVBAApp& host = WVBAApp::instance();
    const auto outcome =
        host.run(*host.globals().all().front(), RecordingTarget::usualModule, name());
    EXPECT_FALSE(outcome.fault) << outcome.fault->text;
  }
};

}  // namespace

TEST_F(LaterRuns, EachPageGetsWhatTheUserHasDoneThere) {
  ASSERT_TRUE(LogPageCreate(drawing(), {.count = 1, .page = 1, .goesThere = false}));
  draw(square(0, 0));
  record();
  ASSERT_TRUE(LogDistortMove(drawing(), {mm, 0}));
  ASSERT_TRUE(program.command(cmd::nextPage));
  ASSERT_TRUE(LogPageOrientation(drawing(), true));
  draw(square(20, 0));
  ASSERT_TRUE(program.command(cmd::previousPage));
  ASSERT_TRUE(program.command(cmd::tileAbove));
  EXPECT_THAT(repeat(), HasSubstr("firstPage.Activate\nWindows.Arrange kvtTileHorizontally"));
}

TEST_F(LaterRuns, PagesThatAreOnlyTurnedKeepTheirSizeAndBleed) {
  record();
  ASSERT_TRUE(program.command(cmd::portrait));
  const std::string macro = repeat();
  ASSERT_TRUE(LogPageSetup(drawing(), {.width = 420 * mm, .height = 297 * mm, .bleed = 3 * mm}));
  runAgain();
  const auto& page = version().find(version().data().activePage)->details->page;
  EXPECT_EQ(page->width, 297 * mm) << macro;
  EXPECT_EQ(page->height, 420 * mm);
  EXPECT_EQ(version().preferences().GetBleed(), 3 * mm);
}

TEST_F(LaterRuns, WhatWasClickedIsNotFoundInAnotherDrawing) {
  const WNodeHandle clicked = draw(square(0, 0));
  select({});
  record();
  select({clicked});
  ASSERT_TRUE(program.command(cmd::deleteSelection));
  (void)recorded();
  ZAdadTransDoc::numberApart();
  ASSERT_TRUE(program.command(cmd::newDrawing));
  ZAdadTransDoc::numberApart(false);
  draw(square(0, 0));
  WVBAApp& host = WVBAApp::instance();
  EXPECT_TRUE(host.run(*host.globals().all().front(), RecordingTarget::usualModule, name()).fault);
  EXPECT_EQ(boxes().size(), 1u);
}

TEST_F(LaterRuns, WholeTextsAreFormattedHoweverLongAndManyTheyAre) {
  const auto write = [&](const std::string& words) {
    const WNodeHandle text = createArtisticText(drawing(), {}, words);
    EXPECT_TRUE(LogObjectCreate({drawing(), {text}}));
    select({text});
    return text;
  };
  // Everything that letters and lines have, as far as all of them have it.
  const auto lookOf = [&](const WNodeHandle& text) {
    const text::Story& story = *node(text).details->story;
    const TXT_Attributes look = story.attributes({0, story.length()});
    return std::tuple(look.character, look.paragraph, look.set);
  };
  const WNodeHandle name = write("Pump");
  record();
  for (const UINT command : {cmd::bold, cmd::centreText, cmd::nextLargerFontSize})
    ASSERT_TRUE(program.command(command));
  repeat();
  const WNodeHandle heading = write("Spare parts\nof the pump");
  ASSERT_FALSE(lookOf(heading) == lookOf(name));
  const WNodeHandle label = write("Bolt");
  select({heading, draw(square(0, 0)), label});
  runAgain();
  for (const WNodeHandle& text : {heading, label}) EXPECT_TRUE(lookOf(text) == lookOf(name));
}

TEST_F(LaterRuns, WhatIsTypedOverATextOrBehindItLeavesNothingOfLongerOnes) {
  Hand hand(program);
  const auto write = [&](const std::string& words) {
    const WNodeHandle text = createArtisticText(drawing(), at(0, 0), words);
    EXPECT_TRUE(LogObjectCreate({drawing(), {text}}));
    select({text});
    return text;
  };
  const struct {
    int key;
    test_input::Modifiers with;
    std::string typed, other;
  } cases[] = {{'A', {.control = true}, "Pump cover", "Pump cover"},
               {VK_END, {}, ", grey", "Valve housing, grey"}};
  for (const auto& [key, with, typed, other] : cases) {
    write("Pump");
    record();
    ASSERT_TRUE(program.command(cmd::textTool));
    hand.click(at(1, 1));
    hand.key(key, with);
    test_input::type(program.view(), typed);
    ASSERT_TRUE(program.command(cmd::pickTool));
    const std::string macro = repeat();
    const WNodeHandle label = write("Valve housing");
    runAgain();
    EXPECT_EQ(node(label).details->story->text(), other) << macro;
    ASSERT_TRUE(program.command(cmd::selectAll));
    ASSERT_TRUE(program.command(cmd::deleteSelection));
  }
}

TEST_F(LaterRuns, WordsAreReplacedWhereverTheyStandThen) {
  const auto write = [&](const std::string& words) {
    const WNodeHandle text = createArtisticText(drawing(), {}, words);
    EXPECT_TRUE(LogObjectCreate({drawing(), {text}}));
    return text;
  };
  const auto replaceAll = [&](const std::string& wanted, const std::string& words) {
    ASSERT_TRUE(program.command(cmd::replaceText));
    CDialog& search = *FindTextDialog::shown();
    search.SetDlgItemText(dialogs::FindText::wanted, wanted);
    search.SetDlgItemText(dialogs::FindText::words, words);
    search.GetDlgItem<CButton>(dialogs::FindText::replaceAll)->Click();
    search.GetDlgItem<CButton>(dialogs::FindText::close)->Click();
  };
  write("M6 bolt, M6 nut");
  write("Draft");
  const WNodeHandle plate = draw(square(0, 0));
  record();
  replaceAll("m6", "M6x20");
  replaceAll("Draft", "");
  ASSERT_TRUE(LogDistortMove(drawing(), {mm, 0}));
  const std::string macro = repeat();
  const WNodeHandle other = write("Four screws M6");
  ASSERT_TRUE(LogPageCreate(drawing(), {.count = 1, .page = 1}));
  const WNodeHandle onNextPage = write("M6"), draft = write("Draft");
  ASSERT_TRUE(drawing().SetCurrentPage(drawing().handle(*version().pages().front())));
  select({plate});
  const Rect before = version().box(node(plate));
  runAgain();
  EXPECT_EQ(node(other).details->story->text(), "Four screws M6x20") << macro;
  EXPECT_EQ(node(onNextPage).details->story->text(), "M6x20");
  EXPECT_FALSE(draft) << "nobody sees a text without letters";
  EXPECT_EQ(version().box(node(plate)).left, before.left + mm);
}

TEST_F(LaterRuns, TypedPlacesAndSizesAreThoseOfOtherObjectsToo) {
  const auto type = [&](UINT field, int value) { program.numberField(field).change(value * mm); };
  draw(square(0, 0));
  record();
  type(cmd::objectPosition, 100);
  type(cmd::objectSize, 50);
  const Rect wanted = version().box(node(selected().front()));
  repeat();
  const WNodeHandle other = draw(square(40, 0, 20));
  runAgain();
  const Rect box = version().box(node(other));
  EXPECT_NEAR(box.left, wanted.left, 2);
  EXPECT_NEAR(box.right, wanted.right, 2);
  EXPECT_NEAR(box.bottom, 0, 2);
  EXPECT_NEAR(box.top, 20 * mm, 2);
}

TEST_F(LaterRuns, PlacesTypedInAProjectedDrawingArePlacesAndWaysAreWays) {
  ASSERT_TRUE(program.command(cmd::planeXZ));
  draw(square(0, 0));
  const auto leftAfter = [&](double typed) {
    record();
    program.numberField(cmd::objectPosition).change(typed);
    const std::string text = repeat();
    const WNodeHandle other = draw(square(50, 30));
    runAgain();
    return std::pair(other.GetObjectBBox().left, text);
  };
  const auto [place, text] = leftAfter(100 * mm);
  program.numberField(cmd::objectPosition).change(100 * mm);
  EXPECT_NEAR(double(place), double(selected().front().GetObjectBBox().left), 5) << text;
  ASSERT_TRUE(program.command(cmd::measureFromObjectCentre));
  const auto [way, ofWay] = leftAfter(10 * mm);
  EXPECT_NEAR(double(way), 60.0 * mm, 5) << ofWay;
}

TEST_F(LaterRuns, TypedAnglesAreThoseOfOtherObjectsToo) {
  const auto turnTo = [&](double degrees) {
    program.numberField(cmd::rotationAngle).change(degrees);
  };
  const auto angle = [&] { return document::turnOf(node(selected().front()).transformation); };
  draw(square(0, 0));
  turnTo(10);
  record();
  turnTo(30);
  const std::string text = repeat();
  for (const double before : {0, 45}) {
    draw(square(40, 0, 20));
    turnTo(before);
    for (int i = 0; i < 2; ++i) runAgain();
    EXPECT_NEAR(angle(), 30, 0.001) << text;
  }
}

TEST_F(LaterRuns, WhatWasTypedReadsTheSameInDrawingsOfAnotherScale) {
  const auto type = [&](UINT field, int value) {
    program.numberField(field).change(value * mm / version().preferences().GetWorldScale());
  };
  for (const double scale : {1, 50}) {
    drawing().GetDocPrefs()->SetWorldScale(scale);
    draw(square(0, 0));
    record();
    type(cmd::objectSize, 900);
    type(cmd::objectPosition, 5000);
    const std::string text = repeat();
    drawing().GetDocPrefs()->SetWorldScale(20);
    draw(square(40, 0));
    runAgain();
    const Rect box = version().box(node(selected().front()));
    type(cmd::objectPosition, 5000);
    EXPECT_NEAR(box.width(), 45 * mm, 2) << text;
    EXPECT_NEAR(box.left, version().box(node(selected().front())).left, 2) << text;
  }
}

TEST_F(LaterRuns, SizesTypedOnAPlaneAreThoseOfOtherPartsThere) {
  const auto plate = [&](int size) {
    const document::Recipe recipe(document::RectangleRecipe{size * mm, 10 * mm});
    EXPECT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, recipe,
                                                             program.view().drawingPlane())));
    program.settle();
    return drawing().TreeMgr()->FirstSelected().GetStaticID();
  };
  ASSERT_TRUE(program.command(cmd::planeXZ));
  plate(20);
  record();
  program.numberField(cmd::objectSize).change(50 * mm);
  const std::string text = repeat();
  const NodeId other = plate(35);
  runAgain();
  const RealPoint size = groundOfSelection(drawing()).sizeOf(version(), {other});
  EXPECT_NEAR(size.x, 50 * mm, 5) << text;
  EXPECT_NEAR(size.y, 10 * mm, 5) << text;
}

TEST_F(LaterRuns, OutlinesOfAllThatIsSelectedBecomeObjects) {
  draw(square(0, 0));
  record();
  ASSERT_TRUE(program.command(cmd::outlineToObject));
  const std::string text = repeat();
  select({draw(square(20, 0)), draw(square(40, 0))});
  const std::size_t before = boxes().size();
  runAgain();
  EXPECT_EQ(boxes().size(), before + 2) << text;
}

TEST_F(LaterRuns, GiveBodiesAndShadowsToAllThatIsSelectedByThen) {
  draw(square(0, 0));
  record();
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = {10 * mm, 15 * mm}};
  ASSERT_TRUE(LogExtrude(drawing(), Each<effects::Extrusion>::alike(body)));
  program.settle();
  program.numberField(cmd::extrusionDepth).change(9 * mm);
  ASSERT_TRUE(LogDropShadowSet(drawing(), Each<effects::Shadow>::alike({})));
  const std::string text = repeat();
  const document::Nodes others{draw(square(20, 0)), draw(square(40, 0, 20))};
  select(others);
  runAgain();
  for (const WNodeHandle& other : others) {
    const auto group = [&](document::PathType kind) {
      return version().find(effectFor(version(), node(other), kind));
    };
    ASSERT_TRUE(group(document::PathType::extrude)) << text;
    EXPECT_NEAR(length(RealPoint(
                    effects::extrusionOf(version(), *group(document::PathType::extrude))->point)),
                9 * mm, 10);
    EXPECT_TRUE(group(document::PathType::dropShadow));
  }
}

TEST_F(LaterRuns, UnlockAndAlignWhateverLiesOnThePage) {
  const auto lockTwo = [&](int right) {
    select({draw(square(0, 0)), draw(square(right, 20))});
    ASSERT_TRUE(program.command(cmd::lock));
    draw(square(60, 70));
  };
  lockTwo(20);
  record();
  for (const UINT command : {cmd::unlockAll, cmd::nudgeUpFar, cmd::selectAllObjects, cmd::alignTop})
    ASSERT_TRUE(program.command(command));
  const std::string text = repeat();
  ASSERT_TRUE(program.command(cmd::newDrawing));
  lockTwo(40);
  lockTwo(100);
  runAgain();
  EXPECT_EQ(boxes().size(), 6u);
  for (const Rect& box : boxes()) EXPECT_EQ(box.top, 80 * mm) << text;
}

TEST_F(LaterRuns, DrawOnTheLayersThatTheyHaveMadeAndOnTheOneInUseThen) {
  const WNodeHandle parts = activeLayer();
  record();
  ASSERT_TRUE(program.command(cmd::newLayerOnEveryPage));
  draw(square(0, 0));
  ASSERT_TRUE(drawing().SetActiveLayer(parts));
  draw(square(20, 0));
  const std::string text = repeat();
  ASSERT_TRUE(program.command(cmd::newDrawing));
  const WNodeHandle plan = activeLayer();
  ASSERT_TRUE(LogLayerRename(drawing(), plan, "Plan"));
  for (int i = 0; i < 2; ++i) runAgain();
  EXPECT_EQ(node(plan).children.size(), 2u) << text;
  int made = 0;
  version().forEachChild(version().masterPage(), [&](const document::Node& layer) {
    made += layer.flags.master && layer.children.size() == 1;
  });
  EXPECT_EQ(made, 2);
}

TEST_F(LaterRuns, DoWithFlatPartsWhatWasDoneWithBodiesAndShadows) {
  const auto change = [&] {
    for (const UINT command : {cmd::copy, cmd::paste, cmd::nudgeUpFar, cmd::selectAllObjects,
                               cmd::groupObjects, cmd::mirrorLeftToRight})
      ASSERT_TRUE(program.command(command)) << command;
    ASSERT_TRUE(LogSymbolCreate(drawing(), "Pump"));
  };
  draw(square(0, 0));
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = {10 * mm, 15 * mm}};
  ASSERT_TRUE(LogExtrude(drawing(), Each<effects::Extrusion>::alike(body)));
  draw(square(30, 0));
  ASSERT_TRUE(LogDropShadowSet(drawing(), Each<effects::Shadow>::alike({})));
  record();
  change();
  const std::string text = repeat();
  ASSERT_TRUE(program.command(cmd::newDrawing));
  const document::Nodes flat{draw(square(0, 0)), draw(square(30, 0))};
  const std::size_t steps = history().GetNumUndos();
  draw(square(60, 20));
  select(flat);
  change();
  const document::Version wanted = drawing().latest();
  while (history().GetNumUndos() > steps + 1) ASSERT_TRUE(history().Undo());
  select(flat);
  runAgain();
  EXPECT_EQ(difference(wanted, version()), "") << text;
}

TEST_F(LaterRuns, AlignToWhatWasSelectedLastHoweverManyThereAre) {
  select({draw(square(0, 0)), draw(square(20, 20))});
  record();
  ASSERT_TRUE(program.command(cmd::alignLeft));
  const std::string text = repeat();
  document::Nodes others;
  for (const int left : {0, 50, 70, 90}) others.push_back(draw(square(left, 60)));
  select(others);
  runAgain();
  for (const WNodeHandle& other : others) EXPECT_EQ(other.GetObjectBBox().left, 90 * mm) << text;
  EXPECT_EQ(selected().size(), others.size());
}

TEST_F(LaterRuns, RoundCornersAndSetDiametersOfAllThatIsSelectedByThen) {
  const auto type = [&](UINT field, double value) { program.numberField(field).change(value); };
  const auto hole = [&](int left) {
    const document::Recipe circle(document::EllipseRecipe{10 * mm, 10 * mm});
    EXPECT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, circle,
                                                             Matrix::translation(left * mm, 0))));
    return drawing().TreeMgr()->FirstSelected();
  };
  const auto radiusOf = [&](const WNodeHandle& plate) {
    return node(plate).details->recipe->as<document::RectangleRecipe>()->corners[0];
  };
  hole(0);
  record();
  type(cmd::diameter, 6 * mm);
  repeat();
  const WNodeHandle other = hole(20);
  runAgain();
  EXPECT_EQ(other.GetObjectBBox().width(), 6 * mm);
  draw(square(0, 0));
  record();
  type(cmd::cornerRadius, 3 * mm);
  const std::string text = repeat();
  const WNodeHandle large = draw(square(20, 0)), small = draw(square(40, 0, 4));
  select({other, large, small});
  runAgain();
  EXPECT_EQ(radiusOf(large), 3 * mm) << text;
  EXPECT_EQ(radiusOf(small), 2 * mm);
}

TEST_F(LaterRuns, AddPagesAsLargeAsTheOthersAndStayOnTheLayerInUse) {
  record();
  ASSERT_TRUE(confirm(cmd::insertPages) && program.command(cmd::previousPage));
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  draw(square(0, 0));
  ASSERT_TRUE(program.command(cmd::previousPage));
  draw(square(20, 0));
  repeat();
  ASSERT_TRUE(program.command(cmd::newDrawing));
  ASSERT_TRUE(
      LogPageSetup(drawing(), {.width = 420 * mm, .height = 297 * mm, .changesSize = true}));
  ASSERT_TRUE(LogLayerRename(drawing(), activeLayer(), "Plan"));
  runAgain();
  EXPECT_EQ(boxes().size(), 1u);
  for (const document::Node* const page : version().pages())
    EXPECT_EQ(paperOf(version(), *page).width(), 420 * mm);
}

TEST_F(LaterRuns, WorkOnThePageOnWhichTheyAreStarted) {
  record();
  ASSERT_TRUE(program.command(cmd::newLayer));
  draw(square(0, 0));
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  draw(square(20, 0));
  ASSERT_TRUE(program.command(cmd::previousPage));
  draw(square(40, 0));
  repeat();
  ASSERT_TRUE(program.command(cmd::nextPage) && program.command(cmd::insertPageAfter));
  runAgain();
  EXPECT_EQ(boxes(), (std::vector{square(0, 0), square(40, 0)}));
  ASSERT_TRUE(program.command(cmd::nextPage));
  EXPECT_EQ(boxes(), std::vector{square(20, 0)});
}

TEST_F(LaterRuns, LockAndOverprintAllThatIsSelectedByThen) {
  draw(square(0, 0));
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(colour::Colour::white()))));
  record();
  ASSERT_TRUE(program.command(cmd::overprintFill) && program.command(cmd::lock));
  repeat();
  const document::Nodes others{draw(square(20, 0)), draw(square(40, 0))};
  select(others);
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(colour::Colour::white()))));
  runAgain();
  for (const WNodeHandle& other : others)
    EXPECT_TRUE(other.GetLocked() && node(other).fill->overprints);
}

TEST_F(LaterRuns, CopiesOfWhatLiesBesideThePaperStayInTheirOrder) {
  ASSERT_TRUE(LogPageCreate(drawing(), {.count = 1, .page = 1, .goesThere = false}));
  draw(square(40, 0));
  const WNodeHandle part = draw(square(0, 0));
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Outline(mm))));
  ASSERT_TRUE(LogDistortMove(drawing(), {-500 * mm, 0}));
  // That has never lain on a page.
  ASSERT_TRUE(LogOutlineToObject(drawing()));
  const WNodeHandle edge = drawing().TreeMgr()->FirstSelected();
  ASSERT_FALSE(edge == part);
  select({part, edge});
  record();
  ASSERT_TRUE(LogDistortMove(drawing(), {0, 20 * mm}, true));
  repeat();
}

TEST_F(LaterRuns, ChangeTheSameOneOfSeveralThatWerePasted) {
  select({draw(square(0, 0)), draw(square(30, 0, 20))});
  record();
  ASSERT_TRUE(program.command(cmd::copy));
  ASSERT_TRUE(program.command(cmd::paste));
  select({selected().back()});
  ASSERT_TRUE(LogDistortMove(drawing(), {0, 20 * mm}));
  repeat();
}

TEST_F(LaterRuns, PutPastedBodiesWhereTheUserHasThem) {
  draw(square(0, 0));
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = {10 * mm, 15 * mm}};
  ASSERT_TRUE(LogExtrude(drawing(), Each<effects::Extrusion>::alike(body)));
  record();
  ASSERT_TRUE(program.command(cmd::copy));
  ASSERT_TRUE(program.command(cmd::paste));
  repeat();
}

TEST_F(LaterRuns, PasteCopiesOntoTheirOriginalsWhereverTheseLie) {
  const WNodeHandle first = draw(square(0, 0)), second = draw(square(60, 20));
  select({first});
  record();
  ASSERT_TRUE(program.command(cmd::copy));
  ASSERT_TRUE(program.command(cmd::paste));
  ASSERT_TRUE(LogDistortMove(drawing(), {15 * mm, 0}));
  const std::string text = repeat();
  select({first, second});
  runAgain();
  EXPECT_EQ(std::ranges::count(boxes(), square(15, 0)), 2) << text;
  EXPECT_THAT(boxes(), Contains(square(75, 20))) << text;
}

TEST_F(LaterRuns, GoOnWithCopiesOfBodiesOnAnyPage) {
  draw(square(40, 0));
  draw(square(0, 0));
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = {10 * mm, 15 * mm}};
  ASSERT_TRUE(LogExtrude(drawing(), Each<effects::Extrusion>::alike(body)));
  ASSERT_TRUE(program.command(cmd::duplicatePage));
  ASSERT_TRUE(program.command(cmd::previousPage));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  record();
  ASSERT_TRUE(LogObjectDuplicate(drawing(), {0, 30 * mm}));
  ASSERT_TRUE(program.command(cmd::groupObjects));
  ASSERT_TRUE(LogDistortMove(drawing(), {0, 5 * mm}));
  const std::string text = repeat();
  const std::vector<Rect> wanted = boxes();
  ASSERT_TRUE(program.command(cmd::nextPage));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  runAgain();
  EXPECT_EQ(boxes(), wanted) << text;
}

TEST_F(LaterRuns, OfOtherFramesItIsSaidThatTheyAreMissing) {
  record();
  draw(square(0, 0));
  drawing().SetShownFrames({.active = 5});
  draw(square(20, 0));
  draw(square(40, 0));
  EXPECT_EQ(
      std::ranges::count(recorded(), "' Recording of this command is not supported: GoToFrame"), 1);
}

TEST_F(LaterRuns, AFrameLiesBehindTheOthersAroundPaperOfAnySize) {
  draw(square(0, 0));
  draw(square(20, 0));
  record();
  ASSERT_TRUE(program.command(cmd::addPageFrame));
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(colour::Colour::rgb(255, 0, 0)))));
  EXPECT_THAT(repeat(), HasSubstr(".OrderToBack"));
  ASSERT_TRUE(program.command(undo));
  ASSERT_TRUE(LogPageSize(drawing(), 420 * mm, 297 * mm, 0));
  runAgain();
  EXPECT_EQ(boxes().front(), paperOf(version(), *version().pages().front()));
}

TEST_F(LaterRuns, ACopyThatWasMovedToTheBackLiesBehindItsOriginalAgain) {
  ASSERT_TRUE(program.command(cmd::planeXZ));
  draw(square(0, 0, 30));
  const RealPoint back = version().data().drawingProfile.wayToViewer() * (-10.0 * mm);
  record();
  ASSERT_TRUE(LogDistortMove(drawing(), rounded(back), true));
  EXPECT_THAT(repeat(), HasSubstr(".OrderBackOf"));
}

TEST_F(LaterRuns, CopiedLegsLieBehindTheirTableTopAgain) {
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const CDrawingProfile& profile = version().data().drawingProfile;
  const RealPoint up = profile.axes()[1] * double(mm);
  const auto block = [&](const WNodeHandle& foot, int height) {
    select({foot});
    ASSERT_TRUE(LogDistortProject(drawing(), profile.planeOf(EDrawingPlane::xz), {}));
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelFront,
                                  .point = rounded(up * height)};
    ASSERT_TRUE(LogExtrude(drawing(), Each<effects::Extrusion>::alike(body)));
  };
  const WNodeHandle leg = draw(square(0, 0, 5));
  block(leg, 40);
  const WNodeHandle top = draw(square(0, 0, 60));
  block(top, 4);
  ASSERT_TRUE(LogDistortMove(drawing(), rounded(up * 40)));
  select({leg});
  record();
  ASSERT_TRUE(LogDistortMove(drawing(), rounded(profile.axes()[0] * (55.0 * mm)), true));
  const WNodeHandle copy = drawing().handle(drawing().selection().first());
  EXPECT_TRUE(version().isBehind(node(copy), node(top)));
  repeat();
}

TEST_F(LaterRuns, ASecondRunFindsItsOwnSymbolsAndTheFieldsThatAreThere) {
  draw(square(0, 0));
  record();
  ASSERT_TRUE(LogObjectDataFieldCreate(drawing(), {.name = "Weight"}));
  const auto bolt = LogSymbolCreate(drawing(), "Bolt");
  ASSERT_TRUE(bolt);
  ASSERT_TRUE(LogSymbolPlace(drawing(), drawing().handle(document::definitionOf(node(*bolt))),
                             {50 * mm, 0}));
  repeat();
  draw(square(0, 50, 30));
  runAgain();
  EXPECT_NEAR(double(boxes().back().width()), 30 * mm, 10);
}

TEST_F(LaterRuns, PlaceTheSymbolsOfALibraryInDrawingsThatHaveNone) {
  draw(square(0, 0));
  ASSERT_TRUE(LogSymbolCreate(drawing(), "Screw"));
  ISymbolManager& manager = ISymbolManager::instance();
  const std::string library = program.home() / "Screws.nsl";
  ASSERT_TRUE(manager.SaveLibrary(drawing(), library));
  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.settle();
  draw(square(0, 40));
  ASSERT_TRUE(LogSymbolCreate(drawing(), "Screw")) << "another one";
  record();
  for (const Point place : {Point(), Point{20 * mm, 0}})
    ASSERT_TRUE(manager.PlaceSymbol(drawing(), "Screw", library, place));
  EXPECT_THAT(repeat(), testing::Not(HasSubstr("'")));
  EXPECT_EQ(boxes().size(), 3u);
}

TEST_F(LaterRuns, TurnStretchAndMirrorAnotherPlateOnItsPlaneWhereverThatLies) {
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const WNodeHandle plate = draw(square(0, 0, 30));
  const CDrawingPlane top = version().data().drawingProfile.GetPlaneXZ();
  ASSERT_TRUE(LogDistortProject(drawing(), top, {}));
  ASSERT_TRUE(LogDistortMove(drawing(), {-80 * mm, 20 * mm}, true));
  const WNodeHandle other = drawing().TreeMgr()->FirstSelected();
  select({plate});
  record();
  const auto ground = groundOfSelection(drawing());
  ASSERT_TRUE(LogDistortProjectedStretch(drawing(), ground, 2, 1, document::lowerLeftOfBox));
  const Point middle = rounded(plate.GetObjectBBox().centre());
  ASSERT_TRUE(LogDistortProjectedRotate(drawing(), ground, toAngle(30), middle));
  ASSERT_TRUE(LogDistortProjectedStretch(drawing(), ground, -1, 1));
  const std::string text = repeat();
  select({other});
  runAgain();
  const Rect is = other.GetObjectBBox(), wanted = plate.GetObjectBBox();
  EXPECT_NEAR(double(is.left), double(wanted.left - 80 * mm), 10) << text;
  EXPECT_NEAR(double(is.right), double(wanted.right - 80 * mm), 10) << text;
  EXPECT_NEAR(double(is.top), double(wanted.top + 20 * mm), 10) << text;
}

TEST_F(LaterRuns, ChangeLargerPartsOnOtherPlanesAsTheUserWould) {
  const CDrawingProfile& profile = version().data().drawingProfile;
  const auto draw = [&](EDrawingPlane lies, int size) {
    const document::Recipe plate(document::RectangleRecipe{size * mm, 30 * mm});
    EXPECT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate,
                                                             profile.matrixOf(lies))));
    return drawing().TreeMgr()->FirstSelected();
  };
  const WNodeHandle first = draw(EDrawingPlane::xz, 30), second = draw(EDrawingPlane::xy, 50);
  const auto change = [&] {
    constexpr int right = 8;
    const auto ground = groundOfSelection(drawing());
    ASSERT_TRUE(LogDistortProjectedStretch(drawing(), ground, -1, 1, right));
    const Point middle = rounded(drawing().TreeMgr()->FirstSelected().GetObjectBBox().centre());
    ASSERT_TRUE(LogDistortProjectedRotate(drawing(), ground, toAngle(90), middle));
  };
  select({first});
  record();
  change();
  const std::string text = repeat();
  select({second});
  change();
  const Rect wanted = second.GetObjectBBox();
  for (int i = 0; i < 2; ++i) ASSERT_TRUE(program.command(undo));
  runAgain();
  const Rect is = second.GetObjectBBox();
  EXPECT_NEAR(double(is.left), double(wanted.left), 10) << text;
  EXPECT_NEAR(double(is.top), double(wanted.top), 10) << text;
}

TEST_F(LaterRuns, ChangePartsWhereTheyLieWhicheverPlaneIsInUseByThen) {
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const CDrawingPlane top = version().data().drawingProfile.GetPlaneXZ();
  const auto bracket = [&](int left) {
    geometry::Path outline;
    outline.moveTo(at(left, 0));
    for (const Point corner : {at(left + 60, 0), at(left + 60, 10), at(left, 40)})
      outline.lineTo(corner);
    outline.close();
    outline.transform(top.GetMatrix());
    EXPECT_TRUE(tools::createCurve(program.view(), std::move(outline)));
    return drawing().TreeMgr()->FirstSelected();
  };
  const WNodeHandle plate = bracket(0), block = bracket(90);
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = at(0, -20)};
  ASSERT_TRUE(LogExtrude(drawing(), Each<effects::Extrusion>::alike(body)));
  record();
  for (const WNodeHandle& part : {plate, block}) {
    select({part});
    const auto ground = groundOfSelection(drawing());
    ASSERT_TRUE(LogDistortProjectedStretch(drawing(), ground, 1.5, 1));
    const RealPoint middle = ground.wholeBoxOf(version(), {part.GetStaticID()}).centre();
    ASSERT_TRUE(LogDistortProjectedRotate(drawing(), ground, toAngle(90),
                                          rounded(top.GetMatrix().map(middle))));
  }
  ASSERT_TRUE(program.command(cmd::flatPlane));
  repeat();
}

TEST_F(LaterRuns, TurnAnotherPlateAboutItsOwnCornerOnItsPlane) {
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const CDrawingPlane top = version().data().drawingProfile.GetPlaneXZ();
  const WNodeHandle plate = draw(square(0, 0, 30));
  ASSERT_TRUE(LogDistortProject(drawing(), top, {}));
  ASSERT_TRUE(LogDistortMove(drawing(), {-80 * mm, 20 * mm}, true));
  const WNodeHandle other = drawing().TreeMgr()->FirstSelected();
  select({plate});
  record();
  ASSERT_TRUE(
      LogDistortProjectedRotate(drawing(), groundOfSelection(drawing()), toAngle(30), Point()));
  const std::string text = repeat();
  select({other});
  runAgain();
  EXPECT_NEAR(double(other.GetObjectBBox().left), double(plate.GetObjectBBox().left - 80 * mm), 10)
      << text;
  EXPECT_NEAR(double(other.GetObjectBBox().top), double(plate.GetObjectBBox().top + 20 * mm), 10);
}

TEST_F(LaterRuns, TurnAndSkewAPulledUpBodyWithWhatStandsOnItAsTheUserDid) {
  for (const char* name : {"Isometric", "Cabinet"}) {
    const auto profile = LoadDrawingProfilePreset(folders::program() / "presets/DrawingProfile" /
                                                  (name + std::string(".pst")));
    ASSERT_TRUE(profile && LogDrawingProfile(drawing(), CDrawingProfile(*profile)));
    ASSERT_TRUE(program.command(cmd::planeXY));
    const Matrix front = program.view().drawingPlane();
    const RealPoint near = version().data().drawingProfile.wayToViewer() * (6.0 * mm);
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelFront,
                                  .point = rounded(near)};
    std::vector<WNodeHandle> parts;
    for (const auto& [size, place] :
         {std::pair(40 * mm, front), {4 * mm, then(front, Matrix::translation(near.x, near.y))}}) {
      const document::Recipe shape(document::RectangleRecipe{size, 4 * mm});
      ASSERT_TRUE(tools::create(program.view(),
                                tools::shapeOf(document::PathType::rectangle, shape, place)));
      ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(colour::Colour::white()))));
      ASSERT_TRUE(LogExtrude(drawing(), Each<effects::Extrusion>::alike(body)));
      parts.push_back(drawing().TreeMgr()->FirstSelected());
    }
    for (const Point centre : {Point(), rounded(front.map(RealPoint(at(20, 2))))}) {
      select({parts[0], parts[1]});
      record();
      ASSERT_TRUE(
          LogDistortProjectedRotate(drawing(), groundOfSelection(drawing()), toAngle(30), centre));
      repeat();
    }
    record();
    ASSERT_TRUE(LogDistortProjectedSkew(drawing(), groundOfSelection(drawing()), toAngle(20), 0));
    repeat();
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(drawing()));
  }
}

TEST_F(LaterRuns, LeaveALoadAsHighAsTheUserHasLaidIt) {
  drawing().GetDocPrefs()->SetSnapToGrid(false);
  const auto [x, y, z] = version().data().drawingProfile.axes();
  const auto inSpace = [&](double right, double back, double up) {
    return rounded((x * right - z * back + y * up) * mm);
  };
  const auto block = [&](Point corner, Point size, int height) {
    const Matrix top = version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
    EXPECT_TRUE(tools::create(
        program.view(), tools::shapeOf(document::PathType::rectangle,
                                       document::Recipe(document::RectangleRecipe{size.x, size.y}),
                                       then(top, Matrix::translation(corner.x, corner.y)))));
    EXPECT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(colour::Colour::white()))));
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelFront,
                                  .point = inSpace(0, 0, height)};
    EXPECT_TRUE(LogExtrude(drawing(), Each<effects::Extrusion>::alike(body)));
    return drawing().TreeMgr()->FirstSelected();
  };
  program.view().ZoomMgr()->ZoomToRect(
      Rect::between(inSpace(-20, -20, -20), inSpace(120, 100, 80)));
  (void)block({}, at(100, 80), 5);
  (void)block(inSpace(10, 40, 5), at(20, 20), 30);
  const WNodeHandle load = block(inSpace(60, 40, 5), at(20, 20), 4);
  Hand hand(program);
  ASSERT_TRUE(program.command(cmd::planeXY) && program.command(cmd::verticalDimensionTool));
  for (const Point place : {inSpace(60, 40, 9), inSpace(0, 0, 5), inSpace(-15, 0, 5)})
    hand.click(place);
  const WNodeHandle height = drawing().TreeMgr()->FirstSelected();
  ASSERT_TRUE(program.command(cmd::pickTool));
  // Onto the other block, up along the front, and over the floor, where that looks like up.
  for (const auto& [plane, to] : {std::pair(cmd::planeXY, inSpace(10, 40, 35)),
                                  {cmd::planeXY, inSpace(63, 40, 10)},
                                  {cmd::planeXZ, inSpace(55, 45, 5)}}) {
    ASSERT_TRUE(program.command(plane));
    select({load});
    record();
    hand.drag(inSpace(60, 40, 5), to);
    (void)recorded();
    const std::string byHand = tools::wordsOf(version(), node(height));
    ASSERT_TRUE(program.command(cmd::flatPlane));
    EXPECT_EQ(replay(), "");
    EXPECT_EQ(tools::wordsOf(version(), node(height)), byHand);
    ASSERT_TRUE(program.command(undo));
  }
  // All is turned about a corner of the floor, and another plane is in use when the macro runs.
  ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::selectAllObjects));
  record();
  ASSERT_TRUE(
      LogDistortProjectedRotate(drawing(), groundOfSelection(drawing()), toAngle(90), Point()));
  ASSERT_TRUE(program.command(cmd::flatPlane));
  repeat();
}

TEST_F(LaterRuns, LeaveBodiesAndWhatMeasuresThemOnTheirPlane) {
  const auto dimetric =
      LoadDrawingProfilePreset(folders::program() / "presets/DrawingProfile/Dimetric.pst");
  ASSERT_TRUE(dimetric);
  ASSERT_TRUE(LogDrawingProfile(drawing(), CDrawingProfile(*dimetric)));
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const document::Recipe square(document::RectangleRecipe{30 * mm, 30 * mm});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, square, front)));
  const WNodeHandle plate = drawing().TreeMgr()->FirstSelected();
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = {10 * mm, 9 * mm}};
  ASSERT_TRUE(LogExtrude(drawing(), Each<effects::Extrusion>::alike(body)));
  Hand hand(program);
  ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
  for (const Point place : {Point(), {30 * mm, 0}, {15 * mm, -10 * mm}})
    hand.click(front.map(place));
  const WNodeHandle dimension = drawing().TreeMgr()->FirstSelected();
  ASSERT_TRUE(program.command(cmd::pickTool));
  select({plate});
  const auto turn = [&](double degrees, double growth) {
    record();
    const auto ground = groundOfSelection(drawing());
    const Point middle = rounded(plate.GetObjectBBox().centre());
    ASSERT_TRUE(LogDistortProjectedRotate(drawing(), ground, toAngle(degrees), middle));
    if (growth != 1) ASSERT_TRUE(LogDistortProjectedStretch(drawing(), ground, 1, growth));
    std::string text;
    for (const std::string& line : recorded()) text += line + "\n";
    const auto seen = [&] {
      const NodeId block = effectFor(version(), node(plate), document::PathType::extrude);
      return std::pair(version().box(*version().find(block)),
                       tools::wordsOf(version(), node(dimension)));
    };
    const auto [wanted, figure] = seen();
    EXPECT_EQ(replay(), "") << text;
    const auto [is, words] = seen();
    EXPECT_NEAR(double(is.bottom), double(wanted.bottom), 100) << text;
    EXPECT_NEAR(double(is.top), double(wanted.top), 100) << text;
    EXPECT_EQ(words, figure) << text;
  };
  turn(45, 1.7);
  turn(180, 1);
}

TEST_F(LaterRuns, MakeOtherBodiesAsDeepAndLeaveTheRestOfTheirs) {
  using effects::Extrusion;
  for (const char* name : {"Isometric", "Cabinet"}) {
    const auto profile = LoadDrawingProfilePreset(folders::program() / "presets/DrawingProfile" /
                                                  (name + std::string(".pst")));
    ASSERT_TRUE(profile && LogDrawingProfile(drawing(), CDrawingProfile(*profile)));
    drawing().GetDocPrefs()->SetDrawingPlane(int(EDrawingPlane::xz));
    const auto axes = version().data().drawingProfile.axes();
    const auto body = [&](Extrusion::Type type, RealPoint way, Extrusion::Shading shading) {
      const WNodeHandle shape = draw(square(0, 0));
      EXPECT_TRUE(LogExtrude(drawing(),
                             Each<Extrusion>::alike({.type = type,
                                                     .point = rounded(way),
                                                     .shading = shading,
                                                     .colour = colour::Colour::rgb(255, 0, 0)})));
      return shape;
    };
    const WNodeHandle first =
        body(Extrusion::Type::parallelFront, axes[1] * (30 * mm), Extrusion::Shading::asObject);
    const WNodeHandle other =
        body(Extrusion::Type::parallelBack, axes[2] * (-12 * mm), Extrusion::Shading::solid);
    Extrusion wanted = *effects::extrusionOf(version(), node(other));
    wanted.point = rounded(axes[2] * (-20 * mm));
    select({first});
    record();
    ASSERT_TRUE(LogLengthOfBodies(drawing(), 20 * mm));
    const std::string text = repeat();
    select({other});
    runAgain();
    Extrusion is = *effects::extrusionOf(version(), node(other));
    EXPECT_LE(length(RealPoint(is.point) - wanted.point), 5) << text;
    is.point = wanted.point;
    EXPECT_EQ(is, wanted) << text;
  }
}

TEST_F(LaterRuns, LeaveWhatNobodyHasChangedOfOtherEffects) {
  // `wanted` becomes of another object what `edit` has changed of the first one.
  const auto expect = [&](auto first, auto wanted, auto edit, auto give, auto change, auto read) {
    const WNodeHandle changed = draw(square(0, 0));
    ASSERT_TRUE(give(drawing(), first));
    const WNodeHandle other = draw(square(0, 0));
    ASSERT_TRUE(give(drawing(), wanted));
    wanted = *read(version(), node(other));
    edit(wanted);
    select({changed});
    record();
    ASSERT_TRUE(change(drawing(), Each<decltype(wanted)>(edit), 0));
    const std::string text = repeat();
    select({other});
    runAgain();
    EXPECT_EQ(*read(version(), node(other)), wanted) << text;
  };
  using effects::Distortion, effects::Shadow, fills::Transparency;
  expect(
      Shadow(), Shadow{.offset = {3 * mm, mm}, .colour = colour::Colour::rgb(255, 0, 0)},
      [](Shadow& own) { own.feather = 40; },
      [](auto& drawing, const Shadow& all) {
        return LogDropShadowSet(drawing, Each<Shadow>::alike(all));
      },
      &LogDropShadowSet, &effects::shadowOf);
  expect(
      Transparency(), Transparency{.start = 20, .mergeMode = fills::MergeMode::multiply},
      [](Transparency& own) { own.start = 40; },
      [](auto& drawing, const Transparency& all) {
        return LogTransparency(drawing, Each<Transparency>::alike(all));
      },
      [](auto& drawing, const auto& each, int) { return LogTransparency(drawing, each); },
      &effects::transparencyOf);
  expect(
      Distortion{.kind = Distortion::Kind::zigzag, .amplitude = 10},
      Distortion{.kind = Distortion::Kind::zigzag, .amplitude = 20, .frequency = 7},
      [](Distortion& own) { own.amplitude = 40; },
      [](auto& drawing, const Distortion& all) { return LogDistortionAdd(drawing, all); },
      &LogDistortionEdit, &effects::distortionOf);
}

TEST_F(LaterRuns, LayOtherPartsOntoAPlaneAndTakeThemOffItWhereTheyAre) {
  const WNodeHandle part = draw(square(0, 0)), other = draw(square(80, 40));
  const CDrawingPlane top = version().data().drawingProfile.GetPlaneXZ();
  for (const bool isBack : {false, true}) {
    select({part});
    record();
    const Point middle = rounded(part.GetObjectBBox().centre());
    ASSERT_TRUE(isBack ? LogDistortUnproject(drawing(), top, middle)
                       : LogDistortProject(drawing(), top, middle).result());
    const std::string text = repeat();
    select({other});
    runAgain();
    const Rect is = other.GetObjectBBox(), wanted = part.GetObjectBBox();
    EXPECT_NEAR(double(is.left), double(wanted.left + 80 * mm), 10) << text;
    EXPECT_NEAR(double(is.top), double(wanted.top + 40 * mm), 10) << text;
  }
}

TEST_F(LaterRuns, MoveAndCopyAnotherBlockWhereverBothWereClicked) {
  const auto draw = [&](int left) {
    const WNodeHandle shape = Recording::draw(square(left, 0));
    EXPECT_TRUE(LogExtrude(
        drawing(), Each<effects::Extrusion>::alike({.type = effects::Extrusion::Type::parallelBack,
                                                    .point = {5 * mm, 5 * mm}})));
    return shape;
  };
  const auto bodyOf = [&](const WNodeHandle& shape) {
    return drawing().handle(effectFor(version(), node(shape), document::PathType::extrude));
  };
  const WNodeHandle first = draw(0), second = draw(50), third = draw(100);
  // Who clicks on a wall selects the body.
  select({bodyOf(first)});
  record();
  ASSERT_TRUE(LogDistortMove(drawing(), {0, 30 * mm}));
  ASSERT_TRUE(LogObjectDuplicate(drawing(), {0, 30 * mm}));
  const std::string text = repeat();
  const std::size_t count = boxes().size();
  for (const WNodeHandle& clicked : {second, bodyOf(third)}) {
    select({clicked});
    runAgain();
  }
  for (const WNodeHandle& block : {first, second, third})
    EXPECT_EQ(block.GetObjectBBox().bottom, 30 * mm) << text;
  EXPECT_EQ(boxes().size(), count + 4) << text;
}

TEST_F(LaterRuns, FindALayerByTheNameThatTheFirstRunHasGivenIt) {
  const WNodeHandle first = activeLayer();
  ASSERT_TRUE(program.command(cmd::newLayer));
  const WNodeHandle second = activeLayer();
  ASSERT_TRUE(program.command(cmd::newLayer));
  record();
  ASSERT_TRUE(LogLayerRename(drawing(), first, "Walls"));
  ASSERT_TRUE(LogLayerEdit(drawing(), {.layers = {second}, .name = "Doors", .isPrintable = false}));
  ASSERT_TRUE(LogLayerColor(drawing(), first, colour::Colour::rgb(255, 0, 0)));
  repeat();
  runAgain();
}

TEST_F(LaterRuns, DeleteAndRenameOnlyWhatTheUserHas) {
  ASSERT_TRUE(LogObjectDataFieldCreate(drawing(), {.name = "Weight"}));
  ASSERT_TRUE(LogObjectDataFieldCreate(drawing(), {.name = "Grade"}));
  const WNodeHandle part = draw(square(0, 0)), home = activeLayer();
  ASSERT_TRUE(program.command(cmd::newLayer));
  ASSERT_TRUE(program.command(cmd::newLayer));
  record();
  ASSERT_TRUE(LogLayerDelete(drawing(), {activeLayer()}));
  ASSERT_TRUE(LogObjectDataFieldDelete(drawing(), "Weight"));
  ASSERT_TRUE(LogObjectDataFieldRename(drawing(), "Steel", "Grade"));
  repeat();
  ASSERT_TRUE(drawing().SetActiveLayer(home));
  runAgain();
  EXPECT_TRUE(part);
}

TEST_F(LaterRuns, HideTheSameLayerWhicheverIsActive) {
  const WNodeHandle parts = activeLayer();
  ASSERT_TRUE(program.command(cmd::newLayer));
  const WNodeHandle notes = activeLayer();
  record();
  ASSERT_TRUE(LogLayerVisible(drawing(), notes, false, true));
  repeat();
  ASSERT_TRUE(LogLayerVisible(drawing(), notes, true, true));
  ASSERT_TRUE(drawing().SetActiveLayer(parts));
  runAgain();
  EXPECT_TRUE(node(parts).flags.isVisibleItself);
  EXPECT_FALSE(node(notes).flags.isVisibleItself);
}

TEST_F(LaterRuns, WhatWasOutOfReachIsSelectedAnew) {
  const document::Nodes parts{draw(square(0, 0)), draw(square(20, 0))};
  draw(square(40, 0));
  select(parts);
  record();
  ASSERT_TRUE(LogDistortMove(drawing(), {0, 10 * mm}));
  for (const bool isVisible : {false, true})
    ASSERT_TRUE(LogLayerVisible(drawing(), activeLayer(), isVisible));
  select(parts);
  ASSERT_TRUE(LogDistortMove(drawing(), {0, 10 * mm}));
  repeat();
}

TEST_F(LaterRuns, MeetTheSameObjectsWhateverLiesThereByThen) {
  const WNodeHandle part = draw(square(0, 0)), hole = draw(square(20, 0)),
                    pin = draw(square(40, 0));
  select({hole, pin});
  ASSERT_TRUE(program.command(cmd::groupObjects));
  const auto leftOf = [&](const WNodeHandle& object) { return version().box(node(object)).left; };
  select({});
  record();
  const std::vector<document::Nodes> chosen = {{part}, {hole}, {part, pin}};
  for (const document::Nodes& objects : chosen) {
    select(objects);
    ASSERT_TRUE(LogDistortMove(drawing(), {10 * mm, 0}));
  }
  repeat();
  const WNodeHandle label = draw(square(60, 0));
  select({part});
  ASSERT_TRUE(program.command(cmd::toFront));
  runAgain();
  EXPECT_EQ(leftOf(part), 40 * mm);
  EXPECT_EQ(leftOf(hole), 40 * mm);
  EXPECT_EQ(leftOf(pin), 60 * mm);
  EXPECT_EQ(leftOf(label), 60 * mm);
}

TEST_F(LaterRuns, MeetWhatTheyHaveMadeForAllPages) {
  ASSERT_TRUE(LogLayerCreate(drawing(), {.name = "Frame", .isMaster = true}));
  const WNodeHandle frame = draw(square(0, 0)), title = draw(square(20, 0));
  record();
  select({frame, title});
  const auto pieces = LogDivideIntoSegments(drawing(), {.count = 2});
  ASSERT_TRUE(pieces);
  select({pieces->front()});
  ASSERT_TRUE(LogDistortMove(drawing(), {0, 30 * mm}));
  repeat();
  WNodeHandle label;
  EXPECT_EQ(replay([&] { label = draw(square(60, 0)); }), "");
  EXPECT_EQ(version().box(node(label)).bottom, 0);
}

TEST_F(LaterRuns, TakeAllThatIsThereOnlyWhereTheUserHasSaidSo) {
  const WNodeHandle part = draw(square(0, 0));
  select({});
  record();
  select({part});
  ASSERT_TRUE(LogDistortMove(drawing(), {0, 10 * mm}));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(LogDistortMove(drawing(), {0, 10 * mm}));
  select({});
  select({part});
  ASSERT_TRUE(LogDistortMove(drawing(), {0, 10 * mm}));
  repeat();
  const WNodeHandle label = draw(square(60, 0));
  runAgain();
  EXPECT_EQ(version().box(node(part)).bottom, 60 * mm);
  EXPECT_EQ(version().box(node(label)).bottom, 10 * mm);
}

TEST_F(LaterRuns, TakeAllThatIsThereWhateverWasSelectedOrDrawnBefore) {
  draw(square(0, 0));
  draw(square(20, 0));
  record();
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(LogDistortMove(drawing(), {0, 10 * mm}));
  draw(square(40, 0));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(LogDistortMove(drawing(), {0, 10 * mm}));
  repeat();
  const WNodeHandle label = draw(square(60, 0));
  runAgain();
  EXPECT_EQ(version().box(node(label)).bottom, 20 * mm);
}

TEST_F(LaterRuns, TakeOfAllThatIsThereWhatTheUserCouldSelect) {
  draw(square(0, 0));
  record();
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(program.command(cmd::deleteSelection));
  const std::string macro = repeat();
  draw(square(0, 0));
  for (const auto& close : {&LogLayerEditable, &LogLayerVisible}) {
    ASSERT_TRUE(LogLayerCreate(drawing(), {}));
    const WNodeHandle part = draw(square(20, 0));
    ASSERT_TRUE(close(drawing(), activeLayer(), false, false));
    runAgain();
    EXPECT_TRUE(version().find(part.GetStaticID())) << macro;
  }
}

TEST_F(LaterRuns, KeepTogetherWhatWasDrawnOnSeveralPlanesOnPaperOfAnySize) {
  record();
  for (const EDrawingPlane lies : slantingPlanes) {
    const document::Recipe face(document::RectangleRecipe{30 * mm, 20 * mm});
    const Matrix plane = version().data().drawingProfile.matrixOf(lies);
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, face, plane)));
  }
  // The next copy goes on around the same place.
  ASSERT_TRUE(program.command(cmd::duplicate));
  ASSERT_TRUE(LogDistortRotate(drawing(), toAngle(30), {-40 * mm, 0}));
  ASSERT_TRUE(program.command(cmd::duplicate));
  std::string text;
  for (const std::string& line : recorded()) text += line + "\n";
  const auto places = [&] {
    const RealPoint zero(document::zeroOf(version()));
    std::vector<RealPoint> all;
    for (const Rect& box : boxes()) all.push_back(box.centre() - zero);
    return all;
  };
  const std::vector<RealPoint> wanted = places();
  ASSERT_EQ(wanted.size(), 5u);
  EXPECT_EQ(replay([&] { ASSERT_TRUE(LogPageSize(drawing(), 420 * mm, 297 * mm, 0)); }), "");
  const std::vector<RealPoint> is = places();
  ASSERT_EQ(is.size(), wanted.size());
  for (std::size_t i = 0; i < is.size(); ++i)
    EXPECT_LT(length(is[i] - wanted[i]), 0.01 * mm) << i << "\n" << text;
}
