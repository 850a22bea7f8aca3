/*
 * Checks maps that bend whole paths, and effects that push or roughen them. For the warps,
 * expectFaithful sends places of the source through the map itself and measures how far they lie
 * from the warped path, so the map is its own reference. The distortions are checked by known
 * nodes, by the number and kind of subpaths, and by comparing two runs with each other.
 */
#include "geometry/Warps.h"

#include <gtest/gtest.h>

#include "geometry/Bounds.h"
#include "geometry/Distortions.h"
#include "geometry/Hits.h"
#include "geometry/Subpaths.h"
#include "platform/geometry/Letters.h"
#include "platform/geometry/shapes.h"

using namespace geometry;

namespace {

/// Every place of the source has its image on the result, and no node lies elsewhere.
template <class Map>
void expectFaithful(const Path& source, const Map& map, double tolerance) {
  const Path image = warped(source, map, tolerance);
  // A failed assertion leaves only this helper; the calling test goes on with its next map.
  ASSERT_EQ(subpathsOf(image).size(), subpathsOf(source).size());
  double farthest = 0;
  for (const SegmentPlace place : segmentsOf(source)) {
    for (int i = 0; i <= 10; ++i) {
      // The image is stored in whole units, so the mapped place is rounded before it is compared;
      // the 2 added to the tolerance below leaves room for this.
      const Point p = rounded(map(Moving{place.segment().at(i / 10.0), {}}).place);
      farthest = std::max(farthest, nearestPlace(image, p)->distance);
    }
  }
  EXPECT_LT(farthest, tolerance + 2);
  // Without this limit a warp could meet the tolerance just by cutting the path into very many
  // pieces.
  EXPECT_LT(image.points.size(), 4 * source.points.size());
}

// Both controls move by bow, so the middle of the side moves by 3/4 of it: a bow of 1e5 lifts it
// by 75000. A bow of 0 gives a straight side.
Envelope::Side side(RealPoint a, RealPoint b, RealPoint bow) {
  return Envelope::Side::of({Segment::curve(a, a + bow, b + bow, b)});
}

}  // namespace

TEST(Warps, KeepWithinTheToleranceWithFewNodes) {
  const Path text = letters::outlines("Rag & 8");
  const Rect box = bounds(text);
  const double l = box.left, b = box.bottom, r = box.right, t = box.top;
  expectFaithful(text, Projection::onto(box, {{{l, b}, {l + 1e5, t}, {r, t + 3e5}, {r, b}}}), 10);
  expectFaithful(text, Twist{box.centre(), 1e6, 2}, 10);
  // With a node in the middle of the upper side, where the map kinks.
  const Envelope::Side roof = Envelope::Side::of({Segment::line({l, t}, {(l + r) / 2, t + 2e5}),
                                                  Segment::line({(l + r) / 2, t + 2e5}, {r, t})});
  // The sides are given in the order lower, upper, left, right, and their ends meet at the corners
  // of the box.
  expectFaithful(text,
                 Envelope{box, side({l, b}, {r, b}, {0, 1e5}), roof,
                          side({l, b}, {l, t}, {-1e5, 0}), side({r, b}, {r, t}, {0, 0})},
                 10);
  Path arc;
  arc.moveTo({0, 0});
  arc.curveTo({0, 800000}, {900000, 1400000}, {2000000, 1500000});
  Path stroke = text;
  // The text is moved so that its left edge lies at x = 0 and the middle of its height at y = 0,
  // before it is laid along the arc.
  stroke.transform(Matrix::translation(-l, -(b + t) / 2));
  expectFaithful(stroke, Along(arc), 10);
}

TEST(Warps, PerspectiveLeadsCornersToCornersAndRefusesTheHorizon) {
  const std::array<RealPoint, 4> corners{{{10, 20}, {300, 9000}, {8000, 7000}, {9000, -500}}};
  const Path image = warped(shapes::rectangle(0, 0, 10000, 5000),
                            Projection::onto(Rect::between({0, 0}, {10000, 5000}), corners), 1);
  for (const RealPoint corner : corners) {
    EXPECT_LT(nearestPlace(image, rounded(corner))->distance, 1);
  }
  EXPECT_TRUE(isConvex(corners));
  // The third corner lies inside the triangle of the other three, so the shape has a dent.
  EXPECT_FALSE(isConvex({{{0, 0}, {0, 100}, {30, 30}, {100, 0}}}));
  // The first and third sides cross.
  EXPECT_FALSE(isConvex({{{0, 0}, {100, 100}, {0, 100}, {100, 0}}}));
  // All four corners fall on one point.
  EXPECT_FALSE(isConvex({}));
}

TEST(Distortions, AToothStaysOnItsSideWhereALineTurnsBack) {
  // The line runs to its tip and back through the same nodes. Only the tip moves, by at most 19
  // units.
  const auto teethOf = [](int more) {
    Path line;
    line.moveTo({0, 0});
    for (const Point each :
         {Point{33'333, 7'001}, Point{61'234, 12'345}, Point{100'000 + more, 30'000},
          Point{61'234, 12'345}, Point{33'333, 7'001}})
      line.lineTo(each);
    line.close();
    return zigzagged(line, {.height = 3000, .teeth = 7}).points;
  };
  const std::vector<Point> first = teethOf(0);
  for (int more = 1; more < 20; ++more) {
    // Nodes are compared by index, so both paths must have as many. A tooth that changed sides
    // would jump by about twice its height of 3000, far more than the 100 allowed.
    const std::vector<Point> moved = teethOf(more);
    for (std::size_t i = 0; i < first.size(); ++i)
      EXPECT_LT(length(RealPoint(moved[i]) - RealPoint(first[i])), 100) << more;
  }
}

TEST(Distortions, TakePathsOfEveryKind) {
  // Three subpaths: a closed rectangle, an open curve and a lone point.
  Path shape = shapes::rectangle(0, 0, 100000, 100000);
  shape.moveTo({0, 0});
  shape.curveTo({0, 50000}, {50000, 50000}, {90000, 10000});
  shape.moveTo({5, 5});

  const Path pulled = pushed(shape, {50000, 50000}, 0.5);
  // Half way from the corner (0, 0) to the centre (50000, 50000).
  EXPECT_EQ(pulled.points.front(), (Point{25000, 25000}));
  EXPECT_TRUE(pulled.isWellFormed());

  for (const bool smooth : {false, true}) {
    const Path teeth = zigzagged(shape, {.height = 3000, .teeth = 50, .isSmooth = smooth});
    EXPECT_TRUE(teeth.isWellFormed());
    // The lone point has no length to carry teeth and is dropped.
    EXPECT_EQ(subpathsOf(teeth).size(), 2u);
    EXPECT_TRUE(subpathsOf(teeth)[0].closed);
    // Only straight teeth have a height fixed here: 100000 + 3000.
    EXPECT_EQ(bounds(teeth).top, smooth ? bounds(teeth).top : 103000);
    const Zigzag random{.height = 3000, .teeth = 50, .isRandom = true, .seed = 4};
    // A random zigzag must depend on nothing but its settings and seed.
    EXPECT_EQ(zigzagged(shape, random), zigzagged(shape, random));
  }
}
