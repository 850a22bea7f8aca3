/*
 * Checks lines and cubic curves against values worked out by hand, against round trips and against
 * a dense walk along the curve. The random curves come from generators with fixed seeds, so a
 * failure comes back on the next run. The tests share no state that changes.
 */
#include "geometry/Segment.h"

#include <gtest/gtest.h>

#include <numbers>
#include <random>

using geometry::Segment;

namespace {

const Segment quarterCircle =
    Segment::curve({1e6, 0}, {1e6, 552284.75}, {552284.75, 1e6}, {0, 1e6});

Segment randomCurve(std::mt19937& random) {
  std::uniform_real_distribution<double> place(-1e6, 1e6);
  const auto point = [&] { return RealPoint{place(random), place(random)}; };
  return Segment::curve(point(), point(), point(), point());
}

}  // namespace

TEST(Segment, TangentIsRightWhereAControlLiesOnItsNode) {
  const RealPoint a{0, 0}, b{300, 0}, c{300, 400};
  struct Case {
    Segment segment;
    RealPoint atStart, atEnd;
  };
  // A control on its node gives no direction, so the tangent comes from the next point that lies
  // apart: from a to c it is (300, 400) / 500 = (0.6, 0.8). Where all four points are equal, the
  // zero vector is expected.
  const Case cases[] = {
      {Segment::line(a, c), {0.6, 0.8}, {0.6, 0.8}},
      {Segment::curve(a, a, b, c), {1, 0}, {0, 1}},
      {Segment::curve(a, b, c, c), {1, 0}, {0, 1}},
      {Segment::curve(a, a, c, c), {0.6, 0.8}, {0.6, 0.8}},
      {Segment::curve(a, a, a, c), {0.6, 0.8}, {0.6, 0.8}},
      {Segment::curve(a, a, a, a), {0, 0}, {0, 0}},
  };
  for (const Case& c : cases) {
    EXPECT_LT(length(c.segment.tangent(0) - c.atStart), 1e-9) << &c - cases;
    EXPECT_LT(length(c.segment.tangent(1) - c.atEnd), 1e-9) << &c - cases;
  }
}

TEST(Segment, LengthAndParameterLeadToEachOther) {
  // One cubic strays from a true circle by up to about 0.03 percent of the radius, hence the wide
  // tolerance.
  EXPECT_NEAR(quarterCircle.length(), 1e6 * std::numbers::pi / 2, 300);
  EXPECT_NEAR(quarterCircle.parameterAt(quarterCircle.length() / 2), 0.5, 1e-9);

  std::mt19937 random(1);
  for (int i = 0; i < 200; ++i) {
    const Segment s = randomCurve(random);
    const double whole = s.length(), t = s.parameterAt(whole * i / 199);
    EXPECT_NEAR(s.lengthTo(t), whole * i / 199, 0.01);
    EXPECT_NEAR(s.part(0, 0.3).length() + s.part(0.3, 1).length(), whole, 0.01);
  }
  // A line without length must give 0 for a length beyond its end, not a division by zero.
  EXPECT_EQ(Segment::line({5, 5}, {5, 5}).parameterAt(10), 0);
}

TEST(Segment, NearestPointAndBoxAgreeWithAFineWalk) {
  std::mt19937 random(2);
  for (int i = 0; i < 300; ++i) {
    const Segment s = randomCurve(random);
    const RealPoint p = randomCurve(random).start;
    const Segment::Nearest nearest = s.nearest(p);
    EXPECT_LT(length(s.at(nearest.t) - nearest.point), 1e-6);
    double best = HUGE_VAL;
    geometry::Box walked;
    for (int k = 0; k <= 2000; ++k) {
      best = std::min(best, length(s.at(k / 2000.0) - p));
      walked.include(s.at(k / 2000.0));
    }
    const double found = std::sqrt(nearest.squaredDistance);
    EXPECT_LE(found, best + 1e-6);
    // One step of the walk can span thousands of units, so it may pass the nearest point at some
    // distance. At an extreme of the box the curve turns, and there the walk misses by less than
    // 1.
    EXPECT_NEAR(found, best, 2000);
    EXPECT_TRUE(s.box().grown(1e-6).contains({walked.left, walked.bottom}));
    EXPECT_NEAR(s.box().top, walked.top, 10);
    EXPECT_NEAR(s.box().right, walked.right, 10);
  }
}

TEST(Segment, LengthsHoldToTheEndsOfTheDrawingsRange) {
  // Both derivatives are 0 at t = 0.5, so the curve has a cusp there, which is hard on a numerical
  // length. The length must grow in step with the coordinates.
  const auto arch = [](double far) {
    return Segment::curve({-far, -far}, {far, far}, {-far, far}, {far, -far}).length();
  };
  EXPECT_NEAR(arch(352'321'536) / 352'321'536, arch(1000) / 1000, 1e-6);
}
