/*
 * Checks the outline that a pen leaves along a path: its box, single places in and out of the ink,
 * dashes, and lines without length. Small cases have results worked out by hand. One large test
 * instead takes random paths and compares the fill of the stroked outline with the distance from
 * the bare path, which is a second way to the same answer. Paths are built by lineOf or the shared
 * shapes, and isInked decides whether a place is covered.
 */
#include "geometry/Stroke.h"

#include <gtest/gtest.h>

#include <random>

#include "geometry/Bounds.h"
#include "geometry/Hits.h"
#include "platform/geometry/shapes.h"

using geometry::Cap;
using geometry::FillRule;
using geometry::Join;
using geometry::Path;
using geometry::Pen;

namespace {

// At least one point is needed, since the first is read unasked. A single point gives a path that
// is only a start, which the tests of dots rely on.
Path lineOf(std::initializer_list<Point> points) {
  Path path;
  path.moveTo(*points.begin());
  for (const Point* p = points.begin() + 1; p != points.end(); ++p) path.lineTo(*p);
  return path;
}

bool isInked(const Path& inked, RealPoint p) {
  // Where parts of an outline that run the same way overlap, their windings add up and the place
  // stays inked; counting by even and odd would leave holes there.
  return isInFill(inked, p, FillRule::nonZero);
}

}  // namespace

TEST(Stroke, CapsJoinsAndMitreLimit) {
  const Path line = lineOf({{0, 0}, {10000, 0}});
  const Path square = lineOf({{0, 0}, {10000, 0}, {10000, 10000}});
  const Path sharp = lineOf({{0, 0}, {10000, 0}, {0, 1000}});  // 5.7 degrees
  Pen pen{.width = 1000};
  const auto with = [&](Cap cap, Join join, double sharpest = 10) {
    Pen p = pen;
    p.cap = cap;
    p.join = join;
    p.sharpestMitre = sharpest;
    return p;
  };
  struct Case {
    Path path;
    Pen pen;
    Rect expected;
  };
  // Half the width is 500. The sharp corner has an angle of 5.7 degrees, and sharpestMitre is the
  // smallest angle that still gets a mitre. With 5 the tip stays and lies 500 / sin(2.85 degrees),
  // about 10038, from the corner, so the box ends at 20025. With 10 the corner is cut, and the box
  // ends at 10000 + 500 * sin(5.7 degrees) = 10050.
  const Case cases[] = {
      {line, with(Cap::flat, Join::mitred), Rect::between({0, -500}, {10000, 500})},
      {line, with(Cap::square, Join::mitred), Rect::between({-500, -500}, {10500, 500})},
      {line, with(Cap::round, Join::mitred), Rect::between({-500, -500}, {10500, 500})},
      {square, with(Cap::flat, Join::mitred), Rect::between({0, -500}, {10500, 10000})},
      {square, with(Cap::flat, Join::round), Rect::between({0, -500}, {10500, 10000})},
      {sharp, with(Cap::flat, Join::mitred, 5), Rect::between({-50, -500}, {20025, 1498})},
      {sharp, with(Cap::flat, Join::mitred, 10), Rect::between({-50, -500}, {10050, 1498})},
  };
  for (const Case& c : cases) {
    const Rect box = bounds(c.path, c.pen);
    SCOPED_TRACE(&c - cases);
    EXPECT_NEAR(box.left, c.expected.left, 2);
    EXPECT_NEAR(box.right, c.expected.right, 2);
    EXPECT_NEAR(box.bottom, c.expected.bottom, 2);
    EXPECT_NEAR(box.top, c.expected.top, 2);
  }
  // The corner's point is inked by a mitre only.
  EXPECT_TRUE(isInked(stroke(square, with(Cap::flat, Join::mitred)), {10450, -450}));
  // This place is 450 * 1.414 = 636 from the corner, beyond the round join's 500.
  EXPECT_FALSE(isInked(stroke(square, with(Cap::flat, Join::round)), {10450, -450}));
  // Here the distance is 467, so a round join covers it. A bevel reaches only as far as the
  // offsets in x and y add up to 500, and 330 + 330 is more.
  EXPECT_TRUE(isInked(stroke(square, with(Cap::flat, Join::round)), {10330, -330}));
  EXPECT_FALSE(isInked(stroke(square, with(Cap::flat, Join::bevelled)), {10330, -330}));
}

TEST(Stroke, OutlineOfARectangleIsTwoRectangles) {
  const Path inked = stroke(shapes::rectangle(0, 0, 10000, 5000), {.width = 200});
  ASSERT_EQ(inked.points.size(), 10u);
  EXPECT_EQ(bounds(inked), Rect::between({-100, -100}, {10100, 5100}));
  // The inner edge lies at 100. The inside stays bare under the nonZero rule only if the two
  // rectangles run in opposite directions.
  EXPECT_FALSE(isInked(inked, {101, 101}));
  EXPECT_TRUE(isInked(inked, {99, 99}));
}

// Every point is inked just when it lies within half the pen's width of the line: also where the
// line turns more tightly than the pen is wide, loops, has cusps or doubles back.
TEST(Stroke, InksWhatLiesWithinHalfItsWidth) {
  std::mt19937 random(7);
  std::uniform_int_distribution<int> place(0, 20000);
  const auto point = [&] { return Point{place(random), place(random)}; };
  std::vector<Path> paths;
  // The remainders mix the kinds: one to three segments each, a fifth of the paths from lines, a
  // fifth from curves whose first control lies on its node, the others from free curves, and every
  // fourth path closed.
  for (int i = 0; i < 400; ++i) {
    Path path;
    path.moveTo(point());
    for (int k = 0; k < 1 + i % 3; ++k) {
      // A copy, because adding to the path may move its points in memory.
      const Point last = path.points.back();
      switch (i % 5) {
        case 0:
          path.lineTo(point());
          break;
        case 1:
          path.curveTo(last, point(), point());
          break;
        default:
          path.curveTo(point(), point(), point());
          break;
      }
    }
    if (i % 4 == 0) path.close();
    paths.push_back(path);
  }
  // Both derivatives vanish at t = 0.5, which puts the cusp at (10000, 15000).
  Path cusp;
  cusp.moveTo({0, 0});
  cusp.curveTo({20000, 20000}, {0, 20000}, {20000, 0});
  Path doubled;
  // All four points have the same y, so the curve runs forth, back and forth again on one level
  // line.
  doubled.moveTo({5000, 5000});
  doubled.curveTo({30000, 5000}, {-10000, 5000}, {15000, 5000});
  paths.insert(paths.end(), {cusp, doubled, lineOf({{0, 0}, {9000, 0}, {3000, 0}, {3000, 8000}})});

  int inside = 0, wrong = 0;
  for (const Path& path : paths) {
    for (const double width : {300.0, 4000.0}) {
      const Path inked = stroke(path, {.width = width, .cap = Cap::round, .join = Join::round});
      for (int k = 0; k < 100; ++k) {
        const Point p = point();
        const double distance = nearestPlace(path, p)->distance;
        // The outline only approximates the true edge, so places within 12 of it are not judged.
        if (std::abs(distance - width / 2) < 12) continue;
        const bool expected = distance < width / 2;
        inside += expected;
        if (isInked(inked, p) == expected) continue;
        // The first nine failures are described; later ones are only counted.
        if (++wrong < 10) {
          ADD_FAILURE() << "path " << &path - paths.data() << " width " << width << " at " << p.x
                        << "," << p.y << " distance " << distance;
        }
      }
    }
  }
  EXPECT_EQ(wrong, 0);
  // Guards against a test that passes because hardly any place was expected to be inked.
  EXPECT_GT(inside, 5000);
}

TEST(Stroke, NibIsThinAcrossItsAngle) {
  // The nib is 1000 long and 1000 * 0.1 = 100 thin. Turned by 90 degrees it stands upright, so a
  // level line gets the full width and an upright one the thin side.
  const Pen pen{.width = 1000, .nibStretch = 0.1, .nibAngle = 90};
  const Rect level = bounds(lineOf({{0, 0}, {10000, 0}}), pen);
  const Rect upright = bounds(lineOf({{0, 0}, {0, 10000}}), pen);
  EXPECT_EQ(level.height(), 1000);
  EXPECT_EQ(upright.width(), 100);
}

TEST(Stroke, DashesFollowThePatternThroughCorners) {
  const Path corner = lineOf({{0, 0}, {1000, 0}, {1000, 1000}});
  // The line begins 100 into the pattern, so the first dash has 600 - 100 = 500 left.
  const Path dashes = geometry::dashed(corner, {600, 300}, 100);
  // Dashes: 0-500, 800-1400 round the corner, 1700-2000.
  const Point expected[] = {{0, 0},      {500, 0},    {800, 0},    {1000, 0},
                            {1000, 400}, {1000, 700}, {1000, 1000}};
  EXPECT_EQ(dashes.points, std::vector<Point>(std::begin(expected), std::end(expected)));

  // A dash goes on over the node where a closed line begins.
  const Path square = geometry::dashed(shapes::rectangle(0, 0, 1000, 1000), {600, 400}, 300);
  // The outline is 4000 long and the pattern 1000. The last dash begins at 3700, passes the first
  // node and ends at 300, so it has three points and its start is the third from the end.
  EXPECT_EQ(square.types[square.types.size() - 3].kind(), geometry::PointKind::start);
  EXPECT_EQ(square.points.back(), (Point{300, 0}));

  const Path whole = shapes::circle({0, 0}, 1000);
  // A dash longer than the whole circle leaves it closed.
  EXPECT_EQ(geometry::dashed(whole, {1e9, 10}).types.front().isClosed(), true);
  // A pattern this fine would need more than 10^12 dashes, so the path comes back unchanged.
  EXPECT_EQ(geometry::dashed(whole, {1e-9, 1e-9}), whole);
}

TEST(Stroke, DegenerateLinesHaveADefinedOutline) {
  const std::int32_t far = 2147483647;
  const Pen round{.width = 100, .cap = Cap::round};
  const Rect dot = Rect::between({-50, -50}, {51, 50});
  EXPECT_TRUE(stroke(Path{}, round).isEmpty());
  EXPECT_TRUE(stroke(lineOf({{0, 0}, {5, 5}}), {.width = 0}).isEmpty());
  EXPECT_EQ(bounds(lineOf({{0, 0}}), round), dot);
  EXPECT_EQ(bounds(lineOf({{0, 0}, {0, 0}, {0, 0}}), round), dot);
  // Without round caps a lone point leaves no ink.
  EXPECT_TRUE(stroke(lineOf({{0, 0}}), {.width = 100}).isEmpty());
  const Path across = lineOf({{-far, -far}, {far, far}, {far, -far}, {-far, -far}});
  // The pen reaches past the range of 32 bits here, so only a well formed path is asked for, not
  // its places.
  EXPECT_TRUE(stroke(across, {.width = 1e9, .join = Join::round}).isWellFormed());
}
