/*
 * Checks the division of a path into equal stretches with a gap between neighbours. Lengths are
 * measured with a ruler, and the ends of the stretches must lie on the path they came from.
 */
#include "geometry/Dividing.h"

#include <gtest/gtest.h>

#include "geometry/Hits.h"
#include "geometry/Ruler.h"
#include "platform/geometry/shapes.h"

using geometry::divided;
using geometry::Path;

TEST(Dividing, GivesEqualStretchesWithGaps) {
  Path open;
  open.moveTo({0, 0});
  open.lineTo({1000, 0});
  const Path square = shapes::rectangle(0, 0, 1000, 1000), circle = shapes::circle({0, 0}, 10000);
  struct Case {
    const Path& path;
    int count;
    double gap, length;
  };
  // An open line has one gap fewer than stretches: (1000 - 100) / 2 = 450. A closed one has as
  // many: (4000 - 4 * 200) / 4 = 800.
  for (const Case& c : {Case{open, 2, 100, 450}, Case{square, 4, 0, 1000},
                        Case{square, 4, 200, 800}, Case{circle, 7, 500, 2 * 31423.0 / 7 - 500}}) {
    const std::vector<Path> stretches = divided(c.path, c.count, c.gap);
    ASSERT_EQ(stretches.size(), std::size_t(c.count));
    for (const Path& stretch : stretches) {
      EXPECT_NEAR(geometry::Ruler(stretch).length(), c.length, 3);
      for (const Point place : {stretch.points.front(), stretch.points.back()})
        EXPECT_TRUE(nearestPlace(c.path, place, 1));
    }
  }
  // Half of the gap lies on either side of the path's start.
  EXPECT_EQ(divided(square, 4, 200).front().points.front(), Point(100, 0));
  Path both = square;
  both.append(open);
  EXPECT_EQ(divided(both, 3, 10).size(), 6u);
}

TEST(Dividing, NeedsRoomForTheGaps) {
  Path open;
  open.moveTo({0, 0});
  open.lineTo({1000, 0});
  // Two gaps of 500 use up the whole line.
  EXPECT_TRUE(divided(open, 3, 500).empty());
  EXPECT_TRUE(divided(open, 1, 0).empty());
}
