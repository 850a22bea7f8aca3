// Drawing in projection, as a technical illustrator does it.

#include <gtest/gtest.h>

#include <numbers>

#include "base/Files.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/MeasuringGround.h"
#include "document/MeasuringPlane.h"
#include "document/Paper.h"
#include "document/Pick.h"
#include "document/PointSharing.h"
#include "document/ShownAxes.h"
#include "document/TUSR.h"
#include "document/Within.h"
#include "document/operations/Arranging.h"
#include "document/operations/Containers.h"
#include "document/operations/Objects.h"
#include "document/operations/Projection.h"
#include "document/operations/Properties.h"
#include "document/operations/Symbols.h"
#include "document/operations/TimeLines.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Alignment.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/PagePaths.h"
#include "document/operations/shapes/Shaping.h"
#include "document/preferences/WPrefsApp.h"
#include "document/snapping/ObjectPoints.h"
#include "effects/extrusion/Extrusion.h"
#include "effects/shadow/Shadow.h"
#include "fills/Fill.h"
#include "fills/Outline.h"
#include "geometry/Arcs.h"
#include "geometry/Shapes.h"
#include "geometry/Subpaths.h"
#include "harness/Unlogged.h"
#include "harness/User.h"
#include "module/app/WVGApp.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"
#include "module/technical/MeasureFields.h"
#include "module/technical/PagePick.h"
#include "module/technical/PlaneTransforms.h"
#include "module/technical/Profiles.h"
#include "module/technical/W3DImport.h"
#include "names/commands.h"
#include "names/dialogs/ExactTransformation.h"
#include "names/dialogs/ProjectedAxes.h"
#include "names/dialogs/Shaping.h"
#include "src/states/Hand.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "tools/base/SelectionBox.h"
#include "tools/base/StateMachine.h"
#include "tools/dimension/Dimension.h"
#include "tools/extrude/ExtrudeTool.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/WNumbox.h"

using framework::ChoiceField;
using framework::NumberField;

namespace {

constexpr std::int32_t mm = unitsPerMillimetre;
constexpr GUID transformations = "259815bc-41a3-4e1f-9b0c-772a958243dd"_guid;

class Technical : public testing::Test {
 protected:
  const document::Node* last() const { return hand.objects().back(); }
  void use(const char* name) {
    const auto& known = technical::knownProfiles();
    const auto profile = std::ranges::find_if(
        known, [&](const technical::KnownProfile& each) { return each.profile.name == name; });
    ASSERT_NE(profile, known.end());
    ASSERT_TRUE(technical::useProfile(program.document(), profile->profile));
  }
  /// Where much lies beside the grid.
  void useGridInDimetricProjection() {
    hand.snapToMillimetres();
    use("Dimetric");
    program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-40, -40), at(50, 50)));
  }

  /// Lays a shape on the top plane, so high above the ground, and gives it a body down to that.
  WNodeHandle standing(document::PathType type, const document::Recipe& recipe, Point corner,
                       int height) {
    const CDrawingProfile& profile = program.document().version().data().drawingProfile;
    const RealPoint up =
        profile.matrixOf(EDrawingPlane::xy).mapVector(RealPoint{0, double(height)});
    const Matrix place =
        then(Matrix::translation(corner.x, corner.y),
             then(profile.matrixOf(EDrawingPlane::xz), Matrix::translation(up.x, up.y)));
    EXPECT_TRUE(tools::create(program.view(), tools::shapeOf(type, recipe, place)));
    const WNodeHandle shape = program.document().handle(program.document().selection().first());
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                  .point = rounded(up * -1)};
    EXPECT_TRUE(LogExtrude({program.document(), {shape}}, Each<effects::Extrusion>::alike(body)));
    return shape;
  }

  /// About its own middle.
  Result turnOnFloor(const WNodeHandle& machine, double degrees) {
    const document::Subject it(program.document(), {machine});
    const CDrawingProfile& profile = program.document().version().data().drawingProfile;
    const CDrawingPlane floor = profile.GetPlaneXZ();
    const Point middle = rounded(floor.GetMatrix().map(boxOnPlane(it, floor).centre()));
    return LogDistortProjectedRotate(it, {profile, EDrawingPlane::xz}, toAngle(degrees), middle);
  }

  WNodeHandle filled(document::PathType type, const document::Recipe& recipe, const Matrix& place) {
    EXPECT_TRUE(tools::create(program.view(), tools::shapeOf(type, recipe, place)));
    EXPECT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::white()))));
    return program.document().handle(program.document().selection().first());
  }

  /// Gives what is selected a body that stands on it.
  void pullUp(Point way) {
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelFront, .point = way};
    EXPECT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
  }

  /// Of a box that has this corner on the front plane.
  void drawSide(EDrawingPlane lies, Point corner, int width, int height) {
    const CDrawingProfile& profile = program.document().version().data().drawingProfile;
    const Point there = profile.matrixOf(EDrawingPlane::xy).map(corner);
    const Matrix place = then(profile.matrixOf(lies), Matrix::translation(there.x, there.y));
    const document::Recipe side(document::RectangleRecipe{width * mm, height * mm});
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, side, place)));
  }

  /// What a dimension says that is clicked at these places of a plane.
  std::string measured(UINT tool, const Matrix& plane, std::initializer_list<Point> places) {
    EXPECT_TRUE(program.command(tool));
    for (const Point place : places) hand.click(plane.map(place));
    const document::Version& version = program.document().version();
    return tools::wordsOf(version, *version.find(program.document().selection().first()));
  }

  mutable RunningProgram program;
  Hand hand{program};
  User user{program.frame()};
};

}  // namespace

TEST_F(Technical, ShapesHaveTheirTrueSizeAndAngleOnAPlane) {
  for (const char* name : {"Isometric", "Dimetric"}) {
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXY));
    ASSERT_TRUE(program.command(cmd::rectangleTool));
    hand.drag({0, 0}, {30 * mm, 20 * mm});
    const auto& size = program.frame().fieldsOf(cmd::objectSize);
    const auto& angle = std::get<NumberField>(program.frame().fieldsOf(cmd::rotationAngle)[0]);
    EXPECT_NEAR(*angle.value(), 0, 1e-6) << name;
    angle.change(90);
    std::get<NumberField>(size[0]).change(1.5 * mm);
    std::get<NumberField>(size[0]).change(60 * mm);
    std::get<NumberField>(size[1]).change(10 * mm);
    const CDrawingPlane front = program.document().version().data().drawingProfile.GetPlaneXY();
    geometry::Path outline = *last()->path;
    outline.transform(last()->transformation);
    outline.transform(front.GetInverseMatrix());
    const Rect flat = outline.pointBox();
    EXPECT_NEAR(flat.width(), 60 * mm, 3) << name;
    EXPECT_NEAR(flat.height(), 10 * mm, 3) << name;
    // At 45 degrees it could also have been stretched on the page and turned there.
    angle.change(45);
    EXPECT_NEAR(*std::get<NumberField>(size[0]).value(), 70 * mm * std::sqrt(0.5), 3) << name;
    EXPECT_NEAR(*angle.value(), 45, 1e-4) << name;
    angle.change(90);
    // The one on which it was drawn, whichever is in use.
    for (const UINT other : {cmd::planeXZ, cmd::flatPlane, cmd::planeXY}) {
      ASSERT_TRUE(program.command(other));
      EXPECT_NEAR(*std::get<NumberField>(size[0]).value(), 60 * mm, 3) << name << other;
      EXPECT_NEAR(*angle.value(), 90, 1e-6) << name << other;
    }
    EXPECT_EQ(document::MeasuringGround::byHand(program.document().version(),
                                                document::selectedNow(program.document()),
                                                EDrawingPlane::xz)
                  .plane()
                  .GetMatrix(),
              front.GetMatrix());
  }
}

TEST_F(Technical, PlatesOfADimetricDrawingKeepTheirPlaneWhenTheyGetHalfAsWideAgain) {
  use("Dimetric");
  const auto& size = program.frame().fieldsOf(cmd::objectSize);
  const auto& width = std::get<NumberField>(size[0]);
  const auto& height = std::get<NumberField>(size[1]);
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

TEST_F(Technical, ShapesOfATypedSizeStayOnTheTopPlaneWhenTheyAreTurnedBy45Degrees) {
  const auto& size = program.frame().fieldsOf(cmd::objectSize);
  const auto& angle = std::get<NumberField>(program.frame().fieldsOf(cmd::rotationAngle)[0]);
  for (const auto& [tool, inUse] : {std::pair{cmd::rectangleTool, cmd::planeXZ},
                                    {cmd::ellipseTool, cmd::planeXZ},
                                    {cmd::rectangleTool, cmd::flatPlane}}) {
    ASSERT_TRUE(program.command(cmd::planeXZ));
    ASSERT_TRUE(program.command(tool));
    hand.drag({0, 0}, {30 * mm, 2 * mm});
    std::get<NumberField>(size[0]).change(80 * mm);
    std::get<NumberField>(size[1]).change(12 * mm);
    ASSERT_TRUE(program.command(inUse));
    for (const double turn : {45, 90}) {
      angle.change(turn);
      EXPECT_NEAR(*angle.value(), turn, 1e-4);
    }
    EXPECT_NEAR(*std::get<NumberField>(size[0]).value(), 12 * mm, 5);
    EXPECT_NEAR(*std::get<NumberField>(size[1]).value(), 80 * mm, 5);
  }
}

TEST_F(Technical, APlateThatWasMadeLongerIsTurnedByWhatIsTypedHoweverItStandsOnThePage) {
  const auto& angle = std::get<NumberField>(program.frame().fieldsOf(cmd::rotationAngle)[0]);
  // Once it has got a hole or a notch, a plate is a curve.
  for (const auto& [name, longer, isCurve] :
       {std::tuple("Isometric", 1.1, false), {"Dimetric", 3.0, false}, {"Isometric", 1.5, true}}) {
    SCOPED_TRACE(testing::Message() << name << isCurve);
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    const Matrix top = program.view().drawingPlane();
    const document::Recipe plate(document::RectangleRecipe{60 * mm, 20 * mm});
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate, top)));
    if (isCurve) ASSERT_TRUE(program.command(cmd::convertToCurves));
    const auto& scale = std::get<NumberField>(program.frame().fieldsOf(cmd::objectScale)[1]);
    scale.change(longer);
    EXPECT_NEAR(*scale.value(), longer, 1e-3);
    for (const double turn : {45, 90}) {
      angle.change(turn);
      EXPECT_NEAR(*angle.value(), turn, 1e-3);
    }
    const Matrix flat = then(last()->transformation, top.inverted());
    EXPECT_NEAR(flat.a, 0, 1e-3);
  }
}

TEST_F(Technical, AnOutlineOfLinesStaysOnItsPlaneWhenItIsTurnedBy45DegreesAndFurther) {
  const auto& angle = std::get<NumberField>(program.frame().fieldsOf(cmd::rotationAngle)[0]);
  for (const auto& [plane, turn] : {std::pair(cmd::planeXY, 45), {cmd::planeZY, 135}}) {
    SCOPED_TRACE(plane);
    ASSERT_TRUE(program.command(plane));
    const Matrix face = program.view().drawingPlane();
    geometry::Path bracket;
    bracket.moveTo(face.map(at(0, 0)));
    for (const Point corner : {at(60, 0), at(60, 15), at(55, 20), at(0, 20), at(0, 0)})
      bracket.lineTo(face.map(corner));
    bracket.close();
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(bracket)));
    for (const int each : {turn, turn + 5}) {
      angle.change(each);
      EXPECT_NEAR(*angle.value(), each, 1e-3);
    }
    EXPECT_TRUE(document::isTurned(then(face, last()->transformation), face));
  }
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
      const auto& size = program.frame().fieldsOf(cmd::objectSize);
      for (const std::size_t side : {0, 1}) std::get<NumberField>(size[side]).change(10 * mm);
      const document::Node& now = *program.document().GetSelectionInfo().single();
      const auto& own = std::get<document::EllipseRecipe>(now.details->recipe->content);
      const Matrix flat =
          then(then(Matrix::scaling(own.width, own.height), now.transformation), top.inverted());
      EXPECT_NEAR(std::hypot(flat.a, flat.d), 10 * mm, 50);
      EXPECT_NEAR(std::hypot(flat.b, flat.e), 10 * mm, 50);
      EXPECT_NEAR((flat.a * flat.b + flat.d * flat.e) / (10 * mm), 0, 50);
    }
  }
}

TEST_F(Technical, ALeverTurnsAboutThePivotThatIsSeenOnItsTopAndKeepsWhatStandsThereAlsoMirrored) {
  const document::Version& version = program.document().version();
  const document::Recipe lever(document::RectangleRecipe{40 * mm, 10 * mm}),
      pin(document::EllipseRecipe{4 * mm, 4 * mm});
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXY));
    const Matrix plate = program.view().drawingPlane();
    const RealPoint depth = version.data().drawingProfile.wayToViewer() * (6.0 * mm);
    const Matrix top = then(plate, Matrix::translation(depth.x, depth.y));
    const document::NodeId foot = filled(document::PathType::rectangle, lever, plate).GetStaticID();
    pullUp(rounded(depth));
    const Matrix place = then(Matrix::translation(33 * mm, 3 * mm), top);
    const document::NodeId standing = filled(document::PathType::ellipse, pin, place).GetStaticID();
    pullUp(rounded(depth));
    // Seen flat, as high as the top of the lever.
    const auto placeOf = [&](document::NodeId part, Point own) {
      const document::Node& shape = *version.find(part);
      const RealPoint up = part == foot ? wayOf(effectOf(*bodyOf(version, shape))) : RealPoint();
      return top.inverted().map(shape.transformation.map(RealPoint(own)) + up);
    };
    const Matrix turn = Matrix::rotation(30, RealPoint(at(5, 5)));
    tools::selectOnly(program.document(), {foot, standing});
    const document::MeasuringGround ground(version.data().drawingProfile, EDrawingPlane::xy);
    ASSERT_TRUE(technical::rotateExactly(program.document(), ground, toAngle(30), top.map(at(5, 5)),
                                         false, 0));
    EXPECT_LT(length(placeOf(foot, at(40, 10)) - turn.map(RealPoint(at(40, 10)))), 9);
    EXPECT_LT(length(placeOf(standing, at(2, 2)) - turn.map(RealPoint(at(35, 5)))), 9);
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    const RealPoint between = placeOf(standing, at(2, 2)) - placeOf(foot, at(40, 10));
    const RealPoint before = turn.mapVector(RealPoint(at(-5, -5)));
    EXPECT_LT(length(between - RealPoint{-before.x, before.y}), 9);
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, PartsTurnedOrMirroredOnTheFrontDontLeanInCabinetProjection) {
  use("Cabinet");
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Version& version = program.document().version();
  const RealPoint depth = version.data().drawingProfile.wayToViewer() * (-6.0 * mm);
  const document::Recipe rod(document::RectangleRecipe{10 * mm, 50 * mm}),
      hole(document::EllipseRecipe{4 * mm, 4 * mm});
  const WNodeHandle part = filled(document::PathType::rectangle, rod, {});
  ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(
                                                 {.type = effects::Extrusion::Type::parallelBack,
                                                  .point = rounded(depth)})));
  const WNodeHandle mark =
      filled(document::PathType::ellipse, hole, Matrix::translation(3 * mm, 3 * mm));
  tools::selectOnly(program.document(), {part.GetStaticID(), mark.GetStaticID()});
  const auto leads = [&] {
    return wayOf(effectOf(*bodyOf(version, *version.find(part.GetStaticID()))));
  };
  std::get<NumberField>(program.frame().fieldsOf(cmd::rotationAngle)[0]).change(12);
  EXPECT_LT(length(leads() - depth), 2);
  ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
  EXPECT_LT(length(leads() - depth), 2);
  // Who draws flat changes the picture.
  ASSERT_TRUE(program.command(cmd::flatPlane) && program.command(cmd::mirrorLeftToRight));
  EXPECT_LT(length(leads() - RealPoint{-depth.x, depth.y}), 2);
}

TEST_F(Technical, AFaceWithItsLinesAndDimensionsStaysOnItsPlaneWhileAnotherOneIsInUse) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  const document::Recipe shape(document::RectangleRecipe{40 * mm, 20 * mm});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, shape, front)));
  const document::NodeId face = program.document().selection().first();
  geometry::Path line;
  line.moveTo(front.map(at(5, 5)));
  line.lineTo(front.map(at(35, 5)));
  ASSERT_TRUE(tools::createCurve(program.view(), std::move(line)));
  ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
  for (const Point place : {at(0, 0), at(40, 0), at(20, 10)}) hand.click(front.map(place));
  ASSERT_TRUE(program.command(cmd::pickTool));
  const auto& size = program.frame().fieldsOf(cmd::objectSize);
  const auto& angle = std::get<NumberField>(program.frame().fieldsOf(cmd::rotationAngle)[0]);
  for (const bool isGrouped : {false, true}) {
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    if (isGrouped) ASSERT_TRUE(program.command(cmd::groupObjects));
    for (const UINT other : {cmd::planeXZ, cmd::planeZY}) {
      SCOPED_TRACE(testing::Message() << isGrouped << other);
      ASSERT_TRUE(program.command(other));
      EXPECT_NEAR(*std::get<NumberField>(size[0]).value(), 40 * mm, 5);
      EXPECT_NEAR(*std::get<NumberField>(size[1]).value(), 20 * mm, 5);
      angle.change(90);
      const Matrix flat =
          then(program.document().version().find(face)->transformation, front.inverted());
      EXPECT_NEAR(flat.a, 0, 1e-6);
      EXPECT_NEAR(flat.d, 1, 1e-6);
      ASSERT_TRUE(program.command(cmd::undo));
    }
  }
  // A whole picture is fitted to the page, but not a face with its holes.
  ASSERT_TRUE(program.command(cmd::flatPlane));
  EXPECT_NEAR(*std::get<NumberField>(size[0]).value(), hand.boxOf(0).width(), 5);
  ASSERT_TRUE(LogObjectDelete(program.document()));
  for (const int width : {40, 10}) {
    const document::Recipe part(document::RectangleRecipe{width * mm, 8 * mm});
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, part, front)));
  }
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(program.command(cmd::groupObjects));
  EXPECT_NEAR(*std::get<NumberField>(size[0]).value(), 40 * mm, 5);
}

TEST_F(Technical, AGroupedBlockIsAsLargeAsItsTopIs) {
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const document::Recipe block(document::RectangleRecipe{40 * mm, 30 * mm});
  const document::Recipe bore(document::RectangleRecipe{10 * mm, 10 * mm});
  const WNodeHandle top = standing(document::PathType::rectangle, block, at(0, 0), 15 * mm);
  const WNodeHandle other = standing(document::PathType::rectangle, bore, at(10, 10), 15 * mm);
  tools::selectOnly(program.document(), {top.GetStaticID(), other.GetStaticID()});
  ASSERT_TRUE(program.command(cmd::groupObjects));
  // It turns about the middle of its top.
  const RealPoint middle = top.GetObjectBBox().centre();
  std::get<NumberField>(program.frame().fieldsOf(cmd::rotationAngle)[0]).change(90);
  EXPECT_LT(length(top.GetObjectBBox().centre() - middle), 5);
  ASSERT_TRUE(program.command(cmd::undo));
  const auto& size = program.frame().fieldsOf(cmd::objectSize);
  std::get<NumberField>(size[0]).change(80 * mm);
  tools::selectOnly(program.document(), {top.GetStaticID()});
  EXPECT_NEAR(*std::get<NumberField>(size[0]).value(), 80 * mm, 5);
  EXPECT_NEAR(*std::get<NumberField>(size[1]).value(), 30 * mm, 5);
}

TEST_F(Technical, AMeasuredBlockStaysAsDeepHoweverOftenItIsTurned) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const CDrawingProfile& profile = program.document().version().data().drawingProfile;
  const Matrix front = profile.matrixOf(EDrawingPlane::xy),
               side = profile.matrixOf(EDrawingPlane::zy);
  const RealPoint near = profile.wayToViewer(), right = front.mapVector(RealPoint{1, 0});
  const document::Recipe shape(document::RectangleRecipe{26 * mm, 25 * mm});
  const auto& angle = std::get<NumberField>(program.frame().fieldsOf(cmd::rotationAngle)[0]);
  const auto& radius = std::get<NumberField>(program.frame().fieldsOf(cmd::cornerRadius)[0]);
  // At 45 degrees, an edge of the face is seen to run as the depth does, and to end behind that or
  // before. Of round corners nothing is seen.
  for (const auto& [face, way, deep, inUse, corner, round] :
       {std::tuple(front, near, 10, cmd::planeXZ, at(0, 25), 0),
        std::tuple(side, right, 35, cmd::planeXY, at(0, 0), 0),
        std::tuple(side, right, 35, cmd::planeXY, at(0, 0), 3)}) {
    const WNodeHandle block = filled(document::PathType::rectangle, shape, face);
    const Point depth = rounded(way * double(-deep * mm)), start = face.map(corner);
    ASSERT_TRUE(LogExtrude(program.document(),
                           Each<effects::Extrusion>::alike(
                               {.type = effects::Extrusion::Type::parallelBack, .point = depth})));
    ASSERT_TRUE(program.command(inUse));
    const Point end{start.x + depth.x, start.y + depth.y}, words{end.x, end.y - 60 * mm};
    const std::string figure = std::to_string(deep);
    EXPECT_EQ(measured(cmd::slantedDimensionTool, {}, {start, end, words}), figure);
    const document::NodeId dimension = program.document().selection().first();
    tools::selectOnly(program.document(), {block.GetStaticID()});
    radius.change(round * mm);
    for (const double turn : {45, 90, 0}) {
      angle.change(turn);
      const document::Version& version = program.document().version();
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), figure) << round << " " << turn;
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, AGroupedCupboardHasTheSizeOfItsFrontAlsoWhereThatLiesAsThePageDoes) {
  const document::Recipe whole(document::RectangleRecipe{60 * mm, 40 * mm}),
      drawer(document::RectangleRecipe{52 * mm, 18 * mm});
  for (const char* name : {"Isometric", "Cabinet", "Cabinet from the left"}) {
    use(name);
    const CDrawingProfile& profile = program.document().version().data().drawingProfile;
    const Matrix front = profile.matrixOf(EDrawingPlane::xy);
    const document::NodeId cupboard =
        filled(document::PathType::rectangle, whole, front).GetStaticID();
    const Point depth = rounded(profile.wayToViewer() * (-30.0 * mm));
    ASSERT_TRUE(LogExtrude(program.document(),
                           Each<effects::Extrusion>::alike(
                               {.type = effects::Extrusion::Type::parallelBack, .point = depth})));
    filled(document::PathType::rectangle, drawer, then(Matrix::translation(4 * mm, 8 * mm), front));
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::groupObjects));
    for (const UINT inUse : {cmd::planeXY, cmd::planeXZ}) {
      SCOPED_TRACE(testing::Message() << name << inUse);
      ASSERT_TRUE(program.command(inUse));
      const auto& width = std::get<NumberField>(program.frame().fieldsOf(cmd::objectSize)[0]);
      EXPECT_NEAR(*width.value(), 60 * mm, 5);
      EXPECT_NEAR(technical::along(program.document(), EDrawingPlane::xy, technical::MoveAxis::x)
                      .distance(0),
                  60 * mm, 5);
      width.change(80 * mm);
      const document::Version& version = program.document().version();
      const document::MeasuringGround ground(profile.planeOf(EDrawingPlane::xy));
      EXPECT_NEAR(ground.sizeOf(version, {cupboard}).x, 80 * mm, 5);
      EXPECT_EQ(effects::extrusionOf(version, *version.find(cupboard))->point, depth);
      ASSERT_TRUE(program.command(cmd::undo));
    }
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, AGroupedBlockGetsAsWideAsMeantWhateverIsMeasuredInTheGroupAndBesideIt) {
  ASSERT_TRUE(program.command(cmd::planeXY));
  const CDrawingPlane front =
      program.document().version().data().drawingProfile.planeOf(EDrawingPlane::xy);
  const Matrix& plane = front.GetMatrix();
  const document::Recipe plate(document::RectangleRecipe{30 * mm, 20 * mm});
  const WNodeHandle block = filled(document::PathType::rectangle, plate, plane);
  pullUp(at(-8, -8));
  filled(document::PathType::rectangle, plate, then(Matrix::translation(60 * mm, 0), plane));
  const auto dimension = [&](std::initializer_list<Point> places) {
    EXPECT_NE(measured(cmd::slantedDimensionTool, plane, places), "");
    return program.document().handle(program.document().selection().first());
  };
  const WNodeHandle height = dimension({at(0, 0), at(0, 20), at(-25, 10)});
  const WNodeHandle ofOther = dimension({at(60, 0), at(90, 0), at(75, -15)});
  const auto group = LogGroup({program.document(), {block, height}});
  ASSERT_TRUE(group);
  const document::MeasuringGround ground(front);
  ASSERT_TRUE(LogDistortProjectedStretch({program.document(), {*group, ofOther}}, ground, 1.5, 1));
  EXPECT_NEAR(ground.sizeOf(program.document().version(), {block.GetStaticID()}).x, 45 * mm, 10);
}

TEST_F(Technical, ABlockThatWasClickedOnItsWallGetsItsTypedWidthAlsoWhileTheUserDrawsFlat) {
  WVGDoc& document = program.document();
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const document::Recipe block(document::RectangleRecipe{40 * mm, 30 * mm});
  const document::NodeId top =
      standing(document::PathType::rectangle, block, at(0, 0), 15 * mm).GetStaticID();
  const document::NodeId walls =
      effectFor(document.version(), *document.version().find(top), document::PathType::extrude);
  ASSERT_TRUE(program.command(cmd::flatPlane));
  const CDrawingProfile& profile = document.version().data().drawingProfile;
  for (const document::NodeId clicked : {top, walls}) {
    tools::selectOnly(document, {clicked});
    std::get<NumberField>(program.frame().fieldsOf(cmd::objectSize)[0]).change(80 * mm);
    const RealPoint size = document::MeasuringGround(profile.planeOf(EDrawingPlane::xz))
                               .sizeOf(document.version(), {top});
    EXPECT_LT(length(size - at(80, 30)), 5) << size.x / mm << " x " << size.y / mm;
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

TEST_F(Technical, ATurnedPartIsStretchedWithItsPlateAlsoTheSecondTime) {
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    const Matrix plane = program.view().drawingPlane();
    const document::Recipe plate(document::RectangleRecipe{80 * mm, 60 * mm}),
        brace(document::RectangleRecipe{40 * mm, 8 * mm});
    const Matrix turned = then(Matrix::rotation(30, RealPoint(at(20, 20))), plane);
    for (const auto& [recipe, place] : {std::pair(plate, plane), std::pair(brace, turned)})
      ASSERT_TRUE(tools::create(program.view(),
                                tools::shapeOf(document::PathType::rectangle, recipe, place)));
    const std::vector<Point> before = hand.nodesOf(1);
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    for (const double width : {120, 80})
      std::get<NumberField>(program.frame().fieldsOf(cmd::objectSize)[0]).change(width * mm);
    const std::vector<Point> after = hand.nodesOf(1);
    for (std::size_t i = 0; i < before.size(); ++i)
      EXPECT_LT(length(RealPoint(after.at(i)) - before[i]), 10) << i;
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ABodyOfFreeLinesIsChangedOnThePlaneOfItsFaceWhicheverIsInUse) {
  WVGDoc& document = program.document();
  const CDrawingProfile& profile = document.version().data().drawingProfile;
  const Matrix top = profile.matrixOf(EDrawingPlane::xz);
  const RealPoint down = profile.matrixOf(EDrawingPlane::xy).mapVector(RealPoint{0, -10.0 * mm});
  const auto drawBracket = [&] {
    geometry::Path outline;
    outline.moveTo(Point());
    for (const Point corner : {at(40, 0), at(40, 10), at(10, 10), at(10, 30), at(0, 30)})
      outline.lineTo(top.map(corner));
    outline.close();
    EXPECT_TRUE(tools::createCurve(program.view(), std::move(outline)));
    EXPECT_TRUE(LogExtrude(
        document, Each<effects::Extrusion>::alike(
                      {.type = effects::Extrusion::Type::parallelBack, .point = rounded(down)})));
    return document.selection().first();
  };
  const document::NodeId bracket = drawBracket(), other = drawBracket();
  for (const bool isGrouped : {false, true}) {
    tools::selectOnly(document, {bracket, other});
    if (isGrouped) ASSERT_TRUE(program.command(cmd::groupObjects));
    for (const UINT plane : {cmd::planeXY, cmd::planeZY, cmd::planeXZ}) {
      ASSERT_TRUE(program.command(plane));
      std::get<NumberField>(program.frame().fieldsOf(cmd::objectSize)[0]).change(60 * mm);
      const RealPoint size = document::MeasuringGround(profile.planeOf(EDrawingPlane::xz))
                                 .sizeOf(document.version(), {bracket});
      EXPECT_LT(length(size - at(60, 30)), 5) << plane << (isGrouped ? " in a group" : "");
      ASSERT_TRUE(program.command(cmd::undo));
    }
  }
  for (const EDrawingPlane inUse : {EDrawingPlane::xy, EDrawingPlane::zy}) {
    ASSERT_TRUE(LogFillet({document, {document.handle(bracket)}}, 4 * mm, false, true, inUse));
    const document::Node& round = *document.version().find(bracket);
    for (const Point end : {at(36, 0), at(40, 4)})
      EXPECT_TRUE(std::ranges::any_of(round.path->points, [&](Point point) {
        return length(round.transformation.map(RealPoint(point)) - top.map(RealPoint(end))) < 5;
      })) << int(inUse);
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

TEST_F(Technical, TheCloneOfABlockBecomesAsLargeAsThatWhereItStands) {
  WVGDoc& document = program.document();
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Recipe plate(document::RectangleRecipe{40 * mm, 20 * mm});
  ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate,
                                                           program.view().drawingPlane())));
  const document::NodeId face = document.selection().first();
  ASSERT_TRUE(LogExtrude(
      document, Each<effects::Extrusion>::alike(
                    {.type = effects::Extrusion::Type::parallelBack, .point = at(20, 12)})));
  const auto bodyOn = [&document](document::NodeId shape) {
    return bodyOf(document.version(), *document.version().find(shape))->id;
  };
  const document::NodeId block = bodyOn(face);
  const document::NodeId clone =
      bodyOn(LogClone({document, {document.handle(block)}}, at(90, 20))->front().GetStaticID());
  tools::selectOnly(document, {face});
  const auto& size = program.frame().fieldsOf(cmd::objectSize);
  for (const auto& field : size) std::get<NumberField>(field).change(60 * mm);
  const auto cornerOf = [&](document::NodeId id, bool isUpper) {
    const Rect box = document.version().box(*document.version().find(id));
    return isUpper ? RealPoint(box.right, box.top) : RealPoint(box.left, box.bottom);
  };
  for (const bool isUpper : {false, true})
    EXPECT_LT(length(cornerOf(clone, isUpper) - cornerOf(block, isUpper) - at(90, 20)), 10);
}

TEST_F(Technical, TheBodyOnACloneKeepsItsFiguresWhenTheOriginalGetsWiderOrNarrower) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  use("Dimetric");
  ASSERT_TRUE(program.command(cmd::planeXY));
  const CDrawingProfile& profile = document.version().data().drawingProfile;
  const Matrix front = profile.matrixOf(EDrawingPlane::xy);
  const Point depth = rounded(profile.matrixOf(EDrawingPlane::xz).mapVector({0, 20 * mm}));
  const WNodeHandle plate =
      filled(document::PathType::rectangle,
             document::Recipe(document::RectangleRecipe{40 * mm, 20 * mm}), front);
  const Point way = at(70, 0);
  const document::Nodes clones = *LogClone({document, {plate}}, way);
  ASSERT_TRUE(LogExtrude({document, clones},
                         Each<effects::Extrusion>::alike(
                             {.type = effects::Extrusion::Type::parallelBack, .point = depth})));
  const Matrix back = then(front, Matrix::translation(way.x + depth.x, way.y + depth.y));
  ASSERT_EQ(measured(cmd::slantedDimensionTool, back, {at(40, 0), at(40, 20), at(48, 10)}), "20");
  const document::NodeId height = document.selection().first();
  for (const int width : {24, 43}) {
    tools::selectOnly(document, {plate.GetStaticID()});
    std::get<NumberField>(program.frame().fieldsOf(cmd::objectSize)[0]).change(width * mm);
    EXPECT_EQ(tools::wordsOf(document.version(), *document.version().find(height)), "20") << width;
  }
}

TEST_F(Technical, ClonesStayInTheirRowWhenTheOriginalIsChangedOnItsPlane) {
  WVGDoc& document = program.document();
  use("Dimetric");
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix top = program.view().drawingPlane();
  const auto angle = [&] {
    geometry::Path outline;
    outline.moveTo(at(0, 0));
    for (const Point corner : {at(60, 0), at(60, 10), at(10, 10), at(10, 40), at(0, 40)})
      outline.lineTo(corner);
    outline.close();
    outline.transform(top);
    EXPECT_TRUE(tools::createCurve(program.view(), std::move(outline)));
    return document.handle(document.selection().first());
  };
  const WNodeHandle plate = angle(), profile = angle();
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = {0, -20 * mm}};
  ASSERT_TRUE(LogExtrude({document, {profile}}, Each<effects::Extrusion>::alike(body)));
  const auto inner = LogGroup({document, {profile, angle()}});
  const WNodeHandle frame = *LogGroup({document, {*inner, angle()}});
  const auto cornerOf = [&](const WNodeHandle& object) {
    const document::Node* shape = document.version().find(object.GetStaticID());
    while (!shape->path) shape = document.version().find(shape->children.back());
    return shape->transformation.map(RealPoint(shape->path->points.front()));
  };
  const auto change = [&](UINT field, double value) {
    std::get<NumberField>(program.frame().fieldsOf(field)[0]).change(value);
  };
  for (const WNodeHandle& original : {plate, frame}) {
    const WNodeHandle clone = LogClone({document, {original}}, at(90, 0))->front();
    const auto expectInRow = [&](const char* when) {
      EXPECT_LT(length(cornerOf(clone) - cornerOf(original) - at(90, 0)), 10) << when;
    };
    tools::selectOnly(document, {original.GetStaticID()});
    change(cmd::objectSize, 75 * mm);
    expectInRow("wider");
    change(cmd::rotationAngle, 90);
    expectInRow("turned");
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    expectInRow("mirrored");
  }
}

TEST_F(Technical, TheCloneOfABlockThatStandsOnItsFootprintIsMeasuredAndChangedAsABlock) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix front = document.version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const auto up = [&](int height) { return rounded(front.mapVector({0, double(height * mm)})); };
  const WNodeHandle foot = filled(document::PathType::rectangle,
                                  document::Recipe(document::RectangleRecipe{40 * mm, 30 * mm}),
                                  program.view().drawingPlane());
  pullUp(up(20));
  const Point way = at(70, 0);
  const WNodeHandle clone = LogClone({document, {foot}}, way)->front();
  const auto heightOf = [&](const WNodeHandle& shape) {
    return effects::extrusionOf(document.version(), *document.version().find(shape.GetStaticID()))
        ->point;
  };
  const Matrix beside = then(front, Matrix::translation(way.x, way.y));
  ASSERT_EQ(measured(cmd::slantedDimensionTool, beside, {at(40, 0), at(40, 20), at(48, 10)}), "20");
  const document::NodeId height = document.selection().first();

  const auto& size = program.frame().fieldsOf(cmd::objectSize);
  const auto widen = [&](const WNodeHandle& shape, int width) {
    tools::selectOnly(document, {shape.GetStaticID()});
    std::get<NumberField>(size[0]).change(width * mm);
    EXPECT_NEAR(*std::get<NumberField>(size[1]).value(), 30 * mm, 5);
  };
  widen(foot, 50);
  pullUp(up(35));
  EXPECT_EQ(tools::wordsOf(document.version(), *document.version().find(height)), "35");
  widen(clone, 60);
  EXPECT_EQ(heightOf(clone), up(35));
  // As much longer as it is wider, it could also have been scaled.
  std::get<NumberField>(size[1]).change(36 * mm);
  EXPECT_EQ(heightOf(clone), up(35));
  tools::selectOnly(document, {foot.GetStaticID()});
  pullUp(up(25));
  EXPECT_EQ(heightOf(clone), up(25));
  tools::selectOnly(document, {clone.GetStaticID()});
  // On its own it stays a block.
  ASSERT_TRUE(program.command(cmd::breakApart));
  tools::selectOnly(document, {foot.GetStaticID()});
  pullUp(up(10));
  EXPECT_EQ(heightOf(clone), up(25));
}

TEST_F(Technical, AClonedBlockAndItsCopiesStayAsDeepHoweverWideAndLongTheyBecome) {
  WVGDoc& document = program.document();
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const document::Recipe plate(document::RectangleRecipe{40 * mm, 40 * mm});
  const WNodeHandle block = standing(document::PathType::rectangle, plate, at(0, 0), 25 * mm);
  const WNodeHandle clone = LogClone({document, {block}}, at(90, 0))->front();
  tools::selectOnly(document, {clone.GetStaticID()});
  for (const std::size_t side : {0, 1})
    std::get<NumberField>(program.frame().fieldsOf(cmd::objectSize)[side]).change(60 * mm);
  ASSERT_TRUE(LogObjectDuplicate(document, at(90, 0)));
  ASSERT_TRUE(program.command(cmd::copy) && program.command(cmd::paste));
  ASSERT_TRUE(LogCloneRevertToMaster({document, {clone}}, {.transformation = true}));
  tools::selectOnly(document, {block.GetStaticID()});
  ASSERT_TRUE(program.command(cmd::cut) && program.command(cmd::paste));
  std::vector<RealPoint> ways;
  forEachInDrawing(document.version(), [&](const document::Node& node) {
    if (isBody(node)) ways.push_back(wayOf(effectOf(node)));
  });
  EXPECT_EQ(ways, std::vector(4, ways.front()));
}

TEST_F(Technical, WhatMeasuresABlockInAClonedGroupFollowsThatWhenItIsChangedThere) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix front = document.version().data().drawingProfile.matrixOf(EDrawingPlane::xy),
               foot = program.view().drawingPlane();
  const auto up = [&](int height) { return rounded(front.mapVector({0, double(height * mm)})); };
  const Matrix top = then(foot, Matrix::translation(up(25).x, up(25).y));
  const document::Recipe plate(document::RectangleRecipe{40 * mm, 30 * mm});
  const WNodeHandle block = filled(document::PathType::rectangle, plate, foot);
  pullUp(up(25));
  document::Nodes parts{block};
  ASSERT_EQ(measured(cmd::slantedDimensionTool, top, {at(0, 0), at(40, 0), at(20, -10)}), "40");
  parts.push_back(document.handle(document.selection().first()));
  ASSERT_EQ(measured(cmd::slantedDimensionTool, front, {at(0, 0), at(0, 25), at(-8, 12)}), "25");
  parts.push_back(document.handle(document.selection().first()));
  const WNodeHandle inner = *LogGroup({document, parts});
  const WNodeHandle whole = *LogGroup(
      {document,
       {inner, filled(document::PathType::rectangle, plate, Matrix::translation(0, 50 * mm))}});
  const WNodeHandle clone = LogClone({document, {whole}}, at(90, 0))->front();
  std::vector<document::NodeId> shapes, dimensions;
  forEachWithin(document.version(), *document.version().find(clone.GetStaticID()),
                [&](const document::Node& node) {
                  if (isBody(node)) shapes = document::controlsOf(node);
                  if (tools::dimensionOf(node)) dimensions.push_back(node.id);
                });
  tools::selectOnly(document, shapes);
  std::get<NumberField>(program.frame().fieldsOf(cmd::objectSize)[0]).change(60 * mm);
  pullUp(up(35));
  std::vector<std::string> figures;
  for (const document::NodeId id : dimensions)
    figures.push_back(tools::wordsOf(document.version(), *document.version().find(id)));
  EXPECT_THAT(figures, testing::UnorderedElementsAre("60", "35"));
}

TEST_F(Technical, AGroupedPlateIsAsLargeAsItIsWithoutItsShadow) {
  ASSERT_TRUE(program.command(cmd::planeXZ));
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
  const auto& size = program.frame().fieldsOf(cmd::objectSize);
  std::get<NumberField>(size[0]).change(60 * mm);
  tools::selectOnly(program.document(), {plate});
  EXPECT_NEAR(*std::get<NumberField>(size[0]).value(), 60 * mm, 5);
  EXPECT_NEAR(*std::get<NumberField>(size[1]).value(), 30 * mm, 5);
}

TEST_F(Technical, GroupsAndPenOutlinesGetTheTypedPercentageAndAngleOnWhicheverPlaneTheyLie) {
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
        ASSERT_TRUE(program.command(cmd::cut));
        ASSERT_TRUE(program.command(plane));
        ASSERT_TRUE(program.command(cmd::paste));
        change(cmd::objectScale, 2);
        change(cmd::rotationAngle, 90);
        const auto& size = program.frame().fieldsOf(cmd::objectSize);
        EXPECT_NEAR(*std::get<NumberField>(size[0]).value(), 80 * mm, 10);
        EXPECT_NEAR(*std::get<NumberField>(size[1]).value(), 120 * mm, 10);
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
    createArtisticText(program.document(), at(-20, 0), "Beside it");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    const auto& size = program.frame().fieldsOf(cmd::objectSize);
    EXPECT_NEAR(*std::get<NumberField>(size[0]).value(), 60 * mm, 5);
    const Rect plate = hand.boxOf(0), label = hand.boxOf(1), ring = hand.boxOf(2);
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    EXPECT_NEAR(double(hand.boxOf(0).height()), double(plate.height()), 5);
    EXPECT_NEAR(double(hand.boxOf(1).width()), double(label.width()), 5);
    // Both lie on the page, and look there as if all were flat.
    std::get<NumberField>(program.frame().fieldsOf(cmd::rotationAngle)[0]).change(90);
    EXPECT_NEAR(double(hand.boxOf(1).height()), double(label.width()), 5);
    EXPECT_NEAR(double(hand.boxOf(2).height()), double(ring.height()), 5);
    ASSERT_TRUE(program.command(cmd::undo));
    std::get<NumberField>(size[0]).change(90 * mm);
    EXPECT_NEAR(*std::get<NumberField>(size[1]).value(), 40 * mm, 5);
    // So they do in a group that was mirrored before.
    ASSERT_TRUE(program.command(cmd::groupObjects));
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    std::get<NumberField>(size[0]).change(180 * mm);
    const Matrix words = hand.objects().back()->transformation;
    EXPECT_LT(std::hypot(words.b, words.d), 1e-9);
    ASSERT_TRUE(LogObjectDelete(program.document()));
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
    const auto& size = program.frame().fieldsOf(cmd::objectSize);
    EXPECT_NEAR(*std::get<NumberField>(size[0]).value(), 40 * mm, 5);
    EXPECT_NEAR(*std::get<NumberField>(size[1]).value(), 20 * mm, 5);
  };
  ASSERT_TRUE(program.command(cmd::planeXZ));
  expectSize();
  ASSERT_TRUE(LogDistortProject(
      program.document(), program.document().version().data().drawingProfile.GetPlaneXZ(), {}));
  expectSize();
}

TEST_F(Technical, ABlockStaysAsDeepInEachPlaceOfItsSymbolWhenThatIsEditedOrCopied) {
  WVGDoc& document = program.document();
  const auto wayIn = [&](const WNodeHandle& place) {
    RealPoint way;
    const document::Version& version = place.GetDocument()->version();
    forEachWithin(version, *version.find(place.GetStaticID()), [&](const document::Node& part) {
      if (isBody(part)) way = wayOf(effectOf(part));
    });
    return way;
  };
  const auto change = [&](UINT field, std::initializer_list<double> values, std::size_t from) {
    for (const double value : values)
      std::get<NumberField>(program.frame().fieldsOf(field)[from++]).change(value);
  };
  const document::Recipe plate(document::RectangleRecipe{40 * mm, 30 * mm});
  RealPoint there;
  for (const bool isTurned : {false, true}) {
    ASSERT_TRUE(program.command(cmd::planeXZ));
    standing(document::PathType::rectangle, plate, at(0, 0), 15 * mm);
    const WNodeHandle symbol = *LogSymbolCreate(document, "Block");
    const RealPoint depth = wayIn(symbol);
    const WNodeHandle other =
        LogObjectDuplicateBy({document, {symbol}}, Matrix::translation(80 * mm, 0))->front();
    tools::selectOnly(document, {other.GetStaticID()});
    if (isTurned) {
      ASSERT_TRUE(program.command(cmd::flatPlane));
      change(cmd::rotationAngle, {180}, 0);
    } else {
      change(cmd::objectSize, {60.0 * mm, 45.0 * mm}, 0);
    }
    there = isTurned ? depth * -1 : depth;
    ASSERT_TRUE(program.command(cmd::copy));
    ASSERT_TRUE(program.command(cmd::paste));
    const WNodeHandle pasted = document.TreeMgr()->FirstSelected();
    for (const WNodeHandle& open : {symbol, other}) {
      EXPECT_LT(length(wayIn(symbol) - depth), 5) << isTurned;
      for (const WNodeHandle& place : {other, pasted})
        EXPECT_LT(length(wayIn(place) - there), 5) << isTurned;
      ASSERT_TRUE(LogInsetraStartEdit(document, open));
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      const bool isFirst = open == symbol;
      ASSERT_TRUE(LogLook(document, fills::alike(fills::Fill(isFirst ? colour::Colour::black()
                                                                     : colour::Colour::white()))));
      ASSERT_TRUE(LogInsetraStopEdit(document));
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(document));
  }
  ASSERT_TRUE(program.command(cmd::newDrawing));
  ASSERT_TRUE(program.command(cmd::paste));
  EXPECT_LT(length(wayIn(program.document().TreeMgr()->FirstSelected()) - there), 5);
}

TEST_F(Technical, AMeasuredBlockOfASymbolIsAsDeepAndAsWideAsBeforeWhenThatWasEdited) {
  WVGDoc& document = program.document();
  const document::Recipe plate(document::RectangleRecipe{40 * mm, 30 * mm});
  ASSERT_TRUE(program.command(cmd::planeXY));
  filled(document::PathType::rectangle, plate, program.view().drawingPlane());
  pullUp(at(-8, -8));
  const WNodeHandle symbol = *LogSymbolCreate(document, "Block");
  const WNodeHandle other =
      LogObjectDuplicateBy({document, {symbol}}, Matrix::translation(80 * mm, 0))->front();
  ASSERT_TRUE(LogDistortStretch({document, {other}}, 2, 2));
  const Rect before = other.GetObjectBBox();
  const std::vector<const document::Node*> objects = hand.objects();
  std::size_t face = objects.size() - 1;
  while (objects[face]->pathType != document::PathType::rectangle) --face;
  const std::vector<Point> corners = hand.nodesOf(face);
  const Point aside = rounded(RealPoint(corners[0]) * 1.5 - RealPoint(corners[1]) * 0.5);
  ASSERT_EQ(measured(cmd::slantedDimensionTool, {}, {corners[3], corners[0], aside}), "80");
  const document::NodeId width = document.selection().first();
  ASSERT_TRUE(LogInsetraStartEdit(document, symbol));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(LogLook(document, fills::alike(fills::Fill(colour::Colour::black()))));
  EXPECT_EQ(other.GetObjectBBox(), before);
  EXPECT_EQ(tools::wordsOf(document.version(), *document.version().find(width)), "80");
}

TEST_F(Technical, ATurnedMachineIsAsFarFromTheNextOneWhenItsSymbolGetsWider) {
  WVGDoc& document = program.document();
  const Matrix floor = document.version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  const document::Recipe plate(document::RectangleRecipe{30 * mm, 20 * mm});
  ASSERT_TRUE(program.command(cmd::planeXZ));
  standing(document::PathType::rectangle, plate, at(-70, 0), 15 * mm);
  const WNodeHandle machine = *LogSymbolCreate(document, "Machine");
  const RealPoint way = floor.mapVector(RealPoint(at(70, 0)));
  const WNodeHandle other =
      LogObjectDuplicateBy({document, {machine}}, Matrix::translation(way.x, way.y))->front();
  standing(document::PathType::rectangle, plate, at(60, 0), 15 * mm);
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, floor, {at(30, 0), at(60, 0), at(45, -12)}),
            "30");
  const document::NodeId gap = document.selection().first();
  const auto figure = [&] {
    return tools::wordsOf(document.version(), *document.version().find(gap));
  };
  // The corner that was measured lies behind it then.
  ASSERT_TRUE(turnOnFloor(other, 180));
  ASSERT_EQ(figure(), "60");
  ASSERT_TRUE(LogInsetraStartEdit(document, machine));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  std::get<NumberField>(program.frame().fieldsOf(cmd::objectSize)[0]).change(44 * mm);
  EXPECT_EQ(figure(), "67");
  EXPECT_TRUE(LogObjectDelete(document));
}

TEST_F(Technical, FacesOfABodyAreMirroredTogetherAsTheyAreSeen) {
  const document::Recipe shape(document::RectangleRecipe{40 * mm, 20 * mm});
  for (const UINT plane : {cmd::planeXY, cmd::planeXZ}) {
    ASSERT_TRUE(program.command(plane));
    ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, shape,
                                                             program.view().drawingPlane())));
  }
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  const std::array faces = {hand.boxOf(0), hand.boxOf(1)};
  for (const UINT plane : {cmd::flatPlane, cmd::planeXY, cmd::planeZY, cmd::planeXZ}) {
    ASSERT_TRUE(program.command(plane));
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    for (const std::size_t face : {0, 1}) {
      EXPECT_NEAR(double(hand.boxOf(face).width()), double(faces[face].width()), 5) << plane;
      EXPECT_NEAR(double(hand.boxOf(face).height()), double(faces[face].height()), 5) << plane;
    }
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

TEST_F(Technical, AStackOfBlocksIsMirroredWholeWhileTheUserDrawsFlat) {
  const document::Recipe block(document::RectangleRecipe{40 * mm, 20 * mm});
  const std::array tops = {standing(document::PathType::rectangle, block, at(0, 0), 15 * mm),
                           standing(document::PathType::rectangle, block, at(0, 0), 30 * mm)};
  const auto rise = [&] {
    return RealPoint(tops[1].GetObjectBBox().centre()) - tops[0].GetObjectBBox().centre();
  };
  const RealPoint before = rise();
  ASSERT_TRUE(program.command(cmd::flatPlane));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
  EXPECT_LT(length(rise() - before), 5);
}

TEST_F(Technical, APictureOfBodiesIsScaledWholeWhenWidthAndHeightAreTypedOneAfterTheOther) {
  const CDrawingProfile profile = program.document().version().data().drawingProfile;
  const document::Recipe plate(document::RectangleRecipe{40 * mm, 30 * mm}),
      round(document::EllipseRecipe{8 * mm, 8 * mm});
  const Matrix front = profile.matrixOf(EDrawingPlane::xy);
  const WNodeHandle base = standing(document::PathType::rectangle, plate, at(0, 0), 6 * mm);
  const WNodeHandle pin =
      filled(document::PathType::ellipse, round, profile.matrixOf(EDrawingPlane::zy));
  pullUp(rounded(front.mapVector(RealPoint(at(25, 0)))));
  const auto wayOfBody = [&](const WNodeHandle& shape) {
    const document::Version& version = program.document().version();
    return wayOf(effectOf(*bodyOf(version, *version.find(shape.GetStaticID()))));
  };
  const RealPoint ofBase = wayOfBody(base), ofPin = wayOfBody(pin);
  for (const bool isGrouped : {false, true}) {
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    if (isGrouped) ASSERT_TRUE(program.command(cmd::groupObjects));
    for (const auto& scale : program.frame().fieldsOf(cmd::objectScale))
      std::get<NumberField>(scale).change(0.8);
    EXPECT_LT(length(wayOfBody(base) - ofBase * 0.8), 5) << isGrouped;
    EXPECT_LT(length(wayOfBody(pin) - ofPin * 0.8), 5) << isGrouped;
    for (int i = 0; i < 2; ++i) ASSERT_TRUE(program.command(cmd::undo));
  }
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
  const auto onPlane = [&](WNodeHandle object, EDrawingPlane plane) {
    const Matrix flat = then(document.version().find(object.GetStaticID())->transformation,
                             planeOf(plane).GetInverseMatrix());
    return std::array{flat.a, flat.b, flat.d, flat.e};
  };
  struct Case {
    const char* name;
    std::function<void(WNodeHandle)> change;
  };
  const Case cases[] = {
      {"typed angle",
       [&](WNodeHandle) {
         std::get<NumberField>(program.frame().fieldsOf(cmd::rotationAngle)[0]).change(30);
       }},
      {"mirrored", [&](WNodeHandle) { ASSERT_TRUE(program.command(cmd::mirrorLeftToRight)); }},
      {"pulled corner",
       [&](WNodeHandle front) {
         ASSERT_TRUE(program.command(cmd::pickTool));
         const document::Node& node = *document.version().find(front.GetStaticID());
         const Rect box = node.path->pointBox();
         const Point corner = node.transformation.map(Point{box.right, box.top});
         const Point opposite = node.transformation.map(Point{box.left, box.bottom});
         hand.drag(hand.beside(corner, 6, 4),
                   {2 * corner.x - opposite.x, 2 * corner.y - opposite.y});
       }},
      {"turned by hand", [&](WNodeHandle front) {
         ASSERT_TRUE(program.command(cmd::pickTool));
         document.SetDistortMode(EDistortMode::turn);
         const document::Node& node = *document.version().find(front.GetStaticID());
         const Rect box = node.path->pointBox();
         const Point corner = node.transformation.map(Point{box.right, box.top});
         hand.drag(hand.beside(corner, 6, 4), {corner.x, corner.y + 20 * mm});
         document.SetDistortMode(EDistortMode::stretch);
       }}};
  for (const Case& each : cases) {
    SCOPED_TRACE(each.name);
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
    EXPECT_LT(length(top.GetObjectBBox().centre() - middle), 30 * mm);
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(document));
  }

  const WNodeHandle first = draw(cmd::planeXY, -70), other = draw(cmd::planeXY, 40);
  const RealPoint middle = other.GetObjectBBox().centre();
  const CDrawingPlane top = planeOf(EDrawingPlane::xz);
  tools::selectOnly(document, {first.GetStaticID()});
  ASSERT_TRUE(LogDistortProject(document, top, rounded(first.GetObjectBBox().centre())));
  tools::selectOnly(document, {other.GetStaticID()});
  ASSERT_TRUE(program.command(cmd::repeat));
  EXPECT_LT(length(other.GetObjectBBox().centre() - middle), 2);
}

TEST_F(Technical, RadiiAndDiametersAreTrueInAllDirections) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Recipe disc(document::EllipseRecipe{160 * mm, 160 * mm});
  for (const UINT command : {cmd::flatPlane, cmd::planeXY}) {
    ASSERT_TRUE(program.command(command));
    const Matrix plane = program.view().drawingPlane();
    program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-140, -140), at(140, 140)));
    ASSERT_TRUE(tools::create(
        program.view(), tools::shapeOf(document::PathType::ellipse, disc,
                                       then(Matrix::translation(-80 * mm, -80 * mm), plane))));
    const auto measured = [&](RealPoint from, RealPoint to) {
      program.document().TreeMgr()->ClearSel();
      EXPECT_TRUE(program.command(cmd::slantedDimensionTool));
      for (const RealPoint place : {from, to, to * 1.3}) hand.click(rounded(plane.map(place)));
      const document::Version& version = program.document().version();
      return tools::wordsOf(version, *version.find(program.document().selection().first()));
    };
    for (const double degrees : {20, 70, 115}) {
      const double angle = degrees * std::numbers::pi / 180;
      const RealPoint rim = RealPoint{std::cos(angle), std::sin(angle)} * (80 * mm);
      EXPECT_EQ(measured({}, rim), "80") << degrees;
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, AHoleHasItsDiameterInAllDirectionsAlsoWhereTheHandMissesItsMiddle) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  const document::Recipe hole(document::EllipseRecipe{11 * mm, 11 * mm});
  for (const auto& [command, turn] :
       {std::pair(cmd::flatPlane, 0), {cmd::flatPlane, 30}, {cmd::planeXZ, 0}}) {
    ASSERT_TRUE(program.command(command));
    const Matrix plane = program.view().drawingPlane();
    program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-130, -100), at(130, 100)));
    const Matrix place =
        then(Matrix::translation(-5.5 * mm, -5.5 * mm), then(Matrix::rotation(turn), plane));
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, hole, place)));
    const document::NodeId drawn = program.document().selection().first();
    std::vector<document::NodeId> dimensions;
    // Above the ends of its long axis the pointer snaps to quadrants that don't face each other.
    const std::pair<RealPoint, RealPoint> below({2, -1}, {1, -2}), above({2, 2}, {-2, 2});
    for (const auto& [degrees, misses] :
         {std::pair(30, below), {45, below}, {120, below}, {45, above}, {0, above}}) {
      const double angle = degrees * std::numbers::pi / 180;
      const RealPoint rim = RealPoint{std::cos(angle), std::sin(angle)} * (5.5 * mm);
      ASSERT_TRUE(
          program.command(degrees == 0 ? cmd::horizontalDimensionTool : cmd::slantedDimensionTool));
      hand.click(hand.beside(rounded(plane.map(rim * -1)), misses.first.x, misses.first.y));
      hand.click(hand.beside(rounded(plane.map(rim)), misses.second.x, misses.second.y));
      hand.click(rounded(plane.map(rim * 3)));
      dimensions.push_back(program.document().selection().first());
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimensions.back())), "11") << degrees;
    }
    tools::selectOnly(program.document(), {drawn});
    ASSERT_TRUE(LogDistortStretch(program.document(), 2, 2));
    for (const document::NodeId dimension : dimensions)
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "22");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, TheRoundEndOfAModelHasItsDiameterInAllDirections) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-30, -30), at(30, 30)));
  for (const char* name : {"Dimetric", "Cabinet"}) {
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    const Matrix top = program.view().drawingPlane();
    // Models have nodes there, where an end is seen to reach highest and lowest.
    const RealPoint up = top.inverted().mapVector({0, 1});
    const double turn = std::atan2(up.y, up.x) * 180 / std::numbers::pi;
    const auto draw = [&](std::int32_t radius) {
      geometry::Path rim = geometry::ellipse({-radius, radius, radius, -radius});
      rim.transform(then(Matrix::rotation(turn), top));
      ASSERT_TRUE(tools::createCurve(program.view(), std::move(rim)));
    };
    // What hides others behind it was cut out of a mesh.
    draw(10.02 * mm);
    ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::white()))));
    fills::Outline none;
    none.kind = fills::OutlineKind::none;
    ASSERT_TRUE(LogLook(program.document(), fills::alike(none)));
    draw(10 * mm);
    for (const RealPoint way : {up, {1, 0}, {1, 1}, {1, 2}}) {
      const RealPoint rim = way * (10 * mm / length(way));
      EXPECT_EQ(measured(cmd::slantedDimensionTool, top,
                         {rounded(rim * -1), rounded(rim), rounded(rim * 1.5)}),
                "20")
          << name << ' ' << way.x << ' ' << way.y;
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, AShortArcHasItsRadiusThoughItsCentreLiesFarBesideIt) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-30, -30), at(30, 30)));
  const document::Recipe arc(document::EllipseRecipe{20 * mm, 20 * mm, 315 * angleUnitsPerDegree,
                                                     15 * angleUnitsPerDegree});
  for (const UINT command : {cmd::flatPlane, cmd::planeXY}) {
    ASSERT_TRUE(program.command(command));
    const Matrix plane = program.view().drawingPlane();
    ASSERT_TRUE(tools::create(
        program.view(), tools::shapeOf(document::PathType::ellipse, arc,
                                       then(Matrix::translation(-10 * mm, -10 * mm), plane))));
    ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
    hand.click(hand.beside({}, 2, -2));
    hand.click(plane.map(at(10, 0)));
    hand.click(plane.map(at(5, 15)));
    const document::Version& version = program.document().version();
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "10");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ALeverIsAsLongAndHighAsItsRoundEndsReachHoweverItIsTilted) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  for (const UINT command : {cmd::flatPlane, cmd::planeXZ}) {
    ASSERT_TRUE(program.command(command));
    const Matrix plane = program.view().drawingPlane();
    program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(100, 60)));
    for (const int tilt : {0, 25, 40, 65}) {
      // As other programs draw it, without nodes at the quadrants.
      const double half = std::acos(8. / 50), turn = tilt * std::numbers::pi / 180;
      const RealPoint other = RealPoint{std::cos(turn), std::sin(turn)} * 50;
      std::vector<geometry::Segment> ends;
      for (const auto& [middle, radius, from, angle] :
           {std::tuple(RealPoint(), 14., turn + half, 2 * (std::numbers::pi - half)),
            {other, 6., turn - half, 2 * half}}) {
        const RealPoint begin = middle + RealPoint{std::cos(from), std::sin(from)} * radius;
        geometry::appendArc(ends, begin * mm, middle * mm, angle);
      }
      geometry::Path lever;
      lever.moveTo(rounded(plane.map(ends.front().start)));
      for (const geometry::Segment& each : ends) {
        const Point begin = rounded(plane.map(each.start));
        if (lever.points.back() != begin) lever.lineTo(begin);
        geometry::appendSegment(lever, each.mapped(plane));
      }
      lever.close();
      ASSERT_TRUE(tools::createCurve(program.view(), std::move(lever)));
      const auto measured = [&](UINT tool, RealPoint from, RealPoint to) {
        EXPECT_TRUE(program.command(tool));
        hand.click(hand.beside(plane.map(at(from.x, from.y)), 2, 2));
        hand.click(hand.beside(plane.map(at(to.x, to.y)), -2, -2));
        hand.click(plane.map(at(70, -30)));
        const document::Version& version = program.document().version();
        const document::NodeId dimension = program.document().selection().first();
        return std::stod(tools::wordsOf(version, *version.find(dimension)));
      };
      EXPECT_NEAR(measured(cmd::horizontalDimensionTool, {-14, 0}, other + RealPoint{6, 0}),
                  20 + other.x, 0.01)
          << tilt;
      if (tilt > 0) {
        EXPECT_NEAR(measured(cmd::verticalDimensionTool, {0, -14}, other + RealPoint{0, 6}),
                    20 + other.y, 0.01)
            << tilt;
      }
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      ASSERT_TRUE(LogObjectDelete(program.document()));
    }
  }
}

TEST_F(Technical, ARoundCornerHasItsRadiusAlsoWhereTheHandMissesItsMiddle) {
  // Its crossings lie beside the middle.
  program.document().GetDocPrefs()->SetSnapToGrid(true);
  program.document().GetDocPrefs()->SetXGridFreq(0.2);
  program.document().GetDocPrefs()->SetYGridFreq(0.2);
  const document::Version& version = program.document().version();
  const document::Recipe plate(
      document::RectangleRecipe{80 * mm, 50 * mm, {12 * mm, 12 * mm, 12 * mm, 12 * mm}});
  const double aside = 12 * std::sqrt(0.5);
  for (const auto& [command, height] :
       {std::pair(cmd::flatPlane, 0), {cmd::planeXZ, 0}, {cmd::planeXZ, 15}}) {
    ASSERT_TRUE(program.command(command));
    const Matrix plane = program.view().drawingPlane();
    program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-40, -70), at(130, 100)));
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate, plane)));
    const document::NodeId drawn = program.document().selection().first();
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                  .point = at(0, -height)};
    if (height > 0) {
      ASSERT_TRUE(LogExtrude({program.document(), {program.document().handle(drawn)}},
                             Each<effects::Extrusion>::alike(body)));
    }
    ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
    hand.click(hand.beside(plane.map(at(68, 38)), 3, -2));
    hand.click(hand.beside(plane.map(at(68 + aside, 38 + aside)), -1, 2));
    hand.click(plane.map(at(90, 60)));
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "12");
    tools::selectOnly(program.document(), {drawn});
    std::get<NumberField>(program.frame().fieldsOf(cmd::cornerRadius)[0]).change(15 * mm);
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "15");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, RoundCornersAreMeasuredAlikeWhateverAngleTheirSidesMake) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-20, -60), at(100, 60)));
  for (const UINT command : {cmd::flatPlane, cmd::planeXZ}) {
    ASSERT_TRUE(program.command(command));
    const Matrix plane = program.view().drawingPlane();
    for (const int degrees : {40, 60, 90, 120, 135}) {
      const double half = degrees * std::numbers::pi / 360, middle = 8 / std::sin(half);
      const RealPoint side{60 * std::cos(half), 60 * std::sin(half)};
      const RealPoint arc = side * (8 / std::tan(half) / 60);
      std::vector<geometry::Segment> corner{
          geometry::Segment::line(at(side.x, side.y), at(arc.x, arc.y))};
      geometry::appendArc(corner, corner.back().end, at(middle, 0), std::numbers::pi - 2 * half);
      corner.push_back(geometry::Segment::line(at(arc.x, -arc.y), at(side.x, -side.y)));
      geometry::Path gusset;
      gusset.moveTo(rounded(plane.map(corner.front().start)));
      for (const geometry::Segment& each : corner)
        geometry::appendSegment(gusset, each.mapped(plane));
      gusset.close();
      ASSERT_TRUE(tools::createCurve(program.view(), std::move(gusset)));
      const auto measured = [&](RealPoint from, RealPoint to) {
        EXPECT_TRUE(program.command(cmd::slantedDimensionTool));
        hand.click(hand.beside(plane.map(at(from.x, from.y)), 3, -2));
        hand.click(hand.beside(plane.map(at(to.x, to.y)), 1, 2));
        hand.click(plane.map(at(-15, 0)));
        const document::Version& version = program.document().version();
        return tools::wordsOf(version, *version.find(program.document().selection().first()));
      };
      EXPECT_EQ(measured({middle, 0}, {middle - 8, 0}), "8") << degrees;
      EXPECT_EQ(measured(side, {}), "60") << degrees << " to where the sides would meet";
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      ASSERT_TRUE(LogObjectDelete(program.document()));
    }
  }
}

TEST_F(Technical, ArcsThatWereCutKeepTheRadiusOfTheirCircle) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-30, -40), at(60, 40)));
  const auto measured = [&](const Matrix& plane, Point middle, Point rim) {
    EXPECT_TRUE(program.command(cmd::slantedDimensionTool));
    hand.click(hand.beside(plane.map(middle), 2, -2));
    hand.click(hand.beside(plane.map(rim), 1, 1));
    hand.click(plane.map(at(0, 30)));
    const document::Version& version = document.version();
    return tools::wordsOf(version, *version.find(document.selection().first()));
  };
  const auto draw = [&](document::PathType type, const document::Recipe& recipe, Point corner) {
    const Matrix place =
        then(Matrix::translation(corner.x, corner.y), program.view().drawingPlane());
    EXPECT_TRUE(tools::create(program.view(), tools::shapeOf(type, recipe, place)));
    return document.handle(document.selection().first());
  };
  const document::Recipe plate(document::RectangleRecipe{30 * mm, 50 * mm});
  const document::Recipe disc(document::EllipseRecipe{40 * mm, 40 * mm});
  for (const UINT command : {cmd::flatPlane, cmd::planeXY, cmd::planeXZ}) {
    ASSERT_TRUE(program.command(command));
    const document::Nodes parts{draw(document::PathType::rectangle, plate, at(-30, -25)),
                                draw(document::PathType::ellipse, disc, at(-28, -20))};
    IDrawShapingData data{.kind = IDrawShapingData::Kind::weld};
    ASSERT_TRUE(LogWeld({document, parts}, data));
    EXPECT_EQ(measured(program.view().drawingPlane(), at(-8, 0), at(8, 12)), "20");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(document));
  }
  // The parallels of a quarter are cut in two.
  ASSERT_TRUE(program.command(cmd::flatPlane));
  const document::Recipe quarter(
      document::EllipseRecipe{72 * mm, 72 * mm, 0, 90 * angleUnitsPerDegree});
  draw(document::PathType::ellipse, quarter, at(-36, -36));
  ASSERT_TRUE(LogLook(document, fills::alike(fills::Outline(6 * mm))));
  ASSERT_TRUE(LogOutlineToObject(document));
  EXPECT_EQ(measured({}, {}, at(15, 36)), "39");
}

TEST_F(Technical, APlateKeepsItsHeightAndItsAngleWhenItsCornersGetRoundWhereTheyWereClicked) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-20, -10), at(50, 32)));
  const document::Recipe plate(document::RectangleRecipe{50 * mm, 22 * mm});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate, {})));
  const WNodeHandle part = document.handle(document.selection().first());
  // The corners will end at 6 mm.
  const RealPoint below{5.6, 0}, above{5.6, 22}, beside{0, 5.6};
  const auto place = [](RealPoint each) { return at(each.x, each.y); };
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {place(below), place(above), at(-10, 11)}),
            "22");
  const document::NodeId height = document.selection().first();
  EXPECT_EQ(measured(cmd::angularDimensionTool, {}, {{}, place(below), place(beside), at(9, 9)}),
            "90°");
  const document::NodeId angle = document.selection().first();
  ASSERT_TRUE(LogFillet({document, {part}}, 6 * mm));
  const document::Version& version = document.version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(height)), "22");
  EXPECT_EQ(tools::wordsOf(version, *version.find(angle)), "90°");
}

TEST_F(Technical, AStrutIsAsWideAsItsSidesLieApartAlsoWhereTheHandMissesTheRightAngle) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  const document::Recipe strut(document::RectangleRecipe{60 * mm, 7 * mm});
  for (const UINT command : {cmd::flatPlane, cmd::planeXY}) {
    ASSERT_TRUE(program.command(command));
    const Matrix place = then(Matrix::rotation(40), program.view().drawingPlane());
    program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-130, -100), at(130, 100)));
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, strut, place)));
    // The others begin in a corner.
    for (const auto& [from, to] : {std::pair(20., 20.), {60, 56}, {0, 4}}) {
      ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
      hand.click(hand.beside(place.map(at(from, 0)), 2, 2));
      hand.click(hand.beside(place.map(at(to, 7)), -2, -2));
      hand.click(place.map(at(20, 20)));
      const document::NodeId dimension = program.document().selection().first();
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "7") << from;
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, AGapIsAsWideAsItsSidesLieApartAlsoWhenItIsClickedBesideACorner) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-130, -100), at(130, 100)));
  const document::Version& version = program.document().version();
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

TEST_F(Technical, AHoleBesideACornerIsMeasuredFromTheSideOrTheCornerThatIsClicked) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-170, -100), at(170, 100)));
  const document::Version& version = program.document().version();
  for (const auto& [type, recipe, place] :
       {std::tuple(document::PathType::rectangle,
                   document::Recipe(document::RectangleRecipe{60 * mm, 40 * mm}), at(0, 0)),
        {document::PathType::ellipse, document::Recipe(document::EllipseRecipe{6 * mm, 6 * mm}),
         at(1, 9)}}) {
    ASSERT_TRUE(tools::create(program.view(),
                              tools::shapeOf(type, recipe, Matrix::translation(place.x, place.y))));
  }
  for (const auto& [clicked, distance] : {std::pair(at(4, 0), "12"), {at(0, 0), "12.65"}}) {
    ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
    hand.click(hand.beside(clicked, 0, 1));
    hand.click(at(4, 12));
    hand.click(at(-10, 5));
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), distance);
  }
}

TEST_F(Technical, AGapIsAsWideAsItsSidesLieApartAlsoAfterAPartHasMovedAlongIt) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  const document::Recipe plate(document::RectangleRecipe{20 * mm, 60 * mm});
  for (const auto& [command, measuredOn] : {std::pair(cmd::flatPlane, cmd::flatPlane),
                                            {cmd::planeXY, cmd::planeXY},
                                            {cmd::planeXY, cmd::planeXZ}}) {
    ASSERT_TRUE(program.command(command));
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
    for (const document::NodeId moved : plates) {
      const char* const width = moved == plates[0] ? "25" : "30";
      tools::selectOnly(program.document(), {moved});
      ASSERT_TRUE(LogDistortMove(program.document(), plane.map(at(5, 12))));
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), width);
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, DimensionsTellTheNewWidthWhenTheyAreStretchedTogetherWithTheirPart) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  for (const auto& [command, plane] : {std::pair(cmd::planeXY, EDrawingPlane::xy),
                                       {cmd::planeXZ, EDrawingPlane::xz},
                                       {cmd::planeZY, EDrawingPlane::zy},
                                       {cmd::flatPlane, EDrawingPlane::flat}}) {
    SCOPED_TRACE(command);
    ASSERT_TRUE(program.command(command));
    const CDrawingPlane own = document.version().data().drawingProfile.planeOf(plane);
    const document::Recipe plate(document::RectangleRecipe{40 * mm, 40 * mm});
    ASSERT_TRUE(tools::create(
        program.view(), tools::shapeOf(document::PathType::rectangle, plate, own.GetMatrix())));
    ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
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
        if (tools::dimensionOf(node)) figures.push_back(tools::wordsOf(document.version(), node));
      }
      std::ranges::sort(figures);
      EXPECT_EQ(figures, (std::vector<std::string>{"40", width}));
      ASSERT_TRUE(program.command(cmd::undo));
    }
    ASSERT_TRUE(LogObjectDelete(document));
  }
}

TEST_F(Technical, WallsReadAsTheyWereDrawnAtASmallScale) {
  constexpr int scale = 100;
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.document().GetDocPrefs()->SetWorldScale(scale);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Version& version = program.document().version();
  double left = -80 * mm;
  for (const char* const length : {"3850", "4590", "3110.5", "4960", "2730.2"}) {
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
    left += width;
  }
}

TEST_F(Technical, EqualPartsReadAlikeAlsoWhereAFiveIsRounded) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.app().GetAppPrefs().SetDimensPrecisionIdx(1);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Version& version = program.document().version();
  constexpr std::int32_t width = 7.25 * mm;
  const document::Recipe part(document::RectangleRecipe{width, 20 * mm});
  for (int i = 0; i < 8; ++i) {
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
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point corner :
       {plane.map(Point{0, 0}), moved.map(Point{0, 0}), plane.map(Point{40 * mm, -10 * mm})})
    hand.click(corner);
  const document::NodeId dimension = program.document().selection().first();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "920");
}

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
    const document::NodeId moved = program.document().selection().first();
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point place : {at(0, 0), at(10, 10), at(5, -10)}) hand.click(plane.map(place));
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "10");
    tools::selectOnly(program.document(), {moved});
    ASSERT_TRUE(LogDistortMove(program.document(), plane.map(at(5, 0))));
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "15");
    ASSERT_TRUE(program.command(cmd::pickTool));
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, AHoleInTheTopOfABlockIsMeasuredThereAlsoAsFarFromBothEdgesOfItsFrontCorner) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const CDrawingProfile& profile = program.document().version().data().drawingProfile;
  const Matrix front = profile.matrixOf(EDrawingPlane::xy),
               ground = profile.matrixOf(EDrawingPlane::xz);
  const Point up = front.map(at(0, 10));
  const Matrix top = then(ground, Matrix::translation(up.x, up.y));
  const document::Recipe face(document::RectangleRecipe{80 * mm, 10 * mm});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, face, front)));
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = ground.map(at(0, 50))};
  ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
  const document::Recipe hole(document::EllipseRecipe{6 * mm, 6 * mm});
  const Matrix place = then(Matrix::translation(62 * mm, 12 * mm), top);
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, hole, place)));
  const document::NodeId moved = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::planeXZ));
  EXPECT_EQ(measured(cmd::slantedDimensionTool, top, {at(80, 0), at(65, 15), at(85, 15)}), "21.21");
  EXPECT_EQ(measured(cmd::verticalDimensionTool, top, {at(80, 0), at(65, 15), at(90, 7)}), "15");
  const document::NodeId dimension = program.document().selection().first();
  tools::selectOnly(program.document(), {moved});
  ASSERT_TRUE(LogDistortMove(program.document(), ground.map(at(0, 5))));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "20");
}

TEST_F(Technical, AFrameAroundADoorIsMeasuredOnTheFrontAlsoInTheCornerWhereOtherFacesMeet) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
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
  const RealPoint onTop = program.view().drawingPlane().inverted().map(RealPoint(above));
  draw(cmd::planeXZ, Matrix::translation(onTop.x, onTop.y), 80, 40);
  draw(cmd::planeXY, Matrix(), 80, 60);
  draw(cmd::planeXY, Matrix::translation(4 * mm, 4 * mm), 72, 52);
  const document::NodeId door = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point place : {front.map(at(76, 56)), corner, front.map(at(78, 70))})
    hand.click(place);
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "4");
  tools::selectOnly(program.document(), {door});
  ASSERT_TRUE(LogDistortMove(program.document(), front.map(at(-5, 0))));
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "9");
}

TEST_F(Technical, ARoundBodyIsAsHighWhereItIsSeenToEndAlsoWhenItsShapeIsChanged) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(100, 90)));
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Version& version = program.document().version();
  const Matrix front = program.view().drawingPlane();
  const Matrix top = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  constexpr int round = 4 * mm, size = 30 * mm;
  const document::RectangleRecipe plate{size, size, {round, round, round, round}};
  const document::RectangleRecipe slot{size, 2 * round, {round, round, round, round}};
  const document::EllipseRecipe disc{size, size};
  for (const auto& [type, recipe, radius] :
       {std::tuple(document::PathType::rectangle, document::Recipe(plate), round),
        std::tuple(document::PathType::rectangle, document::Recipe(slot), round),
        std::tuple(document::PathType::ellipse, document::Recipe(disc), size / 2)}) {
    const document::NodeId shape = standing(type, recipe, {}, 20 * mm).GetStaticID();
    const RealPoint ground{double(version.box(*version.find(shape)).left),
                           top.map(RealPoint{double(radius), double(radius)}).y};
    ASSERT_TRUE(program.command(cmd::verticalDimensionTool));
    for (const Point place : {at(0, 0), at(0, 20), at(-20, 10)})
      hand.click(rounded(ground + front.mapVector(RealPoint(place))));
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "20") << radius;
    for (const Matrix& change :
         {Matrix::scaling(1, 1.5), Matrix::scaling(2, 1), Matrix::rotation(45)}) {
      tools::selectOnly(program.document(), {shape});
      ASSERT_TRUE(LogDistortMatrix(program.document(), then(then(top.inverted(), change), top)));
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "20") << radius;
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ABodyWithSmallRoundCornersIsAsHighAsTheLineWhereItIsSeenToEnd) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(100, 90)));
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Version& version = program.document().version();
  const Matrix front = program.view().drawingPlane();
  const Matrix top = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  const document::Recipe plate(document::RectangleRecipe{30 * mm, 30 * mm, {mm, mm, mm, mm}});
  const document::NodeId shape =
      standing(document::PathType::rectangle, plate, {}, 20 * mm).GetStaticID();
  const RealPoint ground{double(version.box(*version.find(shape)).left),
                         top.map(RealPoint{double(mm), double(mm)}).y};
  for (const int right : {-2, 0, 2}) {
    ASSERT_TRUE(program.command(cmd::verticalDimensionTool));
    hand.click(hand.beside(rounded(ground), right, 0));
    hand.click(hand.beside(rounded(ground + front.mapVector(RealPoint(at(0, 20)))), 2, 1));
    hand.click(rounded(ground + front.mapVector(RealPoint(at(-20, 10)))));
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "20") << right;
  }
}

TEST_F(Technical, ABodyWithRoundCornersIsAsWideAtItsFootAsItsShape) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(100, 90)));
  const document::Version& version = program.document().version();
  const Matrix top = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  for (const int radius : {mm, 5 * mm}) {
    ASSERT_TRUE(program.command(cmd::planeXY));
    const Matrix front = program.view().drawingPlane();
    const document::Recipe plate(
        document::RectangleRecipe{40 * mm, 30 * mm, {radius, radius, radius, radius}});
    const document::NodeId shape =
        standing(document::PathType::rectangle, plate, {}, 20 * mm).GetStaticID();
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    hand.click(hand.beside(front.map(at(0, 0)), 1, 1));
    hand.click(hand.beside(front.map(at(40, 0)), -1, 1));
    hand.click(front.map(at(20, -12)));
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "40") << radius;
    tools::selectOnly(program.document(), {shape});
    ASSERT_TRUE(LogDistortMatrix(program.document(),
                                 then(then(top.inverted(), Matrix::scaling(1.5, 1)), top)));
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "60") << radius;
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ABodyIsMeasuredAtItsFarCornersAlsoWhenAMovedNodeShowsAnotherSideOfIt) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-40, -40), at(80, 80)));
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Version& version = program.document().version();
  const Matrix front = program.view().drawingPlane();
  const RealPoint back =
      version.data().drawingProfile.matrixOf(EDrawingPlane::zy).mapVector({20.0 * mm, 0});
  // It may have been moved since its sides were made.
  for (const Point way : {Point(), at(-15, 10)}) {
    SCOPED_TRACE(way.x);
    ASSERT_TRUE(program.command(cmd::bezierTool));
    for (const Point corner : {at(0, 0), at(40, 0), at(40, 30), at(20, 30), at(0, 0)})
      hand.click(front.map(corner));
    const document::NodeId shape = program.document().selection().first();
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                  .point = rounded(back)};
    ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point place : {at(20, 30), at(40, 30), at(30, 40)})
      hand.click(rounded(RealPoint(front.map(place)) + back));
    const document::NodeId width = program.document().selection().first();
    ASSERT_EQ(std::lround(std::stod(tools::wordsOf(version, *version.find(width)))), 20);
    tools::selectOnly(program.document(), {shape});
    ASSERT_TRUE(LogDistortMove(program.document(), way));
    ASSERT_TRUE(program.command(cmd::nodeTool));
    const Matrix now = then(front, Matrix::translation(way.x, way.y));
    hand.drag(now.map(at(20, 30)), now.map(at(34, 30)));
    EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(width))), 6, 0.5);
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ABodyThatWasMirroredIsMeasuredBehindItAlsoWhenAnEndIsPulled) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-50, -50), at(70, 70)));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix ground = program.view().drawingPlane();
  geometry::Path outline;
  outline.moveTo(ground.map(at(0, 0)));
  for (const Point corner : {at(40, 0), at(40, 16), at(0, 16)}) outline.lineTo(ground.map(corner));
  outline.close();
  ASSERT_TRUE(tools::createCurve(program.view(), std::move(outline)));
  ASSERT_TRUE(LogLook(document, fills::alike(fills::Fill(colour::Colour::white()))));
  const document::NodeId board = document.selection().first();
  pullUp(at(0, 9));
  ASSERT_EQ(measured(cmd::slantedDimensionTool, ground, {at(40, 0), at(40, 16), at(50, 8)}), "16");
  const document::NodeId depth = document.selection().first();
  tools::selectOnly(document, {board});
  const document::MeasuringGround plane(document.version().data().drawingProfile,
                                        EDrawingPlane::xz);
  ASSERT_TRUE(technical::flipExactly(document, plane, true, 0, 0));
  ASSERT_TRUE(program.command(cmd::nodeTool));
  hand.drag(ground.map(at(0, 16)), ground.map(at(0, 30)));
  const document::Version& version = document.version();
  EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(depth))), 30, 0.5);
}

TEST_F(Technical, AStepIsMeasuredBetweenItsBlocksAlsoHalfwayUpTheHigherOne) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  const document::Recipe block(document::RectangleRecipe{30 * mm, 30 * mm});
  standing(document::PathType::rectangle, block, {}, 40 * mm);
  const WNodeHandle lower = standing(document::PathType::rectangle, block, at(30, 0), 20 * mm);
  ASSERT_TRUE(program.command(cmd::verticalDimensionTool));
  for (const Point place : {at(30, 20), at(30, 40), at(45, 50)}) hand.click(front.map(place));
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  tools::selectOnly(program.document(), {lower.GetStaticID()});
  ASSERT_TRUE(LogDistortMove(program.document(), front.map(at(0, -5))));
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "25");
}

TEST_F(Technical, AStepHoldsOnTheCornerThatIsSeenAndNotOnOneRightBehindThat) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  const auto block = [&](Point corner, Point size, int height) {
    const document::Recipe base(document::RectangleRecipe{size.x, size.y});
    const WNodeHandle top = standing(document::PathType::rectangle, base, corner, height * mm);
    EXPECT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::white()))));
    return top;
  };
  const WNodeHandle hidden = block({}, at(10, 10), 10);
  block(at(0, -20), at(30, 20), 30);
  block(at(30, -20), at(20, 20), 15);
  const Matrix top = program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  const auto corner = [&](int x, int height) {
    return rounded(top.map(RealPoint(at(x, -20))) + front.mapVector(RealPoint(at(0, height))));
  };
  ASSERT_TRUE(program.command(cmd::verticalDimensionTool));
  for (const Point place : {corner(30, 30), corner(50, 15), corner(60, 20)}) hand.click(place);
  const document::NodeId dimension = program.document().selection().first();
  ASSERT_TRUE(LogDistortMove({program.document(), {hidden}}, front.map(at(0, -5))));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "15");
}

TEST_F(Technical, APlateKeepsItsThicknessWhenAPartThatStandsFlushOnItIsLifted) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  // As long as the plate, and flush at one end.
  for (const auto& [plane, width] :
       {std::pair(EDrawingPlane::flat, 10), std::pair(EDrawingPlane::xy, 60),
        std::pair(EDrawingPlane::xy, 10), std::pair(EDrawingPlane::xz, 10)}) {
    const Matrix lies = program.document().version().data().drawingProfile.matrixOf(plane);
    SCOPED_TRACE(int(plane));
    WNodeHandle post;
    for (const auto& [corner, size] :
         {std::pair(at(0, 0), at(60, 10)), std::pair(at(60 - width, 10), at(width, 40))}) {
      const document::Recipe side(document::RectangleRecipe{size.x, size.y});
      const Matrix there = then(Matrix::translation(corner.x, corner.y), lies);
      (void)filled(document::PathType::rectangle, side, there);
      post = program.document().handle(program.document().selection().first());
    }
    EXPECT_EQ(measured(cmd::slantedDimensionTool, lies, {at(60, 0), at(60, 10), at(70, 5)}), "10");
    const document::NodeId thickness = program.document().selection().first();
    ASSERT_TRUE(LogDistortMove({program.document(), {post}}, lies.map(at(0, 20))));
    const document::Version& version = program.document().version();
    EXPECT_EQ(tools::wordsOf(version, *version.find(thickness)), "10");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, AStepStaysOnTheFrontWhenOneOfItsBlocksGetsWider) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  const document::Recipe block(document::RectangleRecipe{30 * mm, 30 * mm});
  const WNodeHandle higher = standing(document::PathType::rectangle, block, {}, 40 * mm);
  standing(document::PathType::rectangle, block, at(30, 0), 20 * mm);
  ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
  for (const Point place : {at(30, 20), at(30, 40), at(45, 30)}) hand.click(front.map(place));
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "20");
  const Point corner = front.map(at(0, 40));
  const Matrix top = then(version.data().drawingProfile.matrixOf(EDrawingPlane::xz),
                          Matrix::translation(corner.x, corner.y));
  ASSERT_TRUE(LogDistortMatrix({program.document(), {higher}},
                               then(then(top.inverted(), Matrix::scaling(1.5, 1)), top)));
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "25");
}

TEST_F(Technical, BlocksAndStepsAreMeasuredAlongTheirEdgesWhicheverPlaneIsInUse) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const Matrix front =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const document::Recipe block(document::RectangleRecipe{40 * mm, 30 * mm});
  standing(document::PathType::rectangle, block, {}, 20 * mm);
  standing(document::PathType::rectangle, block, at(40, 0), 35 * mm);
  standing(document::PathType::rectangle, block, at(0, 30), 45 * mm);
  const document::Recipe narrow(document::RectangleRecipe{30 * mm, 15 * mm});
  standing(document::PathType::rectangle, block, at(0, -60), 20 * mm);
  standing(document::PathType::rectangle, narrow, at(40, -45), 25 * mm);
  // What stands 30 mm behind the front is seen as far to the right and above. Askew between blocks
  // only the plane in use tells on which of their faces.
  for (const auto& [plane, from, to, figure] :
       {std::tuple(cmd::flatPlane, at(0, 0), at(40, 0), "40"),
        {cmd::flatPlane, at(0, 0), at(0, 20), "20"},
        {cmd::flatPlane, at(40, 20), at(40, 35), "15"},
        {cmd::flatPlane, at(30, 50), at(30, 75), "25"},
        {cmd::planeXZ, at(40, 20), at(40, 35), "15"},
        {cmd::planeXY, at(-5, -45), at(-20, -60), "15"},
        {cmd::planeXY, at(0, 20), at(80, 35), "81.39"}}) {
    ASSERT_TRUE(program.command(plane));
    ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
    for (const Point place : {from, to, at(-12, -12)}) hand.click(front.map(place));
    const document::Version& version = program.document().version();
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), figure);
  }
}

TEST_F(Technical, ABarPulledTowardsTheViewerIsMeasuredAtTheCornerThatIsSeenAndNotBehindIt) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-70, -70), at(70, 70)));
  const CDrawingProfile profile = program.document().version().data().drawingProfile;
  const Matrix front = profile.matrixOf(EDrawingPlane::xy);
  // Its shape, as high as the bar is deep, has an edge right behind the nearest corner.
  for (const auto& [lies, width, height, way] : {std::tuple(EDrawingPlane::xz, 20, 50, at(0, 20)),
                                                 {EDrawingPlane::xz, 50, 20, at(0, 20)},
                                                 {EDrawingPlane::zy, 20, 50, at(20, 0)},
                                                 {EDrawingPlane::zy, 50, 20, at(20, 0)}}) {
    const Matrix plane = profile.matrixOf(lies);
    const RealPoint depth = front.mapVector(RealPoint(way));
    const document::Recipe shape(document::RectangleRecipe{width * mm, height * mm});
    (void)filled(document::PathType::rectangle, shape, plane);
    pullUp(rounded(depth));
    RealPoint nearest = plane.map(RealPoint()) + depth;
    for (const Point corner : {at(width, 0), at(width, height), at(0, height)}) {
      const RealPoint seen = plane.map(RealPoint(corner)) + depth;
      if (dot(seen - nearest, depth) < 0) nearest = seen;
    }
    const RealPoint foot = nearest - depth, words = nearest - depth * 0.5 + RealPoint(at(6, 6));
    EXPECT_EQ(
        measured(cmd::slantedDimensionTool, {}, {rounded(nearest), rounded(foot), rounded(words)}),
        "20")
        << int(lies) << " " << width;
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ABarAsDeepAsWideIsMeasuredAtItsFrontWhateverLiesRightBehindThat) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-70, -70), at(70, 70)));
  const CDrawingProfile profile = program.document().version().data().drawingProfile;
  const Matrix back = profile.matrixOf(EDrawingPlane::xy);
  const RealPoint depth = profile.matrixOf(EDrawingPlane::xz).mapVector(RealPoint(at(0, -30)));
  const Matrix front = then(back, Matrix::translation(depth.x, depth.y));
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Recipe shape(document::RectangleRecipe{30 * mm, 40 * mm});
  const WNodeHandle bar = filled(document::PathType::rectangle, shape, back);
  pullUp(rounded(depth));
  const Point foot = back.map(at(30, 40)), corner = front.map(at(30, 40)),
              lower = front.map(at(30, 0));
  EXPECT_EQ(measured(cmd::slantedDimensionTool, {}, {foot, corner, back.map(at(45, 50))}), "30");
  EXPECT_EQ(measured(cmd::slantedDimensionTool, {}, {lower, corner, front.map(at(45, 20))}), "40");
  const document::NodeId height = program.document().selection().first();
  program.document().TreeMgr()->restore(document::Selection({bar.GetStaticID()}));
  program.settle();
  std::get<NumberField>(program.frame().fieldsOf(cmd::objectSize)[1]).change(60 * mm);
  program.settle();
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(height)), "60");
}

TEST_F(Technical, HolesAreCutIntoTheTopOfABodyWhereTheyAreSeen) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-70, -70), at(70, 70)));
  const Matrix ground =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  for (const int height : {8, 30}) {
    SCOPED_TRACE(height);
    const Matrix top = then(ground, Matrix::translation(0, height * mm));
    const WNodeHandle plate =
        filled(document::PathType::rectangle,
               document::Recipe(document::RectangleRecipe{60 * mm, 40 * mm}), ground);
    pullUp(at(0, height));
    const WNodeHandle hole = filled(document::PathType::ellipse,
                                    document::Recipe(document::EllipseRecipe{10 * mm, 10 * mm}),
                                    then(Matrix::translation(15 * mm, 15 * mm), top));
    ASSERT_TRUE(program.command(cmd::planeXZ));
    EXPECT_EQ(measured(cmd::slantedDimensionTool, top, {at(0, 20), at(20, 20), at(10, 50)}), "20");
    const document::NodeId distance = program.document().selection().first();
    IDrawShapingData data{.kind = IDrawShapingData::Kind::trim};
    ASSERT_TRUE(LogWeld({program.document(), {plate, hole}}, data));
    EXPECT_EQ(measured(cmd::slantedDimensionTool, top, {at(60, 20), at(20, 20), at(40, 60)}), "40");
    ASSERT_TRUE(LogDistortMove({program.document(), {data.result}}, at(10, 5)));
    const document::Version& version = program.document().version();
    EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), "20");
    program.document().TreeMgr()->restore(document::Selection({data.result.GetStaticID()}));
    program.settle();
    std::get<NumberField>(program.frame().fieldsOf(cmd::objectSize)[0]).change(90 * mm);
    program.settle();
    EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), "30");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ABlockIsAsDeepAsBeforeWhenItIsCutToLengthOrMadeLonger) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-70, -70), at(110, 70)));
  const CDrawingProfile profile = program.document().version().data().drawingProfile;
  const Matrix front = profile.matrixOf(EDrawingPlane::xy);
  const RealPoint right = front.mapVector(at(60, 0));
  const Matrix side =
      then(profile.matrixOf(EDrawingPlane::zy), Matrix::translation(right.x, right.y));
  const auto draw = [&](Rect box) {
    const document::Recipe shape(
        document::RectangleRecipe{std::int32_t(box.width()), std::int32_t(box.height())});
    const Matrix place = then(Matrix::translation(box.left, box.bottom), front);
    EXPECT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, shape, place)));
    return program.document().handle(program.document().selection().first());
  };
  using enum IDrawShapingData::Kind;
  const std::pair<IDrawShapingData::Kind, Rect> changes[] = {
      {trim, Rect::between(at(-5, -5), at(15, 25))},
      {trim, Rect::between(at(45, -5), at(65, 25))},
      {trimHidden, Rect::between(at(45, -5), at(65, 25))},
      {weld, Rect::between(at(-20, 0), at(0, 20))},
      {weld, Rect::between(at(60, 0), at(80, 20))}};
  for (const auto& [kind, other] : changes) {
    SCOPED_TRACE(testing::Message() << int(kind) << " at " << other.left / mm);
    const WNodeHandle block = draw(Rect::between(at(0, 0), at(60, 20)));
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                  .point = rounded(side.mapVector(at(40, 0)))};
    ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
    ASSERT_TRUE(program.command(cmd::planeZY));
    EXPECT_EQ(measured(cmd::slantedDimensionTool, side, {at(0, 0), at(40, 0), at(20, -10)}), "40");
    const document::NodeId depth = program.document().selection().first();
    IDrawShapingData data{.kind = kind};
    ASSERT_TRUE(LogWeld({program.document(), {block, draw(other)}}, data));
    const document::Version& version = program.document().version();
    EXPECT_EQ(tools::wordsOf(version, *version.find(depth)), "40");
    ASSERT_TRUE(LogDistortMove({program.document(), {data.result}}, at(10, 5)));
    EXPECT_EQ(tools::wordsOf(version, *version.find(depth)), "40") << "when it was moved";
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, KnifeAndEraserCutABodyThatWasPulledUpWhereItsTopIsSeen) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-70, -70), at(70, 70)));
  ASSERT_TRUE(tools::preferences().SetEraserWidth(10 * mm));
  const document::Version& version = program.document().version();
  const Matrix ground = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  const Matrix top = then(ground, Matrix::translation(0, 30 * mm));
  struct Case {
    UINT tool;
    bool isDragged;
    int x;
    std::vector<double> widths;
  };
  for (const Case& cut : {Case{cmd::knifeTool, false, 40, {20, 40}},
                          {cmd::knifeTool, true, 40, {20, 40}},
                          {cmd::eraserTool, true, 60, {53}}}) {
    SCOPED_TRACE(testing::Message() << cut.tool << " " << cut.isDragged);
    const document::Recipe plate(document::RectangleRecipe{60 * mm, 40 * mm});
    (void)filled(document::PathType::rectangle, plate, ground);
    const document::NodeId block = program.document().selection().first();
    pullUp(at(0, 30));
    ASSERT_TRUE(program.command(cmd::planeXZ));
    std::vector<document::NodeId> depths;
    for (const int x : {0, 60}) {
      EXPECT_EQ(measured(cmd::slantedDimensionTool, top, {at(x, 0), at(x, 40), at(x - 10, 20)}),
                "40");
      depths.push_back(program.document().selection().first());
    }
    tools::selectOnly(program.document(), {block});
    ASSERT_TRUE(program.command(cut.tool));
    if (cut.isDragged) {
      hand.drag(top.map(at(cut.x, -10)), top.map(at(cut.x, 50)));
    } else {
      for (const int y : {0, 40}) hand.click(top.map(at(cut.x, y)));
    }
    std::vector<double> widths;
    for (const document::NodeId piece : program.document().selection().ids()) {
      geometry::Path outline = pathOnPage(version, *version.find(piece));
      outline.transform(ground.inverted());
      widths.push_back(std::round(double(outline.pointBox().width()) / mm));
    }
    std::ranges::sort(widths);
    EXPECT_EQ(widths, cut.widths);
    for (const document::NodeId depth : depths)
      EXPECT_EQ(tools::wordsOf(version, *version.find(depth)), "40");
    ASSERT_TRUE(program.command(cmd::pickTool));
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, OfABlockThatTheKnifeCutsTheNearerPieceHidesTheOther) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-90, -90), at(90, 90)));
  const CDrawingProfile profile = program.document().version().data().drawingProfile;
  const Matrix ground = profile.matrixOf(EDrawingPlane::xz);
  const RealPoint up = profile.matrixOf(EDrawingPlane::xy).mapVector(RealPoint(at(0, 20)));
  for (const bool isPulledUp : {false, true}) {
    for (const bool isBackwards : {false, true}) {
      SCOPED_TRACE(testing::Message() << isPulledUp << " " << isBackwards);
      (void)standing(document::PathType::rectangle,
                     document::Recipe(document::RectangleRecipe{40 * mm, 40 * mm}), {}, 20 * mm);
      ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::white()))));
      RealPoint foot;
      if (isPulledUp) {
        foot = up;
        pullUp(rounded(up));
      }
      ASSERT_TRUE(program.command(cmd::knifeTool));
      std::vector<Point> way{at(20, 0), at(23, 10), at(17, 30), at(20, 40)};
      if (isBackwards) std::ranges::reverse(way);
      for (Point& place : way) place = rounded(ground.map(RealPoint(place)) + foot + up);
      hand.press(way.front());
      for (const Point place : way) hand.move(place);
      hand.release(way.back());
      EXPECT_EQ(program.document().selection().size(), 2u);
      tools::selectOnly(program.document(), {});
      EXPECT_FALSE(hand.seesInk(rounded(ground.map(RealPoint(at(20, 10))) + foot)));
      ASSERT_TRUE(program.command(cmd::pickTool));
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      ASSERT_TRUE(LogObjectDelete(program.document()));
    }
  }
}

TEST_F(Technical, ABodyPulledUpKeepsItsMeasuredDepthWhenAnotherOneIsWeldedToItsWholeSide) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-70, -70), at(70, 70)));
  const document::Version& version = program.document().version();
  const Matrix ground = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  const auto pulledUp = [&](int from, int width) {
    const document::Recipe plate(document::RectangleRecipe{width * mm, 40 * mm});
    EXPECT_TRUE(tools::create(program.view(),
                              tools::shapeOf(document::PathType::rectangle, plate,
                                             then(Matrix::translation(from * mm, 0), ground))));
    pullUp(at(0, 20));
    return program.document().handle(program.document().selection().first());
  };
  const WNodeHandle block = pulledUp(0, 50);
  const Matrix top = then(ground, Matrix::translation(0, 20 * mm));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  ASSERT_EQ(measured(cmd::slantedDimensionTool, top, {at(0, 0), at(0, 40), at(-10, 20)}), "40");
  const document::NodeId depth = program.document().selection().first();
  IDrawShapingData data;
  ASSERT_TRUE(LogWeld({program.document(), {block, pulledUp(50, 20)}}, data));
  EXPECT_EQ(tools::wordsOf(version, *version.find(depth)), "40");
}

TEST_F(Technical, ABlockKeepsItsMeasuredHeightWhenItIsCut) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-70, -70), at(70, 70)));
  const document::Version& version = program.document().version();
  const CDrawingProfile& profile = version.data().drawingProfile;
  const Matrix front = profile.matrixOf(EDrawingPlane::xy);
  const RealPoint up = front.mapVector(RealPoint(at(0, 20)));
  const Matrix top = then(profile.matrixOf(EDrawingPlane::xz), Matrix::translation(up.x, up.y));
  const auto plate = [](int width, int depth) {
    return document::Recipe(document::RectangleRecipe{width * mm, depth * mm});
  };
  const auto cutWithKnife = [&](const WNodeHandle&) {
    ASSERT_TRUE(program.command(cmd::knifeTool));
    for (const Point end : {at(0, 28), at(50, 28)}) hand.click(top.map(end));
  };
  // The corner where its height was measured goes, alone or with the whole end.
  const auto erase = [&](const WNodeHandle&) {
    ASSERT_TRUE(tools::preferences().SetEraserWidth(7 * mm));
    ASSERT_TRUE(program.command(cmd::eraserTool));
    hand.drag(top.map(at(0, -8)), top.map(at(0, 48)));
  };
  const auto trim = [&](const WNodeHandle& block, int depth) {
    ASSERT_TRUE(tools::create(program.view(),
                              tools::shapeOf(document::PathType::rectangle, plate(20, depth),
                                             then(Matrix::translation(-8 * mm, -8 * mm), top))));
    IDrawShapingData data{.kind = IDrawShapingData::Kind::trim};
    ASSERT_TRUE(LogWeld(
        {program.document(), {block, program.document().TreeMgr()->FirstSelected()}}, data));
  };
  const std::function<void(const WNodeHandle&)> ways[] = {
      cutWithKnife, erase, [&](const WNodeHandle& block) { trim(block, 20); },
      [&](const WNodeHandle& block) { trim(block, 60); }};
  for (const auto& cut : ways) {
    SCOPED_TRACE(&cut - ways);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    const WNodeHandle block = standing(document::PathType::rectangle, plate(50, 40), {}, 20 * mm);
    ASSERT_EQ(measured(cmd::slantedDimensionTool, front, {at(0, 0), at(0, 20), at(-10, 10)}), "20");
    const document::NodeId height = program.document().selection().first();
    const document::Version before = program.document().latest();
    cut(block);
    EXPECT_FALSE(version.isSameAs(before));
    EXPECT_EQ(tools::wordsOf(version, *version.find(height)), "20");
    ASSERT_TRUE(program.command(cmd::pickTool));
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, WhatLiesOnABlockIsStillSeenWhenAnotherOneIsWeldedToIt) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-70, -70), at(100, 100)));
  const document::Version& version = program.document().version();
  const Matrix front = version.data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const auto block = [&](int from, int width) {
    const document::Recipe plate(document::RectangleRecipe{width * mm, 40 * mm});
    const WNodeHandle shape = standing(document::PathType::rectangle, plate, at(from, 0), 20 * mm);
    EXPECT_TRUE(
        LogLook({program.document(), {shape}}, fills::alike(fills::Fill(colour::Colour::white()))));
    return shape;
  };
  (void)block(0, 50);
  ASSERT_TRUE(program.command(cmd::planeXY));
  std::vector<document::NodeId> seen;
  for (const int height : {0, 20}) {
    EXPECT_EQ(
        measured(cmd::slantedDimensionTool, front, {at(0, height), at(50, height), at(20, 10)}),
        "50");
    seen.push_back(program.document().selection().first());
  }
  const Matrix top = then(version.data().drawingProfile.matrixOf(EDrawingPlane::xz),
                          Matrix::translation(0, front.mapVector(RealPoint(at(0, 20))).y));
  ASSERT_TRUE(tools::create(
      program.view(), tools::shapeOf(document::PathType::ellipse,
                                     document::Recipe(document::EllipseRecipe{10 * mm, 10 * mm}),
                                     then(Matrix::translation(20 * mm, 20 * mm), top))));
  seen.push_back(program.document().selection().first());
  const WNodeHandle other = block(50, 20);
  ASSERT_TRUE(program.command(cmd::pickTool));
  program.document().TreeMgr()->restore(document::Selection({other.GetStaticID()}));
  ASSERT_TRUE(program.command(cmd::weldToClickedObject));
  hand.click(front.map(at(5, 22)));
  const document::Node& whole = *version.find(program.document().selection().first());
  EXPECT_FALSE(other.NodeInUse());
  for (const document::NodeId each : seen)
    EXPECT_TRUE(version.isBehind(whole, *version.find(each)));
}

TEST_F(Technical, BlocksPulledUpAsHighAsTheyStandApartAreMeasuredFromOneToTheOther) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-70, -70), at(70, 70)));
  const CDrawingProfile profile = program.document().version().data().drawingProfile;
  const Matrix ground = profile.matrixOf(EDrawingPlane::xz);
  const RealPoint height = profile.matrixOf(EDrawingPlane::xy).mapVector(RealPoint(at(0, 15)));
  const document::Recipe shape(document::RectangleRecipe{20 * mm, 25 * mm});
  for (const int x : {0, 35}) {
    const Matrix place = then(Matrix::translation(x * mm, 0), ground);
    (void)filled(document::PathType::rectangle, shape, place);
    pullUp(rounded(height));
  }
  const WNodeHandle second = program.document().handle(program.document().selection().first());
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix top = then(ground, Matrix::translation(height.x, height.y));
  EXPECT_EQ(measured(cmd::slantedDimensionTool, top, {at(20, 0), at(35, 0), at(28, -12)}), "15");
  const document::NodeId gap = program.document().selection().first();
  const RealPoint away = ground.mapVector(RealPoint(at(10, 0)));
  ASSERT_TRUE(LogDistortMove({program.document(), {second}}, rounded(away)));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(gap)), "25");
}

TEST_F(Technical, DiscsPulledTowardsTheViewerAreMeasuredFromTheMiddlesThatAreSeen) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-70, -70), at(70, 70)));
  const CDrawingProfile profile = program.document().version().data().drawingProfile;
  const Matrix top = profile.matrixOf(EDrawingPlane::xz);
  const document::Recipe disc(document::EllipseRecipe{24 * mm, 24 * mm});
  const Point height = at(0, 8);
  for (const Point corner : {at(0, 0), at(50, 0)}) {
    const Matrix place = then(Matrix::translation(corner.x, corner.y), top);
    (void)filled(document::PathType::ellipse, disc, place);
    pullUp(height);
  }
  ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
  const auto above = [&](Point place) {
    return rounded(RealPoint(top.map(place)) + RealPoint(height));
  };
  hand.click(hand.beside(above(at(12, 12)), 2, 1));
  hand.click(hand.beside(above(at(62, 12)), -1, 2));
  hand.click(above(at(40, 40)));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(program.document().selection().first())), "50");
  // On their top, whichever plane is in use.
  for (const UINT plane : {cmd::flatPlane, cmd::planeXZ, cmd::planeXY, cmd::planeZY}) {
    ASSERT_TRUE(program.command(plane));
    EXPECT_EQ(measured(cmd::slantedDimensionTool, {},
                       {above(at(0, 12)), above(at(24, 12)), above(at(12, -20))}),
              "24")
        << plane;
  }
}

TEST_F(Technical, SidesOfAPulledUpCastingAreMeasuredWhateverItHidesBesideThemAndBecomesLater) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = document.version();
  const auto& width = std::get<NumberField>(program.frame().fieldsOf(cmd::objectSize)[0]);
  struct Length {
    RealPoint from, to;
    double figure;
    document::NodeId dimension{};
  };
  struct Case {
    const char* name;
    UINT plane;
    /// The rim of the bore at the foot runs behind these places, or a corner lies there.
    std::vector<Length> lengths;
  };
  for (Case& each : std::array{
           Case{"Isometric", cmd::planeXZ, {{{65, 20}, {15, 20}, 50}, {{80, 5}, {65, 25}, 15}}},
           Case{"Trimetric", cmd::planeXY, {{{65, 27.8}, {15, 18.3}, 50}}}}) {
    SCOPED_TRACE(each.name);
    use(each.name);
    ASSERT_TRUE(program.command(each.plane));
    const CDrawingProfile& profile = version.data().drawingProfile;
    const Matrix foot = program.view().drawingPlane();
    const RealPoint up = each.plane == cmd::planeXY
                             ? profile.wayToViewer() * (30.0 * mm)
                             : profile.matrixOf(EDrawingPlane::xy).mapVector(RealPoint(at(0, 30)));
    const Matrix top = then(foot, Matrix::translation(up.x, up.y));
    const Point middle = top.map(at(40, 30));
    program.view().ZoomMgr()->ZoomToRect(Rect::between(middle, middle).grown(120 * mm));
    const auto bore = [&](const Matrix& plane, Point corner, int diameter) {
      const document::Recipe hole(document::EllipseRecipe{diameter * mm, diameter * mm});
      return filled(document::PathType::ellipse, hole,
                    then(Matrix::translation(corner.x, corner.y), plane));
    };
    geometry::Path outline;
    outline.moveTo(Point());
    for (const Point corner :
         {at(80, 0), at(80, 12), at(65, 12), at(65, 65), at(15, 65), at(15, 12), at(0, 12)})
      outline.lineTo(corner);
    outline.close();
    outline.transform(foot);
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(outline)));
    ASSERT_TRUE(LogLook(document, fills::alike(fills::Fill(colour::Colour::white()))));
    const document::NodeId plate = document.selection().first();
    tools::selectOnly(document, {plate, bore(foot, at(28, 28), 24).GetStaticID()});
    ASSERT_TRUE(program.command(cmd::combine));
    const WNodeHandle part = document.handle(document.selection().first());
    pullUp(rounded(up));

    const auto expectFigures = [&](const char* when, double growth) {
      program.settle();
      for (const Length& length : each.lengths)
        EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(length.dimension))),
                    length.figure * growth, 0.011)
            << when;
    };
    for (Length& length : each.lengths) {
      const auto place = [](RealPoint there) { return at(there.x, there.y); };
      (void)measured(cmd::horizontalDimensionTool, top,
                     {place(length.from), place(length.to), at(-20, 80)});
      length.dimension = document.selection().first();
    }
    expectFigures("when measured", 1);
    tools::selectOnly(document, {part.GetStaticID()});
    width.change(100 * mm);
    expectFigures("wider", 1.25);
    ASSERT_TRUE(program.command(cmd::undo));
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    expectFigures("mirrored", 1);
    IDrawShapingData data{.kind = IDrawShapingData::Kind::trim};
    ASSERT_TRUE(LogWeld({document, {part, bore(top, at(20, 55), 3)}}, data));
    tools::selectOnly(document, {data.result.GetStaticID()});
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    expectFigures("drilled and mirrored", 1);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::deleteSelection));
  }
}

TEST_F(Technical, HolesOfAPlateThatWasPulledUpKeepTheirFiguresWhenItIsTurnedOrMadeWider) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-30, -50), at(70, 40)));
  const Matrix front = program.view().drawingPlane();
  const auto draw = [&](document::PathType type, const document::Recipe& shape, Point corner) {
    filled(type, shape, then(Matrix::translation(corner.x, corner.y), front));
    return document.selection().first();
  };
  const document::Recipe outline(document::RectangleRecipe{60 * mm, 30 * mm});
  std::vector<document::NodeId> parts{draw(document::PathType::rectangle, outline, {})};
  const std::pair<Point, int> holes[] = {{at(6, 10), 4}, {at(40, 10), 6}, {at(20, 22), 5}};
  for (const auto& [middle, radius] : holes) {
    const document::Recipe hole(document::EllipseRecipe{2 * radius * mm, 2 * radius * mm});
    const Point corner{middle.x - radius * mm, middle.y - radius * mm};
    parts.push_back(draw(document::PathType::ellipse, hole, corner));
  }
  tools::selectOnly(document, parts);
  ASSERT_TRUE(program.command(cmd::combine));
  const document::NodeId plate = document.selection().first();
  // As thick as the holes lie away from its edge: one is seen right before that of the foot.
  const RealPoint way = document.version().data().drawingProfile.wayToViewer() * (10.0 * mm);
  pullUp(rounded(way));
  const Matrix top = then(front, Matrix::translation(way.x, way.y));
  const auto measure = [&](std::initializer_list<Point> places) {
    EXPECT_NE(measured(cmd::slantedDimensionTool, top, places), "");
    return document.selection().first();
  };
  const document::NodeId distance = measure({at(6, 10), at(40, 10), at(25, -10)});
  // The walls of a hole are seen to begin there.
  const RealPoint rim = RealPoint{1, -1} * (4 * std::sqrt(0.5) * mm), middle(at(6, 10));
  const document::NodeId diameter =
      measure({rounded(middle - rim), rounded(middle + rim), at(20, 20)});
  using Figures = std::pair<std::string, std::string>;
  const auto figures = [&] {
    const document::Version& version = document.version();
    return Figures(tools::wordsOf(version, *version.find(distance)),
                   tools::wordsOf(version, *version.find(diameter)));
  };
  ASSERT_EQ(figures(), Figures("34", "8"));
  ASSERT_TRUE(program.command(cmd::pickTool));
  tools::selectOnly(document, {plate});
  std::get<NumberField>(program.frame().fieldsOf(cmd::rotationAngle)[0]).change(90);
  EXPECT_EQ(figures(), Figures("34", "8"));
  ASSERT_TRUE(program.command(cmd::undo));
  std::get<NumberField>(program.frame().fieldsOf(cmd::objectSize)[0]).change(90 * mm);
  EXPECT_EQ(figures().first, "51");
}

TEST_F(Technical, ALampIsAsFarFromTheEdgeOfItsDoorAsItStandsThereHoweverFarItSticksOut) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-20, -20), at(110, 110)));
  const document::Recipe door(document::RectangleRecipe{90 * mm, 100 * mm}),
      lamp(document::EllipseRecipe{10 * mm, 10 * mm});
  for (const char* name : {"Isometric", "Cabinet"}) {
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXY));
    const Matrix front = program.view().drawingPlane();
    const Point out =
        rounded(program.document().version().data().drawingProfile.wayToViewer() * (6.0 * mm));
    (void)filled(document::PathType::rectangle, door, front);
    const effects::Extrusion thick{.type = effects::Extrusion::Type::parallelBack,
                                   .point = {-out.x, -out.y}};
    ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(thick)));
    const WNodeHandle foot = filled(document::PathType::ellipse, lamp,
                                    then(Matrix::translation(10 * mm, 75 * mm), front));
    pullUp(out);
    const RealPoint middle = RealPoint(front.map(at(15, 80))) + RealPoint(out);
    const Point beside{0, std::int32_t(front.inverted().map(middle).y)};
    for (const auto& [tool, edge, figure, moved] :
         {std::tuple(cmd::horizontalDimensionTool, at(0, 100), "15", "20"),
          {cmd::verticalDimensionTool, at(0, 0), "80", "80"},
          {cmd::slantedDimensionTool, beside, "15", "20"}}) {
      SCOPED_TRACE(testing::Message() << name << figure);
      EXPECT_EQ(measured(tool, {}, {front.map(edge), rounded(middle), front.map(at(-8, 108))}),
                figure);
      const document::NodeId dimension = program.document().selection().first();
      ASSERT_TRUE(
          LogDistortMove({program.document(), {foot}}, rounded(front.mapVector({5 * mm, 0}))));
      const document::Version& version = program.document().version();
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), moved);
      ASSERT_TRUE(program.command(cmd::undo));
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, PartsAreAsFarApartAsTheyStandOnTheirBaseHoweverThatWasDrawnAndHighTheyAre) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-20, -60), at(140, 80)));
  enum class Base { pulledUp, fromFront, fromRoundedFront, withoutFill, byPen };
  for (const char* name : {"Isometric", "Cabinet"}) {
    use(name);
    const CDrawingProfile& profile = document.version().data().drawingProfile;
    const Matrix front = profile.matrixOf(EDrawingPlane::xy),
                 ground = profile.matrixOf(EDrawingPlane::xz);
    const auto up = [&](int height) { return rounded(front.mapVector(RealPoint(at(0, height)))); };
    for (const Base base : {Base::pulledUp, Base::fromFront, Base::fromRoundedFront,
                            Base::withoutFill, Base::byPen}) {
      SCOPED_TRACE(testing::Message() << name << int(base));
      ASSERT_TRUE(program.command(cmd::planeXZ));
      const auto draw = [&](Point corner, Point size) {
        geometry::Path outline = geometry::rectangle(Rect::between(Point(), size));
        outline.transform(then(Matrix::translation(corner.x, corner.y), ground));
        ASSERT_TRUE(tools::createCurve(program.view(), std::move(outline)));
        ASSERT_TRUE(LogLook(document, fills::alike(fills::Fill(colour::Colour::white()))));
      };
      const document::Recipe plate(document::RectangleRecipe{90 * mm, 60 * mm});
      if (base == Base::byPen) {
        draw({}, at(90, 60));
      } else if (base == Base::fromFront || base == Base::fromRoundedFront) {
        const std::int32_t radius = base == Base::fromFront ? 0 : 3 * mm;
        const document::RectangleRecipe side{90 * mm, 20 * mm, {radius, radius, radius, radius}};
        (void)filled(document::PathType::rectangle, document::Recipe(side), front);
        const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                      .point = rounded(ground.mapVector(RealPoint(at(0, 60))))};
        ASSERT_TRUE(LogExtrude(document, Each<effects::Extrusion>::alike(body)));
      } else {
        ASSERT_TRUE(tools::create(program.view(),
                                  tools::shapeOf(document::PathType::rectangle, plate, ground)));
      }
      if (base == Base::pulledUp) {
        ASSERT_TRUE(LogLook(document, fills::alike(fills::Fill(colour::Colour::white()))));
        pullUp(up(20));
      }
      const Point level = base <= Base::fromRoundedFront ? up(20) : Point();
      const auto place = [&](int x, int z, int height) {
        return rounded(ground.map(RealPoint(at(x, z))) + level + up(height));
      };
      const auto disc = [&](int x, int z, int radius, int height) {
        const document::Recipe round(document::EllipseRecipe{2 * radius * mm, 2 * radius * mm});
        const Point foot = place(x - radius, z - radius, height);
        (void)filled(document::PathType::ellipse, round,
                     then(ground, Matrix::translation(foot.x, foot.y)));
      };
      disc(70, 45, 4, 0);
      disc(20, 25, 8, 0);
      pullUp(up(2));
      disc(20, 25, 5, 2);
      pullUp(up(6));
      disc(60, 15, 5, 0);
      pullUp(up(12));
      const Point corner = place(0, 0, 0), hole = place(70, 45, 0), bolt = place(20, 25, 8),
                  post = place(60, 15, 12);
      for (const auto& [from, to, across, deep] : {std::tuple(corner, bolt, "20", "25"),
                                                   {corner, post, "60", "15"},
                                                   {bolt, hole, "50", "20"},
                                                   {bolt, post, "40", "10"}}) {
        EXPECT_EQ(measured(cmd::horizontalDimensionTool, {}, {from, to, place(30, -10, 0)}),
                  across);
        EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {from, to, place(-10, 30, 0)}), deep);
      }
      if (base != Base::byPen) {
        ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
        continue;
      }
      // How high something is the front tells, and not where it stands.
      draw(at(40, 0), at(10, 10));
      pullUp(up(25));
      ASSERT_TRUE(program.command(cmd::planeXY));
      EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {corner, place(40, 0, 25), at(-10, 10)}),
                "25");
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
    }
  }
}

TEST_F(Technical, PartsAreAsLargeAndAsFarApartAsTheyStandWhateverLiesBelowThem) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-20, -40), at(120, 80)));
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    const CDrawingProfile& profile = document.version().data().drawingProfile;
    const Matrix front = profile.matrixOf(EDrawingPlane::xy),
                 ground = profile.matrixOf(EDrawingPlane::xz);
    const auto place = [&](int x, int z, int height) {
      return rounded(ground.map(RealPoint(at(x, z))) + front.mapVector(RealPoint(at(0, height))));
    };
    const auto draw = [&](const document::Recipe& shape, const Matrix& plane, Point corner) {
      const bool isRound = std::holds_alternative<document::EllipseRecipe>(shape.content);
      (void)filled(isRound ? document::PathType::ellipse : document::PathType::rectangle, shape,
                   then(plane, Matrix::translation(corner.x, corner.y)));
    };
    const auto plate = [&](Point corner, int width, int depth, int height) {
      draw(document::Recipe(document::RectangleRecipe{width * mm, depth * mm}), ground, corner);
      if (height > 0) pullUp(place(0, 0, height));
    };
    const auto blockByItsFront = [&](Point corner, int width, int height, int depth) {
      draw(document::Recipe(document::RectangleRecipe{width * mm, height * mm}), front, corner);
      const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                    .point = place(0, depth, 0)};
      ASSERT_TRUE(LogExtrude(document, Each<effects::Extrusion>::alike(body)));
    };
    const auto disc = [&](Point corner, int size) {
      draw(document::Recipe(document::EllipseRecipe{size * mm, size * mm}), ground, corner);
    };
    const auto expect = [&](UINT tool, Point from, Point to, const char* figure) {
      ASSERT_TRUE(program.command(cmd::planeXZ));
      EXPECT_EQ(measured(tool, {}, {from, to, place(30, -12, 0)}), figure);
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
    };
    // A bore in a boss on a block.
    blockByItsFront(place(0, 0, -10), 90, 10, 60);
    disc(place(20, 20, 0), 16);
    pullUp(place(0, 0, 12));
    disc(place(24, 24, 12), 8);
    expect(cmd::horizontalDimensionTool, place(0, 0, 0), place(28, 28, 12), "28");
    // A board with one corner above a block.
    plate({}, 90, 60, 0);
    plate(place(5, 8, 0), 20, 16, 14);
    plate(place(18, 23, 14), 48, 24, 4);
    expect(cmd::horizontalDimensionTool, place(66, 23, 18), place(18, 23, 18), "48");
    // Two bricks of a wall, one half on the other.
    plate({}, 32, 16, 10);
    plate(place(16, 0, 10), 32, 16, 10);
    expect(cmd::horizontalDimensionTool, place(0, 0, 10), place(48, 0, 10), "48");
    // Two blocks as high that were drawn in different ways.
    plate({}, 90, 60, 0);
    blockByItsFront(place(10, 20, 0), 20, 15, 20);
    plate(place(60, 20, 0), 20, 20, 15);
    expect(cmd::horizontalDimensionTool, place(30, 20, 15), place(60, 20, 15), "30");
    // Two on a ground that wasn't drawn.
    plate({}, 30, 20, 10);
    plate(place(60, 0, 0), 30, 20, 15);
    expect(cmd::horizontalDimensionTool, place(30, 0, 10), place(60, 0, 15), "30");
    // A lid that juts out over its box, and the top of a table, beside a block as high.
    for (const bool isByFront : {false, true}) {
      if (isByFront)
        blockByItsFront(place(2, 2, 0), 36, 17, 26);
      else
        plate(place(2, 2, 0), 36, 26, 17);
      plate(place(0, 0, 17), 40, 30, 3);
      plate(place(60, 0, 0), 30, 30, 20);
      expect(cmd::horizontalDimensionTool, place(40, 0, 20), place(60, 0, 20), "20");
    }
    plate({}, 90, 60, 0);
    for (const Point leg : {at(5, 21), at(31, 21), at(5, 5), at(31, 5)})
      plate(place(leg.x / mm, leg.y / mm, 0), 4, 4, 17);
    plate(place(0, 0, 17), 40, 30, 3);
    plate(place(60, 0, 0), 30, 30, 10);
    expect(cmd::horizontalDimensionTool, place(40, 0, 20), place(60, 0, 10), "20");
    // A box on the side of a housing, both as high.
    for (const bool hasFloor : {false, true}) {
      if (hasFloor) plate(place(-5, -5, 0), 110, 60, 0);
      plate({}, 40, 30, 30);
      plate(place(40, 8, 10), 15, 14, 20);
      expect(cmd::horizontalDimensionTool, place(0, 0, 30), place(55, 8, 30), "55");
    }
    // The feet of blocks with round corners.
    for (const auto& [x, height] : {std::pair(0, 10), {60, 20}}) {
      draw(document::Recipe(document::RectangleRecipe{30 * mm, 20 * mm, {mm, mm, mm, mm}}), ground,
           place(x, 0, 0));
      pullUp(place(0, 0, height));
    }
    expect(cmd::horizontalDimensionTool, place(30, 0, 0), place(60, 0, 0), "30");
    // A head in the middle of a post, whose corners are seen in line.
    plate({}, 90, 60, 0);
    plate(place(11, 6, 0), 13, 13, 21);
    plate(place(13, 8, 21), 9, 9, 7);
    expect(cmd::slantedDimensionTool, place(0, 0, 0), place(13, 17, 28), "21.4");
  }
}

TEST_F(Technical, ADimensionFollowsItsBlocksAlsoWhereOneStandsBehindTheEdgeOfTheOther) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(0, 0), at(60, 60)));
  use("Cabinet");
  ASSERT_TRUE(program.command(cmd::planeZY));
  const Matrix side = program.view().drawingPlane();
  const auto block = [&](Point corner, Point size, int length) {
    const Point there = side.map(corner);
    const WNodeHandle shape = filled(document::PathType::rectangle,
                                     document::Recipe(document::RectangleRecipe{size.x, size.y}),
                                     then(side, Matrix::translation(there.x, there.y)));
    pullUp(at(length, 0));
    return shape;
  };
  drawSide(EDrawingPlane::zy, {}, 100, 70);
  (void)block(at(69, 9), at(8, 5), 22);
  const WNodeHandle moved = block(at(42, 11), at(8, 13), 10);
  const auto end = [&](Point corner, int length) {
    return rounded(RealPoint(side.map(corner)) + at(length, 0));
  };
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {end(at(50, 24), 10), end(at(77, 14), 22), at(55, 30)}),
            "10");
  const document::NodeId step = program.document().selection().first();
  ASSERT_TRUE(LogDistortMove({program.document(), {moved}}, at(0, 5)));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(step)), "15");
}

TEST_F(Technical, TheTopOfABodyPulledTowardsTheViewerIsMeasuredOnItsPlaneWhicheverIsInUse) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-70, -70), at(70, 70)));
  const Matrix ground =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  const Matrix top = then(ground, Matrix::translation(0, 20 * mm));
  struct Case {
    document::PathType type;
    document::Recipe shape;
    UINT inUse;
    Point from, to;
    const char* length;
  };
  const document::Recipe disc(document::EllipseRecipe{40 * mm, 40 * mm}),
      plate(document::RectangleRecipe{30 * mm, 40 * mm});
  for (const Case& each :
       {Case{document::PathType::ellipse, disc, cmd::planeXY, at(20, 0), at(20, 40), "40"},
        Case{document::PathType::ellipse, disc, cmd::planeZY, at(0, 20), at(40, 20), "40"},
        Case{document::PathType::rectangle, plate, cmd::flatPlane, at(0, 0), at(30, 40), "50"}}) {
    ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(each.type, each.shape, ground)));
    pullUp(at(0, 20));
    ASSERT_TRUE(program.command(each.inUse));
    EXPECT_EQ(measured(cmd::slantedDimensionTool, top, {each.from, each.to, at(50, 50)}),
              each.length);
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, AConnectorBetweenTheFeetOfBlocksIsCopiedAndCutWithThem) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Recipe block(document::RectangleRecipe{20 * mm, 20 * mm});
  for (const Point corner : {at(-40, 0), at(20, 0)})
    standing(document::PathType::rectangle, block, corner, 15 * mm);
  const Matrix ground =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  ASSERT_TRUE(program.command(cmd::connectorTool));
  hand.drag(ground.map(at(-20, 0)), ground.map(at(20, 0)));
  const auto connectors = [&] {
    return std::ranges::count(hand.objects(), document::PathType::connector,
                              &document::Node::pathType);
  };
  ASSERT_EQ(connectors(), 1);
  for (const UINT take : {cmd::copy, cmd::cut}) {
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(program.command(take));
    ASSERT_TRUE(program.command(cmd::paste));
    EXPECT_EQ(connectors(), 2) << take;
  }
}

TEST_F(Technical, HolesAreMeasuredOnTheirPlateAlsoWhileAnotherPlaneIsInUse) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix top = program.view().drawingPlane();
  const document::Recipe hole(document::EllipseRecipe{10 * mm, 10 * mm});
  for (const Point corner : {at(-5, -5), at(25, 35)})
    ASSERT_TRUE(tools::create(program.view(),
                              tools::shapeOf(document::PathType::ellipse, hole,
                                             then(Matrix::translation(corner.x, corner.y), top))));
  ASSERT_TRUE(program.command(cmd::planeXY));
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point place : {at(0, 0), at(30, 40), at(-12, -12)}) hand.click(top.map(place));
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "30");
}

TEST_F(Technical, BetweenFreePlacesTheChosenPlaneIsMeasuredAlsoInCabinetProjection) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  use("Cabinet");
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix top = program.view().drawingPlane();
  ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
  for (const Point place : {at(0, 0), at(30, 40), at(0, 40)}) hand.click(top.map(place));
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  // As exactly as pixels tell.
  EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(dimension))), 50, 0.5);
}

TEST_F(Technical, AStepBetweenBlocksIsMeasuredOnTheFrontAlsoWhereThatLiesAsThePageDoes) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  use("Cabinet");
  const document::Recipe top(document::RectangleRecipe{40 * mm, 20 * mm});
  (void)standing(document::PathType::rectangle, top, at(0, 0), 60 * mm);
  (void)standing(document::PathType::rectangle, top, at(40, 0), 30 * mm);
  ASSERT_TRUE(program.command(cmd::planeXY));
  for (const auto& [tool, size] : {std::pair(cmd::slantedDimensionTool, "50"),
                                   {cmd::horizontalDimensionTool, "40"},
                                   {cmd::verticalDimensionTool, "30"}})
    EXPECT_EQ(measured(tool, {}, {at(40, 60), at(80, 30), at(90, 70)}), size);
}

TEST_F(Technical, ShelvesAreAsFarAboveEachOtherOnTheFrontAlsoWhereThatLiesAsThePageDoes) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  use("Cabinet");
  drawSide(EDrawingPlane::xz, at(0, 0), 40, 20);
  drawSide(EDrawingPlane::xz, at(0, 30), 40, 20);
  ASSERT_TRUE(program.command(cmd::planeXY));
  for (const UINT tool : {cmd::slantedDimensionTool, cmd::verticalDimensionTool})
    EXPECT_EQ(measured(tool, {}, {at(0, 0), at(0, 30), at(-15, 15)}), "30") << tool;
}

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
  for (const Point place : {at(-40, 25), at(0, 12), at(-20, -12)}) hand.click(top.map(place));
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "40");
}

TEST_F(Technical, ALengthAlongAnAxisStaysOneWhenAPartMovesOnAnotherPlaneThanTheOneItWasMeasuredOn) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeZY));
  const Matrix side = program.view().drawingPlane();
  const document::Recipe hole(document::EllipseRecipe{10 * mm, 10 * mm});
  for (const Point corner : {at(-5, -5), at(45, -5)})
    ASSERT_TRUE(tools::create(program.view(),
                              tools::shapeOf(document::PathType::ellipse, hole,
                                             then(Matrix::translation(corner.x, corner.y), side))));
  const document::NodeId moved = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::planeXZ));
  ASSERT_TRUE(program.command(cmd::verticalDimensionTool));
  for (const Point place : {at(0, 0), at(50, 0), at(25, -12)}) hand.click(side.map(place));
  const document::NodeId dimension = program.document().selection().first();
  tools::selectOnly(program.document(), {moved});
  ASSERT_TRUE(LogDistortMove(program.document(), side.map(at(10, 16))));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "60");
}

TEST_F(Technical, TheDepthOfABoxOfLinesIsMeasuredAlongItsEdgeAlsoWhenTheUserDrawsFlat) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  const CDrawingProfile& profile = program.document().version().data().drawingProfile;
  const RealPoint depth = profile.matrixOf(EDrawingPlane::xz).mapVector(RealPoint(at(0, 40)));
  const document::Recipe face(document::RectangleRecipe{60 * mm, 30 * mm});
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

TEST_F(Technical, ABlockIsAsWideWhereItStandsInTheCornerOfAnotherOne) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  const document::Recipe plate(document::RectangleRecipe{60 * mm, 30 * mm});
  const document::Recipe block(document::RectangleRecipe{20 * mm, 30 * mm});
  standing(document::PathType::rectangle, plate, {}, 10 * mm);
  const WNodeHandle upper = standing(document::PathType::rectangle, block, {}, 15 * mm);
  ASSERT_TRUE(LogDistortMove({program.document(), {upper}}, front.map(at(0, 10))));
  // Along its foot, and from there to the other corner of its face.
  for (const Point corner : {at(20, 10), at(20, 25)}) {
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point place : {at(0, 10), corner, at(10, 4)}) hand.click(front.map(place));
    const document::Version& version = program.document().version();
    const document::NodeId dimension = program.document().selection().first();
    ASSERT_TRUE(LogDistortMove({program.document(), {upper}}, front.map(at(5, 0))));
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "20") << corner.y;
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

TEST_F(Technical, ABlockBesideAPlateIsMeasuredByItselfAlsoToWhatLiesBehind) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const auto draw = [&](Point corner, int width) {
    const document::Recipe plate(document::RectangleRecipe{width, 35 * mm});
    EXPECT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate,
                                                             Matrix::translation(corner.x, 0))));
    return program.document().TreeMgr()->FirstSelected();
  };
  const WNodeHandle plate = draw({}, 70 * mm), block = draw(at(70, 0), 15 * mm);
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack, .point = at(5, 10)};
  ASSERT_TRUE(LogExtrude({program.document(), {block}}, Each<effects::Extrusion>::alike(body)));
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point place : {at(70, 20), at(90, 10), at(80, -10)}) hand.click(place);
  const document::NodeId dimension = program.document().selection().first();
  ASSERT_TRUE(LogDistortMove({program.document(), {plate}}, at(-10, 0)));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "20");
}

TEST_F(Technical, ABlockWithRoundCornersIsMeasuredByItselfAndToWhatItTouches) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(100, 90)));
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  constexpr int r = 5 * mm;
  const document::Recipe block(document::RectangleRecipe{60 * mm, 30 * mm});
  const document::Recipe round(document::RectangleRecipe{20 * mm, 30 * mm, {r, r, r, r}});
  const WNodeHandle wide = standing(document::PathType::rectangle, block, {}, 20 * mm);
  standing(document::PathType::rectangle, round, at(60, 0), 20 * mm);
  const WNodeHandle inFront = standing(document::PathType::rectangle, round, at(0, -30), 20 * mm);
  const auto measure = [&](Point from, Point to) {
    EXPECT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point place : {from, to, front.map(at(30, -15))}) hand.click(place);
    return program.document().selection().first();
  };
  const document::Version& version = program.document().version();
  const document::NodeId besideWide = measure(front.map(at(60, 0)), front.map(at(80, 0)));
  ASSERT_TRUE(LogDistortMove({program.document(), {wide}}, front.map(at(-5, 0))));
  EXPECT_EQ(tools::wordsOf(version, *version.find(besideWide)), "20");
  ASSERT_TRUE(program.command(cmd::undo));
  // Its foot ends on the lower edge of the wide one.
  const document::NodeId between =
      measure(hand.beside(front.map(at(20, 0)), 2, -1), front.map(at(60, 0)));
  EXPECT_EQ(tools::wordsOf(version, *version.find(between)), "40");
  ASSERT_TRUE(LogDistortMove({program.document(), {inFront}}, front.map(at(5, 0))));
  EXPECT_EQ(tools::wordsOf(version, *version.find(between)), "35");
}

TEST_F(Technical, ABlockWithRoundCornersIsAsWideAlongItsLowerEdgeAsItWasDrawn) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(100, 90)));
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Version& version = program.document().version();
  const Matrix front = program.view().drawingPlane();
  const Matrix top = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  constexpr int r = 4 * mm;
  const document::Recipe plate(document::RectangleRecipe{50 * mm, 30 * mm, {r, r, r, r}});
  const WNodeHandle block = standing(document::PathType::rectangle, plate, {}, 20 * mm);
  // Where it is seen to end on the left, and where the arc ends right beside that.
  const double onArc = r * (1 - std::sqrt(0.5));
  document::NodeId dimension = document::noNode;
  for (const RealPoint left : {RealPoint{onArc, onArc}, RealPoint{double(r), 0}}) {
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point place : {rounded(top.map(left)), front.map(at(50, 0)), front.map(at(25, -12))})
      hand.click(place);
    dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "50") << left.x;
  }
  ASSERT_TRUE(LogDistortMove({program.document(), {block}}, front.map(at(5, 8))));
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "50");
}

TEST_F(Technical, ABodyPulledUpKeepsItsMeasuredHeightWhenItGetsRoundCornersAndIsThenChanged) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(100, 90)));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix front = document.version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const document::Recipe foot(document::RectangleRecipe{50 * mm, 40 * mm});
  document::Node face =
      tools::shapeOf(document::PathType::rectangle, foot, program.view().drawingPlane());
  face.fill = std::make_shared<const fills::Fill>(colour::Colour::white());
  ASSERT_TRUE(tools::create(program.view(), face));
  const WNodeHandle body = document.handle(document.selection().first());
  const auto pullUp = [&](int height) {
    const effects::Extrusion up{.type = effects::Extrusion::Type::parallelFront,
                                .point = front.map(at(0, height))};
    EXPECT_TRUE(LogExtrude({document, {body}}, Each<effects::Extrusion>::alike(up)));
  };
  pullUp(30);
  ASSERT_TRUE(program.command(cmd::planeXY));
  ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
  for (const Point place : {at(0, 0), at(0, 30), at(-12, 15)}) hand.click(front.map(place));
  const document::NodeId dimension = document.selection().first();
  const auto height = [&] {
    return tools::wordsOf(document.version(), *document.version().find(dimension));
  };
  tools::selectOnly(document, {body.GetStaticID()});
  for (const auto& [field, value] :
       {std::pair{cmd::cornerRadius, 4 * mm}, {cmd::objectSize, 70 * mm}}) {
    std::get<NumberField>(program.frame().fieldsOf(field)[0]).change(value);
    EXPECT_EQ(height(), "30") << field;
  }
  pullUp(45);
  EXPECT_EQ(height(), "45");
  ASSERT_TRUE(program.command(cmd::planeXZ));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
  EXPECT_EQ(height(), "45");
}

TEST_F(Technical, AThinLidWithRoundCornersCountsWithItsBoxAndKeepsItsOwnHeightWhenLifted) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-100, -100), at(140, 120)));
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Version& version = program.document().version();
  const Matrix front = program.view().drawingPlane();
  for (const int r : {2 * mm, 5 * mm}) {
    const document::Recipe plate(document::RectangleRecipe{50 * mm, 30 * mm, {r, r, r, r}});
    standing(document::PathType::rectangle, plate, {}, 40 * mm);
    const WNodeHandle lid = standing(document::PathType::rectangle, plate, {}, 2 * mm);
    ASSERT_TRUE(LogDistortMove({program.document(), {lid}}, front.map(at(0, 40))));
    const auto heightFrom = [&](int bottom) {
      EXPECT_TRUE(program.command(cmd::verticalDimensionTool));
      for (const Point place : {at(0, bottom), at(0, 42), at(-20, 20)})
        hand.click(front.map(place));
      return program.document().selection().first();
    };
    EXPECT_EQ(tools::wordsOf(version, *version.find(heightFrom(0))), "42");
    const document::NodeId ofLid = heightFrom(40);
    ASSERT_TRUE(LogDistortMove({program.document(), {lid}}, front.map(at(0, 10))));
    EXPECT_EQ(tools::wordsOf(version, *version.find(ofLid)), "2");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::deleteSelection));
  }
}

TEST_F(Technical, ABlockIsMeasuredToItsCornerAndNotToTheMiddleOfItsOutlineBesideThat) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  const document::Recipe nearlyCube(document::RectangleRecipe{30 * mm, 31 * mm});
  const WNodeHandle block = standing(document::PathType::rectangle, nearlyCube, {}, 30 * mm);
  ASSERT_TRUE(LogLook({program.document(), {block}},
                      fills::alike(fills::Fill(colour::Colour::rgb(200, 220, 240)))));
  program.view().ZoomMgr()->ZoomToRect({-20 * mm, 50 * mm, 60 * mm, -30 * mm});
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const double aside : {0.35, 0.65}) {
    const RealPoint beside = front.map(RealPoint(at(30, 30))) + RealPoint{aside * mm, 0.2 * mm};
    for (const Point place : {front.map(at(0, 30)), rounded(beside), front.map(at(15, 45))})
      hand.click(place);
    const document::Version& version = program.document().version();
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "30") << aside;
  }
}

TEST_F(Technical, AShelfIsMeasuredToItsCornerAndNotToTheMiddleOfThePanelBesideIt) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-130, -100), at(130, 100)));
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
  draw(3, 38, 84, 3);
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  hand.click(hand.beside(front.map(at(3, 41)), -2, -1));
  hand.click(hand.beside(front.map(at(87, 41)), 1, -2));
  hand.click(front.map(at(45, 50)));
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "84");
}

TEST_F(Technical, ARowOfBlocksIsMeasuredToTheEndOfTheLastOne) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  int end = 0;
  for (const auto& [width, height] : {std::pair(25, 25), {30, 10}, {30, 40}, {30, 16}}) {
    const document::Recipe block(document::RectangleRecipe{width * mm, 30 * mm});
    standing(document::PathType::rectangle, block, at(end, 0), height * mm);
    end += width;
  }
  const document::NodeId last = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point place : {at(0, 0), at(end, 0), at(20, -14)}) hand.click(front.map(place));
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  tools::selectOnly(program.document(), {last});
  ASSERT_TRUE(LogDistortMove(program.document(), front.map(at(5, 0))));
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "120");
}

TEST_F(Technical, ABlockIsMeasuredFromCornerToCornerOfItsFaceAlsoBesideAnotherOne) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  const auto block = [&](int left, int width, int height) {
    const document::Recipe base(document::RectangleRecipe{width * mm, 30 * mm});
    return standing(document::PathType::rectangle, base, at(left, 0), height * mm).GetStaticID();
  };
  block(0, 40, 20);
  const document::NodeId higher = block(40, 20, 40);
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point place : {at(40, 0), at(60, 40), at(50, 50)}) hand.click(front.map(place));
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  tools::selectOnly(program.document(), {higher});
  ASSERT_TRUE(LogDistortMove(program.document(), front.map(at(5, 0))));
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "20");
}

TEST_F(Technical, BlocksHaveTheirTrueMeasuresAtTheFootAlsoWhileTheUserDrawsFlat) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  const document::Version& version = program.document().version();
  const Matrix side = version.data().drawingProfile.matrixOf(EDrawingPlane::zy);
  const document::Recipe block(document::RectangleRecipe{60 * mm, 30 * mm});
  standing(document::PathType::rectangle, block, {}, 20 * mm);
  standing(document::PathType::rectangle, block, at(75, 0), 40 * mm);
  ASSERT_TRUE(program.command(cmd::flatPlane));
  const RealPoint foot = front.map(RealPoint(at(135, 0)));
  const Point back = rounded(foot + side.mapVector(RealPoint(at(30, 0))));
  for (const auto& [from, to, length] :
       {std::tuple(front.map(at(0, 0)), front.map(at(60, 0)), "60"),
        {front.map(at(60, 0)), front.map(at(75, 0)), "15"},
        {rounded(foot), back, "30"}}) {
    ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
    for (const Point place : {from, to, Point{to.x, to.y - 15 * mm}}) hand.click(place);
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), length);
  }
}

TEST_F(Technical, ACupboardInCabinetProjectionHasItsTrueDepthAlsoWhileTheUserDrawsFlat) {
  use("Cabinet");
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  const Matrix side = version.data().drawingProfile.matrixOf(EDrawingPlane::zy);
  const Point depth = side.map(at(40, 0));
  ASSERT_TRUE(program.command(cmd::flatPlane));
  const document::Recipe front(document::RectangleRecipe{60 * mm, 60 * mm});
  ASSERT_TRUE(tools::create(program.view(),
                            tools::shapeOf(document::PathType::rectangle, front, Matrix())));
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack, .point = depth};
  ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
  // The diagonal of the front runs the same way as its depth.
  const Point back = rounded(RealPoint(at(60, 0)) + depth);
  for (const auto& [from, to, length] :
       {std::tuple(at(60, 0), back, "40"), {at(0, 0), at(60, 60), "84.85"}}) {
    ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
    for (const Point place : {from, to, at(80, 0)}) hand.click(place);
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), length);
  }
}

TEST_F(Technical, FreeLinesOneBehindTheOtherAreMeasuredInDepthWhileTheFrontPlaneIsInUse) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const CDrawingProfile dimetric({.xAxis = toAngle(352.819),
                                  .zAxis = toAngle(221.41),
                                  .xScale = 0.9428,
                                  .yScale = 0.9428,
                                  .zScale = 0.4714});
  ASSERT_TRUE(LogDrawingProfile(program.document(), dimetric));
  const Matrix top = dimetric.matrixOf(EDrawingPlane::xz);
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
  for (const Point place : {at(40, 0), at(0, 0), at(0, 40), at(20, 8)})
    hand.click(plane.map(place));
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "45°");
}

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
  for (const auto& [tool, figure] :
       {std::pair(cmd::horizontalDimensionTool, "20"), {cmd::slantedDimensionTool, "28.28"}}) {
    EXPECT_EQ(measured(tool, plane, {at(40, 40), at(20, 20), at(30, 55)}), figure);
  }
}

TEST_F(Technical, AChamferOfABodyIsMeasuredOnItsFaceAlsoWhereTheDepthRunsTheSameWay) {
  using Type = effects::Extrusion::Type;
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  for (const auto& [name, type, depth] : {std::tuple("Isometric", Type::parallelBack, 50),
                                          {"Dimetric", Type::parallelBack, 50},
                                          {"Dimetric", Type::parallelFront, -50}}) {
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXY));
    Matrix front = program.view().drawingPlane();
    geometry::Path face;
    face.moveTo(at(0, 0));
    for (const Point corner : {at(60, 0), at(60, 40), at(20, 40), at(0, 20)}) face.lineTo(corner);
    face.close();
    face.transform(front);
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(face)));
    const Matrix side = version.data().drawingProfile.matrixOf(EDrawingPlane::zy);
    const Point way = side.map(at(depth, 0));
    ASSERT_TRUE(LogExtrude(program.document(),
                           Each<effects::Extrusion>::alike({.type = type, .point = way})));
    if (type == Type::parallelFront) front = then(front, Matrix::translation(way.x, way.y));
    for (const auto& [tool, figure] :
         {std::pair(cmd::horizontalDimensionTool, "20"), {cmd::slantedDimensionTool, "28.28"}}) {
      EXPECT_EQ(measured(tool, front, {at(0, 20), at(20, 40), at(5, 45)}), figure) << name;
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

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
  for (const auto& [tool, figure] : {std::pair(cmd::horizontalDimensionTool, "15"),
                                     {cmd::verticalDimensionTool, "50"},
                                     {cmd::slantedDimensionTool, "52.2"}}) {
    EXPECT_EQ(measured(tool, front, {at(60, 0), at(75, 50), at(100, 30)}), figure);
  }
}

TEST_F(Technical, HolesWithCentreLinesAreMeasuredOnTheirPlaneAlsoWhileAnotherOneIsInUse) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  const Matrix top = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  const document::Recipe hole(document::EllipseRecipe{10 * mm, 10 * mm});
  for (const Point middle : {at(0, 0), at(70, 15)}) {
    const Matrix place = then(Matrix::translation(middle.x - 5 * mm, middle.y - 5 * mm), top);
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, hole, place)));
    for (const Point arm : {at(8, 0), at(0, 8)}) {
      geometry::Path line;
      line.moveTo(top.map(Point{middle.x - arm.x, middle.y - arm.y}));
      line.lineTo(top.map(Point{middle.x + arm.x, middle.y + arm.y}));
      ASSERT_TRUE(tools::createCurve(program.view(), std::move(line)));
    }
  }
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, top, {at(0, 0), at(70, 15), at(35, -20)}), "70");
}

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
    for (const int step : {0, 1, 2}) {
      drawSide(EDrawingPlane::xz, at(25 * step, 60 - 20 * step), 25, 60);
      drawSide(EDrawingPlane::zy, at(25 * step + 25, 40 - 20 * step), 60, 20);
    }
    for (const auto& [left, height] : {std::pair(90, 60), {-25, 20}}) {
      drawSide(EDrawingPlane::xy, at(left, 0), 10, height);
      drawSide(EDrawingPlane::xz, at(left, height), 10, 10);
      drawSide(EDrawingPlane::zy, at(left + 10, 0), 10, height);
    }
    ASSERT_TRUE(program.command(cmd::planeXY));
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

TEST_F(Technical, BoxesOfFacesAreMeasuredOnTheChosenPlane) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  for (const char* name : {"Isometric", "Cabinet"}) {
    use(name);
    const CDrawingProfile profile = program.document().version().data().drawingProfile;
    const Matrix front = profile.matrixOf(EDrawingPlane::xy);
    const Point back = rounded(front.inverted().mapVector(
        profile.matrixOf(EDrawingPlane::xz).mapVector(RealPoint(at(0, 10)))));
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

TEST_F(Technical, PartsPulledOutOfTheirFaceStayAsFarApartOnIt) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  const CDrawingProfile& profile = version.data().drawingProfile;
  const Point up = rounded(profile.matrixOf(EDrawingPlane::xy).map(RealPoint(at(0, 30))));
  const Point right = rounded(profile.matrixOf(EDrawingPlane::xy).map(RealPoint(at(30, 0))));
  const Point back = rounded(profile.matrixOf(EDrawingPlane::xz).map(RealPoint(at(0, 30))));
  for (const auto& [face, out] :
       {std::pair(cmd::planeXZ, up), {cmd::planeZY, right}, {cmd::planeXY, back}}) {
    ASSERT_TRUE(program.command(face));
    const Matrix plane = program.view().drawingPlane();
    const document::Recipe gear(document::EllipseRecipe{10 * mm, 10 * mm});
    for (const int left : {-5, 45}) {
      const Matrix there = then(Matrix::translation(left * mm, -5 * mm), plane);
      ASSERT_TRUE(
          tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, gear, there)));
    }
    const document::NodeId moved = program.document().selection().first();
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point place : {at(0, 0), at(50, 0), at(25, -20)}) hand.click(plane.map(place));
    const document::NodeId dimension = program.document().selection().first();
    tools::selectOnly(program.document(), {moved});
    ASSERT_TRUE(LogDistortMove(program.document(), out));
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "50");
    // By hand, too, onto something that is there.
    ASSERT_TRUE(program.command(cmd::undo));
    const RealPoint from(version.box(*version.find(moved)).centre());
    const Point to = rounded(from + out);
    geometry::Path post;
    post.moveTo(to);
    post.lineTo(rounded(RealPoint(to) + out));
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(post)));
    ASSERT_TRUE(program.command(cmd::pickTool));
    tools::selectOnly(program.document(), {moved});
    hand.drag(rounded(from), to);
    EXPECT_EQ(rounded(version.box(*version.find(moved)).centre()), to);
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "50");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

/// A diagonal of a flange, say, of which one bolt is made longer.
TEST_F(Technical, WhatIsMeasuredAskewIsTrueAlsoWhenAPartLeavesThePlane) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  const document::Recipe bolt(document::EllipseRecipe{6 * mm, 6 * mm});
  for (const char* name : {"Isometric", "Dimetric"}) {
    use(name);
    const CDrawingProfile& profile = version.data().drawingProfile;
    const Matrix front = profile.matrixOf(EDrawingPlane::xy);
    const RealPoint near = profile.wayToViewer(), up = front.mapVector(RealPoint{0, 1}),
                    across = front.mapVector(RealPoint{1, 0});
    for (const auto& [face, out, aside] : {std::tuple(EDrawingPlane::xy, near, across),
                                           {EDrawingPlane::xz, up, across},
                                           {EDrawingPlane::zy, across, up}}) {
      SCOPED_TRACE(testing::Message() << name << int(face));
      const Matrix plane = profile.matrixOf(face);
      for (const Point corner : {at(37, 27), at(-3, -3)})
        filled(document::PathType::ellipse, bolt,
               then(Matrix::translation(corner.x, corner.y), plane));
      const WNodeHandle moved = program.document().handle(program.document().selection().first());
      EXPECT_EQ(measured(cmd::slantedDimensionTool, plane, {at(40, 30), at(0, 0), at(0, 30)}),
                "50");
      const document::NodeId diagonal = program.document().selection().first();
      tools::selectOnly(program.document(), {moved.GetStaticID()});
      // Out, then nearer to the other one, and back onto the face.
      const double sideways = face == EDrawingPlane::zy ? 30 : 40;
      for (const auto& [way, figure] : {std::pair(out * 10, std::hypot(50, 10)),
                                        {aside * sideways, std::hypot(70 - sideways, 10)},
                                        {out * -10, 70 - sideways}}) {
        ASSERT_TRUE(LogDistortMove(program.document(), rounded(way * double(mm))));
        EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(diagonal))), figure, 0.011);
      }
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
    }
  }
}

TEST_F(Technical, APartPushedBackKeepsItsPlaceAlsoWhereTheFrontLiesAsThePageDoes) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  const document::Recipe plate(document::RectangleRecipe{20 * mm, 20 * mm});
  for (const char* name : {"Cabinet", "Cavalier from the left"}) {
    SCOPED_TRACE(name);
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXY));
    (void)filled(document::PathType::rectangle, plate, {});
    const document::NodeId moved =
        filled(document::PathType::rectangle, plate, Matrix::translation(50 * mm, 40 * mm))
            .GetStaticID();
    std::vector<document::NodeId> dimensions;
    for (const auto& [tool, figure] :
         {std::pair(cmd::horizontalDimensionTool, "30"), {cmd::verticalDimensionTool, "20"}}) {
      EXPECT_EQ(measured(tool, {}, {at(20, 20), at(50, 40), at(35, 30)}), figure);
      dimensions.push_back(document.selection().first());
    }
    const auto expectSame = [&] {
      const document::Version& version = document.version();
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimensions[0])), "30");
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimensions[1])), "20");
    };
    ASSERT_TRUE(program.command(cmd::pickTool));
    tools::selectOnly(document, {moved});
    const auto back = technical::along(document, EDrawingPlane::xy, technical::MoveAxis::z);
    const Point way = rounded(back.unit * (10.0 * mm)), from = at(70, 60);
    ASSERT_TRUE(technical::moveExactly(document, way, 0, back.plane));
    expectSame();
    ASSERT_TRUE(program.command(cmd::undo));
    // By hand, too, onto something that is there.
    const Point to{from.x + way.x, from.y + way.y};
    geometry::Path post;
    post.moveTo(to);
    post.lineTo({to.x, to.y + 20 * mm});
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(post)));
    ASSERT_TRUE(program.command(cmd::pickTool));
    tools::selectOnly(document, {moved});
    hand.hold(from, at(71, 61));
    test_input::hold(program.view(), 'Z', true);
    hand.move(to);
    hand.release(to);
    test_input::hold(program.view(), 'Z', false);
    EXPECT_EQ(document.version().find(moved)->transformation.map(Point()),
              Point(50 * mm + way.x, 40 * mm + way.y));
    expectSame();
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(document));
  }
}

TEST_F(Technical, ABodyDraggedAsFarAcrossAsUpWhileDrawingFlatIsntPushedBackInCabinetProjection) {
  WVGDoc& document = program.document();
  hand.snapToMillimetres();
  use("Cabinet");
  ASSERT_TRUE(program.command(cmd::flatPlane));
  const document::Recipe drawer(document::RectangleRecipe{20 * mm, 20 * mm});
  for (const int left : {0, 50}) {
    (void)filled(document::PathType::rectangle, drawer, Matrix::translation(left * mm, 0));
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                  .point = at(5, 5)};
    ASSERT_TRUE(LogExtrude(document, Each<effects::Extrusion>::alike(body)));
  }
  const document::NodeId moved = document.selection().first();
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {}, {at(20, 0), at(50, 0), at(35, -10)}), "30");
  const document::NodeId gap = document.selection().first();
  ASSERT_TRUE(program.command(cmd::pickTool));
  tools::selectOnly(document, {moved});
  hand.drag(at(54, 7), at(64, 17));
  EXPECT_EQ(tools::wordsOf(document.version(), *document.version().find(gap)), "40");
}

TEST_F(Technical, ABlockKeepsItsPlaceAndItsHeightWhenItLeavesThePlaneOnWhichTheyWereMeasured) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-90, -90), at(90, 90)));
  const document::Version& version = program.document().version();
  struct Case {
    const char* projection;
    UINT tool, plane;
    Point corner;
    std::vector<Point> places;
    const char* drawn;
    int lift;
    const char* lifted;
    Point push;
    const char* pushed;
  };
  const std::vector height{at(0, 0), at(13, 43), at(-15, 20)},
      place{at(0, 0), at(13, 9), at(6, -12)};
  const std::vector width{at(0, 0), at(23, 20), at(10, -12)},
      depth{at(0, 0), at(23, 20), at(-15, 9)};
  constexpr UINT across = cmd::horizontalDimensionTool, up = cmd::verticalDimensionTool;
  for (const Case& each : {
           Case{"Isometric", up, cmd::planeXY, at(13, 0), height, "43", 40, "83", at(7, 12), "83"},
           {"Cabinet", up, cmd::planeXY, at(13, 0), height, "43", 40, "83", at(7, 12), "83"},
           {"Isometric", across, cmd::planeXZ, at(13, 9), place, "13", 40, "13", at(7, 12), "20"},
           // The plane through both ends is seen from right above.
           {"Isometric", across, cmd::planeXZ, at(23, 20), width, "23", 20, "23", at(0, 5), "23"},
           // It is seen from its edge.
           {"Isometric", up, cmd::planeXZ, at(23, 20), depth, "20", 20, "20", at(0, 5), "25"},
       }) {
    SCOPED_TRACE(testing::Message() << each.projection << each.drawn << each.lift);
    use(each.projection);
    const CDrawingProfile& profile = version.data().drawingProfile;
    const Matrix front = profile.matrixOf(EDrawingPlane::xy);
    const Matrix ground = profile.matrixOf(EDrawingPlane::xz);
    const auto box = [&](int width, int depth, Point corner, int height) {
      const document::Recipe top(document::RectangleRecipe{width * mm, depth * mm});
      return standing(document::PathType::rectangle, top, corner, height * mm);
    };
    (void)box(90, 50, {}, 18);
    const WNodeHandle block = box(15, 31, each.corner, 43);
    ASSERT_TRUE(program.command(each.plane));
    const Matrix plane = program.view().drawingPlane();
    ASSERT_TRUE(program.command(each.tool));
    for (const Point place : each.places) hand.click(plane.map(place));
    const document::NodeId dimension = program.document().selection().first();
    const auto words = [&] { return tools::wordsOf(version, *version.find(dimension)); };
    EXPECT_EQ(words(), each.drawn);
    const document::Subject moved{program.document(), {block}};
    ASSERT_TRUE(LogDistortMove(moved, front.map(at(0, each.lift))));
    EXPECT_EQ(words(), each.lifted);
    ASSERT_TRUE(LogDistortMove(moved, ground.map(each.push), false, ground));
    EXPECT_EQ(words(), each.pushed);
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, AGapThatWasClosedStaysSoWhenOneOfItsBlocksIsLifted) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  const Matrix front = version.data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const document::Recipe top(document::RectangleRecipe{40 * mm, 30 * mm});
  (void)standing(document::PathType::rectangle, top, at(0, 0), 20 * mm);
  const WNodeHandle block = standing(document::PathType::rectangle, top, at(47, 0), 20 * mm);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, front, {at(40, 0), at(47, 0), at(43, -15)}),
            "7");
  const document::NodeId gap = program.document().selection().first();
  for (const Point way : {at(-7, 0), at(0, 39)}) {
    ASSERT_TRUE(LogDistortMove({program.document(), {block}}, front.map(way)));
    EXPECT_EQ(tools::wordsOf(version, *version.find(gap)), "0");
  }
}

TEST_F(Technical, ABlockLiftedAsFarAsItStandsAsideAndPutBackKeepsItsDistance) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(120, 90)));
  const document::Version& version = program.document().version();
  const Matrix ground = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  const Point up = version.data().drawingProfile.matrixOf(EDrawingPlane::xy).map(at(0, 10));
  const document::Recipe shape(document::RectangleRecipe{30 * mm, 25 * mm});
  for (const int aside : {-10, 10}) {
    SCOPED_TRACE(aside);
    (void)standing(document::PathType::rectangle, shape, {}, 15 * mm);
    const WNodeHandle block =
        standing(document::PathType::rectangle, shape, at(50, aside), 15 * mm);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    ASSERT_EQ(
        measured(cmd::horizontalDimensionTool, ground, {at(0, 0), at(50, aside), at(25, -20)}),
        "50");
    const document::NodeId distance = program.document().selection().first();
    for (const Point way : {up, Point{-up.x, -up.y}}) {
      ASSERT_TRUE(LogDistortMove({program.document(), {block}}, way));
      EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), "50");
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, APartPutBackIntoItsFaceIsAsFarAwayAsBeforeThoughItWasSeenInLineThere) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  const Point up =
      rounded(version.data().drawingProfile.matrixOf(EDrawingPlane::xy).map(RealPoint(at(0, 30))));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix plane = program.view().drawingPlane();
  const document::Recipe pin(document::EllipseRecipe{10 * mm, 10 * mm});
  for (const Point place : {at(0, 0), at(30, 15)}) {
    const Matrix there = then(Matrix::translation(place.x - 5 * mm, place.y - 5 * mm), plane);
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, pin, there)));
  }
  const document::NodeId moved = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point place : {at(0, 0), at(30, 15), at(15, -20)}) hand.click(plane.map(place));
  const document::NodeId dimension = program.document().selection().first();
  for (const Point way : {up, Point{-up.x, -up.y}}) {
    tools::selectOnly(program.document(), {moved});
    ASSERT_TRUE(LogDistortMove(program.document(), way));
  }
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "30");
}

TEST_F(Technical, ADistanceGoesOnOnItsPlaneWhenOneOfItsPartsIsGoneAndTheOtherMoves) {
  const document::Recipe plate(document::RectangleRecipe{30 * mm, 20 * mm});
  for (const UINT face : {cmd::planeXY, cmd::planeZY, cmd::planeXZ}) {
    ASSERT_TRUE(program.command(face));
    const Matrix plane = program.view().drawingPlane();
    const auto add = [&](int left) {
      const Matrix there = then(Matrix::translation(left * mm, 0), plane);
      EXPECT_TRUE(tools::create(program.view(),
                                tools::shapeOf(document::PathType::rectangle, plate, there)));
      return program.document().handle(program.document().selection().first());
    };
    const WNodeHandle gone = add(0), other = add(50);
    ASSERT_EQ(measured(cmd::horizontalDimensionTool, plane, {at(30, 0), at(50, 0), at(42, -12)}),
              "20");
    const document::NodeId gap = program.document().selection().first();
    ASSERT_TRUE(LogObjectDelete({program.document(), {gone}}));
    ASSERT_TRUE(LogDistortMove({program.document(), {other}}, plane.map(at(7, 3))));
    const document::Version& version = program.document().version();
    EXPECT_EQ(tools::wordsOf(version, *version.find(gap)), "27") << face;
  }
}

TEST_F(Technical, ABlockGetsWiderAlsoWhenAPartThatWasMeasuredFromItIsGone) {
  ASSERT_TRUE(program.command(cmd::planeXY));
  const CDrawingPlane front =
      program.document().version().data().drawingProfile.planeOf(EDrawingPlane::xy);
  const Matrix& plane = front.GetMatrix();
  const document::Recipe plate(document::RectangleRecipe{30 * mm, 20 * mm});
  const WNodeHandle block = filled(document::PathType::rectangle, plate, plane);
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack, .point = at(8, 8)};
  ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
  const WNodeHandle gone =
      filled(document::PathType::rectangle, plate, then(Matrix::translation(60 * mm, 0), plane));
  // From its rear.
  ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
  for (const Point place : {rounded(plane.map(RealPoint(at(30, 0))) + at(8, 8)),
                            plane.map(at(60, 0)), plane.map(at(42, -12))})
    hand.click(place);
  const document::NodeId distance = program.document().selection().first();
  ASSERT_TRUE(LogObjectDelete({program.document(), {gone}}));
  const auto endOf = [&] {
    return tools::dimensionOf(*program.document().version().find(distance))->start;
  };
  const Point before = endOf();
  ASSERT_TRUE(LogDistortProjectedStretch({program.document(), {block}},
                                         document::MeasuringGround(front), 1.5, 1));
  EXPECT_GT(endOf().x, before.x);
}

TEST_F(Technical, ARoundCornerThatGoesWhileItIsMeasuredLeavesTheDimension) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  constexpr std::int32_t radius = 20 * mm;
  const document::Recipe plate(
      document::RectangleRecipe{80 * mm, 60 * mm, {radius, radius, radius, radius}});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate, {})));
  ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
  hand.click(at(20, 20));
  hand.click(at(0, 20));
  ASSERT_TRUE(LogObjectDelete(program.document()));
  hand.click(at(10, 30));
  const document::Version& version = program.document().version();
  const document::NodeId made = program.document().selection().first();
  EXPECT_EQ(tools::wordsOf(version, *version.find(made)), "20");
}

TEST_F(Technical, APartDraggedAsFarAcrossAsUpStaysInItsFaceThoughItLooksPulledOutOfThat) {
  const document::Version& version = program.document().version();
  for (const UINT face : {cmd::planeXY, cmd::planeZY, cmd::planeXZ}) {
    ASSERT_TRUE(program.command(face));
    const Matrix plane = program.view().drawingPlane();
    const document::Recipe hole(document::EllipseRecipe{10 * mm, 10 * mm});
    for (const int left : {-5, 45}) {
      const Matrix there = then(Matrix::translation(left * mm, -5 * mm), plane);
      ASSERT_TRUE(
          tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, hole, there)));
    }
    const document::NodeId moved = program.document().selection().first();
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point place : {at(0, 0), at(50, 0), at(25, -20)}) hand.click(plane.map(place));
    const document::NodeId dimension = program.document().selection().first();
    ASSERT_TRUE(program.command(cmd::pickTool));
    for (const auto& [up, apart] : {std::pair(10, 60), {-10, 70}}) {
      tools::selectOnly(program.document(), {moved});
      const RealPoint middle(version.box(*version.find(moved)).centre());
      hand.drag(rounded(middle), rounded(middle + plane.mapVector(RealPoint(at(10, up)))));
      // From afar a pixel is almost half a millimetre.
      EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(dimension))), apart, 0.5);
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, PartsLieAsFarBehindOneAnotherWhereALiftedOneIsSeenInLineWithTheOther) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Recipe bolt(document::EllipseRecipe{10 * mm, 10 * mm}),
      plate(document::RectangleRecipe{15 * mm, 15 * mm});
  struct Case {
    const char* projection;
    document::PathType type;
    const document::Recipe& recipe;
    Point measured, place;
    int lift;
    const char* words;
  };
  for (const Case& each :
       {Case{"Isometric", document::PathType::ellipse, bolt, at(5, 5), at(40, 20), 40, "20"},
        // From no corner it leaves that line by much.
        {"Cabinet", document::PathType::rectangle, plate, {}, at(47, 8), 50, "8"}}) {
    SCOPED_TRACE(each.projection);
    use(each.projection);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    const Matrix ground = program.view().drawingPlane();
    filled(each.type, each.recipe, ground);
    const Matrix there = then(Matrix::translation(each.place.x, each.place.y), ground);
    const WNodeHandle lifted = filled(each.type, each.recipe, there);
    const Point from = each.measured, to{from.x + each.place.x, from.y + each.place.y};
    EXPECT_EQ(measured(cmd::verticalDimensionTool, ground, {from, to, at(-20, 10)}), each.words);
    const document::NodeId depth = program.document().selection().first();
    const document::Version& version = program.document().version();
    const Matrix front = version.data().drawingProfile.matrixOf(EDrawingPlane::xy);
    ASSERT_TRUE(LogDistortMove({program.document(), {lifted}}, front.map(at(0, each.lift))));
    EXPECT_EQ(tools::wordsOf(version, *version.find(depth)), each.words);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, APartDraggedAsFarAcrossAsUpIsAsFarFromTheOneBehindItAsBefore) {
  hand.snapToMillimetres();
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Version& version = program.document().version();
  const CDrawingProfile& profile = version.data().drawingProfile;
  const Matrix front = profile.matrixOf(EDrawingPlane::xy),
               ground = profile.matrixOf(EDrawingPlane::xz);
  const document::Recipe plate(document::RectangleRecipe{30 * mm, 20 * mm});
  const Point back = ground.map(at(0, 25));
  filled(document::PathType::rectangle, plate, then(front, Matrix::translation(back.x, back.y)));
  const document::NodeId moved = filled(document::PathType::rectangle, plate, front).GetStaticID();
  ASSERT_TRUE(program.command(cmd::planeXZ));
  EXPECT_EQ(measured(cmd::verticalDimensionTool, ground, {{}, at(0, 25), at(-15, 12)}), "25");
  const document::NodeId distance = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::planeXY) && program.command(cmd::pickTool));
  tools::selectOnly(program.document(), {moved});
  hand.drag(front.map(at(20, 6)), front.map(at(30, 16)));
  EXPECT_LT(length(version.find(moved)->transformation.map(RealPoint()) - front.map(at(10, 10))),
            5);
  EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), "25");
}

TEST_F(Technical, AGapBetweenTurnedPlatesGrowsWhenOneIsMovedAlongAnAxisByANumber) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix ground = program.view().drawingPlane();
  const document::Recipe plate(document::RectangleRecipe{10 * mm, 10 * mm});
  filled(document::PathType::rectangle, plate, ground);
  const WNodeHandle moved =
      filled(document::PathType::rectangle, plate, then(Matrix::translation(30 * mm, 0), ground));
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, ground, {at(10, 0), at(30, 0), at(20, -12)}),
            "20");
  const document::NodeId gap = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::selectAllObjects));
  const document::Version& version = program.document().version();
  const auto onGround = document::MeasuringGround::of(
      version, document::selectedNow(program.document()), EDrawingPlane::xz);
  ASSERT_TRUE(technical::rotateExactly(program.document(), onGround, toAngle(30), {}, false, 0));
  tools::selectOnly(program.document(), {moved.GetStaticID()});
  ASSERT_TRUE(technical::moveExactly(program.document(), ground.map(at(10, 0)), 0));
  EXPECT_EQ(tools::wordsOf(version, *version.find(gap)), "28.66");
}

TEST_F(Technical, AMachineIsAsFarFromTheNextOneAlongTheFrontWhenItIsTurnedOnTheFloor) {
  WVGDoc& document = program.document();
  const Matrix front = document.version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const document::Recipe plate(document::RectangleRecipe{30 * mm, 20 * mm});
  (void)standing(document::PathType::rectangle, plate, at(0, 0), 15 * mm);
  const WNodeHandle next = standing(document::PathType::rectangle, plate, at(50, 0), 15 * mm);
  ASSERT_TRUE(program.command(cmd::planeXY));
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, front, {at(30, 0), at(50, 0), at(40, -12)}),
            "20");
  const document::NodeId gap = document.selection().first();
  ASSERT_TRUE(turnOnFloor(next, 90));
  // The corner that was measured stands at the right now.
  EXPECT_EQ(tools::wordsOf(document.version(), *document.version().find(gap)), "45");
}

TEST_F(Technical, CopiesOfABlockThatAreTurnedOnTheGroundAreAsHighAsThat) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Recipe top(document::RectangleRecipe{14 * mm, 11 * mm});
  (void)standing(document::PathType::rectangle, top, {}, 9 * mm);
  const document::Version& version = program.document().version();
  const Matrix front = version.data().drawingProfile.matrixOf(EDrawingPlane::xy);
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::verticalDimensionTool, front, {{}, at(0, 9), at(-8, 4)}), "9");
  ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::pickTool));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  const auto ground = document::MeasuringGround::of(
      version, document::selectedNow(program.document()), EDrawingPlane::xz);
  ASSERT_TRUE(technical::rotateExactly(program.document(), ground, toAngle(15),
                                       front.map(at(-20, 0)), false, 3));
  int heights = 0;
  for (const document::Node* const each : document::editableObjects(version)) {
    if (!tools::dimensionOf(*each)) continue;
    EXPECT_EQ(tools::wordsOf(version, *each), "9");
    ++heights;
  }
  EXPECT_EQ(heights, 4);
}

TEST_F(Technical, AHoleLevelWithTheMiddleOfASideIsMeasuredFromTheSide) {
  const document::Version& version = program.document().version();
  for (const UINT inUse : {cmd::flatPlane, cmd::planeXZ, cmd::planeZY}) {
    ASSERT_TRUE(program.command(inUse));
    const Matrix plane = program.view().drawingPlane();
    const auto add = [&](document::PathType type, const document::Recipe& recipe, Point place) {
      EXPECT_TRUE(tools::create(
          program.view(),
          tools::shapeOf(type, recipe, then(Matrix::translation(place.x, place.y), plane))));
      return program.document().handle(program.document().selection().first());
    };
    const WNodeHandle plate =
        add(document::PathType::rectangle,
            document::Recipe(document::RectangleRecipe{70 * mm, 50 * mm}), {});
    const WNodeHandle hole =
        add(document::PathType::ellipse,
            document::Recipe(document::EllipseRecipe{10 * mm, 10 * mm}), at(30, 20));
    ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
    for (const Point place : {at(35, 25), at(0, 25), at(15, 10)}) hand.click(plane.map(place));
    const document::NodeId distance = program.document().selection().first();
    for (const WNodeHandle& part : {hole, plate}) {
      ASSERT_TRUE(LogDistortMove({program.document(), {part}},
                                 rounded(plane.mapVector(RealPoint(at(0, 5))))));
      EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(distance))), 35, 0.01) << inUse;
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ANodeDraggedAsFarAcrossAsUpStaysInItsFaceThoughItLooksPulledOutOfThat) {
  const document::Version& version = program.document().version();
  const document::Recipe plate(document::RectangleRecipe{80 * mm, 50 * mm});
  for (const auto& [face, measuredOn, draggedOn] :
       {std::tuple(cmd::planeXY, cmd::planeXY, cmd::planeXY),
        {cmd::planeZY, cmd::planeZY, cmd::planeZY},
        {cmd::planeXZ, cmd::planeXZ, cmd::planeXZ},
        {cmd::planeXZ, cmd::planeXY, cmd::planeXZ},
        {cmd::planeXZ, cmd::planeXZ, cmd::planeXY}}) {
    ASSERT_TRUE(program.command(face));
    const Matrix plane = program.view().drawingPlane();
    for (const int up : {5, -5}) {
      ASSERT_TRUE(tools::create(program.view(),
                                tools::shapeOf(document::PathType::rectangle, plate, plane)));
      const document::NodeId part = program.document().selection().first();
      ASSERT_TRUE(program.command(cmd::convertToCurves));
      ASSERT_TRUE(program.command(measuredOn));
      ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
      for (const Point place : {at(0, 0), at(80, 0), at(40, -20)}) hand.click(plane.map(place));
      const document::NodeId width = program.document().selection().first();
      ASSERT_TRUE(program.command(draggedOn));
      tools::selectOnly(program.document(), {part});
      ASSERT_TRUE(program.command(cmd::nodeTool));
      const auto figure = [&] { return std::stod(tools::wordsOf(version, *version.find(width))); };
      // An arrow key leads along the page, as if the node left its plane.
      hand.click(plane.map(at(80, 0)));
      ASSERT_TRUE(program.command(cmd::nudgeDown));
      double farthest = 0;
      for (const Point each : hand.nodesOf(0))
        farthest = std::max(farthest, plane.inverted().map(RealPoint(each)).x);
      EXPECT_NEAR(figure(), farthest / mm, 0.01) << face << " " << draggedOn;
      ASSERT_TRUE(program.command(cmd::undo));
      hand.drag(plane.map(at(80, 0)), plane.map(at(85, up)));
      EXPECT_NEAR(figure(), 85, 0.5) << face << " " << draggedOn;
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      ASSERT_TRUE(LogObjectDelete(program.document()));
    }
  }
}

TEST_F(Technical, DimensionsHoldOnToTheirCornersWhenAnOutlineOnAPlaneRunsBackwards) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix plane = program.view().drawingPlane();
  ASSERT_TRUE(program.command(cmd::bezierTool));
  for (const Point corner : {at(0, 0), at(40, 0), at(40, 20), at(0, 20), at(0, 0)})
    hand.click(plane.map(corner));
  const document::NodeId part = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
  for (const Point place : {at(0, 0), at(40, 0), at(20, -10)}) hand.click(plane.map(place));
  const document::NodeId dimension = program.document().selection().first();
  const document::Version& version = program.document().version();
  const std::string width = tools::wordsOf(version, *version.find(dimension));
  tools::selectOnly(program.document(), {part});
  ASSERT_TRUE(program.command(cmd::nodeTool));
  hand.drag(plane.map(at(40, 20)), plane.map(at(45, 20)));
  ASSERT_TRUE(program.command(cmd::reverseDirection));
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), width);
}

TEST_F(Technical, ADimensionPulledToAHoleAsFarFromBothEdgesIsMeasuredOnThePlate) {
  const document::Version& version = program.document().version();
  const document::Recipe plate(document::RectangleRecipe{80 * mm, 50 * mm}),
      hole(document::EllipseRecipe{10 * mm, 10 * mm});
  for (const UINT face : {cmd::planeXY, cmd::planeZY, cmd::planeXZ}) {
    ASSERT_TRUE(program.command(face));
    const Matrix plane = program.view().drawingPlane();
    const auto add = [&](document::PathType type, const document::Recipe& recipe, Point corner) {
      const Matrix there = then(Matrix::translation(corner.x, corner.y), plane);
      EXPECT_TRUE(tools::create(program.view(), tools::shapeOf(type, recipe, there)));
    };
    add(document::PathType::rectangle, plate, {});
    for (const int left : {15, 55}) add(document::PathType::ellipse, hole, at(left, 15));
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point place : {at(0, 0), at(80, 0), at(40, -20)}) hand.click(plane.map(place));
    const document::NodeId width = program.document().selection().first();
    ASSERT_TRUE(program.command(cmd::nodeTool));
    for (const auto& [corner, middle] :
         {std::pair(at(80, 0), at(60, 20)), {at(0, 0), at(20, 20)}}) {
      hand.drag(plane.map(corner), plane.map(middle));
      EXPECT_EQ(tools::wordsOf(version, *version.find(width)), "60") << face;
      ASSERT_TRUE(program.command(cmd::undo));
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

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
  const RealPoint back = top.mapVector({0, 1}), out = back * (8 / length(back));
  const Point handle = hand.beside(rounded(top.map(at(10, 30))), out.x, out.y);
  hand.drag(handle, rounded(RealPoint(handle) + back * (5.0 * mm)));
  const document::MeasuringGround ground =
      document::MeasuringGround::of(version, {made}, EDrawingPlane::xz);
  EXPECT_NEAR(ground.sizeOf(version, {made}).y, 35 * mm, 2);
}

TEST_F(Technical, ABlockThatIsDraggedByItsTopStaysOnTheGridOnWhichItStands) {
  hand.snapToMillimetres();
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix ground = program.view().drawingPlane();
  const document::Recipe base(document::RectangleRecipe{20 * mm, 16 * mm});
  const int height = 12 * mm + mm / 2;
  const document::NodeId top =
      standing(document::PathType::rectangle, base, {}, height).GetStaticID();
  ASSERT_TRUE(program.command(cmd::pickTool));
  const document::Version& version = program.document().version();
  const auto corner = [&] { return RealPoint(version.find(top)->transformation.map(Point())); };
  const RealPoint before = corner();
  for (const Point held : {at(0, 0), at(20, 8), at(7, 0)}) {
    hand.key(VK_ESCAPE);
    const Point from = rounded(before + ground.mapVector(held));
    hand.drag(from, rounded(RealPoint(from) + ground.mapVector(at(10, 5))));
    const RealPoint gone = ground.inverted().mapVector(corner() - before);
    EXPECT_NEAR(gone.x, 10 * mm, 5);
    EXPECT_NEAR(gone.y, 5 * mm, 5);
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
  const RealPoint corner = front.map(RealPoint{0, 10.0 * mm});
  // Its top lies on the grid, and its foot beside that.
  const document::Recipe block(document::RectangleRecipe{20 * mm, 20 * mm});
  const document::NodeId top =
      standing(document::PathType::rectangle, block, at(-59, -1), 16 * mm).GetStaticID();
  const auto foot = [&] {
    return version.find(top)->transformation.map(RealPoint()) -
           front.mapVector(RealPoint{0, 16.0 * mm});
  };
  ASSERT_TRUE(program.command(cmd::pickTool));
  for (int right = -2; right <= 2; right += 2) {
    for (int up = -2; up <= 2; up += 2) {
      hand.key(VK_ESCAPE);
      hand.drag(rounded(foot()), hand.beside(rounded(corner), right, up));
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
  const auto draw = [&](double width, int bottom) {
    const document::Recipe shape(document::RectangleRecipe{int(width * mm), 10 * mm});
    return filled(document::PathType::rectangle, shape,
                  then(Matrix::translation(0, bottom * mm), front))
        .GetStaticID();
  };
  draw(30.4, 20);
  const document::NodeId part = draw(20, 0);
  ASSERT_TRUE(program.command(cmd::pickTool));
  tools::SelectionBox frame(program.view(), tools::SelectionBox::Use::measuring);
  const Point handle = rounded(frame.current().shownAt(tools::Handle::right)),
              corner = front.map(at(30.4, 20));
  for (int right = -2; right <= 2; right += 2) {
    for (int up = -2; up <= 2; up += 2) {
      hand.drag(handle, hand.beside(corner, right, up));
      const document::MeasuringGround ground(
          document.version().data().drawingProfile.planeOf(EDrawingPlane::xy));
      EXPECT_NEAR(ground.sizeOf(document.version(), {part}).x, 30.4 * mm, 5) << right << up;
      ASSERT_TRUE(program.command(cmd::undo));
    }
  }
}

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
  const RealPoint before = corner(), wanted = profile.wayToViewer() * (20.0 * mm);
  for (const UINT inUse : {cmd::planeXY, cmd::planeXZ, cmd::planeZY}) {
    ASSERT_TRUE(program.command(inUse) && program.command(cmd::pickTool));
    hand.hold(rounded(before), rounded(before + wanted * 0.5));
    test_input::hold(program.view(), 'Z', true);
    hand.move(rounded(before + wanted));
    hand.release(rounded(before + wanted));
    test_input::hold(program.view(), 'Z', false);
    EXPECT_LT(length(corner() - before - wanted), 5) << inUse;
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

TEST_F(Technical, PartsBesideTheGridAreLaidOnTheCornerThatIsPointedAtAndMadeAsDeep) {
  WVGDoc& document = program.document();
  useGridInDimetricProjection();
  const Matrix front = document.version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const RealPoint back = document.version().data().drawingProfile.wayToViewer() * (-30.5 * mm);
  const document::Recipe shape(document::RectangleRecipe{20 * mm, 18 * mm});
  const RealPoint corner = front.map(RealPoint(at(20, 18)));
  filled(document::PathType::rectangle, shape, then(Matrix::translation(20 * mm, 0), front));
  ASSERT_TRUE(LogExtrude(
      document, Each<effects::Extrusion>::alike(
                    {.type = effects::Extrusion::Type::parallelBack, .point = rounded(back)})));
  const document::NodeId part = filled(document::PathType::rectangle, shape, front).GetStaticID();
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
      tools::selectOnly(document, {handle});
      hand.drag(rounded(placeOf()), hand.beside(rounded(corner), right, up));
      EXPECT_LT(length(placeOf() - corner), 0.01 * mm);
      ASSERT_TRUE(program.command(cmd::undo));

      tools::selectOnly(document, {part});
      ASSERT_TRUE(program.command(cmd::extrudeTool));
      tools::newExtrusion().type = effects::Extrusion::Type::parallelBack;
      hand.drag(rounded(corner), hand.beside(rounded(corner + back), right, up));
      tools::newExtrusion() = {};
      const auto body = effects::extrusionOf(document.version(), *document.version().find(part));
      ASSERT_TRUE(body);
      EXPECT_LT(length(RealPoint(body->point) - back), 0.01 * mm);
      ASSERT_TRUE(program.command(cmd::undo));
    }
  }
}

TEST_F(Technical, APartIsLaidOnTheFrontCornerOfABlockAndNotOnTheMiddleOfItsOutline) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(90, 90)));
  const CDrawingProfile& profile = program.document().version().data().drawingProfile;
  const Matrix top = profile.matrixOf(EDrawingPlane::xz);
  const RealPoint height = profile.matrixOf(EDrawingPlane::xy).mapVector(RealPoint{0, 29.0 * mm});
  const document::Recipe shape(document::RectangleRecipe{53 * mm, 55 * mm});
  filled(document::PathType::rectangle, shape, top);
  pullUp(rounded(height));
  const RealPoint corner = top.map(RealPoint{53.0 * mm, 0}) + height;
  const Point start = at(-50, -30);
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

TEST_F(Technical, CopiesAlongAnAxisLieAsFarApartAsIsTyped) {
  namespace ui = dialogs::ExactTransformation;
  ASSERT_TRUE(program.command(cmd::moveByValue));
  program.settle();
  auto& panel = dynamic_cast<CDialog&>(*program.frame().dockerWindow(transformations));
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
    const std::size_t first = hand.objects().size() - 1;
    panel.GetDlgItem<CComboBox>(ui::way)->SetCurSel(3);
    panel.SendMessage(WM_COMMAND, {ui::way, CBN_SELENDOK});
    type(ui::distance, "10");
    type(ui::copies, "4");
    test_input::key(*panel.GetDlgItem(ui::copies), VK_RETURN);
    program.settle();
    ASSERT_EQ(hand.objects().size(), first + 5) << name;
    const Matrix flat =
        program.document().version().data().drawingProfile.GetPlaneXZ().GetInverseMatrix();
    const RealPoint way =
        flat.mapVector(hand.boxOf(first + 4).centre() - hand.boxOf(first).centre());
    EXPECT_NEAR(way.x, 40 * mm, 10) << name;
    EXPECT_NEAR(way.y, 0, 10) << name;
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
  EXPECT_EQ(hand.objects().size(), 2u);
}

TEST_F(Technical, PanelsOpenOnTheirPageAndCloseAgain) {
  for (const UINT page : {cmd::rotateByValue, cmd::skewByValue, cmd::moveByValue}) {
    ASSERT_TRUE(program.command(page));
    program.settle();
    EXPECT_TRUE(program.frame().isDockerVisible(transformations));
  }
  ASSERT_TRUE(program.command(cmd::moveByValue));
  EXPECT_FALSE(program.frame().isDockerVisible(transformations));

  constexpr GUID shaping = "5877bc8a-036f-45b4-978c-a9ded779052c"_guid;
  ASSERT_TRUE(program.command(cmd::shaping));
  EXPECT_TRUE(program.frame().isDockerVisible(shaping));
}

TEST_F(Technical, AClickNeverDoesWhatTheShapingPanelNoLongerShows) {
  constexpr GUID shaping = "5877bc8a-036f-45b4-978c-a9ded779052c"_guid;
  constexpr int waiting = 114;
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag({0, 0}, {20 * mm, 20 * mm});
  hand.drag({10 * mm, 10 * mm}, {30 * mm, 30 * mm});
  ASSERT_TRUE(program.command(cmd::weld));
  program.settle();
  auto& panel = dynamic_cast<CDialog&>(*program.frame().dockerWindow(shaping));
  panel.SendMessage(WM_COMMAND, {dialogs::Shaping::apply, BN_CLICKED});
  ASSERT_EQ(SMGetCurrentStateID(SMGetActiveStateMachine()), waiting);
  panel.GetDlgItem<CComboBox>(dialogs::Shaping::operation)->SetCurSel(2);
  panel.SendMessage(WM_COMMAND, {dialogs::Shaping::operation, CBN_SELENDOK});
  EXPECT_NE(SMGetCurrentStateID(SMGetActiveStateMachine()), waiting);
  EXPECT_EQ(program.document().selection().size(), 1u);
}

TEST_F(Technical, ThingsMoveAsFarAsTheyAreSeenToReachAlongAnAxisOfAnotherPlane) {
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag({0, 0}, {100 * mm, 10 * mm});
  const double height = hand.boxOf(0).height();
  using enum technical::MoveAxis;
  for (const auto& [axis, distance] : {std::pair(x, 2 * height), std::pair(y, height)}) {
    const auto along = technical::along(program.document(), EDrawingPlane::flat, axis);
    EXPECT_NEAR(length(along.unit) * along.distance(0), distance, 0.01 * mm);
    EXPECT_NEAR(along.distance(-5 * mm), -along.extent - 5 * mm, 1);
  }
}

TEST_F(Technical, BlocksAreStackedByTheirHeight) {
  for (const char* name : {"Isometric", "Cabinet"}) {
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    const document::Recipe shape(document::RectangleRecipe{60 * mm, 40 * mm});
    (void)standing(document::PathType::rectangle, shape, at(0, 0), 20 * mm);
    const auto along =
        technical::along(program.document(), EDrawingPlane::xz, technical::MoveAxis::y);
    EXPECT_NEAR(along.distance(5 * mm), 25 * mm, 5) << name;
  }
}

TEST_F(Technical, BlocksAreSpreadEvenlyAlsoTogetherWithTheirDimensions) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const Matrix front =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const document::Recipe top(document::RectangleRecipe{20 * mm, 10 * mm});
  std::vector<WNodeHandle> blocks;
  ASSERT_TRUE(program.command(cmd::planeXY));
  for (const int x : {-80, -40, 60}) {
    blocks.push_back(standing(document::PathType::rectangle, top, at(x, 0), 15 * mm));
    ASSERT_TRUE(LogLook({program.document(), {blocks.back()}},
                        fills::alike(fills::Fill(colour::Colour::white()))));
    EXPECT_EQ(measured(cmd::slantedDimensionTool, front, {at(x, 0), at(x + 20, 0), at(x + 5, -12)}),
              "20");
  }
  const auto leftOf = [&](const WNodeHandle& block) {
    const document::Version& version = program.document().version();
    return version.box(*version.find(block.GetStaticID())).left / double(mm);
  };
  const double middle = (leftOf(blocks[0]) + leftOf(blocks[2])) / 2;
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  using Side = IDrawAlignDistributeData::Side;
  ASSERT_TRUE(LogDistribute(program.document(), {.horizontal = Side::centre}));
  EXPECT_NEAR(leftOf(blocks[1]), middle, 0.01);
}

TEST_F(Technical, EnterAppliesWhatAPageSaysAndLeadsBackToTheDrawing) {
  constexpr int copies = 157;
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag({0, 0}, {20 * mm, 10 * mm});
  ASSERT_TRUE(program.command(cmd::moveByValue));
  program.settle();
  auto& panel = dynamic_cast<CDialog&>(*program.frame().dockerWindow(transformations));
  CWnd& field = *panel.GetDlgItem(copies);
  field.SetFocus();
  test_input::type(field, "2");
  test_input::key(field, VK_RETURN);
  program.settle();
  EXPECT_EQ(hand.objects().size(), 3u);
  EXPECT_EQ(CWnd::GetFocus(), &program.view());

  // The copies were meant for this page.
  ASSERT_TRUE(program.command(cmd::rotateByValue));
  program.settle();
  test_input::key(field, VK_RETURN);
  EXPECT_EQ(hand.objects().size(), 3u);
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
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::duplicate));
    const auto ground = document::MeasuringGround::of(
        version, document::selectedNow(program.document()), EDrawingPlane::xy);
    ASSERT_TRUE(technical::rotateExactly(program.document(), ground, toAngle(turn),
                                         front.map(at(-10, 0)), false, 0));
    for (int i = 0; i < 2; ++i) ASSERT_TRUE(program.command(cmd::duplicate));
    std::vector<Matrix> spokes;
    for (const document::Node* const each : hand.objects()) {
      if (isText(*each) && with == number)
        EXPECT_TRUE(document::isTurned(each->transformation, {}));
      if (each->pathType != document::PathType::rectangle) continue;
      spokes.push_back(each->transformation);
      if (with == body) EXPECT_EQ(wayOf(effectOf(*bodyOf(version, *each))), RealPoint(at(3, 2)));
    }
    ASSERT_EQ(spokes.size(), 4u);
    for (const std::size_t i : {1, 2}) {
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
  panel.SendMessage(WM_COMMAND, {dialogs::ExactTransformation::angle, NBN_CHANGE});
  panel.SendMessage(WM_COMMAND, IDOK);
  program.settle();
  EXPECT_EQ(hand.boxOf(0), (Rect{-10 * mm, 20 * mm, 0, 0}));

  auto& centre = *panel.GetDlgItem<WNumbox>(dialogs::ExactTransformation::centreX);
  EXPECT_EQ(centre.GetValue(), 0);
  setZero(*program.document().GetDocPrefs(), program.document().version(), {5 * mm, 0});
  program.settle();
  EXPECT_EQ(centre.GetValue(), -5 * mm) << "places are told from the zero point";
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
  ASSERT_TRUE(technical::rotateExactly(document, {}, toAngle(90), {}, true, 0));
  for (const WNodeHandle& each : {plate, clones->front()})
    EXPECT_EQ(each.GetObjectBBox().width(), 20 * mm);
}

TEST_F(Technical, CopiesThatStayUprightDoSoWhenTheyAreMadeAgain) {
  hand.snapToMillimetres();
  WVGDoc& document = program.document();
  for (const double left : {30, 60}) {
    ASSERT_TRUE(program.command(cmd::rectangleTool));
    hand.drag(at(left, 0), at(left + 20, 4));
  }
  const WNodeHandle other = document.TreeMgr()->FirstSelected();
  for (const std::size_t all : {4u, 6u}) {
    if (all == 4) {
      tools::selectOnly(document, {hand.objects().front()->id});
      ASSERT_TRUE(technical::rotateExactly(document, {}, toAngle(60), {}, true, 2));
    } else {
      tools::selectOnly(document, {other.GetStaticID()});
      ASSERT_TRUE(program.command(cmd::repeat));
    }
    ASSERT_EQ(hand.objects().size(), all);
    for (std::size_t i = 0; i < all; ++i) EXPECT_NEAR(hand.boxOf(i).height(), 4 * mm, 3) << i;
  }
}

TEST_F(Technical, WhatAnotherFrameShowsIsNeitherTurnedNorMeasured) {
  WVGDoc& document = program.document();
  const auto draw = [&](double left) {
    EXPECT_TRUE(program.command(cmd::rectangleTool));
    hand.drag(at(left, 0), at(left + 20, 10));
    return document.TreeMgr()->FirstSelected();
  };
  hand.snapToMillimetres();
  const WNodeHandle plate = draw(0), later = draw(60);
  ASSERT_TRUE(LogObjectTimeLine(later, {5, 9}));
  document.SetActiveFrame(5);
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  document.SetActiveFrame(2);
  const Rect before = later.GetObjectBBox();
  const Point middle = rounded(plate.GetObjectBBox().centre());
  ASSERT_TRUE(technical::rotateExactly(document, {}, toAngle(90), middle, true, 0));
  EXPECT_EQ(later.GetObjectBBox(), before);
  constexpr int right = 8;
  ASSERT_TRUE(technical::flipExactly(document, {}, true, right, 0));
  EXPECT_EQ(plate.GetObjectBBox(), (Rect{20 * mm, 10 * mm, 40 * mm, 0}));
  ASSERT_TRUE(program.command(cmd::repeat));
  EXPECT_EQ(plate.GetObjectBBox(), (Rect{40 * mm, 10 * mm, 60 * mm, 0}));
  EXPECT_EQ(later.GetObjectBBox(), before);
}

TEST_F(Technical, ScalesOfAProfileFromElsewhereOutliveATypedAngle) {
  constexpr int xAngle = 6;
  ASSERT_TRUE(program.command(cmd::projectedAxes));
  program.settle();
  auto& panel = dynamic_cast<CDialog&>(
      *program.frame().dockerWindow("28b4a595-af12-4199-aa2d-2d8e9a008b60"_guid));
  DrawingProfileParams profile;
  profile.xScale = profile.yScale = profile.zScale = 1;
  ASSERT_TRUE(technical::useProfile(program.document(), profile));
  program.settle();
  CWnd& field = *panel.GetDlgItem(xAngle);
  field.SetFocus();
  test_input::type(field, "40");
  test_input::key(field, VK_RETURN);
  const auto now = program.document().version().data().drawingProfile.GetProfileParams();
  EXPECT_NE(now, profile);
  EXPECT_EQ(now.xScale, 1);
}

TEST_F(Technical, TrueScalesGoOnAfterARefusedAngle) {
  namespace ui = dialogs::ProjectedAxes;
  ASSERT_TRUE(program.command(cmd::projectedAxes));
  program.settle();
  auto& panel = dynamic_cast<CDialog&>(
      *program.frame().dockerWindow("28b4a595-af12-4199-aa2d-2d8e9a008b60"_guid));
  user.answers("no planes", IDOK);
  for (const int angle : {90, 20}) {
    panel.GetDlgItem<WNumbox>(ui::xAngle)->SetValue(angle);
    panel.SendMessage(WM_COMMAND, {ui::xAngle, NBN_CHANGE});
    program.settle();
  }
  const auto now = program.document().version().data().drawingProfile.GetProfileParams();
  EXPECT_EQ(now.xScale, ComputeTrueScales({20, 90, 30})->x);
  EXPECT_NE(now.xScale, CDrawingProfile().xScale);
}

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
  ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::white()))));
  fills::Outline none;
  none.kind = fills::OutlineKind::none;
  ASSERT_TRUE(LogLook(program.document(), fills::alike(none)));
  draw({at(0, 0), at(20, 0), at(20, 25), at(0, 25)});
  const document::Version& version = program.document().version();
  for (const int up : {-2, 0, 2}) {
    ASSERT_TRUE(program.command(cmd::verticalDimensionTool));
    hand.click(hand.beside(at(0, 0), 1, up));
    hand.click(hand.beside(at(0, 25), 1, -up));
    hand.click(at(-15, 12));
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "25") << up;
    ASSERT_TRUE(program.command(cmd::nodeTool));
    hand.drag(at(0, 25), hand.beside(at(20, 25), -1, -up));
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "25") << up;
  }
}

TEST_F(Technical, WhatHasNoOutlineIsMeasuredAlsoWhereItStandsOnALineOrAnAxisCrossesIt) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  const auto draw = [&](document::PathType type, const document::Recipe& recipe, Point corner) {
    const Matrix place = Matrix::translation(corner.x, corner.y);
    EXPECT_TRUE(tools::create(program.view(), tools::shapeOf(type, recipe, place)));
    EXPECT_TRUE(LogLook(document, fills::alike(fills::Fill(colour::Colour::black()))));
    fills::Outline none;
    none.kind = fills::OutlineKind::none;
    EXPECT_TRUE(LogLook(document, fills::alike(none)));
    return document.selection().first();
  };
  const document::Recipe wall(document::RectangleRecipe{40 * mm, 20 * mm});
  const document::Recipe wheel(document::EllipseRecipe{10 * mm, 10 * mm});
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
  for (const auto& [height, part] : {std::pair(0, parts[0]), {-40, parts[2]}}) {
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    hand.click(hand.beside(at(0, height), -2, 1));
    hand.click(hand.beside(at(40, height), 2, -1));
    hand.click(at(20, height - 10));
    const document::Version& version = document.version();
    const document::Node& dimension = *version.find(document.selection().first());
    EXPECT_EQ(tools::wordsOf(version, dimension), "40") << height;
    EXPECT_EQ(dimension.details->links.to.back().node, part) << height;
  }
}

TEST_F(Technical, AModelComesInAlongTheAxesOfTheDrawing) {
  // The drawing of it is there when the hand clicks.
  program.app().GetAppPrefs().SetMultiThreading(false);
  const std::string path = program.home() / "block.dxf";
  std::string dxf = "0\nSECTION\n2\nENTITIES\n";
  constexpr int faces[3][4][3] = {{{0, 0, 0}, {60, 0, 0}, {60, 0, 10}, {0, 0, 10}},
                                  {{60, 0, 0}, {60, 40, 0}, {60, 40, 10}, {60, 0, 10}},
                                  {{0, 0, 10}, {60, 0, 10}, {60, 40, 10}, {0, 40, 10}}};
  for (const auto& face : faces) {
    dxf += "0\n3DFACE\n8\n0\n";
    for (int corner = 0; corner < 4; ++corner) {
      for (int axis = 0; axis < 3; ++axis) {
        dxf += std::to_string(10 + 10 * axis + corner) + "\n" + std::to_string(face[corner][axis]) +
               "\n";
      }
    }
  }
  ASSERT_TRUE(replaceFile(path, dxf + "0\nENDSEC\n0\nEOF\n"));
  // Whoever has written something often begins another text with the click that ends it.
  ASSERT_TRUE(program.command(cmd::textTool));
  hand.click(at(-60, -60));
  // Drawn for the scale 1:2, it comes into a drawing of the scale 1:1.
  technical::ImportModels({.files = {path}, .profile = CDrawingProfile(), .scale = 2});
  hand.click({0, 0});
  ASSERT_EQ(program.document().TreeMgr()->NumSelected(), 1u);
  const Rect box = program.document().GetSelectionInfo().facts().box;
  EXPECT_NEAR(box.width(), 100 * 0.70711 * mm, 0.01 * mm);
  EXPECT_NEAR(box.height(), (100 * 0.40825 + 10 * 0.8165) * mm, 0.01 * mm);
  const document::Version& version = program.document().version();
  EXPECT_NEAR(version.paintedBox(*hand.objects().front()).width() - box.width(), 0.5 * mm,
              0.01 * mm)
      << "silhouettes are 0.5 mm wide";

  Progress progress;
  ASSERT_TRUE(replaceFile(path, "nothing"));
  const auto broken = technical::drawModel({.files = {path}}, progress);
  EXPECT_NE(broken.reason().find("block.dxf"), std::string::npos) << broken.reason();
  progress.cancel();
  EXPECT_FALSE(technical::drawModel({.files = {path}}, progress));
}

TEST_F(Technical, LettersKeepAMovedPointToAnAxis) {
  const auto toolInUse = [] { return SMGetActiveStateMachine()->GetBaseState()->GetCommandID(); };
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
    return RealPoint(ends[1]) - ends[0];
  };
  // The usual axes are 30 degrees off the horizontal, and upright.
  const RealPoint x = drawLine('X', {40 * mm, -10 * mm});
  EXPECT_NEAR(x.y / x.x, -std::tan(std::numbers::pi / 6), 0.001);
  EXPECT_NEAR(drawLine('Y', {5 * mm, 40 * mm}).x, 0, 2);
  const RealPoint z = drawLine('Z', {-30 * mm, -10 * mm});
  EXPECT_NEAR(z.y / z.x, std::tan(std::numbers::pi / 6), 0.001);
  hand.key('X');
  EXPECT_EQ(toolInUse(), cmd::eraserTool);
}

TEST_F(Technical, ACornerBesideAnAxisThatLeavesThePlaneTellsNoHeight) {
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(20, -10), at(60, 40));
  const Point besideCorner = hand.beside(at(20, 40), 2, 4);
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
  EXPECT_NEAR(drawUp(cmd::planeXY), 40 + 20 * std::tan(std::numbers::pi / 6), pixel);
  EXPECT_NEAR(drawUp(cmd::planeXZ), double(besideCorner.y) / mm, pixel);
}

TEST_F(Technical, TheDirectionAndTheLengthOfALineAreThoseThatItHasWhenTheirKeyIsPressed) {
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(40, -20), at(60, 60));
  const std::int32_t edge = hand.nodesOf(0)[0].x;
  for (const UINT tool : {cmd::freehandTool, cmd::bezierTool}) {
    const auto draw = [&](int letter, Point first, Point again, Point end) {
      EXPECT_TRUE(program.command(tool));
      hand.click({0, 0});
      for (const Point way : {first, again}) {
        hand.move(way);
        test_input::hold(program.view(), letter, true);
        hand.move(end);
        if (way == first) test_input::hold(program.view(), letter, false);
      }
      hand.click(end);
      test_input::hold(program.view(), letter, false);
      hand.key(VK_RETURN);
      const std::vector<Point> line = hand.nodesOf(hand.objects().size() - 1);
      EXPECT_TRUE(program.command(cmd::deleteSelection));
      return RealPoint(line[1]) - line[0];
    };
    // It ends on the edge that is pointed at.
    const RealPoint slope = draw('D', at(10, 30), at(30, 10), at(40, 15));
    EXPECT_NEAR(slope.x, edge, hand.pixel());
    EXPECT_NEAR(slope.y / slope.x, 1 / 3.0, 0.02);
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
  const std::pair<int, Point> sides[] = {
      {'X', seen(40, 0)}, {'Y', seen(40, 20)}, {'X', missed}, {'Y', missed}};
  for (const UINT tool : {cmd::freehandTool, cmd::bezierTool}) {
    ASSERT_TRUE(program.command(tool));
    hand.click(start);
    for (const auto& [letter, end] : sides) {
      test_input::hold(program.view(), letter, true);
      const bool goesOn = tool == cmd::freehandTool && &end != &std::end(sides)[-1].second;
      goesOn ? hand.doubleClick(end) : hand.click(end);
      test_input::hold(program.view(), letter, false);
    }
    ASSERT_EQ(hand.objects().size(), 1u);
    const std::vector<Point> corners = hand.nodesOf(0);
    ASSERT_EQ(corners.size(), 4u);
    EXPECT_FALSE(geometry::hasOpenSubpath(*last()->path));
    EXPECT_NEAR(corners[0].x, corners[3].x, 2);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::deleteSelection));
  }
}

TEST_F(Technical, FramesForTextAreAsLargeAsTheyAreDraggedWhicheverPlaneIsInUse) {
  for (const UINT plane : {cmd::flatPlane, cmd::planeXY, cmd::planeXZ, cmd::planeZY}) {
    ASSERT_TRUE(program.command(plane));
    ASSERT_TRUE(program.command(cmd::textTool));
    hand.drag(at(0, 0), at(60, -20));
    test_input::type(program.view(), "Note");
    hand.key(VK_ESCAPE);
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
  const Rect frame = program.document().version().box(*last());
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const CDrawingPlane top = program.document().version().data().drawingProfile.GetPlaneXZ();
  ASSERT_TRUE(LogDistortProject(program.document(), top, {}));
  const auto& size = program.frame().fieldsOf(cmd::objectSize);
  EXPECT_NEAR(*std::get<NumberField>(size[0]).value(), frame.width(), 5);
  EXPECT_NEAR(*std::get<NumberField>(size[1]).value(), frame.height(), 5);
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
    const auto& width = std::get<NumberField>(program.frame().fieldsOf(cmd::objectSize)[0]);
    const auto letters = [&] {
      const Matrix place = matrixOfText(text);
      return std::array{place.a, place.b, place.d, place.e};
    };
    const auto before = letters();
    width.change(*width.value() * 1.2);
    EXPECT_EQ(letters(), before) << int(lies);
    const text::Frame frame = *frameOfText(text);
    EXPECT_NEAR(frame.width, (lies == flat ? 60 : 72) * mm, 5) << int(lies);
    EXPECT_NEAR(frame.height, (lies == flat ? 24 : 20) * mm, 5) << int(lies);
    ASSERT_TRUE(LogObjectDelete(document));
  }
}

TEST_F(Technical, LinesAlongAnAxisEndOnTheEdgeThatIsPointedAt) {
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
      const double height = 40 * std::tan(std::numbers::pi / 6) + beside;
      for (const UINT tool : {cmd::freehandTool, cmd::connectorTool}) {
        EXPECT_NEAR(endOfLine(tool, height, false), edge, 2) << top << ' ' << beside;
        EXPECT_NEAR(endOfLine(tool, height, true), edge, 2) << "whole steps lead there, too";
      }
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(program.command(cmd::deleteSelection));
  }
}

TEST_F(Technical, LinesAndPartsLedAlongAnAxisEndLevelWithTheCornerThatIsPointedAt) {
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const auto seen = [&](double x, double y) { return rounded(front.mapVector({x * mm, y * mm})); };
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(seen(0, 20), seen(60, 0));
  const Point corner = hand.nodesOf(0)[3];
  // Whole steps lead there, too.
  for (const bool keepsToSteps : {false, true}) {
    ASSERT_TRUE(program.command(cmd::freehandTool));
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
    hand.drag(hand.nodesOf(1)[1], corner, {.control = true});
    EXPECT_NEAR(hand.nodesOf(1)[1].x, corner.x, 3) << below;
    ASSERT_TRUE(program.command(cmd::deleteSelection));
  }
}

TEST_F(Technical, LinesAlongAnAxisDontEndOnEdgesThatLeaveThePlaneInUse) {
  const Matrix front =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  drawSide(EDrawingPlane::xz, {}, 60, 20);
  ASSERT_TRUE(program.command(cmd::planeXY));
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
  const auto heightAt = [&](double x) {
    const double aside = (x - rim.centre().x) / rim.width() * 2;
    return rim.centre().y + std::sqrt(1 - aside * aside) * rim.height() / 2;
  };
  for (const double aside : {0.25, 0.45}) {
    const double x = rim.centre().x + aside * rim.width();
    ASSERT_TRUE(program.command(cmd::freehandTool));
    hand.click(rounded({x, -60.0 * mm}));
    test_input::hold(program.view(), 'Y', true);
    hand.click(rounded({x - 0.5 * mm, heightAt(x)}));
    test_input::hold(program.view(), 'Y', false);
    const Point end = hand.nodesOf(hand.objects().size() - 1)[1];
    EXPECT_NEAR(end.y, heightAt(end.x), 0.02 * mm) << aside;
  }
  // A small one has its outermost point so near that the pointer snaps to that.
  ASSERT_TRUE(program.command(cmd::flatPlane));
  ASSERT_TRUE(program.command(cmd::ellipseTool));
  hand.drag(at(-80, 40), at(-70, 50));
  const Rect hole = program.document().GetSelectionInfo().facts().box;
  ASSERT_TRUE(program.command(cmd::freehandTool));
  hand.click(rounded({hole.left - 20.0 * mm, hole.centre().y + 2 * mm}));
  hand.click(rounded({hole.left + 0.4 * mm, hole.centre().y + 2 * mm}), {.control = true});
  const RealPoint arm = RealPoint(hand.nodesOf(hand.objects().size() - 1)[1]) - hole.centre();
  EXPECT_NEAR(length(arm), hole.width() / 2.0, 0.02 * mm);
}

TEST_F(Technical, LinesLedAlongAnAxisEndLevelWithTheCentreThatIsPointedAt) {
  for (const UINT plane : {cmd::planeXY, cmd::planeXZ}) {
    ASSERT_TRUE(program.command(plane));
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
  const auto lengthOn = [&](UINT plane, int letter, Point to) {
    EXPECT_TRUE(program.command(plane));
    EXPECT_TRUE(program.command(cmd::freehandTool));
    hand.click({0, 0});
    test_input::hold(program.view(), letter, true);
    hand.move(to);
    const std::string drawn = hand.readout();
    test_input::hold(program.view(), letter, false);
    hand.key(VK_ESCAPE);
    return std::stod(drawn.substr(drawn.find(' ')));
  };
  const double slope = std::tan(std::numbers::pi / 6);
  const Point right = at(40, -40 * slope), up = at(0, 40), away = at(40, 40 * slope);
  EXPECT_NEAR(lengthOn(cmd::planeZY, 'X', right), lengthOn(cmd::planeXY, 'X', right), 1);
  EXPECT_NEAR(lengthOn(cmd::planeXZ, 'Y', up), lengthOn(cmd::planeXY, 'Y', up), 1);
  EXPECT_NEAR(lengthOn(cmd::planeXY, 'Z', away), lengthOn(cmd::planeZY, 'Z', away), 1);
}

TEST_F(Technical, WaysThatLeaveTheDrawingPlaneAreWholeStepsOfTheGridLong) {
  use("Dimetric");
  program.document().GetDocPrefs()->SetSnapToGrid(true);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix front =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  ASSERT_TRUE(program.command(cmd::freehandTool));
  hand.click({0, 0});
  test_input::hold(program.view(), 'Y', true);
  hand.click(rounded(front.mapVector({0, 30.5 * mm})));
  test_input::hold(program.view(), 'Y', false);
  const std::vector<Point> drawn = hand.nodesOf(0);
  EXPECT_NEAR(front.inverted().mapVector(RealPoint(drawn[1]) - drawn[0]).y, 30 * mm, 2);

  ASSERT_TRUE(program.command(cmd::pickTool));
  hand.drag(drawn[1], rounded(drawn[1] + front.mapVector({0, 19.5 * mm})), {.control = true});
  EXPECT_NEAR(front.inverted().mapVector(RealPoint(hand.nodesOf(0)[1]) - drawn[1]).y, 20 * mm, 2);

  // Seen from near, what begins beside the grid meets no crossing of the drawing plane.
  use("Isometric");
  WPrefsDoc& preferences = *program.document().GetDocPrefs();
  preferences.SetXGridFreq(0.2);
  preferences.SetYGridFreq(0.2);
  program.view().ZoomMgr()->ZoomToRect({50 * mm, 50 * mm, 150 * mm, -20 * mm});
  const double upwards =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy).e;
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
  const std::vector<Point> post = hand.nodesOf(2);
  EXPECT_EQ(post[0], beside);
  EXPECT_NEAR(post[1].y - post[0].y, 20 * upwards * mm, 2);

  // No key keeps the edges of a body upright, and the crossings of the ground lie beside that.
  use("Dimetric");
  const document::RectangleRecipe square{20 * mm, 20 * mm};
  const document::NodeId plate =
      standing(document::PathType::rectangle, document::Recipe(square), at(80, 10), 10 * mm)
          .GetStaticID();
  const document::Version& version = program.document().version();
  const RealPoint centre = version.box(*version.find(plate)).centre();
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
  const RealPoint down{0, -10 * mm}, back{10 * mm, 0};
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
    hand.drag(rounded(centre), hand.beside(end, 1, 1));
    tools::newExtrusion() = {};
    const auto body = effects::extrusionOf(program.document().version(),
                                           *program.document().GetSelectionInfo().single());
    ASSERT_TRUE(body) << profile;
    const RealPoint way = seen.inverted().mapVector(RealPoint(body->point));
    EXPECT_NEAR(way.x, depth.x, 4) << profile;
    EXPECT_NEAR(way.y, depth.y, 4) << profile;
  }
}

TEST_F(Technical, WhatIsShownInTheDrawingComesIntoTheFields) {
  using technical::PagePick;
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  RealPoint from, to;
  const auto take = [&](RealPoint a, RealPoint b) { from = a, to = b; };
  technical::startPagePick({.control = 213, .done = take});
  EXPECT_EQ(technical::runningPagePick(), 213);
  hand.drag({0, 0}, {0, -50 * mm});
  EXPECT_EQ(technical::runningPagePick(), 0);
  EXPECT_NEAR(technical::directionOf(to - from), 270, 0.5);
  EXPECT_TRUE(hand.objects().empty());

  technical::startPagePick({.what = PagePick::What::place, .control = 423, .done = take});
  hand.key(VK_ESCAPE);
  EXPECT_EQ(technical::endPagePick(), 0);

  hand.drag({0, 0}, {20 * mm, 20 * mm});
  technical::startPagePick(
      {.what = PagePick::What::scale, .control = 1, .isProportional = true, .done = take});
  hand.drag({20 * mm, 10 * mm}, {30 * mm, 10 * mm});
  EXPECT_NEAR(to.x, 2, 0.1);
  EXPECT_EQ(to.x, to.y);
}

TEST_F(Technical, AClickBetweenLinesOutlinesTheArea) {
  ASSERT_TRUE(program.command(cmd::freehandTool));
  for (const auto& [from, to] :
       {std::pair(at(-30, 0), at(30, 0)), std::pair(at(-30, 20), at(30, 20)),
        std::pair(at(-20, -10), at(-20, 30)), std::pair(at(20, -10), at(20, 30))}) {
    hand.click(from);
    hand.click(to);
  }
  ASSERT_TRUE(program.command(cmd::pickTool));
  program.document().SelectAllObjects();
  ASSERT_TRUE(program.command(cmd::outlineClickedArea));
  hand.click(at(0, 10));
  ASSERT_EQ(hand.objects().size(), 5u);
  EXPECT_TRUE(program.document().selection().contains(hand.objects()[0]->id)) << "to be filled";
  const Rect area = hand.boxOf(0);
  EXPECT_NEAR(area.width(), 40 * mm, 2 * hand.pixel());
  EXPECT_NEAR(area.height(), 20 * mm, 2 * hand.pixel());
}

TEST_F(Technical, TypedAxesWaitUntilTheyAreApplied) {
  namespace ui = dialogs::ProjectedAxes;
  ASSERT_TRUE(program.command(cmd::projectedAxes));
  program.settle();
  auto& panel = dynamic_cast<CDialog&>(
      *program.frame().dockerWindow("28b4a595-af12-4199-aa2d-2d8e9a008b60"_guid));
  const auto now = [&] { return program.document().version().data().drawingProfile.xAxis; };
  const Angle before = now();
  panel.GetDlgItem<CButton>(ui::atOnce)->Click();
  program.settle();
  auto& angle = *panel.GetDlgItem(ui::xAngle);
  angle.SetFocus();
  test_input::type(angle, "20");
  test_input::key(angle, VK_TAB);
  program.settle();
  EXPECT_EQ(now(), before);

  // Another profile is looked at, and then they are taken from the list again.
  auto& list = *panel.GetDlgItem<CComboBox>(ui::profile);
  const auto choose = [&](int place) {
    list.SetCurSel(place);
    panel.SendMessage(WM_COMMAND, {ui::profile, CBN_SELENDOK});
    program.settle();
  };
  choose(1);
  choose(int(technical::knownProfiles().size()));
  panel.SendMessage(WM_COMMAND, ui::apply);
  program.settle();
  EXPECT_NE(now(), before);
  EXPECT_NEAR(ShownAxes::of(program.document().version().data().drawingProfile).x, 20, 1e-6);

  panel.GetDlgItem<CButton>(ui::xShow)->Click();
  program.settle();
  EXPECT_EQ(technical::runningPagePick(), ui::xShow);
  ASSERT_TRUE(program.command(cmd::projectedAxes));
  program.settle();
  EXPECT_EQ(technical::runningPagePick(), 0) << "it belongs to the panel";
}

TEST_F(Technical, WhatIsMeasuredFromRoundCornersAndTheMiddlesOfHolesFollowsThePlate) {
  hand.snapToMillimetres();
  const auto measure = [&](UINT tool, std::initializer_list<Point> places) {
    ASSERT_TRUE(program.command(tool));
    for (const Point place : places) hand.click(place);
  };
  const auto figure = [&] {
    const document::Version& version = program.document().version();
    return tools::wordsOf(version, *version.parent(*last()));
  };
  const auto change = [&](UINT field, double value) {
    ASSERT_TRUE(program.command(cmd::pickTool));
    hand.key(VK_ESCAPE);
    hand.click(at(0, 40));
    std::get<NumberField>(program.frame().fieldsOf(field)[0]).change(value);
  };
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(-60, -40), at(60, 40));
  std::get<NumberField>(program.frame().fieldsOf(cmd::cornerRadius)[0]).change(10 * mm);
  measure(cmd::slantedDimensionTool,
          {at(50, 30), rounded(RealPoint{57.0711, 37.0711} * mm), at(70, 50)});
  change(cmd::objectPosition, 20 * mm);
  EXPECT_EQ(figure(), "10");
  change(cmd::cornerRadius, 15 * mm);
  EXPECT_EQ(figure(), "15");
  measure(cmd::horizontalDimensionTool, {at(-40, -40), at(80, -40), at(0, -60)});
  change(cmd::objectSize, 150 * mm);
  EXPECT_EQ(figure(), "150");

  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(LogObjectDelete(program.document()));
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(-60, -40), at(60, 40));
  ASSERT_TRUE(program.command(cmd::ellipseTool));
  for (const int x : {-30, 30})
    hand.drag(at(x, 0), at(x + 10, 10), {.control = true, .shift = true});
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(program.command(cmd::combine));
  measure(cmd::horizontalDimensionTool, {at(-30, 0), at(30, 0), at(0, 20)});
  change(cmd::objectSize, 150 * mm);
  EXPECT_EQ(figure(), "75");
}

TEST_F(Technical, TheHoleInTheMiddleOfAPlateIsMeasuredAndNotTheMiddleOfThat) {
  hand.snapToMillimetres();
  const document::Version& version = program.document().version();
  for (const bool isCutFirst : {true, false}) {
    ASSERT_TRUE(program.command(cmd::rectangleTool));
    hand.drag(at(-60, -40), at(60, 40));
    const document::NodeId plate = program.document().selection().first();
    ASSERT_TRUE(program.command(cmd::ellipseTool));
    hand.drag(at(0, 0), at(10, 10), {.control = true, .shift = true});
    const document::NodeId hole = program.document().selection().first();
    const auto cut = [&] {
      tools::selectOnly(program.document(), {hole, plate});
      return program.command(cmd::combine);
    };
    if (isCutFirst) ASSERT_TRUE(cut());
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point place : {at(-60, -40), at(0, 0), at(-30, -60)}) hand.click(place);
    const document::NodeId dimension = program.document().selection().first();
    if (!isCutFirst) ASSERT_TRUE(cut());
    ASSERT_TRUE(program.command(cmd::nodeTool));
    hand.click(at(0, 40));
    hand.drag(at(60, 40), at(100, 40));
    EXPECT_EQ(version.box(*version.find(program.document().selection().first())).centre().x,
              at(20, 0).x);
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "60");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, WhatIsSeenBesideTheMiddleOfAPlateIsMeasuredAndNotThat) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(120, 100)));
  const auto draw = [&](document::PathType type, const document::Recipe& recipe, Point corner) {
    ASSERT_TRUE(tools::create(
        program.view(), tools::shapeOf(type, recipe, Matrix::translation(corner.x, corner.y))));
  };
  const double aside = 3 * hand.pixel() / mm;
  const document::Recipe plate(document::RectangleRecipe{60 * mm, 40 * mm});
  const document::Recipe hole(document::EllipseRecipe{6 * mm, 6 * mm});
  const document::Recipe door(document::RectangleRecipe{12 * mm, 30 * mm});
  for (const bool isHole : {true, false}) {
    draw(document::PathType::rectangle, plate, {});
    isHole ? draw(document::PathType::ellipse, hole, at(27 + aside, 17))
           : draw(document::PathType::rectangle, door, at(30 + aside, 0));
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point place : {at(0, 0), hand.beside(at(30 + aside, 20), -2, 2), at(10, -20)})
      hand.click(place);
    const document::Version& version = program.document().version();
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(dimension))), 30 + aside, 0.01);
    ASSERT_TRUE(program.command(cmd::pickTool));
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ANarrowSlotIsMeasuredToItsSideAndNotToItsMiddle) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix top = program.view().drawingPlane();
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-170, -170), at(170, 170)));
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

TEST_F(Technical, WordsAreAsWideAsTheyAreAlsoWhenTheyHaveBecomeMore) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-5, -10), at(25, 10)));
  ASSERT_TRUE(program.command(cmd::textTool));
  hand.click({0, 0});
  test_input::type(program.view(), "Motor");
  hand.key(VK_ESCAPE);
  const document::NodeId words = last()->id;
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
  hand.click({before.right, 1 * mm});
  hand.key(VK_END);
  test_input::type(program.view(), " 230");
  hand.key(VK_ESCAPE);
  ASSERT_GT(box().width(), before.width() + 5 * mm);
  const document::Version& version = program.document().version();
  EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(dimension))),
              double(box().width()) / mm, 0.01);
}

TEST_F(Technical, PlatesAreMeasuredFromOneToTheOtherWhateverStandsInTheirCorners) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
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
    const WNodeHandle cabinet = add(at(0, 0), 15, 20), foot = add(at(72, -5), 8, 5);
    ASSERT_TRUE(program.command(inUse));
    const auto measure = [&](Point from, Point to) {
      EXPECT_TRUE(program.command(cmd::horizontalDimensionTool));
      for (const Point place : {from, to, at(95, -20)}) hand.click(plane.map(place));
      return program.document().selection().first();
    };
    const document::NodeId whole = measure(at(0, 0), at(140, 0)),
                           gap = measure(at(80, 0), at(110, 0));
    EXPECT_TRUE(LogDistortMove({program.document(), {cabinet, foot}}, plane.map(at(7, 0))));
    EXPECT_EQ(tools::wordsOf(version, *version.find(whole)), "140") << inUse;
    EXPECT_EQ(tools::wordsOf(version, *version.find(gap)), "30") << inUse;
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ADimensionPulledToAPartInPlaceOfAnotherHoldsOnItWithAllEnds) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const auto draw = [&](int width, int height) {
    geometry::Path gusset;
    gusset.moveTo({});
    gusset.lineTo(at(width, 0));
    gusset.lineTo(at(width, height));
    gusset.close();
    EXPECT_TRUE(tools::createCurve(program.view(), std::move(gusset)));
    return program.document().selection().first();
  };
  const document::NodeId old = draw(80, 60);
  const auto measure = [&](UINT tool, std::initializer_list<Point> places) {
    EXPECT_TRUE(program.command(tool));
    for (const Point place : places) hand.click(place);
    return program.document().selection().first();
  };
  const document::NodeId width =
      measure(cmd::horizontalDimensionTool, {at(0, 0), at(80, 0), at(40, -20)});
  const document::NodeId slope =
      measure(cmd::angularDimensionTool, {at(0, 0), at(60, 0), at(40, 30), at(30, 10)});
  ASSERT_TRUE(LogObjectDelete({program.document(), program.document().handles({old})}));
  const document::NodeId gusset = draw(90, 90);
  ASSERT_TRUE(program.command(cmd::nodeTool));
  for (const auto& [dimension, from, to] :
       {std::tuple(width, at(80, 0), at(90, 0)), {slope, at(40, 30), at(45, 45)}}) {
    tools::selectOnly(program.document(), {dimension});
    hand.drag(from, to);
  }
  ASSERT_TRUE(
      LogDistortMove({program.document(), program.document().handles({gusset})}, at(10, 5)));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(width)), "90");
  EXPECT_EQ(tools::wordsOf(version, *version.find(slope)), "45°");
}

TEST_F(Technical, ADimensionPulledToAnotherPartMeasuresThatAsIfItWereDrawnThere) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const auto add = [&](document::PathType type, const document::Recipe& recipe, Point corner) {
    const Matrix there = Matrix::translation(corner.x, corner.y);
    EXPECT_TRUE(tools::create(program.view(), tools::shapeOf(type, recipe, there)));
  };
  add(document::PathType::rectangle, document::Recipe(document::RectangleRecipe{80 * mm, 50 * mm}),
      {});
  add(document::PathType::ellipse, document::Recipe(document::EllipseRecipe{11 * mm, 11 * mm}),
      rounded(RealPoint{14.5, 14.5} * mm));
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-10, -40), at(90, 60)));
  // A hole across its middle, its distance from a side, and the height of the plate.
  for (const auto& [from, to, words] :
       {std::tuple(RealPoint{16.7, 15.6}, RealPoint{24.4, 23.3}, "11"),
        {RealPoint{0, 21}, RealPoint{20, 20}, "20"},
        {RealPoint{50, 0}, RealPoint{51.5, 50}, "50"}}) {
    ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
    for (const Point place : {at(0, -30), at(30, -20), at(15, -36)}) hand.click(place);
    const document::NodeId dimension = program.document().selection().first();
    ASSERT_TRUE(program.command(cmd::nodeTool));
    hand.drag(at(0, -30), rounded(from * mm));
    hand.drag(at(30, -20), rounded(to * mm));
    const document::Version& version = program.document().version();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), words);
    tools::selectOnly(program.document(), {dimension});
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, TheEndOfAShortDimensionIsPulledThatLiesUnderThePointer) {
  const int close = int(4 * hand.pixel());
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point place : {Point{}, Point{close, 0}, Point{0, 30 * mm}}) hand.click(place);
  const document::NodeId dimension = program.document().selection().first();
  const auto measures = [&] {
    return *tools::dimensionOf(*program.document().version().find(dimension));
  };
  const document::DimensionRecipe before = measures();
  ASSERT_TRUE(program.command(cmd::nodeTool));
  hand.drag(before.end, {20 * mm, 0});
  EXPECT_EQ(measures().start, before.start);
  EXPECT_GT(measures().end.x, 19 * mm);
}

TEST_F(Technical, TheFigureOfAFloatingDimensionMovesByTypedValues) {
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  hand.click({0, 0});
  hand.click({40 * mm, 0});
  hand.click({20 * mm, 30 * mm});
  const document::Version& version = program.document().version();
  const WNodeHandle dimension = program.document().TreeMgr()->FirstSelected();
  ASSERT_TRUE(tools::dimensionOf(*version.find(dimension.GetStaticID())));
  const Point before = tools::dimensionOf(*version.find(dimension.GetStaticID()))->text;
  const document::NodeId figure = tools::textObjectOf(version, dimension.GetStaticID());
  program.document().TreeMgr()->restore(document::Selection({figure}));
  ASSERT_TRUE(technical::floatingDimension(program.document()));
  const std::size_t steps = hand.steps();
  ASSERT_TRUE(technical::moveExactly(program.document(), {0, 10 * mm}, 0));
  EXPECT_EQ(hand.steps(), steps + 1);
  const auto* const after =
      tools::dimensionOf(*program.document().version().find(dimension.GetStaticID()));
  EXPECT_EQ(after->text, (Point{before.x, before.y + 10 * mm}));
  ASSERT_TRUE(program.command(cmd::pickTool));
  hand.key(VK_DOWN);
  EXPECT_LT(tools::dimensionOf(*program.document().version().find(dimension.GetStaticID()))->text.y,
            before.y + 10 * mm);
}

TEST_F(Technical, KnobsTurnOnTheirPlaneFromFrameToFrame) {
  WVGDoc& document = program.document();
  const document::Recipe disc(document::EllipseRecipe{40 * mm, 40 * mm});
  for (const auto& [name, turn] :
       {std::pair{"Isometric", 90}, {"Isometric", 180}, {"Dimetric from the left", 90}}) {
    SCOPED_TRACE(testing::Message() << name << turn);
    use(name);
    standing(document::PathType::ellipse, disc, {}, 10 * mm);
    const auto seenIn = [&](int frame) {
      const document::Version version = document.version().atFrame(frame);
      const document::Node& page = *version.find(version.data().activePage);
      geometry::Box seen;
      for (const document::Node* const each : version.drawn(page, version.paintedBox(page)))
        seen.include(geometry::Box(version.box(*each)));
      return seen.outer();
    };
    const Rect before = seenIn(1);
    document.SetActiveFrame(5);
    ASSERT_TRUE(program.command(cmd::insertKeyFrame));
    const document::MeasuringGround top(
        document.version().data().drawingProfile.planeOf(EDrawingPlane::xz));
    const Point centre = rounded(document.GetSelectionInfo().facts().box.centre());
    ASSERT_TRUE(technical::rotateExactly(document, top, toAngle(turn), centre, false, 0));
    for (const int frame : {2, 3, 4, 5}) {
      const Rect now = seenIn(frame);
      EXPECT_NEAR(now.width(), before.width(), 0.1 * mm) << frame;
      EXPECT_NEAR(now.height(), before.height(), 0.1 * mm) << frame;
    }
    ASSERT_TRUE(LogObjectDelete(document));
    document.SetActiveFrame(1);
  }
}

TEST_F(Technical, LeversStayOnTheirPivotFromFrameToFrame) {
  WVGDoc& document = program.document();
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(60, 60)));
  const document::Recipe lever(document::RectangleRecipe{40 * mm, 10 * mm});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, lever, {})));
  document.SetActiveFrame(5);
  ASSERT_TRUE(program.command(cmd::insertKeyFrame));
  document.SetDistortMode(EDistortMode::turn);
  hand.drag(at(20, 5), at(5, 5));
  const RealPoint pivot =
      tools::SelectionBox(program.view(), tools::SelectionBox::Use::measuring).current().centre();
  ASSERT_LT(length(pivot - at(5, 5)), 0.5 * mm);
  std::get<NumberField>(program.frame().fieldsOf(cmd::rotationAngle)[0]).change(90);
  const document::Version version = document.version().atFrame(3);
  const document::Node& page = *version.find(version.data().activePage);
  const auto seen = version.drawn(page, version.paintedBox(page));
  ASSERT_EQ(seen.size(), 1u);
  const RealPoint middle = Matrix::rotation(45, pivot).map(RealPoint(at(20, 5)));
  EXPECT_LT(length(version.box(*seen[0]).centre() - middle), 0.01 * mm);
}

TEST_F(Technical, DimensionsGoAlongWithAPartThatTurnsFromFrameToFrame) {
  WVGDoc& document = program.document();
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(60, 60)));
  const document::Recipe lever(document::RectangleRecipe{40 * mm, 10 * mm});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, lever, {})));
  const document::NodeId part = document.selection().first();
  ASSERT_EQ(measured(cmd::slantedDimensionTool, {}, {at(0, 0), at(40, 0), at(20, -10)}), "40");
  ASSERT_TRUE(program.command(cmd::pickTool));
  tools::selectOnly(document, {part});
  document.SetActiveFrame(5);
  ASSERT_TRUE(program.command(cmd::insertKeyFrame));
  ASSERT_TRUE(LogDistortRotate(document, toAngle(90), at(20, 5)));
  const document::Version version = document.version().atFrame(3);
  const document::Node& page = *version.find(version.data().activePage);
  // The line with the arrows.
  double longest = 0;
  for (const document::Node* const each : version.drawn(page, version.paintedBox(page)))
    if (each->path && each->path->points.size() == 2)
      longest = std::max(longest, length(each->transformation.mapVector(
                                      RealPoint(each->path->points[1]) - each->path->points[0])));
  EXPECT_NEAR(longest, 40 * mm, 0.1 * mm);
}

TEST_F(Technical, ADistanceIsTrueWhenItsPartsHaveFlownOneAfterTheOther) {
  WVGDoc& document = program.document();
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(110, 60)));
  const document::Recipe plate(document::RectangleRecipe{30 * mm, 20 * mm});
  std::vector<document::NodeId> parts;
  for (const Point place : {at(0, 0), at(50, 0)}) {
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate,
                                                     Matrix::translation(place.x, place.y))));
    parts.push_back(document.selection().first());
  }
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {}, {at(30, 0), at(50, 0), at(40, -10)}), "20");
  ASSERT_TRUE(program.command(cmd::pickTool));
  const auto fly = [&](document::NodeId part, int frame, int way) {
    document.SetActiveFrame(1);
    tools::selectOnly(document, {part});
    document.SetActiveFrame(frame);
    ASSERT_TRUE(program.command(cmd::insertKeyFrame));
    ASSERT_TRUE(LogDistortMove(document, {way * mm, 0}));
  };
  fly(parts[0], 5, -12);
  fly(parts[1], 8, 20);
  const document::Version version = document.version().atFrame(8);
  const document::Node& page = *version.find(version.data().activePage);
  std::vector<std::string> figures;
  for (const document::Node* const each : version.drawn(page, version.paintedBox(page)))
    if (document::isText(*each)) figures.push_back(each->details->story->text());
  EXPECT_EQ(figures, std::vector<std::string>{"52"});
}

TEST_F(Technical, APartThatFliesTogetherWithItsDimensionIsChangedAloneInItsKeyFrames) {
  WVGDoc& document = program.document();
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(60, 60)));
  const document::Recipe plate(document::RectangleRecipe{30 * mm, 20 * mm});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate, {})));
  const document::NodeId part = document.selection().first();
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {}, {at(0, 0), at(30, 0), at(15, -10)}), "30");
  const document::NodeId dimension = document.selection().first();
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(program.command(cmd::groupObjects));
  const document::NodeId group = document.selection().first();
  document.SetActiveFrame(5);
  ASSERT_TRUE(program.command(cmd::insertKeyFrame));
  ASSERT_TRUE(LogDistortStretch(document, 1.5, 1));
  document.SetActiveFrame(1);
  tools::selectOnly(document, {group});
  ASSERT_TRUE(LogDistortStretch(document, 2, 1));
  const document::Version& version = document.version();
  EXPECT_NEAR(version.box(*version.find(part)).width(), 60 * mm, 2);
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "60");
}

TEST_F(Technical, ConnectorsStayOnPartsThatTurnFromFrameToFrame) {
  WVGDoc& document = program.document();
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(60, 60)));
  for (const Point place : {at(0, 0), at(-40, -50)}) {
    const document::Recipe lever(document::RectangleRecipe{40 * mm, 10 * mm});
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, lever,
                                                     Matrix::translation(place.x, place.y))));
  }
  for (const UINT tool : {cmd::connectorTool, cmd::angledConnectorTool}) {
    ASSERT_TRUE(program.command(tool));
    hand.drag(at(40, 0), at(0, -40));
  }
  ASSERT_TRUE(program.command(cmd::pickTool));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  document.SetActiveFrame(5);
  ASSERT_TRUE(program.command(cmd::insertKeyFrame));
  ASSERT_TRUE(LogDistortRotate(document, toAngle(90), at(0, 0)));
  const document::Version version = document.version().atFrame(3);
  const document::Node& page = *version.find(version.data().activePage);
  std::vector<RealPoint> corners, ends;
  for (const document::Node* const each : version.drawn(page, version.paintedBox(page))) {
    const std::vector<Point>& points = each->path->points;
    if (each->path->types.back().isClosed()) {
      for (const Point corner : points)
        corners.push_back(each->transformation.map(RealPoint(corner)));
    } else {
      for (const Point end : {points.front(), points.back()})
        ends.push_back(each->transformation.map(RealPoint(end)));
    }
  }
  ASSERT_EQ(ends.size(), 4u);
  for (const RealPoint end : ends)
    EXPECT_TRUE(std::ranges::any_of(
        corners, [&](RealPoint corner) { return length(end - corner) < 0.01 * mm; }));
}

TEST_F(Technical, PlanesAreReadFromOutsideInEachProjection) {
  for (const technical::KnownProfile& known : technical::knownProfiles()) {
    const CDrawingProfile profile(known.profile);
    for (const EDrawingPlane each : slantingPlanes) {
      const Matrix plane = profile.matrixOf(each);
      const std::string where = known.profile.name + " " + std::to_string(int(each));
      EXPECT_GT(plane.determinant(), 0) << where << " not mirrored";
      EXPECT_GT(plane.a, 0) << where << " to the right";
      EXPECT_GT(plane.e, 0) << where << " upright";
    }
    // Towards the viewer, so that the faces between the other axes are seen.
    const RealPoint way = profile.wayToViewer();
    const bool isFromLeft = known.profile.name.find("left") != std::string::npos;
    const bool isFromBelow = known.profile.name.find("below") != std::string::npos;
    EXPECT_EQ(way.x > 0, isFromLeft) << known.profile.name;
    EXPECT_EQ(way.y > 0, isFromBelow) << known.profile.name;
  }
}

TEST_F(Technical, APartKeepsItsPlaneHoweverOftenItIsStretchedAndTurnedThere) {
  for (const char* name :
       {"Isometric", "Dimetric", "Trimetric", "Isometric from below", "Dimetric from the left"}) {
    use(name);
    for (const EDrawingPlane lies :
         {EDrawingPlane::flat, EDrawingPlane::xy, EDrawingPlane::zy, EDrawingPlane::xz}) {
      program.view().setActivePlane(lies);
      const document::MeasuringGround ground(
          program.document().version().data().drawingProfile.planeOf(lies));
      const document::Recipe plate(document::RectangleRecipe{60 * mm, 40 * mm});
      ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate,
                                                               ground.plane().GetMatrix())));
      const document::NodeId part = program.document().selection().first();
      if (lies != EDrawingPlane::flat)
        ASSERT_TRUE(program.command(lies == EDrawingPlane::xy ? cmd::planeXZ : cmd::planeXY));
      for (const int width : {80, 50, 70}) {
        program.settle();
        std::get<NumberField>(program.frame().fieldsOf(cmd::objectSize)[0]).change(width * mm);
        EXPECT_NEAR(ground.sizeOf(program.document().version(), {part}).x, width * mm, 5)
            << name << " on " << int(lies);
        ASSERT_TRUE(
            LogDistortProjectedRotate(program.document(), ground, 15 * angleUnitsPerDegree, {}));
      }
      program.view().setActivePlane(lies);
      ASSERT_TRUE(program.command(cmd::copy));
      const EDrawingPlane onto = lies == EDrawingPlane::xz ? EDrawingPlane::zy : EDrawingPlane::xz;
      program.view().setActivePlane(onto);
      ASSERT_TRUE(program.command(cmd::paste));
      program.settle();
      std::get<NumberField>(program.frame().fieldsOf(cmd::objectSize)[0]).change(65 * mm);
      const document::MeasuringGround there(
          program.document().version().data().drawingProfile.planeOf(onto));
      EXPECT_NEAR(
          there.sizeOf(program.document().version(), document::selectedNow(program.document())).x,
          65 * mm, 5)
          << name << " from " << int(lies);
      ASSERT_TRUE(LogObjectDelete(program.document()));
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      ASSERT_TRUE(LogObjectDelete(program.document()));
    }
  }
}

TEST_F(Technical, WhatMeasuresTheTopOfABodyStaysBesideItWhenThatIsTurnedOrMirrored) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  g_pVGApp->GetAppPrefs().SetCalloutBalloon(true);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-70, -70), at(70, 70)));
  const CDrawingProfile profile = document.version().data().drawingProfile;
  const Matrix ground = profile.matrixOf(EDrawingPlane::xz);
  const document::Recipe shape(document::RectangleRecipe{40 * mm, 20 * mm});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, shape, ground)));
  const document::NodeId foot = document.selection().first();
  const RealPoint up = profile.matrixOf(EDrawingPlane::xy).mapVector(RealPoint(at(0, 15)));
  ASSERT_TRUE(LogExtrude(
      document, Each<effects::Extrusion>::alike(
                    {.type = effects::Extrusion::Type::parallelFront, .point = rounded(up)})));
  const Matrix top = then(ground, Matrix::translation(up.x, up.y));
  struct Case {
    UINT tool;
    std::vector<Point> places;
    bool goesWithBody = true;
  };
  const Case cases[] = {
      {cmd::slantedDimensionTool, {at(0, 20), at(40, 20), at(20, 32)}},
      {cmd::angularDimensionTool, {at(0, 0), at(40, 0), at(0, 20), at(10, 10)}},
      // One leg ends in the air, as the words of a callout do.
      {cmd::angularDimensionTool, {at(0, 0), at(40, 0), at(-15, 30), at(10, 10)}, false},
      {cmd::calloutTool, {at(40, 20), at(50, 40), at(60, 40)}, false},
  };
  for (const Case& each : cases) {
    ASSERT_TRUE(program.command(cmd::planeXZ));
    ASSERT_TRUE(program.command(each.tool));
    for (const Point place : each.places) hand.click(top.map(place));
    ASSERT_TRUE(program.command(cmd::pickTool));
    const document::NodeId id = document.selection().first();
    const auto words = [&] {
      return tools::wordsOf(document.version(), *document.version().find(id));
    };
    const auto beside = [&] {
      const document::DimensionRecipe& now = *tools::dimensionOf(*document.version().find(id));
      return length(ground.inverted().mapVector(RealPoint(now.text) - now.start)) / mm;
    };
    const std::string said = words();
    const double was = beside();
    for (const bool isBodyAlone : {false, true}) {
      if (isBodyAlone && !each.goesWithBody) continue;
      for (const bool isTurned : {true, false}) {
        SCOPED_TRACE(testing::Message() << each.tool << said << isBodyAlone << isTurned);
        ASSERT_TRUE(program.command(cmd::selectAllObjects));
        if (isBodyAlone) tools::selectOnly(document, {foot});
        const document::MeasuringGround plane(profile.planeOf(EDrawingPlane::xz));
        ASSERT_TRUE(isTurned
                        ? technical::rotateExactly(document, plane, toAngle(90),
                                                   ground.map(at(-60, 0)), false, 0)
                        : technical::flipExactly(document, plane, true, document::centreOfBox, 0));
        EXPECT_EQ(words(), said);
        EXPECT_NEAR(beside(), was, 0.1);
        ASSERT_TRUE(program.command(cmd::undo));
      }
    }
  }
}

TEST_F(Technical, TwoPlatesArePulledByTheirFrameWhereTheyWereDrawnHoweverFarApartTheyLie) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-150, -150), at(150, 150)));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  using enum EDrawingPlane;
  for (const auto& [isOutline, drawnOn] : {std::pair(false, xz), {true, xz}, {true, flat}}) {
    const document::MeasuringGround ground(
        document.version().data().drawingProfile.planeOf(drawnOn));
    for (const Point other : {at(40, 40), at(60, 35)}) {
      SCOPED_TRACE(testing::Message() << isOutline << int(drawnOn) << other.y);
      std::vector<document::NodeId> plates;
      for (const Point corner : {Point(), other}) {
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
      const RealPoint side = frame.current().placeOf(tools::Handle::right),
                      handle = frame.shownAt(tools::Handle::right),
                      way = side - frame.placeOf(tools::Handle::left);
      hand.drag(rounded(handle), rounded(handle + way));
      for (const document::NodeId plate : plates) {
        const RealPoint size = ground.sizeOf(document.version(), {plate});
        EXPECT_NEAR(size.x, 40 * mm, hand.pixel());
        EXPECT_NEAR(size.y, 20 * mm, 10);
      }
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      ASSERT_TRUE(LogObjectDelete(document));
    }
  }
}

TEST_F(Technical, TheHeightOfABodyGoesAlongWhenThatIsTurnedByHalfATurn) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-70, -70), at(70, 70)));
  const CDrawingProfile profile = document.version().data().drawingProfile;
  const Matrix ground = profile.matrixOf(EDrawingPlane::xz),
               front = profile.matrixOf(EDrawingPlane::xy);
  const document::Recipe shape(document::RectangleRecipe{30 * mm, 20 * mm});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, shape, ground)));
  const document::NodeId foot = document.selection().first();
  const Point up = front.map(at(0, 15));
  ASSERT_TRUE(
      LogExtrude(document, Each<effects::Extrusion>::alike(
                               {.type = effects::Extrusion::Type::parallelFront, .point = up})));
  EXPECT_EQ(measured(cmd::slantedDimensionTool, front, {at(0, 0), at(0, 15), at(-12, 7)}), "15");
  const document::NodeId id = document.selection().first();
  const auto beside = [&] {
    const document::DimensionRecipe& now = *tools::dimensionOf(*document.version().find(id));
    return RealPoint(now.text) - now.start;
  };
  const RealPoint was = beside();
  tools::selectOnly(document, {foot});
  ASSERT_TRUE(technical::rotateExactly(document, profile.planeOf(EDrawingPlane::xz), toAngle(180),
                                       ground.map(at(-60, 0)), false, 0));
  // Its ends have gone the same way but for rounding.
  EXPECT_LT(length(beside() - was), 10);
}

TEST_F(Technical, ABlockThatWasTurnedAndTurnedBackIsAsDeepAtItsFootAsItIsMade) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-70, -70), at(70, 70)));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const WNodeHandle block =
      standing(document::PathType::rectangle,
               document::Recipe(document::RectangleRecipe{35 * mm, 40 * mm}), {}, 60 * mm);
  const Matrix ground =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  ASSERT_EQ(measured(cmd::slantedDimensionTool, ground, {at(35, 0), at(35, 40), at(50, 20)}), "40");
  const document::NodeId depth = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::pickTool));
  tools::selectOnly(program.document(), {block.GetStaticID()});
  program.settle();
  // One end lies hidden behind the block in between.
  for (const double angle : {90, 0})
    std::get<NumberField>(program.frame().fieldsOf(cmd::rotationAngle)[0]).change(angle);
  std::get<NumberField>(program.frame().fieldsOf(cmd::objectSize)[1]).change(50 * mm);
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(depth)), "50");
}

TEST_F(Technical, ABlockBesideThePaperStaysWholeWhenItsDimensionOrItsSidesReachThat) {
  const document::Version& version = program.document().version();
  const Rect paper = version.find(version.data().activePage)->details->page->area();
  const std::int32_t left = paper.left - 60 * mm, right = left + 20 * mm;
  const auto drawPlate = [&] {
    const document::Recipe plate(document::RectangleRecipe{20 * mm, 20 * mm});
    (void)filled(document::PathType::rectangle, plate, Matrix::translation(left, 0));
  };
  const auto seen = [&] {
    const document::Node& page = *version.find(version.data().activePage);
    return version.drawn(page, paper.grown(100 * mm)).size();
  };
  drawPlate();
  pullUp(at(5, 8));
  program.view().ZoomMgr()->ZoomToRect({left, 40 * mm, paper.right, 0});
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {{right, 0}, {right, 20 * mm}, {right + 70 * mm, 10 * mm}}),
            "20");
  const std::size_t onFirst = seen();
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  EXPECT_EQ(seen(), 0u);

  drawPlate();
  pullUp(at(50, 8));
  ASSERT_TRUE(program.command(cmd::previousPage));
  EXPECT_EQ(seen(), onFirst);
}

TEST_F(Technical, AnEdgeKeepsItsMeasuredHeightWhenItsBlockIsWeldedToAnotherOneAndMoved) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const CDrawingProfile& profile = program.document().version().data().drawingProfile;
  const document::Recipe shape(document::RectangleRecipe{40 * mm, 30 * mm});
  const WNodeHandle first = standing(document::PathType::rectangle, shape, at(0, 0), 20 * mm);
  const WNodeHandle second = standing(document::PathType::rectangle, shape, at(25, -10), 20 * mm);
  const Point foot = profile.matrixOf(EDrawingPlane::xz).map(at(65, -10));
  const Matrix edge =
      then(profile.matrixOf(EDrawingPlane::xy), Matrix::translation(foot.x, foot.y));
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::slantedDimensionTool, edge, {at(0, 0), at(0, 20), at(10, 10)}), "20");
  const document::NodeId height = program.document().selection().first();
  IDrawShapingData data{.kind = IDrawShapingData::Kind::weld};
  ASSERT_TRUE(LogWeld({program.document(), {first, second}}, data));
  ASSERT_TRUE(LogDistortMove({program.document(), {data.result}}, at(10, 5)));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(height)), "20");
}

TEST_F(Technical, ACalloutStaysOnTheFootOfABodyThatLosesWhatABlockOnItHides) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Recipe base(document::RectangleRecipe{160 * mm, 100 * mm}),
      block(document::RectangleRecipe{20 * mm, 30 * mm});
  const Matrix front =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const WNodeHandle lower = standing(document::PathType::rectangle, base, {}, 20 * mm);
  ASSERT_TRUE(program.command(cmd::calloutTool));
  for (const Point place : {at(30, 0), at(40, -20), at(50, -20)}) hand.click(front.map(place));
  test_input::type(program.view(), "Base");
  ASSERT_TRUE(program.command(cmd::pickTool));
  const document::NodeId callout = program.document().selection().first();
  const WNodeHandle upper = standing(document::PathType::rectangle, block, at(60, 40), 30 * mm);
  const auto tip = [&] {
    return tools::dimensionOf(*program.document().version().find(callout))->start;
  };
  const Point before = tip();
  IDrawShapingData data{.kind = IDrawShapingData::Kind::trimHidden};
  ASSERT_TRUE(LogWeld({program.document(), {lower, upper}}, data));
  EXPECT_EQ(tip(), before);
}

TEST_F(Technical, ACalloutStaysAsFarAlongTheEdgeOfAPinThatIsMirrored) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(80, 80)));
  const CDrawingProfile profile = document.version().data().drawingProfile;
  const document::Recipe round(document::EllipseRecipe{8 * mm, 8 * mm});
  const document::NodeId pin =
      filled(document::PathType::ellipse, round, profile.matrixOf(EDrawingPlane::zy)).GetStaticID();
  const auto shapeNow = [&]() -> const document::Node& { return *document.version().find(pin); };
  const RealPoint along = profile.matrixOf(EDrawingPlane::xy).mapVector(RealPoint(at(30, 0)));
  const effects::Extrusion record{.type = effects::Extrusion::Type::parallelBack,
                                  .point = rounded(along)};
  ASSERT_TRUE(LogExtrude(document, Each<effects::Extrusion>::alike(record)));
  std::optional<RealPoint> foot;
  for (const document::NodeId part :
       document::partsOf(document.version(), bodyOf(document.version(), shapeNow())->id))
    for (const geometry::Segment& side : document::sidesOf(*document.version().find(part)))
      if (side.isLine) foot = dot(side.end - side.start, along) > 0 ? side.start : side.end;
  ASSERT_TRUE(foot);
  // A pixel beside the pin.
  const RealPoint out = *foot - document.version().box(shapeNow()).centre();
  const RealPoint beside = *foot + out * (hand.pixel() / length(out));
  for (const double part : {0.2, 0.5, 0.8}) {
    ASSERT_TRUE(program.command(cmd::calloutTool));
    for (const Point place : {rounded(beside + along * part), at(50, 60), at(60, 60)})
      hand.click(place);
    test_input::type(program.view(), "14");
    ASSERT_TRUE(program.command(cmd::pickTool));
    const document::NodeId callout = document.selection().first();
    const Matrix before = shapeNow().transformation;
    for (const UINT flip : {cmd::mirrorLeftToRight, cmd::mirrorTopToBottom}) {
      tools::selectOnly(document, {pin});
      ASSERT_TRUE(program.command(flip));
      const RealPoint tip(tools::dimensionOf(*document.version().find(callout))->start);
      const Matrix change = then(before.inverted(), shapeNow().transformation);
      EXPECT_LT(length(tip - (change.map(*foot) + along * part)), mm) << part << flip;
      ASSERT_TRUE(program.command(cmd::undo));
    }
  }
}

TEST_F(Technical, ACalloutBesideAFigureHoldsOnThePlateThatIsClickedThere) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(80, 80)));
  const document::Recipe recipe(document::RectangleRecipe{60 * mm, 40 * mm});
  const WNodeHandle plate = filled(document::PathType::rectangle, recipe, {});
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {}, {{}, at(60, 0), at(30, 15)}), "60");
  const Rect figure = document.version().box(*last());
  ASSERT_TRUE(program.command(cmd::calloutTool));
  for (const Point place : {hand.beside({figure.right, figure.top}, 5, 5), at(50, 60), at(60, 60)})
    hand.click(place);
  test_input::type(program.view(), "Plate");
  ASSERT_TRUE(program.command(cmd::pickTool));
  const document::NodeId callout = document.selection().first();
  const auto tip = [&] {
    return RealPoint(tools::dimensionOf(*document.version().find(callout))->start);
  };
  const RealPoint before = tip();
  ASSERT_TRUE(LogDistortRotate({document, {plate}}, toAngle(90), {}));
  EXPECT_LT(length(tip() - Matrix::rotation(90).map(before)), 5);
}

TEST_F(Technical, APlateThatWasTurnedOnItsPlaneAndStretchedThereKeepsItsFigures) {
  use("Isometric");
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix top = program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  const document::Recipe recipe(document::RectangleRecipe{40 * mm, 20 * mm});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, recipe, top)));
  const WNodeHandle plate = program.document().TreeMgr()->FirstSelected();
  std::vector<document::NodeId> dimensions;
  for (const Point corner : {at(40, 0), at(0, 20)}) {
    (void)measured(cmd::slantedDimensionTool, top, {{0, 0}, corner, at(-10, -10)});
    dimensions.push_back(program.document().selection().first());
  }
  ASSERT_TRUE(program.command(cmd::pickTool));
  program.document().TreeMgr()->ClearSel();
  program.document().TreeMgr()->SelectNode(plate);
  program.settle();
  std::get<NumberField>(program.frame().fieldsOf(cmd::rotationAngle)[0]).change(45);
  program.settle();
  std::get<NumberField>(program.frame().fieldsOf(cmd::objectSize)[0]).change(71 * mm);
  program.settle();
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimensions[0])), "55.14");
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimensions[1])), "27.57");
}

/// As when a symbol becomes wider in its library, and one of its places is turned.
TEST_F(Technical, AGapIsTrueWhenThePartsAtItsEndsGrowOneAcrossAndTheOtherOneUp) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const Matrix front =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const document::Recipe recipe(document::RectangleRecipe{20 * mm, 20 * mm});
  for (const int step : {0, 15}) {
    const WNodeHandle one = filled(document::PathType::rectangle, recipe, front);
    const WNodeHandle other = filled(document::PathType::rectangle, recipe,
                                     then(Matrix::translation(50 * mm, step * mm), front));
    EXPECT_EQ(
        measured(cmd::horizontalDimensionTool, front, {at(20, 20), at(50, 20 + step), at(35, 45)}),
        "30");
    const document::NodeId gap = program.document().selection().first();
    const Point up = rounded(front.mapVector(RealPoint(at(0, 10)))),
                across = rounded(front.mapVector(RealPoint(at(-10, 0))));
    ASSERT_TRUE(Unlogged::edit(program.document(), [&](document::Draft& draft) {
      draft.shift(one.GetStaticID(), up.x, up.y);
      draft.shift(other.GetStaticID(), across.x, across.y);
      return Result();
    }));
    const document::Version& version = program.document().version();
    EXPECT_EQ(tools::wordsOf(version, *version.find(gap)), "20") << step;
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}
