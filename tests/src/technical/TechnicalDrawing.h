// Somebody who draws, measures and extrudes in projection, as a technical illustrator does.
#pragma once

#include <gtest/gtest.h>

#include <array>
#include <numbers>

#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "effects/extrusion/Extrusion.h"
#include "fills/Fill.h"
#include "geometry/Arcs.h"
#include "harness/User.h"
#include "module/frame/CMainFrame.h"
#include "module/technical/Profiles.h"
#include "names/commands.h"
#include "src/states/Hand.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "tools/dimension/Dimension.h"

class Technical : public testing::Test {
 protected:
  static constexpr std::int32_t mm = unitsPerMillimetre;

  const document::Node* last() const { return hand.objects().back(); }
  void use(const char* name) {
    const auto& known = technical::knownProfiles();
    const auto profile = std::ranges::find_if(
        known, [&](const technical::KnownProfile& each) { return each.profile.name == name; });
    ASSERT_NE(profile, known.end());
    ASSERT_TRUE(technical::useProfile(program.document(), profile->profile));
  }
  void lookWithoutGrid(Point from, Point to) {
    program.document().GetDocPrefs()->SetSnapToGrid(false);
    program.view().ZoomMgr()->ZoomToRect(Rect::between(from, to));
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

  /// A block on the ground, or so high above it, drawn by its foot.
  document::NodeId block(Point corner, int height, Point size, int thickness) {
    const CDrawingProfile& profile = program.document().version().data().drawingProfile;
    const auto up = [&](int way) {
      return profile.matrixOf(EDrawingPlane::xy).mapVector(RealPoint{0, double(way * mm)});
    };
    const Matrix place = then(
        Matrix::translation(corner.x, corner.y),
        then(profile.matrixOf(EDrawingPlane::xz), Matrix::translation(up(height).x, up(height).y)));
    const document::Recipe foot(document::RectangleRecipe{size.x, size.y});
    const WNodeHandle made = filled(document::PathType::rectangle, foot, place);
    pullUp(rounded(up(thickness)));
    return made.GetStaticID();
  }

  /// Of millimetres to the right, to the back and up.
  Point inSpace(double right, double back, double up) {
    const auto [x, y, z] = program.document().version().data().drawingProfile.axes();
    return rounded((x * right - z * back + y * up) * mm);
  }
  /// The file of a 3D model, 60 × 40 × 10 mm. What is drawn of it is there when the hand clicks.
  std::string modelOfBlock() {
    program.app().GetAppPrefs().SetMultiThreading(false);
    constexpr int faces[3][4][3] = {{{0, 0, 0}, {60, 0, 0}, {60, 0, 10}, {0, 0, 10}},
                                    {{60, 0, 0}, {60, 40, 0}, {60, 40, 10}, {60, 0, 10}},
                                    {{0, 0, 10}, {60, 0, 10}, {60, 40, 10}, {0, 40, 10}}};
    std::string dxf = "0\nSECTION\n2\nENTITIES\n";
    for (const auto& face : faces) {
      dxf += "0\n3DFACE\n8\n0\n";
      for (int corner = 0; corner < 4; ++corner) {
        for (int axis = 0; axis < 3; ++axis) {
          dxf += std::to_string(10 + 10 * axis + corner) + "\n" +
                 std::to_string(face[corner][axis]) + "\n";
        }
      }
    }
    std::string path = program.home() / "block.dxf";
    EXPECT_TRUE(replaceFile(path, dxf + "0\nENDSEC\n0\nEOF\n"));
    return path;
  }
  /// Something flat, of which the lower left corner lies there.
  void drawFace(UINT plane, std::array<double, 3> corner, Point size) {
    ASSERT_TRUE(program.command(plane));
    const Point there = inSpace(corner[0], corner[1], corner[2]);
    (void)filled(document::PathType::rectangle,
                 document::Recipe(document::RectangleRecipe{size.x, size.y}),
                 then(program.view().drawingPlane(), Matrix::translation(there.x, there.y)));
  }
  /// A block by its front, of which the lower left corner lies there.
  document::NodeId blockByFront(std::array<double, 3> corner, Point size, double depth) {
    const Point there = inSpace(corner[0], corner[1], corner[2]);
    const Matrix front =
        program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
    const document::Recipe side(document::RectangleRecipe{size.x, size.y});
    const WNodeHandle made = filled(document::PathType::rectangle, side,
                                    then(front, Matrix::translation(there.x, there.y)));
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                  .point = inSpace(0, depth, 0)};
    EXPECT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
    return made.GetStaticID();
  }
  /// Round, on the ground or above it, drawn by its foot about this middle.
  void column(std::array<double, 3> middle, int radius, int height) {
    const Point corner = inSpace(middle[0] - radius, middle[1] - radius, middle[2]);
    (void)filled(
        document::PathType::ellipse,
        document::Recipe(document::EllipseRecipe{2 * radius * mm, 2 * radius * mm}),
        then(program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xz),
             Matrix::translation(corner.x, corner.y)));
    pullUp(inSpace(0, 0, height));
  }
  /// A hole, or the end of a shaft, about a place that is seen there.
  void disc(EDrawingPlane plane, Point middle, int radius) {
    const document::EllipseRecipe circle{2 * radius * mm, 2 * radius * mm};
    drawAbout(plane, middle, radius, document::PathType::ellipse, document::Recipe(circle));
  }
  /// So far out it has its six corners.
  void nut(EDrawingPlane plane, Point middle, int radius) {
    const document::PolygonRecipe hexagon{2 * radius * mm, 2 * radius * mm, 6};
    drawAbout(plane, middle, radius, document::PathType::polygon, document::Recipe(hexagon));
  }
  /// With its bore, and so long.
  void boredNut(EDrawingPlane plane, int radius, int bore, Point way) {
    nut(plane, {}, radius);
    const document::NodeId outline = program.document().selection().first();
    disc(plane, {}, bore);
    tools::selectOnly(program.document(), {outline, program.document().selection().first()});
    program.settle();
    ASSERT_TRUE(program.command(cmd::combine));
    pullUp(way);
  }
  void drawAbout(EDrawingPlane plane, Point middle, int radius, document::PathType type,
                 const document::Recipe& recipe) {
    const Matrix place = program.document().version().data().drawingProfile.matrixOf(plane);
    const RealPoint corner = middle - place.mapVector(RealPoint(radius * mm, radius * mm));
    (void)filled(type, recipe, then(place, Matrix::translation(corner.x, corner.y)));
  }
  /// Round about the axis that leads out of a place of the front, from so far before that on.
  document::NodeId pieceOfShaft(int out, int radius, int length, Point axis = {}) {
    const document::Recipe disc(document::EllipseRecipe{2 * radius * mm, 2 * radius * mm});
    const Point corner = inSpace(axis.x / mm - radius, -out, axis.y / mm - radius);
    const Matrix front =
        program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
    const WNodeHandle made = filled(document::PathType::ellipse, disc,
                                    then(front, Matrix::translation(corner.x, corner.y)));
    pullUp(inSpace(0, -length, 0));
    return made.GetStaticID();
  }
  /// The rear half of a tube about the axis that leads to the right, from its left end on.
  void halfTube(int left, int right, int outer, int inner) {
    const Point end = inSpace(left, 0, 0);
    const Matrix side =
        then(program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::zy),
             Matrix::translation(end.x, end.y));
    std::vector<geometry::Segment> arcs;
    geometry::appendArc(arcs, at(0, -outer), {}, std::numbers::pi);
    geometry::appendArc(arcs, at(0, inner), {}, -std::numbers::pi);
    geometry::Path outline;
    outline.moveTo(rounded(side.map(arcs.front().start)));
    for (const geometry::Segment& arc : arcs) {
      const Point start = rounded(side.map(arc.start));
      if (outline.points.back() != start) outline.lineTo(start);
      geometry::appendSegment(outline, arc.mapped(side));
    }
    outline.close();
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(outline)));
    ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::white()))));
    pullUp(inSpace(right - left, 0, 0));
  }
  /// A pipe, or a flange on one.
  document::NodeId drawLine(std::initializer_list<Point> places) {
    geometry::Path line;
    for (const Point place : places) line.isEmpty() ? line.moveTo(place) : line.lineTo(place);
    EXPECT_TRUE(tools::createCurve(program.view(), std::move(line)));
    return program.document().selection().first();
  }
  /// With free lines, from corner to corner on the page.
  void drawByCorners(std::initializer_list<Point> corners) {
    geometry::Path outline;
    for (const Point corner : corners)
      outline.isEmpty() ? outline.moveTo(corner) : outline.lineTo(corner);
    outline.close();
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(outline)));
    ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::white()))));
  }
  /// Draws a body by its outline on the front plane.
  void drawByFront(std::initializer_list<Point> outline, double depth) {
    geometry::Path front;
    for (const Point corner : outline)
      front.isEmpty() ? front.moveTo(corner) : front.lineTo(corner);
    front.close();
    front.transform(program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy));
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(front)));
    ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::white()))));
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                  .point = inSpace(0, depth, 0)};
    ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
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
    return figureOf(program.document().selection().first());
  }
  /// What a dimension says.
  std::string figureOf(document::NodeId dimension) const {
    const document::Version& version = program.document().version();
    return tools::wordsOf(version, *version.find(dimension));
  }

  mutable RunningProgram program;
  Hand hand{program};
  User user{program.frame()};
};
