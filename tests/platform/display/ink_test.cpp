/*
 * Checks at two scales that a mitred outline around a wall cut by an ellipse stays close to the
 * cut.
 */
#include "display/Ink.h"

#include <gtest/gtest.h>

#include "geometry/Areas.h"
#include "geometry/Shapes.h"

TEST(Ink, GrowsNoSpikesWhereAWallTouchesTheEllipseInFrontOfIt) {
  const Rect wall{0, 10000, 4000, 0};
  const geometry::Path seen =
      geometry::trim(geometry::rectangle(wall), geometry::ellipse({0, 10800, 4000, 9200}));
  const geometry::Pen pen{.width = 500, .join = geometry::Join::mitred, .sharpestMitre = 5};
  for (const double scale : {0.005, 0.1}) {
    const Matrix toPixels = Matrix::scaling(scale, scale);
    geometry::Polylines area;
    display::ink(seen, toPixels, pen, toPixels, {.visible = {-1e6, -1e6, 1e6, 1e6}}, area);
    // The wall ends at 10000 and half the pen adds 250; the extra pixel allows for rounding.
    for (const RealPoint p : area.points) EXPECT_LT(p.y, 10300 * scale + 1);
  }
}
