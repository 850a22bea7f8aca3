/*
 * Checks shapes grown by a positive distance and shrunken by a negative one. Random outlines are
 * compared with the measured distance to the original, using round corners so that the distance
 * holds around them too. Fixed shapes then check pointed corners, holes that close, parts that
 * vanish and an outline that crosses itself.
 */
#include "geometry/Contours.h"

#include <gtest/gtest.h>

#include <random>

#include "geometry/Bounds.h"
#include "geometry/Hits.h"
#include "geometry/Subpaths.h"
#include "platform/geometry/shapes.h"

using geometry::FillRule;
using geometry::Join;
using geometry::Path;

// Every point lies in the grown shape just when it is no farther away than the distance, and in the
// shrunken one just when it is farther inside.
TEST(Contours, LieAtTheirDistance) {
  std::mt19937 random(3);
  std::uniform_int_distribution<int> anywhere(0, 200000);
  const auto place = [&] { return Point{anywhere(random), anywhere(random)}; };
  int inside = 0;
  for (int i = 0; i < 120; ++i) {
    Path shape;
    shape.moveTo(place());
    // Two to four pieces before closing, all lines when i is odd and all curves when it is even.
    for (int k = 0; k < 2 + i % 3; ++k) {
      i % 2 ? shape.lineTo(place()) : shape.curveTo(place(), place(), place());
    }
    shape.close();
    for (const double distance : {2000.0, 30000.0, -2000.0, -15000.0}) {
      const Path moved = contour(shape, distance, geometry::ContourCorners::round);
      for (int k = 0; k < 60; ++k) {
        const Point p = place();
        const double away = nearestPlace(shape, p)->distance;
        // Too near the new outline to tell, as curves there are approximated and rounded.
        if (std::abs(away - std::abs(distance)) < 20) continue;
        const bool covered = isInFill(shape, p);
        // At -2000 a covered place 2500 from the outline stays and one 1500 from it goes.
        const bool expected =
            distance > 0 ? covered || away < distance : covered && away > -distance;
        inside += expected;
        ASSERT_EQ(isInFill(moved, p), expected)
            << "shape " << i << " by " << distance << " at " << p.x << "," << p.y;
      }
    }
  }
  // Makes sure that many places were expected inside, so empty results couldn't pass.
  EXPECT_GT(inside, 3000);
}

TEST(Contours, CornersHolesAndWhatIsTooThin) {
  Path plate = shapes::rectangle(0, 0, 10000, 6000);
  plate.append(shapes::rectangle(2000, 2000, 8000, 4000));

  const Path grown = geometry::contour(plate, 500);
  ASSERT_EQ(subpathsOf(grown).size(), 2u);
  EXPECT_EQ(grown.points.size(), 10u);
  EXPECT_EQ(bounds(grown), Rect::between({-500, -500}, {10500, 6500}));
  // The hole's left edge moves from 2000 to 2500, so this place is still in the hole.
  EXPECT_FALSE(isInFill(grown, {2600, 3000}));
  // The hole is 2000 high, and 1001 from both sides closes it.
  EXPECT_EQ(subpathsOf(geometry::contour(plate, 1001)).size(), 1u);

  const Path shrunken = geometry::contour(plate, -500);
  EXPECT_EQ(bounds(shrunken), Rect::between({500, 500}, {9500, 5500}));
  EXPECT_FALSE(isInFill(shrunken, {1600, 3000}));
  // The frame around the hole is 2000 wide, so nothing is left of it.
  EXPECT_TRUE(geometry::contour(plate, -1001).isEmpty());

  // The outer outline has a start, four lines and four arcs of three points each, which makes 17;
  // the hole keeps its 5 sharp ones.
  EXPECT_EQ(geometry::contour(plate, 500, geometry::ContourCorners::round).points.size(), 22u);
  EXPECT_TRUE(geometry::contour({}, 500).isEmpty());
}

TEST(Contours, AStarThatIsDrawnInOneLineHasNoOtherTips) {
  constexpr Point corners[] = {
      {0, 252000}, {-57063, 43262},  {-63481, -203872}, {35267, -113262}, {102714, 77872},
      {0, 140000}, {-102714, 77872}, {-35267, -113262}, {63481, -203872}, {57063, 43262}};
  Path star;
  for (const Point corner : corners) star.isEmpty() ? star.moveTo(corner) : star.lineTo(corner);
  star.close();
  const auto outlines = subpathsOf(geometry::contour(star, 40000));
  ASSERT_EQ(outlines.size(), 2u);
  // Eleven points, the last of which closes the outline: ten corners and no extra ones where the
  // line crosses itself.
  EXPECT_EQ(outlines[0].last, 10u);
}
