#include "geometry/Blending.h"

#include <gtest/gtest.h>

#include "geometry/Bounds.h"
#include "geometry/Subpaths.h"
#include "platform/geometry/Letters.h"
#include "platform/geometry/shapes.h"

using namespace geometry;

TEST(Blending, CornersTravelToCorners) {
  const Path small = shapes::rectangle(0, 0, 1000, 1000);
  Path turned = shapes::rectangle(10000, 0, 13000, 3000);
  reverse(turned);
  const Path middle = Blend(small, turned).step(0.5);
  EXPECT_EQ(middle.points.size(), 5u);
  EXPECT_EQ(bounds(middle), Rect::between({5000, 0}, {7000, 2000}));

  // Begun at another corner the square turns on its way.
  EXPECT_NE(bounds(Blend(small, turned, {1, 3}).step(0.5)), bounds(middle));
}

TEST(Blending, EndsAreTheShapesThemselves) {
  const Path a = letters::outlines("B"), b = letters::outlines("i");
  const Blend blend(a, b);
  EXPECT_EQ(bounds(blend.step(0)), bounds(a));
  EXPECT_EQ(bounds(blend.step(1)), bounds(b));
  // Three outlines against two: one of them grows from a point.
  EXPECT_EQ(subpathsOf(blend.step(0.5)).size(), 3u);
  EXPECT_TRUE(Blend(a, {}).step(0.5).isEmpty());

  Path line;
  line.moveTo({0, 0});
  line.lineTo({1000, 0});
  EXPECT_FALSE(subpathsOf(Blend(line, a).step(0.5))[0].closed);
}
