/*
 * Fits curves to a line of many shaken points and checks that few nodes are left, that real
 * corners stay corners, and that the result runs close to the points.
 */
#include "geometry/PointFit.h"

#include <gtest/gtest.h>

#include <numbers>

#include "geometry/Hits.h"

TEST(PointFit, HandDrawnLineGetsFewCurvesAndKeepsItsCorner) {
  // Half a circle to the right, then straight back.
  geometry::LineDrawnByHand drawn;
  for (int i = 0; i <= 100; ++i) {
    const double angle = std::numbers::pi * (i / 100.0 - 0.5);
    const double shake = i % 2 ? 40 : -40;
    drawn.points.push_back(RealPoint{std::cos(angle), std::sin(angle)} * (50000 + shake));
  }
  // Leads down the diameter in steps of 2000 and stops one step short of the start, which closing
  // adds. The two corners are where arc and diameter meet.
  for (int i = 1; i < 50; ++i) drawn.points.push_back({0, 50000.0 - i * 2000});
  drawn.closed = true;

  const geometry::Path path = fitLine(drawn, 200);
  EXPECT_TRUE(path.types.front().isClosed());
  int corners = 0;
  std::size_t nodes = 0;
  for (std::size_t i = 0; i < path.types.size(); ++i) {
    if (!path.types[i].isNode()) continue;
    ++nodes;
    corners += path.types[i].joint() == geometry::Joint::cusp;
  }
  EXPECT_LE(nodes, 6u);
  EXPECT_EQ(corners, 2);
  for (const RealPoint p : drawn.points) EXPECT_LT(nearestPlace(path, p)->distance, 250);

  EXPECT_TRUE(geometry::fitLine({}, 100).isEmpty());
  // Two equal points leave a single one, with no segment.
  EXPECT_EQ(geometry::fitLine({{{5, 5}, {5, 5}}}, 100).points.size(), 1u);
}
