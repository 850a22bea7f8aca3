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
        const Blend blend(*from, *to, {i + 1, j + 1});
        const Path first = blend.step(0), last = blend.step(1);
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
  EXPECT_FALSE(subpathsOf(Blend(line, a).step(0.5))[0].closed);
}

TEST(Blending, OpenLinesMeetWhereverTheyLie) {
  const auto linesFrom = [](std::int32_t x, std::int32_t y) {
    Path lines;
    for (const std::int32_t size : {1000, 3000, 2000}) {
      lines.moveTo({x, y});
      lines.lineTo({x + size, y});
      lines.lineTo({x + size, y + size});
      y += 2 * size;
    }
    return lines;
  };
  const auto middleOf = [&](std::int32_t x, std::int32_t y) {
    Path middle = Blend(linesFrom(x, y), linesFrom(x + 9000, y + 5000)).step(0.5);
    middle.transform(Matrix::translation(-x, -y));
    return middle;
  };
  EXPECT_EQ(middleOf(0, 0), middleOf(-40000, 7000));
}
