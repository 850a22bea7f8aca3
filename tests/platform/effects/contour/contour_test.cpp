#include "effects/contour/Contour.h"

#include "platform/effects/Stage.h"

using document::PathType;
using effects::Contour;
using effects::contourOf;

namespace {

class ContourTest : public Stage {
 protected:
  void SetUp() override { InitializeContourEffect(); }
};

}  // namespace

TEST_F(ContourTest, FollowsItsControl) {
  const WNodeHandle control = plate();
  ASSERT_TRUE(LogContour({document, {control}}, {.offset = 5000, .steps = 3}));
  const document::Node& group = *effect(control, PathType::contour);
  EXPECT_EQ(boxes(group), (std::vector{Rect::between({-15000, -15000}, {115000, 115000}),
                                       Rect::between({-10000, -10000}, {110000, 110000}),
                                       Rect::between({-5000, -5000}, {105000, 105000})}));
  EXPECT_TRUE(document.version().isBehind(*parts(group).back(), node(control)));
  expectToFollow(control, PathType::contour);
}

TEST_F(ContourTest, ColoursRunFromThoseOfTheControl) {
  const WNodeHandle control = plate();
  Contour contour{.direction = Contour::Direction::toCentre, .offset = 4000};
  contour.fillColour = colour::Colour::rgb(0, 0, 255);
  ASSERT_TRUE(LogContour({document, {control}}, contour));
  const document::Node* group = effect(control, PathType::contour);
  // Between the hole and the edge there is room for three lines and the fourth half.
  ASSERT_EQ(parts(*group).size(), 3u);
  EXPECT_EQ(*parts(*group).back()->fill, fills::Fill(contour.fillColour));
  EXPECT_TRUE(document.version().isBehind(node(control), *parts(*group).front()));

  const auto path = parts(*group).front()->path;
  ASSERT_TRUE(LogFill({document, {control}}, WFillHandle(fills::Fill(contour.fillColour))));
  group = effect(control, PathType::contour);
  EXPECT_EQ(*parts(*group).front()->fill, fills::Fill(contour.fillColour));
  EXPECT_EQ(parts(*group).front()->path, path) << "made anew for a colour";
}

TEST_F(ContourTest, OfATurnedShapeHasItsFillAndPen) {
  const WNodeHandle control = plate();
  ASSERT_TRUE(document.edit([&](document::Draft& draft) {
    draft.change(control.GetStaticID(), [](document::Node& changed) {
      auto pen = std::make_shared<fills::Outline>(1000);
      pen->scalesWithObject = true;
      changed.outline = std::move(pen);
    });
    return Result();
  }));
  const document::Subject subject(document, {control});
  ASSERT_TRUE(LogDistortMatrix(subject, then(Matrix::scaling(2, 2), Matrix::rotation(30))));
  ASSERT_TRUE(LogContour(subject, {.offset = 5000, .steps = 1}));
  const document::Node& ring = *parts(*effect(control, PathType::contour)).front();
  EXPECT_NEAR(ring.transformation.rotationDegrees(), 30, 0.01) << "and its fountain with it";
  EXPECT_EQ(ring.outline->width, 2000);
  const Rect box = control.GetObjectBBox();
  EXPECT_NEAR(document.version().box(ring).left, box.left - 5000 * 1.366, 5);
}

TEST_F(ContourTest, IsCopiedAndClonedAndKeepsWithinBounds) {
  const WNodeHandle source = plate(), copy = plate(200'000), clone = plate(400'000);
  ASSERT_TRUE(LogContour({document, {source}}, {.offset = 2000, .steps = 2}));
  ASSERT_TRUE(LogEffectCopy({document, {copy}}, source, PathType::contour));
  ASSERT_TRUE(LogEffectCopy({document, {clone}}, source, PathType::contour, true));
  ASSERT_TRUE(LogContour({document, {source}}, {.offset = -5, .steps = 1'000'000}));
  EXPECT_EQ(contourOf(document.version(), node(source))->steps, Contour::mostSteps);
  EXPECT_EQ(contourOf(document.version(), node(copy))->steps, 2);
  EXPECT_EQ(contourOf(document.version(), node(clone)),
            contourOf(document.version(), node(source)));

  // What has lost its control is a plain group.
  const WNodeHandle group = document.handle(*effect(source, PathType::contour));
  ASSERT_TRUE(document.edit([&](document::Draft& draft) {
    draft.remove(source.GetStaticID());
    return Result();
  }));
  EXPECT_EQ(group.GetTreeNodeType(), document::TreeNodeType::group);
  EXPECT_FALSE(LogContour({document, {group}}, {}).ok() && group.GetPathType() != PathType::none);
}
