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

TEST(DrawingPlanes, ProjectAboutAnOriginAndBack) {
  const CDrawingPlane plane = CDrawingProfile().planeOf(EDrawingPlane::xy);
  Point points[] = {{100, 100}, {200, 100}};
  plane.TransformPointsByPlane(points, {100, 100});
  EXPECT_EQ(points[0], Point(100, 100));
  EXPECT_EQ(points[1], Point(171, 59));
  plane.TransformPointsByInverse(points, {100, 100});
  EXPECT_EQ(points[1], Point(200, 100));
  EXPECT_EQ(plane.ComposePlaneMatrix(Matrix::translation(100, 0), {100, 100}).map(Point{100, 100}),
            Point(171, 59));
  EXPECT_EQ(plane.TransformAngleByPlane(0), toAngle(330));
  EXPECT_EQ(plane.TransformAngleByInverse(toAngle(330)), 0);

  CDrawingPlane(toAngle(45), toAngle(45), 1, 1).TransformPointsByPlane(points, {});
  EXPECT_EQ(points[1], Point(200, 100)) << "a plane that is only a line maps nothing";
}
