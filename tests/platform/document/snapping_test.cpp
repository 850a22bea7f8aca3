// What the pointer finds around it in a drawing.
#include <gmock/gmock.h>

#include "document/DocumentData.h"
#include "document/FacingPages.h"
#include "document/Recipe.h"
#include "document/TUSR.h"
#include "document/TextShapes.h"
#include "document/operations/Containers.h"
#include "document/operations/Layers.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "document/snapping/ObjectPoints.h"
#include "document/snapping/SnapFinder.h"
#include "fills/Fill.h"
#include "geometry/Shapes.h"
#include "harness/Unlogged.h"
#include "platform/document/Drawing.h"
#include "platform/geometry/shapes.h"

using document::Node;
using document::NodeId;
using document::PathType;
using document::SnapKind;
using document::SnapPoint;
using document::SnapQuery;
using document::Surroundings;

namespace {

// The farthest that the plain Snapping tests look, in document units. snap() writes it over any
// reach in the query, so setting one in a test has no effect.
constexpr double reach = 1000;

// Each test gets a new fixture and so an empty drawing. The tests draw objects, then ask snap() or
// found() what a pointer at some place would catch.
class Snapping : public testing::Test {
 protected:
  // The path is taken in page coordinates, as the node gets no transformation. It is passed by
  // value, so a test can go on changing its own path and draw it again.
  NodeId draw(geometry::Path path, PathType type = PathType::curve) {
    Node node;
    node.pathType = type;
    node.path = std::make_shared<const geometry::Path>(std::move(path));
    return drawing::add(document, {node}).front();
  }
  template <class Recipe>
  NodeId draw(Recipe recipe, PathType type, const Matrix& matrix) {
    // The recipe is kept in the details beside the outline made from it, and the matrix goes into
    // the transformation instead of the path. The object therefore still tells its exact shape and
    // its own plane.
    Node node;
    node.pathType = type;
    node.transformation = matrix;
    auto details = std::make_shared<document::Details>();
    details->recipe = std::make_shared<const document::Recipe>(recipe);
    node.path = std::make_shared<const geometry::Path>(outlineOf(*details->recipe));
    node.details = std::move(details);
    return drawing::add(document, {node}).front();
  }

  std::optional<SnapPoint> snap(SnapQuery query) {
    query.reach = reach;
    // Collects the points around the pointer on the active page and lets the choice weigh them one
    // by one. The best is copied into the result because it belongs to the choice, which ends with
    // this function.
    const document::Version version = document.latest();
    const Surroundings around(version, *version.find(version.data().activePage), query);
    document::SnapChoice choice(query.pointer, reach, 10);
    for (const SnapPoint& point : around.points()) choice.consider(point);
    return choice.best() ? std::optional(*choice.best()) : std::nullopt;
  }
  /// Kind and place of what is found, the place in whole units.
  std::pair<SnapKind, Point> found(SnapQuery query) {
    // Kind 255 with an empty point stands for nothing found, so a miss shows up as a failed
    // comparison and not as a read of an empty optional.
    const auto point = snap(std::move(query));
    return point ? std::pair(point->kind, rounded(point->place))
                 : std::pair(SnapKind(255), Point());
  }

  ZAdadTransDoc document;
};

using Found = std::pair<SnapKind, Point>;

TEST_F(Snapping, PointsComeBeforeLinesAndNothingIsFoundAfar) {
  draw(shapes::rectangle(0, 0, 20000, 10000));
  // The two sides run 300 from the pointer and the corner is 424 away, yet the corner wins.
  // Likewise the midpoint below is taken from 224 away although the side passes at 100.
  EXPECT_EQ(found({.pointer = {300, -300}}), Found(SnapKind::node, {0, 0}));
  EXPECT_EQ(found({.pointer = {4000, 100}}), Found(SnapKind::edge, {4000, 0}));
  EXPECT_EQ(found({.pointer = {10200, -100}}), Found(SnapKind::midpoint, {10000, 0}));
  EXPECT_EQ(found({.pointer = {10100, 5100}}), Found(SnapKind::centre, {10000, 5000}));
  EXPECT_EQ(found({.pointer = {50, 250}, .anchor = RealPoint{-9000, 300}}),
            Found(SnapKind::node, {0, 0}))
      << "though the way meets the side at right angles beside it";
  // Here the nearest side is 3000 away, far out of reach. The next pointer is 900 from the bottom
  // side and finds nothing either, so a line has to be closer than the reach of 1000 to count.
  EXPECT_FALSE(snap({.pointer = {5000, 3000}}));
  EXPECT_FALSE(snap({.pointer = {4000, 900}}));
  // The middle of the left side is just 300 away, but midpoints and edges are not among the kinds
  // asked for.
  EXPECT_FALSE(snap({.pointer = {300, 5000}, .kinds = {SnapKind::node, SnapKind::centre}}));

  // The directions of a corner are given as places: the far ends of the two sides that meet at
  // (20000, 0).
  const auto corner = snap({.pointer = {20100, 0}});
  EXPECT_THAT(corner->directions,
              testing::UnorderedElementsAre(RealPoint{0, 0}, RealPoint{20000, 10000}));
}

// The line runs 8 below the top side and crosses the right one at (20000, 9992). That crossing is
// 97 from the first pointer and the corner 104, so mere distance would choose the crossing.
TEST_F(Snapping, ACornerIsMeantAndNotACrossingThatNobodyCanTellFromIt) {
  draw(shapes::rectangle(0, 0, 20000, 10000));
  geometry::Path level;
  level.moveTo({-90000, 9992});
  level.lineTo({90000, 9992});
  draw(level);
  EXPECT_EQ(found({.pointer = {20030, 9900}}), Found(SnapKind::node, {20000, 10000}));
  EXPECT_EQ(found({.pointer = {30, 9900}}), Found(SnapKind::node, {0, 10000}));
}

// The two lines run from -1 to 1 and from 1 to -1 over a length of 400000, never more than 2
// apart. They do cross at (200000, 0), within reach of the pointer, but such a crossing must not
// be offered.
TEST_F(Snapping, EdgesThatLieOnOneAnotherCrossNowhere) {
  // As those of an extruded shape and its body are rounded on a slanting plane.
  for (const int end : {1, -1}) {
    geometry::Path edge;
    edge.moveTo({0, -end});
    edge.lineTo({400'000, end});
    draw(edge);
  }
  EXPECT_FALSE(snap({.pointer = {199'500, 100}, .kinds = {SnapKind::crossing}}));
}

// The corners at (20000, 10000) and (20001, 10001) belong to two objects. The first pointer is
// nearer to one and the second to the other, so choosing by distance alone would make the object
// flip as the pointer passes.
TEST_F(Snapping, OfCornersThatMeetTheSameIsMeantFromEverySide) {
  draw(shapes::rectangle(0, 0, 20000, 10000));
  // As places are rounded on a slanting plane.
  draw(shapes::rectangle(20001, 0, 40000, 10001));
  const auto before = snap({.pointer = {19900, 9900}}), past = snap({.pointer = {20100, 10100}});
  ASSERT_TRUE(before && past);
  EXPECT_EQ(before->object, past->object);
}

// Both rectangles have their corners at the same places, so distance cannot decide. The object
// found has to be the later one, which is not locked.
TEST_F(Snapping, WhatIsDrawnOverALockedTemplateIsMeantAndNotThat) {
  const NodeId locked = draw(shapes::rectangle(0, 0, 20000, 10000));
  const NodeId part = draw(shapes::rectangle(0, 0, 20000, 10000));
  ASSERT_TRUE(LogObjectLock({document, {document.handle(locked)}}));
  EXPECT_EQ(snap({.pointer = {100, 100}})->object, part);
}

TEST_F(Snapping, NothingIsFoundBesideABentConnector) {
  geometry::Path line;
  // The first place starts the line and the others extend it, giving three legs that are open to
  // the right. The pointer is then put in the middle of the box around them, 10000 from the
  // nearest leg.
  for (const Point place : {Point{20000, 0}, Point{0, 0}, Point{0, 30000}, Point{20000, 30000}})
    line.points.empty() ? line.moveTo(place) : line.lineTo(place);
  draw(line, PathType::connector);
  EXPECT_FALSE(snap({.pointer = {10000, 15000}}));
}

TEST_F(Snapping, WhatAContainerCutsOffIsNotFound) {
  // The corner at (90000, 10000) lies outside the frame, which ends at 50000. It is found first as
  // a check that it can be, and no longer once the container cuts it off. The corner at (0, 0)
  // lies inside and stays.
  const NodeId drawing = draw(shapes::rectangle(0, 0, 90'000, 10'000));
  const NodeId frame = draw(shapes::rectangle(-10'000, -10'000, 50'000, 50'000));
  const Found corner(SnapKind::node, {90'000, 10'000});
  EXPECT_EQ(found({.pointer = {90'100, 10'100}}), corner);
  ASSERT_TRUE(
      LogInsetraPlaceInside({document, {document.handle(drawing)}}, document.handle(frame), false));
  EXPECT_FALSE(snap({.pointer = {90'100, 10'100}}));
  EXPECT_EQ(found({.pointer = {100, 100}}), Found(SnapKind::node, {0, 0}));
}

// On a circle of radius 50000 the line at height 30000 meets the rim at 40000, as 30, 40 and 50
// form a right triangle. The tolerances leave room for the circle being a plain path here.
TEST_F(Snapping, EdgesCrossAndAreTouchedFromTheAnchor) {
  const NodeId circle = draw(shapes::circle({0, 0}, 50000));
  geometry::Path line;
  line.moveTo({-90000, 30000});
  line.lineTo({90000, 30000});
  const NodeId level = draw(line);
  const auto crossing = snap({.pointer = {40200, 30100}, .kinds = {SnapKind::crossing}});
  ASSERT_TRUE(crossing);
  EXPECT_LT(length(crossing->place - RealPoint{40000, 30000}), 20);
  // With the line not counted, the circle has nothing left to cross, so the crossing goes as well.
  EXPECT_FALSE(snap({.pointer = {40200, 30100},
                     .kinds = {SnapKind::crossing},
                     .counts = [&](const Node& node) { return node.id != level; }}));

  // The lines from (130, 0) touch a circle of radius 50 where its cosine is 5/13.
  const auto touch = snap(
      {.pointer = {19300, 46200}, .kinds = {SnapKind::tangent}, .anchor = RealPoint{130000, 0}});
  ASSERT_TRUE(touch);
  EXPECT_NEAR(touch->place.x, 50000 * 5 / 13.0, 30);
  EXPECT_NEAR(touch->place.y, 50000 * 12 / 13.0, 30);
  EXPECT_EQ(touch->object, circle);
  // The foot of the perpendicular lies straight above the anchor, at (70000, 30000). On the plane
  // of the next case going up by 1 also leads left by 0.5, so a rise of 50000 shifts the foot by
  // 25000 to 45000.
  EXPECT_EQ(found({.pointer = {70100, 30200},
                   .kinds = {SnapKind::perpendicular},
                   .anchor = RealPoint{70000, -20000}}),
            Found(SnapKind::perpendicular, {70000, 30000}));
  // On a projected plane angles are right that look otherwise on the page.
  EXPECT_EQ(found({.pointer = {45100, 30200},
                   .kinds = {SnapKind::perpendicular},
                   .anchor = RealPoint{70000, -20000},
                   .plane = {1, -0.5, 0, 0, 1, 0}}),
            Found(SnapKind::perpendicular, {45000, 30000}));
}

TEST_F(Snapping, CirclesHaveQuadrantsHoweverTheyAreTurned) {
  const document::EllipseRecipe whole{20000, 20000, 0, 0, false};
  const NodeId circle = draw(whole, PathType::ellipse, Matrix::rotation(30));
  const Node& node = *document.version().find(circle);
  // The circle is turned about the origin and not about itself, so its middle has to be mapped to
  // know where it went.
  const RealPoint centre = node.transformation.map(RealPoint{10000, 10000});
  // The quadrant is sought straight above the centre on the page, although the circle's own axes
  // are turned by 30 degrees. Its index must lead back to exactly the same place.
  const auto top = snap({.pointer = centre + RealPoint{50, 10100}});
  ASSERT_TRUE(top);
  EXPECT_EQ(top->kind, SnapKind::quadrant);
  EXPECT_LT(length(top->place - (centre + RealPoint{0, 10000})), 1);
  EXPECT_EQ(objectPoint(document.version(), node, top->index), top->place);
  // Lengths of belts depend on where exactly they touch it.
  const RealPoint touching = centre + RealPoint{10000 * 5 / 13.0, 10000 * 12 / 13.0};
  // The anchor is 26000 from the centre and the radius is 10000, so the cosine at the touching
  // point is 10000 / 26000, or 5 / 13. The tolerance is 1 here and not 30 as for the circle drawn
  // from a path.
  const auto touch = snap(
      {.pointer = touching, .kinds = {SnapKind::tangent}, .anchor = centre + RealPoint{26000, 0}});
  ASSERT_TRUE(touch);
  EXPECT_LT(length(touch->place - touching), 1);

  // An arc has only those that lie on it, and the centre of the whole.
  document::EllipseRecipe arc = whole;
  // The arc runs from 0 to 120 degrees. Its top at 90 degrees is thus a quadrant, while the bottom
  // at 270 lies off the arc.
  arc.end = toAngle(120);
  draw(arc, PathType::ellipse, Matrix::translation(100000, 0));
  const document::SnapKinds quadrants{SnapKind::quadrant};
  EXPECT_TRUE(snap({.pointer = {110000, 20000}, .kinds = quadrants}));
  EXPECT_FALSE(snap({.pointer = {110000, 0}, .kinds = quadrants}));
  EXPECT_EQ(found({.pointer = {110000, 10000}}), Found(SnapKind::centre, {110000, 10000}));

  // One that is no circle has the ends of its axes.
  draw(whole, PathType::ellipse, then(Matrix::scaling(2, 1), Matrix::translation(200000, 0)));
  // Scaling makes it 40000 wide from 200000 on, so its right end is at 240000, halfway up at
  // 10000.
  EXPECT_EQ(found({.pointer = {240100, 10000}, .kinds = quadrants}),
            Found(SnapKind::quadrant, {240000, 10000}));
}

// Checks the rounded corners of a rectangle, turned by several angles and then laid on each
// slanting plane.
TEST_F(Snapping, ArcsHaveTheirMiddleOnThePlaneOnWhichTheyWereDrawn) {
  constexpr std::int32_t radius = 100000;
  const document::RectangleRecipe rounded{4 * radius, 3 * radius, {radius, radius, radius, radius}};
  // The arc's centre is one radius in from both sides, and its middle lies on the diagonal, radius
  // times the root of one half back towards the corner. That leaves about 29289 from either side.
  const double aside = radius * (1 - std::sqrt(0.5));
  for (const EDrawingPlane each : slantingPlanes) {
    const Matrix plane = document.version().data().drawingProfile.matrixOf(each);
    for (const int angle : {0, 30, 45}) {
      const Matrix placed = then(Matrix::rotation(angle), plane);
      draw(rounded, PathType::rectangle, placed);
      const auto middle = snap({.pointer = placed.map(RealPoint{aside, aside}),
                                .kinds = document::SnapKinds{SnapKind::midpoint}});
      ASSERT_TRUE(middle) << angle;
      // The place found is mapped back before it is compared, so the tolerance of 40 is measured
      // on the rectangle's own plane, where the arc is round.
      EXPECT_LT(length(placed.inverted().map(middle->place) - RealPoint{aside, aside}), 40)
          << angle;
    }
  }
}

// The L-shaped outline is 400000 by 200000 with legs 50000 thick, so the centre of its box lies
// outside the outline. It has to be the box on the bracket's own plane. A box drawn around the
// slanted outline on the page would generally have another middle.
TEST_F(Snapping, BracketsHaveTheirCentreOnThePlaneOnWhichTheyWereDrawn) {
  for (const EDrawingPlane each : slantingPlanes) {
    const Matrix plane = document.version().data().drawingProfile.matrixOf(each);
    document::Node bracket;
    bracket.pathType = PathType::curve;
    bracket.transformation = plane;
    geometry::Path outline;
    outline.moveTo({0, 0});
    for (const Point corner :
         {Point{400000, 0}, {400000, 50000}, {50000, 50000}, {50000, 200000}, {0, 200000}})
      outline.lineTo(corner);
    outline.close();
    bracket.path = std::make_shared<const geometry::Path>(std::move(outline));
    drawing::add(document, {bracket});
    EXPECT_EQ(found({.pointer = plane.map(RealPoint{200000, 100000}), .kinds = {SnapKind::centre}}),
              Found(SnapKind::centre, rounded(plane.map(RealPoint{200000, 100000}))));
  }
}

// The plate and its hole are one path. The hole reaches from 10000 to 20000 both ways, so its
// centre is at (15000, 15000), while that of the plate at (30000, 20000) is far out of reach.
TEST_F(Snapping, HolesInAPlateHaveTheirCentres) {
  geometry::Path plate = shapes::rectangle(0, 0, 60000, 40000);
  plate.append(geometry::ellipse({10000, 20000, 20000, 10000}));
  const NodeId id = draw(plate);
  const auto centre = snap({.pointer = {15200, 14900}});
  ASSERT_TRUE(centre);
  EXPECT_EQ(rounded(centre->place), (Point{15000, 15000}));
  const document::Version version = document.latest();
  EXPECT_EQ(objectPoint(version, *version.find(id), centre->index), centre->place);
}

// One guideline is level at height 5000 and the other upright at 7000. The first pointer is 300000
// from the place the level one was given, and still finds it. Without kinds for guidelines,
// neither they nor their crossing are found.
TEST_F(Snapping, GuidelinesAreEndless) {
  draw(document::GuidelineRecipe{0, {0, 5000}}, PathType::guideline, {});
  draw(document::GuidelineRecipe{toAngle(90), {7000, 0}}, PathType::guideline, {});
  EXPECT_EQ(found({.pointer = {300000, 5100}}), Found(SnapKind::edge, {300000, 5000}));
  EXPECT_EQ(found({.pointer = {7100, 5100}}), Found(SnapKind::crossing, {7000, 5000}));
  EXPECT_FALSE(snap({.pointer = {7100, 5100}, .ofGuidelines = {}}));
}

TEST_F(Snapping, EveryPointIsFoundAgainByItsIndex) {
  const NodeId id = draw(shapes::rectangle(0, 0, 20000, 10000));
  const document::Version version = document.latest();
  const Node& object = *version.find(id);
  int count = 0;
  // The huge distance takes in the whole rectangle: four corners, four midpoints and one centre,
  // which makes the 9 expected below.
  findObjectPoints(version, object, document::SnapKinds::all(), {0, 0}, 1e9,
                   [&](const SnapPoint& point) {
                     EXPECT_EQ(objectPoint(version, object, point.index), point.place);
                     ++count;
                   });
  EXPECT_EQ(count, 9);
  // Indices that belong to no point, below zero as well as too large, must give nothing instead of
  // some other place.
  for (const int index : {-1, -15, 5, 1000}) EXPECT_FALSE(objectPoint(version, object, index));
}

/// All that a view's pointer snaps to, one move after the other.
class SnapFinder : public Snapping {
 protected:
  // The finder remembers earlier moves, so the order of calls within a test matters until reset().
  // The pixel size is filled in from the fixture each time, and the result is null if nothing is
  // near enough.
  const document::Snapped* find(document::SnapRequest request) {
    request.pixel = pixel;
    version = document.latest();
    return finder.find(version, *version.find(version.data().activePage), settings, request);
  }
  Found place(document::SnapRequest request) {
    const document::Snapped* snap = find(std::move(request));
    return snap ? Found(snap->kind, rounded(snap->place)) : Found(SnapKind(255), {});
  }

  // The two lengths are half the width and half the height, so a box with 20000 and 10000 is 40000
  // wide and 20000 high.
  static document::BoxCorners boxAround(Point middle, int aside, int up) {
    return document::cornersOf(
        Rect::between({middle.x - aside, middle.y - up}, {middle.x + aside, middle.y + up}));
  }

  double pixel = 100;
  document::SnapSettings settings{.radius = 10};
  document::SnapFinder finder;
  document::Version version;
};

TEST_F(SnapFinder, TheNearerOfGridAndObjectsWinsAndTheGridLiesOnThePlane) {
  draw(shapes::rectangle(0, 0, 20000, 10000));
  // The grid crosses at (19960, 9980), 100 from the pointer, while the corner is 141 away. The
  // corner wins nonetheless, since the crossing is hardly apart from it.
  settings.grid = {{0, 0}, {4990, 4990}};
  EXPECT_EQ(place({.pointer = {19900, 9900}}), Found(SnapKind::node, {20000, 10000}));
  settings.grid = {{0, 0}, {3000, 3000}};
  EXPECT_EQ(place({.pointer = {19900, 10100}}), Found(SnapKind::node, {20000, 10000}));
  EXPECT_EQ(place({.pointer = {30100, 9100}}), Found(SnapKind::grid, {30000, 9000}));
  EXPECT_FALSE(find({.pointer = {31500, 10500}}));
  // On an edge that lies on the grid the pointer keeps to both, and on any other one to that.
  EXPECT_EQ(place({.pointer = {10, 6200}}), Found(SnapKind::edge, {0, 6000}));
  // The left side lies on a grid line, so the pointer was also drawn to height 6000. The right
  // side is at 20000, which is no multiple of 3000, and the pointer keeps its height of 6200.
  EXPECT_EQ(place({.pointer = {20010, 6200}}), Found(SnapKind::edge, {20000, 6200}));
  // Nodes lie beside a slanting grid by less than anybody sees.
  settings.grid = {{0, 0}, {20000.4, 10000.4}};
  EXPECT_EQ(place({.pointer = {20010, 10010}}), Found(SnapKind::node, {20000, 10000}));
  settings.grid = {{0, 0}, {3000, 3000}};
  // Going right by 1 on this plane leads 0.5 right and 0.5 up on the page. The grid point (60000,
  // 6000) of the plane thus appears at (30000, 36000).
  const Matrix plane{0.5, 0, 0, 0.5, 1, 0};
  EXPECT_EQ(place({.pointer = {30100, 36100}, .plane = plane}),
            Found(SnapKind::grid, {30000, 36000}));
  // On a slanting plane the lines that are nearest cross farther away than others.
  settings.grid = {{0, 0}, {600, 600}};
  // On the plane the pointer is at (30270, 30270), which rounds to (30000, 30000) and appears 487
  // away at (45000, 30000). The neighbour (30600, 30000) appears at (45600, 30000), only 333 away,
  // and has to win.
  EXPECT_EQ(place({.pointer = {45405, 30270}, .plane = {1, 0.5, 0, 0, 1, 0}}),
            Found(SnapKind::grid, {45600, 30000}));
  // Assigning the settings anew also removes the grid. Nothing is left to snap to, even right on a
  // corner.
  settings = {.ofObjects = {}, .ofGuidelines = {}};
  EXPECT_FALSE(find({.pointer = {20000, 10000}}));
}

TEST_F(SnapFinder, WhatIsHeldAnywhereKeepsToTheGridByACornerOrItsCentre) {
  settings.grid = {{0, 0}, {10000, 10000}};
  const auto drag = [&](RealPoint centre, int side) {
    // The box is held off its centre, at a place that has nothing to do with the grid, and led by
    // (30600, -400). What comes back is how far the snap really moves it, not where the pointer
    // ends.
    const RealPoint held = centre + RealPoint{1300, 1700}, way{30600, -400};
    const Point now = rounded(centre + way);
    const document::Snapped* snap =
        find({.pointer = held + way, .anchor = held, .dragged = boxAround(now, side, side)});
    return snap ? rounded(snap->place - held) : Point();
  };
  // The corners begin on the grid and return to it after (30000, 0). In the next case they lie off
  // it, but the centre is on it and leads to the same move.
  EXPECT_EQ(drag({25000, 15000}, 5000), (Point{30000, 0}));
  EXPECT_EQ(drag({20000, 10000}, 3300), (Point{30000, 0}));
  // The lower left corner starts at (19700, 10300), off the grid both ways. It ends at (50000,
  // 10000), which takes a move of (30300, -300).
  EXPECT_EQ(drag({24700, 15300}, 5000), (Point{30300, -300}));
  // After the move the lower right corner is just 400 from the grid and the lower left one 721.
  // The lower left one began on the grid at (20000, 10000), and that counts for more than being
  // nearer.
  EXPECT_EQ(drag({24700, 14700}, 4700), (Point{30000, 0})) << "by the corner that lay there";
}

TEST_F(SnapFinder, TheMiddleOfAPlateIsThatOfTheHoleThere) {
  draw(shapes::rectangle(0, 0, 20000, 10000));
  // As files of other programs round it.
  const NodeId hole = draw(shapes::rectangle(7990, 4000, 11990, 6000));
  draw(shapes::rectangle(0, 0, 20000, 10000));
  EXPECT_EQ(find({.pointer = {10010, 5010}})->object, hole);
}

TEST_F(SnapFinder, GuidesRunThroughPlacesWhereThePointerHasBeen) {
  draw(shapes::rectangle(0, 0, 20000, 10000));
  settings.showsGuides = true;
  // No guide runs here until the pointer has been at the corner. The next line takes it there, and
  // then the same place finds the level guide through that corner.
  EXPECT_FALSE(find({.pointer = {90000, 10200}}));
  ASSERT_TRUE(find({.pointer = {20000, 10000}}));
  EXPECT_EQ(place({.pointer = {90000, 10200}}), Found(SnapKind::guide, {90000, 10000}));
  EXPECT_EQ(finder.last()->shown.size(), 1u);
  // Marks are counted from the corner at 20000, so five steps of 15000 lead to 95000. On the plane
  // scaled by a half they are 7500 apart on the page, and the fifth is at 57500.
  settings.tickSpacing = 15000;
  EXPECT_EQ(place({.pointer = {94800, 10200}}), Found(SnapKind::guideTick, {95000, 10000}));
  // Marks are as far apart as their plane tells.
  EXPECT_EQ(place({.pointer = {57600, 10200}, .plane = Matrix::scaling(0.5, 0.5)}),
            Found(SnapKind::guideTick, {57500, 10000}));
  settings.tickSpacing = 0;
  settings.grid = {{0, 0}, {5000, 5000}};
  // The guide at 10000 lies on a grid line, so the pointer also goes to the grid along it, from
  // 90400 to 90000, while the kind stays that of a guide.
  EXPECT_EQ(place({.pointer = {90400, 10050}}), Found(SnapKind::guide, {90000, 10000}));
  settings.grid.reset();

  draw(shapes::rectangle(50000, 50000, 60000, 60000));
  // A second place visited adds its own guides. The upright one at 50000 crosses the level one at
  // 10000.
  ASSERT_TRUE(find({.pointer = {50000, 50000}}));
  EXPECT_EQ(place({.pointer = {50200, 9700}}), Found(SnapKind::crossing, {50000, 10000}));
  // On a projected plane they follow its axes.
  const document::Snapped* slanted =
      find({.pointer = {40000, 20100}, .plane = {1, 0, 0, 0.5, 1, 0}});
  ASSERT_TRUE(slanted);
  EXPECT_NEAR(slanted->place.y - 10000, (slanted->place.x - 20000) / 2, 1e-3);
  // Forgets the places visited, and with them the guides.
  finder.reset();
  EXPECT_FALSE(find({.pointer = {90000, 10200}}));
}

TEST_F(SnapFinder, APartIsMeasuredFromItsCornerAndNotFromAGuideThroughThat) {
  draw(shapes::rectangle(0, 0, 20000, 10000));
  settings.showsGuides = true;
  settings.guideAngles = {45};
  const Found corner(SnapKind::node, {20000, 10000});
  ASSERT_EQ(place({.pointer = {20000, 10000}}), corner);
  // The pointer is exactly on the guide of 45 degrees and 566 from the corner, which is taken all
  // the same when measuring. At (50000, 40000) the corner is out of reach and the guide holds.
  EXPECT_EQ(place({.pointer = {20400, 10400}, .measures = true}), corner);
  EXPECT_EQ(place({.pointer = {50000, 40000}, .measures = true}),
            Found(SnapKind::guide, {50000, 40000}));
}

TEST_F(SnapFinder, APartIsMeasuredFromItsCornerAndNotFromTheEdgeRightBesideThat) {
  draw(shapes::rectangle(0, 0, 20000, 10000));
  // The side is 10 away and the corner 700. Measuring prefers the corner, while without it the
  // next but one line gets the side. At 15000 no corner is near, so measuring takes the side as
  // well.
  EXPECT_EQ(place({.pointer = {19300, 10}, .measures = true}), Found(SnapKind::node, {20000, 0}));
  EXPECT_EQ(place({.pointer = {15000, 10}, .measures = true}), Found(SnapKind::edge, {15000, 0}));
  EXPECT_EQ(place({.pointer = {19300, 10}}), Found(SnapKind::edge, {19300, 0}));
  // Nor from the side of another one that ends there.
  geometry::Path side;
  side.moveTo({19820, 7000});
  side.lineTo({19820, 13000});
  draw(side);
  // The added side crosses the top at (19820, 10000), 122 from the pointer, and the corner is 269
  // away. The crossing is 180 from the corner and yields to it.
  EXPECT_EQ(place({.pointer = {19750, 9900}, .measures = true}),
            Found(SnapKind::node, {20000, 10000}));
}

TEST_F(SnapFinder, ACornerIsMeantAndNotWhereAnEdgeBehindItsPartRunsThere) {
  // The edges are drawn first, so the white plates that follow cover them where they overlap. The
  // one at 9800 meets the line between the plates 71 from the pointer, the corner is 158 away, and
  // the hidden crossing must not win.
  for (const int behind : {300, 9800}) {
    geometry::Path edge;
    edge.moveTo({-5000, behind});
    edge.lineTo({35000, behind});
    draw(edge);
  }
  for (const Rect& box :
       {Rect::between({0, 0}, {20000, 10000}), Rect::between({20000, 0}, {40000, 20000})}) {
    Node plate;
    plate.path = std::make_shared<const geometry::Path>(geometry::rectangle(box));
    plate.fill = std::make_shared<const fills::Fill>(colour::Colour::white());
    drawing::add(document, {plate});
  }
  for (const bool measures : {false, true})
    EXPECT_EQ(place({.pointer = {19950, 9850}, .measures = measures}),
              Found(SnapKind::node, {20000, 10000}));
  pixel = 500;
  // The hidden edge at 300 is 150 away and the plate's own bottom side 450. The side that can be
  // seen is the one measured from.
  EXPECT_EQ(place({.pointer = {14000, 450}, .measures = true}), Found(SnapKind::edge, {14000, 0}));
}

// The line lies 3 below the top of the disc and so cuts its rim 245 to either side. From the
// pointer that crossing is 1391 away, the covered corner 1243 and the top 1622, so the right
// answer is the farthest of the three.
TEST_F(SnapFinder, TheTopOfADiscIsMeasuredAndNotWhereALineThatTouchesItCrossesItsRim) {
  pixel = 600;
  // Right behind it another corner lies nearer to the pointer.
  geometry::Path behind;
  behind.moveTo({360, -120});
  behind.lineTo({5000, -9000});
  behind.lineTo({-5000, -9000});
  behind.close();
  draw(behind);
  Node disc;
  disc.path = std::make_shared<const geometry::Path>(shapes::circle({0, -10000}, 10000));
  disc.fill = std::make_shared<const fills::Fill>(colour::Colour::white());
  drawing::add(document, {disc});
  geometry::Path line;
  line.moveTo({-9000, -3});
  line.lineTo({5000, -3});
  draw(line);
  EXPECT_EQ(place({.pointer = {1540, -510}, .measures = true}), Found(SnapKind::node, {0, 0}));
}

TEST_F(SnapFinder, ACornerIsMeasuredWhereItIsSeenAndNoCrossingIsMeantThatLiesClearOfIt) {
  draw(shapes::rectangle(0, 0, 20000, 10000));
  geometry::Path line;
  line.moveTo({19600, 13000});
  line.lineTo({19600, 7000});
  draw(line);
  // This crossing is 400 from the corner, clear enough to be a place of its own, unlike one lying
  // right beside it.
  EXPECT_EQ(place({.pointer = {19600, 10000}, .measures = true}),
            Found(SnapKind::crossing, {19600, 10000}));
  Node cover;
  cover.path = std::make_shared<const geometry::Path>(shapes::rectangle(19640, -3000, 23000, 3000));
  cover.fill = std::make_shared<const fills::Fill>(colour::Colour::black());
  drawing::add(document, {cover});
  // The cover hides the corner at (20000, 0), which is 960 away. Measuring therefore keeps to the
  // side, where it would otherwise have gone to the corner.
  EXPECT_EQ(place({.pointer = {19040, 10}, .measures = true}), Found(SnapKind::edge, {19040, 0}));
  // Nor does anybody see where its edges run below a hole.
  draw(shapes::circle({20300, 200}, 2000), PathType::ellipse);
  EXPECT_EQ(place({.pointer = {20060, 60}, .measures = true}),
            Found(SnapKind::centre, {20300, 200}));
  // The top of the hole is 206 away. The right side of the first rectangle passes at 100, but it
  // runs below the cover here.
  EXPECT_EQ(place({.pointer = {20100, 2150}, .measures = true}),
            Found(SnapKind::node, {20300, 2200}));
  // Nobody sees the middle of the plate beside this one.
  draw(shapes::rectangle(10400, 5000, 12000, 6000));
  EXPECT_EQ(place({.pointer = {10050, 4950}, .measures = true}),
            Found(SnapKind::node, {10400, 5000}));
}

TEST_F(SnapFinder, MiddlesAreMeasuredWhereAxesCrossAndNotTheAxesBesideThat) {
  for (const std::int32_t middle : {0, 50000}) {
    geometry::Path axes;
    axes.moveTo({middle - 9000, 0});
    axes.lineTo({middle + 9000, 0});
    axes.moveTo({middle, -9000});
    axes.lineTo({middle, 9000});
    // A box of no size grown by 5000 gives a shape 10000 wide, so the axes of 9000 reach beyond it
    // on all sides.
    const Rect box = Rect::between({middle, 0}, {middle, 0}).grown(5000);
    // As a drawing of another program brings a hole in, and a square plate.
    draw(middle == 0 ? geometry::ellipse(box) : geometry::rectangle(box));
    draw(axes);
    // Either axis is 200 away and the place where they cross 283. Just the place is compared, as
    // the centre of the shape and the crossing of the axes coincide and either kind will do.
    EXPECT_EQ(place({.pointer = {middle + 200.0, 200}, .measures = true}).second, Point(middle, 0));
  }
}

TEST_F(SnapFinder, AHoleIsMeasuredAndNotTheBoxAroundTheLetterInIt) {
  draw(shapes::circle({20000, 20000}, 8000), PathType::ellipse);
  createFramedText(document, {19700, 20300, 20300, 19700});
  createFramedText(document, {50000, 60000, 60000, 50000});
  // The pointers lie on the top side of the letter's box, at its ends and its middle. The hole's
  // centre is up to 424 away and still wins. The second text has no hole around it, so there the
  // corner of its box is found.
  for (const double x : {19700, 20000, 20300})
    EXPECT_EQ(place({.pointer = {x, 20300}, .measures = true}),
              Found(SnapKind::centre, {20000, 20000}));
  EXPECT_EQ(place({.pointer = {60000, 60100}, .measures = true}),
            Found(SnapKind::node, {60000, 60000}));
}

TEST_F(SnapFinder, APartIsMeasuredOrDrawnOnFromItsCornerAndNotFromTheGridBesideThat) {
  draw(shapes::rectangle(0, 0, 20000, 10000));
  settings.grid = {{0, 0}, {5100, 5100}};
  // The grid crosses at (20400, 10200), 158 from the pointer, and the corner is 292 away. The
  // corner wins in both ways of working. With the pointer right on the crossing, as checked next,
  // the grid wins when not measuring.
  for (const bool measures : {true, false})
    EXPECT_EQ(place({.pointer = {20250, 10150}, .measures = measures}),
              Found(SnapKind::node, {20000, 10000}));
  EXPECT_EQ(place({.pointer = {20400, 10200}}), Found(SnapKind::grid, {20400, 10200}));
  EXPECT_EQ(place({.pointer = {30700, 30500}, .measures = true}),
            Found(SnapKind::grid, {30600, 30600}));
}

// Each place is tried with the pointer exactly on it and a grid crossing 300 to its right. If
// there is something to see the place itself is found, otherwise the crossing.
TEST_F(SnapFinder, TheGridIsMeantAndNoPlaceBesideThatWhichNobodySees) {
  const Rect words = createArtisticText(document, {}, "60").GetObjectBBox();
  const NodeId ring = draw(shapes::circle({600000, 0}, 20000));
  const WNodeHandle onRing = createArtisticText(document, {}, "60");
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    document::runAlong(draft, onRing.GetStaticID(), ring, {});
    return Result();
  }));
  // Asked for only after the text was set along the ring, since its box is another one then.
  const Rect around = onRing.GetObjectBBox();
  createFramedText(document, {200000, 50000, 250000, 0});
  draw(shapes::circle({400000, 0}, 20000));
  // A place on the rim at 45 degrees, between the circle's quadrants, where nothing marks it.
  const double amidArc = 20000 * std::sqrt(0.5);
  draw(shapes::rectangle(700000, 0, 720000, 10000));
  Node cover;
  cover.path = std::make_shared<const geometry::Path>(shapes::rectangle(710000, 0, 760000, 50000));
  cover.fill = std::make_shared<const fills::Fill>(colour::Colour::white());
  drawing::add(document, {cover});
  // Not seen are the corners of the boxes around both artistic texts, the corner under the cover
  // and the place amid the arc. The corner of the framed text is seen, as are the rectangle's
  // corners that the white cover leaves visible.
  for (const auto& [place, isSeen] : {std::pair(Point{words.right, words.top}, false),
                                      {Point{720000, 10000}, false},
                                      {Point{700000, 10000}, true},
                                      {Point{720000, 0}, true},
                                      {Point{around.right, around.top}, false},
                                      {Point{250000, 50000}, true},
                                      {rounded({400000 + amidArc, amidArc}), false},
                                      {Point{420000, 0}, true}}) {
    const Point crossing{place.x + 300, place.y};
    // A spacing of 50000 keeps other grid crossings far away, so there are just two answers to
    // tell apart.
    settings.grid = {RealPoint(crossing), {50000, 50000}};
    for (const bool isHeld : {false, true}) {
      const document::Snapped* snap = find({.pointer = RealPoint(place), .isHeldByPoint = isHeld});
      ASSERT_TRUE(snap);
      EXPECT_EQ(rounded(snap->place), isSeen ? place : crossing);
    }
  }
}

TEST_F(SnapFinder, ShapesBeginInTheMiddleOfAHoleBesideTheGridButNotInThatOfAPlate) {
  settings.grid = {{0, 0}, {5100, 5100}};
  geometry::Path plate = shapes::rectangle(0, 0, 20000, 10000);
  draw(plate);
  // The pointer is on a grid crossing and the plate's centre is 224 away. It is passed over until
  // a circle with the same centre makes it the middle of a hole.
  EXPECT_EQ(place({.pointer = {10200, 5100}}), Found(SnapKind::grid, {10200, 5100}));
  draw(shapes::circle({10000, 5000}, 2000), PathType::ellipse);
  EXPECT_EQ(place({.pointer = {10200, 5100}}), Found(SnapKind::centre, {10000, 5000}));
  // One that was cut into it.
  plate.append(geometry::ellipse({2900, 6900, 6900, 2900}));
  draw(plate);
  // The hole appended to the path has its centre at (4900, 4900), 283 from a pointer that again
  // lies right on the grid.
  EXPECT_EQ(place({.pointer = {5100, 5100}}), Found(SnapKind::centre, {4900, 4900}));
}

TEST_F(SnapFinder, ATurnedFrameHasItsOwnCorners) {
  // With nodes alone no edge or midpoint can answer, so what is found must count as a node of the
  // frame.
  settings = {.ofObjects = {SnapKind::node}, .ofGuidelines = {}};
  const WNodeHandle frame = createFramedText(document, {0, 40000, 40000, 0});
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    draft.transform(frame.GetStaticID(), Matrix::rotation(45));
    return Result();
  }));
  // Turning by 45 degrees about the origin takes the corner (40000, 0) to about (28284, 28284).
  // The middle of that side, halfway to the origin, is expected as a node too.
  const double far = 40000 * std::sqrt(0.5);
  EXPECT_EQ(place({.pointer = {far + 100, far}}), Found(SnapKind::node, rounded({far, far})));
  EXPECT_EQ(place({.pointer = {far / 2 + 100, far / 2}}),
            Found(SnapKind::node, rounded({far / 2, far / 2})));
}

TEST_F(SnapFinder, ALineLedAlongAnotherCanRunParallelToIt) {
  geometry::Path slanted;
  slanted.moveTo({0, 0});
  slanted.lineTo({40000, 20000});
  draw(slanted);
  settings.showsGuides = true;
  // From here to (60000, -20000) the way rises by 30000 over 60000, the same slope of one half as
  // the drawn line has. It is no guide until the pointer has touched that line at (10000, 5000),
  // and no longer one after reset().
  const RealPoint anchor{0, -50000};
  EXPECT_FALSE(find({.pointer = {60000, -20000}, .anchor = anchor}));
  ASSERT_TRUE(find({.pointer = {10000, 5000}, .anchor = anchor}));
  EXPECT_EQ(place({.pointer = {60000, -20000}, .anchor = anchor}),
            Found(SnapKind::guide, {60000, -20000}));
  // The next line can follow it too.
  EXPECT_TRUE(find({.pointer = {60000, -20000}, .anchor = RealPoint{0, -70000}}));
  finder.reset();
  EXPECT_FALSE(find({.pointer = {60000, -20000}, .anchor = anchor}));
}

TEST_F(SnapFinder, SidesOfADraggedBoxSnapToGuidelines) {
  document::NodeId guides = document::noNode;
  const document::Version empty = document.latest();
  // Guidelines belong on a layer of their own, so the page's children are searched for the one of
  // that type.
  empty.forEachChild(*empty.find(empty.data().activePage), [&](const Node& layer) {
    if (layer.pathType == PathType::guidesLayer) guides = layer.id;
  });
  const auto guideline = [&](double degrees, Point through) {
    Node line;
    line.pathType = PathType::guideline;
    line.path = std::make_shared<const geometry::Path>(
        outlineOf(document::Recipe(document::GuidelineRecipe{toAngle(degrees), through})));
    // Adds the line in front on the guides layer, unlike draw(), which leaves the place to
    // drawing::add(). A failed assertion leaves just this lambda, not the test.
    ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
      draft.add(std::move(line), document::Spot::frontOf(guides));
      return Result();
    }));
  };
  guideline(0, {0, 50000});
  guideline(90, {-30000, 0});
  // The pointer holds the box in its middle.
  const auto drag = [&](Point middle) {
    return place({.pointer = middle, .dragged = boxAround(middle, 20000, 10000)});
  };
  // The top of the box is at 50300, so it goes down by 300 and takes the middle to 40000. The
  // place reported is that of the pointer, and its other coordinate stays.
  EXPECT_EQ(drag({5000, 40300}), Found(SnapKind::guidelineSide, {5000, 40000}));
  // The left side at -30200 goes to -30000 and the bottom at 49900 to 50000. Two guidelines hold
  // at once, which makes it a corner and shows both of them.
  EXPECT_EQ(drag({-10200, 59900}), Found(SnapKind::guidelineCorner, {-10000, 60000}));
  EXPECT_EQ(finder.last()->shown.size(), 2u);
  // The top is now at 40000, 10000 short of the level guideline, and no other side is near one.
  EXPECT_EQ(drag({5000, 30000}), Found(SnapKind(255), {}));

  // On all pages, and hidden on this one.
  const document::Subject drawing(document, {});
  ASSERT_TRUE(LogLayerOnAllPages(drawing, document.handle(guides), true));
  EXPECT_EQ(drag({5000, 40300}), Found(SnapKind::guidelineSide, {5000, 40000}));
  ASSERT_TRUE(LogLayerVisible(drawing, document.handle(guides), false, true));
  EXPECT_EQ(drag({5000, 40300}), Found(SnapKind(255), {}));

  // There it stays hidden for who works on the page beside it.
  ASSERT_TRUE(LogPageFacingOn(drawing, true));
  // The new page becomes the one worked on, and the first, where the layer is hidden, lies to its
  // left. That is why the distance has to be negative.
  ASSERT_TRUE(LogPageCreate(drawing, {.width = 2'000'000, .height = 2'000'000}));
  const std::int32_t aside = besideActivePage(document.latest()).distance;
  ASSERT_LT(aside, 0);
  // The upright guideline holds on the new page. At the same place on the paper beside it nothing
  // does, until the layer is made visible again.
  EXPECT_EQ(drag({-10200, 0}), Found(SnapKind::guidelineSide, {-10000, 0}));
  EXPECT_EQ(drag({aside - 10200, 0}), Found(SnapKind(255), {}));
  ASSERT_TRUE(LogLayerVisible(drawing, document.handle(guides), true));
  EXPECT_EQ(drag({aside - 10200, 0}), Found(SnapKind::guidelineSide, {aside - 10000, 0}));
}

TEST_F(SnapFinder, EachOfTwoFacingPapersHasItsOwnGrid) {
  const document::Subject drawing(document, {});
  ASSERT_TRUE(LogPageSetup(drawing, {.width = 2'100'000, .height = 2'000'000}));
  ASSERT_TRUE(LogPageFacingOn(drawing, true));
  ASSERT_TRUE(LogPageCreate(drawing, {}));
  // Lines run through the lower left corner of either paper.
  settings = {.ofObjects = {}, .ofGuidelines = {}};
  // The page is centred on the origin, so its lower left corner is at minus half its size. One
  // step of 200000 each way from there gives (-850000, -800000).
  settings.grid = {{-1'050'000, -1'000'000}, {200'000, 200'000}};
  EXPECT_EQ(place({.pointer = {-850'300, -800'200}}), Found(SnapKind::grid, {-850'000, -800'000}));
  EXPECT_EQ(place({.pointer = {-2'950'300, -800'200}}),
            Found(SnapKind::grid, {-2'950'000, -800'000}));
  // Continued from the active paper, the grid would have a crossing exactly here, nine steps left
  // of -1050000. The other paper begins at -3150000, though, and its lines pass 100000 to either
  // side.
  EXPECT_FALSE(find({.pointer = {-2'850'000, -800'000}}));
}

}  // namespace
