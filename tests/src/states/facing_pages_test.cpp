// Two pages that face each other, worked on as one sheet.
#include <gmock/gmock.h>

#include "application/text/LinkMarkers.h"
#include "application/text/OnscreenText.h"
#include "document/NodeIds.h"
#include "document/PageData.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/UnderWay.h"
#include "document/operations/Pages.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "document/operations/text/TextLog.h"
#include "harness/User.h"
#include "module/docview/GuidelineCommands.h"
#include "module/docview/PageCommands.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/ColourDrop.h"
#include "names/commands.h"
#include "names/dialogs/CopyProperties.h"
#include "src/states/Hand.h"
#include "text/Story.h"
#include "tools/base/StateMachine.h"
#include "tools/text/LinkFrames.h"
#include "tools/text/TextEditing.h"

namespace {

/// The second and the third of three pages, the second one in use.
class FacingPages : public testing::Test {
 protected:
  FacingPages() {
    hand.snapToMillimetres();
    EXPECT_TRUE(LogPageCreate(document, {.count = 2, .goesThere = false}));
    EXPECT_TRUE(LogPageFacingOn(document, false));
    left = document.version().pages()[1]->id;
    right = document.version().pages()[2]->id;
    width = document.version().pages()[1]->details->page->width;
    document.GoToPage(1);
    program.settle();
    program.view().ZoomMgr()->ZoomToRect(Rect::between({-width / 2, 0}, {width * 3 / 2, width}));
    program.settle();
  }

  Point onRight(double x, double y) const { return {at(x, y).x + width, at(x, y).y}; }
  document::NodeId draw(Point from, Point to) {
    EXPECT_TRUE(program.command(cmd::rectangleTool));
    hand.drag(from, to);
    const document::NodeId made = document.selection().first();
    EXPECT_TRUE(program.command(cmd::pickTool));
    hand.key(VK_ESCAPE);
    return made;
  }
  WNodeHandle frameOn(document::NodeId page) {
    document.SetActivePage(document.handle(page));
    return createFramedText(document, Rect::between(at(-60, 40), at(60, -40)));
  }
  document::NodeId active() const { return document.version().data().activePage; }
  /// The dimension of the page.
  std::string measured() const {
    for (const document::Node* const node : hand.objects())
      if (isText(*node)) return node->details->story->text();
    return {};
  }

  RunningProgram program;
  Hand hand{program};
  WVGDoc& document = program.document();
  document::NodeId left, right;
  std::int32_t width;
};

}  // namespace

TEST_F(FacingPages, LinesGoOnFromOneToTheOther) {
  ASSERT_TRUE(program.command(cmd::bezierTool));
  for (const Point place : {at(0, 0), onRight(0, 0), onRight(0, 30)}) hand.click(place);
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point place : {at(-60, 0), onRight(0, 0), at(0, 40)}) hand.click(place);
  EXPECT_EQ(active(), left);
  EXPECT_EQ(measured(), "357");
  EXPECT_EQ(hand.nodesOf(0).size(), 3u);
}

TEST_F(FacingPages, WhatADimensionHoldsTogetherStaysOnOne) {
  draw(at(-60, 0), at(-40, 20));
  const document::NodeId other = draw(at(0, 0), at(20, 20));
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point place : {at(-60, 0), at(0, 0), at(-30, 40)}) hand.click(place);
  EXPECT_EQ(measured(), "60");
  const WNodeHandle words = frameOn(left);
  ASSERT_TRUE(LogTextPlaceInsidePath(words, document.handle(other)));
  ASSERT_TRUE(LogDistortMove({document, {document.handle(other)}}, {width, 0}));
  EXPECT_EQ(measured(), "357");
  const document::Version& version = document.version();
  EXPECT_EQ(version.pageOf(*version.find(words.GetStaticID()))->id, left) << "in their shape";
}

TEST_F(FacingPages, WhoOnlyLooksOrTakesFromTheOtherKeepsHisSelection) {
  const fills::Fill red(colour::Colour::rgb(200, 0, 0));
  const document::NodeId source = draw(onRight(0, 0), onRight(20, 20));
  ASSERT_TRUE(LogLook({document, {document.handle(source)}}, fills::alike(red)));
  document.GoToPage(1);
  const fills::Fill white(colour::Colour::white());
  ASSERT_TRUE(LogLook({document, {document.handle(draw(at(90, -20), onRight(60, 60)))}},
                      fills::alike(white)));
  const document::NodeId own = draw(at(0, 0), at(20, 20));
  hand.click(at(0, 10));

  User user(program.frame());
  user.inDialog([](CDialog& dialog) {
    using enum dialogs::CopyProperties::Control;
    for (const int box : {pen, outlineColour, fill, textAttributes})
      dialog.CheckDlgButton(box, box == fill);
    dialog.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::copyProperties));
  hand.click(onRight(10, 10));
  ASSERT_TRUE(program.command(cmd::zoomTool));
  hand.click(onRight(0, 0));
  EXPECT_EQ(document.selection().ids(), std::vector{own});
  EXPECT_EQ(*document.version().find(own)->fill, red);
}

TEST_F(FacingPages, TheRightOneLiesAboveTheLeftOneWhicheverIsInUse) {
  const auto fill = [this](document::NodeId object, const fills::Fill& with) {
    ASSERT_TRUE(LogLook({document, {document.handle(object)}}, fills::alike(with)));
  };
  const fills::Fill red(colour::Colour::rgb(200, 0, 0)), white(colour::Colour::white());
  const document::NodeId picture = draw(at(50, -20), onRight(-100, 20));
  fill(picture, red);
  document.GoToPage(2);
  program.settle();
  const document::NodeId note = draw(at(-130, -10), at(-120, 10));
  fill(note, white);
  EXPECT_TRUE(hand.seesInk(at(-110, 0)));
  EXPECT_FALSE(hand.seesInk(at(-125, 0)));
  document.GoToPage(1);
  EXPECT_TRUE(hand.seesInk(onRight(-110, 0)));
  EXPECT_FALSE(hand.seesInk(onRight(-125, 0)));

  // A click takes what is seen, also upon what is selected.
  hand.click(onRight(-110, 5));
  EXPECT_THAT(document.selection().ids(), testing::ElementsAre(picture));
  hand.click(onRight(-125, 5));
  EXPECT_THAT(document.selection().ids(), testing::ElementsAre(note));
  hand.click(at(-110, 5));
  EXPECT_THAT(document.selection().ids(), testing::ElementsAre(picture));
  hand.key(VK_ESCAPE);
  draw(onRight(-115, -5), onRight(-105, 5));
  EXPECT_EQ(active(), right) << "upon the picture";
}

TEST_F(FacingPages, LinesSnapToWhatLiesOnTheOther) {
  document.GoToPage(2);
  program.settle();
  draw(at(0, 0), at(20, 20));
  document.GoToPage(1);
  document.GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::bezierTool));
  for (const Point place :
       {at(0, 0), hand.beside(onRight(20, 20), 3, -3), hand.beside(onRight(0, 7), -3, 0)})
    hand.click(place);
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  EXPECT_EQ(active(), left);
  EXPECT_EQ(hand.nodesOf(0).at(1), onRight(20, 20));
  EXPECT_EQ(hand.nodesOf(0).at(2).x, onRight(0, 7).x) << "its edge";

  // Nothing is tied across: what holds a dimension lies on its page.
  for (const Point place : {at(-60, 0), hand.beside(onRight(0, 0), 2, 2), at(0, 40)})
    hand.click(place);
  EXPECT_EQ(measured().substr(0, 3), "357");
}

TEST_F(FacingPages, ColoursAreDroppedOnEither) {
  document.GoToPage(2);
  program.settle();
  const document::NodeId plate = draw(at(0, 0), at(20, 20));
  document.GoToPage(1);
  program.settle();
  const colour::Colour red = colour::Colour::rgb(200, 0, 0);
  const PixelPoint place = program.view().ClientToScreen(hand.pixelOf(onRight(10, 10)));
  ColourDrop().drop({.colour = red, .at = place});
  EXPECT_EQ(*document.version().find(plate)->fill, fills::Fill(red));
  EXPECT_EQ(active(), left);

  // One that reaches over the fold is meant wherever it is seen.
  const document::NodeId picture = draw(at(50, -40), onRight(-100, -20));
  ColourDrop().drop(
      {.colour = red, .at = program.view().ClientToScreen(hand.pixelOf(onRight(-110, -30)))});
  EXPECT_EQ(*document.version().find(picture)->fill, fills::Fill(red));
}

TEST_F(FacingPages, GuidelinesLeadAcrossBoth) {
  document.GetDocPrefs()->SetSnapToGrid(false);
  const Point line = at(0, 30);
  ASSERT_TRUE(AddGuideline(document, {.kind = GUIDELINE::Kind::horizontal, .first = line}));
  hand.click(onRight(0, 0));
  ASSERT_EQ(active(), right);
  const document::NodeId drawn = draw(at(0, 0), hand.beside(at(20, 30), 0, 3));
  EXPECT_EQ(document.version().box(*document.version().find(drawn)).top, line.y);

  hand.click(at(-50, 30));
  EXPECT_EQ(active(), left);
  EXPECT_EQ(document.selection().ids(), document::idsOf(guidelinesOnPage(document)));
  document.GetDocPrefs()->SetSnapToGrid(true);
  hand.drag(onRight(-50, 30), onRight(-50, 50));
  EXPECT_EQ(active(), left) << "it is held on either paper";
  EXPECT_TRUE(FindGuideline(document, {.kind = GUIDELINE::Kind::horizontal, .first = at(0, 50)}));
}

TEST_F(FacingPages, WhatIsPulledOutOfTheRulersBelongsWhereItIsLetGo) {
  WVGView& view = program.view();
  const auto pull = [&](PixelPoint from, Point to) {
    const PixelPoint start = view.ClientToScreen(from);
    CWnd& ruler = *CWnd::WindowFromPoint(start);
    const PixelPoint end = ruler.ScreenToClient(view.ClientToScreen(view.zoom().toPixels(to)));
    test_input::press(ruler, ruler.ScreenToClient(start));
    test_input::move(ruler, {(ruler.ScreenToClient(start).x + end.x) / 2, end.y});
    test_input::move(ruler, end);
    test_input::release(ruler, end);
    program.settle();
  };
  // Far from where lines of the grid cross.
  document.GetDocPrefs()->SetYGridFreq(0.01);
  pull({-5, 100}, onRight(20.4, 40));
  EXPECT_EQ(active(), right);
  EXPECT_TRUE(FindGuideline(document, {.kind = GUIDELINE::Kind::vertical, .first = at(20, 0)}));
  document.GetDocPrefs()->SetYGridFreq(1);
  pull({-5, -5}, {at(10, 10).x - width, at(10, 10).y});
  EXPECT_EQ(active(), left);
  EXPECT_EQ(zeroOf(document.version()), at(10, 10));

  // A line that is half drawn goes on.
  ASSERT_TRUE(program.command(cmd::bezierTool));
  hand.click(at(-20, 0));
  hand.click(at(-10, 0));
  pull({-5, 100}, onRight(30, 0));
  EXPECT_EQ(active(), left);
  EXPECT_TRUE(isUnderWay(document, document::Ground::place));
}

TEST_F(FacingPages, EachHasAGridThroughItsOwnZeroPoint) {
  // No whole number of steps lies between the two points.
  ASSERT_EQ(width, 297 * unitsPerMillimetre);
  WPrefsDoc& preferences = *document.GetDocPrefs();
  preferences.SetXGridFreq(1 / 20.0);
  preferences.SetYGridFreq(1 / 20.0);
  preferences.SetGridVisible(true);
  const Point zero = zeroOf(document.version());
  const auto besideZero = [&](double x, double y) {
    return Point{zero.x + at(x, 0).x, zero.y + at(0, y).y};
  };
  const auto onOther = [&](double x, double y) {
    return Point{besideZero(x, y).x + width, besideZero(x, y).y};
  };
  EXPECT_TRUE(hand.seesInk(besideZero(40, 50)));
  EXPECT_TRUE(hand.seesInk(onOther(40, 50)));
  EXPECT_FALSE(hand.seesInk(onOther(43, 50)));
  const document::NodeId drawn = draw(onOther(39.5, 40), onOther(80, 80));
  EXPECT_EQ(document.version().box(*document.version().find(drawn)).left, besideZero(40, 0).x);
}

TEST_F(FacingPages, WordsAreMarkedAcrossBoth) {
  const WNodeHandle second = frameOn(right), first = frameOn(left);
  ASSERT_TRUE(setWords(first, "one\ftwo"));
  ASSERT_TRUE(LogTextLinkFrames(first, second));
  ASSERT_TRUE(tools::editText({first}));
  program.settle();
  hand.press(at(-59, 38));
  hand.move(at(0, 30));
  hand.move(onRight(50, 38));
  hand.release(onRight(50, 38));
  EXPECT_EQ(textOf(first)->GetSelectedText(), wordsIn(first));
  EXPECT_EQ(active(), right);
}

TEST_F(FacingPages, FramesAndTheWayBetweenThemAreSeenOnBoth) {
  const WNodeHandle second = frameOn(right), first = frameOn(left);
  ASSERT_TRUE(setWords(first, "one\ftwo\fthree"));
  ASSERT_TRUE(LogTextLinkFrames(first, second));
  document.TreeMgr()->ClearSel();
  const auto isMarked = [&](Point place) {
    bool isMarked = false;
    // The frame is dotted.
    for (int i = 0; i < 6; ++i) isMarked = isMarked || hand.seesInk({place.x, place.y - i * 3'000});
    return isMarked;
  };
  EXPECT_TRUE(isMarked(at(60, 0)));
  EXPECT_TRUE(isMarked(onRight(60, 0)));
  EXPECT_TRUE(hand.seesInk(hand.beside(onRight(0, -40), 3, -12))) << "there is more text";

  const LinkMarker across{at(60, 0), onRight(-60, 0)};
  EXPECT_THAT(BuildFrameLinkMarkers(first), testing::ElementsAre(across));
  document.SetActivePage(document.handle(right));
  EXPECT_TRUE(isMarked({at(60, 0).x - width, 0}));
}

TEST_F(FacingPages, ThePointerTellsOnEitherWhatAClickWouldWriteOn) {
  document.GoToPage(2);
  program.settle();
  draw(at(-40, 40), at(40, -40));
  document.GoToPage(1);
  document.TreeMgr()->ClearSel();
  ASSERT_TRUE(program.command(cmd::textTool));
  const std::pair<Point, Cursor> cases[] = {
      {onRight(0, 0), Cursor::writing},
      {onRight(0, 40), Cursor::writingAlong},
      {hand.beside(onRight(0, 40), 0, -8), Cursor::writingInside}};
  for (const auto& [place, cursor] : cases) {
    hand.move(place);
    EXPECT_EQ(SMGetActiveStateMachine()->GetStateAt(0)->GetCursor(program.view()), cursor);
  }
}

TEST_F(FacingPages, TextGoesOnInTheFrameThatIsClickedOnTheOther) {
  const WNodeHandle second = frameOn(right), first = frameOn(left);
  ASSERT_TRUE(setWords(first, "one\ftwo"));
  tools::linkFrame(first, true);
  hand.click(onRight(0, 0));
  EXPECT_EQ(nextFrameOf(first), second);
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_FALSE(nextFrameOf(first));
}

TEST_F(FacingPages, WordsAreDraggedFromOneToTheOther) {
  const WNodeHandle second = frameOn(right), first = frameOn(left);
  ASSERT_TRUE(setWords(first, "one two"));
  ASSERT_TRUE(setWords(second, "three"));
  const auto dragTo = [&](Point place) {
    ASSERT_TRUE(tools::editText({first}));
    OnscreenText::current()->stream().Select({0, 4});
    program.settle();
    hand.drag(at(-59, 38), place);
  };
  dragTo(onRight(-60, 38));
  EXPECT_EQ(wordsIn(first), "two");
  EXPECT_EQ(wordsIn(second), "one three");
  ASSERT_TRUE(program.command(cmd::undo));
  dragTo(onRight(0, -60));
  EXPECT_EQ(wordsIn(first), "two");
  document.SetActivePage(document.handle(right));
  EXPECT_EQ(hand.objects().back()->details->story->text(), "one ");
}

TEST_F(FacingPages, WhatIsParkedBesideThemStaysThere) {
  program.view().ZoomMgr()->ZoomToRect(Rect::between({-width, 0}, {width * 3 / 2, width}));
  const document::NodeId plate = draw(at(0, 0), at(20, 20));
  const double beside = -width / 2. / unitsPerMillimetre - 30;
  hand.drag(at(5, 5), at(beside, 5));
  hand.key(VK_ESCAPE);
  hand.click(onRight(50, 50));
  EXPECT_EQ(active(), right);
  const double there = beside - width / double(unitsPerMillimetre);
  EXPECT_TRUE(hand.seesInk(at(there - 5, 0)));
  EXPECT_FALSE(hand.seesInk(at(beside - 5, 0))) << "a second one";
  hand.click(at(there - 5, 0));
  EXPECT_EQ(active(), left);
  EXPECT_THAT(document.selection().ids(), testing::ElementsAre(plate));
}

TEST_F(FacingPages, TextMakesWayForWhatReachesOver) {
  const WNodeHandle picture = document.handle(draw(at(100, 50), onRight(0, -50)));
  ASSERT_TRUE(LogTextRepel({document, {picture}}, Each<CTxtRepelInfo>::alike({})));
  const WNodeHandle text = frameOn(right);
  setWords(text, "Come and see");
  const auto isBeside = [&] { return textOf(text)->layout()->lines(0).front().start.x > 0; };
  EXPECT_TRUE(isBeside());
  ASSERT_TRUE(LogDistortMove({document, {picture}}, at(-100, 0)));
  EXPECT_FALSE(isBeside());
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_TRUE(isBeside());
  // From now on they lie on two sheets.
  ASSERT_TRUE(LogPageCreate(document, {.isBefore = true}));
  EXPECT_FALSE(isBeside());
}
