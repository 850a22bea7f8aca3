#include "base/Geometry.h"

#include <gtest/gtest.h>

#include <limits>

TEST(Geometry, QuarterTurnsKeepRectanglesExact) {
  const Rect box = Rect::between({-30, 10}, {70, 50});
  EXPECT_EQ(Matrix::rotation(90, {20, 30}).mapBox(box), Rect::between({0, -20}, {40, 80}));
  EXPECT_EQ(Matrix::rotation(-270, {20, 30}), Matrix::rotation(90, {20, 30}));
}

TEST(Geometry, InverseLeadsBackAndASingularMatrixHasNone) {
  const Matrix m = then(Matrix::skewing(12, 0, {5, 5}), Matrix::rotation(33, {1e6, -2e6}));
  ASSERT_TRUE(m.isInvertible());
  const RealPoint back = m.inverted().map(m.map(RealPoint{123456, -654321}));
  EXPECT_NEAR(back.x, 123456, 1e-3);
  EXPECT_NEAR(back.y, -654321, 1e-3);

  EXPECT_FALSE(Matrix::scaling(1, 0).isInvertible());
  EXPECT_TRUE(Matrix::scaling(0, 3).inverted().isIdentity());
}

TEST(Geometry, CoordinatesStayInRangeHoweverFarTheyAreMapped) {
  const Point far = Matrix::scaling(1e9, -1e9).map(Point{1000, 1000});
  EXPECT_EQ(far.x, std::numeric_limits<std::int32_t>::max());
  EXPECT_EQ(far.y, -std::numeric_limits<std::int32_t>::max());
  EXPECT_EQ(toUnit(std::nan("")), 0);
}

TEST(Geometry, EmptyRectanglesTouchNothingAndVanishInUnions) {
  Rect box;
  EXPECT_TRUE(box.isEmpty());
  EXPECT_TRUE(box.grown(100).isEmpty());
  box.include(Rect{});
  EXPECT_TRUE(box.isEmpty());
  box.include(Point{3, 4});
  EXPECT_FALSE(box.isEmpty());
  EXPECT_TRUE(box.touches(Rect::between({3, 4}, {9, 9})));
  EXPECT_FALSE(box.touches(Rect{}));
}
