#include <gtest/gtest.h>

#include "document/CDrawingProfile.h"

TEST(DrawingPlanes, LieBetweenTheProjectedAxes) {
  const CDrawingProfile usual;
  struct Case {
    EDrawingPlane plane;
    double a, b, d, e;
  };
  for (const Case& c : {Case{EDrawingPlane::flat, 1, 0, 0, 1},
                        Case{EDrawingPlane::xy, 0.70711, 0, -0.40825, 0.8165},
                        Case{EDrawingPlane::zy, 0.70711, 0, 0.40825, 0.8165},
                        Case{EDrawingPlane::xz, 0.70711, 0.70711, -0.40825, 0.40825}}) {
    const Matrix m = usual.matrixOf(c.plane);
    EXPECT_NEAR(m.a, c.a, 1e-5);
    EXPECT_NEAR(m.b, c.b, 1e-5);
    EXPECT_NEAR(m.d, c.d, 1e-5);
    EXPECT_NEAR(m.e, c.e, 1e-5);
  }
  EXPECT_TRUE(usual.isValid());
  CDrawingProfile flattened;
  flattened.xAxis = 270 * angleUnitsPerDegree;
  EXPECT_FALSE(flattened.isValid()) << "the x axis lies on the y axis";
}
