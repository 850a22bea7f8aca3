// Plates and outlines keep their plane, size and angle when they are changed.

#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/MeasuringGround.h"
#include "document/MeasuringPlane.h"
#include "document/Paper.h"
#include "document/PointSharing.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/Objects.h"
#include "document/operations/Projection.h"
#include "document/operations/Symbols.h"
#include "document/operations/shapes/Curves.h"
#include "document/snapping/ObjectPoints.h"
#include "effects/shadow/Shadow.h"
#include "geometry/Segment.h"
#include "geometry/Shapes.h"
#include "harness/Unlogged.h"
#include "module/frame/DockerEvents.h"
#include "module/technical/PlaneTransforms.h"
#include "names/commands.h"
#include "names/dialogs/ExactTransformation.h"
#include "src/technical/TechnicalDrawing.h"
#include "tools/base/Pointing.h"
#include "tools/base/SelectionBox.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/WNumbox.h"

using framework::NumberField;

namespace {

// Key by which two tests find the window of the exact transformation panel in the frame to type
// into its fields. The tests that set number boxes of that panel directly ask for
// dockerIds::transformations instead.
constexpr GUID transformations = "259815bc-41a3-4e1f-9b0c-772a958243dd"_guid;

}  // namespace

// The width goes to 120 and back to 60 in four situations, and both the field and the words of a
// dimension are read. Ending at 60 lets the next round begin with the width that was drawn. The
// last round works on the group that the round before has made.
TEST_F(Technical, ATypedWidthIsThatOfAPlateAlsoWhenItsDimensionsAreChangedWithIt) {
  use("Cabinet");
  lookWithoutGrid(at(-50, -50), at(130, 110));
  ASSERT_TRUE(program.command(cmd::flatPlane));
  (void)filled(document::PathType::rectangle,
               document::Recipe(document::RectangleRecipe{60 * mm, 40 * mm}), Matrix());
  // Overwritten for both tools, so the second one, the horizontal dimension, is left. It measures
  // between two corners 60 mm apart, so its words follow the width and not the height.
  document::NodeId dimension = document::noNode;
  for (const auto& [tool, end, words] :
       {std::tuple(cmd::verticalDimensionTool, at(0, 40), at(-12, 20)),
        {cmd::horizontalDimensionTool, at(60, 0), at(30, -12)}}) {
    ASSERT_TRUE(program.command(tool));
    for (const Point each : {Point(), end, words}) hand.click(each);
    dimension = program.document().selection().first();
  }
  ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::selectAllObjects));
  const auto width = program.numberField(cmd::objectSize);
  // There the front lies as the page does.
  for (const UINT command : {cmd::flatPlane, cmd::planeXY, cmd::groupObjects, cmd::flatPlane}) {
    SCOPED_TRACE(command);
    ASSERT_TRUE(program.command(command));
    program.settle();
    for (const int wanted : {120, 60}) {
      width.change(wanted * mm);
      program.settle();
      EXPECT_NEAR(*width.value(), wanted * mm, 5);
      const document::Version& version = program.document().version();
      // The words carry the bare number without a unit, so they are compared with the integer as
      // text. A dimension that was stretched with the picture but not measured anew would still
      // say "60" when 120 is wanted.
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), std::to_string(wanted));
    }
  }
}

TEST_F(Technical, AMeasuredPlateIsTurnedToTheTypedAngleTogetherWithItsFigureAndTheLinesOnIt) {
  lookWithoutGrid(at(-80, -80), at(120, 100));
  for (const char* name : {"Isometric", "Dimetric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    (void)block({}, 0, at(60, 40), 8);
    // Height 8 is that of the block, so these lines lie on its top face, while the dimension below
    // is measured on the front. The typed angle has to turn things on two different planes
    // together.
    drawByCorners({inSpace(10, 10, 8), inSpace(40, 10, 8), inSpace(40, 30, 8), inSpace(10, 30, 8)});
    ASSERT_TRUE(program.command(cmd::planeXY));
    ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                       {inSpace(0, 0, 0), inSpace(60, 0, 0), inSpace(30, 0, -12)}),
              "60");
    ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::selectAllObjects));
    const auto angle = program.numberField(cmd::rotationAngle);
    // A typed angle is absolute: after 180 the field has to say 20, although the turn made for it
    // is one of 160 degrees back.
    for (const double wanted : {180, 20, 0}) {
      program.settle();
      angle.change(wanted);
      program.settle();
      // A field that shows nothing counts as infinity here, so the check fails with a message
      // instead of reading an empty optional.
      EXPECT_NEAR(angle.value().value_or(HUGE_VAL), wanted, 0.01);
    }
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ShapesHaveTheirTrueSizeAndAngleOnAPlane) {
  for (const char* name : {"Isometric", "Dimetric"}) {
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXY));
    ASSERT_TRUE(program.command(cmd::rectangleTool));
    hand.drag({0, 0}, {30 * mm, 20 * mm});
    const auto& angle = program.numberField(cmd::rotationAngle);
    EXPECT_NEAR(*angle.value(), 0, 1e-6) << name;
    angle.change(90);
    // The width passes through 1.5 mm on its way to 60 mm, a factor of 40, so anything lost to
    // rounding in the small state would show in the checks below. The rectangle is already turned
    // by 90 degrees, so what is typed is its extent along the axes of the plane.
    program.numberField(cmd::objectSize).change(1.5 * mm);
    program.numberField(cmd::objectSize).change(60 * mm);
    program.numberField(cmd::objectSize, 1).change(10 * mm);
    const CDrawingPlane front = program.document().version().data().drawingProfile.GetPlaneXY();
    geometry::Path outline = *last()->path;
    // First the shape's own points are put on the page, then the inverse matrix of the front takes
    // them back to the measures of that plane. The order matters, because the inverse expects
    // places on the page.
    outline.transform(last()->transformation);
    outline.transform(front.GetInverseMatrix());
    const Rect flat = outline.pointBox();
    EXPECT_NEAR(flat.width(), 60 * mm, 3) << name;
    EXPECT_NEAR(flat.height(), 10 * mm, 3) << name;
    // At 45 degrees it could also have been stretched on the page and turned there.
    angle.change(45);
    // At 45 degrees both sides add to the width of the box on the plane: (60 + 10) * sqrt(0.5) is
    // about 49.5 mm.
    EXPECT_NEAR(*program.numberField(cmd::objectSize).value(), 70 * mm * std::sqrt(0.5), 3) << name;
    EXPECT_NEAR(*angle.value(), 45, 1e-4) << name;
    angle.change(90);
    // The one on which it was drawn, whichever is in use.
    for (const UINT other : {cmd::planeXZ, cmd::flatPlane, cmd::planeXY}) {
      ASSERT_TRUE(program.command(other));
      EXPECT_NEAR(*program.numberField(cmd::objectSize).value(), 60 * mm, 3) << name << other;
      EXPECT_NEAR(*angle.value(), 90, 1e-6) << name << other;
    }
    // The plane handed in as the one in use is xz, yet the ground that comes back is the front.
    // The plane on which the selected shape lies goes before the one in use.
    EXPECT_EQ(document::MeasuringGround::byHand(program.document().version(),
                                                document::selectedNow(program.document()),
                                                EDrawingPlane::xz)
                  .plane()
                  .GetMatrix(),
              front.GetMatrix());
  }
}

// A plate is brought to 40 by 30 mm on its own plane, then another plane is taken into use and new
// sizes are typed. The factors are 60 / 40 = 1.5 and 15 / 40 = 0.375 in width at the same height,
// and 90 / 30 = 3 in height at the same width. Both sides are read at the end, so a stretch of one
// that leaks into the other is found.
TEST_F(Technical, PlatesOfADimetricDrawingKeepTheirPlaneWhenTheyGetHalfAsWideAgain) {
  use("Dimetric");
  const auto& width = program.numberField(cmd::objectSize);
  const auto& height = program.numberField(cmd::objectSize, 1);
  for (const auto& [plane, other, wide, high] : {std::tuple{cmd::planeZY, cmd::planeXZ, 60, 30},
                                                 std::tuple{cmd::planeXZ, cmd::planeXY, 15, 30},
                                                 std::tuple{cmd::planeZY, cmd::planeXZ, 40, 90}}) {
    ASSERT_TRUE(program.command(plane));
    ASSERT_TRUE(program.command(cmd::rectangleTool));
    hand.drag({0, 0}, {30 * mm, 20 * mm});
    width.change(40 * mm);
    height.change(30 * mm);
    ASSERT_TRUE(program.command(other));
    width.change(wide * mm);
    height.change(high * mm);
    EXPECT_NEAR(*width.value(), wide * mm, 3) << plane;
    EXPECT_NEAR(*height.value(), high * mm, 3) << plane;
  }
}

// The shape is typed to 80 by 12 mm and turned to 45 and on to 90 degrees, where its box on the
// plane has its sides exchanged: 12 wide and 80 high. In the third case the page is in use while
// it is turned, although it was drawn on the top.
TEST_F(Technical, ShapesOfATypedSizeStayOnTheTopPlaneWhenTheyAreTurnedBy45Degrees) {
  const auto& angle = program.numberField(cmd::rotationAngle);
  for (const auto& [tool, inUse] : {std::pair{cmd::rectangleTool, cmd::planeXZ},
                                    {cmd::ellipseTool, cmd::planeXZ},
                                    {cmd::rectangleTool, cmd::flatPlane}}) {
    ASSERT_TRUE(program.command(cmd::planeXZ));
    ASSERT_TRUE(program.command(tool));
    hand.drag({0, 0}, {30 * mm, 2 * mm});
    program.numberField(cmd::objectSize).change(80 * mm);
    program.numberField(cmd::objectSize, 1).change(12 * mm);
    ASSERT_TRUE(program.command(inUse));
    for (const double turn : {45, 90}) {
      angle.change(turn);
      EXPECT_NEAR(*angle.value(), turn, 1e-4);
    }
    EXPECT_NEAR(*program.numberField(cmd::objectSize).value(), 12 * mm, 5);
    EXPECT_NEAR(*program.numberField(cmd::objectSize, 1).value(), 80 * mm, 5);
  }
}

TEST_F(Technical, APlateThatWasMadeLongerIsTurnedByWhatIsTypedHoweverItStandsOnThePage) {
  const auto& angle = program.numberField(cmd::rotationAngle);
  // Once it has got a hole or a notch, a plate is a curve.
  for (const auto& [name, longer, isCurve] :
       {std::tuple("Isometric", 1.1, false), {"Dimetric", 3.0, false}, {"Isometric", 1.5, true}}) {
    SCOPED_TRACE(testing::Message() << name << isCurve);
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // Taken while the top is in use. The same matrix lays the plate down here and takes its
    // transformation back to the plane at the end, so later commands cannot shift the measure.
    const Matrix top = program.view().drawingPlane();
    const document::Recipe plate(document::RectangleRecipe{60 * mm, 20 * mm});
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate, top)));
    if (isCurve) ASSERT_TRUE(program.command(cmd::convertToCurves));
    // Index 1 is the height, so 20 mm become 22, 60 or 30 mm. With the factor 3 the plate is a
    // square of 60 mm on its plane.
    const auto& scale = program.numberField(cmd::objectScale, 1);
    scale.change(longer);
    EXPECT_NEAR(*scale.value(), longer, 1e-3);
    for (const double turn : {45, 90}) {
      angle.change(turn);
      EXPECT_NEAR(*angle.value(), turn, 1e-3);
    }
    const Matrix flat = then(last()->transformation, top.inverted());
    // After a quarter turn the x axis of the plate runs along y on the plane, so its x part, the
    // entry a, is cos 90 = 0. A plate turned on the page instead of on its plane would in general
    // leave a remainder here.
    EXPECT_NEAR(flat.a, 0, 1e-3);
  }
}

TEST_F(Technical, AnOutlineOfLinesStaysOnItsPlaneWhenItIsTurnedBy45DegreesAndFurther) {
  const auto& angle = program.numberField(cmd::rotationAngle);
  for (const auto& [plane, turn] : {std::pair(cmd::planeXY, 45), {cmd::planeZY, 135}}) {
    SCOPED_TRACE(plane);
    ASSERT_TRUE(program.command(plane));
    const Matrix face = program.view().drawingPlane();
    geometry::Path bracket;
    // The corners are mapped to the page before the curve is made, so the plane is held by the
    // points themselves and not by a matrix handed over with the shape. The edge from (60, 15) to
    // (55, 20) is a bevel that runs along neither axis.
    bracket.moveTo(face.map(at(0, 0)));
    for (const Point corner : {at(60, 0), at(60, 15), at(55, 20), at(0, 20), at(0, 0)})
      bracket.lineTo(face.map(corner));
    bracket.close();
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(bracket)));
    // The second turn goes on from 45 to 50 or from 135 to 140 degrees, so it starts from an
    // outline whose long sides no longer run along the axes of the plane.
    for (const int each : {turn, turn + 5}) {
      angle.change(each);
      EXPECT_NEAR(*angle.value(), each, 1e-3);
    }
    // As the points already hold the plane, the transformation holds just what was changed since.
    // The face followed by that change must be the same face turned in itself, without any stretch
    // or slant.
    EXPECT_TRUE(document::isTurned(then(face, last()->transformation), face));
  }
}

TEST_F(Technical, AnOutlineOfLinesIsAsHighAsBeforeWhenItGetsHalfAsWideInIsometry) {
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix face = program.view().drawingPlane();
  (void)drawLine({face.map(at(0, 0)), face.map(at(60, 0)), face.map(at(60, 20)),
                  face.map(at(0, 20)), face.map(at(0, 0))});
  // Halving 60 mm has to act along the x axis of the front alone. Narrowing the picture on the
  // page would change the slant of its long edges, and the outline would leave its plane.
  program.numberField(cmd::objectSize).change(30 * mm);
  EXPECT_NEAR(*program.numberField(cmd::objectSize, 1).value(), 20 * mm, 5);
}

TEST_F(Technical, ABoltThatWasDrawnByLinesStaysUprightWhenItIsMirrored) {
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix top = program.view().drawingPlane();
  // Makes an open curve from places on the page. The first corner is read before the loop, so the
  // list must not be empty, and it is used again in the loop, so the path begins with a line of no
  // length.
  const auto draw = [&](std::initializer_list<Point> corners) {
    geometry::Path line;
    line.moveTo(*corners.begin());
    for (const Point corner : corners) line.lineTo(corner);
    EXPECT_TRUE(tools::createCurve(program.view(), std::move(line)));
  };
  // Turns a point 8 mm from the middle by 60 degrees for each number and lays it on the top plane.
  // Corner 1 is at about (4, 6.9) mm on that plane. It is rounded once, at the end, so that no
  // errors add up on the way.
  const auto corner = [&](int number) {
    return rounded(top.map(Matrix::rotation(60 * number).map(RealPoint(at(8, 0)))));
  };
  draw({corner(0), corner(1), corner(2), corner(3), corner(4), corner(5), corner(0)});
  for (const int side : {-4, 4}) draw({at(side, -10), at(side, -50)});
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
  // Object 1 is the first of the two lines that run straight down the page, since the hexagon is
  // object 0. Its box has no width at all as long as it stays upright, so even the smallest slant
  // from mirroring is found.
  EXPECT_EQ(hand.boxOf(1).width(), 0);
}

/// In isometry the braces run as the depth does.
TEST_F(Technical, AGateWithTwoBracesHasItsSizeAndTurnsOnTheFront) {
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  (void)filled(document::PathType::rectangle,
               document::Recipe(document::RectangleRecipe{60 * mm, 30 * mm}), front);
  // The braces run from (0, 0) to (30, 30) and from (30, 0) to (60, 30), so they reach the edges
  // of the plate but not beyond. The size that is read for all three must therefore be that of the
  // plate, 60 by 30 mm.
  for (const int left : {0, 30})
    drawLine({rounded(front.map(at(left, 0))), rounded(front.map(at(left + 30, 30)))});
  ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::selectAllObjects));
  EXPECT_NEAR(*program.numberField(cmd::objectSize).value(), 60 * mm, 100);
  EXPECT_NEAR(*program.numberField(cmd::objectSize, 1).value(), 30 * mm, 100);
  program.numberField(cmd::rotationAngle).change(90);
  // After a quarter turn the plate is 30 mm wide and 60 mm high on the front, which is the
  // rectangle given here as left, top, right and bottom. mapBox tells how wide that is on the
  // page, where boxOf measures too.
  EXPECT_NEAR(hand.boxOf(0).width(), front.mapBox({0, 60 * mm, 30 * mm, 0}).width(), 100);
}

TEST_F(Technical, HolesThatWereTurnedOnTheirPlaneAreRoundWhenANewSizeWasTyped) {
  const document::Recipe hole(document::EllipseRecipe{8 * mm, 8 * mm});
  for (const char* name : {"Isometric", "Cabinet"}) {
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    const Matrix top = program.view().drawingPlane();
    for (const UINT inUse : {cmd::planeXZ, cmd::planeXY, cmd::flatPlane}) {
      SCOPED_TRACE(testing::Message() << name << inUse);
      ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, hole,
                                                               then(Matrix::rotation(60), top))));
      ASSERT_TRUE(program.command(inUse));
      program.settle();
      // The first size stretches the hole by 10 / 8 = 1.25 along one axis of the plane, slantwise
      // to its own axes, which were turned by 60 degrees. It is an oval until the other side gets
      // the same factor, and the two together have to give a circle again.
      for (const std::size_t side : {0, 1})
        program.numberField(cmd::objectSize, side).change(10 * mm);
      const document::Node& now = *program.document().GetSelectionInfo().single();
      // The recipe holds the width and height and the transformation the rest, so the two are
      // joined to get the true axes. std::get throws when the content is no longer an ellipse, so
      // a hole that has become something else fails here too.
      const auto& own = std::get<document::EllipseRecipe>(now.details->recipe->content);
      const Matrix flat =
          then(then(Matrix::scaling(own.width, own.height), now.transformation), top.inverted());
      // The entries a and d are the first axis of the hole on the plane, b and e the second. Both
      // must be 10 mm long. The last check is their scalar product, which is zero when they stand
      // at right angles; without it a slanted ellipse with equally long axes would pass. Dividing
      // by 10 mm makes it a length again.
      EXPECT_NEAR(std::hypot(flat.a, flat.d), 10 * mm, 50);
      EXPECT_NEAR(std::hypot(flat.b, flat.e), 10 * mm, 50);
      EXPECT_NEAR((flat.a * flat.b + flat.d * flat.e) / (10 * mm), 0, 50);
    }
  }
}

TEST_F(Technical, AFaceWithItsLinesAndDimensionsStaysOnItsPlaneWhileAnotherOneIsInUse) {
  // The clicks below aim at corners of a slanted face, and the grid would pull them to other
  // places.
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  const document::Recipe shape(document::RectangleRecipe{40 * mm, 20 * mm});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, shape, front)));
  // Kept by its id, because the selection later holds everything or the group, and the
  // transformation of this one shape is to be read.
  const document::NodeId face = program.document().selection().first();
  geometry::Path line;
  line.moveTo(front.map(at(5, 5)));
  line.lineTo(front.map(at(35, 5)));
  ASSERT_TRUE(tools::createCurve(program.view(), std::move(line)));
  ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
  for (const Point place : {at(0, 0), at(40, 0), at(20, 10)}) hand.click(front.map(place));
  ASSERT_TRUE(program.command(cmd::pickTool));
  const auto& angle = program.numberField(cmd::rotationAngle);
  for (const bool isGrouped : {false, true}) {
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    if (isGrouped) ASSERT_TRUE(program.command(cmd::groupObjects));
    for (const UINT other : {cmd::planeXZ, cmd::planeZY}) {
      SCOPED_TRACE(testing::Message() << isGrouped << other);
      ASSERT_TRUE(program.command(other));
      EXPECT_NEAR(*program.numberField(cmd::objectSize).value(), 40 * mm, 5);
      EXPECT_NEAR(*program.numberField(cmd::objectSize, 1).value(), 20 * mm, 5);
      angle.change(90);
      // Taken back to the front, a quarter turn sends the x axis of the face to (0, 1). These are
      // the entries a and d.
      const Matrix flat =
          then(program.document().version().find(face)->transformation, front.inverted());
      EXPECT_NEAR(flat.a, 0, 1e-6);
      EXPECT_NEAR(flat.d, 1, 1e-6);
      // Takes the turn back, so that the next plane starts at 0 degrees again. Otherwise 90 would
      // be typed where 90 is already shown.
      ASSERT_TRUE(program.command(cmd::undo));
    }
  }
  // A whole picture is fitted to the page, but not a face with its holes.
  ASSERT_TRUE(program.command(cmd::flatPlane));
  EXPECT_NEAR(*program.numberField(cmd::objectSize).value(), hand.boxOf(0).width(), 5);
  ASSERT_TRUE(LogObjectDelete(program.document()));
  // The page is still in use here. Both parts begin at the same corner of the front, so their
  // group is as wide as the longer one. The field has to say 40 mm, measured on the front and not
  // on the page.
  for (const int width : {40, 10}) {
    const document::Recipe part(document::RectangleRecipe{width * mm, 8 * mm});
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, part, front)));
  }
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(program.command(cmd::groupObjects));
  EXPECT_NEAR(*program.numberField(cmd::objectSize).value(), 40 * mm, 5);
}

TEST_F(Technical, ATurnedPartIsStretchedWithItsPlateAlsoTheSecondTime) {
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    const Matrix plane = program.view().drawingPlane();
    const document::Recipe plate(document::RectangleRecipe{80 * mm, 60 * mm}),
        brace(document::RectangleRecipe{40 * mm, 8 * mm});
    // The brace is turned by 30 degrees about a place on the plate and then laid onto the top
    // together with it. Its sides run slantwise to the width of the plate, so a stretch along that
    // width also shears it.
    const Matrix turned = then(Matrix::rotation(30, RealPoint(at(20, 20))), plane);
    for (const auto& [recipe, place] : {std::pair(plate, plane), std::pair(brace, turned)})
      ASSERT_TRUE(tools::create(program.view(),
                                tools::shapeOf(document::PathType::rectangle, recipe, place)));
    const std::vector<Point> before = hand.nodesOf(1);
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    // From 80 to 120 is a factor of 1.5 and back to 80 one of 2 / 3, together 1. Each node of the
    // brace must return to its place, which fails if the slant from the first stretch is lost
    // before the second.
    for (const double width : {120, 80}) program.numberField(cmd::objectSize).change(width * mm);
    const std::vector<Point> after = hand.nodesOf(1);
    for (std::size_t i = 0; i < before.size(); ++i)
      EXPECT_LT(length(RealPoint(after.at(i)) - before[i]), 10) << i;
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, AGroupedPlateIsAsLargeAsItIsWithoutItsShadow) {
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // EXPECT_TRUE is used because ASSERT_TRUE returns without a value, which a lambda that gives
  // back an id cannot do. The id is read from the selection, so creating a shape has to leave it
  // selected.
  const auto draw = [&](document::PathType type, const document::Recipe& recipe) {
    EXPECT_TRUE(
        tools::create(program.view(), tools::shapeOf(type, recipe, program.view().drawingPlane())));
    return program.document().selection().first();
  };
  const document::NodeId plate = draw(
      document::PathType::rectangle, document::Recipe(document::RectangleRecipe{40 * mm, 30 * mm}));
  ASSERT_TRUE(LogDropShadowSet(program.document(), Each<effects::Shadow>::alike({})));
  draw(document::PathType::ellipse, document::Recipe(document::EllipseRecipe{10 * mm, 10 * mm}));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(program.command(cmd::groupObjects));
  // The circle of 10 mm begins at the same corner as the plate and lies within it, so the group is
  // 40 mm wide and 60 mm mean a factor of 1.5. If a shadow that reaches beyond the plate were
  // counted, the factor would be smaller and the plate alone would come out below 60 mm.
  program.numberField(cmd::objectSize).change(60 * mm);
  tools::selectOnly(program.document(), {plate});
  EXPECT_NEAR(*program.numberField(cmd::objectSize).value(), 60 * mm, 5);
  EXPECT_NEAR(*program.numberField(cmd::objectSize, 1).value(), 30 * mm, 5);
}

TEST_F(Technical, GroupsAndPenOutlinesGetTheTypedPercentageAndAngleOnWhicheverPlaneTheyLie) {
  // A command can have several fields in the frame, as the scale has one for the width and one for
  // the height. The value goes into each of them in turn, so a scale of 2 doubles both sides.
  const auto change = [&](UINT field, double value) {
    for (const framework::Field& each : program.frame().fieldsOf(field))
      std::get<NumberField>(each).change(value);
  };
  for (const char* name : {"Isometric", "Dimetric"})
    for (const bool isGrouped : {false, true})
      for (const UINT plane : {cmd::planeZY, cmd::planeXY}) {
        SCOPED_TRACE(testing::Message() << name << isGrouped << plane);
        use(name);
        ASSERT_TRUE(program.command(cmd::planeZY));
        const CDrawingPlane side = program.document().version().data().drawingProfile.GetPlaneZY();
        geometry::Path outline = geometry::rectangle(Rect::between({}, at(60, 40)));
        outline.transform(side.GetMatrix());
        ASSERT_TRUE(tools::createCurve(program.view(), std::move(outline)));
        if (isGrouped) {
          filled(document::PathType::ellipse,
                 document::Recipe(document::EllipseRecipe{10 * mm, 10 * mm}), side.GetMatrix());
          ASSERT_TRUE(program.command(cmd::selectAllObjects));
          ASSERT_TRUE(program.command(cmd::groupObjects));
        }
        // Cutting and pasting with a plane chosen in between lets the outline come back while its
        // own plane or another one is in use. The sizes expected below are the same for both.
        ASSERT_TRUE(program.command(cmd::cut));
        ASSERT_TRUE(program.command(plane));
        ASSERT_TRUE(program.command(cmd::paste));
        change(cmd::objectScale, 2);
        change(cmd::rotationAngle, 90);
        // 60 by 40 mm doubled are 120 by 80, and the quarter turn exchanges the sides to 80 by
        // 120. The circle lies inside the outline, so the group has the same size as the outline
        // alone.
        EXPECT_NEAR(*program.numberField(cmd::objectSize).value(), 80 * mm, 10);
        EXPECT_NEAR(*program.numberField(cmd::objectSize, 1).value(), 120 * mm, 10);
        ASSERT_TRUE(LogObjectDelete(program.document()));
      }
}

TEST_F(Technical, APlateIsChangedOnItsPlaneTogetherWithAnUprightLabelInACircle) {
  for (const UINT plane : {cmd::planeXZ, cmd::planeXY}) {
    ASSERT_TRUE(program.command(plane));
    const document::Recipe shape(document::RectangleRecipe{60 * mm, 40 * mm});
    ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, shape,
                                                             program.view().drawingPlane())));
    createArtisticText(program.document(), at(20, 0), "12");
    const document::Recipe circle(document::EllipseRecipe{10 * mm, 10 * mm});
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, circle,
                                                     Matrix::translation(17 * mm, -4 * mm))));
    // With a frame of its own
    ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, shape,
                                                             Matrix::translation(-70 * mm, 0))));
    createArtisticText(program.document(), at(-20, 0), "Beside it");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    // The size is that of the first plate on its own plane. The second plate begins at -70 mm on
    // the page, so a box around the whole selection would be wider than 60 mm.
    EXPECT_NEAR(*program.numberField(cmd::objectSize).value(), 60 * mm, 5);
    // Objects are counted in the order in which they were made: plate, number, ring, second plate
    // and the words beside it. The last of them is what back() gives further down.
    const Rect plate = hand.boxOf(0), label = hand.boxOf(1), ring = hand.boxOf(2);
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    EXPECT_NEAR(double(hand.boxOf(0).height()), double(plate.height()), 5);
    EXPECT_NEAR(double(hand.boxOf(1).width()), double(label.width()), 5);
    // Both lie on the page, and look there as if all were flat.
    program.numberField(cmd::rotationAngle).change(90);
    // The number is turned by a quarter on the page, so its box is now as high as it was wide. The
    // ring is a circle there and keeps its height; turned as part of the slanted plane, it would
    // become an oval.
    EXPECT_NEAR(double(hand.boxOf(1).height()), double(label.width()), 5);
    EXPECT_NEAR(double(hand.boxOf(2).height()), double(ring.height()), 5);
    // The turn is undone so that the next width is typed at 0 degrees. From 60 to 90 mm the plate
    // gets half as wide again and has to keep its height of 40 mm.
    ASSERT_TRUE(program.command(cmd::undo));
    program.numberField(cmd::objectSize).change(90 * mm);
    EXPECT_NEAR(*program.numberField(cmd::objectSize, 1).value(), 40 * mm, 5);
    // So they do in a group that was mirrored before.
    ASSERT_TRUE(program.command(cmd::groupObjects));
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    program.numberField(cmd::objectSize).change(180 * mm);
    const Matrix words = hand.objects().back()->transformation;
    // With b and d at zero the words are neither turned nor slanted, although their group was
    // mirrored and then widened from 90 to 180 mm.
    EXPECT_LT(std::hypot(words.b, words.d), 1e-9);
    // And in a symbol, also where that is made anew.
    ASSERT_TRUE(LogSymbolCreate(program.document(), "Plate"));
    program.numberField(cmd::rotationAngle).change(90);
    for (const bool isMadeAnew : {false, true}) {
      if (isMadeAnew) ASSERT_TRUE(program.command(cmd::cut) && program.command(cmd::paste));
      const Matrix turned = hand.objects().back()->transformation;
      // At a quarter turn a and e hold cos 90 = 0, so anything left in them tells that the words
      // are at another angle or slanted.
      EXPECT_LT(std::hypot(turned.a, turned.e), 1e-9) << isMadeAnew;
    }
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, UprightLabelsStaySoHoweverOftenTheyAreTurnedWithAPlate) {
  WVGDoc& document = program.document();
  for (const bool isGrouped : {false, true}) {
    ASSERT_TRUE(program.command(cmd::planeXZ));
    (void)block({}, 0, at(60, 40), 10);
    createArtisticText(document, at(20, 40), "Detail A");
    const document::Recipe circle(document::EllipseRecipe{10 * mm, 10 * mm});
    ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, circle,
                                                             Matrix::translation(0, 40 * mm))));
    const document::NodeId ring = document.selection().first();
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    if (isGrouped) ASSERT_TRUE(program.command(cmd::groupObjects));
    const auto& width = program.numberField(cmd::objectSize);
    EXPECT_NEAR(*width.value(), 60 * mm, 5) << "without them";
    // The angles add up to 0, and the ring is measured after each. If a turn took on a little of
    // the slant of the plane, the ring would cease to be 10 by 10 mm, and more so with the next
    // turn.
    for (const int degrees : {30, 30, -60}) {
      const auto ground = document::MeasuringGround::byHand(
          document.version(), document::selectedNow(document), EDrawingPlane::xz);
      // The flag false lets the objects turn themselves instead of staying upright while they go
      // round, and the 0 asks for no copies.
      ASSERT_TRUE(technical::rotateExactly(document, ground, toAngle(degrees), {}, false, 0));
      const Rect box = document.version().box(*document.version().find(ring));
      EXPECT_NEAR(double(box.width()), 10 * mm, 0.01 * mm) << isGrouped;
      EXPECT_NEAR(double(box.height()), 10 * mm, 0.01 * mm) << isGrouped;
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

TEST_F(Technical, ASymbolOfFreeLinesIsTurnedAsAPictureUnlessItWasLaidOntoAPlane) {
  geometry::Path arrow;
  arrow.moveTo(at(0, 0));
  for (const Point corner : {at(40, 10), at(0, 20), at(10, 10)}) arrow.lineTo(corner);
  arrow.close();
  ASSERT_TRUE(tools::createCurve(program.view(), std::move(arrow)));
  ASSERT_TRUE(LogSymbolCreate(program.document(), "Arrow"));
  const auto expectSize = [&] {
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    EXPECT_NEAR(*program.numberField(cmd::objectSize).value(), 40 * mm, 5);
    EXPECT_NEAR(*program.numberField(cmd::objectSize, 1).value(), 20 * mm, 5);
  };
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // The arrow reaches over 40 by 20 mm on the page, and that is what the fields must say although
  // the top is in use.
  expectSize();
  ASSERT_TRUE(LogDistortProject(
      program.document(), program.document().version().data().drawingProfile.GetPlaneXZ(), {}));
  // The picture on the page is now slanted, so the same 40 by 20 mm can be read only if the fields
  // have gone over to measuring on the top plane.
  expectSize();
}

TEST_F(Technical, WhatIsDoneAgainIsDoneOnThePlaneOfTheOtherObjectAndWhereItLies) {
  hand.snapToMillimetres();
  WVGDoc& document = program.document();
  const auto draw = [&](UINT plane, double left) {
    EXPECT_TRUE(program.command(plane));
    EXPECT_TRUE(program.command(cmd::rectangleTool));
    hand.drag(at(left, 0), at(left + 30, 0));
    return document.TreeMgr()->FirstSelected();
  };
  const auto planeOf = [&](EDrawingPlane plane) {
    return document.version().data().drawingProfile.planeOf(plane);
  };
  // Gives the four entries of the transformation as seen on the given plane and leaves the place
  // out. Shapes on different planes and at different places can so be compared number by number.
  const auto onPlane = [&](WNodeHandle object, EDrawingPlane plane) {
    const Matrix flat = then(document.version().find(object.GetStaticID())->transformation,
                             planeOf(plane).GetInverseMatrix());
    return std::array{flat.a, flat.b, flat.d, flat.e};
  };
  // Joins a name for the trace with a way to change the selected plate. The first two ways work on
  // the selection and ignore the handle; the two that drag need it to find the corners.
  struct Case {
    const char* name;
    std::function<void(WNodeHandle)> change;
  };
  const Case cases[] = {
      {"typed angle", [&](WNodeHandle) { program.numberField(cmd::rotationAngle).change(30); }},
      {"mirrored", [&](WNodeHandle) { ASSERT_TRUE(program.command(cmd::mirrorLeftToRight)); }},
      {"pulled corner",
       [&](WNodeHandle front) {
         ASSERT_TRUE(program.command(cmd::pickTool));
         const document::Node& node = *document.version().find(front.GetStaticID());
         const Rect box = node.path->pointBox();
         const Point corner = node.transformation.map(Point{box.right, box.top});
         const Point opposite = node.transformation.map(Point{box.left, box.bottom});
         // The drag ends at twice the corner less the opposite one. With the corner at (30, 20)
         // and the opposite one at (0, 0) that is (60, 40), so the plate doubles while the
         // opposite corner stays.
         hand.drag(hand.beside(corner, 6, 4),
                   {2 * corner.x - opposite.x, 2 * corner.y - opposite.y});
       }},
      {"turned by hand", [&](WNodeHandle front) {
         ASSERT_TRUE(program.command(cmd::pickTool));
         // The mode is kept by the document and outlasts the drag, so it is set back to stretching
         // afterwards. Later drags would otherwise turn.
         document.SetDistortMode(EDistortMode::turn);
         const document::Node& node = *document.version().find(front.GetStaticID());
         const Rect box = node.path->pointBox();
         const Point corner = node.transformation.map(Point{box.right, box.top});
         hand.drag(hand.beside(corner, 6, 4), {corner.x, corner.y + 20 * mm});
         document.SetDistortMode(EDistortMode::stretch);
       }}};
  for (const Case& each : cases) {
    SCOPED_TRACE(each.name);
    // The two are made from left to right, so the front plate is drawn last and is the selected
    // one when the change comes. In the other order the change would go to the plate on the top.
    const WNodeHandle top = draw(cmd::planeXZ, 40), front = draw(cmd::planeXY, -70);
    const RealPoint middle = top.GetObjectBBox().centre();
    const auto before = onPlane(front, EDrawingPlane::xy);
    each.change(front);
    const auto changed = onPlane(front, EDrawingPlane::xy);
    EXPECT_NE(changed, before);
    tools::selectOnly(document, {top.GetStaticID()});
    ASSERT_TRUE(program.command(cmd::repeat));
    const auto again = onPlane(top, EDrawingPlane::xz);
    for (std::size_t i = 0; i < again.size(); ++i) EXPECT_NEAR(again[i], changed[i], 1e-6) << i;
    // The plates were drawn 110 mm apart. A centre that moved by less than 30 mm shows that the
    // change was repeated where this plate lies and not about the place of the other.
    EXPECT_LT(length(top.GetObjectBBox().centre() - middle), 30 * mm);
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(document));
  }

  const WNodeHandle first = draw(cmd::planeXY, -70), other = draw(cmd::planeXY, 40);
  const RealPoint middle = other.GetObjectBBox().centre();
  const CDrawingPlane top = planeOf(EDrawingPlane::xz);
  tools::selectOnly(document, {first.GetStaticID()});
  // The first plate is laid onto the top about its own centre. When that is repeated, the other
  // one has to use its own centre too and stay where it is. With the old place kept, it would be
  // moved, as it lies 110 mm away.
  ASSERT_TRUE(LogDistortProject(document, top, rounded(first.GetObjectBBox().centre())));
  tools::selectOnly(document, {other.GetStaticID()});
  ASSERT_TRUE(program.command(cmd::repeat));
  EXPECT_LT(length(other.GetObjectBBox().centre() - middle), 2);
}

TEST_F(Technical, CopiesAlongAnAxisLieAsFarApartAsIsTyped) {
  namespace ui = dialogs::ExactTransformation;
  ASSERT_TRUE(program.command(cmd::moveByValue));
  program.settle();
  // The panel is looked up after the command and after the program has settled. The cast to a
  // reference throws if the window is of another type.
  auto& panel = dynamic_cast<CDialog&>(*program.frame().dockerWindow(transformations));
  // Goes through the keyboard as a user does. The tab at the end leaves the field, so the value is
  // entered before the next one is typed.
  const auto type = [&](int control, const char* text) {
    CWnd& field = *panel.GetDlgItem(control);
    field.SetFocus();
    test_input::type(field, text);
    test_input::key(field, VK_TAB);
  };
  for (const char* name : {"Isometric", "Dimetric"}) {
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    ASSERT_TRUE(program.command(cmd::ellipseTool));
    hand.drag({0, 0}, {5 * mm, 5 * mm});
    // Shapes of the round before stay in the drawing, so the index of the new one is noted. Four
    // copies then make first + 5 objects, and the farthest copy is at first + 4.
    const std::size_t first = hand.objects().size() - 1;
    panel.GetDlgItem<CComboBox>(ui::way)->SetCurSel(3);
    // Choosing an entry from code sends no notification in Win32, so the one that follows a choice
    // by the user is sent by hand. Otherwise the panel would not learn of the new direction.
    panel.SendMessage(WM_COMMAND, {ui::way, CBN_SELENDOK});
    type(ui::distance, "10");
    type(ui::copies, "4");
    test_input::key(*panel.GetDlgItem(ui::copies), VK_RETURN);
    program.settle();
    ASSERT_EQ(hand.objects().size(), first + 5) << name;
    const Matrix flat =
        program.document().version().data().drawingProfile.GetPlaneXZ().GetInverseMatrix();
    // mapVector takes a difference between two places and leaves the shift of the plane out. Four
    // steps of 10 mm are 40 mm along x and nothing along y, both measured on the top and not on
    // the page.
    const RealPoint way =
        flat.mapVector(hand.boxOf(first + 4).centre() - hand.boxOf(first).centre());
    EXPECT_NEAR(way.x, 40 * mm, 10) << name;
    EXPECT_NEAR(way.y, 0, 10) << name;
    // One undo has to take back all four copies together.
    ASSERT_TRUE(program.command(cmd::undo));
    EXPECT_EQ(hand.objects().size(), first + 1);
  }
}

TEST_F(Technical, WhatIsLaidOntoAPlaneIsCopiedOnce) {
  namespace ui = dialogs::ExactTransformation;
  hand.snapToMillimetres();
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag({0, 0}, {20 * mm, 10 * mm});
  ASSERT_TRUE(program.command(cmd::projectOntoPlane));
  program.settle();
  auto& panel = dynamic_cast<CDialog&>(*program.frame().dockerWindow(transformations));
  CWnd& copies = *panel.GetDlgItem(ui::copies);
  copies.SetFocus();
  test_input::type(copies, "3");
  test_input::key(copies, VK_RETURN);
  program.settle();
  // Three copies are typed, but the original and one laid onto the plane are all there is: 2
  // objects and not 4.
  EXPECT_EQ(hand.objects().size(), 2u);
}

TEST_F(Technical, ThingsMoveAsFarAsTheyAreSeenToReachAlongAnAxisOfAnotherPlane) {
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag({0, 0}, {100 * mm, 10 * mm});
  const double height = hand.boxOf(0).height();
  using enum technical::MoveAxis;
  // An axis that rises by 30 degrees gets past a box 10 mm high after 10 / sin 30 = 20 mm, twice
  // the height. To get past its 100 mm sideways would take 100 / cos 30, about 115 mm, so the
  // shorter way counts. The upright axis is past it after the height itself.
  for (const auto& [axis, distance] : {std::pair(x, 2 * height), std::pair(y, height)}) {
    const auto along = technical::along(program.document(), EDrawingPlane::flat, axis);
    EXPECT_NEAR(length(along.unit) * along.distance(0), distance, 0.01 * mm);
    // A negative gap turns the way round, so the extent and the 5 mm are both covered in the
    // opposite direction.
    EXPECT_NEAR(along.distance(-5 * mm), -along.extent - 5 * mm, 1);
  }
}

TEST_F(Technical, SpokesGoOnRoundTheHubTogetherWithTheirNumbersFiguresAndBodies) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  use("Dimetric");
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Version& version = program.document().version();
  const Matrix front = program.view().drawingPlane();
  const document::Recipe bar(document::RectangleRecipe{30 * mm, 4 * mm});
  enum With { number, figure, body };
  for (const auto& [with, turn] : {std::pair(number, 30), {figure, 75}, {body, 180}}) {
    SCOPED_TRACE(with);
    if (with == number) createArtisticText(program.document(), front.map(at(35, 0)), "7");
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, bar, front)));
    if (with == figure) measured(cmd::slantedDimensionTool, front, {at(0, 4), at(30, 4), at(9, 9)});
    if (with == body) pullUp(at(3, 2));
    // The copy is made first and turned afterwards, so the bar itself stays as the first spoke.
    // The two duplicates that follow have to repeat that turn, which gives 1 + 1 + 2 = 4 bars.
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::duplicate));
    const auto ground = document::MeasuringGround::of(
        version, document::selectedNow(program.document()), EDrawingPlane::xy);
    // The hub is 10 mm to the left of the corner of the bar. It is given on the front and mapped
    // to the page, where the centre is expected.
    ASSERT_TRUE(technical::rotateExactly(program.document(), ground, toAngle(turn),
                                         front.map(at(-10, 0)), false, 0));
    for (int i = 0; i < 2; ++i) ASSERT_TRUE(program.command(cmd::duplicate));
    std::vector<Matrix> spokes;
    for (const document::Node* const each : hand.objects()) {
      // The number lies flat on the page, so compared with the page it may be turned but not
      // slanted.
      if (isText(*each) && with == number)
        EXPECT_TRUE(document::isTurned(each->transformation, {}));
      // Numbers, dimensions and the sides of bodies are passed over, so the list holds just the
      // bars, in the order in which they were made.
      if (each->pathType != document::PathType::rectangle) continue;
      spokes.push_back(each->transformation);
      // The turn changes the face of a body but not the way it was pulled, which has to be (3, 2)
      // mm on the page for each copy.
      if (with == body) EXPECT_EQ(wayOf(effectOf(*bodyOf(version, *each))), RealPoint(at(3, 2)));
    }
    ASSERT_EQ(spokes.size(), 4u);
    for (const std::size_t i : {1, 2}) {
      // One step is the inverse of the earlier spoke followed by the later one. Done once more
      // from spoke i, it foretells spoke i + 1, so even steps are proved without working out an
      // angle. The count asserted above keeps i + 1, at most 3, within the list.
      const Matrix next = then(spokes[i], then(spokes[i - 1].inverted(), spokes[i]));
      for (const Point corner : {at(0, 0), at(30, 4)})
        EXPECT_LT(length(spokes[i + 1].map(RealPoint(corner)) - next.map(RealPoint(corner))), 5);
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ObjectsTurnAboutTheCentreThatTheUserHasGivenThem) {
  hand.snapToMillimetres();
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag({0, 0}, {20 * mm, 10 * mm});
  ASSERT_TRUE(LogObjectMoveCentre(program.document(), Point{0, 0}));
  ASSERT_TRUE(program.command(cmd::rotateByValue));
  program.settle();
  auto& panel = dynamic_cast<CDialog&>(*program.frame().dockerWindow(dockerIds::transformations));
  panel.GetDlgItem<WNumbox>(dialogs::ExactTransformation::angle)->SetValue(90);
  // Setting the value from code is followed by the change message that typing would cause, and
  // IDOK then applies the panel.
  panel.SendMessage(WM_COMMAND, {dialogs::ExactTransformation::angle, NBN_CHANGE});
  panel.SendMessage(WM_COMMAND, IDOK);
  program.settle();
  // The rectangle is given as left, top, right and bottom. Turned by 90 degrees about (0, 0), the
  // plate of 20 by 10 mm lies from -10 to 0 across and from 0 to 20 mm upwards. About its own
  // middle (10, 5) it would lie from 5 to 15 and from -5 to 15 mm.
  EXPECT_EQ(hand.boxOf(0), (Rect{-10 * mm, 20 * mm, 0, 0}));

  auto& centre = *panel.GetDlgItem<WNumbox>(dialogs::ExactTransformation::centreX);
  EXPECT_EQ(centre.GetValue(), 0);
  // The zero point moves by 5 mm while the centre stays where it is, so the field has to say 0 - 5
  // = -5 mm.
  setZero(*program.document().GetDocPrefs(), program.document().version(), {5 * mm, 0});
  program.settle();
  EXPECT_EQ(centre.GetValue(), -5 * mm) << "places are told from the zero point";
}

TEST_F(Technical, AHousingWithItsCoverTurnsOnTheSpotAlsoByItsFrameAndByThePanel) {
  namespace ui = dialogs::ExactTransformation;
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-120, -200), at(360, 200));
  ASSERT_TRUE(program.command(cmd::rotateByValue));
  program.settle();
  auto& panel = dynamic_cast<CDialog&>(*program.frame().dockerWindow(dockerIds::transformations));
  const std::pair<const char*, std::function<void()>> ways[] = {
      {"by its frame",
       [&] {
         document.SetDistortMode(EDistortMode::turn);
         tools::SelectionBox frame(program.view(), tools::SelectionBox::Use::measuring);
         const RealPoint corner = frame.current().shownAt(tools::Handle::topRight);
         // A half turn takes a corner to its mirror image through the centre, twice the centre
         // less the corner, so the drag ends there.
         hand.drag(rounded(corner), rounded(frame.centre() * 2 - corner), {.control = true});
       }},
      {"by the panel", [&] {
         panel.GetDlgItem<WNumbox>(ui::angle)->SetValue(180);
         panel.SendMessage(WM_COMMAND, {ui::angle, NBN_CHANGE});
         panel.SendMessage(WM_COMMAND, IDOK);
         program.settle();
       }}};
  for (const auto& [name, turn] : ways)
    for (const int height : {4, 20}) {
      SCOPED_TRACE(testing::Message() << name << ", " << height << " mm high");
      (void)block({}, 0, at(200, 120), 10);
      // The housing stands on the plate of 10 mm, and the cover on the housing, at 10 + height.
      // Both have the same outline on the floor, and the height of the housing is what differs
      // between the rounds.
      const document::NodeId housing = block(at(80, 25), 10, at(90, 70), height),
                             cover = block(at(80, 25), 10 + height, at(90, 70), 3);
      ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::pickTool));
      tools::selectOnly(document, {housing, cover});
      program.settle();
      turn();
      document.SetDistortMode(EDistortMode::stretch);
      // The corner where its outline begins lies where the opposite one was.
      const document::Node& shape = *document.version().find(housing);
      // The outline reaches from (80, 25) to (80 + 90, 25 + 70) = (170, 95), with its middle at
      // (125, 60). A half turn about that middle takes the first corner exactly to the opposite
      // one. A centre taken from the picture on the page would depend on the height as well, and
      // the housing would wander off.
      EXPECT_LT(length(shape.transformation.map(RealPoint()) - inSpace(170, 95, 10)), 0.1 * mm);
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
    }
}

TEST_F(Technical, WhatStaysUprightDoesSoWithAShadowOrAClone) {
  hand.snapToMillimetres();
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag({0, 0}, {20 * mm, 10 * mm});
  WVGDoc& document = program.document();
  const WNodeHandle plate = document.TreeMgr()->FirstSelected();
  ASSERT_TRUE(LogDropShadowSet(document, Each<effects::Shadow>::alike({})));
  const auto clones = LogClone({document, {plate}}, {0, 30 * mm});
  ASSERT_TRUE(clones);
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  // The flag true keeps the objects upright. The plate is 20 by 10 mm, so a real quarter turn
  // would leave a width of 10 mm where 20 is expected for both the plate and its clone.
  ASSERT_TRUE(technical::rotateExactly(document, {}, toAngle(90), {}, true, 0));
  for (const WNodeHandle& each : {plate, clones->front()})
    EXPECT_EQ(each.GetObjectBBox().width(), 20 * mm);
}

TEST_F(Technical, WhatGoesRoundAPlaceUprightDoesSoWhenThatIsRepeated) {
  hand.snapToMillimetres();
  WVGDoc& document = program.document();
  for (const int copies : {0, 2}) {
    std::vector<document::NodeId> plates;
    for (const double left : {30, 60}) {
      ASSERT_TRUE(program.command(cmd::rectangleTool));
      hand.drag(at(left, 0), at(left + 20, 4));
      plates.push_back(document.selection().first());
    }
    tools::selectOnly(document, {plates[0]});
    ASSERT_TRUE(technical::rotateExactly(document, {}, toAngle(60), {}, true, copies));
    tools::selectOnly(document, {plates[1]});
    ASSERT_TRUE(program.command(cmd::repeat));
    // Without copies the two plates remain; with two copies for each of them there are 2 + 2 * 2 =
    // 6 objects.
    ASSERT_EQ(hand.objects().size(), std::size_t(2 + 2 * copies));
    // A plate of 20 by 4 mm that was itself turned by 60 degrees would be 20 * sin 60 + 4 * cos
    // 60, about 19.3 mm high. A height of 4 mm therefore shows that it stayed upright, for the
    // repeated turn as for the first.
    for (std::size_t i = 0; i < hand.objects().size(); ++i)
      EXPECT_NEAR(hand.boxOf(i).height(), 4 * mm, 3) << copies << " copies, " << i;
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

TEST_F(Technical, FramesForTextAreAsLargeAsTheyAreDraggedWhicheverPlaneIsInUse) {
  for (const UINT plane : {cmd::flatPlane, cmd::planeXY, cmd::planeXZ, cmd::planeZY}) {
    ASSERT_TRUE(program.command(plane));
    ASSERT_TRUE(program.command(cmd::textTool));
    hand.drag(at(0, 0), at(60, -20));
    test_input::type(program.view(), "Note");
    hand.key(VK_ESCAPE);
    // The box is measured on the page, so 60 by 20 mm are found only if the frame lies flat there
    // and was not slanted by the plane in use.
    const Rect frame = program.document().version().box(*last());
    EXPECT_NEAR(frame.width(), 60 * mm, 2 * mm) << plane;
    EXPECT_NEAR(frame.height(), 20 * mm, 2 * mm) << plane;
  }
}

TEST_F(Technical, ATextThatIsLaidOntoAPlaneIsAsLargeAsItsFrameAndNotAsItsLetters) {
  ASSERT_TRUE(program.command(cmd::textTool));
  hand.drag(at(0, 0), at(60, -20));
  test_input::type(program.view(), "Note");
  hand.key(VK_ESCAPE);
  // Noted before the text is laid onto the plane, because its box on the page is another one
  // afterwards. The single word is much shorter than the frame of 60 mm, so a size taken from the
  // letters would not match.
  const Rect frame = program.document().version().box(*last());
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const CDrawingPlane top = program.document().version().data().drawingProfile.GetPlaneXZ();
  ASSERT_TRUE(LogDistortProject(program.document(), top, {}));
  EXPECT_NEAR(*program.numberField(cmd::objectSize).value(), frame.width(), 5);
  EXPECT_NEAR(*program.numberField(cmd::objectSize, 1).value(), frame.height(), 5);
}

TEST_F(Technical, AFrameOfTextGetsWiderWithoutItsLettersAlsoTurnedOrOnAPlane) {
  using enum EDrawingPlane;
  for (const auto [lies, command] : {std::pair{flat, cmd::flatPlane},
                                     {xy, cmd::planeXY},
                                     {xz, cmd::planeXZ},
                                     {zy, cmd::planeZY}}) {
    WVGDoc& document = program.document();
    const WNodeHandle text = createFramedText(document, Rect::between(at(0, 0), at(60, 20)));
    ASSERT_TRUE(setWords(text, "Keep dry") && program.command(cmd::selectAllObjects));
    const CDrawingPlane plane = document.version().data().drawingProfile.planeOf(lies);
    ASSERT_TRUE(lies == flat ? LogDistortRotate(document, toAngle(90), {})
                             : LogDistortProject(document, plane, {}).result());
    ASSERT_TRUE(program.command(command));
    const auto& width = program.numberField(cmd::objectSize);
    // The four entries that tell size, slant and angle of the letters, without their place, which
    // may move. They are compared exactly, as a wider frame should not touch them at all.
    const auto letters = [&] {
      const Matrix place = matrixOfText(text);
      return std::array{place.a, place.b, place.d, place.e};
    };
    const auto before = letters();
    width.change(*width.value() * 1.2);
    EXPECT_EQ(letters(), before) << int(lies);
    const text::Frame frame = *frameOfText(text);
    // Turned by 90 degrees on the page, the frame has its own height lying across, so the factor
    // 1.2 makes 24 of its 20 mm and the width stays 60. On a plane it makes 72 of the 60 mm and
    // the height stays 20.
    EXPECT_NEAR(frame.width, (lies == flat ? 60 : 72) * mm, 5) << int(lies);
    EXPECT_NEAR(frame.height, (lies == flat ? 24 : 20) * mm, 5) << int(lies);
    ASSERT_TRUE(LogObjectDelete(document));
  }
}

TEST_F(Technical, APartKeepsItsPlaneHoweverOftenItIsStretchedAndTurnedThere) {
  for (const char* name :
       {"Isometric", "Dimetric", "Trimetric", "Isometric from below", "Dimetric from the left"}) {
    use(name);
    for (const EDrawingPlane lies :
         {EDrawingPlane::flat, EDrawingPlane::xy, EDrawingPlane::zy, EDrawingPlane::xz}) {
      program.view().setActivePlane(lies);
      // Fixed to the plane on which the part is made, so its size can be measured there whichever
      // plane is in use and whatever the fields say.
      const document::MeasuringGround ground(
          program.document().version().data().drawingProfile.planeOf(lies));
      const document::Recipe plate(document::RectangleRecipe{60 * mm, 40 * mm});
      ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate,
                                                               ground.plane().GetMatrix())));
      const document::NodeId part = program.document().selection().first();
      // A part on a slanted plane is changed while another one is in use, so its plane has to be
      // found from the part itself. A part on the page is changed with the page in use.
      if (lies != EDrawingPlane::flat)
        ASSERT_TRUE(program.command(lies == EDrawingPlane::xy ? cmd::planeXZ : cmd::planeXY));
      // The first width is typed at 0 degrees, the next after a turn by 15 and the last after
      // another 15. From the second on, the stretch runs slantwise to the sides, so the part
      // becomes slanted in its plane and must still lie on it.
      for (const int width : {80, 50, 70}) {
        program.settle();
        program.numberField(cmd::objectSize).change(width * mm);
        EXPECT_NEAR(ground.sizeOf(program.document().version(), {part}).x, width * mm, 5)
            << name << " on " << int(lies);
        ASSERT_TRUE(
            LogDistortProjectedRotate(program.document(), ground, 15 * angleUnitsPerDegree, {}));
      }
      program.view().setActivePlane(lies);
      ASSERT_TRUE(program.command(cmd::copy));
      // The top goes to the side and the others go to the top, so the copy is pasted while another
      // plane than its own is in use. It is then measured on that new plane.
      const EDrawingPlane onto = lies == EDrawingPlane::xz ? EDrawingPlane::zy : EDrawingPlane::xz;
      program.view().setActivePlane(onto);
      ASSERT_TRUE(program.command(cmd::paste));
      program.settle();
      program.numberField(cmd::objectSize).change(65 * mm);
      const document::MeasuringGround there(
          program.document().version().data().drawingProfile.planeOf(onto));
      EXPECT_NEAR(
          there.sizeOf(program.document().version(), document::selectedNow(program.document())).x,
          65 * mm, 5)
          << name << " from " << int(lies);
      // First the pasted copy goes, which is the selection, and then everything that is left.
      ASSERT_TRUE(LogObjectDelete(program.document()));
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      ASSERT_TRUE(LogObjectDelete(program.document()));
    }
  }
}

TEST_F(Technical, TwoPlatesArePulledByTheirFrameWhereTheyWereDrawnHoweverFarApartTheyLie) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-150, -150), at(150, 150));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  using enum EDrawingPlane;
  for (const auto& [isOutline, drawnOn] : {std::pair(false, xz), {true, xz}, {true, flat}}) {
    const document::MeasuringGround ground(
        document.version().data().drawingProfile.planeOf(drawnOn));
    for (const Point other : {at(40, 40), at(60, 35)}) {
      SCOPED_TRACE(testing::Message() << isOutline << int(drawnOn) << other.y);
      std::vector<document::NodeId> plates;
      for (const Point corner : {Point(), other}) {
        // The shift comes first, so it is measured on the plane on which the plates are drawn. For
        // an outline this matrix goes into its points; for a rectangle it is handed over as the
        // place.
        const Matrix place =
            then(Matrix::translation(corner.x, corner.y), ground.plane().GetMatrix());
        geometry::Path outline = geometry::rectangle(Rect::between(Point(), at(20, 20)));
        outline.transform(place);
        const document::Recipe plate(document::RectangleRecipe{20 * mm, 20 * mm});
        ASSERT_TRUE(
            isOutline ? tools::createCurve(program.view(), std::move(outline))
                      : tools::create(program.view(),
                                      tools::shapeOf(document::PathType::rectangle, plate, place)));
        plates.push_back(document.selection().first());
      }
      ASSERT_TRUE(program.command(cmd::pickTool));
      tools::selectOnly(document, plates);
      tools::SelectionBox frame(program.view(), tools::SelectionBox::Use::measuring);
      // The pointer must take hold where the handle is shown, but the distance is measured between
      // the true places of the right and the left side. Pulling by the whole width of the frame
      // doubles it, so each plate goes from 20 to 40 mm and keeps its height.
      const RealPoint side = frame.current().placeOf(tools::Handle::right),
                      handle = frame.shownAt(tools::Handle::right),
                      way = side - frame.placeOf(tools::Handle::left);
      hand.drag(rounded(handle), rounded(handle + way));
      for (const document::NodeId plate : plates) {
        const RealPoint size = ground.sizeOf(document.version(), {plate});
        // The drag can aim no finer than one pixel, so the pulled side gets that tolerance, while
        // the untouched height gets a much smaller fixed one.
        EXPECT_NEAR(size.x, 40 * mm, hand.pixel());
        EXPECT_NEAR(size.y, 20 * mm, 10);
      }
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      ASSERT_TRUE(LogObjectDelete(document));
    }
  }
}

TEST_F(Technical, AHoleStaysInItsPlateWhenThatIsTurnedBehindAPulledUpOne) {
  WVGDoc& document = program.document();
  const document::Version& version = document.version();
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix top = program.view().drawingPlane();
  const auto draw = [&](document::PathType type, const document::Recipe& recipe, Point corner) {
    const Matrix place = then(Matrix::translation(corner.x, corner.y), top);
    EXPECT_TRUE(tools::create(program.view(), tools::shapeOf(type, recipe, place)));
    return document.handle(document.selection().first());
  };
  const document::Recipe rectangle(document::RectangleRecipe{40 * mm, 30 * mm});
  draw(document::PathType::rectangle, rectangle, at(0, 0));
  // Makes a body of the first plate by pulling it 10 mm along the second axis of the drawing,
  // before the plate with the hole is drawn.
  pullUp(rounded(version.data().drawingProfile.axes()[1] * (10.0 * mm)));
  const WNodeHandle plate = draw(document::PathType::rectangle, rectangle, at(-45, 0));
  const WNodeHandle hole =
      draw(document::PathType::ellipse, document::Recipe(document::EllipseRecipe{8 * mm, 8 * mm}),
           at(-16, 16));
  ASSERT_TRUE(turnOnFloor(*LogGroup({document, {plate, hole}}), 180));
  // The plate reaches from (-45, 0) to (-5, 30), with its middle at (-25, 15), and the hole of 8
  // mm at (-16, 16) has its centre at (-12, 20). Half a turn takes that to (-50 + 12, 30 - 20) =
  // (-38, 10). Any other centre of the turn would give another place.
  const RealPoint middle = version.box(*version.find(hole.GetStaticID())).centre();
  EXPECT_LT(length(middle - top.map(RealPoint(at(-38, 10)))), 10);
}

TEST_F(Technical, AContourRunsAsFarAroundAPlateOnItsPlaneAsIsTypedAlsoOnceThatIsTurned) {
  lookWithoutGrid(at(-60, -60), at(120, 130));
  disc(EDrawingPlane::xz, inSpace(30, 20, 0), 20);
  ASSERT_TRUE(program.command(cmd::contourTool));
  hand.drag(inSpace(50, 20, 0), inSpace(58, 20, 0));
  // The drag by 8 mm only brings the contour into being; the typed 5 mm then replace that
  // distance. Around a disc with a radius of 20 mm the contour is a circle of 25 mm.
  program.numberField(cmd::contourStepsAndDistance, 1).change(5 * mm);
  const document::Version& version = program.document().version();
  const CDrawingPlane floor = version.data().drawingProfile.GetPlaneXZ();
  for (int turns = 0; turns < 2; ++turns) {
    const document::Node& ring = *hand.objects().front();
    geometry::Path line = *ring.path;
    // The outline is taken back to the floor, since an even distance there is an uneven one on the
    // page. Three places on each segment are checked, so a curve that is right just at its nodes
    // does not pass.
    line.transform(then(ring.transformation, floor.GetInverseMatrix()));
    for (const geometry::SegmentPlace place : segmentsOf(line))
      for (const double t : {0., 0.3, 0.6})
        EXPECT_NEAR(length(place.segment().at(t) - RealPoint(at(30, 20))) / mm, 25, 0.05) << turns;
    // The first round checks the contour as it was made and the second after a turn by 70 degrees.
    ASSERT_TRUE(turnOnFloor(program.document().handle(program.document().selection().first()), 70));
  }
}

TEST_F(Technical, ALengthToTheBoxAroundATiltedPlateStaysWhenBothPlatesAreTurned) {
  using document::LinkRole;
  WVGDoc& document = program.document();
  const CDrawingProfile& profile = document.version().data().drawingProfile;
  const document::MeasuringGround floor(profile.GetPlaneXZ());
  std::array<document::NodeId, 2> plates{};
  for (const int i : {0, 1}) {
    const WNodeHandle plate =
        filled(document::PathType::rectangle,
               document::Recipe(document::RectangleRecipe{40 * mm, 20 * mm}),
               then(Matrix::translation(i * 60 * mm, 0), profile.matrixOf(EDrawingPlane::xz)));
    plates[std::size_t(i)] = plate.GetStaticID();
  }
  const std::vector<document::Link> ties{
      {LinkRole::start, plates[0], 2},
      {LinkRole::end, plates[1], document::snapIndex::firstCorner}};
  document::DimensionRecipe recipe;
  recipe.kind = document::DimensionRecipe::Kind::horizontal;
  recipe.plane = profile.matrixOf(EDrawingPlane::xy);
  // The ends of the dimension are taken from the very points to which it is tied, so the drawn
  // places and the ties agree from the start.
  const auto placeOf = [&](const document::Link& tie) {
    return rounded(*objectPoint(document.version(), *document.version().find(tie.node), tie.point));
  };
  recipe.start = placeOf(ties[0]);
  recipe.end = placeOf(ties[1]);
  recipe.text = {recipe.end.x, recipe.end.y + 30 * mm};
  document::NodeId length = document::noNode;
  // The id leaves the edit through the captured variable, because the lambda has to return a
  // Result. The words "1" are just a beginning; what counts is read after the turns.
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    length = tools::addDimension(draft, recipe, "1", ties,
                                 document::Spot::frontOf(draft.version().data().activeLayer));
    return Result();
  }));
  const auto turn = [&](const std::vector<document::NodeId>& parts) {
    ASSERT_TRUE(LogDistortProjectedRotate({document, document.handles(parts)}, floor,
                                          30 * angleUnitsPerDegree, {}));
  };
  // Turned one at a time, the plates are tilted and the figure may change. It is noted after both
  // turns.
  for (const document::NodeId plate : {plates[1], plates[0]}) turn({plate});
  const std::string tilted = figureOf(length);
  // Now both turn together as one piece, so their places to each other stay the same and the
  // figure must be exactly the same text.
  turn({plates[0], plates[1]});
  EXPECT_EQ(figureOf(length), tilted);
}
