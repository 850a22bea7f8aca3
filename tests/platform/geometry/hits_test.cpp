/*
 * Checks which places and rectangles touch the fill or the outline of a path, and which place on a
 * path is nearest to a point. The examples sit just beside a border or level with a node, where a
 * wrong rule or a wrong count would show.
 */
#include "geometry/Hits.h"

#include <gtest/gtest.h>

#include "platform/geometry/shapes.h"

using geometry::FillRule;
using geometry::Path;

TEST(Hits, HolesFollowTheFillRule) {
  // Both circles run the same way, so the winding number inside the inner one is 2. That is filled
  // by the non-zero rule and left empty by the even-odd rule.
  Path ring = shapes::circle({0, 0}, 1000);
  ring.append(shapes::circle({0, 0}, 500));
  EXPECT_FALSE(isInFill(ring, {100, 100}, FillRule::evenOdd));
  EXPECT_TRUE(isInFill(ring, {100, 100}, FillRule::nonZero));
  for (const FillRule rule : {FillRule::evenOdd, FillRule::nonZero}) {
    EXPECT_TRUE(isInFill(ring, {0, 750}, rule));
    // Level with nodes, where a careless count goes wrong.
    EXPECT_TRUE(isInFill(ring, {-750, 0}, rule));
    EXPECT_FALSE(isInFill(ring, {-1001, 0}, rule));
    EXPECT_FALSE(isInFill(ring, {-900, 1000}, rule));
  }
}

TEST(Hits, OpenPathsAreFilledAsIfClosedButTheirOutlineIsNot) {
  Path corner;
  corner.moveTo({0, 0});
  corner.lineTo({1000, 0});
  corner.lineTo({1000, 1000});
  EXPECT_TRUE(isInFill(corner, {700, 300}));
  // The rectangle lies across the diagonal from (1000, 1000) back to (0, 0), which bounds the fill
  // but was never drawn.
  const Rect onClosingLine = Rect::between({490, 495}, {500, 510});
  EXPECT_FALSE(touchesOutline(corner, onClosingLine));
  EXPECT_TRUE(touchesFill(corner, onClosingLine));
}

TEST(Hits, RectanglesTouchTheCurveAndNotItsControls) {
  const Path circle = shapes::circle({0, 0}, 1000);
  struct Case {
    Rect rect;
    bool outline, fill;
  };
  // On the diagonal the circle passes through about (707, 707). A rectangle with its nearest
  // corner at (708, 708) misses it, one from 700 to 712 lies across it.
  const Case cases[] = {
      {{708, 720, 720, 708}, false, false},      // between the curve and its hull
      {{700, 712, 712, 700}, true, true},        // on the curve
      {{-10, 10, 10, -10}, false, true},         // wholly inside
      {{-2000, 2000, 2000, -2000}, true, true},  // around everything
      {{1000, 5, 1200, -5}, true, true},         // borders count
      {{1001, 5, 1200, -5}, false, false},      {Rect{}, false, false},
  };
  for (const Case& c : cases) {
    EXPECT_EQ(touchesOutline(circle, c.rect), c.outline) << &c - cases;
    EXPECT_EQ(touchesFill(circle, c.rect), c.fill) << &c - cases;
  }
}

TEST(Hits, NearestPlaceNamesItsSegment) {
  const Path square = shapes::rectangle(0, 0, 1000, 1000);
  // The nearest side runs from (1000, 0) to (1000, 1000) and ends at point 2. The place lies a
  // quarter of the way up it, 10 away.
  const auto place = nearestPlace(square, {990, 250});
  ASSERT_TRUE(place);
  EXPECT_EQ(place->last, 2u);
  EXPECT_DOUBLE_EQ(place->t, 0.25);
  EXPECT_DOUBLE_EQ(place->distance, 10);
  EXPECT_FALSE(nearestPlace(square, {500, 500}, 499));
  EXPECT_FALSE(nearestPlace(Path{}, {0, 0}));
}
