// A machine part drawn as a person would: with the mouse, two keys and what the pointer snaps to.
#include <gmock/gmock.h>

#include "document/CDrawingProfile.h"
#include "document/Recipe.h"
#include "names/commands.h"
#include "src/states/Hand.h"

namespace {

constexpr int mm = unitsPerMillimetre;
constexpr test_input::Modifiers roundAndCentred{.control = true, .shift = true};

/// A flange 80 mm across with a bore of 30 mm and four holes of 8 mm on a circle of 60 mm.
class Flange : public testing::Test {
 protected:
  Flange() { hand.snapToMillimetres(); }

  /// Places are told on the drawing plane.
  void draw(const Matrix& plane) {
    const auto onPage = [&](double x, double y) {
      return rounded(plane.map(RealPoint{x * mm, y * mm}));
    };
    const auto circle = [&](double x, double y, double radius) {
      hand.drag(onPage(x, y), onPage(x + radius, y + radius), roundAndCentred);
    };
    EXPECT_TRUE(program.command(cmd::ellipseTool));
    circle(0, 0, 40);
    circle(0, 0, 15);
    for (const Point hole : {Point{30, 0}, {0, 30}, {-30, 0}, {0, -30}}) circle(hole.x, hole.y, 4);
  }

  /// Whether each circle lies where it belongs, to the unit.
  void check(const Matrix& plane) {
    struct Circle {
      int x, y, radius;
    };
    const Circle circles[] = {{0, 0, 40}, {0, 0, 15},  {30, 0, 4},
                              {0, 30, 4}, {-30, 0, 4}, {0, -30, 4}};
    const auto objects = hand.objects();
    ASSERT_EQ(objects.size(), std::size(circles));
    for (std::size_t i = 0; i < objects.size(); ++i) {
      SCOPED_TRACE(i);
      const auto* shape = objects[i]->details->recipe->as<document::EllipseRecipe>();
      ASSERT_TRUE(shape);
      EXPECT_EQ(shape->width, 2 * circles[i].radius * mm);
      EXPECT_EQ(shape->height, 2 * circles[i].radius * mm);
      const Point centre =
          objects[i]->transformation.map(Point{shape->width / 2, shape->height / 2});
      const Point wanted = plane.map(Point{circles[i].x * mm, circles[i].y * mm});
      EXPECT_LE(std::abs(centre.x - wanted.x), 1);
      EXPECT_LE(std::abs(centre.y - wanted.y), 1);
    }

    // The picture: ink on every rim, paper between them.
    hand.key(VK_ESCAPE);
    for (const Circle& circle : circles) {
      EXPECT_TRUE(hand.seesInk(
          plane.map(at(circle.x + 0.6 * circle.radius, circle.y + 0.8 * circle.radius))));
    }
    EXPECT_FALSE(hand.seesInk(plane.map(at(20, 20))));
  }

  RunningProgram program;
  Hand hand{program};
};

}  // namespace

TEST_F(Flange, CanBeDrawnFlat) {
  draw({});
  check({});
}

TEST_F(Flange, CanBeDrawnOnAnIsometricPlane) {
  const Matrix plane = CDrawingProfile().matrixOf(EDrawingPlane::zy);
  ASSERT_TRUE(program.command(cmd::planeZY));
  draw(plane);
  check(plane);
}
