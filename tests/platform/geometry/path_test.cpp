/*
 * Checks the stored form of a path, its bounds, and its conversion into straight lines. Malformed
 * lists of points must be recognised, and walking over them must not read past their end. Bounds
 * and lines are compared with circles of known size.
 */
#include "geometry/Path.h"

#include <gtest/gtest.h>

#include "geometry/Bounds.h"
#include "geometry/Flatten.h"
#include "platform/geometry/shapes.h"

using geometry::Path;

TEST(Path, BytesAreThoseOfStoredDrawings) {
  // Compared as plain numbers, so a change to the bits of a node type fails here even if the rest
  // of the program agrees with itself.
  const std::uint8_t expected[] = {0x0C, 0x44, 0x44, 0x44, 0x48};
  const Path square = shapes::rectangle(0, 0, 10, 10);
  ASSERT_EQ(square.types.size(), std::size(expected));
  for (std::size_t i = 0; i < std::size(expected); ++i) {
    EXPECT_EQ(square.types[i].bits(), expected[i]) << i;
  }
}

TEST(Path, BrokenPointListsAreRecognisedAndPassedOver) {
  using enum geometry::PointKind;
  const std::vector<geometry::NodeType> broken[] = {{line},
                                                    {start, control},
                                                    {start, control, control},
                                                    {start, curve},
                                                    {start, control, line, start},
                                                    {control, control, curve}};
  for (const auto& types : broken) {
    const Path path{std::vector<Point>(types.size(), Point{7, 7}), types};
    EXPECT_FALSE(path.isWellFormed());
    geometry::Polylines lines;
    // The lines are not looked at. It is enough that flattening gets through a broken list.
    flatten(path, {}, 1, lines);
    for (const auto place : segmentsOf(path)) EXPECT_LT(place.last(), types.size());
  }
  EXPECT_TRUE(Path{}.isWellFormed());
  EXPECT_TRUE(shapes::circle({}, 5).isWellFormed());
}

TEST(Path, BoundsAreThoseOfTheCurve) {
  const Path circle = shapes::circle({100, 200}, 1000);
  EXPECT_EQ(bounds(circle), Rect::between({-900, -800}, {1100, 1200}));
  // Turned by 45 degrees a circle keeps its box, though that of its points grows.
  const Rect turned = bounds(circle, Matrix::rotation(45, {100, 200}));
  EXPECT_NEAR(turned.width(), 2000, 3);
  EXPECT_NEAR(turned.height(), 2000, 3);

  EXPECT_TRUE(bounds(Path{}).isEmpty());
  Path dot;
  dot.moveTo({3, 4});
  // A single point has a box without size at its own place, unlike an empty path, whose box is
  // empty.
  EXPECT_EQ(bounds(dot), Rect::between({3, 4}, {3, 4}));
}

TEST(Flatten, StaysWithinTheToleranceAndKeepsWhatIsVisible) {
  Path circle = shapes::circle({0, 0}, 1000000);
  geometry::Polylines lines;
  // The tolerance applies after scaling, to a circle of radius 1000.
  flatten(circle, Matrix::scaling(0.001, 0.001), 0.1, lines);
  ASSERT_EQ(lines.size(), 1u);
  EXPECT_EQ(lines[0].front(), lines[0].back());
  for (std::size_t i = 1; i < lines[0].size(); ++i) {
    EXPECT_NEAR(length((lines[0][i - 1] + lines[0][i]) * 0.5), 1000, 0.4);
  }
  // A chord strays by 0.1 from a radius of 1000 when about 222 of them make the circle, so more
  // than 250 would be waste.
  EXPECT_LT(lines[0].size(), 250u);

  const geometry::Box upperRight(1, 1, 2000, 2000);
  geometry::Polylines seen;
  flatten(circle, Matrix::scaling(0.001, 0.001), 0.1, seen, &upperRight);
  // With k lines to a quarter, the whole circle has 4k + 1 points. Here the start, the k points of
  // the visible quarter and one end for each of the other three quarters remain: k + 4.
  EXPECT_EQ(seen.points.size(), lines.points.size() / 4 + 4);
}
