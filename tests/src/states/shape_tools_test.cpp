// What the shape tools draw, cut and rub out, by mouse and keys.
#include <gmock/gmock.h>

#include "document/DataFields.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "document/operations/Containers.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "document/preferences/WPrefsApp.h"
#include "effects/shadow/Shadow.h"
#include "fills/Outline.h"
#include "geometry/Subpaths.h"
#include "harness/Answering.h"
#include "harness/Unlogged.h"
#include "module/docview/SelectionTests.h"
#include "module/frame/CMainFrame.h"
#include "module/states/ToolMeasures.h"
#include "names/commands.h"
#include "src/states/Hand.h"
#include "text/Story.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "tools/dimension/Dimension.h"

namespace {

// Drives a running program as a user would and checks what the shape tools leave in the document.
// A test picks a tool by its command, lets the hand press, drag, click or type, and then reads
// back objects, boxes, nodes, visible ink or the words of a dimension. The fixture gives each test
// its own program, with the hand bound to it. Lengths are in document units, so millimetres are
// multiplied by this constant or passed through at(). Results are compared within a few pixels
// unless the hand snaps to millimetres or to an object, where exact values are expected.
constexpr int mm = unitsPerMillimetre;
using document::NodeId;

class ShapeTools : public testing::Test {
 protected:
  // Reads from the version that is current when it is called, so a box kept from before an edit
  // does not follow the object.
  Rect boxOf(const document::Node* object) const {
    return program.document().version().box(*object);
  }
  /// So far the hand can miss a place, since it points at pixels.
  double pixel() { return program.view().zoom().pixelsInDrawing(1); }

  // Mutable so that the const boxOf can ask it for the document. It must stay declared before the
  // hand, which is constructed from it and is destroyed first.
  mutable RunningProgram program;
  Hand hand{program};
};

}  // namespace

// Runs each tool twice over the same 60 × 40 mm box: first given up with Escape, then finished.
// One undo must empty the drawing again, also for graph paper, whose single drag makes twelve
// objects.
TEST_F(ShapeTools, EachDrawsIntoItsBoxAsOneStep) {
  struct Case {
    UINT command;
    std::size_t objects;
  };
  const Point from{60 * mm, 60 * mm}, to{120 * mm, 100 * mm};
  for (const Case& tool :
       {Case{cmd::rectangleTool, 1}, Case{cmd::ellipseTool, 1}, Case{cmd::polygonTool, 1},
        Case{cmd::spiralTool, 1}, Case{cmd::graphPaperTool, 12}, Case{cmd::arrowTool, 1},
        Case{cmd::bannerTool, 1}, Case{cmd::doubleArrowTool, 1}, Case{cmd::chevronTool, 1}}) {
    SCOPED_TRACE(tool.command);
    ASSERT_TRUE(program.command(tool.command));
    hand.press(from);
    hand.move(to);
    // The hand lands on whole pixels, so 60 × 40 mm may read as 59 point something or 39 point
    // something.
    EXPECT_THAT(hand.readout(), testing::MatchesRegex("(59|60).* × (39|40).* mm"));
    // Escape comes while the button is still down. The release after it must find nothing left to
    // finish, and the readout must be empty.
    hand.key(VK_ESCAPE);
    hand.release(to);
    EXPECT_EQ(hand.readout(), "");
    EXPECT_EQ(hand.objects().size(), 0u);

    hand.drag(from, to);
    ASSERT_EQ(hand.objects().size(), tool.objects);
    // The boxes are joined because graph paper fills the dragged box with several objects, none of
    // which spans it alone.
    Rect box;
    for (const document::Node* object : hand.objects()) box.include(boxOf(object));
    EXPECT_TRUE(Rect::between(from, to).grown(2 * pixel()).contains(box));
    // Being inside the dragged box would also hold for a tiny shape, so the width must reach more
    // than nine tenths of the 60 mm drawn.
    EXPECT_GT(box.width(), 54 * mm);
    ASSERT_TRUE(program.command(cmd::undo));
    EXPECT_EQ(hand.objects().size(), 0u);
  }
}

TEST_F(ShapeTools, SmallOnesAreDrawnFromAMarkAndNoneByWhoGoesBackThere) {
  // Lies off the whole millimetres, so a hit on the centre cannot be mistaken for a hit on the
  // millimetre grid.
  const Point centre = at(60.4, 60.4);
  const document::Recipe size(document::EllipseRecipe{40 * mm, 40 * mm});
  // The ellipse is 40 mm wide and high, so shifting it by the centre less 20 mm each way puts its
  // middle on the mark.
  ASSERT_TRUE(tools::create(
      program.view(), tools::shapeOf(document::PathType::ellipse, size,
                                     Matrix::translation(centre.x - 20 * mm, centre.y - 20 * mm))));
  ASSERT_TRUE(program.command(cmd::ellipseTool));
  // Draws from the centre with Control and Shift held and tells whether an object was added. The
  // way needs at least one point, since the button is released at its last one. A hole that was
  // drawn stays in the document until the caller undoes it.
  const auto drawsAHole = [&](Point from, std::initializer_list<Point> way) {
    const std::size_t before = hand.objects().size();
    hand.move(from);
    hand.press(from, {.control = true, .shift = true});
    for (const Point to : way) hand.move(to, {.control = true, .shift = true});
    hand.release(std::data(way)[way.size() - 1], {.control = true, .shift = true});
    return hand.objects().size() > before;
  };
  // Five pixels off the mark: near enough to be caught by it, yet far enough that the check of the
  // hole's centre would notice if it were not.
  const Point pressed = hand.beside(centre, 5, 0);
  ASSERT_TRUE(drawsAHole(pressed, {hand.beside(centre, 0, 6)}));
  const Rect hole = boxOf(hand.objects().back());
  EXPECT_NEAR(hole.centre().x, centre.x, 2);
  // The pointer ends six pixels from the mark, and drawing from the centre doubles that to twelve.
  // A start left at the pressed place would also move the centre away by five pixels.
  EXPECT_NEAR(hole.width(), 12 * pixel(), 2 * pixel());
  ASSERT_TRUE(program.command(cmd::undo));
  // Going out 40 pixels and back counts as changing one's mind, whether the pointer returns to
  // where it was pressed or to the mark that caught it.
  for (const Point end : {pressed, centre})
    EXPECT_FALSE(drawsAHole(pressed, {hand.beside(centre, 40, 40), end}));
  hand.snapToMillimetres();
  // With the grid on, the nearest whole millimetre is not the centre, so ending two pixels from
  // the mark must still count as back on it and not leave a sliver.
  for (const double x : {-2, 0, 2})
    EXPECT_FALSE(drawsAHole(centre, {hand.beside(centre, 40, 40), hand.beside(centre, x, 2)})) << x;
}

// Builds a small flow chart with Control+Return: a box, an ellipse below it, a line between them,
// another box below, and a text inside the first. Where each new object goes depends on what is
// selected at that moment, so the order of the steps matters.
TEST_F(ShapeTools, AChartIsDrawnWithKeysAlone) {
  constexpr test_input::Modifiers control{.control = true};
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.key(VK_RETURN);
  EXPECT_EQ(hand.objects().size(), 0u) << "Return also ends what is typed elsewhere";
  hand.key(VK_RETURN, control);
  ASSERT_TRUE(program.command(cmd::ellipseTool));
  hand.key(VK_RETURN, control);
  ASSERT_EQ(hand.objects().size(), 2u);
  const Rect upper = boxOf(hand.objects().at(0));
  const Rect lower = boxOf(hand.objects().at(1));
  // Heights grow upwards here, so a top smaller than the other's bottom means the ellipse lies
  // wholly beneath the rectangle.
  EXPECT_LT(lower.top, upper.bottom);
  EXPECT_NEAR(lower.centre().x, upper.centre().x, 2);

  const WNodeHandle last = program.document().TreeMgr()->FirstSelected();
  // The ellipse is named first and the rectangle second. The checks below use the distance between
  // the two nodes and not their order, so they do not depend on which end the line starts from.
  tools::selectOnly(program.document(), {last.GetStaticID(), hand.objects().at(0)->id});
  ASSERT_TRUE(program.command(cmd::angledConnectorTool));
  hand.key(VK_RETURN, control);
  ASSERT_EQ(hand.objects().size(), 3u);
  EXPECT_EQ(program.document().TreeMgr()->FirstSelected().GetStaticID(), hand.objects().at(2)->id);
  const std::vector<Point> line = hand.nodesOf(2);
  ASSERT_EQ(line.size(), 2u);
  // Two nodes as far apart in height as the gap between the shapes: the line runs from edge to
  // edge, not from centre to centre.
  EXPECT_NEAR(std::abs(line[0].y - line[1].y), upper.bottom - lower.top, 2);
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.key(VK_RETURN, control);
  // The new line is the whole selection now. The next box must still go below the ellipse at its
  // lower end and not on top of it.
  EXPECT_LT(boxOf(hand.objects().back()).top, lower.bottom) << "the line alone was selected";

  tools::selectOnly(program.document(), {hand.objects().at(0)->id});
  ASSERT_TRUE(program.command(cmd::textTool));
  hand.key(VK_RETURN, control);
  test_input::type(program.view(), "Begin");
  hand.key(VK_ESCAPE);
  const document::Node& text = *hand.objects().back();
  ASSERT_TRUE(document::isText(text));
  EXPECT_EQ(text.details->story->text(), "Begin");
  EXPECT_TRUE(upper.contains(boxOf(&text)));
}

// Squares of 20 mm start at 0, 20 and 60 mm. The first two share the edge at 20 mm, while 20 mm
// lie free between the second, which ends at 40, and the third.
TEST_F(ShapeTools, KeysDrawNoLineBetweenObjectsThatTouch) {
  std::vector<document::NodeId> chosen;
  for (const int left : {0, 20, 60}) {
    const document::Recipe size(document::RectangleRecipe{20 * mm, 20 * mm});
    ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, size,
                                                             Matrix::translation(left * mm, 0))));
    chosen.push_back(hand.objects().back()->id);
  }
  ASSERT_TRUE(program.command(cmd::connectorTool));
  for (const std::size_t lines : {0u, 1u}) {
    // In the first round the comparison is true and takes one off the end, leaving the two squares
    // that touch, and no line comes. In the second round all three are selected and one line joins
    // the pair with a gap, making four objects.
    tools::selectOnly(program.document(), {chosen.begin(), chosen.end() - (lines == 0)});
    hand.key(VK_RETURN, {.control = true});
    EXPECT_EQ(hand.objects().size(), 3 + lines);
  }
}

TEST_F(ShapeTools, KeysWriteIntoTheSelectedShapeWhateverLiesOnIt) {
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag({60 * mm, 60 * mm}, {120 * mm, 100 * mm});
  // This smaller rectangle lies in the middle of the first, just where its text goes. The keys
  // must go by the selection and not by what is topmost there.
  hand.drag({80 * mm, 70 * mm}, {100 * mm, 90 * mm});
  const document::NodeId shape = hand.objects().at(0)->id;
  // The second round must open the text that the first one made. A new text each time would give
  // four objects instead of three.
  for (const char* const word : {"Begin", "End"}) {
    tools::selectOnly(program.document(), {shape});
    ASSERT_TRUE(program.command(cmd::textTool));
    hand.key(VK_RETURN, {.control = true});
    test_input::type(program.view(), word);
    hand.key(VK_ESCAPE);
  }
  const auto objects = hand.objects();
  const auto text = std::ranges::find_if(objects, [](const auto* each) { return isText(*each); });
  ASSERT_EQ(objects.size(), 3u) << "it has one text";
  EXPECT_EQ(document::shapeOf(**text), shape);
  // Five letters of the first word and three of the second, both in one story.
  EXPECT_EQ((*text)->details->story->length(), 8);
}

TEST_F(ShapeTools, ControlMakesSidesEqualAndShiftCentresThem) {
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  // The drag goes 30 mm across and 10 mm up. Control takes the longer way for both sides, and
  // Shift counts it from the centre to each side, so the square is 60 mm wide.
  hand.drag({100 * mm, 100 * mm}, {130 * mm, 110 * mm}, {.control = true, .shift = true});
  const Rect box = boxOf(hand.objects().at(0));
  EXPECT_EQ(box.width(), box.height());
  EXPECT_NEAR(box.centre().x, 100 * mm, pixel());
  // The width is twice the distance dragged, so a miss by the hand is doubled too and needs a
  // wider tolerance.
  EXPECT_NEAR(double(box.width()), 60 * mm, 4 * pixel());
}

TEST_F(ShapeTools, TheKnifePartsShapesBetweenTwoPlacesOfTheirOutline) {
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag({60 * mm, 60 * mm}, {120 * mm, 100 * mm});
  ASSERT_TRUE(program.command(cmd::knifeTool));
  // The two clicks lie on the bottom and top edges at 80 mm, which parts the 60 mm width into 20
  // and 40. The pieces may come in either order, so the smaller width and the sum are compared.
  hand.click({80 * mm, 60 * mm});
  hand.click({80 * mm, 100 * mm});
  ASSERT_EQ(hand.objects().size(), 2u);
  const double widths[] = {double(boxOf(hand.objects()[0]).width()),
                           double(boxOf(hand.objects()[1]).width())};
  EXPECT_NEAR(std::min(widths[0], widths[1]), 20 * mm, 3 * pixel());
  EXPECT_NEAR(widths[0] + widths[1], 60 * mm, 3 * pixel());
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(hand.objects().size(), 1u);
}

TEST_F(ShapeTools, TheEraserTakesAwayWhatItIsDrawnOver) {
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag({60 * mm, 60 * mm}, {120 * mm, 100 * mm});
  // The fill matters: a filled shape loses area and gets a new edge, whereas a bare outline is
  // left open with a gap, as a later test shows.
  ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::black()))));
  ASSERT_TRUE(program.command(cmd::eraserTool));
  hand.drag({55 * mm, 100 * mm}, {125 * mm, 100 * mm});
  // The stroke runs along the top edge at 100 mm, so half of the eraser's width falls inside the
  // shape and lowers its top by 2.5 mm.
  EXPECT_NEAR(boxOf(hand.objects().at(0)).top, 97.5 * mm, 2 * pixel());
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_NEAR(boxOf(hand.objects().at(0)).top, 100 * mm, 2 * pixel());
}

TEST_F(ShapeTools, ThePointerSnapsToWhatIsThere) {
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag({60 * mm, 60 * mm}, {120 * mm, 100 * mm});
  const Rect first = boxOf(hand.objects().at(0));
  // Starts 1 mm right of and above the first one's corner at 120, 100. Equality is exact below
  // because the start must take over the corner itself, not the pixel under the pointer.
  hand.drag({121 * mm, 101 * mm}, {150 * mm, 130 * mm});
  const Rect second = boxOf(hand.objects().at(1));
  EXPECT_EQ(second.left, first.right);
  EXPECT_EQ(second.bottom, first.top);
}

TEST_F(ShapeTools, TheEraserLeavesAGapInABareOutline) {
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(0, 0), at(60, 40));
  ASSERT_TRUE(program.command(cmd::eraserTool));
  // A width of 10 mm around the click at 30 takes the top edge away from 25 to 35, so 27 lies in
  // the gap and 20 beside it.
  ASSERT_TRUE(tools::preferences().SetEraserWidth(10 * mm));
  hand.click(at(30, 40));
  hand.move(at(80, 80));
  EXPECT_FALSE(geometry::hasClosedSubpath(*hand.objects().at(0)->path));
  EXPECT_FALSE(hand.seesInk(at(27, 40)));
  // Five millimetres under the click is where the rim of the eraser passed. Ink there would mean
  // that the outline was closed around the bite.
  EXPECT_FALSE(hand.seesInk(at(30, 35))) << "no line runs around the gap";
  EXPECT_TRUE(hand.seesInk(at(20, 40)));
  // A gap in a closed outline makes one open line of it. More than one subpath would mean that it
  // had also come apart at a corner.
  EXPECT_EQ(geometry::subpathsOf(*hand.objects().at(0)->path).size(), 1u) << "corners hold";
}

TEST_F(ShapeTools, AnArrowHasNoOtherHeadsBesideAGapThatIsRubbedOut) {
  ASSERT_TRUE(program.command(cmd::freehandTool));
  hand.click(at(0, 0));
  hand.click(at(60, 0));
  std::get<framework::ChoiceField>(program.frame().fieldsOf(cmd::endOfLine)[0]).choose(3);
  ASSERT_TRUE(program.command(cmd::eraserTool));
  // Crosses the line halfway, which leaves two pieces. The arrowhead stays with the piece that has
  // the old end, and the end made at the gap gets none.
  hand.drag(at(30, -10), at(30, 10));
  const auto hasHead = [](const document::Node* piece) { return bool(piece->outline->endArrow); };
  EXPECT_EQ(hand.objects().size(), 2u);
  EXPECT_EQ(std::ranges::count_if(hand.objects(), hasHead), 1);
  EXPECT_EQ(program.document().selection().size(), 2u) << "the eraser goes on with both";
}

TEST_F(ShapeTools, TheEraserLeavesWhatABareFrameHoldsBesideTheGap) {
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(0, 0), at(60, 40));
  ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::black()))));
  // Taken before the ellipse is drawn, because drawing selects the new object and the rectangle
  // could no longer be found through the selection.
  const document::Nodes picture = program.document().handles(program.document().selection().ids());
  ASSERT_TRUE(program.command(cmd::ellipseTool));
  hand.drag(at(10, 0), at(50, 40));
  const WNodeHandle frame = program.document().handle(program.document().selection().first());
  ASSERT_TRUE(LogInsetraPlaceInside({program.document(), picture}, frame, false));
  ASSERT_TRUE(program.command(cmd::eraserTool));
  // Goes down the middle of the ellipse that now holds the black rectangle. What it holds must
  // vanish at 30 but remain at 20 and 40, though the frame has no fill of its own.
  hand.drag(at(30, -5), at(30, 45));
  hand.move(at(80, 80));
  EXPECT_FALSE(hand.seesInk(at(30, 20)));
  EXPECT_TRUE(hand.seesInk(at(20, 20)) && hand.seesInk(at(40, 20)));
}

TEST_F(ShapeTools, ALabelBesideAnOutlineIsNotInTheWayOfTheKnife) {
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(-30, -20), at(30, 20));
  ASSERT_TRUE(program.command(cmd::textTool));
  hand.click(at(60, -1));
  test_input::type(program.view(), "M8");
  const document::Node* const label = hand.objects().back();
  ASSERT_TRUE(program.command(cmd::pickTool));
  // Moves the label so that its left edge is 1000 units right of the outline's side at 30 mm. The
  // knife's first click then falls on the outline with the label close by.
  ASSERT_TRUE(LogDistortMove({program.document(), {program.document().handle(*label)}},
                             {30 * mm + 1'000 - hand.boxOf(1).left, 0}));
  ASSERT_TRUE(program.command(cmd::knifeTool));
  hand.click(at(30, 0));
  hand.click(at(-30, 0));
  // Two halves of the rectangle and the untouched label.
  EXPECT_EQ(hand.objects().size(), 3u);
}

TEST_F(ShapeTools, AStrokeOfTheKnifeCutsAllThatItGoesThrough) {
  hand.snapToMillimetres();
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(0, 0), at(60, 20));
  ASSERT_TRUE(program.command(cmd::freehandTool));
  hand.click(at(0, 40));
  hand.click(at(60, 40));
  hand.key(VK_ESCAPE);
  ASSERT_TRUE(program.command(cmd::knifeTool));
  const std::size_t steps = hand.steps();
  // The stroke at 20 mm crosses both the rectangle and the line above it. Each is 60 mm long and
  // falls into 20 and 40, four pieces in one undoable step.
  hand.drag(at(20, -20), at(20, 60));
  ASSERT_EQ(hand.objects().size(), 4u);
  for (std::size_t i = 0; i < 4; ++i) {
    EXPECT_THAT(hand.boxOf(i).width(), testing::AnyOf(20 * mm, 40 * mm));
  }
  EXPECT_EQ(hand.steps(), steps + 1);
}

// Three squares at 0, 30 and 60 mm are combined into one object. Whatever the cut, two objects
// must result, and not one for each island.
TEST_F(ShapeTools, TheKnifeLeavesEachIslandOnItsSideOfTheCut) {
  hand.snapToMillimetres();
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  for (const int x : {0, 30, 60}) hand.drag(at(x, 0), at(x + 20, 20));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(program.command(cmd::combine));
  ASSERT_TRUE(program.command(cmd::knifeTool));
  // Goes through the middle square, which reaches from 30 to 50. The left object spans 0 to 40 and
  // the right one 40 to 80, each with a whole square and half of another.
  hand.drag(at(40, -10), at(40, 30));
  ASSERT_EQ(hand.objects().size(), 2u);
  for (std::size_t i = 0; i < 2; ++i) EXPECT_EQ(hand.boxOf(i).width(), 40 * mm);
  ASSERT_TRUE(program.command(cmd::undo));
  // Halves all three squares at once. Each object keeps three strips 10 mm high, still held
  // together as one.
  hand.drag(at(-10, 10), at(90, 10));
  ASSERT_EQ(hand.objects().size(), 2u);
  for (std::size_t i = 0; i < 2; ++i) EXPECT_EQ(hand.boxOf(i).height(), 10 * mm);
}

// One object holds three separate open lines. The cut at 20 mm parts each of them, so either side
// gets three lines of two nodes, six in all.
TEST_F(ShapeTools, TheKnifePartsTheEdgesOfAPartIntoThoseOnBothSides) {
  geometry::Path edges;
  for (const int y : {0, 10, 20}) {
    edges.moveTo(at(0, y));
    edges.lineTo(at(60, y));
  }
  ASSERT_TRUE(tools::createCurve(program.view(), edges));
  ASSERT_TRUE(program.command(cmd::knifeTool));
  hand.drag(at(20, 40), at(20, -20));
  ASSERT_EQ(hand.objects().size(), 2u);
  EXPECT_THAT((std::vector{hand.nodesOf(0).size(), hand.nodesOf(1).size()}),
              testing::ElementsAre(6, 6));
}

TEST_F(ShapeTools, TheKnifeLeavesNoLinesBetweenThePiecesOfAPart) {
  geometry::Path letter;  // M
  letter.moveTo(at(0, 0));
  for (const Point corner : {at(0, 60), at(15, 60), at(30, 25), at(45, 60), at(60, 60), at(60, 0),
                             at(48, 0), at(48, 40), at(35, 10), at(25, 10), at(12, 40), at(12, 0)})
    letter.lineTo(corner);
  letter.close();
  ASSERT_TRUE(tools::createCurve(program.view(), letter));
  hand.snapToMillimetres();
  ASSERT_TRUE(program.command(cmd::knifeTool));
  // The notch of the letter reaches down to 25, so above 45 two separate peaks remain. They must
  // stay one object 15 mm high, with the 45 mm below as the other.
  hand.drag(at(-10, 45), at(70, 45));
  ASSERT_EQ(hand.objects().size(), 2u);
  EXPECT_THAT((std::vector{hand.boxOf(0).height(), hand.boxOf(1).height()}),
              testing::UnorderedElementsAre(15 * mm, 45 * mm));
}

// Ties a connector, a dimension, a shadow and data to one rectangle, cuts it, and checks that each
// survives on the right piece. The connector and the dimension are looked up again by id, since
// the cut and the move change the document.
TEST_F(ShapeTools, WhatIsTiedToAPartAndToldOfItOutlivesTheKnife) {
  hand.snapToMillimetres();
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(0, 0), at(60, 20));
  WVGDoc& document = program.document();
  const WNodeHandle part = document.handle(*hand.objects().at(0));
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    draft.changeDetails(part.GetStaticID(), [](document::Details& details) {
      details.data = std::make_shared<const document::ObjectData>(1);
    });
    return Result();
  }));
  ASSERT_TRUE(program.command(cmd::connectorTool));
  hand.drag(at(60, 20), at(100, 50));
  const WNodeHandle line = document.handle(document.selection().first());
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  // The first two places are the ends measured, at 0 and 60 mm. The third sets where the dimension
  // line runs, 20 mm below.
  for (const Point place : {at(0, 0), at(60, 0), at(30, -20)}) hand.click(place);
  const WNodeHandle dimension = document.handle(document.selection().first());

  tools::selectOnly(document, {part.GetStaticID()});
  ASSERT_TRUE(LogDropShadowSet(document, Each<effects::Shadow>::alike({})));
  tools::selectOnly(document, {part.GetStaticID()});
  ASSERT_TRUE(program.command(cmd::knifeTool));
  hand.drag(at(20, -10), at(20, 40));
  std::vector<NodeId> pieces = document.selection().ids();
  ASSERT_EQ(pieces.size(), 2u);
  // Finds the node anew on every call, so after the move below it gives the object as it then is.
  const auto node = [&](NodeId id) -> const document::Node& {
    return *document.version().find(id);
  };
  for (const NodeId piece : pieces) {
    const NodeId shadow =
        effectFor(document.version(), node(piece), document::PathType::dropShadow);
    ASSERT_NE(shadow, document::noNode);
    // Each piece has a shadow of its own, and it must lie behind both pieces. Behind its own piece
    // alone, it could darken the neighbour.
    for (const NodeId other : pieces)
      EXPECT_TRUE(document.version().isBehind(node(shadow), node(other))) << "it falls on a piece";
  }
  EXPECT_EQ(std::ranges::count_if(pieces, [&](NodeId id) { return bool(node(id).details->data); }),
            1)
      << "its price would be added up";
  // Sorted from left to right, so that the second piece is the one from 20 to 60 mm, which carries
  // the connector's corner and the dimension's far end.
  std::ranges::sort(pieces, {}, [&](NodeId id) { return boxOf(&node(id)).left; });
  // Moving the right piece by 10 mm takes its side from 60 to 70. The connector must start there,
  // and the dimension, whose other end stays at 0 with the left piece, must read 70.
  ASSERT_TRUE(LogDistortMove({document, document.handles({pieces[1]})}, at(10, 0)));
  EXPECT_EQ(boxOf(&node(line.GetStaticID())).left, at(70, 0).x);
  EXPECT_EQ(tools::wordsOf(document.version(), node(dimension.GetStaticID())), "70");
}

TEST_F(ShapeTools, TheKnifeLeavesWordsInTheLargerPartOfTheirBox) {
  hand.snapToMillimetres();
  // A cut at 10 leaves the larger part on the right and one at 50 leaves it on the left. It is 50
  // mm wide both times, so keeping the words always on one side would fail in one round.
  for (const int cut : {10, 50}) {
    ASSERT_TRUE(program.command(cmd::rectangleTool));
    hand.drag(at(0, 0), at(60, 20));
    ASSERT_TRUE(program.command(cmd::textTool));
    hand.key(VK_RETURN, {.control = true});
    test_input::type(program.view(), "Oil");
    ASSERT_TRUE(program.command(cmd::knifeTool));
    hand.drag(at(cut, -10), at(cut, 30));
    ASSERT_EQ(hand.objects().size(), 3u);
    for (const document::Node* const object : hand.objects())
      if (document::isText(*object)) EXPECT_EQ(boxOf(object).width(), 50 * mm) << cut;
    // Empties the drawing, since the next round counts its objects from nothing.
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(program.command(cmd::deleteSelection));
  }
}

// The dimension is fixed to the two upright sides at a height of 12. A cut lower down must leave
// both its ends on the upper piece, so that it goes on reading 60.
TEST_F(ShapeTools, WhatIsMeasuredFromSideToSideStaysSoWhicheverWayTheKnifeGoes) {
  hand.snapToMillimetres();
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(0, 0), at(60, 20));
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point place : {at(0, 12), at(60, 12), at(30, 40)}) hand.click(place);
  const NodeId dimension = program.document().selection().first();
  program.document().TreeMgr()->ClearSel();
  // The same nearly level cut made from left to right and from right to left, since the direction
  // could decide which piece comes first.
  for (const auto& [from, to] : {std::pair(at(-5, 5), at(65, 4)), {at(65, 5), at(-5, 4)}}) {
    ASSERT_TRUE(program.command(cmd::knifeTool));
    hand.drag(from, to);
    const document::Version& version = program.document().version();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "60") << from.x / mm;
    ASSERT_TRUE(program.command(cmd::undo));
  }
  tools::selectOnly(program.document(), {hand.objects().at(0)->id});
  for (const UINT command : {cmd::convertToCurves, cmd::nodeTool, cmd::chooseAllNodes})
    ASSERT_TRUE(program.command(command));
  // Drags one node 60 mm to the right with all nodes chosen, so the shape moves without changing.
  // Were one end of the dimension left behind, it would no longer read 60.
  hand.drag(at(0, 0), at(60, 0));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "60") << "all nodes were moved";
}

TEST_F(ShapeTools, ToolsDrawWhatTheBarSays) {
  ASSERT_TRUE(program.command(cmd::polygonTool));
  // Nothing is selected yet, so the measures set here are those the tool will draw with. The
  // star's edges cross, but crossings are no nodes, which leaves seven.
  setShownMeasures(document::PolygonRecipe{.corners = 7, .step = 3});
  hand.drag(at(0, 0), at(40, 40));
  EXPECT_EQ(hand.nodesOf(0).size(), 7u);
  // Each tool is undone before the next, because the checks look at object 0 or count what is
  // there.
  ASSERT_TRUE(program.command(cmd::undo));

  ASSERT_TRUE(tools::preferences().SetSpiralTurns(2));
  ASSERT_TRUE(program.command(cmd::spiralTool));
  hand.drag(at(0, 0), at(40, 40));
  EXPECT_EQ(hand.nodesOf(0).size(), 17u);
  ASSERT_TRUE(program.command(cmd::undo));

  ASSERT_TRUE(tools::preferences().SetGraphPaperColumns(7));
  ASSERT_TRUE(program.command(cmd::graphPaperTool));
  hand.drag(at(0, 0), at(40, 40));
  // Seven columns of three rows. The first test's twelve objects were four columns of the same
  // three.
  EXPECT_EQ(hand.objects().size(), 21u);
}

TEST_F(ShapeTools, CornersOfAStretchedRectangleComeOutRound) {
  hand.snapToMillimetres();
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(0, 0), at(20, 20));
  ASSERT_TRUE(LogDistortStretch(program.document(), 3, 1, 5));
  auto measures = *shownMeasures<document::RectangleRecipe>();
  measures.corners.fill(5 * mm);
  setShownMeasures(measures);
  // The square is now 60 × 20 mm. The arcs begin 5 mm from the corners along both sides; rounded
  // before the stretch by 3, they would reach 15 mm along the longer one.
  EXPECT_THAT(hand.nodesOf(0), testing::IsSupersetOf({at(5, 0), at(0, 5), at(55, 20), at(60, 15)}));

  // Stretched again they have no radius, until the same is typed once more.
  const auto radius = program.numberField(cmd::cornerRadius);
  EXPECT_EQ(radius.value(), 5 * mm);
  ASSERT_TRUE(LogDistortStretch(program.document(), 2, 1, 5));
  // Stretched by 2 in width alone, the corners are 10 mm wide and 5 high. No single radius
  // describes them, so the field must be empty rather than show one of the two.
  EXPECT_EQ(radius.value(), std::nullopt);
  radius.change(5 * mm);
  EXPECT_EQ(radius.value(), 5 * mm);
  // Takes back the typed radius and then the stretch, which leaves the rectangle with its first 5
  // mm corners for the check of the defaults.
  ASSERT_TRUE(program.command(cmd::undo) && program.command(cmd::undo));

  // A change is for this one alone, until the user wants it for all.
  EXPECT_EQ(tools::preferences().GetRectangleRadius(), 0);
  ASSERT_TRUE(program.command(cmd::useAsDefaults));
  EXPECT_EQ(tools::preferences().GetRectangleRadius(), 5 * mm);
}

TEST_F(ShapeTools, AnArcStaysOneWhileItsEndsAreTyped) {
  ASSERT_TRUE(program.command(cmd::ellipseTool));
  hand.drag(at(0, 0), at(20, 20));
  const std::size_t arc = 2;
  std::get<framework::ChoiceField>(program.frame().fieldsOf(cmd::ellipsePieOrArc)[0]).choose(arc);
  const auto angle = [&](int end) { return program.numberField(cmd::startAndEndAngle, end); };
  ASSERT_EQ(angle(1).value(), 270);
  // For a moment both ends stand at 270 and the arc has no length. It must keep its kind and its
  // angles until the other end is typed.
  angle(0).change(270);
  angle(1).change(360);
  EXPECT_EQ(angle(0).value(), 270);
  // A full turn is the same direction as none, so 360 comes back as 0.
  EXPECT_EQ(angle(1).value(), 0);
}

TEST_F(ShapeTools, CornersAreGivenToACloneOnceWithItsOriginal) {
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(0, 0), at(20, 20));
  WVGDoc& drawing = program.document();
  const WNodeHandle original = drawing.TreeMgr()->FirstSelected();
  const WNodeHandle clone = LogClone(drawing, at(0, 60))->front();
  ASSERT_TRUE(LogDistortStretch({drawing, {original}}, 2, 2));
  // Read after the original was stretched, so that the comparison below concerns the corners
  // alone.
  const Rect before = clone.GetObjectBBox();
  // Both orders are tried, since the clone may be reached before or after its original. Either way
  // it must keep its width and go on taking its shape from the original instead of getting one of
  // its own.
  for (const document::Nodes& both : {document::Nodes{original, clone}, {clone, original}}) {
    selection::choose(drawing, both);
    changeShownMeasures<document::RectangleRecipe>(
        [](document::RectangleRecipe& own) { own.corners.fill(3 * mm); });
    EXPECT_NEAR(clone.GetObjectBBox().width(), before.width(), 2);
    EXPECT_FALSE(drawing.version().find(clone.GetStaticID())->details->links.own.shape);
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

TEST_F(ShapeTools, ACircleOnAPlaneGetsItsDiameterThereAndStaysInPlace) {
  ASSERT_TRUE(program.command(cmd::planeXY));
  ASSERT_TRUE(program.command(cmd::ellipseTool));
  hand.drag(at(0, 0), at(30, 5));
  ASSERT_TRUE(LogDistortStretch(program.document(), 2, 2));
  const RealPoint middle = hand.boxOf(0).centre();
  auto measures = *shownMeasures<document::EllipseRecipe>();
  measures.width = measures.height = 80 * mm;
  setShownMeasures(measures);
  EXPECT_LE(length(hand.boxOf(0).centre() - middle), 2);
  // Nodes 0 and 2 lie opposite each other on the ellipse, so the line between them is a diameter.
  // On the page it is skewed by the plane, and it measures 80 mm only once mapped back.
  const RealPoint across = RealPoint(hand.nodesOf(0)[0]) - hand.nodesOf(0)[2];
  EXPECT_NEAR(length(program.view().drawingPlane().inverted().mapVector(across)), 80 * mm, 3);
}

TEST_F(ShapeTools, WhatWasDrawnLastStaysWithinReach) {
  hand.snapToMillimetres();
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(0, 0), at(40, 20));
  // Pressed and released 8 pixels to the right of the places meant. The side keeps that distance
  // to the pointer and so lands on 60 exactly; the rectangle grows and no second one is drawn.
  hand.drag(hand.beside(at(40, 10), 8, 0), hand.beside(at(60, 10), 8, 0));
  ASSERT_EQ(hand.objects().size(), 1u);
  EXPECT_EQ(hand.boxOf(0), Rect::between(at(0, 0), at(60, 20)));

  ASSERT_TRUE(tools::preferences().SetNodeTracking(true));
  hand.drag(at(60, 20), at(55, 20));
  // Dragging the corner 5 mm along the edge rounds all four corners, and each then has two nodes
  // instead of one.
  EXPECT_EQ(hand.nodesOf(0).size(), 8u) << "its corners are rounded";

  hand.drag(at(-60, -40), at(-40, -20));
  EXPECT_EQ(hand.objects().size(), 2u) << "the tool still draws";
}

TEST_F(ShapeTools, NothingIsDrawnOnALockedLayer) {
  ASSERT_TRUE(Unlogged::edit(program.document(), [](document::Draft& draft) {
    draft.change(draft.version().data().activeLayer,
                 [](document::Node& layer) { layer.flags.isLockedItself = true; });
    return Result();
  }));
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.hold(at(0, 0), at(40, 20));
  // Must exist before the button goes up, because the message comes while that is being handled
  // and SendMessage does not return until then.
  Answering told(program.view());
  program.view().SendMessage(WM_LBUTTONUP, {}, hand.pixelOf(at(40, 20)));
  hand.release(at(40, 20));
  EXPECT_EQ(hand.objects().size(), 0u);

  ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
  // The button goes down and up in one place, the first click of a dimension. The user must hear
  // of the lock at this click and not after placing the rest.
  hand.hold(at(0, 0), at(0, 0));
  const Answering toldAtOnce(program.view());
  hand.release(at(0, 0));
  EXPECT_TRUE(toldAtOnce.hasAnswered());
}

TEST_F(ShapeTools, ZoomAndPanMoveTheViewAndEscapeBringsItBack) {
  const WZoomManager& zoom = program.view().zoom();
  const double percent = zoom.GetCurrentZoomPercent();
  ASSERT_TRUE(program.command(cmd::zoomTool));
  hand.doubleClick(at(10, 10));
  // A double click zooms in by 2 twice, making 4. The Shift click then halves it to 2.
  EXPECT_NEAR(zoom.GetCurrentZoomPercent(), 4 * percent, 0.01);
  hand.click(at(10, 10), {.shift = true});
  EXPECT_NEAR(zoom.GetCurrentZoomPercent(), 2 * percent, 0.01);
  hand.drag(at(0, 0), at(20, 20));
  EXPECT_LT(zoom.GetCurrentZoomRect().height(), 25 * mm);

  ASSERT_TRUE(program.command(cmd::panTool));
  const Rect seen = zoom.GetCurrentZoomRect();
  hand.hold(at(10, 10), at(15, 10));
  // The drawing follows the pointer, so dragging 5 mm to the right brings into view what lies 5 mm
  // further left.
  EXPECT_NEAR(zoom.GetCurrentZoomRect().left, seen.left - 5 * mm, 2 * pixel());
  hand.key(VK_ESCAPE);
  hand.release(at(15, 10));
  // Compared exactly: Escape must restore the view itself, not pan back by pixels, and the release
  // after it must not move it again.
  EXPECT_EQ(zoom.GetCurrentZoomRect(), seen);
}
