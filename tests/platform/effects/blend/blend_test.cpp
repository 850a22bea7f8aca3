#include "effects/blend/Blend.h"

#include "document/operations/Arranging.h"
#include "platform/effects/Stage.h"

using document::PathType;
using effects::Blend;

namespace {

class BlendTest : public Stage {
 protected:
  void SetUp() override { InitializeBlendEffect(); }

  WNodeHandle small = add(shapes::rectangle(0, 0, 10'000, 10'000));
  WNodeHandle large =
      add(shapes::rectangle(100'000, 0, 130'000, 30'000), colour::Colour::rgb(0, 0, 255));

  WNodeHandle blend(const Blend& record, const WNodeHandle& path = {}) {
    IDrawBlendData data{.record = record, .start = small, .end = large, .path = path};
    const auto group = LogBlend({document, {}}, data);
    EXPECT_TRUE(group) << group.reason();
    return group ? *group : WNodeHandle();
  }
};

}  // namespace

TEST_F(BlendTest, StepsLieBetweenItsEndsAndFollowThem) {
  const WNodeHandle group = blend({.steps = 3});
  EXPECT_EQ(boxes(node(group)), (std::vector{Rect::between({25'000, 0}, {40'000, 15'000}),
                                             Rect::between({50'000, 0}, {70'000, 20'000}),
                                             Rect::between({75'000, 0}, {100'000, 25'000})}));
  EXPECT_EQ(*parts(node(group))[1]->fill, fills::Fill(colour::Colour::rgb(128, 0, 128)));
  EXPECT_TRUE(document.version().isBehind(node(small), *parts(node(group)).front()));
  EXPECT_TRUE(document.version().isBehind(*parts(node(group)).back(), node(large)));

  // One end alone draws the steps after it; both are moved by their group.
  ASSERT_TRUE(LogDistortMove({document, {small}}, {0, 40'000}));
  EXPECT_EQ(boxes(node(group))[1], Rect::between({50'000, 20'000}, {70'000, 40'000}));
  ASSERT_TRUE(LogDistortMove({document, {group}}, {0, 1000}));
  EXPECT_EQ(boxes(node(group))[1], Rect::between({50'000, 21'000}, {70'000, 41'000}));
  EXPECT_EQ(large.GetObjectBBox().bottom, 1000);

  // The same two shapes again change the blend that they have.
  EXPECT_EQ(blend({.steps = 2000}), group);
  EXPECT_EQ(parts(node(group)).size(), std::size_t(Blend::mostSteps));
}

TEST_F(BlendTest, RunsAlongAPathAndIsSplitAndFused) {
  geometry::Path line;
  line.moveTo({5000, 5000});
  line.curveTo({5000, 90'000}, {115'000, 90'000}, {115'000, 15'000});
  const WNodeHandle path = add(line);
  const WNodeHandle group = blend({.steps = 5}, path);
  EXPECT_GT(boxes(node(group))[2].bottom, 50'000);
  ASSERT_TRUE(LogMoveBOPCtl({document, {group}}, 0.25, 0.75));
  EXPECT_GT(small.GetObjectBBox().bottom, 20'000);

  const WNodeHandle step = document.handle(*parts(node(group))[2]);
  ASSERT_TRUE(LogBlendSplit(document, step));
  EXPECT_EQ(parts(node(group)).size(), 2u) << "it is the first half now";
  EXPECT_FALSE(node(step).flags.internallyLocked);
  EXPECT_EQ(effectsOn(document.version(), node(step)).size(), 2u);
  ASSERT_TRUE(LogBlendFuse(document, step));
  EXPECT_EQ(parts(*effect(small, PathType::blend)).size(), 5u);
  EXPECT_FALSE(LogBlendFuse(document, small));
}

TEST_F(BlendTest, OfAStepLeavesNothingTiedToItWhenTheStepIsMadeAnew) {
  const WNodeHandle group = blend({.steps = 3});
  const WNodeHandle other = add(shapes::rectangle(0, 200'000, 10'000, 210'000));
  ASSERT_TRUE(LogBlend(
      {document, {}},
      {.record = {.steps = 1}, .start = document.handle(*parts(node(group))[1]), .end = other}));
  ASSERT_TRUE(node(other).details);
  blend({.steps = 4});
  for (const document::NodeId follower : node(other).details->links.followers) {
    const document::Node* tied = document.version().find(follower);
    ASSERT_TRUE(tied && tied->details);
    EXPECT_TRUE(
        std::ranges::count(tied->details->links.to, other.GetStaticID(), &document::Link::node));
  }
  ASSERT_TRUE(LogDistortMove({document, {other}}, {0, 1000}));
}

TEST_F(BlendTest, NeedsTwoShapes) {
  EXPECT_FALSE(LogBlend({document, {small}}, {}));
  EXPECT_FALSE(LogBlend({document, {}}, {.start = small, .end = small}));
  EXPECT_FALSE(LogBlend({document, {}}, {.start = small, .end = large, .path = large}));
  EXPECT_TRUE(LogBlend({document, {small, large}}, {}));
  EXPECT_TRUE(LogObjectDelete({document, {small}}));
  EXPECT_FALSE(large.NodeInUse()) << "effects and their controls keep each other company";
}

TEST_F(BlendTest, GroupsAreBlendedMemberByMember) {
  const WNodeHandle second =
      add(shapes::rectangle(0, 20'000, 10'000, 30'000), colour::Colour::rgb(0, 255, 0));
  const auto pair = LogGroup({document, {small, second}});
  ASSERT_TRUE(pair);
  const auto group =
      LogBlend({document, {}}, {.record = {.steps = 3}, .start = *pair, .end = large});
  ASSERT_TRUE(group) << group.reason();
  const auto steps = parts(node(*group));
  ASSERT_EQ(steps.size(), 6u);
  EXPECT_EQ(*steps[2]->fill, fills::Fill(colour::Colour::rgb(128, 0, 128)));
  EXPECT_EQ(*steps[3]->fill, fills::Fill(colour::Colour::rgb(0, 128, 128)));
  EXPECT_FALSE(LogBlendSplit(document, document.handle(*steps[2])));
  ASSERT_TRUE(LogDistortMove({document, {second}}, {0, 40'000}));
  EXPECT_EQ(parts(node(*group)).size(), 6u);
}
