// Handles, edges and words of a text, dragged; frames linked.
#include "application/text/LinkMarkers.h"
#include "document/PageTree.h"
#include "document/operations/Properties.h"
#include "document/operations/text/TextLog.h"
#include "effects/contour/Contour.h"
#include "fills/Fill.h"
#include "harness/Unlogged.h"
#include "harness/User.h"
#include "module/frame/CMainFrame.h"
#include "module/text/TextValues.h"
#include "names/commands.h"
#include "src/text/Writing.h"
#include "windows/transfer/COleDataSource.h"

namespace writing {
namespace {

constexpr int mm = 10'000;
/// Places are rounded to pixels.
constexpr int near = 12'000;

// Takes millimetres with y upwards, so moved(p, 20, -10) is 200'000 units to the right and 100'000
// down.
Point moved(Point from, int x, int y) {
  return {from.x + x * mm, from.y + y * mm};
}

// The frame is 80 by 40 mm. Pulled 40 mm right and 10 down, the corner asks for factors of 1.5 and
// 1.25, and 1.25 is taken for both sides. With Control, 60 and 35 mm ask for 1.75 and 1.875, which
// become 2. With Shift, 20 and 10 mm are added on both sides, so the factor is 1.5 and the left
// edge goes out by a quarter of the width.
TEST_F(Writing, HandlesAndEdgesShapeAFrameEachInOneStep) {
  const WNodeHandle frame = writeIn(at(-40, 30), at(40, -10), "one\rtwo");
  const Rect before = frame.GetObjectBBox();
  const int width = int(before.width()), height = int(before.height());
  // Kept to show that these drags reshape the frame and leave its letters as large as they were.
  const auto size = lookAt(frame, 0).types[0].size;
  const Point corner = handle(Kind::stretch, RealPoint{1, -1});
  // Five millimetres above the lower corner, away from the corner and from the middle of the side,
  // so that the drag takes hold of the edge and not of a handle.
  const Point edge{before.right, before.bottom + 5 * mm};
  const Point mover = handle(Kind::move);
  const struct {
    const char* what;
    Point from;
    Point to;
    test_input::Modifiers keys;
    int left, width, height;
  } cases[] = {
      {"the smaller factor counts",
       corner,
       moved(corner, 40, -10),
       {},
       0,
       width * 5 / 4,
       height * 5 / 4},
      {"whole multiples",
       corner,
       moved(corner, 60, -35),
       {.control = true},
       0,
       width * 2,
       height * 2},
      {"about the middle",
       corner,
       moved(corner, 20, -10),
       {.shift = true},
       -width / 4,
       width * 3 / 2,
       height * 3 / 2},
      {"an edge", edge, moved(edge, -20, 5), {}, 0, width - 20 * mm, height},
      {"moved along one axis",
       mover,
       moved(mover, 30, 10),
       {.control = true},
       30 * mm,
       width,
       height},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.what);
    hand.drag(each.from, each.to, each.keys);
    const Rect after = frame.GetObjectBBox();
    EXPECT_NEAR(after.left, before.left + each.left, near * 2);
    EXPECT_NEAR(after.width(), each.width, near * 2);
    EXPECT_NEAR(after.height(), each.height, near * 2);
    EXPECT_EQ(GetCurrentTextAttributes(document()).character.types[0].size, size);
    // One undo must bring the first frame back exactly. The next case relies on it, because the
    // places to drag from were all taken before the loop.
    ASSERT_TRUE(program.command(undo));
    ASSERT_EQ(frame.GetObjectBBox(), before);
    // The undo must not end the editing either, since the drags that follow need the handles of
    // the edited text.
    ASSERT_TRUE(OnscreenText::current());
  }

  // Escape gives the drag up, and the text stays.
  hand.press(corner);
  hand.move(moved(corner, 20, -20));
  hand.key(VK_ESCAPE);
  hand.release(moved(corner, 20, -20));
  EXPECT_EQ(frame.GetObjectBBox(), before);

  // Pulling this handle 20 mm down makes the 40 mm of the frame 60, half as much again, and the
  // line spacing has to follow in that proportion.
  const Point lines = handle(Kind::lineSpacing);
  hand.drag(lines, moved(lines, 0, -20));
  EXPECT_NEAR(edited().story()->paragraph(0).format->spacing.line, 1'500'000, 50'000);
  EXPECT_NEAR(frame.GetObjectBBox().height(), height * 3 / 2, near);
}

TEST_F(Writing, ThePickToolSpreadsTheLinesOfTheSelectedFrame) {
  const WNodeHandle frame = writeIn(at(-40, 30), at(40, -10), "one\rtwo");
  ASSERT_TRUE(program.command(pickTool));
  tools::TextHandles handles(program.view());
  // The handles are made here because handle() builds a new set each time and has no way to ask
  // for this presence.
  handles.setPresence(tools::TextHandles::Presence::spacing);
  const Point spreads = rounded(handles.all().front().place);
  const auto before = frame.GetObjectBBox();
  // Reads the frame anew at each call, so that the same expression serves before and after the
  // drag.
  const auto spacing = [&] { return attributesOf(frame).paragraph.spacing.line; };
  const auto narrow = spacing();
  hand.drag(spreads, moved(spreads, 0, -20));
  EXPECT_NEAR(frame.GetObjectBBox().height(), before.height() * 3 / 2, near);
  EXPECT_GT(spacing(), narrow);
  EXPECT_EQ(SMGetCurrentStateID(SMGetActiveStateMachine()), 1);
}

TEST_F(Writing, OnlyTheFrameThatIsPulledSpreadsItsLines) {
  const WNodeHandle second = writeIn(at(-40, -30), at(40, -60), "three");
  const WNodeHandle frame = writeIn(at(-40, 30), at(40, 17), "one\rtwo");
  hand.key(VK_ESCAPE);
  // Joins the two stories: "one" and "two" become paragraphs 0 and 1, and "three" from the other
  // frame becomes paragraph 2.
  ASSERT_TRUE(LogTextLinkFrames(frame, second));
  // Three letters, the break and three letters make 7. The first frame thus shows exactly its own
  // two paragraphs, without which the comparison below would prove nothing.
  ASSERT_EQ(textOf(frame)->layout()->shown(0).end, 7);
  select({frame});
  program.settle();
  tools::TextHandles handles(program.view());
  handles.setPresence(tools::TextHandles::Presence::spacing);
  const Point spreads = rounded(handles.all().front().place);
  hand.drag(spreads, moved(spreads, 0, -20));
  const auto spacing = [&](int paragraph) {
    return textOf(frame)->story()->paragraph(paragraph).format->spacing.line;
  };
  // Paragraph 2 stands in the second frame and keeps its spacing, while both paragraphs of the
  // pulled frame get the same wider one.
  EXPECT_GT(spacing(1), spacing(2));
  EXPECT_EQ(spacing(0), spacing(1));
}

TEST_F(Writing, AFormatGoesToAllThatTheFrameShowsThen) {
  const WNodeHandle second = writeIn(at(-40, -30), at(40, -60), "a\rb\rc");
  const WNodeHandle frame = writeIn(at(-40, 30), at(40, 17), "one\rtwo");
  hand.key(VK_ESCAPE);
  ASSERT_TRUE(LogTextLinkFrames(frame, second));
  select({frame});
  // Where the first frame's text ends before the change. The lines of "a", "b" and "c" that do not
  // fit wait in the second frame.
  const int before = textOf(frame)->layout()->shown(0).end;
  // Closer lines let the next paragraphs in.
  text_values::lineSpacing().change(text::whole / 10);
  EXPECT_GT(textOf(frame)->layout()->shown(0).end, before);
  // The value is asked for what the frame shows now, including the paragraphs that came in through
  // the change itself, so they must have the new spacing too.
  EXPECT_EQ(text_values::lineSpacing().value(), text::whole / 10);
}

TEST_F(Writing, StretchedFreeTextTellsAndTakesTheSizeThatItHasOnThePage) {
  const WNodeHandle text = writeAt(middle, "Bearing");
  const auto shownSize = [&] {
    return GetCurrentTextAttributes(document()).character.types[0].size;
  };
  const std::int32_t size = shownSize();
  const Rect before = text.GetObjectBBox();
  const Point corner = handle(Kind::stretch, RealPoint{1, 1});
  // The pull is as long as the text is wide, which doubles the width. The 20 mm upwards are far
  // more than a line of this size is high, so the width has the smaller factor, and Control keeps
  // it at a whole 2.
  hand.drag(corner, {corner.x + int(before.width()), corner.y + 20 * mm}, {.control = true});
  EXPECT_NEAR(shownSize(), 2 * size, 2);

  hand.key(VK_ESCAPE);
  TXT_SetAttributes change;
  // The size is written for the type of every script, and the set below names the same fields, for
  // the set says which of the values are meant.
  for (text::Type& type : change.character.types) type.size = size;
  change.set = text::Fields::ofAllScripts(text::Field::size);
  ASSERT_TRUE(ApplyTextAttributes(document(), change));
  // The size that is applied is the one seen on the page, so giving the first size again restores
  // the first width, here to a hundredth of a millimetre, in spite of the stretch.
  EXPECT_NEAR(text.GetObjectBBox().width(), before.width(), 100);
}

TEST_F(Writing, SelectedWordsAreDraggedInTheirTextIntoAnotherAndOntoThePage) {
  const WNodeHandle other = writeAt(at(-60, -40), "other");
  const WNodeHandle text = writeAt(at(-60, 40), "first second third");
  // The dragged words are "first " with its space, letters 0 to 5. Position 13 is the t of
  // "third", so moving them there gives "second first third". Dropped on the free page they become
  // a text of their own, which comes last because it lies in front.
  const struct {
    Point to;
    bool copies;
    Words after;
  } cases[] = {
      {placeOf(text, 13), false, {"other", "second first third"}},
      {placeOf(text, 13), true, {"other", "first second first third"}},
      {placeOf(other, 0), false, {"first other", "second third"}},
      {at(40, 0), false, {"other", "second third", "first "}},
  };
  for (const auto& each : cases) {
    // Selected again in each round, since the drag has to begin on selected words; letter 2 lies
    // within them.
    edited().Select({0, 6});
    hand.drag(placeOf(text, 2), each.to, {.control = each.copies});
    EXPECT_EQ(texts(), each.after);
    ASSERT_TRUE(program.command(undo));
    ASSERT_EQ(texts(), (Words{"other", "first second third"}));
  }

  // Words of other programs.
  COleDataSource source;
  // The drop below is given no source of its own, so the words are laid on the clipboard first.
  source.CacheData(formats::text, "an");
  source.SetClipboard();
  EXPECT_EQ(test_input::drop(program.view(), hand.pixelOf(placeOf(other, 0))), DROPEFFECT_COPY);
  EXPECT_EQ(texts().front(), "another");

  // A click is no drag: it sets the caret.
  edited().Select({0, 12});
  hand.click(placeOf(text, 8));
  EXPECT_FALSE(edited().HasSelection());
}

TEST_F(Writing, ArrowsShowTheWayThroughLinkedFramesAndToOtherPages) {
  std::string words;
  // Twelve sentences of 19 letters make 228, more than a frame of 40 by 15 mm can show, so the
  // frame has an outlet to go on from.
  for (int i = 0; i < 12; ++i) words += "Turn the bolt now. ";
  const WNodeHandle first = writeIn(at(-90, 50), at(-50, 35), words);
  // A text without a second frame has no arrows, even when it is too long.
  EXPECT_TRUE(BuildFrameLinkMarkers(first).empty());
  TXT_SetAttributes twoColumns;
  // Two columns of 18 mm with a gutter of 4 fill the 40 mm of the frame; the gutter after the last
  // column is nothing.
  twoColumns.columns.columns = {{180'000, 40'000}, {180'000, 0}};
  twoColumns.set = {text::Field::columns};
  ASSERT_TRUE(ApplyTextAttributes(document(), twoColumns));
  hand.click(handle(Kind::outlet));
  hand.drag(at(-20, 50), at(20, 35));
  const WNodeHandle second = nextFrameOf(first);
  ASSERT_TRUE(second);
  // The new frame takes over the columns of the one that it continues.
  EXPECT_EQ(frameOfText(second)->columns, frameOfText(first)->columns);
  EXPECT_EQ(frameOfText(second)->columns.columns.size(), 2u);
  const Rect a = first.GetObjectBBox(), b = second.GetObjectBBox();
  // Within a page the arrow runs from the middle of the right edge of one frame to the middle of
  // the left edge of the next.
  const LinkMarker across{{a.right, rounded(a.centre()).y}, {b.left, rounded(b.centre()).y}};
  EXPECT_EQ(BuildFrameLinkMarkers(first), std::vector{across});

  // The first frame's handle puts a frame between the two, here on another page.
  hand.click(handle(Kind::outlet));
  // The outlet has been clicked already, so the page is added and opened while the link still
  // waits for its frame. The waiting must outlast both.
  ASSERT_TRUE(Unlogged::edit(document(), [](document::Draft& draft) {
    const document::Version& version = draft.version();
    document::addPage(draft, *version.pages().front()->details->page);
    return Result();
  }));
  document().GoToPage(1);
  hand.drag(at(-20, 0), at(20, -15));
  const WNodeHandle third = nextFrameOf(first);
  ASSERT_EQ(nextFrameOf(third), second);
  const auto stubs = BuildFrameLinkMarkers(first);
  // Both links now cross between the pages, so each gives a stub: the way back from page 1 to the
  // second frame comes first, then the way from the first frame to page 1.
  ASSERT_EQ(stubs.size(), 2u);
  EXPECT_EQ(stubs[0].fromPage, 1);
  EXPECT_EQ(stubs[0].in.x - stubs[0].out.x, 436'300);
  EXPECT_EQ(stubs[1].toPage, 1);

  // The page follows the caret; another page ends the editing.
  ASSERT_TRUE(OnscreenText::current());
  EXPECT_EQ(OnscreenText::current()->frame(), third);
  // The start of the story is in the first frame, on the other page, so the caret takes the view
  // back there.
  hand.key(VK_HOME, {.control = true});
  EXPECT_EQ(document().TreeMgr()->FirstSelected(), first);
  // The page shown holds the first and second frames; the one between them lies on the other page.
  EXPECT_EQ(textObjects().size(), 2u);
  document().GoToPage(1);
  program.settle();
  EXPECT_FALSE(OnscreenText::current());
}

TEST_F(Writing, ThePlusOfATextThatIsTooLongWorksWithoutSelectingItFirst) {
  std::string words;
  for (int i = 0; i < 12; ++i) words += "Turn the bolt now. ";
  const WNodeHandle first = writeIn(at(-50, 40), at(-10, 25), words);
  // The place is kept from here, because the clicks below are made when nothing is selected.
  const Point plus = handle(Kind::outlet);
  // Each round begins with the pick tool and an empty selection and then takes up the tool in
  // question, so that neither depends on what the round before left behind.
  for (const UINT tool : {pickTool, textTool}) {
    ASSERT_TRUE(program.command(pickTool));
    document().TreeMgr()->ClearSel();
    program.settle();
    program.command(tool);
    hand.click(plus);
    hand.drag(at(0, 0), at(50, -30));
    EXPECT_TRUE(nextFrameOf(first)) << tool;
    // Frame and link are one step, so a single undo frees the text for the next round.
    ASSERT_TRUE(program.command(undo));
    ASSERT_FALSE(nextFrameOf(first));
  }
  hand.click(plus);
  hand.click(at(20, -20));
  const WNodeHandle next = nextFrameOf(first);
  ASSERT_TRUE(next) << "a click on a free place gives the text the page";
  // The frame of a mere click must be wider than 150 mm, yet stay more than a millimetre inside
  // the page, which is why the page's area is shrunk by that much below.
  EXPECT_GT(next.GetObjectBBox().width(), at(150, 0).x - at(0, 0).x);
  EXPECT_TRUE(document().version().pages().front()->details->page->area().grown(-mm).contains(
      next.GetObjectBBox()));
  ASSERT_TRUE(program.command(undo));

  // The plus is clicked and then the text itself is undone, step by step, until its handle finds
  // nothing. The drag that follows has no text left to continue.
  hand.click(plus);
  while (first) ASSERT_TRUE(program.command(undo));
  User user(program.frame());
  // Has to be arranged before the drag, which is what brings the message up.
  user.answers("There is no text", IDOK);
  hand.drag(at(0, 0), at(50, -30));
  EXPECT_TRUE(textObjects().empty());
}

TEST_F(Writing, GoesOnAlongAnOpenCurveThatIsClickedWhileLinking) {
  std::string words;
  for (int i = 0; i < 12; ++i) words += "Turn the bolt now. ";
  ASSERT_TRUE(program.command(cmd::freehandTool));
  // The curve is drawn before the text is written, since taking up another tool later would come
  // between the plus and the click on the curve.
  hand.drag(at(-30, -20), at(50, -20));
  const WNodeHandle first = writeIn(at(-50, 40), at(-10, 25), words);
  hand.click(handle(Kind::outlet));
  hand.click(at(10, -20));
  const WNodeHandle second = nextFrameOf(first);
  ASSERT_TRUE(second);
  EXPECT_TRUE(isFittedText(second));
  // The words on the curve belong to the story of the frame and are no text of their own.
  EXPECT_TRUE(textOf(first)->FrameHasText(second));
}

TEST_F(Writing, AFrameLinkedBeforeTheEditedTextIsEditedWithIt) {
  const WNodeHandle first = writeIn(at(-90, 50), at(-30, 20), "before");
  writeIn(at(10, 50), at(70, 20), "behind");
  // The inlet is that of "behind", the text written last and still edited. The click after it
  // falls inside the frame of "before", which so becomes the frame in front.
  hand.click(handle(Kind::inlet));
  hand.click(at(-70, 30));
  ASSERT_TRUE(OnscreenText::current());
  // Control with End goes to the end of the joined story, behind the words of the second frame.
  hand.key(VK_END, {.control = true});
  type(" it");
  EXPECT_EQ(wordsIn(first), "before\nbehind it");
  // Typing and linking are separate matters for undo, so the loop goes back until two texts stand
  // there again, without the typed letters.
  hand.key(VK_ESCAPE);
  while (texts().size() == 1) ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(texts(), (Words{"before", "behind"}));
}

TEST_F(Writing, HandlesTakeControlAndShiftAsThePickToolDoes) {
  const WNodeHandle frame = writeIn(at(-20, 20), at(20, 0), "nut");
  for (const bool isTraditional : {true, false}) {
    preferences().SetTraditionalTesmavoreKeys(isTraditional);
    for (const bool control : {true, false}) {
      const Point from = handle(Kind::stretch, RealPoint{1, 0});
      // The frame is 400'000 wide and is pulled by 300'000. In whole multiples 1.75 becomes 2,
      // which is 800'000; about the middle both sides gain 300'000, which is 1'000'000. Which of
      // the two keys does which is turned round by the preference.
      hand.drag(from, {from.x + 300'000, from.y}, {.control = control, .shift = !control});
      // Twice as wide, or wider on both sides.
      EXPECT_NEAR(frame.GetObjectBBox().width(), control == isTraditional ? 800'000 : 1'000'000,
                  4 * hand.pixel());
      ASSERT_TRUE(program.command(undo));
    }
  }
}

TEST_F(Writing, ThePointerTellsWhatAClickWouldWriteOn) {
  program.command(rectangleTool);
  hand.drag(at(-60, 60), at(0, 0));
  const WNodeHandle across = writeAt(at(30, 30), "nut");
  const WNodeHandle down = writeAt(at(30, -30), "nut");
  select({down});
  ASSERT_TRUE(program.command(cmd::verticalText));
  beginAnew();
  // The same outline gives different answers within a few pixels: on the line people write along
  // it, 4 pixels outside they write on the page, and 8 pixels inside they write in the shape.
  const std::pair<Point, Cursor> cases[] = {
      {at(-30, 30), Cursor::writing},
      {at(-30, 60), Cursor::writingAlong},
      {hand.beside(at(-30, 60), 0, 4), Cursor::writing},
      {hand.beside(at(-30, 60), 0, -8), Cursor::writingInside},
      {placeOf(across, 1), Cursor::text},
      {placeOf(down, 1), Cursor::verticalText}};
  for (const auto& [place, cursor] : cases) {
    hand.move(place);
    EXPECT_EQ(SMGetActiveStateMachine()->GetStateAt(0)->GetCursor(program.view()), cursor);
  }

  // In a lane with a title, people write on what is drawn in it, and on the lines that cross it.
  program.command(textTool);
  // A click 6 pixels inside the corner writes into the rectangle itself and makes it the lane with
  // a title that the cases below need.
  hand.click(hand.beside(at(-60, 60), 6, -6));
  type("Sales");
  program.command(rectangleTool);
  hand.drag(at(-45, 40), at(-15, 20));
  program.command(cmd::connectorTool);
  // The connector runs from the lower edge of the inner box at 20 mm down to -40, across the
  // lane's border at 0, so the point at 10 mm lies on it and within the lane.
  hand.drag(at(-30, 20), at(-30, -40));
  beginAnew();
  const std::pair<Point, Cursor> inLane[] = {
      {hand.beside(at(-60, 60), 8, -8), Cursor::text},
      {at(-10, 10), Cursor::writing},
      {at(-30, 10), Cursor::writingAlong},
      {at(-30, 30), Cursor::writing},
      {hand.beside(at(-40, 40), 0, -8), Cursor::writingInside}};
  for (const auto& [place, cursor] : inLane) {
    hand.move(place);
    EXPECT_EQ(SMGetActiveStateMachine()->GetStateAt(0)->GetCursor(program.view()), cursor);
  }

  // The handles of other objects work as with the pick tool.
  select({document().handle(*hand.objects().front())});
  program.command(textTool);
  const Point corner = hand.beside(at(0, 30), 9, 0);
  hand.drag(corner, {corner.x + 100'000, corner.y});
  EXPECT_NEAR(hand.boxOf(0).width(), 700'000, 3 * hand.pixel());
}

TEST_F(Writing, AClickInABoxGoesOnWithItsWordsWhateverThatHidesAndHowItIsFramed) {
  program.command(rectangleTool);
  hand.drag(at(-45, 40), at(-15, 20));
  program.command(rectangleTool);
  // Drawn after the small box and around it, so it lies in front and, once filled with white,
  // hides it.
  hand.drag(at(-60, 60), at(0, 0));
  ASSERT_TRUE(LogLook(document(), fills::alike(fills::Fill(colour::Colour::white()))));
  const effects::Contour frame{.direction = effects::Contour::Direction::inside};
  ASSERT_TRUE(LogContour(document(), Each<effects::Contour>::alike(frame)));
  beginAnew();
  hand.click(hand.beside(at(-60, 60), 6, -6));
  type("Sales");
  beginAnew();
  // Far from the written word and below the hidden box. The click must still continue "Sales" at
  // its end and begin no new text.
  hand.click(at(-30, 10));
  type("!");
  EXPECT_EQ(texts(), Words{"Sales!"});
}

}  // namespace
}  // namespace writing
