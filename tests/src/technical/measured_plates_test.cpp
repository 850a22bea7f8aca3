// What is measured on plates and outlines.

#include <algorithm>

#include "document/KeyFrames.h"
#include "document/MeasuringGround.h"
#include "document/operations/Objects.h"
#include "document/operations/Projection.h"
#include "document/snapping/ObjectPoints.h"
#include "fills/Outline.h"
#include "geometry/Shapes.h"
#include "module/technical/PlaneTransforms.h"
#include "names/commands.h"
#include "src/technical/TechnicalDrawing.h"
#include "tools/base/Pointing.h"

// Checks the figures that the dimension tools write on plates, holes, gaps and free outlines. A
// test usually chooses a drawing plane, creates its shapes through the view, starts a dimension
// tool and clicks both ends and then the place of the figure. The new dimension is then the
// selected object, and its words are compared with a length in the millimetres of the plane, not
// of the page. All steps share the program's document, selection and active plane, so a plane has
// to be chosen before its matrix is taken from the view, and loops delete their parts before the
// next round.
TEST_F(Technical, TheDiagonalsOfAPlateAreEquallyLongWhicheverPlaneIsInUse) {
  lookWithoutGrid(at(-70, -60), at(150, 110));
  // The matrix comes from the drawing profile and not from the view, so it is that of the top
  // plane whatever plane is active.
  const Matrix top = program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  const document::Recipe plate(document::RectangleRecipe{40 * mm, 40 * mm});
  (void)filled(document::PathType::rectangle, plate, top);
  for (const UINT plane : {cmd::planeXY, cmd::planeXZ, cmd::planeZY}) {
    ASSERT_TRUE(program.command(plane));
    // Both diagonals of the 40 by 40 plate are 40 * sqrt(2) = 56.57 long on the plane, although a
    // projection may draw one of them much longer on the page than the other.
    for (const auto& [from, to] : {std::pair(at(0, 0), at(40, 40)), {at(40, 0), at(0, 40)}})
      EXPECT_EQ(measured(cmd::slantedDimensionTool, top, {from, to, at(60, 10)}), "56.57");
  }
}

// A look that is given to everything must leave the figure readable, while one that is given to
// the dimension alone must reach its figure. The first half therefore selects all objects and
// expects the old fill, the second selects only the dimension and expects red.
TEST_F(Technical, FiguresStayLegibleWhenAllPartsAreMadeWhiteOrLoseTheirFill) {
  lookWithoutGrid(at(-20, -30), at(60, 40));
  (void)filled(document::PathType::rectangle,
               document::Recipe(document::RectangleRecipe{40 * mm, 20 * mm}), {});
  (void)measured(cmd::horizontalDimensionTool, {}, {at(0, 0), at(40, 0), at(20, -12)});
  const document::NodeId dimension = program.document().selection().first();
  const document::Version& version = program.document().version();
  // The fill is looked up anew at each call, because the commands in between replace what the
  // document holds.
  const auto figure = [&] { return version.find(tools::textObjectOf(version, dimension))->fill; };
  const auto before = figure();
  for (const fills::Fill& fill : {fills::Fill(colour::Colour::white()), fills::Fill()}) {
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogLook(program.document(), fills::alike(fill)));
    EXPECT_EQ(figure(), before);
  }
  const fills::Fill red(colour::Colour::rgb(255, 0, 0));
  tools::selectOnly(program.document(), {dimension});
  ASSERT_TRUE(LogLook(program.document(), fills::alike(red)));
  EXPECT_EQ(*figure(), red);
}

// The strut is 7 mm wide and its sides are parallel, so a dimension from side to side has to read
// 7 even if the two clicks do not lie exactly opposite each other.
TEST_F(Technical, AStrutIsAsWideAsItsSidesLieApartAlsoWhereTheHandMissesTheRightAngle) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  const document::Recipe strut(document::RectangleRecipe{60 * mm, 7 * mm});
  for (const UINT command : {cmd::flatPlane, cmd::planeXY}) {
    ASSERT_TRUE(program.command(command));
    // The first matrix is applied first: the strut is turned by 40 degrees within its plane, and
    // only then projected. The other order would turn the projected picture and distort the
    // strut's right angles.
    const Matrix place = then(Matrix::rotation(40), program.view().drawingPlane());
    program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-130, -100), at(130, 100)));
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, strut, place)));
    // The others begin in a corner.
    for (const auto& [from, to] : {std::pair(20., 20.), {60, 56}, {0, 4}}) {
      ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
      hand.click(hand.beside(place.map(at(from, 0)), 2, 2));
      // The ends lie on opposite sides, at heights 0 and 7 of the strut. From 60 to 56 the
      // straight way would be sqrt(4 * 4 + 7 * 7) = 8.06, and so it would be from 0 to 4; the
      // figure still has to be the distance of the sides, 7.
      hand.click(hand.beside(place.map(at(to, 7)), -2, -2));
      hand.click(place.map(at(20, 20)));
      const document::NodeId dimension = program.document().selection().first();
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "7") << from;
    }
    // The strut and its three dimensions have to go before the next plane is tried, or the clicks
    // there could catch them.
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// The gap between two plates of unequal height is measured at the upper corner of the lower one.
// The taller plate has no corner at that height, so the second end can only be held by its side.
TEST_F(Technical, AGapIsAsWideAsItsSidesLieApartAlsoWhenItIsClickedBesideACorner) {
  lookWithoutGrid(at(-130, -100), at(130, 100));
  const document::Version& version = program.document().version();
  // The plates reach from -20 to 0 and from 30 to 50, which leaves a gap of 30 between them. Their
  // upper edges lie at 40 and 60.
  for (const auto& [left, height] : {std::pair(-20, 40), {30, 60}}) {
    const document::Recipe plate(document::RectangleRecipe{20 * mm, height * mm});
    const Matrix place = Matrix::translation(left * mm, 0);
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate, place)));
  }
  ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
  hand.click(hand.beside(at(0, 40), 1, -8));
  hand.click(hand.beside(at(30, 40), -1, -9));
  hand.click(at(15, 50));
  const document::NodeId dimension = program.document().selection().first();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "30");
}

// One click decides what is meant: a place along the lower side gives the distance from that side,
// the corner itself gives the straight way from the corner, though both are only 4 mm apart.
TEST_F(Technical, AHoleBesideACornerIsMeasuredFromTheSideOrTheCornerThatIsClicked) {
  lookWithoutGrid(at(-170, -100), at(170, 100));
  const document::Version& version = program.document().version();
  for (const auto& [type, recipe, place] :
       {std::tuple(document::PathType::rectangle,
                   document::Recipe(document::RectangleRecipe{60 * mm, 40 * mm}), at(0, 0)),
        {document::PathType::ellipse, document::Recipe(document::EllipseRecipe{6 * mm, 6 * mm}),
         at(1, 9)}}) {
    ASSERT_TRUE(tools::create(program.view(),
                              tools::shapeOf(type, recipe, Matrix::translation(place.x, place.y))));
  }
  // The hole is 6 wide and placed at (1, 9), so its centre is (4, 12). From the side below it that
  // is 12, and from the corner it is sqrt(4 * 4 + 12 * 12) = 12.65.
  for (const auto& [clicked, distance] : {std::pair(at(4, 0), "12"), {at(0, 0), "12.65"}}) {
    ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
    hand.click(hand.beside(clicked, 0, 1));
    hand.click(at(4, 12));
    hand.click(at(-10, 5));
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), distance);
  }
}

// A dimension across a gap follows the sides of the plates and not the two points that were
// clicked. Moving one plate along the gap must therefore change the figure only by the part of the
// move that runs across it.
TEST_F(Technical, AGapIsAsWideAsItsSidesLieApartAlsoAfterAPartHasMovedAlongIt) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  const document::Recipe plate(document::RectangleRecipe{20 * mm, 60 * mm});
  // The first command is the plane on which the plates lie and move, the second the one that is
  // active while they are measured. In the last case these differ, so the plane has to be found
  // from the plates.
  for (const auto& [command, measuredOn] : {std::pair(cmd::flatPlane, cmd::flatPlane),
                                            {cmd::planeXY, cmd::planeXY},
                                            {cmd::planeXY, cmd::planeXZ}}) {
    ASSERT_TRUE(program.command(command));
    // Only the flat plates are turned, by 10 degrees, so that the gap does not run along the axes
    // of the page there either.
    const Matrix plane =
        then(Matrix::rotation(command == cmd::flatPlane ? 10 : 0), program.view().drawingPlane());
    program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-130, -100), at(130, 100)));
    std::vector<document::NodeId> plates;
    for (const int left : {-20, 30}) {
      const Matrix place = then(Matrix::translation(left * mm, 0), plane);
      ASSERT_TRUE(tools::create(program.view(),
                                tools::shapeOf(document::PathType::rectangle, plate, place)));
      plates.push_back(program.document().selection().first());
    }
    ASSERT_TRUE(program.command(measuredOn));
    ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
    for (const Point place : {at(0, 38), at(30, 38), at(15, 45)}) hand.click(plane.map(place));
    const document::NodeId dimension = program.document().selection().first();
    // The plane of the plates is made active again before they are moved, since the third case
    // measured with another one.
    ASSERT_TRUE(program.command(command));
    for (const document::NodeId moved : plates) {
      const char* const width = moved == plates[0] ? "25" : "30";
      tools::selectOnly(program.document(), {moved});
      // The mapped point serves as a displacement, which holds only as long as the plane leaves
      // the origin where it is. Of the move by (5, 12) only the 5 counts: the left plate narrows
      // the gap to 25, and the right one then opens it to 30 again. Between the clicked points it
      // would be sqrt(25 * 25 + 12 * 12) = 27.73 after the first move.
      ASSERT_TRUE(LogDistortMove(program.document(), plane.map(at(5, 12))));
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), width);
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// Two dimensions lie along the sides of a square plate, and all three objects are stretched
// together along one axis of the plane. The dimension along that axis has to tell the new length,
// and the other one has to stay at 40.
TEST_F(Technical, DimensionsTellTheNewWidthWhenTheyAreStretchedTogetherWithTheirPart) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  for (const auto& [command, plane] : {std::pair(cmd::planeXY, EDrawingPlane::xy),
                                       {cmd::planeXZ, EDrawingPlane::xz},
                                       {cmd::planeZY, EDrawingPlane::zy},
                                       {cmd::flatPlane, EDrawingPlane::flat}}) {
    SCOPED_TRACE(command);
    ASSERT_TRUE(program.command(command));
    // The plane is copied, so it does not depend on the document that is changed further down.
    const CDrawingPlane own = document.version().data().drawingProfile.planeOf(plane);
    const document::Recipe plate(document::RectangleRecipe{40 * mm, 40 * mm});
    ASSERT_TRUE(tools::create(
        program.view(), tools::shapeOf(document::PathType::rectangle, plate, own.GetMatrix())));
    ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
    // Six clicks make two dimensions, three clicks each, without starting the tool again: first
    // along the lower side, then along the left one.
    for (const Point place : {at(0, 0), at(40, 0), at(20, -10), at(0, 0), at(0, 40), at(-10, 20)})
      hand.click(own.GetMatrix().map(place));
    ASSERT_TRUE(program.command(cmd::pickTool));
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    // Twice as wide, it could also lie on another plane, turned there by 45 degrees.
    for (const auto& [wider, width] : {std::pair(1.5, "60"), {2.0, "80"}}) {
      ASSERT_TRUE(
          LogDistortProjectedStretch(document, document::MeasuringGround(own), wider, 1, 0));
      std::vector<std::string> figures;
      for (const document::NodeId id : document::selectedNow(document)) {
        const document::Node& node = *document.version().find(id);
        // The plate is selected as well, but it is no dimension and has no words to collect.
        if (tools::dimensionOf(node)) figures.push_back(tools::wordsOf(document.version(), node));
      }
      // The order of the selection should not matter, and as text \"40\" comes before \"60\" and
      // \"80\".
      std::ranges::sort(figures);
      EXPECT_EQ(figures, (std::vector<std::string>{"40", width}));
      // Each factor has to start from the 40 mm plate. Without the undo the second would stretch
      // 60 to 120 and not 40 to 80. The selection is needed again after it, for the next stretch
      // and for the deletion.
      ASSERT_TRUE(program.command(cmd::undo));
    }
    ASSERT_TRUE(LogObjectDelete(document));
  }
}

// At a scale of 1 to 100 a small rounding on the page grows a hundredfold in the figure. The
// lengths that were typed must nevertheless come back exactly, with their decimals and without any
// added ones.
TEST_F(Technical, WallsReadAsTheyWereDrawnAtASmallScale) {
  constexpr int scale = 100;
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.document().GetDocPrefs()->SetWorldScale(scale);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Version& version = program.document().version();
  double left = -80 * mm;
  for (const char* const length : {"3850", "4590", "3110.5", "4960", "2730.2"}) {
    // The length is brought to the page and rounded to whole document units, as the recipe holds
    // integers: 3850 becomes 38.5 mm, and 3110.5 becomes 31.105 mm.
    const auto width = std::int32_t(std::lround(std::stod(length) * mm / scale));
    const Matrix place = then(Matrix::translation(left, 0), program.view().drawingPlane());
    const document::Recipe wall(document::RectangleRecipe{width, 25 * mm});
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, wall, place)));
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point corner : {Point{0, 0}, {width, 0}, {width / 2, -8 * mm}})
      hand.click(place.map(corner));
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), length);
    // The next wall begins where this one ends, so neighbours share a side and the walls start at
    // ever different places, each with its own rounding when it is projected.
    left += width;
  }
}

// A width of 7.25 lies exactly between 7.2 and 7.3 when one decimal is shown. Projecting the
// corners to whole units can leave the measured length a trace below or above that, and all the
// equal parts must still read 7.3.
TEST_F(Technical, EqualPartsReadAlikeAlsoWhereAFiveIsRounded) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.app().GetAppPrefs().SetDimensPrecisionIdx(1);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Version& version = program.document().version();
  constexpr std::int32_t width = 7.25 * mm;
  const document::Recipe part(document::RectangleRecipe{width, 20 * mm});
  for (int i = 0; i < 8; ++i) {
    // The parts stand 12 mm apart, so that gaps of 4.75 mm remain between them. The added i shifts
    // each by a further single unit, which makes the corners round differently from part to part.
    const Matrix place =
        then(Matrix::translation((i - 4) * 12 * mm + i, 0), program.view().drawingPlane());
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, part, place)));
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point corner : {Point{0, 0}, {width, 0}, {width / 2, -8 * mm}})
      hand.click(place.map(corner));
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "7.3") << i;
  }
}

// The second post lies at a place that was already rounded to whole units, and no longer exactly
// on the axis of the plane. At a scale of 1 to 10 the figure still has to be the even 920, which
// is 92 mm on the plane.
TEST_F(Technical, AFrameReadsAsItWasDrawnAlsoAfterAPostWasMovedByStepsOfTheGrid) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.document().GetDocPrefs()->SetWorldScale(10);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Version& version = program.document().version();
  const Matrix plane = program.view().drawingPlane();
  // Where a post came to lie that was drawn 720 mm away, and moved by 200 mm.
  const Matrix moved = then(plane, Matrix::translation(650'537, -375'588));
  const document::Recipe post(document::RectangleRecipe{4 * mm, 60 * mm});
  for (const Matrix& place : {plane, moved})
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, post, place)));
  // Both ends are the lower left corners of the posts, so the 4 mm width of a post has no part in
  // the figure.
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point corner :
       {plane.map(Point{0, 0}), moved.map(Point{0, 0}), plane.map(Point{40 * mm, -10 * mm})})
    hand.click(corner);
  const document::NodeId dimension = program.document().selection().first();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "920");
}

// The centre of the hole is equally far from both edges, and in an isometric view the way from the
// corner to it looks as if it ran into the depth. The dimension still belongs to the front plane,
// whether the plate is a rectangle object or a curve with the same corners.
TEST_F(Technical, AHoleAsFarFromBothEdgesOfAPlateIsMeasuredOnItsPlaneAlsoWhenItMoves) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix plane = program.view().drawingPlane();
  const document::Version& version = program.document().version();
  for (const bool isFreeLine : {false, true}) {
    SCOPED_TRACE(isFreeLine);
    const document::Recipe plate(document::RectangleRecipe{60 * mm, 40 * mm});
    geometry::Path line = geometry::rectangle(Rect::between(at(0, 0), at(60, 40)));
    line.transform(plane);
    ASSERT_TRUE(isFreeLine
                    ? tools::createCurve(program.view(), std::move(line))
                    : tools::create(program.view(),
                                    tools::shapeOf(document::PathType::rectangle, plate, plane)));
    const document::Recipe hole(document::EllipseRecipe{6 * mm, 6 * mm});
    ASSERT_TRUE(tools::create(program.view(),
                              tools::shapeOf(document::PathType::ellipse, hole,
                                             then(Matrix::translation(7 * mm, 7 * mm), plane))));
    // What was created last is selected, so this is the hole and not the plate.
    const document::NodeId moved = program.document().selection().first();
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    // The hole is 6 wide and begins at 7, which puts its centre at (10, 10), and the horizontal
    // distance from the corner is 10.
    for (const Point place : {at(0, 0), at(10, 10), at(5, -10)}) hand.click(plane.map(place));
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "10");
    tools::selectOnly(program.document(), {moved});
    // The dimension is not touched, only the hole is moved, by 5 along the plane. The figure has
    // to follow it to 15.
    ASSERT_TRUE(LogDistortMove(program.document(), plane.map(at(5, 0))));
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "15");
    ASSERT_TRUE(program.command(cmd::pickTool));
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// The way from the door's corner to that of the front is 4 across and 4 up, which may look like a
// way into the depth, and the top meets the front in the same corner. The dimension must stay on
// the front, also when the door moves later.
TEST_F(Technical, AFrameAroundADoorIsMeasuredOnTheFrontAlsoInTheCornerWhereOtherFacesMeet) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  // The plane is made active first, because the given place is then joined with the view's current
  // plane. A failed assertion leaves only this lambda and not the whole test.
  const auto draw = [&](UINT face, Matrix place, int width, int height) {
    ASSERT_TRUE(program.command(face));
    const document::Recipe shape(document::RectangleRecipe{width * mm, height * mm});
    place = then(place, program.view().drawingPlane());
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, shape, place)));
  };
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  // The top was drawn before the front, whose corner is also its own.
  const Point corner = front.map(at(80, 60)), above = front.map(at(0, 60));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // The upper left corner of the front is brought from the page into the coordinates of the top
  // plane, so that the top begins exactly where the front ends. Real numbers are used to avoid one
  // more rounding.
  const RealPoint onTop = program.view().drawingPlane().inverted().map(RealPoint(above));
  draw(cmd::planeXZ, Matrix::translation(onTop.x, onTop.y), 80, 40);
  draw(cmd::planeXY, Matrix(), 80, 60);
  // The door reaches from 4 to 76 and from 4 to 56, which leaves a frame of 4 mm to the edges of
  // the 80 by 60 front.
  draw(cmd::planeXY, Matrix::translation(4 * mm, 4 * mm), 72, 52);
  const document::NodeId door = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point place : {front.map(at(76, 56)), corner, front.map(at(78, 70))})
    hand.click(place);
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "4");
  tools::selectOnly(program.document(), {door});
  // The right side of the door goes from 76 to 71, so the frame beside it grows from 4 to 9.
  ASSERT_TRUE(LogDistortMove(program.document(), front.map(at(-5, 0))));
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "9");
}

// The plate and its holes lie on the top plane, but the front plane is active when they are
// measured. What is clicked has to decide, or the figure would be that of the wrong plane.
TEST_F(Technical, HolesAreMeasuredOnTheirPlateAlsoWhileAnotherPlaneIsInUse) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix top = program.view().drawingPlane();
  drawSide(EDrawingPlane::xz, at(0, 0), 60, 60);
  const document::Recipe hole(document::EllipseRecipe{10 * mm, 10 * mm});
  // These are corners of the holes' boxes. With a diameter of 10 the centres are (10, 10) and (40,
  // 50), which lie 30 apart horizontally.
  for (const Point corner : {at(5, 5), at(35, 45)})
    ASSERT_TRUE(tools::create(program.view(),
                              tools::shapeOf(document::PathType::ellipse, hole,
                                             then(Matrix::translation(corner.x, corner.y), top))));
  ASSERT_TRUE(program.command(cmd::planeXY));
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point place : {at(10, 10), at(40, 50), at(-12, -12)}) hand.click(top.map(place));
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "30");
}

// Two gauges on parallel pipes, one 40 mm to the right of the other and 30 mm behind it.
TEST_F(Technical, UprightSymbolsAreMeasuredOnTheTopPlaneThatTheUserHasChosen) {
  // The rings stand upright on the front plane, yet the distance between them runs across and into
  // the depth. Here the chosen top plane has to win over the plane of the clicked shapes.
  for (const char* name : {"Isometric", "Cabinet"}) {
    use(name);
    lookWithoutGrid(at(-90, -90), at(90, 90));
    ASSERT_TRUE(program.command(cmd::planeXY));
    const Matrix front = program.view().drawingPlane();
    for (const int radius : {4, 3}) {
      const document::Recipe ring(document::EllipseRecipe{2 * radius * mm, 2 * radius * mm});
      // The corner lies one radius to the left of the centre and one below it, so the rings of
      // radius 4 and 3 share their centres: one at the origin, the other 40 to the right and 30
      // behind.
      for (const Point corner : {inSpace(-radius, 0, -radius), inSpace(40 - radius, 30, -radius)})
        filled(document::PathType::ellipse, ring,
               then(front, Matrix::translation(corner.x, corner.y)));
    }
    ASSERT_TRUE(program.command(cmd::planeXZ));
    const Matrix top = program.view().drawingPlane();
    // The two distances and the straight way form a triangle of 30, 40 and 50.
    for (const auto& [tool, figure] : {std::pair(cmd::horizontalDimensionTool, "40"),
                                       {cmd::verticalDimensionTool, "30"},
                                       {cmd::slantedDimensionTool, "50"}})
      EXPECT_EQ(measured(tool, top, {at(0, 0), at(40, 30), at(60, 50)}), figure) << name;
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// Nothing is drawn that could hint at a plane, so only the active one can tell how the two clicked
// places are to be read.
TEST_F(Technical, BetweenFreePlacesTheChosenPlaneIsMeasuredAlsoInCabinetProjection) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  use("Cabinet");
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix top = program.view().drawingPlane();
  ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
  // The way of 30 and 40 on the plane is 50 long. The clicks fall on pixels and have nothing to
  // catch, which is why the figure is compared with a tolerance.
  for (const Point place : {at(0, 0), at(30, 40), at(0, 40)}) hand.click(top.map(place));
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  // As exactly as pixels tell.
  EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(dimension))), 50, 0.5);
}

// In a cabinet projection the front plane is drawn without distortion, just like the page. The
// shelves themselves lie on the top plane, but the distance between them runs upwards and has to
// be read on the front.
TEST_F(Technical, ShelvesAreAsFarAboveEachOtherOnTheFrontAlsoWhereThatLiesAsThePageDoes) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  use("Cabinet");
  drawSide(EDrawingPlane::xz, at(0, 0), 40, 20);
  drawSide(EDrawingPlane::xz, at(0, 30), 40, 20);
  ASSERT_TRUE(program.command(cmd::planeXY));
  for (const UINT tool : {cmd::slantedDimensionTool, cmd::verticalDimensionTool})
    EXPECT_EQ(measured(tool, {}, {at(0, 0), at(0, 30), at(-15, 15)}), "30") << tool;
}

// The lid and the side of the box meet in an edge, and the plane of the side is active. A
// dimension from the hole in the lid to that edge still has to be read on the lid.
TEST_F(Technical, TheTopOfABoxIsMeasuredThereAlsoFromTheEdgeOfItsSide) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const auto draw = [&](document::PathType type, const document::Recipe& shape, Point corner) {
    const Matrix place =
        then(Matrix::translation(corner.x, corner.y), program.view().drawingPlane());
    ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(type, shape, place)));
  };
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix top = program.view().drawingPlane();
  const document::Recipe lid(document::RectangleRecipe{60 * mm, 40 * mm});
  const document::Recipe hole(document::EllipseRecipe{10 * mm, 10 * mm});
  draw(document::PathType::rectangle, lid, at(-60, 0));
  draw(document::PathType::ellipse, hole, at(-45, 20));
  ASSERT_TRUE(program.command(cmd::planeZY));
  draw(document::PathType::rectangle, lid, at(0, -40));
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  // The hole begins at (-45, 20) and is 10 wide, so its centre is (-40, 25). The lid ends at 0,
  // hence a distance of 40 although the second click lies lower than the first.
  for (const Point place : {at(-40, 25), at(0, 12), at(-20, -12)}) hand.click(top.map(place));
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "40");
}

// The edge into the depth is a free line between two faces that both lie on the front plane. While
// the user draws flat, its length on the page would be the obvious figure, but the true depth of
// 40 is expected.
TEST_F(Technical, TheDepthOfABoxOfLinesIsMeasuredAlongItsEdgeAlsoWhenTheUserDrawsFlat) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  const CDrawingProfile& profile = program.document().version().data().drawingProfile;
  // Mapped as a vector, the depth is a pure direction with a length, without any translation of
  // the plane. It stays in real numbers, so that it is rounded only once, together with the corner
  // it is added to.
  const RealPoint depth = profile.matrixOf(EDrawingPlane::xz).mapVector(RealPoint(at(0, 40)));
  const document::Recipe face(document::RectangleRecipe{60 * mm, 30 * mm});
  // The back face is drawn first and the front one over it. The shift comes after the projection,
  // as the depth is already given on the page.
  for (const RealPoint way : {depth, RealPoint()})
    ASSERT_TRUE(tools::create(program.view(),
                              tools::shapeOf(document::PathType::rectangle, face,
                                             then(front, Matrix::translation(way.x, way.y)))));
  const Point from = front.map(at(60, 30)), to = rounded(RealPoint(from) + depth);
  geometry::Path edge;
  edge.moveTo(from);
  edge.lineTo(to);
  ASSERT_TRUE(tools::createCurve(program.view(), std::move(edge)));
  ASSERT_TRUE(program.command(cmd::flatPlane));
  ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
  for (const Point place : {from, to, front.map(at(80, 30))}) hand.click(place);
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "40");
}

// A cabinet projection draws depth at half its length, commonly at 45 degrees. A side of the
// turned plate may look just like such a line, and read as depth its 60 mm would become 120.
TEST_F(Technical, AStretchedPlateIsAsLongOnTheFrontInCabinetAlsoTurnedBy45Degrees) {
  use("Cabinet");
  lookWithoutGrid(at(-20, -20), at(60, 60));
  ASSERT_TRUE(program.command(cmd::planeXY));
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag({0, 0}, at(30, 20));
  program.numberField(cmd::objectSize).change(60 * mm);
  program.numberField(cmd::rotationAngle).change(45);
  // The node is looked up only after both fields have changed it, so the sides that follow are
  // those of the stretched and turned plate.
  const document::Node& plate =
      *program.document().version().find(program.document().selection().first());
  const auto sides = document::sidesOf(plate);
  // The corners are taken from the shape itself, which spares working out where the fields leave
  // the plate. The 60 mm side is the longest one.
  const auto longest = std::ranges::max_element(
      sides, {}, [](const geometry::Segment& side) { return length(side.end - side.start); });
  const Point from = rounded(longest->start), to = rounded(longest->end);
  EXPECT_EQ(measured(cmd::slantedDimensionTool, {}, {from, to, at(-15, 50)}), "60");
}

// The upper corners of the shelf lie at a height of 41, and the middles of the 80 mm high panels
// at 40, very close to the clicks. The ends have to catch the corners of the shelf.
TEST_F(Technical, AShelfIsMeasuredToItsCornerAndNotToTheMiddleOfThePanelBesideIt) {
  lookWithoutGrid(at(-130, -100), at(130, 100));
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  const auto draw = [&](int left, int bottom, int width, int height) {
    const document::Recipe board(document::RectangleRecipe{width * mm, height * mm});
    const Matrix place = then(Matrix::translation(left * mm, bottom * mm), front);
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, board, place)));
  };
  draw(0, 0, 3, 80);
  draw(87, 0, 3, 80);
  // The shelf fills the space between the panels, from 3 to 87, which is 84. From middle to middle
  // of the panels, 1.5 to 88.5, it would be 87.
  draw(3, 38, 84, 3);
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  hand.click(hand.beside(front.map(at(3, 41)), -2, -1));
  hand.click(hand.beside(front.map(at(87, 41)), 1, -2));
  hand.click(front.map(at(45, 50)));
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "84");
}

// Free lines carry no plane of their own, and the front plane is active. The direction of the
// lines along the depth axis has to show that the distance is one of depth.
TEST_F(Technical, FreeLinesOneBehindTheOtherAreMeasuredInDepthWhileTheFrontPlaneIsInUse) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  // The depth is drawn at half the scale of the other two axes, so a length that is taken from the
  // wrong axis differs clearly from the right one.
  const CDrawingProfile dimetric({.xAxis = toAngle(352.819),
                                  .zAxis = toAngle(221.41),
                                  .xScale = 0.9428,
                                  .yScale = 0.9428,
                                  .zScale = 0.4714});
  ASSERT_TRUE(LogDrawingProfile(program.document(), dimetric));
  const Matrix top = dimetric.matrixOf(EDrawingPlane::xz);
  // The lines follow each other from 0 to 30 and from 30 to 50. The dimension spans both, so that
  // its ends belong to different objects.
  for (const auto& [front, back] : {std::pair(0, 30), {30, 50}}) {
    geometry::Path edge;
    edge.moveTo(top.map(at(0, front)));
    edge.lineTo(top.map(at(0, back)));
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(edge)));
  }
  ASSERT_TRUE(program.command(cmd::planeXY));
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point place : {at(0, 0), at(0, 50), at(-10, 25)}) hand.click(top.map(place));
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "50");
}

// The outline is transformed into page coordinates before it becomes a curve, and the projected
// triangle has other angles than the real one. The figure has to be the angle on the active plane.
TEST_F(Technical, TheAngleOfAGussetOfFreeLinesIsThatOnTheChosenPlane) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix plane = program.view().drawingPlane();
  geometry::Path gusset;
  gusset.moveTo(at(0, 0));
  gusset.lineTo(at(40, 0));
  gusset.lineTo(at(0, 40));
  gusset.close();
  gusset.transform(plane);
  ASSERT_TRUE(tools::createCurve(program.view(), std::move(gusset)));
  ASSERT_TRUE(program.command(cmd::angularDimensionTool));
  // With equal legs of 40 the gusset has 45 degrees at (40, 0) and at (0, 40), and 90 at the
  // second click, (0, 0).
  for (const Point place : {at(40, 0), at(0, 0), at(0, 40), at(20, 8)})
    hand.click(plane.map(place));
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "45°");
}

// Across the notch the way is 20 to the side and 20 down, and on the front of an isometric view
// such a way looks like one into the depth. As a curve the outline does not say on which plane it
// lies, so the active plane decides.
TEST_F(Technical, ANotchAsWideAsDeepIsMeasuredOnTheChosenPlaneAlsoInAnOutlineOfFreeLines) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix plane = program.view().drawingPlane();
  geometry::Path plate;
  plate.moveTo(at(0, 0));
  for (const Point corner : {at(0, 40), at(20, 40), at(20, 20), at(40, 20), at(40, 40), at(80, 40)})
    plate.lineTo(corner);
  plate.close();
  plate.transform(plane);
  ASSERT_TRUE(tools::createCurve(program.view(), std::move(plate)));
  // The notch is 20 wide, and its diagonal is 20 * sqrt(2) = 28.28.
  for (const auto& [tool, figure] :
       {std::pair(cmd::horizontalDimensionTool, "20"), {cmd::slantedDimensionTool, "28.28"}}) {
    EXPECT_EQ(measured(tool, plane, {at(40, 40), at(20, 20), at(30, 55)}), figure);
  }
}

/// One of them runs as the depth does.
TEST_F(Technical, BothFlanksOfAGrooveInAnOutlineOfFreeLinesAreAsLong) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix plane = program.view().drawingPlane();
  geometry::Path plate;
  plate.moveTo(at(0, 0));
  // The groove is cut from above: from (45, 30) down to (30, 15) and up again to (15, 30). Its
  // flanks mirror each other.
  for (const Point corner : {at(60, 0), at(60, 30), at(45, 30), at(30, 15), at(15, 30), at(0, 30)})
    plate.lineTo(corner);
  plate.close();
  plate.transform(plane);
  ASSERT_TRUE(tools::createCurve(program.view(), std::move(plate)));
  // Either flank goes 15 to the side and 15 up, which makes 15 * sqrt(2) = 21.21. If the one that
  // runs like the depth were read so, the two figures could differ.
  for (const int side : {15, 45})
    EXPECT_EQ(measured(cmd::slantedDimensionTool, plane, {at(30, 15), at(side, 30), at(30, 28)}),
              "21.21");
}

// One end lies on a curve without a plane, the other on a plate that lies on the front. With the
// flat plane active, only the plate can tell how the distance is to be read.
TEST_F(Technical, FreeLinesAreMeasuredOnThePlaneOfAPlateBesideThemAlsoWhileTheUserDrawsFlat) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  const Matrix front = version.data().drawingProfile.matrixOf(EDrawingPlane::xy);
  geometry::Path gusset;
  gusset.moveTo(at(0, 0));
  gusset.lineTo(at(60, 0));
  gusset.lineTo(at(0, 40));
  gusset.close();
  gusset.transform(front);
  ASSERT_TRUE(tools::createCurve(program.view(), std::move(gusset)));
  drawSide(EDrawingPlane::xy, at(75, 0), 10, 50);
  ASSERT_TRUE(program.command(cmd::flatPlane));
  // From (60, 0) to (75, 50) it is 15 across and 50 up, and straight sqrt(15 * 15 + 50 * 50) =
  // 52.20, which is written without the last zero.
  for (const auto& [tool, figure] : {std::pair(cmd::horizontalDimensionTool, "15"),
                                     {cmd::verticalDimensionTool, "50"},
                                     {cmd::slantedDimensionTool, "52.2"}}) {
    EXPECT_EQ(measured(tool, front, {at(60, 0), at(75, 50), at(100, 30)}), figure);
  }
}

/// On the page the way from side to side may look as if it ran along an axis of another plane.
TEST_F(Technical, AnOutlineOfFreeLinesIsAsWideAsItsSidesLieApartWhereverTheseAreClicked) {
  lookWithoutGrid(at(-20, -20), at(170, 70));
  use("Cabinet");
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix top = program.view().drawingPlane();
  geometry::Path plate;
  // The first corner is the origin and is not mapped, which fits the others as long as the plane
  // leaves the origin in its place.
  plate.moveTo({});
  for (const Point corner : {at(120, 0), at(120, 60), at(0, 60)}) plate.lineTo(top.map(corner));
  plate.close();
  ASSERT_TRUE(tools::createCurve(program.view(), std::move(plate)));
  // The second click wanders by up to 0.9 mm along the opposite side. On the right plane even the
  // straight way would be only 120.003 then, so another figure than 120 shows that another plane
  // was chosen.
  for (int missed = 0; missed < 10; ++missed) {
    const Point there = at(120, 30 + 0.1 * missed);
    EXPECT_EQ(measured(cmd::slantedDimensionTool, top, {at(0, 30), there, at(60, 40)}), "120");
  }
}

// The centre lines cross exactly in the centres that are clicked, so each end could catch a free
// line in place of the hole. The figure still has to be read on the top plane, while the front
// plane is active.
TEST_F(Technical, HolesWithCentreLinesAreMeasuredOnTheirPlaneAlsoWhileAnotherOneIsInUse) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  const Matrix top = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  drawSide(EDrawingPlane::xz, at(0, 0), 90, 35);
  const document::Recipe hole(document::EllipseRecipe{10 * mm, 10 * mm});
  for (const Point middle : {at(10, 10), at(80, 25)}) {
    // A shape is placed by the corner of its box, which lies 5 mm, one radius, before the centre
    // in both directions.
    const Matrix place = then(Matrix::translation(middle.x - 5 * mm, middle.y - 5 * mm), top);
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, hole, place)));
    // The arms reach 8 mm from the centre and thus 3 mm beyond the edge of the hole, one line
    // along each axis of the plane.
    for (const Point arm : {at(8, 0), at(0, 8)}) {
      geometry::Path line;
      line.moveTo(top.map(Point{middle.x - arm.x, middle.y - arm.y}));
      line.lineTo(top.map(Point{middle.x + arm.x, middle.y + arm.y}));
      ASSERT_TRUE(tools::createCurve(program.view(), std::move(line)));
    }
  }
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, top, {at(10, 10), at(80, 25), at(45, -10)}),
            "70");
}

// The cheek is a free outline on the front, and treads, risers and neighbouring boxes on other
// planes share its corners. None of them may draw the dimension away from the chosen front plane.
TEST_F(Technical, TheCheekOfAStaircaseIsMeasuredOnTheChosenPlaneWhateverMeetsItsCorners) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  for (const char* name : {"Isometric", "Cabinet"}) {
    use(name);
    const Matrix front = version.data().drawingProfile.matrixOf(EDrawingPlane::xy);
    geometry::Path cheek;
    cheek.moveTo(at(0, 0));
    for (const Point corner :
         {at(0, 60), at(25, 60), at(25, 40), at(50, 40), at(50, 20), at(75, 20)})
      cheek.lineTo(corner);
    cheek.lineTo(at(75, 0));
    cheek.close();
    cheek.transform(front);
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(cheek)));
    // Each tread starts in a corner of the cheek, at heights 60, 40 and 20, and each riser stands
    // 20 high below the front end of its tread.
    for (const int step : {0, 1, 2}) {
      drawSide(EDrawingPlane::xz, at(25 * step, 60 - 20 * step), 25, 60);
      drawSide(EDrawingPlane::zy, at(25 * step + 25, 40 - 20 * step), 60, 20);
    }
    // Two boxes stand beside the staircase: one from 90 to 100, 60 high, the other from -25 to
    // -15, 20 high. Each shows a front, a top and a side, so that all three planes meet in its
    // upper right corner.
    for (const auto& [left, height] : {std::pair(90, 60), {-25, 20}}) {
      drawSide(EDrawingPlane::xy, at(left, 0), 10, height);
      drawSide(EDrawingPlane::xz, at(left, height), 10, 10);
      drawSide(EDrawingPlane::zy, at(left + 10, 0), 10, height);
    }
    ASSERT_TRUE(program.command(cmd::planeXY));
    // The cases go from step to step and from a step to a box. From (50, 40) to (25, 60) it is 25
    // across and 20 up, straight 32.02; from (25, 60) to (-15, 20) it is 40 both ways, straight
    // 56.57.
    for (const auto& [tool, from, to, figure] :
         {std::tuple(cmd::verticalDimensionTool, at(50, 40), at(25, 60), "20"),
          {cmd::horizontalDimensionTool, at(50, 40), at(25, 60), "25"},
          {cmd::slantedDimensionTool, at(50, 40), at(25, 60), "32.02"},
          {cmd::verticalDimensionTool, at(75, 20), at(100, 60), "40"},
          {cmd::horizontalDimensionTool, at(75, 20), at(100, 60), "25"},
          {cmd::slantedDimensionTool, at(25, 60), at(-15, 20), "56.57"}}) {
      EXPECT_EQ(measured(tool, front, {from, to, at(60, 75)}), figure) << name;
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// Each box is shown as a front and a top, so its upper corners belong to two planes at once. The
// active plane decides between them, with the front in use first and the top afterwards.
TEST_F(Technical, BoxesOfFacesAreMeasuredOnTheChosenPlane) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  for (const char* name : {"Isometric", "Cabinet"}) {
    use(name);
    const CDrawingProfile profile = program.document().version().data().drawingProfile;
    const Matrix front = profile.matrixOf(EDrawingPlane::xy);
    // This is a way of 10 into the depth, expressed in the coordinates of the front plane. It
    // allows places further back to be given like any other corner on the front.
    const Point back = rounded(front.inverted().mapVector(
        profile.matrixOf(EDrawingPlane::xz).mapVector(RealPoint(at(0, 10)))));
    // One box stands 90 to the right and 10 behind. The small one stands on the top of the first
    // box: 45 high, 12 from the left and, with half the way back, 5 deep.
    const Point behind{back.x + 90 * mm, back.y}, onTop{back.x / 2 + 12 * mm, back.y / 2 + 45 * mm};
    for (const auto& [corner, width, height] :
         {std::tuple(at(0, 0), 30, 45), {at(45, 0), 20, 30}, {behind, 20, 30}, {onTop, 8, 8}}) {
      drawSide(EDrawingPlane::xy, corner, width, height);
      drawSide(EDrawingPlane::xz, {corner.x, corner.y + height * mm}, width, 20);
    }
    ASSERT_TRUE(program.command(cmd::planeXY));
    for (const auto& [tool, figure] :
         {std::pair(cmd::horizontalDimensionTool, "15"), {cmd::slantedDimensionTool, "21.21"}}) {
      EXPECT_EQ(measured(tool, front, {at(30, 45), at(45, 30), at(45, 55)}), figure) << name;
    }
    // At their feet, too, which touch no top; but fronts of which one is higher stay fronts.
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // From (65, 0) to the box behind it is 90 - 65 = 25 across and 10 deep, straight 26.93. To the
    // small box on top it is 12 across. The last case joins two corners of fronts at different
    // heights and stays at 65.
    for (const auto& [tool, from, to, figure] :
         {std::tuple(cmd::horizontalDimensionTool, at(65, 0), behind, "25"),
          {cmd::verticalDimensionTool, at(65, 0), behind, "10"},
          {cmd::slantedDimensionTool, at(65, 0), behind, "26.93"},
          {cmd::horizontalDimensionTool, at(0, 45), onTop, "12"},
          {cmd::horizontalDimensionTool, at(0, 0), at(65, 30), "65"}}) {
      EXPECT_EQ(measured(tool, front, {from, to, at(75, -15)}), figure) << name;
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// A white face without an outline lies under the lines of the same part, and its corners are 1 mm
// away from theirs. Only the lines can be seen, so the ends have to catch them.
TEST_F(Technical, PartsOfAModelAreMeasuredByTheirLinesAndNotByWhatHidesOthersBehindThem) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const auto draw = [&](std::initializer_list<Point> corners) {
    geometry::Path path;
    for (const Point corner : corners) path.isEmpty() ? path.moveTo(corner) : path.lineTo(corner);
    path.close();
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(path)));
  };
  // It was cut out of a mesh, whose corners lie beside those of the lines.
  draw({at(1, 0), at(19, 0), at(20, 1), at(20, 24), at(19, 25), at(1, 25), at(0, 24), at(0, 1)});
  // The look goes to the selection, which is the face that has just been drawn. The lines follow
  // afterwards and keep their own look.
  ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::white()))));
  fills::Outline none;
  none.kind = fills::OutlineKind::none;
  ASSERT_TRUE(LogLook(program.document(), fills::alike(none)));
  draw({at(0, 0), at(20, 0), at(20, 25), at(0, 25)});
  const document::Version& version = program.document().version();
  // The clicks miss the corners a little, inwards, outwards or not at all. The visible height is
  // 25; between the corners (0, 1) and (0, 24) of the hidden face it would be 23.
  for (const int up : {-2, 0, 2}) {
    ASSERT_TRUE(program.command(cmd::verticalDimensionTool));
    hand.click(hand.beside(at(0, 0), 1, up));
    hand.click(hand.beside(at(0, 25), 1, -up));
    hand.click(at(-15, 12));
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "25") << up;
    ASSERT_TRUE(program.command(cmd::nodeTool));
    // The upper end is pulled over to the other upper corner. That changes nothing in the vertical
    // distance, as long as the end catches the lines there too and not the face.
    hand.drag(at(0, 25), hand.beside(at(20, 25), -1, -up));
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "25") << up;
  }
}

// Shapes with a fill but no outline are measured where free lines run along or through them. The
// ends have to belong to the shapes and not to the lines, which is why the link is checked besides
// the figure.
TEST_F(Technical, WhatHasNoOutlineIsMeasuredAlsoWhereItStandsOnALineOrAnAxisCrossesIt) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  const auto draw = [&](document::PathType type, const document::Recipe& recipe, Point corner) {
    const Matrix place = Matrix::translation(corner.x, corner.y);
    // Assertions that leave a function at once need one that returns nothing. This lambda returns
    // the new node, so it uses the expecting form.
    EXPECT_TRUE(tools::create(program.view(), tools::shapeOf(type, recipe, place)));
    EXPECT_TRUE(LogLook(document, fills::alike(fills::Fill(colour::Colour::black()))));
    fills::Outline none;
    none.kind = fills::OutlineKind::none;
    EXPECT_TRUE(LogLook(document, fills::alike(none)));
    return document.selection().first();
  };
  const document::Recipe wall(document::RectangleRecipe{40 * mm, 20 * mm});
  const document::Recipe wheel(document::EllipseRecipe{10 * mm, 10 * mm});
  // The elements are created in the order in which they are written: the wall, then the left and
  // the right wheel. The wheels are 10 wide, so their centres are (0, -40) and (40, -40).
  const document::NodeId parts[] = {draw(document::PathType::rectangle, wall, at(0, 0)),
                                    draw(document::PathType::ellipse, wheel, at(-5, -45)),
                                    draw(document::PathType::ellipse, wheel, at(35, -45))};
  // The last one only ends on the wall.
  for (const auto& [from, to] : {std::pair(at(-20, 0), at(60, 0)),
                                 {at(-20, -40), at(60, -40)},
                                 {hand.beside(at(40, 0), 0, 15), at(60, 30)}}) {
    geometry::Path line;
    line.moveTo(from);
    line.lineTo(to);
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(line)));
  }
  // At height 0 the foot of the wall is measured, where the first line runs along it; at -40 the
  // way between the wheels, whose centres the second line crosses. Both are 40 long.
  for (const auto& [height, part] : {std::pair(0, parts[0]), {-40, parts[2]}}) {
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    hand.click(hand.beside(at(0, height), -2, 1));
    hand.click(hand.beside(at(40, height), 2, -1));
    hand.click(at(20, height - 10));
    const document::Version& version = document.version();
    const document::Node& dimension = *version.find(document.selection().first());
    EXPECT_EQ(tools::wordsOf(version, dimension), "40") << height;
    // The second click made the last link, so it has to name the wall or the right wheel. A link
    // to the line would give the same 40 at first, but would not follow the part.
    EXPECT_EQ(dimension.details->links.to.back().node, part) << height;
  }
}

// The middle of a plate is a place to catch, but it cannot be seen. A hole or an edge that is
// visible close beside it has to come first.
TEST_F(Technical, WhatIsSeenBesideTheMiddleOfAPlateIsMeasuredAndNotThat) {
  lookWithoutGrid(at(-60, -60), at(120, 100));
  const auto draw = [&](document::PathType type, const document::Recipe& recipe, Point corner) {
    ASSERT_TRUE(tools::create(
        program.view(), tools::shapeOf(type, recipe, Matrix::translation(corner.x, corner.y))));
  };
  // Three pixels, in millimetres: so near to the middle of the plate that both places are within
  // reach of one click.
  const double aside = 3 * hand.pixel() / mm;
  const document::Recipe plate(document::RectangleRecipe{60 * mm, 40 * mm});
  const document::Recipe hole(document::EllipseRecipe{6 * mm, 6 * mm});
  const document::Recipe door(document::RectangleRecipe{12 * mm, 30 * mm});
  // The middle of the plate is (30, 20). In the first round the centre of the hole lies aside of
  // it, in the second the left edge of the door passes there.
  for (const bool isHole : {true, false}) {
    draw(document::PathType::rectangle, plate, {});
    isHole ? draw(document::PathType::ellipse, hole, at(27 + aside, 17))
           : draw(document::PathType::rectangle, door, at(30 + aside, 0));
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point place : {at(0, 0), hand.beside(at(30 + aside, 20), -2, 2), at(10, -20)})
      hand.click(place);
    const document::Version& version = program.document().version();
    const document::NodeId dimension = program.document().selection().first();
    // The figure is rounded to hundredths, hence the tolerance. The middle of the plate would give
    // 30 without the part that is added here.
    EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(dimension))), 30 + aside, 0.01);
    ASSERT_TRUE(program.command(cmd::pickTool));
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
  // So is the centre of a disc that is cut off.
  const document::Recipe disc(document::EllipseRecipe{40 * mm, 40 * mm});
  draw(document::PathType::ellipse, disc, at(-20, -20));
  const WNodeHandle whole = program.document().handle(program.document().selection().first());
  // The plate covers the right edge of the disc by 4 * aside. A disc without that strip has the
  // middle of its box 2 * aside to the left of its true centre.
  draw(document::PathType::rectangle, plate, at(20 - 4 * aside, -20));
  const WNodeHandle rest = program.document().handle(program.document().selection().first());
  IDrawShapingData data{.kind = IDrawShapingData::Kind::trim};
  ASSERT_TRUE(LogWeld({program.document(), {whole, rest}}, data));
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  // The left edge of the disc is 20 away from its centre at the origin, and that centre is
  // expected though the click lies beside it, towards the middle of the rest.
  for (const Point place : {at(-20, 0), hand.beside({}, -4, 0), at(0, -40)}) hand.click(place);
  const document::Version& version = program.document().version();
  const document::NodeId radius = program.document().selection().first();
  EXPECT_EQ(tools::wordsOf(version, *version.find(radius)), "20");
}

// The slot is only 10 wide, and with a wide view its centre comes close to its side on the screen.
// The click beside the side must catch the side, which gives 10, and not the centre, which would
// give 5.
TEST_F(Technical, ANarrowSlotIsMeasuredToItsSideAndNotToItsMiddle) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix top = program.view().drawingPlane();
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-170, -170), at(170, 170)));
  // Corners with a radius of 5, half the height, leave no straight piece at the ends. The long
  // sides are straight from 5 to 25, and both clicks fall on their middles at 15.
  const document::Recipe slot(
      document::RectangleRecipe{30 * mm, 10 * mm, {5 * mm, 5 * mm, 5 * mm, 5 * mm}});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, slot, top)));
  ASSERT_TRUE(program.command(cmd::verticalDimensionTool));
  hand.click(top.map(at(15, 0)));
  hand.click(hand.beside(top.map(at(15, 10)), -2, -2));
  hand.click(top.map(at(40, 5)));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(program.document().selection().first())), "10");
}

// A dimension that is held by a text has to grow with it. The ends are clicked on the line where
// the letters stand, so they do not lie on the corners of the box, which reaches further down.
TEST_F(Technical, WordsAreAsWideAsTheyAreAlsoWhenTheyHaveBecomeMore) {
  lookWithoutGrid(at(-5, -10), at(25, 10));
  ASSERT_TRUE(program.command(cmd::textTool));
  hand.click({0, 0});
  test_input::type(program.view(), "Motor");
  hand.key(VK_ESCAPE);
  const document::NodeId words = last()->id;
  // The box is taken from the current version at each call, so that it can be asked before and
  // after the typing.
  const auto box = [&] {
    const document::Version& version = program.document().version();
    return version.box(*version.find(words));
  };
  // Round letters reach below the line on which all stand.
  const Rect before = box();
  ASSERT_LT(before.bottom, 0);
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point place : {Point{before.left, 0}, Point{before.right, 0}, at(5, -5)})
    hand.click(place);
  const document::NodeId dimension = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::textTool));
  // The click has to fall on the existing words, or it would begin a new text. The End key then
  // puts the caret behind them, wherever the click has set it.
  hand.click({before.right, 1 * mm});
  hand.key(VK_END);
  test_input::type(program.view(), " 230");
  hand.key(VK_ESCAPE);
  // The words must really have grown, or the comparison below would also hold for a text that was
  // never changed.
  ASSERT_GT(box().width(), before.width() + 5 * mm);
  const document::Version& version = program.document().version();
  EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(dimension))),
              double(box().width()) / mm, 0.01);
}

// Smaller parts stand in the very corners where the plates are measured, and were drawn later. The
// dimensions have to hold on to the plates, which shows as soon as the small parts are moved away.
TEST_F(Technical, PlatesAreMeasuredFromOneToTheOtherWhateverStandsInTheirCorners) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  // In the second case the plates lie on the front while the top plane is active, so the plane has
  // to come from the plates as well.
  for (const auto& [lies, inUse] :
       {std::pair(EDrawingPlane::flat, cmd::flatPlane), {EDrawingPlane::xy, cmd::planeXZ}}) {
    const Matrix plane = version.data().drawingProfile.matrixOf(lies);
    program.view().ZoomMgr()->ZoomToRect(plane.mapBox(Rect::between(at(-10, -30), at(150, 60))));
    const auto add = [&](Point corner, int width, int height) {
      const document::Recipe recipe(document::RectangleRecipe{width * mm, height * mm});
      const Matrix place = then(Matrix::translation(corner.x, corner.y), plane);
      EXPECT_TRUE(tools::create(program.view(),
                                tools::shapeOf(document::PathType::rectangle, recipe, place)));
      return program.document().handle(program.document().selection().first());
    };
    add(at(0, 0), 80, 40);
    add(at(110, 0), 30, 40);
    // The cabinet shares the corner (0, 0) with the first plate. The foot hangs below it and its
    // upper right corner is (80, 0), the lower right one of the plate.
    const WNodeHandle cabinet = add(at(0, 0), 15, 20), foot = add(at(72, -5), 8, 5);
    ASSERT_TRUE(program.command(inUse));
    const auto measure = [&](Point from, Point to) {
      EXPECT_TRUE(program.command(cmd::horizontalDimensionTool));
      for (const Point place : {from, to, at(95, -20)}) hand.click(plane.map(place));
      return program.document().selection().first();
    };
    const document::NodeId whole = measure(at(0, 0), at(140, 0)),
                           gap = measure(at(80, 0), at(110, 0));
    // Only the two small parts move, by 7 to the right. Dimensions that were held by them would
    // now read 133 and 23 in place of 140 and 30.
    EXPECT_TRUE(LogDistortMove({program.document(), {cabinet, foot}}, plane.map(at(7, 0))));
    EXPECT_EQ(tools::wordsOf(version, *version.find(whole)), "140") << inUse;
    EXPECT_EQ(tools::wordsOf(version, *version.find(gap)), "30") << inUse;
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// Both ends are only four pixels apart, so either is within reach of the pointer at the other. The
// drag starts exactly on the second end, and only that one may move.
TEST_F(Technical, TheEndOfAShortDimensionIsPulledThatLiesUnderThePointer) {
  const int close = int(4 * hand.pixel());
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point place : {Point{}, Point{close, 0}, Point{0, 30 * mm}}) hand.click(place);
  const document::NodeId dimension = program.document().selection().first();
  // The recipe is returned as a copy, so the one taken before the drag keeps the old values for
  // the comparison.
  const auto measures = [&] {
    return *tools::dimensionOf(*program.document().version().find(dimension));
  };
  const document::DimensionRecipe before = measures();
  ASSERT_TRUE(program.command(cmd::nodeTool));
  hand.drag(before.end, {20 * mm, 0});
  EXPECT_EQ(measures().start, before.start);
  EXPECT_GT(measures().end.x, 19 * mm);
}

// The dimension is drawn where there is nothing to hold it. Its figure is selected alone and then
// moved, first by a typed distance and then by an arrow key, and the place of the text in the
// dimension's recipe has to follow both times.
TEST_F(Technical, TheFigureOfAFloatingDimensionMovesByTypedValues) {
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  hand.click({0, 0});
  hand.click({40 * mm, 0});
  hand.click({20 * mm, 30 * mm});
  const document::Version& version = program.document().version();
  const WNodeHandle dimension = program.document().TreeMgr()->FirstSelected();
  ASSERT_TRUE(tools::dimensionOf(*version.find(dimension.GetStaticID())));
  // The point is copied, because the move gives the dimension a new recipe.
  const Point before = tools::dimensionOf(*version.find(dimension.GetStaticID()))->text;
  const document::NodeId figure = tools::textObjectOf(version, dimension.GetStaticID());
  program.document().TreeMgr()->restore(document::Selection({figure}));
  ASSERT_TRUE(technical::floatingDimension(program.document()));
  // The number of steps is noted so that the typed move can be shown to add exactly one, which a
  // single undo takes back.
  const std::size_t steps = hand.steps();
  ASSERT_TRUE(technical::moveExactly(program.document(), {0, 10 * mm}, 0));
  EXPECT_EQ(hand.steps(), steps + 1);
  // The recipe is fetched again after the move; a pointer from before it could still show the old
  // place.
  const auto* const after =
      tools::dimensionOf(*program.document().version().find(dimension.GetStaticID()));
  EXPECT_EQ(after->text, (Point{before.x, before.y + 10 * mm}));
  ASSERT_TRUE(program.command(cmd::pickTool));
  // The key is pressed while the figure is still the selected object, so it moves the text. Only
  // the direction is checked and not the length of the step.
  hand.key(VK_DOWN);
  EXPECT_LT(tools::dimensionOf(*program.document().version().find(dimension.GetStaticID()))->text.y,
            before.y + 10 * mm);
}
