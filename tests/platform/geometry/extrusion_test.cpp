/*
 * Checks the faces of extruded and bevelled outlines against results reached by another route.
 * Faces come in painting order, so the last one that holds a place is the one seen there. Random
 * views are compared with rays sent through the body, edges with their computed place, and a bevel
 * with the rim that trimming gives. Seeds are fixed, so each run tries the same places.
 */
#include "geometry/Extrusion.h"

#include <gtest/gtest.h>

#include <numbers>
#include <random>

#include "geometry/Areas.h"
#include "geometry/Contours.h"
#include "geometry/Hits.h"
#include "geometry/Shapes.h"
#include "platform/geometry/Letters.h"

using namespace geometry;

namespace {

// A straight line from the eye, in the body's coordinates. Its place at a height z is found by
// similar triangles, so the way must not be level (way.z of 0).
struct Ray {
  Vector3 eye;
  Vector3 way;
  RealPoint at(double z) const {
    const double s = (z - eye.z) / way.z;
    return {eye.x + way.x * s, eye.y + way.y * s};
  }
};

}  // namespace

// What is painted last at a place is what a ray from the eye through that place meets first.
TEST(Extrusion, ShowsWhatTheEyeSees) {
  const Path shape = letters::outlines("R8");
  const Rect box = shape.pointBox();
  Path centred = shape;
  centred.transform(Matrix::translation(-box.centre().x, -box.centre().y));
  std::mt19937 random(7);
  std::uniform_real_distribution<double> part(-1, 1);
  constexpr double depth = 200000;
  int seen[3] = {}, wrong = 0;
  for (int view = 0; view < 12; ++view) {
    Extrusion body;
    const double a = part(random), b = part(random);
    // The rows are unit vectors at right angles to each other, so the transposed matrix undoes the
    // turn. That is used below to bring places on the page into the body's coordinates.
    body.turn = {{{std::cos(a), 0, std::sin(a)},
                  {std::sin(a) * std::sin(b), std::cos(b), -std::cos(a) * std::sin(b)},
                  {-std::sin(a) * std::cos(b), std::sin(b), std::cos(a) * std::cos(b)}}};
    body.eye = {part(random) * 1e6, part(random) * 1e6, 2e6};
    body.depth = depth;
    const std::vector<Face> faces = extruded(centred, body, true);
    const Vector3 eye = body.eyeFromBody();
    for (int i = 0; i < 150; ++i) {
      const Point p = rounded({part(random) * 4e5, part(random) * 4e5});
      // Searching from the back finds the face painted last first.
      const auto top = std::find_if(faces.rbegin(), faces.rend(),
                                    [&](const Face& face) { return isInFill(face.path, p); });
      const Vector3 onPage{body.turn[0].x * p.x + body.turn[1].x * p.y,
                           body.turn[0].y * p.x + body.turn[1].y * p.y,
                           body.turn[0].z * p.x + body.turn[1].z * p.y};
      const Ray ray{eye, {onPage.x - eye.x, onPage.y - eye.y, onPage.z - eye.z}};
      // An eye above the body meets the lid at z = 0 first, one below it the lid at -depth. The
      // back is the other of the two.
      const double front = eye.z > 0 ? 0 : -depth, back = -depth - front;
      int expected = 0;
      if (isInFill(centred, rounded(ray.at(front)))) {
        expected = 2;
      } else {
        // A ray that misses the front lid may still enter through a wall. It is followed to the
        // back in 400 steps, each 500 deep, until it is inside the letter's outline. If it never
        // is, the place is empty.
        for (int step = 1; step <= 400 && !expected; ++step) {
          expected = isInFill(centred, rounded(ray.at(front + (back - front) * step / 400)));
        }
      }
      const int found = top == faces.rend() ? 0 : top->kind == Face::Kind::lid ? 2 : 1;
      wrong += found != expected;
      ++seen[expected];
    }
  }
  // A ray that only grazes the body may differ.
  EXPECT_LE(wrong, 6);
  // Empty places, walls and lids must each turn up often enough for the comparison to mean
  // something.
  EXPECT_GT(std::min({seen[0], seen[1], seen[2]}), 30);
}

TEST(Extrusion, ShowsTheEdgeBetweenTwoWalls) {
  Extrusion body;
  body.eye = {1e6, 1e6, 1e6};
  body.depth = 1e6;
  body.hasEdges = true;
  const std::vector<Face> faces = extruded(rectangle({-1000, 1000, 1000, -1000}), body, true);
  const auto edge = std::ranges::find(faces, Face::Kind::edge, &Face::kind);
  ASSERT_NE(edge, faces.end());
  // Half-way to the eye's foot.
  const std::vector<Point>& points = edge->path.points;
  // The back lies twice as far below the eye as the front, so it is drawn at half scale towards
  // (1000000, 1000000): (1000 + 1000000) / 2 = 500500.
  EXPECT_EQ(points[points.size() - 2], (Point{1000, 1000}));
  EXPECT_EQ(points.back(), (Point{500'500, 500'500}));
}

/// Wherever the outline begins, and wherever the walls are cut to find out which covers which.
TEST(Extrusion, ASmoothWallAroundTheVanishingPointHasNoEdge) {
  for (const double turn : {0, 30, 90}) {
    Path ring = ellipse(Rect::between({-200'000, -200'000}, {200'000, 200'000}));
    ring.append(ellipse(Rect::between({-100'000, -100'000}, {100'000, 100'000})));
    ring.transform(Matrix::rotation(turn));
    Extrusion body;
    // The back is drawn at 2/3 of its size, so the wall of the hole shows between the radii 100000
    // and about 66667. The boxes below reach from 70000 to about 96000 from the centre and lie
    // wholly on that wall, where a line across it would touch them.
    body.eye = {0, 0, 2e6};
    body.depth = 1e6;
    body.hasEdges = true;
    int edges = 0;
    for (const Face& face : extruded(cleaned(ring), body, true)) {
      if (face.kind != Face::Kind::edge) continue;
      ++edges;
      // Between the front of the wall and its back.
      for (const Rect& side : {Rect::between({70'000, -60'000}, {75'000, 60'000}),
                               Rect::between({-75'000, -60'000}, {-70'000, 60'000}),
                               Rect::between({-60'000, 70'000}, {60'000, 75'000}),
                               Rect::between({-60'000, -75'000}, {60'000, -70'000})})
        EXPECT_FALSE(touchesOutline(face.path, side)) << turn;
    }
    EXPECT_GT(edges, 0);
  }
}

TEST(Extrusion, BevelCoversTheRimAndNothingElse) {
  const Path shape = letters::outlines("O", 1000000);
  Extrusion body;
  body.eye = {0, 0, 1e7};
  const Path rim = trim(shape, contour(shape, -20000));
  const std::vector<Face> faces = bevelled(shape, body, 20000, 20000);
  std::mt19937 random(2);
  const Rect box = shape.pointBox();
  int covered = 0;
  for (int i = 0; i < 2000; ++i) {
    const Point p{int(box.left + random() % box.width()),
                  int(box.bottom + random() % box.height())};
    // Places close to the border are passed over, as rounding may put them on either side.
    if (nearestPlace(rim, p)->distance < 500) continue;
    const bool isIn =
        std::ranges::any_of(faces, [&](auto& face) { return isInFill(face.path, p); });
    ASSERT_EQ(isIn, isInFill(rim, p)) << p.x << "," << p.y;
    covered += isIn;
  }
  // Without this the test could pass with hardly a place on the rim.
  EXPECT_GT(covered, 50);
}
