// Lines and parts that are led along axes, onto the grid and to corners.

#include <numbers>

#include "document/EffectGroups.h"
#include "document/MeasuringGround.h"
#include "document/operations/Objects.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Subpaths.h"
#include "module/technical/PlaneTransforms.h"
#include "names/commands.h"
#include "src/technical/TechnicalDrawing.h"
#include "tools/base/Pointing.h"
#include "tools/base/SelectionBox.h"
#include "tools/base/StateMachine.h"
#include "tools/extrude/ExtrudeTool.h"

// The panel lies on the xz plane while the xy plane is in use, so its steps have to be counted on
// its own plane: 30 mm deep and pulled by 5, it must measure 35.
TEST_F(Technical, WhatLiesOnAnotherPlaneThanTheOneInUseIsStretchedByWholeStepsOfTheGrid) {
  program.document().GetDocPrefs()->SetSnapToGrid(true);
  use("Dimetric");
  const document::Version& version = program.document().version();
  const Matrix top = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  const document::Recipe panel(document::RectangleRecipe{20 * mm, 30 * mm});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, panel, top)));
  const document::NodeId made = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::planeXY));
  ASSERT_TRUE(program.command(cmd::pickTool));
  // The mapped unit vector keeps the foreshortening of the plane, so multiples of it are
  // millimetres on the panel. Dividing by its length gives a shift of 8 on the page, whatever the
  // projection.
  const RealPoint back = top.mapVector({0, 1}), out = back * (8 / length(back));
  // Grabs the middle of the far edge, (10, 30) on a panel of 20 by 30, from a little outside.
  const Point handle = hand.beside(rounded(top.map(at(10, 30))), out.x, out.y);
  hand.drag(handle, rounded(RealPoint(handle) + back * (5.0 * mm)));
  // Sizes are read on the panel's plane; measured on the one in use, its depth would be another
  // number.
  const document::MeasuringGround ground =
      document::MeasuringGround::of(version, {made}, EDrawingPlane::xz);
  EXPECT_NEAR(ground.sizeOf(version, {made}).y, 35 * mm, 2);
}

TEST_F(Technical, ABlockThatIsDraggedByItsTopStaysOnTheGridOnWhichItStands) {
  hand.snapToMillimetres();
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix ground = program.view().drawingPlane();
  const document::Recipe base(document::RectangleRecipe{20 * mm, 16 * mm});
  // With 12.5 mm the top is half a millimetre off the steps while the foot stands on them.
  // Snapping the top itself would therefore shift the block by an uneven way.
  const int height = 12 * mm + mm / 2;
  const document::NodeId top =
      standing(document::PathType::rectangle, base, {}, height).GetStaticID();
  ASSERT_TRUE(program.command(cmd::pickTool));
  const document::Version& version = program.document().version();
  // Looks the node up at each call, so it tells the place after a drag as well as after undo.
  const auto corner = [&] { return RealPoint(version.find(top)->transformation.map(Point())); };
  const RealPoint before = corner();
  // A corner, the middle of the right side and a place on the lower edge: wherever the top is
  // held, the way has to be the same 10 and 5 mm.
  for (const Point held : {at(0, 0), at(20, 8), at(7, 0)}) {
    hand.key(VK_ESCAPE);
    const Point from = rounded(before + ground.mapVector(held));
    hand.drag(from, rounded(RealPoint(from) + ground.mapVector(at(10, 5))));
    // The inverse matrix turns the way on the page into one on the ground, where it can be
    // compared with the millimetres of the drag.
    const RealPoint gone = ground.inverted().mapVector(corner() - before);
    EXPECT_NEAR(gone.x, 10 * mm, 5);
    EXPECT_NEAR(gone.y, 5 * mm, 5);
    // Puts the block back, as the next round starts from the same "before".
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

TEST_F(Technical, ABlockIsLaidOnTheCornerThatIsPointedAtAndNotBesideThatOnTheGrid) {
  WPrefsDoc& preferences = *program.document().GetDocPrefs();
  preferences.SetXGridFreq(0.2);
  preferences.SetYGridFreq(0.2);
  preferences.SetSnapToGrid(true);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-110, -90), at(70, 90)));
  const document::Version& version = program.document().version();
  const Matrix front = version.data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const document::Recipe base(document::RectangleRecipe{60 * mm, 40 * mm});
  standing(document::PathType::rectangle, base, {}, 10 * mm);
  // The base is 10 mm high, so the corner of its top is found on the front plane, 10 mm above the
  // origin.
  const RealPoint corner = front.map(RealPoint{0, 10.0 * mm});
  // Its top lies on the grid, and its foot beside that.
  const document::Recipe block(document::RectangleRecipe{20 * mm, 20 * mm});
  const document::NodeId top =
      standing(document::PathType::rectangle, block, at(-59, -1), 16 * mm).GetStaticID();
  // The node that is followed is the top face, so its foot is reckoned from there, 16 mm down on
  // the front plane. The block is dragged by this place.
  const auto foot = [&] {
    return version.find(top)->transformation.map(RealPoint()) -
           front.mapVector(RealPoint{0, 16.0 * mm});
  };
  ASSERT_TRUE(program.command(cmd::pickTool));
  // Nine drops, with the pointer -2, 0 or 2 beside the corner either way, so that a near miss has
  // to lead to the corner, too.
  for (int right = -2; right <= 2; right += 2) {
    for (int up = -2; up <= 2; up += 2) {
      hand.key(VK_ESCAPE);
      hand.drag(rounded(foot()), hand.beside(rounded(corner), right, up));
      // The limit is a hundredth of a millimetre, which tells the corner itself from a grid
      // crossing close by.
      EXPECT_LT(length(foot() - corner), 0.01 * mm) << right << " " << up;
      ASSERT_TRUE(program.command(cmd::undo));
    }
  }
}

TEST_F(Technical, APartIsPulledToTheCornerThatIsPointedAtAndNotBesideThatOnTheGrid) {
  WVGDoc& document = program.document();
  hand.snapToMillimetres();
  ASSERT_TRUE(program.command(cmd::planeXY));
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-30, -40), at(60, 50)));
  const Matrix front = document.version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  // The shift comes before the front matrix, so "bottom" is counted in millimetres on the front
  // plane and not on the page. The width is a double to allow for places beside the grid.
  const auto draw = [&](double width, int bottom) {
    const document::Recipe shape(document::RectangleRecipe{int(width * mm), 10 * mm});
    return filled(document::PathType::rectangle, shape,
                  then(Matrix::translation(0, bottom * mm), front))
        .GetStaticID();
  };
  // This one only offers its lower right corner, at (30.4, 20). The part below it is 20 wide and
  // 10 high, so the corner lies both beyond and above what is pulled.
  draw(30.4, 20);
  const document::NodeId part = draw(20, 0);
  ASSERT_TRUE(program.command(cmd::pickTool));
  // Asks the selection frame where it shows its right handle instead of reckoning that here; the
  // part drawn last has to be selected for this.
  tools::SelectionBox frame(program.view(), tools::SelectionBox::Use::measuring);
  const Point handle = rounded(frame.current().shownAt(tools::Handle::right)),
              corner = front.map(at(30.4, 20));
  for (int right = -2; right <= 2; right += 2) {
    for (int up = -2; up <= 2; up += 2) {
      hand.drag(handle, hand.beside(corner, right, up));
      const document::MeasuringGround ground(
          document.version().data().drawingProfile.planeOf(EDrawingPlane::xy));
      // Stopping at a whole millimetre of the grid would give 30 and not 30.4. Only the width is
      // looked at, since the right handle pulls sideways.
      EXPECT_NEAR(ground.sizeOf(document.version(), {part}).x, 30.4 * mm, 5) << right << up;
      ASSERT_TRUE(program.command(cmd::undo));
    }
  }
}

// The drawer's face stays on the front plane and is pulled 20 mm towards the viewer. The plane in
// use changes from round to round, but the result may not.
TEST_F(Technical, ADrawerIsPulledOutByWholeStepsOfTheGridWhicheverPlaneIsInUse) {
  WVGDoc& document = program.document();
  useGridInDimetricProjection();
  const CDrawingProfile& profile = document.version().data().drawingProfile;
  const document::Recipe shape(document::RectangleRecipe{26 * mm, 9 * mm});
  const Matrix front = profile.matrixOf(EDrawingPlane::xy);
  const document::NodeId drawer = filled(document::PathType::rectangle, shape,
                                         then(Matrix::translation(-10 * mm, 7 * mm), front))
                                      .GetStaticID();
  const auto corner = [&] {
    return document.version().find(drawer)->transformation.map(RealPoint());
  };
  // The way to the viewer is foreshortened like the projection, so 20 mm of it is the place where
  // the corner has to be seen.
  const RealPoint before = corner(), wanted = profile.wayToViewer() * (20.0 * mm);
  for (const UINT inUse : {cmd::planeXY, cmd::planeXZ, cmd::planeZY}) {
    ASSERT_TRUE(program.command(inUse) && program.command(cmd::pickTool));
    hand.hold(rounded(before), rounded(before + wanted * 0.5));
    // Z goes down in the middle of the drag, after half the way, and is let go after the button.
    // Thus the drop itself still happens on the axis.
    test_input::hold(program.view(), 'Z', true);
    hand.move(rounded(before + wanted));
    hand.release(rounded(before + wanted));
    test_input::hold(program.view(), 'Z', false);
    // Adds up both errors, along the axis and across it, in one length.
    EXPECT_LT(length(corner() - before - wanted), 5) << inUse;
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

// What comes first in the list of shown objects is covered by what comes later. A copy that leads
// away from the viewer therefore has to come first and the post last, and the other way round when
// it leads towards the viewer.
TEST_F(Technical, CopiesThatLeadAwayFromTheViewerDontCoverTheirOriginals) {
  using enum technical::MoveAxis;
  struct Case {
    technical::MoveAxis axis;
    int way;
    bool isBehind;
  };
  WVGDoc& document = program.document();
  for (const char* const profile : {"Isometric", "Cabinet"})
    // The last one comes where nothing of the original is seen.
    for (const auto& [axis, way, isBehind] : {Case{z, 8, true},
                                              {z, -8, false},
                                              {x, -8, true},
                                              {x, 8, false},
                                              {y, 8, false},
                                              {y, -8, true},
                                              {z, 200, false}}) {
      SCOPED_TRACE(testing::Message() << profile << int(axis) << " " << way);
      use(profile);
      ASSERT_TRUE(program.command(cmd::planeXZ));
      const document::NodeId post = block({}, 0, at(20, 15), 40);
      // Gives the direction of the axis on the page together with the plane that the move is to be
      // made on. Both are handed on, so that they fit each other.
      const auto along = technical::along(document, EDrawingPlane::xz, axis);
      ASSERT_TRUE(
          technical::moveExactly(document, rounded(along.unit * double(way * mm)), 2, along.plane));
      const document::Version& version = document.version();
      // After the move the selection holds a copy, and no longer the post.
      const document::NodeId last = document.selection().first();
      const auto shown = hand.objects();
      // A body is shown in several pieces, so each piece is traced back to the shape that it
      // belongs to before the order is compared.
      const auto ownerOf = [&](const document::Node* piece) {
        return shapeOfBody(version, piece->id);
      };
      EXPECT_EQ(ownerOf(shown.front()), isBehind ? last : post);
      EXPECT_EQ(ownerOf(shown.back()), isBehind ? post : last);
      // The next case draws its post at the same place, and the list of objects must then hold
      // nothing else.
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
    }
}

TEST_F(Technical, PartsBesideTheGridAreLaidOnTheCornerThatIsPointedAtAndMadeAsDeep) {
  WVGDoc& document = program.document();
  useGridInDimetricProjection();
  const Matrix front = document.version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  // Minus leads away from the viewer, and 30.5 mm falls between two whole steps. A depth that
  // snapped to the grid would miss this by half a millimetre.
  const RealPoint back = document.version().data().drawingProfile.wayToViewer() * (-30.5 * mm);
  const document::Recipe shape(document::RectangleRecipe{20 * mm, 18 * mm});
  const RealPoint corner = front.map(RealPoint(at(20, 18)));
  // Stands at 20 to 40 mm, right beside the part at 0 to 20, so both share the corner (20, 18).
  // Made 30.5 mm deep, it shows the place to which the part has to be pulled.
  filled(document::PathType::rectangle, shape, then(Matrix::translation(20 * mm, 0), front));
  ASSERT_TRUE(LogExtrude(
      document, Each<effects::Extrusion>::alike(
                    {.type = effects::Extrusion::Type::parallelBack, .point = rounded(back)})));
  const document::NodeId part = filled(document::PathType::rectangle, shape, front).GetStaticID();
  // A square of one millimetre that begins at (-20, -15); its origin is what gets dragged to the
  // shared corner.
  const document::NodeId handle =
      filled(document::PathType::rectangle, document::Recipe(document::RectangleRecipe{mm, mm}),
             then(Matrix::translation(-20 * mm, -15 * mm), front))
          .GetStaticID();
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const auto placeOf = [&] {
    return document.version().find(handle)->transformation.map(RealPoint());
  };
  for (int right = -2; right <= 2; right += 2) {
    for (int up = -2; up <= 2; up += 2) {
      SCOPED_TRACE(testing::Message() << right << " " << up);
      ASSERT_TRUE(program.command(cmd::pickTool));
      // Either half of the round works on another object, so the selection is set outright and not
      // left to what undo restores.
      tools::selectOnly(document, {handle});
      hand.drag(rounded(placeOf()), hand.beside(rounded(corner), right, up));
      EXPECT_LT(length(placeOf() - corner), 0.01 * mm);
      ASSERT_TRUE(program.command(cmd::undo));

      tools::selectOnly(document, {part});
      ASSERT_TRUE(program.command(cmd::extrudeTool));
      // These settings outlive the tool's drag. They are set after the tool is chosen and put back
      // right after the drag, or later extrusions would be made with them.
      tools::newExtrusion().type = effects::Extrusion::Type::parallelBack;
      hand.drag(rounded(corner), hand.beside(rounded(corner + back), right, up));
      tools::newExtrusion() = {};
      // Nothing is returned when the part was not extruded, so this is asked for before the depth
      // is read.
      const auto body = effects::extrusionOf(document.version(), *document.version().find(part));
      ASSERT_TRUE(body);
      EXPECT_LT(length(RealPoint(body->point) - back), 0.01 * mm);
      ASSERT_TRUE(program.command(cmd::undo));
    }
  }
}

TEST_F(Technical, APartIsLaidOnTheFrontCornerOfABlockAndNotOnTheMiddleOfItsOutline) {
  lookWithoutGrid(at(-60, -60), at(90, 90));
  const CDrawingProfile& profile = program.document().version().data().drawingProfile;
  const Matrix top = profile.matrixOf(EDrawingPlane::xz);
  // A way and not a place: mapVector leaves out the origin of the plane, so it can be added to any
  // point of the top.
  const RealPoint height = profile.matrixOf(EDrawingPlane::xy).mapVector(RealPoint{0, 29.0 * mm});
  // The sides are almost alike, 53 and 55. Where both axes are equally steep, the front corner is
  // seen at 53 of 108 parts of the width, very near the middle at 54, and could be mistaken for
  // it.
  const document::Recipe shape(document::RectangleRecipe{53 * mm, 55 * mm});
  filled(document::PathType::rectangle, shape, top);
  pullUp(rounded(height));
  const RealPoint corner = top.map(RealPoint{53.0 * mm, 0}) + height;
  const Point start = at(-50, -30);
  // Here the shift comes after the plane's matrix, unlike in the tests above, so start is a place
  // on the page. It is the plate's origin and the point by which it is dragged.
  const document::NodeId plate =
      filled(document::PathType::rectangle, shape, then(top, Matrix::translation(start.x, start.y)))
          .GetStaticID();
  ASSERT_TRUE(program.command(cmd::pickTool));
  for (int right = -2; right <= 2; right += 2) {
    for (int up = -2; up <= 2; up += 2) {
      hand.key(VK_ESCAPE);
      hand.drag(start, hand.beside(rounded(corner), right, up));
      const document::Node& laid = *program.document().version().find(plate);
      EXPECT_LT(length(laid.transformation.map(RealPoint()) - corner), 0.01 * mm)
          << right << " " << up;
      ASSERT_TRUE(program.command(cmd::undo));
    }
  }
}

TEST_F(Technical, LettersKeepAMovedPointToAnAxis) {
  const auto toolInUse = [] { return SMGetActiveStateMachine()->GetBaseState()->GetCommandID(); };
  // Holds the letter down over the second click, with the repeats that a keyboard sends, and
  // returns the way from the first node to the second.
  const auto drawLine = [&](int letter, Point to) {
    EXPECT_TRUE(program.command(cmd::freehandTool));
    hand.click({0, 0});
    test_input::hold(program.view(), letter, true);
    hand.click(to);
    test_input::repeat(program.view(), letter);
    test_input::hold(program.view(), letter, false);
    // So some systems tell of a key that is still held.
    test_input::hold(program.view(), letter, true);
    test_input::hold(program.view(), letter, false);
    EXPECT_EQ(toolInUse(), cmd::freehandTool) << "who lets go late means no command";
    const std::vector<Point> ends = hand.nodesOf(hand.objects().size() - 1);
    // The newest line is the last object, so earlier lines may stay in the drawing.
    return RealPoint(ends[1]) - ends[0];
  };
  // The usual axes are 30 degrees off the horizontal, and upright.
  const RealPoint x = drawLine('X', {40 * mm, -10 * mm});
  EXPECT_NEAR(x.y / x.x, -std::tan(std::numbers::pi / 6), 0.001);
  EXPECT_NEAR(drawLine('Y', {5 * mm, 40 * mm}).x, 0, 2);
  const RealPoint z = drawLine('Z', {-30 * mm, -10 * mm});
  EXPECT_NEAR(z.y / z.x, std::tan(std::numbers::pi / 6), 0.001);
  // With no line begun, the same letter chooses a tool. That is why the letters held above must
  // not count as commands, even when they are let go late.
  hand.key('X');
  EXPECT_EQ(toolInUse(), cmd::eraserTool);
}

TEST_F(Technical, TheHandDrawsAStraightLineWhileItIsKeptToAnAxis) {
  // Starts as a free stroke and presses X on the way. Either the key stays down until the button
  // is released, or it is let go before the last stretch.
  const auto draw = [&](bool isKeptToTheEnd) {
    EXPECT_TRUE(program.command(cmd::freehandTool));
    hand.hold({}, at(10, 20));
    test_input::hold(program.view(), 'X', true);
    hand.move(at(30, 5));
    // Looks while the button is still held, so the straight line has to be shown at once and not
    // just when it is finished.
    EXPECT_TRUE(hand.seesInk(inSpace(15, 0, 0)));
    if (!isKeptToTheEnd) test_input::hold(program.view(), 'X', false);
    hand.move(at(40, -10));
    hand.release(at(40, -10));
    test_input::hold(program.view(), 'X', false);
    return hand.nodesOf(hand.objects().size() - 1);
  };
  const std::vector<Point> line = draw(true);
  // The bend by way of (10, 20) from before the key was pressed has to be gone: two nodes are
  // left.
  ASSERT_EQ(line.size(), 2u);
  const RealPoint way = RealPoint(line[1]) - line[0];
  EXPECT_NEAR(way.y / way.x, -std::tan(std::numbers::pi / 6), 0.001);
  program.document().TreeMgr()->ClearSel();
  EXPECT_GT(draw(false).size(), 2u) << "what the hand has drawn is still there";
}

TEST_F(Technical, ACornerBesideAnAxisThatLeavesThePlaneTellsNoHeight) {
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(20, -10), at(60, 40));
  // The offset is uneven, 2 to the right and 4 up, so the height of the pointer can be told from
  // that of the corner.
  const Point besideCorner = hand.beside(at(20, 40), 2, 4);
  // Undo at the end leaves just the rectangle, so the second plane meets the same drawing as the
  // first.
  const auto drawUp = [&](UINT plane) {
    EXPECT_TRUE(program.command(plane));
    EXPECT_TRUE(program.command(cmd::freehandTool));
    hand.click({0, 0});
    test_input::hold(program.view(), 'Y', true);
    hand.click(besideCorner);
    test_input::hold(program.view(), 'Y', false);
    const double end = hand.boxOf(hand.objects().size() - 1).top;
    EXPECT_TRUE(program.command(cmd::undo));
    return end / mm;
  };
  const double pixel = program.view().zoom().pixelsInDrawing(1) / mm;
  // On the front plane Y lies in the plane, and the corner at (20, 40) is followed back along the
  // x axis. That rises by 20 * tan 30, about 11.5, so the line ends at 51.5.
  EXPECT_NEAR(drawUp(cmd::planeXY), 40 + 20 * std::tan(std::numbers::pi / 6), pixel);
  // Y leaves the ground plane, so the corner says nothing about a height and the line ends level
  // with the pointer.
  EXPECT_NEAR(drawUp(cmd::planeXZ), double(besideCorner.y) / mm, pixel);
}

TEST_F(Technical, TheDirectionAndTheLengthOfALineAreThoseThatItHasWhenTheirKeyIsPressed) {
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(40, -20), at(60, 60));
  const std::int32_t edge = hand.nodesOf(0)[0].x;
  for (const UINT tool : {cmd::freehandTool, cmd::bezierTool}) {
    // Presses the key twice, at "first" and at "again", with a move to the end after each. What is
    // kept has to be from the second press, which stays held over the click.
    const auto draw = [&](int letter, Point first, Point again, Point end) {
      EXPECT_TRUE(program.command(tool));
      hand.click({0, 0});
      for (const Point way : {first, again}) {
        hand.move(way);
        test_input::hold(program.view(), letter, true);
        hand.move(end);
        // Only the first press is let go here; the second one has to last until the line is
        // finished.
        if (way == first) test_input::hold(program.view(), letter, false);
      }
      hand.click(end);
      test_input::hold(program.view(), letter, false);
      hand.key(VK_RETURN);
      const std::vector<Point> line = hand.nodesOf(hand.objects().size() - 1);
      // Takes the line away again, so that object 0 stays the rectangle and no old line draws the
      // next one to itself.
      EXPECT_TRUE(program.command(cmd::deleteSelection));
      return RealPoint(line[1]) - line[0];
    };
    // It ends on the edge that is pointed at.
    const RealPoint slope = draw('D', at(10, 30), at(30, 10), at(40, 15));
    EXPECT_NEAR(slope.x, edge, hand.pixel());
    EXPECT_NEAR(slope.y / slope.x, 1 / 3.0, 0.02);
    // The length is that of (20, 0), not the 30 mm of the first press, although the pointer ends
    // 30 mm up.
    EXPECT_NEAR(length(draw('C', at(30, 0), at(20, 0), at(0, 30))), 20 * mm, 2 * hand.pixel());
  }
}

TEST_F(Technical, AFaceDrawnWithLinesAlongTheAxesIsClosedWhereItBegan) {
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  const auto seen = [&](double x, double y) { return rounded(front.mapVector({x * mm, y * mm})); };
  const Point start = seen(0, 0);
  // The third side ends level with the first corner, however far below its end this lies.
  const Point missed = hand.beside(start, 2, 2);
  // The corners should come out at (0, 0), (40, 0), (40, 20) and (0, 20). Both last sides point at
  // the start: the third takes from it how far to go along X, the fourth closes the face.
  const std::pair<int, Point> sides[] = {
      {'X', seen(40, 0)}, {'Y', seen(40, 20)}, {'X', missed}, {'Y', missed}};
  for (const UINT tool : {cmd::freehandTool, cmd::bezierTool}) {
    ASSERT_TRUE(program.command(tool));
    hand.click(start);
    for (const auto& [letter, end] : sides) {
      test_input::hold(program.view(), letter, true);
      // The last two ends are equal in value, so the last side is known by its address. This needs
      // the loop to bind by reference. The freehand tool goes on with a double click, the other
      // with a plain one.
      const bool goesOn = tool == cmd::freehandTool && &end != &std::end(sides)[-1].second;
      goesOn ? hand.doubleClick(end) : hand.click(end);
      test_input::hold(program.view(), letter, false);
    }
    ASSERT_EQ(hand.objects().size(), 1u);
    const std::vector<Point> corners = hand.nodesOf(0);
    // Four and not five: the end of the last side is no node of its own but the first corner
    // again.
    ASSERT_EQ(corners.size(), 4u);
    EXPECT_FALSE(geometry::hasOpenSubpath(*last()->path));
    EXPECT_NEAR(corners[0].x, corners[3].x, 2);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::deleteSelection));
  }
}

TEST_F(Technical, LinesAlongAnAxisEndOnTheEdgeThatIsPointedAt) {
  // Draws from the origin and returns just x, which is enough since the edge is upright. Either Z
  // is held or Control keeps to whole steps; both lead along the same slope here.
  const auto endOfLine = [&](UINT tool, double height, bool keepsToSteps) {
    EXPECT_TRUE(program.command(tool));
    hand.click({0, 0});
    if (!keepsToSteps) test_input::hold(program.view(), 'Z', true);
    hand.click(at(40, height), {.control = keepsToSteps});
    test_input::hold(program.view(), 'Z', false);
    const Point end = hand.nodesOf(hand.objects().size() - 1)[1];
    EXPECT_TRUE(program.command(cmd::deleteSelection));
    return end.x;
  };
  // The line meets the edge far below its end, and a little below it.
  for (const double top : {48.0, 24.0}) {
    ASSERT_TRUE(program.command(cmd::rectangleTool));
    hand.drag({40 * mm, 0}, at(60, top));
    const std::int32_t edge = hand.nodesOf(hand.objects().size() - 1)[0].x;
    for (const double beside : {-2.0, 0.0, 0.5, 2.0}) {
      // The line meets the edge at 40 * tan 30, about 23.1 mm. The pointer is shifted up or down
      // from there; with a top at 24, the shift of 2 puts it above the corner, and the end still
      // has to be on the edge.
      const double height = 40 * std::tan(std::numbers::pi / 6) + beside;
      for (const UINT tool : {cmd::freehandTool, cmd::connectorTool}) {
        EXPECT_NEAR(endOfLine(tool, height, false), edge, 2) << top << ' ' << beside;
        EXPECT_NEAR(endOfLine(tool, height, true), edge, 2) << "whole steps lead there, too";
      }
    }
    // Both heights use the same place, so the old rectangle has to go before the next one is
    // drawn.
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(program.command(cmd::deleteSelection));
  }
}

TEST_F(Technical, LinesAndPartsLedAlongAnAxisEndLevelWithTheCornerThatIsPointedAt) {
  ASSERT_TRUE(program.command(cmd::planeXY));
  // This plane keeps its upright axis upright on the page, so being level with the corner along X
  // means having the same x there. The checks below rest on this.
  const Matrix front =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const auto seen = [&](double x, double y) { return rounded(front.mapVector({x * mm, y * mm})); };
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(seen(0, 20), seen(60, 0));
  const Point corner = hand.nodesOf(0)[3];
  // Whole steps lead there, too.
  for (const bool keepsToSteps : {false, true}) {
    ASSERT_TRUE(program.command(cmd::freehandTool));
    // Begins 4 mm below the base line, so the line runs past the corner and cannot just snap to
    // it.
    hand.click(seen(-20, -4));
    if (!keepsToSteps) test_input::hold(program.view(), 'X', true);
    hand.click(corner, {.control = keepsToSteps});
    test_input::hold(program.view(), 'X', false);
    const Point end = hand.nodesOf(hand.objects().size() - 1)[1];
    EXPECT_NEAR(end.x, corner.x, 3) << keepsToSteps;
    ASSERT_TRUE(program.command(cmd::deleteSelection));
  }
  // So do parts that are moved, also when the corner lies far beside their way.
  for (const int below : {4, 18}) {
    ASSERT_TRUE(program.command(cmd::rectangleTool));
    hand.drag(seen(-60, -below), seen(-50, -below - 10));
    ASSERT_TRUE(program.command(cmd::pickTool));
    // The part is held by one of its own nodes and led with Control. This node has to stop level
    // with the corner, while the part stays on its way below.
    hand.drag(hand.nodesOf(1)[1], corner, {.control = true});
    EXPECT_NEAR(hand.nodesOf(1)[1].x, corner.x, 3) << below;
    ASSERT_TRUE(program.command(cmd::deleteSelection));
  }
}

TEST_F(Technical, LinesAlongAnAxisDontEndOnEdgesThatLeaveThePlaneInUse) {
  const Matrix front =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  // Lies on the ground and has its corner at the origin, where its edges leave the front plane on
  // which the lines are drawn.
  drawSide(EDrawingPlane::xz, {}, 60, 20);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // The line begins 4 mm above the corner in the first round and 4 mm below it in the second. It
  // has to end level with the corner, at x = 0, rather than where it crosses an edge of the
  // ground.
  for (const double below : {-4, 4}) {
    ASSERT_TRUE(program.command(cmd::freehandTool));
    hand.click(front.map(at(-20, -below)));
    test_input::hold(program.view(), 'X', true);
    hand.click({0, 0});
    test_input::hold(program.view(), 'X', false);
    EXPECT_NEAR(hand.nodesOf(1)[1].x, 0, 3) << below;
    ASSERT_TRUE(program.command(cmd::deleteSelection));
  }
}

TEST_F(Technical, LinesAlongAnAxisEndOnTheRimOfACircleThatIsPointedAt) {
  ASSERT_TRUE(program.command(cmd::planeXZ));
  ASSERT_TRUE(program.command(cmd::ellipseTool));
  hand.drag({0, 0}, at(50, 0), {.control = true});
  const Rect rim = program.document().GetSelectionInfo().facts().box;
  // The height of the upper rim at x, from the box alone: the distance from the centre is brought
  // to -1 to 1 and put into the equation of an ellipse. This needs its axes to lie along the page.
  // A quarter of the width aside gives 0.5, and so 0.87 of half the height.
  const auto heightAt = [&](double x) {
    const double aside = (x - rim.centre().x) / rim.width() * 2;
    return rim.centre().y + std::sqrt(1 - aside * aside) * rim.height() / 2;
  };
  for (const double aside : {0.25, 0.45}) {
    const double x = rim.centre().x + aside * rim.width();
    ASSERT_TRUE(program.command(cmd::freehandTool));
    // Begins below the whole circle, so the line crosses the lower rim before it gets to the upper
    // one that is pointed at.
    hand.click(rounded({x, -60.0 * mm}));
    test_input::hold(program.view(), 'Y', true);
    // Points half a millimetre to the left of the line, at the height that belongs to x.
    hand.click(rounded({x - 0.5 * mm, heightAt(x)}));
    test_input::hold(program.view(), 'Y', false);
    const Point end = hand.nodesOf(hand.objects().size() - 1)[1];
    // The height is asked for at the x where the line really ended, so a small shift to the side
    // does not count as an error.
    EXPECT_NEAR(end.y, heightAt(end.x), 0.02 * mm) << aside;
  }
  // A small one has its outermost point so near that the pointer snaps to that.
  ASSERT_TRUE(program.command(cmd::flatPlane));
  ASSERT_TRUE(program.command(cmd::ellipseTool));
  hand.drag(at(-80, 40), at(-70, 50));
  const Rect hole = program.document().GetSelectionInfo().facts().box;
  ASSERT_TRUE(program.command(cmd::freehandTool));
  hand.click(rounded({hole.left - 20.0 * mm, hole.centre().y + 2 * mm}));
  // Two millimetres above the centre of a circle with a radius of 5, the rim is sqrt(25 - 4) =
  // 4.58 from the middle, that is 0.42 in from the left. The pointer at 0.4 is almost on it.
  hand.click(rounded({hole.left + 0.4 * mm, hole.centre().y + 2 * mm}), {.control = true});
  // An end on the rim is as far from the centre as the radius, in whichever direction it lies.
  const RealPoint arm = RealPoint(hand.nodesOf(hand.objects().size() - 1)[1]) - hole.centre();
  EXPECT_NEAR(length(arm), hole.width() / 2.0, 0.02 * mm);
}

TEST_F(Technical, LinesLedAlongAnAxisEndLevelWithTheCentreThatIsPointedAt) {
  for (const UINT plane : {cmd::planeXY, cmd::planeXZ}) {
    ASSERT_TRUE(program.command(plane));
    // Brings ways on the page back to the plane in use. There the line runs along x, so being
    // level with the centre means that no x is left between them, on either plane.
    const Matrix flat = program.view().drawingPlane().inverted();
    ASSERT_TRUE(program.command(cmd::ellipseTool));
    hand.drag(at(30, 10), at(50, 12), {.control = true});
    const RealPoint centre = hand.boxOf(0).centre();
    ASSERT_TRUE(program.command(cmd::freehandTool));
    hand.click({0, 0});
    test_input::hold(program.view(), 'X', true);
    hand.click(rounded(centre));
    test_input::hold(program.view(), 'X', false);
    const Point end = hand.nodesOf(1)[1];
    EXPECT_NEAR(flat.mapVector(end - centre).x, 0, 3) << plane;
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::deleteSelection));
  }
}

TEST_F(Technical, WaysAlongAnAxisAreAsLongOnEachPlane) {
  // Reads the length from what the tool shows while the line is still being drawn; Escape then
  // drops the line, and nothing is left behind for the next reading.
  const auto lengthOn = [&](UINT plane, int letter, Point to) {
    EXPECT_TRUE(program.command(plane));
    EXPECT_TRUE(program.command(cmd::freehandTool));
    hand.click({0, 0});
    test_input::hold(program.view(), letter, true);
    hand.move(to);
    const std::string drawn = hand.readout();
    test_input::hold(program.view(), letter, false);
    hand.key(VK_ESCAPE);
    // The number follows the first space, and stod skips the space itself.
    return std::stod(drawn.substr(drawn.find(' ')));
  };
  const double slope = std::tan(std::numbers::pi / 6);
  const Point right = at(40, -40 * slope), up = at(0, 40), away = at(40, 40 * slope);
  // Each pair sets a plane that the axis leaves against one in which it lies. The same way must be
  // told as equally long on both.
  EXPECT_NEAR(lengthOn(cmd::planeZY, 'X', right), lengthOn(cmd::planeXY, 'X', right), 1);
  EXPECT_NEAR(lengthOn(cmd::planeXZ, 'Y', up), lengthOn(cmd::planeXY, 'Y', up), 1);
  EXPECT_NEAR(lengthOn(cmd::planeXY, 'Z', away), lengthOn(cmd::planeZY, 'Z', away), 1);
}

TEST_F(Technical, WaysThatLeaveTheDrawingPlaneAreWholeStepsOfTheGridLong) {
  use("Dimetric");
  program.document().GetDocPrefs()->SetSnapToGrid(true);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // Taken while the dimetric profile is in use. It is needed again at the end, after that profile
  // has been restored.
  const Matrix front =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  ASSERT_TRUE(program.command(cmd::freehandTool));
  hand.click({0, 0});
  test_input::hold(program.view(), 'Y', true);
  // Y leaves the ground plane, so its steps are counted on the front plane: 30.5 mm upwards has to
  // become 30.
  hand.click(rounded(front.mapVector({0, 30.5 * mm})));
  test_input::hold(program.view(), 'Y', false);
  const std::vector<Point> drawn = hand.nodesOf(0);
  EXPECT_NEAR(front.inverted().mapVector(RealPoint(drawn[1]) - drawn[0]).y, 30 * mm, 2);

  ASSERT_TRUE(program.command(cmd::pickTool));
  // Goes on from the end at 30 mm; 19.5 more have to become 20, this time by moving the node with
  // Control.
  hand.drag(drawn[1], rounded(drawn[1] + front.mapVector({0, 19.5 * mm})), {.control = true});
  EXPECT_NEAR(front.inverted().mapVector(RealPoint(hand.nodesOf(0)[1]) - drawn[1]).y, 20 * mm, 2);

  // Seen from near, what begins beside the grid meets no crossing of the drawing plane.
  use("Isometric");
  WPrefsDoc& preferences = *program.document().GetDocPrefs();
  preferences.SetXGridFreq(0.2);
  preferences.SetYGridFreq(0.2);
  program.view().ZoomMgr()->ZoomToRect({50 * mm, 50 * mm, 150 * mm, -20 * mm});
  // How long an upright millimetre is on the page in this profile. The heights below are
  // multiplied by it.
  const double upwards =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy).e;
  // The 104.3 lies beside the grid. A corner of the small triangle marks the place, so the line
  // can begin exactly there and not at a crossing.
  const Point beside = at(104.3, 0);
  geometry::Path mark;
  mark.moveTo(beside);
  mark.lineTo(at(110, -5));
  mark.lineTo(at(100, -5));
  mark.close();
  ASSERT_TRUE(tools::createCurve(program.view(), std::move(mark)));
  ASSERT_TRUE(program.command(cmd::freehandTool));
  hand.click(beside);
  test_input::hold(program.view(), 'Y', true);
  hand.click(rounded(RealPoint(beside) + RealPoint(at(0, 20.5 * upwards))));
  test_input::hold(program.view(), 'Y', false);
  // The first line and the triangle are objects 0 and 1.
  const std::vector<Point> post = hand.nodesOf(2);
  EXPECT_EQ(post[0], beside);
  // The steps are counted from where the post begins: 20.5 becomes 20, though neither end lies on
  // a crossing.
  EXPECT_NEAR(post[1].y - post[0].y, 20 * upwards * mm, 2);

  // No key keeps the edges of a body upright, and the crossings of the ground lie beside that.
  use("Dimetric");
  const document::RectangleRecipe square{20 * mm, 20 * mm};
  const document::NodeId plate =
      standing(document::PathType::rectangle, document::Recipe(square), at(80, 10), 10 * mm)
          .GetStaticID();
  const document::Version& version = program.document().version();
  const RealPoint centre = version.box(*version.find(plate)).centre();
  // Goes down from the middle of the plate on the front plane, so a depth of 10 is its present
  // foot and 20 is where it has to end.
  const auto below = [&](int depth) { return centre - front.mapVector({0, double(depth * mm)}); };
  ASSERT_TRUE(program.command(cmd::extrudeTool));
  hand.drag(rounded(below(10)), rounded(below(20)));
  const RealPoint edge(effects::extrusionOf(version, *version.find(plate))->point);
  EXPECT_LT(length(centre + edge - below(20)), 2);
}

TEST_F(Technical, BodiesLeaveTheirFaceByWholeStepsOfTheGridInEveryProjection) {
  program.document().GetDocPrefs()->SetSnapToGrid(true);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(60, 60)));
  const document::Recipe plate(document::RectangleRecipe{25 * mm, 20 * mm});
  // Ways on the side plane of each row: "down" is measured along its y, "back" along its x.
  const RealPoint down{0, -10 * mm}, back{10 * mm, 0};
  // A row tells the profile, the plane of the face, the plane in use, the plane on which the depth
  // is measured and the depth. The last two rows differ just in the plane in use, which must not
  // change the result. The first row names the type, and the others take it over.
  for (const auto& [profile, face, inUse, side, depth] :
       {std::tuple("Dimetric", cmd::planeXZ, cmd::planeXZ, EDrawingPlane::xy, down),
        {"Trimetric", cmd::planeXY, cmd::planeXZ, EDrawingPlane::zy, back},
        {"Cabinet", cmd::planeXY, cmd::planeXY, EDrawingPlane::zy, back},
        {"Cabinet", cmd::planeXY, cmd::flatPlane, EDrawingPlane::zy, back}}) {
    use(profile);
    ASSERT_TRUE(program.command(face));
    (void)filled(document::PathType::rectangle, plate, program.view().drawingPlane());
    const RealPoint centre = program.document().GetSelectionInfo().facts().box.centre();
    const Matrix seen = program.document().version().data().drawingProfile.matrixOf(side);
    ASSERT_TRUE(program.command(inUse));
    ASSERT_TRUE(program.command(cmd::extrudeTool));
    tools::newExtrusion().type = effects::Extrusion::Type::parallelBack;
    const Point end = rounded(centre + seen.mapVector(depth));
    // Ends slightly beside the wanted place, so that the grid has to correct it.
    hand.drag(rounded(centre), hand.beside(end, 1, 1));
    tools::newExtrusion() = {};
    const auto body = effects::extrusionOf(program.document().version(),
                                           *program.document().GetSelectionInfo().single());
    ASSERT_TRUE(body) << profile;
    // Measured on the side plane, the body's way has to be the whole 10 mm along one axis and
    // nothing along the other.
    const RealPoint way = seen.inverted().mapVector(RealPoint(body->point));
    EXPECT_NEAR(way.x, depth.x, 4) << profile;
    EXPECT_NEAR(way.y, depth.y, 4) << profile;
  }
}
