/*
 * Checks the search for the region around a place, enclosed by any mixture of closed shapes and
 * open lines. The fixed cases cover islands, ends that overshoot or fall short, lines drawn almost
 * twice, and lines that enclose nothing. Results are judged by their bounds, by their number of
 * subpaths or points, and by which places they hold. The last test compares regions of random
 * circles with a rule that needs no tracing.
 */
#include "geometry/Regions.h"

#include <gtest/gtest.h>

#include <random>

#include "geometry/Bounds.h"
#include "geometry/Hits.h"
#include "geometry/Subpaths.h"
#include "platform/geometry/shapes.h"

using geometry::Path;
using geometry::regionAround;

namespace {

Path line(Point a, Point b) {
  Path path;
  path.moveTo(a);
  path.lineTo(b);
  return path;
}

}  // namespace

TEST(Regions, HoldTheirIslands) {
  const Path rings[] = {shapes::circle({0, 0}, 9000), shapes::circle({0, 0}, 5000),
                        shapes::circle({0, 0}, 1000), shapes::rectangle(7000, -200, 7400, 200)};
  const Path ring = regionAround(rings, {0, 7000});
  // The border is the circle of 9000, with the circle of 5000 and the small rectangle as holes.
  // The innermost circle lies within a hole and doesn't count.
  EXPECT_EQ(subpathsOf(ring).size(), 3u);
  EXPECT_EQ(bounds(ring), bounds(rings[0]));
  EXPECT_EQ(subpathsOf(regionAround(rings, {0, 3000})).size(), 2u);
  EXPECT_EQ(subpathsOf(regionAround(rings, {8000, 0})).size(), 3u) << "islands on the way";
  const Path middle = regionAround(rings, {0, 0});
  EXPECT_EQ(bounds(middle), bounds(rings[2]));
  // With the same number of points as the circle itself, no nodes were added on the way.
  EXPECT_EQ(middle.points.size(), rings[2].points.size());
  EXPECT_TRUE(regionAround(rings, {0, 9500}).isEmpty());
}

TEST(Regions, AreEnclosedByOpenLinesThatCrossOrNearlyMeet) {
  // The last one ends 30 units before the first.
  const Path lines[] = {line({0, -500}, {0, 5000}), line({-500, 0}, {5000, 0}),
                        line({4000, -500}, {4000, 5000}), line({4500, 3000}, {30, 3000})};
  EXPECT_TRUE(regionAround(lines, {1000, 1000}).isEmpty());
  const Path region = regionAround(lines, {1000, 1000}, 50);
  // The bounds end at the crossings, so the stretches of the lines beyond them are not part of the
  // region.
  EXPECT_EQ(bounds(region), Rect::between({0, 0}, {4000, 3000}));
  EXPECT_TRUE(isInFill(region, {1000, 1000}));
  // Both end before the corner where they would cross.
  const Path sides[] = {line({40, 0}, {4000, 0}), line({4000, 0}, {4000, 3000}),
                        line({4000, 3000}, {0, 3000}), line({0, 2970}, {0, 45})};
  EXPECT_TRUE(regionAround(sides, {1000, 1000}, 30).isEmpty());
  EXPECT_EQ(bounds(regionAround(sides, {1000, 1000}, 50)), bounds(region));
}

TEST(Regions, AreEnclosedByLinesWhoseEndsWereRoundedBesideOthers) {
  for (const int beside : {-3, 0, 3}) {
    const Path lines[] = {shapes::rectangle(0, 0, 4000, 3000),
                          line({beside, 2000}, {4000 + beside, 2000})};
    for (const int gap : {0, 50}) {
      const Rect region = bounds(regionAround(lines, {1000, 1000}, gap));
      EXPECT_NEAR(region.height(), 2000, 3) << beside << ", " << gap;
    }
  }
}

// As the outline of a part and that of its face are.
TEST(Regions, EndAtALineWhereAnotherOneIsDrawnTwice) {
  for (int beside = -40; beside <= 40; ++beside) {
    // The diagonal separates the two places tested below. The other two lines cross it, and at an
    // offset of 0 the last one lies exactly on the one before. Otherwise its ends are moved to
    // opposite sides, so the two cross at a very small angle.
    const Path lines[] = {shapes::rectangle(0, 0, 900000, 600000), line({0, 0}, {900000, 600000}),
                          line({200000, 500000}, {700000, 100000}),
                          line({250000, 460000 + beside}, {650000, 140000 - beside / 2})};
    // The gap is far larger than the distance between the doubled lines, yet the region must not
    // leak across the diagonal.
    const Path region = regionAround(lines, {100000, 500000}, 5000);
    EXPECT_TRUE(isInFill(region, {100000, 500000})) << beside;
    EXPECT_FALSE(isInFill(region, {800000, 100000})) << beside;
  }
}

TEST(Regions, PassOverWhatEnclosesNothing) {
  const Path lines[] = {shapes::rectangle(0, 0, 9000, 9000), line({0, 2000}, {3000, 2000}),
                        line({3000, 2000}, {4000, 3000}), shapes::circle({5000, 3000}, 1000),
                        line({7000, 7000}, {8000, 8000})};
  const Path region = regionAround(lines, {1000, 7000});
  EXPECT_EQ(subpathsOf(region).size(), 2u) << "a line leads to the island";
  // The sum leaves no room for extra nodes where the connecting lines touch the rectangle and the
  // circle.
  EXPECT_EQ(region.points.size(), lines[0].points.size() + lines[3].points.size());
  // A curve whose controls lie on its nodes is as good as any.
  Path bow;
  bow.moveTo({0, 0});
  bow.curveTo({0, 0}, {9000, 9000}, {9000, 0});
  bow.close();
  EXPECT_EQ(regionAround({&bow, 1}, {6000, 2000}).points.size(), bow.points.size());
}

// The same circles surround all of a region. Of two circles that is all it takes to lie in it; more
// may leave several regions alike.
TEST(Regions, AreThoseThatTheSameShapesSurround) {
  for (int seed = 0; seed < 500; ++seed) {
    std::mt19937 random(seed);
    const auto number = [&](int end) { return int(random() % unsigned(end)); };
    std::vector<Path> circles;
    // Even seeds give two circles, odd ones three.
    for (int i = 0; i < 2 + seed % 2; ++i) {
      // On a grid, so that they often touch or are equal.
      circles.push_back(
          shapes::circle({number(5) * 2000, number(5) * 2000}, 2000 + number(4) * 2000));
    }
    const Point place{number(16000) - 4000, number(16000) - 4000};
    // Two places are alike if the same circles hold them both.
    const auto surroundedAlike = [&](Point p) {
      return std::ranges::all_of(
          circles, [&](const Path& c) { return isInFill(c, p) == isInFill(c, place); });
    };
    const auto isOnLine = [&](Point p) {
      return std::ranges::any_of(circles,
                                 [&](const Path& c) { return nearestPlace(c, p, 20).has_value(); });
    };
    // Close to an outline rounding decides the side, so such places prove nothing.
    if (isOnLine(place)) continue;
    const Path region = regionAround(circles, place);
    const bool isEnclosed =
        std::ranges::any_of(circles, [&](const Path& c) { return isInFill(c, place); });
    if (region.isEmpty()) {
      // No region may be returned only where no circle holds the place.
      ASSERT_FALSE(isEnclosed) << seed;
      continue;
    }
    ASSERT_TRUE(isInFill(region, place)) << seed;
    for (int i = 0; i < 100; ++i) {
      const Point p{number(20000) - 6000, number(20000) - 6000};
      if (isOnLine(p)) continue;
      const bool isInside = isInFill(region, p), isAlike = surroundedAlike(p);
      // A place inside the region must be alike. One outside must differ if there are two circles;
      // with three it may be alike and belong to a separate region, so nothing is asked of it.
      ASSERT_TRUE(isInside ? isAlike : circles.size() > 2 || !isAlike) << seed;
    }
  }
}
