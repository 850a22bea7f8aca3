/*
 * Checks the editing of nodes: adding, deleting, breaking, joining, converting, bending, reducing
 * and smoothing. The edits work on the enabled nodes, so a test first chooses nodes, then edits
 * and compares points, types or the distance between shapes. An edit that changes nothing returns
 * false, and several tests repeat an edit to see that. The last test applies random edits in
 * random order and checks after each that the path is still whole.
 */
#include "geometry/Nodes.h"

#include <gtest/gtest.h>

#include <random>

#include "geometry/Bounds.h"
#include "geometry/Corners.h"
#include "geometry/Hits.h"
#include "geometry/Ruler.h"
#include "geometry/Subpaths.h"
#include "platform/geometry/shapes.h"

using geometry::Joint;
using geometry::Path;

namespace {

// Needs at least one point, as the first is read without a check.
Path line(std::initializer_list<Point> points) {
  Path path;
  path.moveTo(*points.begin());
  for (const Point* p = points.begin() + 1; p != points.end(); ++p) path.lineTo(*p);
  return path;
}

// Disables everything first, so exactly the given points are enabled afterwards. The numbers are
// places in the list of points, in which controls count too.
void choose(Path& path, std::initializer_list<std::size_t> points) {
  enableAll(path, false);
  for (const std::size_t i : points) setEnabled(path, i);
}

/// The farthest that any place of one path lies from the other.
double apart(const Path& path, const Path& other) {
  // Measures 201 places evenly spread along the first path. It works one way only: parts of the
  // other path that lie far from this one go unnoticed. The other path must not be empty.
  double farthest = 0;
  const geometry::Ruler ruler(path);
  for (int i = 0; i <= 200; ++i) {
    const RealPoint p = ruler.at(ruler.length() * i / 200).point;
    farthest = std::max(farthest, nearestPlace(other, p)->distance);
  }
  return farthest;
}

}  // namespace

TEST(Nodes, AddingKeepsTheShapeAndDeletingNearlySo) {
  const Path circle = shapes::circle({0, 0}, 100000);
  Path path = circle;
  enableAll(path);
  ASSERT_TRUE(addNodes(path));
  EXPECT_EQ(enabledCount(path), 8u);
  EXPECT_LT(apart(path, circle), 2);
  // The closing segment is chosen by the first node.
  path = circle;
  choose(path, {0});
  ASSERT_TRUE(addNodes(path));
  // The closing quarter runs from (0, -100000) to (100000, 0), so its middle is at 70711 both
  // ways. Two controls and the closing point follow the new node, which makes it the fourth from
  // the end.
  EXPECT_EQ(path.points[path.points.size() - 4], (Point{70711, -70711}));

  choose(path, {path.points.size() - 4});
  ASSERT_TRUE(deleteNodes(path));
  EXPECT_EQ(path.points.size(), circle.points.size());
  // One curve in place of two only comes close to the old shape, so the limit is wider than after
  // adding.
  EXPECT_LT(apart(path, circle), 100);
  EXPECT_FALSE(deleteNodes(path));

  Path square = shapes::rectangle(0, 0, 100, 100);
  // Deleting the node where a closed path begins moves the beginning to the next node, and the
  // path stays closed.
  choose(square, {0});
  ASSERT_TRUE(deleteNodes(square));
  Path triangle = line({{100, 0}, {100, 100}, {0, 100}});
  triangle.close();
  EXPECT_EQ(square, triangle);
  enableAll(square);
  ASSERT_TRUE(deleteNodes(square));
  EXPECT_TRUE(square.isEmpty());
}

TEST(Nodes, EndsOfOpenLinesAreNoInnerNodes) {
  Path path = shapes::rectangle(0, 0, 100, 100);
  path.append(line({{0, 0}, {50, 50}}));
  // The rectangle takes the points 0 to 4, so 5 and 6 are the two ends of the open line.
  for (const std::size_t point : {1, 5, 6}) setEnabled(path, point);
  EXPECT_EQ(enabledCount(path), 3u);
  EXPECT_EQ(enabledInnerCount(path), 1u);
}

TEST(Nodes, AddedNodeIsTheOnlyEnabledOne) {
  Path path = line({{0, 0}, {100, 0}, {100, 100}});
  enableAll(path);
  EXPECT_EQ(addNode(path, 2, 0.25), 2u);
  EXPECT_EQ(path.points[2], (Point{100, 25}));
  EXPECT_EQ(enabledCount(path), 1u);
  // At t = 0 the place is the node where the segment starts. That node is enabled and returned,
  // and no point is added.
  EXPECT_EQ(addNode(path, 3, 0), 2u);
  EXPECT_EQ(path.points.size(), 4u);
}

TEST(Nodes, BreakingAndJoiningUndoEachOther) {
  const Path square = shapes::rectangle(0, 0, 100, 100);
  Path path = square;
  choose(path, {2});
  ASSERT_TRUE(breakNodes(path));
  // Breaking a closed path at one node opens it there. The path now begins and ends at that node,
  // and both ends are enabled, ready to be joined again.
  Path open = line({{100, 100}, {0, 100}, {0, 0}, {100, 0}, {100, 100}});
  choose(open, {0, 4});
  EXPECT_EQ(path, open);
  EXPECT_FALSE(breakNodes(path));

  choose(path, {2});
  ASSERT_TRUE(breakNodes(path));
  EXPECT_EQ(subpathsOf(path).size(), 2u);
  EXPECT_EQ(path.points.size(), 6u);
  ASSERT_TRUE(joinNodes(path));
  // The two ends lie on the same place, so joining them closes the path.
  choose(path, {0, 4});
  ASSERT_TRUE(joinNodes(path));
  EXPECT_EQ(path.points.size(), 5u);
  // The path now begins at another corner than the square did, so the boxes are compared instead
  // of the paths.
  EXPECT_EQ(bounds(path), bounds(square));
  EXPECT_TRUE(path.types.front().isClosed());
  EXPECT_FALSE(joinNodes(path));
}

TEST(Nodes, MirroredHalvesAreSmoothWhereTheyWereJoined) {
  Path path;
  path.moveTo({0, 0});
  path.curveTo({0, 500}, {500, 1000}, {1000, 1000});
  path.moveTo({2000, 0});
  path.curveTo({2000, 500}, {1500, 1000}, {1000, 1000});
  // Points 3 and 7 are the ends that meet at (1000, 1000). The second half must be reversed to
  // follow the first, and then the controls on either side, at x = 500 and x = 1500, lie on one
  // line through the node.
  choose(path, {3, 7});
  ASSERT_TRUE(joinNodes(path));
  EXPECT_EQ(path.types[3].joint(), Joint::smooth);
}

TEST(Nodes, EndsOfTwoSubpathsMeetWhicheverWayTheyRun) {
  struct Case {
    std::size_t first, second;
    std::vector<Point> joined, connected;
  };
  // Points 0 and 1 are the ends of the first line, 2 and 3 those of the second. Joining puts one
  // node half-way between the chosen ends, such as 15 between 10 and 20, while connecting keeps
  // both and draws a line between them. Lines are reversed where needed, so the result may begin
  // at either one.
  const Case cases[] = {
      {1, 2, {{0, 0}, {15, 0}, {30, 0}}, {{0, 0}, {10, 0}, {20, 0}, {30, 0}}},
      {1, 3, {{0, 0}, {20, 0}, {20, 0}}, {{0, 0}, {10, 0}, {30, 0}, {20, 0}}},
      {0, 2, {{30, 0}, {10, 0}, {10, 0}}, {{30, 0}, {20, 0}, {0, 0}, {10, 0}}},
      {0, 3, {{20, 0}, {15, 0}, {10, 0}}, {{20, 0}, {30, 0}, {0, 0}, {10, 0}}},
  };
  for (const Case& c : cases) {
    Path path = line({{0, 0}, {10, 0}});
    path.append(line({{20, 0}, {30, 0}}));
    choose(path, {c.first, c.second});
    Path connected = path;
    ASSERT_TRUE(joinNodes(path));
    ASSERT_TRUE(connectNodes(connected));
    EXPECT_EQ(path.points, c.joined);
    EXPECT_EQ(connected.points, c.connected);
  }
  // Three nodes closed by a line are a triangle; a single line can't be closed into a point.
  Path path = line({{0, 0}, {100, 0}, {50, 100}});
  choose(path, {0, 2});
  ASSERT_TRUE(connectNodes(path));
  EXPECT_EQ(path.points.size(), 4u);
  EXPECT_TRUE(path.types.back().isClosed());
  Path single = line({{0, 0}, {100, 0}});
  enableAll(single);
  EXPECT_FALSE(joinNodes(single));
}

TEST(Nodes, LinesAndCurvesTurnIntoEachOther) {
  const Path square = shapes::rectangle(0, 0, 300, 300);
  Path path = square;
  enableAll(path);
  ASSERT_TRUE(toCurves(path));
  // Each of the four sides gets two controls at its thirds: 1 + 4 * 3 = 13 points.
  EXPECT_EQ(path.points.size(), 13u);
  EXPECT_EQ(path.points[1], (Point{100, 0}));
  EXPECT_FALSE(toCurves(path));
  ASSERT_TRUE(toLines(path));
  enableAll(path, false);
  EXPECT_EQ(path, square);
}

TEST(Nodes, JointsHoldWhileNodesAndControlsMove) {
  Path path;
  path.moveTo({0, 0});
  path.lineTo({1000, 0});
  path.curveTo({1300, 400}, {2000, 900}, {3000, 1000});
  path.curveTo({3500, 1000}, {4000, 500}, {4000, 0});
  choose(path, {1, 4});
  ASSERT_TRUE(setJoints(path, Joint::smooth));
  // The control was 500 from its node (300 across, 400 up). It keeps that distance and is turned
  // into the direction of the line before it.
  EXPECT_EQ(path.points[2], (Point{1500, 0}));
  EXPECT_EQ(path.types[1].joint(), Joint::smooth);

  // The line turns, and the curve behind it follows.
  choose(path, {0});
  ASSERT_TRUE(moveNodes(path, {1000, -500}));
  // The line now rises from (1000, -500) to (1000, 0), so the control stands 500 straight above
  // the node.
  EXPECT_EQ(path.points[2], (Point{1000, 500}));

  ASSERT_TRUE(moveControl(path, 5, {3000, 1600}));
  // With one control straight above the node, a smooth joint needs the other straight below it.
  const RealPoint node = path.points[4], before = node - path.points[3];
  EXPECT_NEAR(before.x, 0, 1);
  EXPECT_GT(before.y, 0);
  choose(path, {4});
  ASSERT_TRUE(setJoints(path, Joint::symmetrical));
  ASSERT_TRUE(moveControl(path, 3, {2800, 900}));
  // A symmetrical joint mirrors the control at the node (3000, 1000): 200 left and 100 down
  // becomes 200 right and 100 up.
  EXPECT_EQ(path.points[5], (Point{3200, 1100}));
  EXPECT_EQ(enabledCount(path), 1u);

  // Open ends have no joint.
  choose(path, {0});
  EXPECT_FALSE(setJoints(path, Joint::smooth));
}

TEST(Nodes, BentSegmentRunsThroughThePlaceItIsPulledTo) {
  Path path = shapes::rectangle(0, 0, 3000, 3000);
  choose(path, {2});
  ASSERT_TRUE(bendSegment(path, 4, 0.3, {-500, 0}));
  // The left side runs down from (0, 3000), so its place at 0.3 is (0, 2100), pulled 500 to the
  // left. As a curve the side has two more points, and its end moves from 4 to 6.
  EXPECT_LT(length(segmentEndingAt(path, 6).at(0.3) - RealPoint{-500, 2100}), 1);
  EXPECT_TRUE(path.types[2].isEnabled());
  EXPECT_EQ(enabledCount(path), 1u);
}

TEST(Nodes, AlignAndTransformTakeOnlyTheEnabledOnes) {
  Path path = line({{0, 0}, {10, 20}, {30, 50}, {70, 80}});
  choose(path, {1, 2});
  Path turned = path;
  ASSERT_TRUE(alignNodes(path, true, false));
  EXPECT_EQ(path.points, (std::vector<Point>{{0, 0}, {30, 20}, {30, 50}, {70, 80}}));
  ASSERT_TRUE(transformNodes(turned, Matrix::rotation(90)));
  // A quarter turn about the origin takes (x, y) to (-y, x).
  EXPECT_EQ(turned.points, (std::vector<Point>{{0, 0}, {-20, 10}, {-50, 30}, {70, 80}}));
}

TEST(Nodes, ReducingKeepsToTheToleranceAndSmoothingTakesTheNoise) {
  // A circle of 400 nodes, a little shaken.
  std::mt19937 random(5);
  std::uniform_int_distribution<int> noise(-60, 60);
  const Path circle = shapes::circle({0, 0}, 100000);
  const geometry::Ruler ruler(circle);
  Path exact, shaken;
  for (int i = 0; i < 400; ++i) {
    const Point p = rounded(ruler.at(ruler.length() * i / 400).point);
    const Point q{p.x + noise(random), p.y + noise(random)};
    i == 0 ? exact.moveTo(p) : exact.lineTo(p);
    i == 0 ? shaken.moveTo(q) : shaken.lineTo(q);
  }
  exact.close();
  shaken.close();
  enableAll(exact);
  enableAll(shaken);
  Path curves = exact;
  toCurves(curves);
  ASSERT_TRUE(reduceNodes(curves, 50));
  EXPECT_LE(enabledCount(curves), 8u);
  EXPECT_LT(apart(curves, exact), 60);
  // What is left can't be thinned out further within a tolerance of 1.
  EXPECT_FALSE(reduceNodes(curves, 1));

  ASSERT_TRUE(smoothNodes(shaken, 0.01));
  EXPECT_LE(enabledCount(shaken), 12u);
  // The shaking moves a node by at most 85, so the limit leaves room for what smoothing itself
  // shifts.
  EXPECT_LT(apart(shaken, circle), 400);
  EXPECT_EQ(shaken.types.front().joint(), Joint::smooth);

  // What is not enabled stays.
  Path half = exact;
  for (std::size_t i = 0; i < 200; ++i) setEnabled(half, i, false);
  ASSERT_TRUE(reduceNodes(half, 50));
  EXPECT_TRUE(std::equal(half.points.begin(), half.points.begin() + 200, exact.points.begin()));
  Path corner = shapes::rectangle(0, 0, 1000, 1000);
  enableAll(corner);
  // Leaving out any corner would cut off far more than 10 units.
  EXPECT_FALSE(reduceNodes(corner, 10));
}

TEST(Nodes, WhateverIsDoneInAnyOrderThePathStaysWhole) {
  for (int seed = 0; seed < 300; ++seed) {
    std::mt19937 random(seed);
    // The end must be above 0. The loop below stops once the path is empty, so there is a point to
    // draw from.
    const auto number = [&](int end) { return int(random() % end); };
    // A grid of 25 places makes nodes fall on each other often, which brings up segments without
    // length and ends that already meet.
    const auto place = [&] { return Point{number(5) * 1000, number(5) * 1000}; };
    Path path;
    for (int i = 0; i < 3; ++i) {
      path.moveTo(place());
      for (int k = number(5); k > 0; --k) {
        number(2) ? path.lineTo(place()) : path.curveTo(place(), place(), place());
      }
      if (number(2)) path.close();
    }
    for (int step = 0; step < 40 && !path.isEmpty(); ++step) {
      enableAll(path, false);
      for (std::size_t i = 0; i < path.types.size(); ++i) {
        if (!path.types[i].isControl() && number(3) == 0) setEnabled(path, i);
      }
      // May be a control or the start of a subpath. Just addNode is guarded against that;
      // moveControl and bendSegment have to cope with any point.
      const std::size_t point = std::size_t(number(int(path.points.size())));
      const Joint joint = Joint(number(3));
      // The results are ignored, because an edit may rightly find nothing to do. What counts is
      // the state of the path after it.
      switch (number(17)) {
        case 0:
          addNodes(path);
          break;
        case 1:
          if (path.types[point].isSegmentEnd()) addNode(path, point, 0.4);
          break;
        case 2:
          if (number(3) == 0) deleteNodes(path);
          break;
        case 3:
          breakNodes(path);
          break;
        case 4:
          joinNodes(path);
          break;
        case 5:
          connectNodes(path);
          break;
        case 6:
          toLines(path);
          break;
        case 7:
          toCurves(path);
          break;
        case 8:
          setJoints(path, joint);
          break;
        case 9:
          moveNodes(path, place());
          break;
        case 10:
          moveControl(path, point, place());
          break;
        case 11:
          bendSegment(path, point, 0.5, place());
          break;
        case 12:
          reduceNodes(path, 300);
          break;
        case 13:
          smoothNodes(path, 0.3);
          break;
        case 14:
          fillet(path, 200);
          break;
        case 15:
          scallop(path, 300);
          break;
        case 16:
          extendEnds(path, number(2));
          break;
      }
      ASSERT_TRUE(path.isWellFormed()) << seed;
      // The last point of a subpath carries the mark for closed, and a closed one ends exactly
      // where it began. Each edit has to keep both in step. The seed in the message is enough to
      // repeat a failure.
      for (const geometry::Subpath& subpath : subpathsOf(path)) {
        ASSERT_EQ(path.types[subpath.last].isClosed(), subpath.closed) << seed;
        if (subpath.closed) {
          ASSERT_EQ(path.points[subpath.first], path.points[subpath.last]) << seed;
        }
      }
      // Adding nodes again and again can nearly double the path each time, so a run ends before it
      // gets slow.
      if (path.points.size() > 3000) break;
    }
  }
}
