/*
 * Checks intersections of lines and curves, then distances along a path and cuts at them. Fixed
 * cases pin down exact counts, while random pairs are compared with a slow walk that chops both
 * segments into short chords and tests the chords of one against those of the other. The ruler
 * tests turn a distance into a place and back again, and the last one cuts a circle by such
 * distances.
 */
#include "geometry/Crossings.h"

#include <gtest/gtest.h>

#include <random>

#include "geometry/Ruler.h"
#include "platform/geometry/shapes.h"

using geometry::Crossing;
using geometry::Segment;

TEST(Crossings, TwoCurvesMayCrossNineTimesAndOneItself) {
  // Two cubics cross at most nine times. The second curve is the first with x and y swapped, which
  // brings out all nine.
  const Segment wave = Segment::curve({-3000, -3100}, {-1000, 15500}, {1000, -15500}, {3000, 3100});
  const Segment steep =
      Segment::curve({-3100, -3000}, {15500, -1000}, {-15500, 1000}, {3100, 3000});
  EXPECT_EQ(crossings(wave, steep).size(), 9u);

  // The controls overtake each other in x, so the curve loops. It is symmetrical about x = 500 and
  // meets itself there.
  const Segment loop = Segment::curve({0, 0}, {3000, 2000}, {-2000, 2000}, {1000, 0});
  const auto crossing = selfCrossing(loop);
  ASSERT_TRUE(crossing);
  EXPECT_LT(crossing->t, crossing->u);
  EXPECT_LT(length(loop.at(crossing->t) - loop.at(crossing->u)), 1e-6);
}

TEST(Crossings, AreFoundWhereverAFineWalkFindsThem) {
  std::mt19937 random(3);
  std::uniform_real_distribution<double> place(0, 100000);
  const auto point = [&] { return RealPoint{place(random), place(random)}; };
  for (int i = 0; i < 200; ++i) {
    const Segment a = Segment::curve(point(), point(), point(), point());
    const Segment b = i % 2 == 0 ? Segment::line(point(), point())
                                 : Segment::curve(point(), point(), point(), point());
    const auto found = crossings(a, b);
    for (const Crossing& c : found) {
      EXPECT_LT(length(a.at(c.t) - b.at(c.u)), 0.5);
      EXPECT_LT(length(a.at(c.t) - c.point), 0.5);
    }
    constexpr int steps = 300;
    std::size_t walked = 0;
    for (int k = 0; k < steps; ++k) {
      const RealPoint p = a.at(double(k) / steps), v = a.at((k + 1.0) / steps) - p;
      for (int m = 0; m < steps; ++m) {
        const RealPoint q = b.at(double(m) / steps), w = b.at((m + 1.0) / steps) - q;
        // Solves p + t*v = q + u*w by crossing both sides with w, then with v. For parallel chords
        // the sine is 0 and the quotients are infinite or NaN, which fail the test below and count
        // as no crossing.
        const double sine = cross(v, w), t = cross(q - p, w) / sine, u = cross(q - p, v) / sine;
        // The ranges are half open, so a crossing at the joint of two chords is counted once.
        walked += t >= 0 && t < 1 && u >= 0 && u < 1;
      }
    }
    EXPECT_EQ(found.size(), walked) << i;
    if (b.isLine) {
      const auto onLine = crossingsWithLine(a, b.start, b.end);
      EXPECT_EQ(std::ranges::count_if(onLine, [](auto& c) { return c.u >= 0 && c.u <= 1; }),
                std::ptrdiff_t(found.size()));
    }
  }
}

TEST(Crossings, EndsCountAndSharedStretchesHaveOnlyTheirEnds) {
  const Segment level = Segment::line({0, 0}, {1000, 0});
  EXPECT_EQ(crossings(level, Segment::line({500, 0}, {500, 900})).size(), 1u);
  // The lines share the stretch from x = 600 to 1000, and just its two ends are reported.
  EXPECT_EQ(crossings(level, Segment::line({600, 0}, {3000, 0})).size(), 2u);
  const Segment arc = Segment::curve({0, 0}, {0, 55000}, {45000, 100000}, {100000, 100000});
  EXPECT_EQ(crossings(arc, arc).size(), 2u);
  EXPECT_EQ(crossings(arc, arc.part(0.2, 0.7)).size(), 2u);
  EXPECT_FALSE(selfCrossing(arc));
  EXPECT_TRUE(crossingsWithLine(arc, {5, 5}, {5, 5}).empty());
}

TEST(Ruler, DistancesAndPlacesLeadToEachOther) {
  geometry::Path path = shapes::rectangle(0, 0, 1000, 500);
  const geometry::Ruler ruler(path);
  EXPECT_DOUBLE_EQ(ruler.length(), 3000);
  // 1000 along the bottom leaves 200 up the right side, hence (1000, 200) and an upward direction.
  const auto place = ruler.at(1200);
  EXPECT_EQ(place.point, (RealPoint{1000, 200}));
  EXPECT_EQ(place.direction, (RealPoint{0, 1}));
  EXPECT_DOUBLE_EQ(ruler.distanceOf(place.last, place.t), 1200);
  EXPECT_DOUBLE_EQ(ruler.nearestDistance({1100, 200}), 1200);
  EXPECT_EQ(ruler.at(-5).point, (RealPoint{0, 0}));
  EXPECT_EQ(ruler.at(9999).point, (RealPoint{0, 0}));
  EXPECT_EQ(geometry::Ruler(geometry::Path()).at(3).point, RealPoint());
}

TEST(Ruler, CutsLeaveNoEmptyPartsAndShareTheirEnds) {
  const geometry::Path circle = shapes::circle({0, 0}, 100000);
  const double whole = geometry::Ruler(circle).length();
  // The cuts at 0, at the whole length and beyond it add nothing, and the repeated quarter counts
  // once. Three cuts remain and make four parts.
  const auto parts =
      cutAt(circle, {0, whole / 8, whole / 4, whole / 4, whole * 0.6, whole, 2 * whole});
  ASSERT_EQ(parts.size(), 4u);
  for (std::size_t i = 0; i + 1 < parts.size(); ++i) {
    EXPECT_EQ(parts[i].points.back(), parts[i + 1].points.front());
  }
  EXPECT_EQ(parts[1].points.back(), (Point{0, 100000}));
  EXPECT_EQ(parts.back().points.back(), circle.points.back());
}
