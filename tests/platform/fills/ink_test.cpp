/*
 * Checks the lines that inkOf draws for a hatch and the point where an arrowhead lets its line
 * end. A fill, the frame of its object and the area to draw go into inkOf; pairs of points, one
 * pair to a line, come out with their pen. The arrowheads are taken from a library or made from a
 * path by fromShape.
 */
#include "fills/Ink.h"

#include <gtest/gtest.h>

#include "fills/Library.h"
#include "geometry/Bounds.h"

using namespace fills;

namespace {

constexpr Rect box{0, 100000, 100000, 0};

Fill hatchOf(HatchLines lines) {
  Fill fill;
  fill.content.emplace<Hatch>().lines = {std::move(lines)};
  return fill;
}

HatchLines level(std::int32_t spacing) {
  HatchLines lines;
  lines.angle = 0;
  lines.spacing = spacing;
  lines.pen = Outline(1000);
  return lines;
}

}  // namespace

TEST(Hatch, LinesKeepTheirDistanceAndStandOnTheObject) {
  const Fill fill = hatchOf(level(10000));
  const Frame frame{box, Matrix::translation(3000, 4000)};
  const auto inks = inkOf(fill, frame, frame.toPage.mapBox(box), 0);
  ASSERT_EQ(inks.size(), 1u);
  // Lines lie at 0, 10000 and so on up to 100000, both edges included: 11 lines of two points.
  ASSERT_EQ(inks[0].lines.points.size(), 2u * 11);
  EXPECT_EQ(inks[0].lines.points[0], (Point{3000, 4000}));
  EXPECT_EQ(inks[0].lines.points[3], (Point{103000, 14000}));
  EXPECT_EQ(inks[0].pen.width, 1000);

  // An area shows the same lines as the whole.
  const auto part = inkOf(fill, frame, Rect::between({20000, 30000}, {40000, 52000}), 0);
  // Lines are counted from the object's corner at 4000, not from the area: 34000 and 44000 lie
  // within 30000 to 52000, while 54000 does not.
  ASSERT_EQ(part[0].lines.points.size(), 2u * 2);
  EXPECT_EQ(part[0].lines.points[0].y, 34000);
}

TEST(Hatch, ScalesWithItsObjectWhenToldTo) {
  Fill fill = hatchOf(level(10000));
  const Frame frame{box, Matrix::scaling(2, 3)};
  const auto distance = [&] {
    const auto inks = inkOf(fill, frame, frame.toPage.mapBox(box), 0);
    return inks[0].lines.points[2].y - inks[0].lines.points[0].y;
  };
  EXPECT_EQ(distance(), 10000);
  fill.as<Hatch>()->followsObject = true;
  EXPECT_EQ(distance(), 30000);
}

TEST(Hatch, DashesBeginAtTheOrigin) {
  HatchLines lines = level(10000);
  lines.pen.kind = OutlineKind::dashed;
  lines.pen.dashes = {4, 3};
  lines.pen.dotLength = 1000;
  lines.shift = 500;
  const auto inks =
      inkOf(hatchOf(lines), {box, {}}, Rect::between({50000, 15000}, {60000, 25000}), 0);
  ASSERT_EQ(inks[0].lines.points.size(), 2u);
  EXPECT_EQ(inks[0].lines.points[0], (Point{2 * 500 + 7 * 7000, 20000}));
  EXPECT_EQ(inks[0].pen.dashes, (std::vector<double>{4000, 3000}));
}

TEST(Hatch, IsNeverEndless) {
  const Frame huge{{0, 2000000000, 2000000000, 0}, {}};
  // A spacing of 1 would give two thousand million lines here; the number is capped.
  EXPECT_LE(inkOf(hatchOf(level(1)), huge, huge.box, 0)[0].lines.points.size(), 2u * 20001);
  // The last argument is the least distance between lines: 5000 instead of 1000 leaves 100000 /
  // 5000 + 1 = 21 lines.
  EXPECT_EQ(inkOf(hatchOf(level(1000)), {box, {}}, box, 5000)[0].lines.points.size(), 2u * 21);
}

TEST(Arrowheads, LineStopsInsideAFullOneAndInTheWallOfARing) {
  const Library library;
  // The third is a full triangle of 4 pen widths, the ninth a ring of radius 1.8 and 1.
  EXPECT_EQ(library.arrowhead(3)->lineEnd, -20000);
  // A pen width is 10000 units, and 1.4 is the middle of the wall between the radii 1 and 1.8.
  EXPECT_EQ(library.arrowhead(9)->lineEnd, -14000);
}

TEST(Arrowheads, AreMadeFromAnyShapeWithATipAtItsRightEnd) {
  geometry::Path shape;
  shape.moveTo({1000000, 1000000});
  shape.lineTo({1000000 + 4 * Arrowhead::greatestSize, 1000000 + Arrowhead::greatestSize});
  shape.lineTo({1000000, 1000000 + 2 * Arrowhead::greatestSize});
  shape.close();
  const auto arrowhead = Arrowhead::fromShape(shape);
  ASSERT_TRUE(arrowhead);
  // The shape is 4 by 2 greatest sizes, so it shrinks to a quarter and is centred on the origin.
  EXPECT_EQ(geometry::bounds(arrowhead->path),
            Rect::between({-Arrowhead::greatestSize / 2, -Arrowhead::greatestSize / 4},
                          {Arrowhead::greatestSize / 2, Arrowhead::greatestSize / 4}));
  EXPECT_EQ(arrowhead->tip, Arrowhead::greatestSize / 2);
  EXPECT_NEAR(arrowhead->lineEnd, 0, 10);

  geometry::Path line;
  line.moveTo({0, 0});
  line.lineTo({100, 0});
  // A straight open line encloses nothing and yields no arrowhead.
  EXPECT_EQ(Arrowhead::fromShape(line), nullptr);
}
