#include "effects/extrusion/Extrusion.h"

#include "geometry/Hits.h"
#include "platform/effects/Stage.h"

using document::PathType;
using effects::Extrusion;
using Type = Extrusion::Type;

namespace {

class ExtrusionTest : public Stage {
 protected:
  void SetUp() override { InitializeExtrusionEffect(); }

  /// From the middle of the plate.
  Rect boxFor(Type type) {
    const WNodeHandle control = plate();
    EXPECT_TRUE(
        LogExtrude({document, {control}}, {.type = type, .depth = 50, .point = {200'000, 0}}));
    const document::Node* group = effect(control, PathType::extrude);
    const bool isInFront = document.version().isBehind(node(control), *parts(*group).front());
    EXPECT_EQ(isInFront, int(type) % 2 == 1);
    return document.version().box(*group);
  }
};

}  // namespace

TEST_F(ExtrusionTest, ReachesToTheVanishingPointAsItsKindSays) {
  // Half the way to a point 250 mm right of the left edge, or twice as large from there.
  EXPECT_EQ(boxFor(Type::smallBack).right, 175'000);
  EXPECT_EQ(boxFor(Type::smallFront).right, 175'000);
  EXPECT_EQ(boxFor(Type::bigBack).left, -250'000);
  EXPECT_EQ(boxFor(Type::bigFront).left, -250'000);
  EXPECT_EQ(boxFor(Type::parallelBack).right, 300'000);
  EXPECT_EQ(boxFor(Type::parallelFront).right, 300'000);
}

TEST_F(ExtrusionTest, FollowsItsControlWithLightsAndBevel) {
  const WNodeHandle control = plate();
  Extrusion record{.point = {300'000, 200'000}, .hasBevel = true};
  record.lights[0] = {3, 255};
  ASSERT_TRUE(LogExtrude({document, {control}}, record));
  ASSERT_TRUE(effect(control, PathType::bevel));
  // All is painted in shades of the shape's colour, and has borders like it.
  for (const document::Node* part : parts(*effect(control, PathType::extrude))) {
    if (part->fill) {
      EXPECT_EQ((*part->fill->colours().front())[1], 0);
    } else {
      EXPECT_EQ(*part->outline, *node(control).outline);
    }
  }
  expectToFollow(control, PathType::extrude);
  ASSERT_TRUE(LogEffectClear({document, {control}}, PathType::extrude));
  EXPECT_FALSE(effect(control, PathType::bevel));
}

TEST_F(ExtrusionTest, SharesAVanishingPoint) {
  const WNodeHandle first = plate(), second = plate(400'000);
  ASSERT_TRUE(LogExtrude({document, {first, second}},
                         {.pointKind = Extrusion::PointKind::onPage, .point = {1'000'000, 0}}));
  ASSERT_TRUE(LogExtrudeVPLinks({document, {second}}, first));
  EXPECT_FALSE(LogExtrudeVPLinks({document, {first}}, second)) << "a circle";
  ASSERT_TRUE(LogExtrude({document, {first}}, {.point = {0, 777'000}}));
  EXPECT_EQ(effects::vanishingPointOf(document.version(), node(second)), (Point{50'000, 827'000}));
  EXPECT_GT(document.version().box(*effect(second, PathType::extrude)).top, 200'000);
  // The point inside the shape, and one that is gone.
  ASSERT_TRUE(LogExtrude({document, {first}}, {.point = {0, 0}}));
  ASSERT_TRUE(LogObjectDelete({document, {first}}));
  EXPECT_TRUE(effect(second, PathType::extrude));
}
