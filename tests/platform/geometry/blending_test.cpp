/*
 * Checks the steps between two shapes, where 0 is the first and 1 the second. The tests look at
 * which nodes are paired, since a wrong pairing still gives the right ends but twists the shapes
 * between them. They also cover shapes with different numbers of outlines, an empty shape and open
 * lines.
 */
#include "geometry/Blending.h"

#include <gtest/gtest.h>

#include "geometry/Bounds.h"
#include "geometry/Shapes.h"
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
  // Each edge is halfway: left (0 + 10000) / 2, right (1000 + 13000) / 2 and top (1000 + 3000) /
  // 2.
  EXPECT_EQ(bounds(middle), Rect::between({5000, 0}, {7000, 2000}));

  // Begun at another corner the square turns on its way.
  EXPECT_NE(bounds(Blend(small, turned, {1, 3}).step(0.5)), bounds(middle));
}

TEST(Blending, ACircleBecomesASquareWithoutTurning) {
  const Rect box{-1000, 1000, 1000, -1000};
  const Path middle = Blend(ellipse(box), rectangle(box)).step(0.5);
  for (const Point point : middle.points) {
    // Each point needs a partner across the vertical axis, within 10. A blend that turned on its
    // way would lose this symmetry.
    const auto isMirrored = [&](Point other) {
      return std::abs(point.x + other.x) < 10 && std::abs(point.y - other.y) < 10;
    };
    EXPECT_TRUE(std::ranges::any_of(middle.points, isMirrored)) << point.x << " " << point.y;
  }
}

TEST(Blending, ChosenNodesTravelToEachOther) {
  // Whichever way round outlines run, and in whichever of them the nodes lie.
  const Path frame = letters::outlines("O"), square = shapes::rectangle(0, 0, 1000, 1000);
  Path turned = square;
  reverse(turned);
  const auto nodesOf = [](const Path& path) {
    std::vector<Point> nodes;
    for (std::size_t i = 0; i < path.points.size(); ++i)
      if (path.types[i].isNode()) nodes.push_back(path.points[i]);
    return nodes;
  };
  for (const auto& [from, to] : std::initializer_list<std::pair<const Path*, const Path*>>{
           {&square, &turned}, {&frame, &turned}, {&frame, &frame}}) {
    const std::vector<Point> starts = nodesOf(*from), ends = nodesOf(*to);
    for (int i = 0; i < int(starts.size()); ++i) {
      for (int j = 0; j < int(ends.size()); ++j) {
        // Nodes are chosen by their number, counted from 1 over all subpaths and without control
        // points.
        const Blend blend(*from, *to, {i + 1, j + 1});
        const Path first = blend.step(0), last = blend.step(1);
        // Steps share one layout of points, so the same index gives a node's place at both ends. A
        // chosen pair must begin a subpath.
        const bool isThere = std::ranges::any_of(subpathsOf(first), [&](const Subpath& subpath) {
          return first.points[subpath.first] == starts[i] && last.points[subpath.first] == ends[j];
        });
        EXPECT_TRUE(isThere) << i + 1 << " to " << j + 1;
      }
    }
  }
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
  // With an open line on one side, the outline between stays open even though the other is closed.
  EXPECT_FALSE(subpathsOf(Blend(line, a).step(0.5))[0].closed);
}

TEST(Blending, EachLineTravelsToItsCopyWhereverThatLies) {
  Path lines, copy;
  lines.moveTo({100'000, 100'000});
  lines.curveTo({150'000, 300'000}, {200'000, -100'000}, {250'000, 100'000});
  lines.moveTo({100'000, 150'000});
  lines.lineTo({220'000, 250'000});
  copy = lines;
  copy.transform(Matrix::translation(600'000, 80'000));
  const Rect there = bounds(Blend(lines, copy).step(0.5)), here = bounds(lines);
  // Halfway each line has moved by half of (600000, 80000). Had the curve gone to the copy of the
  // straight line, the right edge would lie at (250000 + 820000) / 2 = 535000 instead of 550000.
  EXPECT_EQ(there, Rect::between({here.left + 300'000, here.bottom + 40'000},
                                 {here.right + 300'000, here.top + 40'000}));
}
