// Selecting, moving and reshaping with mouse and keys; and drags that don't end as they should.
#include <gmock/gmock.h>

#include <array>
#include <numbers>

#include "application/Status.h"
#include "document/EffectGroups.h"
#include "document/Recipe.h"
#include "document/TUSR.h"
#include "document/operations/Containers.h"
#include "document/operations/Guidelines.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "document/operations/Projection.h"
#include "document/operations/Properties.h"
#include "document/preferences/WPrefsApp.h"
#include "effects/contour/Contour.h"
#include "effects/extrusion/Extrusion.h"
#include "harness/Unlogged.h"
#include "module/display/WDesktopPageView.h"
#include "module/display/WTabView.h"
#include "module/docview/GuidelineCommands.h"
#include "module/frame/CMainFrame.h"
#include "module/states/SelectionDrag.h"
#include "module/states/ToolMeasures.h"
#include "names/commands.h"
#include "src/states/Hand.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "tools/base/SelectionBox.h"

namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

constexpr test_input::Modifiers control{.control = true}, shift{.shift = true}, alt{.alt = true};

/// Two filled rectangles, the second partly on the first.
class PickTool : public testing::Test {
 protected:
  // The grid of whole millimetres is set before anything is drawn, which lets the tests compare
  // boxes exactly. back becomes object 0 and covers 40 by 20 mm; front becomes object 1 and covers
  // the upper right corner of back, from (30, 14) to (40, 20), where onBoth lies. The grid stays
  // on until a test switches it off.
  PickTool() {
    hand.snapToMillimetres();
    back = draw(at(0, 0), at(40, 20));
    front = draw(at(30, 14), at(70, 50));
  }

  // Draws a grey rectangle and returns its id. The fill lets the hand take it anywhere on its
  // face. The id is read before Escape clears the selection, so a test starts with the pick tool
  // and nothing selected.
  document::NodeId draw(Point from, Point to) {
    EXPECT_TRUE(program.command(cmd::rectangleTool));
    hand.drag(from, to);
    EXPECT_TRUE(
        LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::rgb(200, 200, 200)))));
    const document::NodeId made = program.document().selection().first();
    EXPECT_TRUE(program.command(cmd::pickTool));
    hand.key(VK_ESCAPE);
    return made;
  }

  // The ids come in the order the selection holds them, and ElementsAre checks that order as well.
  std::vector<document::NodeId> selected() { return program.document().selection().ids(); }

  RunningProgram program;
  Hand hand{program};
  document::NodeId back = 0;
  document::NodeId front = 0;
  const Point onBack = at(10, 6);
  const Point onBoth = at(35, 17);
  const Rect drawn = Rect::between(at(0, 0), at(40, 20));
};

}  // namespace

// Walks through the ways to select: a plain click takes the top object, alt the one below it,
// shift adds or removes, and Tab goes on to the next. The steps build on one another, since each
// starts from the selection the last one left.
TEST_F(PickTool, ClicksFramesAndTabSelect) {
  hand.click(onBoth);
  EXPECT_THAT(selected(), ElementsAre(front));
  hand.click(onBoth, alt);
  EXPECT_THAT(selected(), ElementsAre(back));
  hand.click(at(60, 40), shift);
  EXPECT_THAT(selected(), ElementsAre(front, back));
  hand.click(onBack, shift);
  EXPECT_THAT(selected(), ElementsAre(front));
  hand.key(VK_TAB);
  EXPECT_THAT(selected(), ElementsAre(back));
  EXPECT_EQ(CWnd::GetFocus(), &program.view()) << "for the next Tab";
  hand.click(at(-50, -50));
  EXPECT_THAT(selected(), ElementsAre());

  // The frame encloses back completely but front, which reaches to (70, 50), only in part, so only
  // back is taken. With alt in the next drag it is enough that the frame touches an object.
  hand.drag(at(-10, -10), at(50, 30));
  EXPECT_THAT(selected(), ElementsAre(back));
  hand.drag(at(-20, -20), at(50, 30), alt);
  EXPECT_THAT(selected(), UnorderedElementsAre(back, front));

  ASSERT_TRUE(program.command(cmd::groupObjects));
  // Control reaches through the group to a single member, and Tab then moves among the members.
  hand.click(onBack, control);
  EXPECT_THAT(selected(), ElementsAre(back));
  hand.key(VK_TAB);
  EXPECT_THAT(selected(), ElementsAre(front));
  hand.doubleClick(at(60, 40));
  EXPECT_EQ(SMGetBaseStateID(SMGetActiveStateMachine()), 2);
}

// The point (20, 10) is the exact centre of back, where the selected object carries its middle
// mark. The first click selects it, and the double click must still get through that mark to base
// state 2, in which nodes are edited.
TEST_F(PickTool, ADoubleClickInTheVeryMiddleOfWhatIsSelectedEditsItToo) {
  hand.click(at(20, 10));
  hand.doubleClick(at(20, 10));
  EXPECT_EQ(SMGetBaseStateID(SMGetActiveStateMachine()), 2);
}

// The new layer is still the active one when the first frame is drawn, so the shared object is
// taken along. Once the layer of back is active, a frame that also holds objects of the page
// leaves it out.
TEST_F(PickTool, AFrameLeavesToAllPagesWhatTheyShareUnlessNothingElseIsThere) {
  ASSERT_TRUE(program.command(cmd::newLayerOnEveryPage));
  const document::NodeId shared = draw(at(80, 0), at(90, 10));
  const auto frame = [&] { hand.drag(at(-50, -50), at(100, 60)); };
  frame();
  EXPECT_THAT(selected(), UnorderedElementsAre(shared, back, front));
  program.document().SetActiveLayer(program.document().handle(
      *program.document().version().layerOf(*program.document().version().find(back))));
  hand.click(at(-50, -50));
  frame();
  EXPECT_THAT(selected(), UnorderedElementsAre(back, front));
  hand.click(at(-50, -50));
  // This frame holds the shared object and nothing else, and so does select it.
  hand.drag(at(75, -5), at(95, 15));
  EXPECT_THAT(selected(), ElementsAre(shared));
}

// The housing of back reaches 30 mm below its face. A frame down to -5 holds the face but not the
// housing, so only front is taken; one down to -35 holds both.
TEST_F(PickTool, AFrameAroundALidLeavesTheHousingOfWhichOnlyTheTopLiesInIt) {
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = at(0, -30)};
  ASSERT_TRUE(LogExtrude({program.document(), {program.document().handle(back)}},
                         Each<effects::Extrusion>::alike(body)));
  hand.drag(at(-5, -5), at(75, 55));
  EXPECT_THAT(selected(), ElementsAre(front));
  hand.click(at(-50, -50));
  hand.drag(at(-5, -35), at(75, 55));
  EXPECT_THAT(selected(), UnorderedElementsAre(back, front));
}

TEST_F(PickTool, AClickMeansWhatLiesUnderThePointer) {
  // The edge of the front shape is near, but the face of the other one is under the pointer.
  hand.click(hand.beside(at(30, 17), -3, 0));
  EXPECT_THAT(selected(), ElementsAre(back));

  const document::NodeId empty = draw(at(-80, 0), at(-40, 40));
  const WNodeHandle box = program.document().handle(empty);
  ASSERT_TRUE(LogLook({program.document(), {box}}, fills::alike(fills::Fill())));
  // An object without a fill gives no hold inside, so a drag from there draws a frame and leaves
  // the box unchanged. A click without a drag at a similar place does select it while the
  // preference is on.
  hand.drag(at(-70, 10), at(-50, 30));
  EXPECT_THAT(selected(), ElementsAre()) << "that makes a frame";
  EXPECT_EQ(box.GetObjectBBox(), Rect::between(at(-80, 0), at(-40, 40)));
  hand.click(at(-60, 20));
  EXPECT_THAT(selected(), ElementsAre(empty));
  WPrefsApp& preferences = tools::preferences();
  // With the preference off, a click inside an empty outline selects nothing. It stays off for the
  // embedded object below, which shows that its hit does not depend on it.
  preferences.SetEasyUnfillSelection(false);
  hand.key(VK_ESCAPE);
  hand.click(at(-60, 20));
  EXPECT_THAT(selected(), ElementsAre());

  // A file of another program is hit wherever it shows something.
  ASSERT_TRUE(Unlogged::edit(program.document(), [&](document::Draft& draft) {
    draft.change(empty, [](document::Node& node) { node.pathType = document::PathType::embedded; });
    return Result();
  }));
  hand.click(at(-60, 20));
  EXPECT_THAT(selected(), ElementsAre(empty));
}

// back is placed inside front, and only their common part is seen. Closed, the container answers a
// click and control reaches its content; opened, the content alone can be selected and is shown as
// a whole.
TEST_F(PickTool, WhatAContainerHoldsIsReachedWhileItIsOpen) {
  WVGDoc& document = program.document();
  ASSERT_TRUE(
      LogInsetraPlaceInside({document, {document.handle(back)}}, document.handle(front), false));
  hand.click(onBoth);
  EXPECT_THAT(selected(), ElementsAre(front));
  hand.click(onBoth, control);
  EXPECT_THAT(selected(), ElementsAre(back));
  EXPECT_FALSE(program.command(cmd::nodeTool));
  hand.key(VK_ESCAPE);
  hand.click(onBack);
  EXPECT_THAT(selected(), ElementsAre()) << "that part of it is not seen";

  EXPECT_FALSE(hand.seesInk(onBack));
  WTabView& row = program.view().pageView()->tabView();
  EXPECT_FALSE(row.finishButton().IsWindowVisible());

  // Starting the edit changes three things at once: the hidden part of back appears, clicks go to
  // the content instead of the container, and the finish button takes the place of the page tabs.
  ASSERT_TRUE(LogInsetraStartEdit(document, document.handle(front)));
  EXPECT_TRUE(hand.seesInk(onBack));
  const auto shownAt = [&](Point place) {
    return test_input::colourAt(program.view(), hand.pixelOf(place));
  };
  // The fill of 200 in each channel is C8 in hexadecimal, so the opened content is shown in its
  // full colour.
  EXPECT_EQ(shownAt(onBack), 0xFFC8C8C8);
  EXPECT_GT(shownAt(at(60, 40)), 0xFFE0E0E0) << "all else is pale";
  hand.click(onBoth);
  EXPECT_THAT(selected(), ElementsAre(back));
  hand.click(at(60, 40));
  EXPECT_THAT(selected(), ElementsAre());
  hand.click(onBack);
  EXPECT_TRUE(program.command(cmd::nodeTool));

  EXPECT_FALSE(row.tabs().IsWindowVisible());
  test_input::click(row.finishButton(), {10, 10});
  EXPECT_FALSE(hand.seesInk(onBack));
  EXPECT_TRUE(row.tabs().IsWindowVisible());
}

// draw used the rectangle tool, base state 3, before it returned to the pick tool, base state 1.
// The space bar swaps the two.
TEST_F(PickTool, TheSpaceBarLeadsBackToTheLastToolAndFromThereHere) {
  for (const int tool : {3, 1}) {
    hand.key(VK_SPACE);
    EXPECT_EQ(SMGetBaseStateID(SMGetActiveStateMachine()), tool);
  }
}

// With back and far selected, the box around both reaches from (-100, -70) to (40, 20), so its
// middle mark lies at (-30, -25) on empty ground. A right press there means the selection, for
// which far is returned. Away from the mark, empty ground gives no object.
TEST_F(PickTool, TheRightButtonMeansTheSelectionAlsoOnItsMiddleMark) {
  const auto meant = [&](Point place) {
    const document::Node* node =
        tools::FindObjectUnderRightPress(program.view(), hand.pixelOf(place));
    return node ? node->id : document::noNode;
  };
  const document::NodeId far = draw(at(-100, -70), at(-80, -50));
  hand.click(onBack);
  hand.click(at(-95, -65), shift);
  EXPECT_EQ(meant(at(-30, -25)), far);
  EXPECT_EQ(meant(at(-30, 0)), document::noNode);
  EXPECT_EQ(meant(onBoth), front);
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = at(0, -10)};
  ASSERT_TRUE(LogExtrude({program.document(), {program.document().handle(back)}},
                         Each<effects::Extrusion>::alike(body)));
  EXPECT_EQ(meant(at(10, -5)), far) << "on another side of a selected body";
}

// A lock keeps an object out of frames and in its place, but a click still selects it. The drag
// from its face must leave the box as it was drawn.
TEST_F(PickTool, LockedObjectsAreSelectedButStay) {
  ASSERT_TRUE(LogObjectLock({program.document(), {program.document().handle(back)}}));
  hand.drag(at(-10, -10), at(80, 60));
  EXPECT_THAT(selected(), ElementsAre(front));
  hand.click(onBack);
  EXPECT_THAT(selected(), ElementsAre(back));
  hand.drag(onBack, at(-30, -30));
  EXPECT_EQ(hand.boxOf(0), drawn);
}

// The body runs 10 mm down and to the left, so (-4, 6) lies on its left wall and outside the face.
// The lock command must mark the shape itself, and from then on the whole body keeps out of frames
// and of selecting all, while a click on the wall still leads to the shape.
TEST_F(PickTool, TheBodyOfALockedObjectStaysWithIt) {
  const document::Subject locked(program.document(), {program.document().handle(back)});
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = at(-10, -10)};
  ASSERT_TRUE(LogExtrude(locked, Each<effects::Extrusion>::alike(body)));
  hand.click(at(-4, 6));
  ASSERT_TRUE(program.command(cmd::lock));
  EXPECT_TRUE(program.document().version().find(back)->flags.isLockedItself);
  EXPECT_THAT(selected(), ElementsAre(back)) << "to be unlocked again";
  hand.key(VK_ESCAPE);
  hand.drag(at(-20, -20), at(80, 60));
  EXPECT_THAT(selected(), ElementsAre(front));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  EXPECT_THAT(selected(), ElementsAre(front));
  hand.click(at(-4, 6));
  EXPECT_THAT(selected(), ElementsAre(back)) << "clicked on its wall";
  hand.key(VK_ESCAPE);
  hand.click(at(-4, 6), {.alt = true});
  EXPECT_THAT(selected(), ElementsAre(back)) << "the same with what lies below it";
}

// Tab stops once at the body and once at front, not at each part of the body. The point (-4, 6) is
// on a wall: the right press, the double click and the click under the node tool must each lead
// from there to the shape back.
TEST_F(PickTool, ABodyIsMeantByItsShapeForBothButtonsForTabAndForTheNodeTool) {
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = at(-10, -10)};
  ASSERT_TRUE(LogExtrude({program.document(), {program.document().handle(back)}},
                         Each<effects::Extrusion>::alike(body)));
  for (const document::NodeId next : {back, front, back}) {
    hand.key(VK_TAB);
    EXPECT_THAT(selected(), ElementsAre(next));
  }
  hand.key(VK_ESCAPE);
  const Point wall = at(-4, 6);
  EXPECT_EQ(tools::FindObjectUnderRightPress(program.view(), hand.pixelOf(wall))->id, back);
  hand.doubleClick(wall);
  EXPECT_EQ(SMGetBaseStateID(SMGetActiveStateMachine()), 2);
  EXPECT_THAT(selected(), ElementsAre(back)) << "whose nodes are shown";
  hand.click(at(60, 40));
  ASSERT_THAT(selected(), ElementsAre(front));
  hand.click(wall);
  EXPECT_THAT(selected(), ElementsAre(back));
}

// Only the face is clicked, but the body ends at (-200, -100). The zoom has to take in that far
// corner and not just the 40 by 20 mm of the face.
TEST_F(PickTool, TheViewZoomsToABlockAsAWhole) {
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = at(-200, -100)};
  ASSERT_TRUE(LogExtrude({program.document(), {program.document().handle(back)}},
                         Each<effects::Extrusion>::alike(body)));
  hand.click(onBack);
  ASSERT_TRUE(program.command(cmd::zoomToSelection));
  EXPECT_TRUE(program.view().GetClientRect().contains(hand.pixelOf(at(-200, -100))));
}

// The hand takes back half a millimetre inside its lower left corner and lets go half a millimetre
// beyond the corner (70, 50). The held corner is laid exactly on the other, without help from the
// grid.
TEST_F(PickTool, ACornerIsLaidOnAnotherAndTheRightButtonLeavesACopy) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  hand.hold(at(0.5, 0.5), at(70.5, 50.5));
  EXPECT_THAT(hand.readout(), testing::HasSubstr("(70, 50 mm)"));
  EXPECT_TRUE(hand.seesInk(at(100, 70)));
  // The right click while the left button is down leaves a copy at the present place, so object 0
  // does not move and the copy becomes object 2. The left button must still be released to end the
  // drag.
  test_input::click(program.view(), hand.pixelOf(at(70.5, 50.5)), test_input::Button::right);
  hand.release(at(70.5, 50.5));
  ASSERT_EQ(hand.objects().size(), 3u);
  EXPECT_EQ(hand.boxOf(0), drawn);
  EXPECT_EQ(hand.boxOf(2), Rect::between(at(70, 50), at(110, 70)));
  // That stays, so the next one can be laid on its corner.
  hand.hold(at(70.5, 50.5), at(109.5, 70.5));
  test_input::click(program.view(), hand.pixelOf(at(109.5, 70.5)), test_input::Button::right);
  hand.release(at(109.5, 70.5));
  EXPECT_EQ(hand.boxOf(3), Rect::between(at(110, 70), at(150, 90)));
}

// The copy may be held by corners of its original. Dropped 3 and 2 pixels beside (40, 0), its
// lower left corner goes to exactly that point, and it covers 40 to 80 mm.
TEST_F(PickTool, ACopyIsLaidAgainstItsOriginalAndNotBackOntoIt) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const auto copyTo = [&](Point place) {
    hand.hold(at(0.5, 0.5), place);
    test_input::click(program.view(), hand.pixelOf(place), test_input::Button::right);
    hand.release(place);
  };
  copyTo(hand.beside(at(40, 0), 3, 2));
  EXPECT_EQ(hand.boxOf(2), Rect::between(at(40, 0), at(80, 20)));
  ASSERT_TRUE(program.command(cmd::undo));
  // Here the copy goes only 5 pixels to the side, still close to the corner it came from. It has
  // to stay 5 pixels away instead of falling back onto the original.
  copyTo(hand.beside(at(0.5, 0.5), 5, -5));
  EXPECT_NEAR(hand.boxOf(2).left, 5 * hand.pixel(), hand.pixel());
}

// The contour runs 3 mm outside back, so its corner at (-3, -3) is close to where the held corner
// arrives. It belongs to what is being moved and must not attract it.
TEST_F(PickTool, WhatIsDraggedIsNotHeldByItsOwnEffect) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(LogContour({program.document(), {program.document().handle(back)}},
                         Each<effects::Contour>::alike({.offset = 3 * unitsPerMillimetre})));
  hand.drag(at(0.5, 0.5), at(-2, -2));
  const Rect box = program.document().GetSelectionInfo().GetSelectionBBox();
  EXPECT_NE(Point(box.left, box.bottom), at(-3, -3)) << "the corner of its contour";
}

// The button message carries a place in the view, the menu message one on the screen, hence the
// conversion. State 70 must outlast the menu message, and only SM_END leads back to state 1.
TEST_F(PickTool, ObjectsAreStillHeldByTheRightButtonWhenTheMenuIsAskedForWithIt) {
  const PixelPoint corner = hand.pixelOf(at(0.5, 0.5));
  program.view().SendMessage(WM_RBUTTONDOWN, {}, corner);
  program.view().SendMessage(WM_CONTEXTMENU, {}, program.view().ClientToScreen(corner));
  EXPECT_EQ(SMGetCurrentStateID(SMGetActiveStateMachine()), 70);
  SMDispatchMessage(SM_END);
  EXPECT_EQ(SMGetCurrentStateID(SMGetActiveStateMachine()), 1);
}

// The move of 9 pixels turns the press into a drag, and the button is released where it went down.
// The point reported for (12.2, 6.2) is then the grid point (12, 6).
TEST_F(PickTool, WhatTheRightButtonDragsAwayIsHeldByTheGrid) {
  const PixelPoint from = hand.pixelOf(at(12.2, 6.2));
  test_input::press(program.view(), from, test_input::Button::right);
  test_input::move(program.view(), {from.x + 9, from.y});
  test_input::release(program.view(), from, test_input::Button::right);
  EXPECT_EQ(GetDragPoint(), at(12, 6)) << "where it is let go the grid counts, too";
}

// At first, with square corners, the handle lies 16 pixels inside the corner along both axes.
// Pulling it 100,000 units further gives that radius to all four corners.
TEST_F(PickTool, RoundsTheCornersOfARectangleByTheHandlesInside) {
  const document::NodeId large = draw(at(-100, -60), at(0, 40));
  hand.click(at(-50, -60));
  const double pixel = program.view().zoom().pixelsInDrawing(1);
  const auto corners = [&] {
    const document::Node& node = *program.document().version().find(large);
    return node.details->recipe->as<document::RectangleRecipe>()->corners;
  };
  // Both ends lie on the diagonal that runs inwards from the upper left corner, which is corner 1
  // of the recipe. The values are distances from that corner along each axis.
  const auto pull = [&](double from, double to, test_input::Modifiers keys = {}) {
    const RealPoint corner = at(-100, 40);
    hand.drag(rounded(corner + RealPoint{from, -from}), rounded(corner + RealPoint{to, -to}), keys);
  };
  pull(16 * pixel, 16 * pixel + 100'000);
  for (const std::int32_t corner : corners()) EXPECT_NEAR(corner, 100'000, 2 * pixel);
  // On a rounded rectangle the handle is found one radius inside the corner. With shift only the
  // pulled corner changes: it goes to 150,000, while corner 3 keeps 100,000.
  pull(corners()[1], corners()[1] + 50'000, shift);
  EXPECT_NEAR(corners()[1], 150'000, 4 * pixel);
  EXPECT_NEAR(corners()[3], 100'000, 2 * pixel);
}

// The body hides the rectangle beneath its top, so the hand works on the top and the radius has to
// arrive in the recipe of the foot. Both kinds of front body are tried, because their tops need
// not have the same size.
TEST_F(PickTool, RoundsTheCornersOfABodyWhereItsTopIsSeen) {
  const document::NodeId foot = draw(at(-100, -60), at(0, 40));
  const document::Version& version = program.document().version();
  const double step = 16 * program.view().zoom().pixelsInDrawing(1);
  using Type = effects::Extrusion::Type;
  for (const Type type : {Type::parallelFront, Type::smallFront}) {
    const effects::Extrusion body{.type = type, .point = rounded({step, -step})};
    tools::selectOnly(program.document(), {foot});
    ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
    const Rect top = version.box(*lidOf(version, *bodyOf(version, *version.find(foot))));
    // By the corner itself it is moved.
    for (const double inside : {0.0, step}) {
      // The extrusion leaves the selection open to change, so the foot is selected anew for each
      // pull. At the corner itself the drag moves the body and the radius stays 0; 16 pixels
      // further in, it rounds.
      tools::selectOnly(program.document(), {foot});
      const RealPoint from = RealPoint(top.left, top.top) + RealPoint{inside, -inside};
      hand.drag(rounded(from), rounded(from + RealPoint{2 * step, -2 * step}));
      const document::Node& node = *version.find(foot);
      const double radius = node.details->recipe->as<document::RectangleRecipe>()->corners[1];
      EXPECT_EQ(radius > 0, inside > 0) << int(type);
      ASSERT_TRUE(program.command(cmd::undo));
    }
  }
}

// The polygon has eight corners on a circle of 40 mm. The middle of a side lies at cos 22.5° =
// 0.92 of that radius, and this is where the hand takes it.
TEST_F(PickTool, PullsAPolygonInwardsToAStar) {
  ASSERT_TRUE(program.command(cmd::polygonTool));
  setShownMeasures(document::PolygonRecipe{.corners = 8, .step = 1});
  hand.drag(at(-40, -40), at(40, 40));
  const document::NodeId star = selected().front();
  ASSERT_TRUE(program.command(cmd::pickTool));
  const auto measures = [&] {
    const document::Node& node = *program.document().version().find(star);
    return *node.details->recipe->as<document::PolygonRecipe>();
  };
  const auto step = [&] { return measures().step; };
  // In the middle of the first side, 22.5 degrees from the top.
  const RealPoint outward = {std::sin(std::numbers::pi / 8), std::cos(std::numbers::pi / 8)};
  const auto onRay = [&](double share) {
    return rounded(outward * (share * 40 * unitsPerMillimetre));
  };
  // Joining each corner with the second next puts the notches at about 0.77 of the radius, with
  // the third next at 0.54. A pull to 0.4 therefore ends at step 3, the deepest star that eight
  // corners allow.
  hand.drag(onRay(std::cos(std::numbers::pi / 8)), onRay(0.4));
  EXPECT_EQ(step(), 3);
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(step(), 1);

  // One with an inner radius takes any other.
  changeShownMeasures<document::PolygonRecipe>([](auto& polygon) { polygon.notch = 300'000; });
  const double side = std::cos(std::numbers::pi / 8);
  // The notch counts in millionths of the way from the side's middle to the centre. At 300,000 the
  // handle lies at 0.7 of the side's distance; pulled to 0.4 it gives 600,000, and the step stays
  // 1.
  hand.drag(onRay(side * 0.7), onRay(side * 0.4));
  EXPECT_NEAR(measures().notch, 600'000, 20'000);
  EXPECT_EQ(step(), 1);
}

// Each case pulls one handle of back, compares the text of the status bar while the button is down
// and the box after the release, and undoes the change so that the next case starts from the same
// box.
TEST_F(PickTool, HandlesStretchTurnAndSkew) {
  struct Case {
    bool isClickedTwice;
    Point place;
    RealPoint handle;
    Point to;
    test_input::Modifiers keys;
    const char* readout;
    Rect box;
  };
  const auto box = [](int left, int bottom, int right, int top) {
    return Rect::between(at(left, bottom), at(right, top));
  };
  // Pulling the left side from 0 to -20 makes 40 mm into 60, or 150 %; with shift the other side
  // moves as well, which gives 80. The corner keeps the proportions, so twice the width means
  // twice the height. The lower side pulled to 37 would give -17 of 20 mm, which control takes to
  // a full mirror image above y = 20. The skew moves the lower side 19 mm over a height of 20,
  // about 43.5°, and control makes that 45°.
  const Case cases[] = {
      {false, at(0, 10), {-8, 0}, at(-20, 10), {}, "Width 150 %", box(-20, 0, 40, 20)},
      {false, at(0, 10), {-8, 0}, at(-20, 10), shift, "Width 200 %", box(-20, 0, 60, 20)},
      {false, at(0, 0), {-8, -8}, at(-40, -5), {}, "Scaled to 200 %", box(-40, -20, 40, 20)},
      {false,
       at(20, 0),
       {0, -8},
       at(20, 37),
       control,
       "Height 100 %, mirrored",
       box(0, 20, 40, 40)},
      {true, at(0, 0), {-8, -8}, at(37, -10), control, "Turned by 90°", box(10, -10, 30, 30)},
      {true, at(20, 0), {0, -8}, at(1, 0), control, "Skewed by 45°", box(-20, 0, 40, 20)},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.readout);
    hand.key(VK_ESCAPE);
    hand.click(onBack);
    // A second click on what is selected already exchanges the stretching handles for those that
    // turn and skew.
    if (each.isClickedTwice) hand.click(at(10, 14));
    // Handles lie 8 pixels outside the box. Start and end get the same offset, so the side or
    // corner itself travels exactly from place to to.
    const Point to = hand.beside(each.to, each.handle.x, each.handle.y);
    hand.hold(hand.beside(each.place, each.handle.x, each.handle.y), to, each.keys);
    EXPECT_EQ(hand.readout(), each.readout);
    hand.release(to, each.keys);
    EXPECT_EQ(hand.boxOf(0), each.box);
    ASSERT_TRUE(program.command(cmd::undo));
    EXPECT_EQ(hand.boxOf(0), drawn);
  }
}

// Handles and corners are taken some pixels beside their true place, and the pointer is led to the
// exact corner of front. The result must lie on that corner, without the offset of the first
// press.
TEST_F(PickTool, WhatIsPulledLandsWhereThePointerIsHoweverFarBesideItWasTaken) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const Point corner = at(70, 50);
  struct Case {
    Point place;
    RealPoint beside;
    Rect box;
  };
  // The two right handles stop at x = 70 whether taken 8 or 11 pixels outside. The corner handle
  // makes 40 by 20 into 70 by 50, so both directions change apart from each other. Taken near (0,
  // 20), but not at the handle, the corner moves the whole object instead, and its size stays.
  const Case cases[] = {
      {at(40, 10), {8, 0}, Rect::between(at(0, 0), at(70, 20))},
      {at(40, 10), {11, 0}, Rect::between(at(0, 0), at(70, 20))},
      {at(40, 20), {8, 8}, Rect::between(at(0, 0), corner)},
      {at(0, 20), {7, -3}, Rect::between(at(70, 30), at(110, 50))},
      // Nearer to the corner than to its handle.
      {at(0, 20), {-3, 3}, Rect::between(at(70, 30), at(110, 50))},
  };
  for (const Case& each : cases) {
    hand.key(VK_ESCAPE);
    hand.click(onBack);
    hand.drag(hand.beside(each.place, each.beside.x, each.beside.y), corner, alt);
    EXPECT_EQ(hand.boxOf(0), each.box);
    ASSERT_TRUE(program.command(cmd::undo));
  }

  // What it touched already doesn't keep it from becoming a little smaller.
  program.document().GetDocPrefs()->SetSnapToGrid(true);
  draw(at(-40, -30), at(0, 25));
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  hand.click(onBack);
  // The left side touches the new rectangle at x = 0. The hand goes from 8 pixels beside it to 1,
  // so the side has to follow by 7 and must not stick to the line it lies on.
  hand.drag(hand.beside(at(0, 10), -8, 0), hand.beside(at(0, 10), -1, 0));
  EXPECT_NEAR(hand.boxOf(0).left, 7 * hand.pixel(), hand.pixel());
}

// on() takes millimetres on the slanting plane and gives the place on the page; miss() tells how
// far the first node of the new plate is from where it is wanted. Tolerances of a few units allow
// for rounding after the mapping.
TEST_F(PickTool, OnAPlaneThingsAreStretchedThereAndMovedAlongAllThreeAxes) {
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix plane = program.view().drawingPlane();
  const auto on = [&](double x, double y) { return plane.map(at(x, y)); };
  const auto miss = [&](Point wanted) { return length(RealPoint(hand.nodesOf(2)[0]) - wanted); };
  draw(on(-100, -80), on(-60, -50));
  hand.click(on(-90, -72));
  // On this plane the handle lies beside its side along the plane's own axis. Dividing by the
  // length of the mapped unit vector keeps the distance at 8 pixels on the page.
  const RealPoint out = plane.mapVector({-8, 0}) * (1 / length(plane.mapVector({1, 0})));
  hand.drag(hand.beside(on(-100, -65), out.x, out.y), hand.beside(on(-120, -65), out.x, out.y));
  EXPECT_LE(miss(on(-120, -80)), 3);

  const Point before = hand.nodesOf(2)[0];
  const RealPoint depth = CDrawingProfile().matrixOf(EDrawingPlane::zy).mapVector(at(-30, 0));
  // The way follows the third axis, which does not lie on the drawing plane, with 3 mm of error
  // added. Control must remove the error: the cross product divided by the length of the axis is
  // the distance from it, at most 2 units.
  hand.drag(before, rounded(RealPoint(before) + depth + at(0, 3)), control);
  const RealPoint moved = RealPoint(hand.nodesOf(2)[0]) - before;
  EXPECT_NEAR(cross(moved, depth) / length(depth), 0, 2);
  EXPECT_GT(length(moved), length(depth) / 2);
}

// The two plates were drawn upright, so the box around them runs upright from (0, 0) to (70, 50)
// although a slanting plane is chosen. Pulling its right side to 90 must leave the top at 50.
TEST_F(PickTool, SeveralObjectsBesideThePlaneHaveAnUprightFrame) {
  ASSERT_TRUE(program.command(cmd::planeXY));
  hand.click(onBack);
  hand.click(at(60, 40), shift);
  hand.drag(hand.beside(at(70, 25), 8, 0), hand.beside(at(90, 25), 8, 0));
  EXPECT_NEAR(hand.boxOf(1).right, at(90, 0).x, 2 * hand.pixel());
  EXPECT_EQ(hand.boxOf(1).top, at(0, 50).y);
}

// Plate and hole are laid on the plane after a turn by 30 degrees, then selected together and
// turned once more by a corner handle. Turning them on the page instead would distort them on
// their plane.
TEST_F(PickTool, ATurnedPlateIsTurnedOnItsPlaneAgainTogetherWithItsHole) {
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix plane = program.view().drawingPlane(), before = then(Matrix::rotation(30), plane);
  std::vector<document::NodeId> parts;
  for (const int size : {60, 10}) {
    const document::RectangleRecipe shape{size * unitsPerMillimetre, size * unitsPerMillimetre / 2};
    ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::rectangle,
                                                             document::Recipe(shape), before)));
    parts.push_back(program.document().selection().first());
  }
  tools::selectOnly(program.document(), parts);
  program.document().SetDistortMode(EDistortMode::turn);
  // The handle's place depends on the plane and the turn, so the test asks a measuring selection
  // box for it.
  tools::SelectionBox box(program.view(), tools::SelectionBox::Use::measuring);
  const Point handle = rounded(box.current().shownAt(tools::Handle::topRight));
  hand.drag(handle, hand.beside(handle, 0, 60));
  // Taking the plane off again shows the plate as it lies there. If it was only turned, its two
  // axes are still at a right angle and their dot product is 0.
  const Matrix now = hand.objects().at(2)->transformation, flat = then(now, plane.inverted());
  EXPECT_GT(length(now.mapVector({1, 0}) - before.mapVector({1, 0})), 0.1);
  EXPECT_NEAR(dot(flat.mapVector({1, 0}), flat.mapVector({0, 1})), 0, 1e-6);
}

// The second click shows the mark of the turning centre at (20, 10). It is taken 4 pixels left of
// its middle, so when the hand is 2 pixels right of (20, 0), the centre itself would be 6 pixels
// right. It must end exactly on that middle of the lower side.
TEST_F(PickTool, TheCentreComesToLieWhereEitherItselfOrTheHandIsLed) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  hand.click(at(12, 4));
  hand.click(at(12, 4));
  hand.drag(hand.beside(at(20, 10), -4, 0), hand.beside(at(20, 0), 2, 0));
  EXPECT_EQ(hand.objects().at(0)->details->centre, at(20, 0));
}

TEST_F(PickTool, TheCentreIsMovedAsAStepAndAnotherToolTakesThatBack) {
  const auto centre = [&] { return hand.objects().at(0)->details->centre; };
  hand.click(onBack);
  hand.click(at(10, 14));
  // Control lets the centre settle only on marked places of the box: let go at (-7, -6), it goes
  // to the corner (0, 0).
  hand.drag(at(20, 10), at(-7, -6), control);
  EXPECT_EQ(centre(), at(0, 0));

  const std::size_t steps = hand.steps();
  // The pull is ended and another tool chosen while the button is down. The centre must go back,
  // no step may be added, and the release that comes late must not count.
  hand.hold(at(0, 0), at(-30, -30));
  SMDispatchMessage(SM_END);
  ASSERT_TRUE(program.command(cmd::ellipseTool));
  hand.release(at(-30, -30));
  EXPECT_EQ(centre(), at(0, 0));
  EXPECT_EQ(hand.steps(), steps);
}

/// The second and the third of three pages, as in a book.
TEST_F(PickTool, FacingPagesAreBothAlive) {
  // Two pages are added to the first. The second and third then face each other, and going to page
  // 1, counted from 0, makes the left one of the pair active.
  WVGDoc& document = program.document();
  ASSERT_TRUE(LogPageCreate(document, {.count = 2, .goesThere = false}));
  ASSERT_TRUE(LogPageFacingOn(document, false));
  const auto pages = document.version().pages();
  const document::NodeId left = pages[1]->id, right = pages[2]->id;
  document.GoToPage(1);
  program.settle();
  const std::int32_t width = pages[1]->details->page->width;
  // Places are measured from the active page. While the left page is active, a place on the right
  // one is reached by adding the width of the page.
  const auto onRight = [&](Point place) { return Point{place.x + width, place.y}; };
  const auto pageOf = [&](document::NodeId id) {
    return document.version().pageOf(*document.version().find(id))->id;
  };
  const document::NodeId plate = draw(at(0, 0), at(40, 20));
  EXPECT_EQ(pageOf(plate), left);

  // It goes over with the user, who sees it lie where he has let go, and comes back with undo.
  const PixelPoint target = hand.pixelOf(onRight(onBack));
  // The drop makes the right page the active one, and places are measured from there afterwards.
  // The view must not jump, so onBack now has to show at the pixel where the pointer let go.
  hand.drag(onBack, onRight(onBack));
  EXPECT_EQ(pageOf(plate), right);
  EXPECT_THAT(selected(), ElementsAre(plate));
  EXPECT_NEAR(document.version().box(*document.version().find(plate)).left, 0, unitsPerMillimetre);
  EXPECT_NEAR(hand.pixelOf(onBack).x, target.x, 1) << "the view has jumped";
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(pageOf(plate), left);

  document.GoToPage(1);
  program.settle();
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  // The press on the right page makes it active at once. The rest of the drag is therefore given
  // without the added width, and the new rectangle lies at (0, 0) of that page.
  hand.press(onRight(at(0, 0)));
  hand.move(at(30, 30));
  hand.release(at(30, 30));
  const document::NodeId other = document.selection().first();
  EXPECT_EQ(pageOf(other), right);
  EXPECT_EQ(document.version().data().activePage, right);
  EXPECT_EQ(document.version().box(*document.version().find(other)),
            Rect::between(at(0, 0), at(30, 30)));
}

// Each way of breaking off comes while the outline of back is shown at its new place, whose left
// side runs through (-80, -45). Afterwards the outline is gone, and box and history are as before;
// undo, too, ends only the drag and takes back no earlier step.
TEST_F(PickTool, ADragThatIsBrokenOffLeavesNoTrace) {
  const std::pair<const char*, std::function<void()>> breaks[] = {
      {"Escape", [&] { hand.key(VK_ESCAPE); }},
      {"the mouse is lost", [] { CWnd::ReleaseCapture(); }},
      {"another tool", [&] { program.command(cmd::nodeTool); }},
      {"a command", [&] { program.command(cmd::selectAll); }},
      {"undo", [&] { program.command(cmd::undo); }},
  };
  const std::size_t steps = hand.steps();
  for (const auto& [name, breakOff] : breaks) {
    SCOPED_TRACE(name);
    ASSERT_TRUE(program.command(cmd::pickTool));
    hand.hold(at(0, 0), at(-80, -60));
    EXPECT_TRUE(hand.seesInk(at(-80, -45)));
    breakOff();
    // The hand goes on and lets go as a user would who has not noticed the end of the drag. These
    // messages must not start anything.
    hand.move(at(-90, -70));
    hand.release(at(-90, -70));
    EXPECT_FALSE(hand.seesInk(at(-80, -45)));
    EXPECT_EQ(hand.boxOf(0), drawn);
    EXPECT_EQ(hand.steps(), steps);
  }
}

// Posted messages wait in the queue until settle() works them off, so the program meets 500 moves
// and a release in one go. The release lies left of the view, and the object has to follow it
// there.
TEST_F(PickTool, ABurstOfMovesThatEndsOutsideTheViewIsOneStep) {
  const std::size_t steps = hand.steps();
  hand.hold(onBack, at(0, -20));
  for (int i = 0; i < 500; ++i)
    program.view().PostMessage(WM_MOUSEMOVE, MK_LBUTTON, PixelPoint{i, i % 97});
  program.view().PostMessage(WM_LBUTTONUP, {}, PixelPoint{-40, 100});
  program.settle();
  // The program has already had its release from the queue; this one lets the hand's own button up
  // and must not add a second step.
  hand.release(onBack);
  EXPECT_EQ(hand.steps(), steps + 1);
  EXPECT_LT(hand.boxOf(0).left, program.view().zoom().GetCurrentZoomRect().left);
}

// Closing takes away the objects a tool is holding in the middle of its drag. Afterwards the mouse
// must be free, and a new drawing must take a rectangle as usual. The one drawn there also gives
// the next tool something to click at onBack.
TEST_F(PickTool, TheDrawingCanBeClosedInTheMiddleOfEveryToolsDrag) {
  for (const UINT tool : {cmd::pickTool, cmd::nodeTool, cmd::knifeTool, cmd::eraserTool,
                          cmd::freehandTool, cmd::bezierTool, cmd::rectangleTool,
                          cmd::connectorTool, cmd::horizontalDimensionTool, cmd::fillTool}) {
    SCOPED_TRACE(tool);
    hand.click(onBack);
    ASSERT_TRUE(program.command(tool));
    // This tool builds its curve click by click, so two nodes are set first and the close finds it
    // with a curve under way.
    if (tool == cmd::bezierTool) {
      for (const Point node : {at(-50, 0), at(-50, 30)}) hand.click(node);
    }
    hand.hold(onBack, at(-30, -30));
    program.document().OnCloseDocument();
    program.settle();
    EXPECT_EQ(CWnd::GetCapture(), nullptr);
    ASSERT_TRUE(program.command(cmd::newDrawing));
    draw(at(0, 0), at(40, 20));
    EXPECT_EQ(hand.objects().size(), 1u);
  }
}

// The second click on the guideline shows its turning arrows, which are found 24 pixels inside the
// left and right edges of the view.
TEST_F(PickTool, AGuidelineIsTurnedByTheArrowsAtTheEdgesOfTheView) {
  document::NodeId guide = 0;
  ASSERT_TRUE(Unlogged::edit(program.document(), [&](document::Draft& draft) {
    guide = document::addGuideline(draft, {.through = at(0, -40)});
    return Result();
  }));
  program.document().GetTransactionMgr()->Init();
  const auto recipe = [&] {
    return *program.document()
                .version()
                .find(guide)
                ->details->recipe->as<document::GuidelineRecipe>();
  };
  hand.click(at(-50, -40));
  hand.click(at(50, -40));
  const Rect seen = program.view().zoom().GetCurrentZoomRect();
  const Point right = hand.beside({seen.right, at(0, -40).y}, -24, 0);
  const Point left = hand.beside({seen.left, at(0, -40).y}, 24, 0);
  // From 24 pixels inside the edge, 30 to the left lead 6 pixels out of the view. A guideline that
  // is moved out there would be removed, but one that is being turned must stay.
  hand.drag(left, hand.beside(left, -30, 40));
  ASSERT_TRUE(program.document().version().find(guide)) << "rulers take back only what is moved";
  EXPECT_NE(recipe().angle, 0);
  ASSERT_TRUE(program.command(cmd::undo));
  // The right arrow goes 60 mm right and 61 mm up from the left one, about 45.5 degrees, which
  // control makes 45. As the turn is about the left arrow, the way from there to the point through
  // which the line passes is equally long in both directions.
  hand.drag(right, rounded(RealPoint(left) + RealPoint(at(60, 61))), control);
  EXPECT_EQ(recipe().angle, 45 * angleUnitsPerDegree);
  const RealPoint way = RealPoint(recipe().through) - RealPoint(left);
  EXPECT_NEAR(way.x, way.y, hand.pixel()) << "about its other end";
  EXPECT_FALSE(program.command(cmd::zoomToSelection)) << "what has no end cannot be zoomed to";
}

// The guideline runs along the lower side of back and passes through the held corner. The selected
// object must win over it, and its corner goes exactly to (70, 50) although both ends are missed
// by a pixel or two.
TEST_F(PickTool, WhatIsSelectedIsHeldByItsCornerOnAGuideline) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(Unlogged::edit(program.document(), [&](document::Draft& draft) {
    document::addGuideline(draft, {.through = at(0, 0)});
    return Result();
  }));
  hand.click(onBack);
  hand.drag(hand.beside(at(0, 0), 2, -1), hand.beside(at(70, 50), 1, 1));
  EXPECT_EQ(hand.boxOf(0), Rect::between(at(70, 50), at(110, 70)));
}

// A plate in front covers the places just beside the right corners of back. A drag from there
// still holds the selected back by its corner, while a click without a drag takes the plate that
// is seen there.
TEST_F(PickTool, WhatIsSelectedIsHeldByItsCornerBesideAndBeforeOthers) {
  const document::NodeId beside = draw(at(40, -30), at(90, 20));
  const document::NodeId dot = draw(at(39, -1), at(41, 1));
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const Point missed = hand.beside(at(40, 20), 2, -2);
  hand.click(onBack);
  hand.drag(missed, hand.beside(at(70, 50), 1, 1));
  EXPECT_EQ(hand.boxOf(0), Rect::between(at(30, 30), at(70, 50)));
  ASSERT_TRUE(program.command(cmd::undo));
  hand.click(missed);
  EXPECT_THAT(selected(), ElementsAre(beside)) << "a click means what lies under the pointer";
  hand.click(onBack);
  // The small dot lies in front around the corner (40, 0), and the press lands on it. Here the dot
  // is taken and not the selected plate.
  hand.drag(hand.beside(at(40, 0), 1, -1), at(100, 60));
  EXPECT_THAT(selected(), ElementsAre(dot));

  hand.click(at(50, 40));
  // The press lies 2 pixels outside front, on the face of back. front is selected, so its lower
  // left corner is held and laid on (0, 0), which gives a box of its own 40 by 36 mm.
  hand.drag(hand.beside(at(30, 14), -2, -2), hand.beside(at(0, 0), 1, 1));
  EXPECT_EQ(hand.boxOf(1), Rect::between(at(0, 0), at(40, 36)));
}

// The lid is only 5 pixels high and rests on the upper side of back. A press 3 pixels above that
// side is in the middle of the lid but also near the handles and points of the selected plate.
TEST_F(PickTool, AThinPartIsTakenInItsMiddleBesideAPointOfWhatIsSelected) {
  const document::NodeId amid = draw(at(20, 10), at(26, 16));
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Recipe thin(
      document::RectangleRecipe{40 * unitsPerMillimetre, int(5 * hand.pixel())});
  ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, thin,
                                                           Matrix::translation(0, drawn.top))));
  const document::NodeId lid = selected().front();
  ASSERT_TRUE(
      LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::rgb(200, 200, 200)))));
  // The first place is the middle of the side, where back has a point of its own; the second is an
  // ordinary spot on it. Both times the lid must go and back must stay.
  for (const Point place : {at(20, 20), at(8, 20)}) {
    hand.click(onBack);
    hand.drag(hand.beside(place, 0, 3), at(-40, 50));
    EXPECT_THAT(selected(), ElementsAre(lid));
    EXPECT_EQ(hand.boxOf(0), drawn);
    ASSERT_TRUE(program.command(cmd::undo));
  }

  // The middle of the plate below is no nearer than the corner that lies there.
  hand.click(at(24, 14));
  // The centre of back and the lower left corner of amid are both at (20, 10), so neither is
  // nearer to the hand. The selected part then keeps the hold.
  hand.drag(hand.beside(at(20, 10), -2, -2), at(-40, -50));
  EXPECT_THAT(selected(), ElementsAre(amid));
}

// The corner is computed from a whole pixel, so the pointer meets it without any error. The second
// plate has a side that passes through the same point and lies in front, yet the selected plate
// has to be held by its corner.
TEST_F(PickTool, ACornerThatIsHitExactlyIsHeldLikeOneThatIsMissed) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const Point corner = program.view().zoom().toDrawing(hand.pixelOf(at(-50, -30)));
  draw(at(-90, -60), corner);
  draw({corner.x, at(0, -60).y}, at(-10, -10));
  hand.click(at(-80, -50));
  hand.drag(corner, hand.beside(at(70, 50), 1, 1));
  EXPECT_EQ(Point(hand.boxOf(2).right, hand.boxOf(2).top), at(70, 50));
}

// On the slanting plane the handles lie close to the corners and sides they belong to. An
// unchanged width shows that the plate was moved and not stretched, and after the undo an
// unchanged height shows the same for its lower side.
TEST_F(PickTool, CornersAndSidesOnASlantingPlaneAreHeldBesideTheirHandles) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix plane = program.view().drawingPlane();
  draw(plane.map(at(-100, -80)), plane.map(at(-60, -50)));
  hand.click(plane.map(at(-90, -72)));
  const Rect before = hand.boxOf(2);
  hand.drag(hand.beside(hand.nodesOf(2)[0], -2, -2), at(70, 50));
  EXPECT_EQ(hand.nodesOf(2)[0], at(70, 50));
  EXPECT_NEAR(hand.boxOf(2).width(), before.width(), 2);

  ASSERT_TRUE(program.command(cmd::undo));
  hand.drag(hand.beside(plane.map(at(-80, -80)), 5, -6), at(70, 50));
  EXPECT_NEAR(hand.boxOf(2).height(), before.height(), 2) << "so is a side";
}

// This profile draws the third axis at 225 degrees and half length, so plates on its zy plane have
// two sharp and two blunt corners. The two handles tried here belong to the blunt ones.
TEST_F(PickTool, BluntCornersAreHeldBesideTheirHandles) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  const DrawingProfileParams cabinet{
      .xAxis = 0, .zAxis = 225 * angleUnitsPerDegree, .xScale = 1, .yScale = 1, .zScale = 0.5};
  ASSERT_TRUE(LogDrawingProfile(document, CDrawingProfile(cabinet)));
  ASSERT_TRUE(program.command(cmd::planeZY));
  const document::Recipe plate(
      document::RectangleRecipe{40 * unitsPerMillimetre, 30 * unitsPerMillimetre});
  ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate,
                                                           program.view().drawingPlane())));
  const Rect before = hand.boxOf(2);
  for (const auto corner : {tools::Handle::bottomRight, tools::Handle::topLeft}) {
    tools::SelectionBox box(program.view(), tools::SelectionBox::Use::measuring);
    const RealPoint place = box.current().placeOf(corner),
                    way = box.current().shownAt(corner) - place;
    // The press lies on the line from the corner to its handle, but only 3 pixels from the corner.
    // That must move the plate, so its width stays.
    hand.drag(rounded(place + way * (3 * hand.pixel() / length(way))), at(-70, -50));
    EXPECT_EQ(hand.boxOf(2).width(), before.width());
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

// Two plates side by side, each with a body 20 mm deep, are joined into a group. The upper right
// handle of the group shows on the side of one body, and a press there must enlarge the group and
// not take hold of the wall.
TEST_F(PickTool, AnAssemblyIsEnlargedByAHandleThatLiesOnASideOfABody) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix plane = program.view().drawingPlane();
  const RealPoint depth = plane.mapVector({1, 1}) * (20.0 * unitsPerMillimetre);
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = rounded(depth)};
  std::vector<document::NodeId> parts;
  for (const int left : {-100, -80}) {
    const document::NodeId part = draw(plane.map(at(left, -80)), plane.map(at(left + 20, -50)));
    ASSERT_TRUE(LogExtrude({program.document(), {program.document().handle(part)}},
                           Each<effects::Extrusion>::alike(body)));
    parts.push_back(part);
  }
  tools::selectOnly(program.document(), parts);
  ASSERT_TRUE(program.command(cmd::groupObjects));
  const Rect before = hand.boxOf(2);
  tools::SelectionBox box(program.view(), tools::SelectionBox::Use::measuring);
  const RealPoint handle = box.current().shownAt(tools::Handle::topRight);
  hand.drag(hand.beside(rounded(handle), 1, -1), rounded(handle + depth));
  EXPECT_GT(hand.boxOf(2).width(), before.width() * 1.1);
}

// On the plane, the box around both plates reaches from -10 to 35 mm in height, so its left handle
// is at 12.5. The left plate ends at 10, and its upper corner is therefore close to that handle.
TEST_F(PickTool, SeveralPartsAreHeldByACornerOfOneBesideTheHandleOfAll) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  constexpr int mm = unitsPerMillimetre;
  const document::Recipe plate(document::RectangleRecipe{15 * mm, 20 * mm});
  for (const RealPoint corner : {RealPoint{-60, -10}, RealPoint{45, 15}}) {
    const Matrix place =
        then(Matrix::translation(corner.x * mm, corner.y * mm), program.view().drawingPlane());
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate, place)));
  }
  tools::selectOnly(program.document(), {hand.objects()[2]->id, hand.objects()[3]->id});
  tools::SelectionBox box(program.view(), tools::SelectionBox::Use::measuring);
  const RealPoint handle = box.current().shownAt(tools::Handle::left);
  const Rect before = hand.boxOf(2);
  const RealPoint corner = hand.nodesOf(2)[1], way = handle - corner;
  // Pressed 2.5 pixels from the corner on the way to the handle, the corner is the nearer of the
  // two. Both plates are moved, and the width of the first does not change.
  hand.drag(rounded(corner + way * (2.5 * hand.pixel() / length(way))), at(-30, -60));
  EXPECT_EQ(hand.boxOf(2).width(), before.width());
}

// The hand takes the rear corner of the body at (-10, -10) and leads it to (2, 2), near the place
// where the corner of the face was before the drag. That old place moves away with the body and
// must not hold it, so the face goes the full 12 mm.
TEST_F(PickTool, ABodyThatIsHeldByAWallIsNotLaidOntoThePlaceWhereItsFaceWas) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = at(-10, -10)};
  ASSERT_TRUE(LogExtrude({program.document(), {program.document().handle(back)}},
                         Each<effects::Extrusion>::alike(body)));
  hand.drag(at(-10, -10), at(2, 2));
  const Rect face = program.document().version().box(*program.document().version().find(back));
  EXPECT_NEAR(face.left, at(12, 0).x, 2 * hand.pixel());
  EXPECT_NEAR(face.bottom, at(0, 12).y, 2 * hand.pixel());
}

// The body of front is 10 mm deep, so (76, 40) lies on its right side, beyond the face that ends
// at 70. Selecting and dragging are tried by face and side in all four pairings, and both bodies
// must go up by 20 mm each time.
TEST_F(PickTool, SeveralBodiesAreMovedTogetherByEachSideOfOne) {
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = at(10, 10)};
  for (const document::NodeId part : {back, front})
    ASSERT_TRUE(LogExtrude({program.document(), {program.document().handle(part)}},
                           Each<effects::Extrusion>::alike(body)));
  const Point onFace = at(60, 40), onSide = at(76, 40);
  const auto boxOf = [&](document::NodeId part) {
    return program.document().version().box(*program.document().version().find(part));
  };
  for (const Point selectedBy : {onFace, onSide})
    for (const Point heldBy : {onFace, onSide}) {
      hand.key(VK_ESCAPE);
      hand.click(onBack);
      hand.click(selectedBy, shift);
      hand.drag(heldBy, {heldBy.x, heldBy.y + at(0, 20).y});
      EXPECT_EQ(boxOf(front), Rect::between(at(30, 34), at(70, 70)));
      EXPECT_EQ(boxOf(back), Rect::between(at(0, 20), at(40, 40)));
      ASSERT_TRUE(program.command(cmd::undo));
    }
}

// A body counts as one thing for shift: a click on its side adds it, and a click on its face takes
// it out again, or the other way round. back stays selected throughout.
TEST_F(PickTool, ABodyIsTakenOutOfTheSelectionByEachOfItsSides) {
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = at(10, 10)};
  ASSERT_TRUE(LogExtrude({program.document(), {program.document().handle(front)}},
                         Each<effects::Extrusion>::alike(body)));
  const Point onFace = at(60, 40), onSide = at(76, 40);
  for (const Point selectedBy : {onFace, onSide})
    for (const Point takenBy : {onFace, onSide}) {
      hand.key(VK_ESCAPE);
      hand.click(onBack);
      hand.click(selectedBy, shift);
      EXPECT_EQ(selected().size(), 2U);
      hand.click(takenBy, shift);
      EXPECT_THAT(selected(), ElementsAre(back));
    }
}

// Control selects the body of front inside the group by either surface. The drag that follows must
// not fall back to the whole group, so back keeps the box it was drawn with.
TEST_F(PickTool, ABodyInAGroupIsMovedAloneByItsFaceAndByItsSides) {
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = at(10, 10)};
  ASSERT_TRUE(LogExtrude({program.document(), {program.document().handle(front)}},
                         Each<effects::Extrusion>::alike(body)));
  tools::selectOnly(program.document(), {back, front});
  ASSERT_TRUE(program.command(cmd::groupObjects));
  const auto boxOf = [&](document::NodeId part) {
    return program.document().version().box(*program.document().version().find(part));
  };
  const Point onFace = at(62, 24), onSide = at(76, 40);
  for (const Point selectedBy : {onFace, onSide})
    for (const Point heldBy : {onFace, onSide}) {
      hand.click(at(-50, -50));
      hand.click(selectedBy, control);
      hand.drag(heldBy, {heldBy.x, heldBy.y + at(0, 20).y});
      EXPECT_EQ(boxOf(front), Rect::between(at(30, 34), at(70, 70)));
      EXPECT_EQ(boxOf(back), drawn);
      ASSERT_TRUE(program.command(cmd::undo));
    }
}

// The top is a square of only 18 or 27 pixels on the plane, so corners, sides and handles crowd
// together. The extrusion goes 50 mm straight down and makes a post of it.
TEST_F(PickTool, APostIsMovedByTheRearCornerOfItsTop) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix plane = program.view().drawingPlane();
  for (const int pixels : {18, 27}) {
    const double side = pixels * hand.pixel();
    ASSERT_TRUE(program.command(cmd::rectangleTool));
    // The side is added before the mapping, so that it is measured along the axes of the plane and
    // not on the page.
    hand.drag(plane.map(at(-60, -20)),
              rounded(plane.map(RealPoint(at(-60, -20)) + RealPoint{side, side})));
    const document::NodeId face = program.document().selection().first();
    ASSERT_TRUE(program.command(cmd::pickTool));
    hand.key(VK_ESCAPE);
    ASSERT_TRUE(
        LogExtrude({program.document(), {program.document().handle(face)}},
                   Each<effects::Extrusion>::alike({.type = effects::Extrusion::Type::parallelBack,
                                                    .point = {0, at(0, -50).y}})));
    const auto boxOf = [&] {
      return program.document().version().box(*program.document().version().find(face));
    };
    const Rect before = boxOf();
    hand.click({before.left, before.bottom - at(0, 20).y});
    // On the page the top is a rhombus, and its rear corner is the highest point, above the middle
    // of its box. An unchanged height shows that the top was moved by it and not stretched.
    const Point rear = rounded(RealPoint{before.centre().x, double(before.top)});
    hand.drag(hand.beside(rear, 1, 1), hand.beside(at(70, 50), -2, 1));
    EXPECT_NEAR(boxOf().height(), before.height(), 2) << pixels;
    EXPECT_NEAR(boxOf().top, at(70, 50).y, 2) << pixels;
    hand.key(VK_ESCAPE);
  }
}

// First two overlapping discs are carried by the centre of the larger one, although the middle
// mark of the pair is close by. Then a ring with a body is carried by its centre, where it has no
// face of its own.
TEST_F(PickTool, RoundPartsAreHeldByTheirCentreBesideTheMiddleOfAllAndThroughAPipe) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  constexpr int mm = unitsPerMillimetre;
  const auto disc = [&](int size, Point centre) {
    const document::Recipe recipe(document::EllipseRecipe{size, size});
    const Matrix place = Matrix::translation(centre.x - size / 2, centre.y - size / 2);
    EXPECT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, recipe, place)));
    return document.selection().first();
  };
  const Point hole = at(60, 40), centre = at(-40, 0);
  disc(20 * mm, hole);
  // Each drag starts up to 2 pixels beside the centre and ends beside the centre of the other
  // disc. The part must lie there within 3 units all the same, so neither offset may remain.
  const auto expectLaid = [&](const std::vector<document::NodeId>& selected,
                              document::NodeId part) {
    ASSERT_TRUE(program.command(cmd::pickTool));
    for (const int missed : {-2, 0, 2}) {
      tools::selectOnly(document, selected);
      hand.drag(hand.beside(centre, missed, 0), hand.beside(hole, 1, -1));
      const RealPoint now = document.version().box(*document.version().find(part)).centre();
      EXPECT_LT(length(now - hole), 3) << missed;
      ASSERT_TRUE(program.command(cmd::undo));
    }
  };
  const document::NodeId head = disc(30 * mm, centre);
  // What sticks out draws the middle mark of both six pixels to the right.
  const document::NodeId nose = disc(10 * mm, hand.beside(at(-30, 0), 12, 0));
  expectLaid({head, nose}, head);

  tools::selectOnly(document, {head, nose});
  ASSERT_TRUE(LogObjectDelete(document));
  // Two discs of 30 and 20 mm about one centre combine into a ring, which the extrusion makes into
  // a pipe.
  tools::selectOnly(document, {disc(30 * mm, centre), disc(20 * mm, centre)});
  ASSERT_TRUE(program.command(cmd::combine));
  ASSERT_TRUE(LogLook(document, fills::alike(fills::Fill(colour::Colour::white()))));
  const document::NodeId pipe = document.selection().first();
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = at(20, 20)};
  ASSERT_TRUE(
      LogExtrude({document, {document.handle(pipe)}}, Each<effects::Extrusion>::alike(body)));
  expectLaid({}, pipe);
}

// The part is 5 mm wide with its centre at (-49.5, -39.5), which is where the hand takes it. Let
// go 6 pixels beside the line at -20, it is laid with its centre there, so its left side comes to
// -22.5.
TEST_F(PickTool, WhatIsHeldByItsCentreComesToLieWithThatOnAGuideline) {
  const document::NodeId part = draw(at(-52, -42), at(-47, -37));
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(Unlogged::edit(program.document(), [&](document::Draft& draft) {
    document::addGuideline(draft, {.angle = toAngle(90), .through = at(-20, 0)});
    return Result();
  }));
  hand.drag(at(-49.5, -39.5), hand.beside(at(-20, -39.5), 6, 0));
  const document::Version& version = program.document().version();
  EXPECT_EQ(version.box(*version.find(part)).left, at(-22.5, 0).x);
}

// The other part ends exactly where back begins, at x = 0. Two pixels to the left the hand is over
// that part, two to the right over back; in both cases the selected back is held by its side and
// laid against the side at 70.
TEST_F(PickTool, WhatIsSelectedIsHeldByASideThatTouchesAFilledPartInFront) {
  draw(at(-40, -10), at(0, 30));
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  for (const int missed : {-2, 2}) {
    hand.click(onBack);
    hand.drag(hand.beside(at(0, 5), missed, 0), hand.beside(at(70, 35), missed, 0));
    EXPECT_EQ(hand.boxOf(0).left, at(70, 0).x) << missed;
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

// The corner (0, 15) of the smaller part lies on the left side of the selected back. The press one
// pixel left of and above it is on neither face, and the corner counts more than the side.
TEST_F(PickTool, APartIsTakenByACornerThatTouchesASideOfWhatIsSelected) {
  draw(at(-20, 5), at(0, 15));
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  hand.click(onBack);
  hand.drag(hand.beside(at(0, 15), -1, 1), at(70, 50));
  EXPECT_EQ(hand.boxOf(0), drawn);
  EXPECT_EQ(Point(hand.boxOf(2).right, hand.boxOf(2).top), at(70, 50));
}

// The left side of back is taken 2 pixels inside and led to a pixel beyond the side at x = -40.
// The two sides must meet exactly, with the grid on as well as off.
TEST_F(PickTool, WhatIsHeldByASideComesToLieOnTheSideThatIsPointedAt) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  draw(at(-80, -40), at(-40, 60));
  for (const bool withGrid : {false, true}) {
    program.document().GetDocPrefs()->SetSnapToGrid(withGrid);
    hand.drag(hand.beside(at(0, 5), 2, 0), hand.beside(at(-40, 35), -1, 0));
    EXPECT_EQ(hand.boxOf(0).left, hand.boxOf(2).right) << withGrid;
    EXPECT_TRUE(program.command(cmd::undo));
  }

  // On a slanting plane the centre of a narrow part can be nearer than any point of its side.
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix plane = program.view().drawingPlane();
  const double width = 10 * hand.pixel() / unitsPerMillimetre;
  draw(plane.map(at(-100, -80)), plane.map(at(-100 + width, -40)));
  tools::selectOnly(program.document(), {});
  hand.drag(plane.map(at(-100, -60 - width)), at(-40, 35));
  EXPECT_NEAR(hand.boxOf(3).left, hand.boxOf(2).right, 2);
}

// Control keeps a drag to one axis of the plane. Hands that go 30 and 1 mm, or -10 and -3, along
// its two axes move the plate by 30 and -10 along the first and not at all along the second.
TEST_F(PickTool, WhatIsLedAlongAnAxisOnASlantingPlaneKeepsToTheGrid) {
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix plane = program.view().drawingPlane();
  const RealPoint before = hand.nodesOf(0).front();
  constexpr double mm = unitsPerMillimetre;
  for (const RealPoint hands : {RealPoint{30, 1}, {-10, -3}}) {
    const RealPoint way = plane.mapVector(hands * mm);
    hand.drag(at(20, 15), rounded(RealPoint(at(20, 15)) + way), control);
    const RealPoint gone = plane.inverted().mapVector(RealPoint(hand.nodesOf(0).front()) - before);
    EXPECT_NEAR(gone.x, hands.x * mm, 2);
    EXPECT_NEAR(gone.y, 0, 2);
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

TEST_F(PickTool, ACornerThatIsLedAlongTheSideOfAnotherPartKeepsToTheGrid) {
  program.document().GetDocPrefs()->SetXGridFreq(0.2);
  // On slanting planes, roundings leave them a little apart.
  const Point start = at(50, 0), end = at(90, 0);
  geometry::Path side;
  side.moveTo({start.x, start.y + 3});
  side.lineTo({end.x, end.y + 3});
  ASSERT_TRUE(tools::createCurve(program.view(), std::move(side)));
  ASSERT_TRUE(program.command(cmd::pickTool));
  hand.click(onBack);
  hand.drag(at(0, 0), at(60.8, 0.2), control);
  EXPECT_EQ(hand.boxOf(0).left, at(60, 0).x);
}

// carried() drags back by a given spot, notes its box and undoes the move. The boxes taken before
// anything lies at the target serve as the measure for the same drags afterwards.
TEST_F(PickTool, WhatIsHeldAmidItsFillOrASideKeepsToTheGridOverTheLinesOfOthers) {
  const auto carried = [&](Point held) {
    hand.drag(hand.beside(held, 1, 1), at(-40, 30));
    const Rect box = hand.boxOf(0);
    EXPECT_TRUE(program.command(cmd::undo));
    return box;
  };
  const Point onSide = at(10, 0);
  const std::array onGrid{carried(onBack), carried(onSide)};
  // The right side of this rectangle runs through the target (-40, 30), and the next one even has
  // a corner there. Neither may change where the parts come to lie.
  draw(at(-80, -40), at(-40, 60));
  EXPECT_EQ(carried(onBack), onGrid[0]);
  EXPECT_EQ(carried(onSide), onGrid[1]);
  draw(at(-80, 30), at(-40, 60));
  EXPECT_EQ(carried(onBack), onGrid[0]) << "over a corner";
}

TEST_F(PickTool, NoSpotAtWhichPartsAreHeldLiesOnALineBesideTheGrid) {
  program.document().GetDocPrefs()->SetXGridFreq(0.2);
  constexpr int mm = unitsPerMillimetre;
  const document::Recipe hole(document::EllipseRecipe{20 * mm, 20 * mm});
  ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, hole,
                                                           Matrix::translation(0, -30 * mm))));
  ASSERT_TRUE(Unlogged::edit(program.document(), [&](document::Draft& draft) {
    document::addGuideline(draft, {.angle = toAngle(90), .through = at(-40, 0)});
    return Result();
  }));
  draw(at(-90, -60), at(-60, 60));
  hand.drag(at(12, 7), at(-40, 7));
  EXPECT_EQ(hand.boxOf(0).left, at(-50, 0).x) << "amid its fill, over a guideline";
  // The place is on the rim of the hole, since 10 - 10 x 0.707 = 2.93. Moved by -62.93, its left
  // side goes to the nearest grid line, -65, instead of the rim being laid on the side at -60.
  hand.drag(at(2.93, -27.07), at(-60, -27.07));
  EXPECT_EQ(hand.boxOf(2).left, at(-65, 0).x) << "by its rim, over a side";
}

// The hole has its centre at (2, 10) and a radius of 5, so its rim crosses the left side of back
// at y = 10 + 4.58. This crossing is not on the grid; laying it there would push both parts off
// their whole millimetres.
TEST_F(PickTool, WhatIsHeldWhereItsOutlinesCrossStaysOnTheGrid) {
  constexpr int mm = unitsPerMillimetre;
  const document::Recipe hole(document::EllipseRecipe{10 * mm, 10 * mm});
  ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, hole,
                                                           Matrix::translation(-3 * mm, 5 * mm))));
  ASSERT_TRUE(program.command(cmd::pickTool));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  hand.drag(at(0, 14.58), at(-20, 24.58));
  EXPECT_EQ(hand.boxOf(0), Rect::between(at(-20, 10), at(20, 30)));
}

// The second panel is taken by its lower side, 8 mm from the corner, and led onto the upper side
// of the first, which lies at -60.4 + 20 = -40.4. Across, the height comes from that side; along
// it, the corner goes to the whole millimetre, -50.
TEST_F(PickTool, WhatIsLaidOnASideOnASlantingPlaneKeepsToTheGridAlongThat) {
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix plane = program.view().drawingPlane();
  constexpr int mm = unitsPerMillimetre;
  const document::Recipe panel(document::RectangleRecipe{30 * mm, 20 * mm});
  for (const Point corner : {at(-60, -60.4), at(-20, -80)})
    ASSERT_TRUE(tools::create(
        program.view(), tools::shapeOf(document::PathType::rectangle, panel,
                                       then(Matrix::translation(corner.x, corner.y), plane))));
  hand.key(VK_ESCAPE);
  const auto on = [&](double x, double y) { return rounded(plane.map(RealPoint{x, y} * mm)); };
  hand.drag(on(-12, -80), on(-42, -40.4));
  const RealPoint corner = plane.inverted().map(RealPoint(hand.nodesOf(3)[0]));
  EXPECT_NEAR(corner.x, -50 * mm, 2);
  EXPECT_NEAR(corner.y, -40.4 * mm, 2);
}

// The grid lines are 20 mm apart. The right side of back is pulled to 59 and goes to 60, although
// the height at which it is held, 10, is on no line.
TEST_F(PickTool, SidesAndGuidelinesComeOntoTheGridWhereverAlongThemTheyAreHeld) {
  program.document().GetDocPrefs()->SetXGridFreq(0.05);
  program.document().GetDocPrefs()->SetYGridFreq(0.05);
  hand.click(onBack);
  hand.drag(hand.beside(at(40, 10), 8, 0), hand.beside(at(59, 10), 8, 0));
  EXPECT_EQ(hand.boxOf(0), Rect::between(at(0, 0), at(60, 20)));

  ASSERT_TRUE(program.command(cmd::undo));
  constexpr int mm = unitsPerMillimetre;
  const document::Recipe next(document::RectangleRecipe{10 * mm, 50 * mm});
  const Point corner = at(59.7, -20);
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, next,
                                                   Matrix::translation(corner.x, corner.y))));
  hand.key(VK_ESCAPE);
  hand.click(onBack);
  // The pointer ends 1 pixel beside the side of the new part at 59.7. That is nearer than the grid
  // line at 60, so the part decides.
  hand.drag(hand.beside(at(40, 10), 8, 0), hand.beside(at(59.7, 10), 9, 0));
  EXPECT_EQ(hand.boxOf(0).right, corner.x) << "a part that is pointed at is nearer";

  ASSERT_TRUE(Unlogged::edit(program.document(), [&](document::Draft& draft) {
    document::addGuideline(draft, {.through = at(0, -40)});
    return Result();
  }));
  // Held at x = -50, which is no grid line either, the guideline is let go at -21 and goes to -20.
  hand.drag(at(-50, -40), at(-50, -21));
  EXPECT_TRUE(FindGuideline(program.document(),
                            {.kind = GUIDELINE::Kind::horizontal, .first = at(0, -20)}));
}

// The words stand at odd tenths of a millimetre, so the box around everything has no side on the
// grid. The move by 20 left and 10 up must still bring back to whole millimetres, wherever the
// selection is held.
TEST_F(PickTool, PartsStayOnTheGridWhenTheyAreMovedWithWordsAroundThem) {
  const Point corners[] = {at(-9.7, 5.3), at(74.4, 30.2), at(20.6, 55.9), at(20.6, -9.1)};
  for (const Point corner : corners) createArtisticText(program.document(), corner, "Lid");
  for (const Point held : {onBack, at(12, 0), at(60, 40)}) {
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    hand.drag(held, rounded(RealPoint(held) + at(-20, 10)));
    EXPECT_EQ(hand.boxOf(0), Rect::between(at(-20, 10), at(20, 30)));
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

// The plate is 15 by 11 mm, so its centre (-42.5, -34.5) and the middle of its upper side lie off
// the grid. The hand takes it half a millimetre beside them; laying those points on the grid would
// shift the plate by half a millimetre.
TEST_F(PickTool, WhatIsHeldNearItsCentreOrTheMiddleOfASideStaysOnTheGrid) {
  hand.key(VK_ESCAPE);
  const document::NodeId odd = draw(at(-50, -40), at(-35, -29));
  for (const Point held : {at(-43, -34), at(-43, -30)}) {
    for (const bool isSelected : {false, true}) {
      hand.click(at(-80, -80));
      if (isSelected) hand.click(held);
      hand.drag(held, rounded(RealPoint(held) + at(20, 10)));
      const Rect box = program.document().version().box(*program.document().version().find(odd));
      EXPECT_EQ(box, Rect::between(at(-30, -30), at(-15, -19))) << isSelected;
      ASSERT_TRUE(program.command(cmd::undo));
    }
  }
}

// Each shape is taken at a spot on its rim that is not on the 5 mm grid, and is moved by exactly
// 20 mm. Its box must move by the same amount, without the held spot being drawn to a grid line.
TEST_F(PickTool, HolesAndRoundOrTurnedPlatesThatAreHeldByTheirRimStayOnTheGrid) {
  hand.key(VK_ESCAPE);
  program.document().GetDocPrefs()->SetXGridFreq(0.2);
  constexpr int mm = unitsPerMillimetre;
  const document::Recipe hole(document::EllipseRecipe{9 * mm, 9 * mm});
  const document::Recipe plate(
      document::RectangleRecipe{30 * mm, 20 * mm, {3 * mm, 3 * mm, 3 * mm, 3 * mm}});
  const document::Recipe strut(document::RectangleRecipe{30 * mm, 20 * mm});
  struct Case {
    document::PathType type;
    document::Recipe shape;
    Point corner, held;
    double turn = 0;
  };
  // The hole is held at its rightmost point, 4.5 mm from a centre that lies on the grid; the plate
  // where its rounding of 3 mm ends; the strut 10 mm along a side that is turned by 45 degrees,
  // which is 7.07 each way.
  for (const Case& each :
       {Case{document::PathType::ellipse, hole, at(-54.5, -44.5), at(-45.5, -40)},
        Case{document::PathType::rectangle, plate, at(-60, -50), at(-57, -50)},
        Case{document::PathType::rectangle, strut, at(-60, -50), at(-52.93, -42.93), 45}}) {
    const Matrix place = then(Matrix::rotation(each.turn, RealPoint()),
                              Matrix::translation(each.corner.x, each.corner.y));
    ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(each.type, each.shape, place)));
    hand.key(VK_ESCAPE);
    const Rect before = hand.boxOf(2);
    hand.drag(each.held, rounded(RealPoint(each.held) + at(20, 0)));
    EXPECT_EQ(hand.boxOf(2), Matrix::translation(20 * mm, 0).mapBox(before));
    ASSERT_TRUE(program.command(cmd::undo));
    // The first undo takes back the move, the second the shape, so the next case is object 2
    // again.
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

// The box of the hole starts on the grid at (-55, -45), but its centre (-50.5, -40.5) does not lie
// on it. As it is held there, the centre is what goes from (-30.3, -20.2) to the grid point (-30,
// -20).
TEST_F(PickTool, AHoleThatIsHeldByItsCentreIsLaidOnTheGridWithThat) {
  hand.key(VK_ESCAPE);
  program.document().GetDocPrefs()->SetXGridFreq(0.2);
  constexpr int mm = unitsPerMillimetre;
  const document::Recipe hole(document::EllipseRecipe{9 * mm, 9 * mm});
  const Matrix place = Matrix::translation(-55 * mm, -45 * mm);
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, hole, place)));
  hand.drag(at(-50.5, -40.5), at(-30.3, -20.2));
  EXPECT_EQ(hand.boxOf(2).centre(), at(-30, -20));
}

// Both holes have their centres on whole millimetres, but a radius of 7.5 puts their outermost
// points between them.
TEST_F(PickTool, SeveralHolesThatAreHeldByTheRimOfOneStayOnTheGrid) {
  hand.key(VK_ESCAPE);
  constexpr int mm = unitsPerMillimetre;
  const document::Recipe hole(document::EllipseRecipe{15 * mm, 15 * mm});
  for (const double x : {-67.5, -48.5}) {
    const Point corner = at(x, -47.5);
    const Matrix place = Matrix::translation(corner.x, corner.y);
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, hole, place)));
  }
  // One spot is the rightmost point of the second hole, the other lies on its rim at 45 degrees,
  // 5.3 mm each way. The left side goes from -48.5 to -38.5, the full 10 mm.
  for (const Point held : {at(-33.5, -40), at(-35.7, -34.7)}) {
    hand.drag(at(-80, -60), at(-25, -20));
    hand.drag(held, rounded(RealPoint(held) + at(10, 0)));
    EXPECT_EQ(hand.boxOf(3).left, at(-38.5, 0).x);
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

// Control and shift draw circles about the point of the press. The pair is first moved by the
// centre of one hole, then that hole alone by the top of its rim; the shifts add up to (10, 15).
TEST_F(PickTool, HolesThatAreHeldByTheirRimsOrTheCentreOfOneStayOnTheGrid) {
  for (const double x : {-60, -45}) {
    ASSERT_TRUE(program.command(cmd::ellipseTool));
    hand.drag(at(x, -40), at(x + 4.5, -40), {.control = true, .shift = true});
  }
  ASSERT_TRUE(program.command(cmd::pickTool));
  hand.drag(at(-80, -60), at(-30, -20));
  const RealPoint before = hand.boxOf(2).centre();
  hand.drag(at(-60, -40), at(-50, -30));
  EXPECT_EQ(rounded(RealPoint(hand.boxOf(2).centre()) - before), at(10, 10));
  hand.click(at(-80, -60));
  hand.drag(at(-50, -25.5), at(-50, -20.5));
  EXPECT_EQ(rounded(RealPoint(hand.boxOf(2).centre()) - before), at(10, 15));
}

// The circle has its centre at (-60, 14) and a radius of 12, so its top is at (-60, 26). Let go 1
// mm beside that, the corner of back is laid on the top itself.
TEST_F(PickTool, WhatIsMovedLevelLandsOnTheTopOfACircleAndNotWhereItsWayTouchesThat) {
  ASSERT_TRUE(program.command(cmd::ellipseTool));
  hand.drag(at(-72, 2), at(-48, 26));
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::pickTool));
  hand.drag(at(0, 20), at(-59, 26));
  EXPECT_EQ(hand.boxOf(0), Rect::between(at(-60, 6), at(-20, 26)));
  ASSERT_TRUE(program.command(cmd::undo));
  // With control the corner stays at height 20, where its way crosses the circle at about -49.6.
  // The hand, however, points at the outermost point (-48, 14), and its x is what counts.
  hand.drag(at(0, 20), at(-48, 14), control);
  EXPECT_EQ(hand.boxOf(0), Rect::between(at(-48, 0), at(-8, 20)));
}

// After the program has been left, the first click on empty ground only brings it back and keeps
// the selection. The same click once more clears it.
TEST_F(PickTool, TheClickThatFetchesTheProgramDoesNoMore) {
  hand.click(onBack);
  test_input::leaveProgram();
  hand.click(at(-50, -50));
  EXPECT_THAT(selected(), ElementsAre(back));
  hand.click(at(-50, -50));
  EXPECT_THAT(selected(), ElementsAre());
}

// The text is set to 40 points and then pulled to twice its size. While the button is still down,
// the status bar has to show 80 points and the fields for the scale about 2.
TEST_F(PickTool, AStretchedTextTellsItsPlaceAndItsSize) {
  WVGDoc& document = program.document();
  const WNodeHandle text = createArtisticText(document, at(-80, -50), "Hub cap");
  TXT_SetAttributes size;
  for (text::Type& type : size.character.types) type.size = text::fromPoints(40);
  size.set = text::Fields::ofAllScripts(text::Field::size);
  textOf(text)->SelectAll();
  ASSERT_TRUE(textOf(text)->ApplyAttributes(size));
  document.TreeMgr()->SelectNode(text);
  const Rect box = document.version().box(*document.version().find(text.GetStaticID()));
  const Point corner{box.right, box.top};
  // This point lies twice the width and twice the height away from the lower left corner, which
  // stays in place.
  const Point twice{2 * box.right - box.left, 2 * box.top - box.bottom};
  hand.hold(hand.beside(corner, 6, 6), twice, control);
  EXPECT_THAT(StatusGetCategoryText(StatusPane::details),
              testing::MatchesRegex(R"(Text at \(-8.*; -4.*\), 80 pt)"));
  for (const framework::Field& scale : program.frame().fieldsOf(cmd::objectScale))
    EXPECT_NEAR(std::get<framework::NumberField>(scale).value().value_or(0), 2, 0.05);
  hand.release(twice, control);
}
