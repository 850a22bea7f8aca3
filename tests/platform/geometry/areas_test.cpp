/*
 * Tests weld, intersect, trim and exclude by what their results cover and by how few nodes they
 * keep. Random shapes are compared place by place with the logical operation on the two inputs.
 * Fixed shapes then cover shared edges, nearly equal curves, open lines and shapes without any
 * area. Coordinates are whole numbers, so the checks leave a small tolerance near outlines.
 */
#include "geometry/Areas.h"

#include <gtest/gtest.h>

#include <numbers>
#include <random>

#include "geometry/Bounds.h"
#include "geometry/Hits.h"
#include "geometry/Ruler.h"
#include "geometry/Subpaths.h"
#include "platform/geometry/shapes.h"

using geometry::FillRule;
using geometry::Path;

namespace {

// Counts only the points a path runs through, without the control points of curves. The closing
// point of a subpath isn't a separate case here: it counts if its type says so.
std::size_t nodeCount(const Path& path) {
  return std::ranges::count_if(path.types, [](geometry::NodeType type) { return type.isNode(); });
}

// Gives shapes that depend only on the seed, so a failure can be repeated from the seed that the
// test prints.
class Random {
 public:
  explicit Random(int seed) : engine_(seed) {}
  int number(int from, int to) { return std::uniform_int_distribution<int>(from, to)(engine_); }
  Point place(int from, int to) { return {number(from, to), number(from, to)}; }

  /// Crosses itself in any way.
  Path tangle() {
    Path path;
    for (int subpath = number(1, 2); subpath > 0; --subpath) {
      path.moveTo(place(0, 200000));
      for (int i = number(2, 5); i > 0; --i) {
        // One piece in three is a line on average, the others are curves.
        if (number(0, 2) == 0) {
          path.lineTo(place(0, 200000));
        } else {
          path.curveTo(place(0, 200000), place(0, 200000), place(0, 200000));
        }
      }
      path.close();
    }
    return path;
  }

  /// On a coarse grid, so that two of them often touch, share edges or are equal.
  Path part() {
    // Corners lie on multiples of 40000 and sizes are multiples of 20000, which makes exact
    // contact common. A circle takes the corner as its centre and the width as its radius.
    const Point at{number(0, 5) * 40000, number(0, 5) * 40000};
    const int width = number(1, 4) * 20000, height = number(1, 4) * 20000;
    switch (number(0, 2)) {
      case 0:
        return shapes::rectangle(at.x, at.y, at.x + width, at.y + height);
      case 1:
        return shapes::circle(at, width);
      default: {
        Path path;
        path.moveTo(at);
        path.lineTo({at.x + width, at.y});
        path.lineTo({at.x, at.y + height});
        path.close();
        return path;
      }
    }
  }

 private:
  std::mt19937 engine_;
};

}  // namespace

// Every place must belong to the result just when the operation says so.
TEST(Areas, AreRightForShapesThatCrossThemselvesTouchOrShareEdges) {
  for (int seed = 0; seed < 250; ++seed) {
    Random random(seed);
    const bool tangled = seed % 2 == 0;
    const Path a = tangled ? random.tangle() : random.part();
    const Path b = tangled ? random.tangle() : random.part();
    // The shape kind changes with each seed and the rule after every two, so four seeds cover all
    // pairs: 0 is tangled with evenOdd, 1 a part with evenOdd, 2 tangled with nonZero, 3 a part
    // with nonZero.
    const FillRule rule = seed % 4 < 2 ? FillRule::evenOdd : FillRule::nonZero;
    const Path both[] = {a, b};
    const Path welded = weld(both, rule), common = intersect(a, b, rule);
    const Path trimmed = trim(a, b, rule), excluded = exclude(a, b, rule);
    int checked = 0;
    for (int i = 0; i < 100; ++i) {
      const Point p = random.place(-50000, 250000);
      // Rounding may shift an outline a little, so a place within 15 of one could fall on either
      // side.
      if (nearestPlace(a, p, 15) || nearestPlace(b, p, 15)) continue;
      ++checked;
      const bool inA = isInFill(a, p, rule), inB = isInFill(b, p, rule);
      // Results must look the same under both rules, which fails if their outlines overlap or run
      // the wrong way.
      for (const FillRule either : {FillRule::evenOdd, FillRule::nonZero}) {
        ASSERT_EQ(isInFill(welded, p, either), inA || inB) << seed;
        ASSERT_EQ(isInFill(common, p, either), inA && inB) << seed;
        ASSERT_EQ(isInFill(trimmed, p, either), inA && !inB) << seed;
        ASSERT_EQ(isInFill(excluded, p, either), inA != inB) << seed;
      }
    }
    // At most 19 of the 100 places may be skipped, or the seed would prove too little.
    ASSERT_GT(checked, 80);
    // Places alone would miss thin slivers and stray edges. Each segment's middle must therefore
    // lie within 12 of an outline that was given.
    for (const auto place : segmentsOf(excluded)) {
      const RealPoint middle = place.segment().at(0.5);
      ASSERT_TRUE(nearestPlace(a, middle, 12) || nearestPlace(b, middle, 12)) << seed;
    }
  }
}

TEST(Areas, TilesWithSharedCurvesBecomeOneOutlineWithoutSpareNodes) {
  constexpr int count = 12, size = 40000;
  std::vector<Path> tiles;
  const auto edge = [](Path& path, Point a, Point b) {
    // The same wave from whichever side it is drawn.
    const bool back = a.x + a.y > b.x + b.y;
    // Both directions start from the end with the smaller x + y, so rounding gives the same
    // control points. From (0, 0) to (40000, 0) they are (12000, -12000) and (28000, 12000); drawn
    // back, they are just swapped.
    const RealPoint from = back ? b : a, along = RealPoint(back ? a : b) - from;
    const RealPoint across{along.y * 0.3, -along.x * 0.3};
    const Point one = rounded(from + along * 0.3 + across),
                two = rounded(from + along * 0.7 - across);
    path.curveTo(back ? two : one, back ? one : two, b);
  };
  for (int y = 0; y < count * size; y += size) {
    for (int x = 0; x < count * size; x += size) {
      Path tile;
      tile.moveTo({x, y});
      edge(tile, {x, y}, {x + size, y});
      edge(tile, {x + size, y}, {x + size, y + size});
      edge(tile, {x + size, y + size}, {x, y + size});
      edge(tile, {x, y + size}, {x, y});
      tile.close();
      tiles.push_back(tile);
    }
  }
  const Path whole = geometry::weld(tiles);
  EXPECT_EQ(subpathsOf(whole).size(), 1u);
  // Each side of the whole has 12 tile edges, which makes 48 nodes; those between the tiles must
  // be gone.
  EXPECT_EQ(nodeCount(whole), 4u * count);

  // Rectangles in a row share lines, and their outer lines become one.
  const Path bars[] = {shapes::rectangle(0, 0, 100, 100), shapes::rectangle(100, 0, 200, 100),
                       shapes::rectangle(200, 0, 300, 100)};
  EXPECT_EQ(nodeCount(geometry::weld(bars)), 4u);
}

TEST(Areas, PartsThatStandOnASideOfAnotherBecomeOneOutline) {
  const Path plate = shapes::rectangle(0, 0, 100000, 100000);
  // The parts stand above, below, right and left of the plate. Each shares only a stretch of one
  // side, with no corner in common, so all 4 + 4 nodes remain.
  for (const Rect part : {Rect{30000, 200000, 70000, 100000}, Rect{30000, 0, 70000, -50000},
                          Rect{100000, 70000, 150000, 30000}, Rect{-50000, 70000, 0, 30000}}) {
    const Path both[] = {plate, geometry::rectangle(part)};
    const Path welded = geometry::weld(both);
    EXPECT_EQ(subpathsOf(welded).size(), 1u) << part.left << ", " << part.bottom;
    EXPECT_EQ(nodeCount(welded), 8u) << part.left << ", " << part.bottom;
  }
}

TEST(Areas, NearlyEqualCirclesDontBreakIntoCrumbs) {
  const Path circle = shapes::circle({0, 0}, 100000);
  Path turned = circle;
  turned.transform(Matrix::rotation(45));
  const Path both[] = {circle, turned};
  // The outlines nearly coincide and cross at very flat angles, where a weld could leave many tiny
  // pieces.
  EXPECT_LE(nodeCount(geometry::weld(both)), 24u);
}

TEST(Areas, NothingIsLeftAlongPiecesThatWereCutFromAShape) {
  const Path disc = shapes::circle({0, 0}, 100000);
  const Path cutters[] = {shapes::circle({-20000, 80000}, 40000),
                          shapes::circle({-120000, 120000}, 120000)};
  const Path pieces[] = {intersect(disc, cutters[0]), intersect(disc, cutters[1])};
  const Path left = trim(disc, geometry::weld(pieces));
  // Taking away the pieces should equal taking away the cutters themselves. A sliver along a cut
  // would add about twice its length to the outline, far more than 100.
  EXPECT_NEAR(geometry::Ruler(left).length(),
              geometry::Ruler(trim(disc, geometry::weld(cutters))).length(), 100);
}

TEST(Areas, LinesAreCutByTheOtherShape) {
  Path line;
  line.moveTo({-2000, 0});
  line.lineTo({2000, 0});
  const Path circle = shapes::circle({0, 0}, 1000);
  // An open line has no area, so it is divided where it enters and leaves the circle, at -1000 and
  // 1000.
  const std::vector<Point> inside{{-1000, 0}, {1000, 0}};
  const std::vector<Point> outside{{-2000, 0}, {-1000, 0}, {1000, 0}, {2000, 0}};
  EXPECT_EQ(intersect(line, circle).points, inside);
  EXPECT_EQ(trim(line, circle).points, outside);
  EXPECT_EQ(trim(line, shapes::circle({0, 9000}, 1000)), line);
}

TEST(Areas, DegenerateShapesHaveADefinedResult) {
  const std::int32_t far = 2147483647;
  const Path square = shapes::rectangle(0, 0, 1000, 1000);
  // Its width is 4294967294, which doesn't fit into 32 bits, so differences of coordinates must be
  // taken in a wider type.
  const Path world = shapes::rectangle(-far, -far, far, far);
  Path point, flat;
  point.moveTo({5, 5});
  point.lineTo({5, 5});
  point.close();
  flat.moveTo({0, 0});
  flat.lineTo({1000, 0});
  flat.close();
  for (const Path& nothing : {Path{}, point, flat}) {
    EXPECT_TRUE(cleaned(nothing).isEmpty());
    EXPECT_TRUE(intersect(square, nothing).isEmpty());
    EXPECT_TRUE(intersect(nothing, square).isEmpty());
    EXPECT_EQ(bounds(trim(square, nothing)), bounds(square));
  }
  EXPECT_EQ(bounds(intersect(square, world)), bounds(square));
  EXPECT_TRUE(trim(square, world).isEmpty());
  // The outer outline and the hole.
  EXPECT_EQ(subpathsOf(trim(world, square)).size(), 2u);
  EXPECT_TRUE(trim(square, square).isEmpty());
  EXPECT_TRUE(geometry::weld({}).isEmpty());
}
