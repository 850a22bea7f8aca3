/*
 * Rounds, hollows and cuts the enabled corners of paths and lets open ends meet. Results are
 * judged by their area, their node counts and their distance from the original outline. Only
 * enabled nodes are worked on, so each test enables some first. The cuts change the path in place
 * and return false when nothing can be done.
 */
#include "geometry/Corners.h"

#include <gtest/gtest.h>

#include "geometry/Bounds.h"
#include "geometry/Hits.h"
#include "geometry/Nodes.h"
#include "platform/geometry/shapes.h"

using geometry::Path;

namespace {

// Adds up the signed triangles between the origin and 64 chords of each segment. The path should
// be closed; counterclockwise outlines count as positive. Chords stray slightly from a curve,
// which is why the checks on arcs allow more than those on lines.
double areaOf(const Path& path) {
  double area = 0;
  for (const auto place : segmentsOf(path)) {
    const geometry::Segment s = place.segment();
    for (int i = 0; i < 64; ++i) area += cross(s.at(i / 64.0), s.at((i + 1) / 64.0)) / 2;
  }
  return area;
}

}  // namespace

TEST(Corners, OfARectangle) {
  const double r = 1000, side = 10000, quarter = r * r * std::numbers::pi / 4;
  Path square = shapes::rectangle(0, 0, 10000, 10000);
  enableAll(square);
  Path round = square, hollow = square, cut = square;
  ASSERT_TRUE(fillet(round, r));
  ASSERT_TRUE(scallop(hollow, r));
  ASSERT_TRUE(chamfer(cut, 2000, 1000));
  // A fillet loses the square at each corner less a quarter disc, a scallop loses the quarter disc
  // itself, and a chamfer of 2000 by 1000 loses a triangle of 1000000.
  EXPECT_NEAR(areaOf(round), side * side - 4 * (r * r - quarter), 3000);
  EXPECT_NEAR(areaOf(hollow), side * side - 4 * quarter, 3000);
  EXPECT_NEAR(areaOf(cut), side * side - 4 * 1000 * 1000, 1);
  // Each corner becomes two nodes, and both are enabled.
  EXPECT_EQ(enabledCount(round), 8u);
  for (const Path& path : {round, hollow, cut}) {
    EXPECT_EQ(bounds(path), bounds(square));
    EXPECT_TRUE(path.types.front().isClosed());
  }

  // Arcs that just fit leave no line between them; larger ones are refused, and all is as it was.
  Path circle = square;
  ASSERT_TRUE(fillet(circle, 5000));
  EXPECT_EQ(enabledCount(circle), 4u);
  EXPECT_NEAR(areaOf(circle), 5000.0 * 5000 * std::numbers::pi, 100000);
  Path same = square;
  // Two arcs of 5002 need 10004 on a side of 10000.
  EXPECT_FALSE(fillet(same, 5002));
  EXPECT_FALSE(chamfer(same, 6000, 6000));
  EXPECT_FALSE(scallop(same, 10002));
  EXPECT_EQ(same, square);
}

TEST(Corners, CutsGoOnAlongSegmentsThatRunOnSmoothly) {
  Path square = shapes::rectangle(0, 0, 10000, 10000), divided;
  // It begins at a node that a cut takes away.
  divided.moveTo({1000, 0});
  for (const Point p : {Point{10000, 0}, Point{10000, 10000}, Point{0, 10000}, Point{0, 2500},
                        Point{0, 500}, Point{0, 0}, Point{1000, 0}})
    divided.lineTo(p);
  divided.close();
  enableAll(square);
  enableAll(divided);
  using Cut = bool (*)(Path&, bool);
  constexpr Cut cuts[] = {
      [](Path& path, bool crosses) { return fillet(path, 3000, crosses); },
      [](Path& path, bool crosses) { return scallop(path, 3000, crosses); },
      [](Path& path, bool crosses) { return chamfer(path, 3000, 2000, crosses); }};
  for (const Cut cut : cuts) {
    Path whole = square, across = divided, within = divided;
    ASSERT_TRUE(cut(whole, true) && cut(across, true) && cut(within, false));
    EXPECT_NEAR(areaOf(across), areaOf(whole), 5);
    EXPECT_EQ(enabledCount(across), enabledCount(whole));
    // Without crossing nodes, the corner at the origin has only 1000 and 500 to give. It stays
    // uncut, so more area is left.
    EXPECT_GT(areaOf(within), areaOf(whole) + 1000);
  }
}

TEST(Corners, BetweenLineAndCurveTheArcTouchesBoth) {
  Path path;
  path.moveTo({0, 0});
  path.lineTo({50000, 0});
  path.curveTo({30000, 20000}, {60000, 40000}, {20000, 60000});
  setEnabled(path, 1);
  const Path before = path;
  ASSERT_TRUE(fillet(path, 4000));
  EXPECT_EQ(path.types[1].joint(), geometry::Joint::smooth);
  // The path now has eight points: the arc runs from point 1 to point 4, the fourth from the end,
  // and the shortened curve follows.
  EXPECT_EQ(path.types[path.types.size() - 4].joint(), geometry::Joint::smooth);
  const auto arc = geometry::segmentEndingAt(path, 4);
  // The arc's middle leaves the old outline, while its end still lies on it.
  EXPECT_GT(nearestPlace(before, arc.at(0.5))->distance, 100);
  EXPECT_LT(nearestPlace(before, path.points[path.points.size() - 4])->distance, 1);

  // Open ends and smooth nodes are no corners.
  enableAll(path, false);
  setEnabled(path, 0);
  setEnabled(path, 1);
  EXPECT_FALSE(fillet(path, 100));
}

TEST(Corners, OpenEndsMeet) {
  Path level, upright;
  level.moveTo({0, 0});
  level.lineTo({1000, 0});
  upright.moveTo({3000, 5000});
  upright.curveTo({3000, 4500}, {3000, 4000}, {3000, 3000});
  setEnabled(level, 1);
  setEnabled(upright, 3);

  Path first = level, second = upright;
  ASSERT_TRUE(extendEnds(first, second, false));
  EXPECT_EQ(first.points.back(), (Point{3000, 0}));
  EXPECT_EQ(second.points.back(), (Point{3000, 0}));
  // The curve keeps its four points and gets a line down to the meeting place.
  EXPECT_EQ(second.points.size(), 5u);

  first = level, second = upright;
  ASSERT_TRUE(extendEnds(first, second, true));
  EXPECT_TRUE(second.isEmpty());
  // Joined into one path: two points of the level line, one back up to (3000, 3000) and three for
  // the reversed curve.
  EXPECT_EQ(first.points.size(), 6u);

  first = level, second = upright;
  ASSERT_TRUE(averageEnds(first, second, false));
  // Halfway between the ends (1000, 0) and (3000, 3000).
  EXPECT_EQ(first.points.back(), (Point{2000, 1500}));
  EXPECT_EQ(second.points.back(), (Point{2000, 1500}));

  // They would have to go back.
  upright.transform(Matrix::scaling(1, -1));
  // Mirrored and moved, the curve now runs up to (3000, 6000), away from the level line.
  upright.transform(Matrix::translation(0, 9000));
  EXPECT_FALSE(extendEnds(level, upright, false));
}
