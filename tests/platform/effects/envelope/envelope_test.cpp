#include "effects/envelope/Envelope.h"

#include "geometry/Shapes.h"
#include "geometry/Subpaths.h"
#include "platform/effects/Stage.h"

using effects::Envelope;

class EnvelopeTest : public Stage {
 protected:
  void SetUp() override { InitializeEnvelopeEffect(); }
};

TEST_F(EnvelopeTest, BendsShapesAndTexts) {
  expectToBend([](const document::Subject& subject) { return LogEnvelopeAdd(subject, {}, 1); },
               &LogEnvelopeClear);
}

TEST_F(EnvelopeTest, OneFrameHoldsAllObjects) {
  const WNodeHandle left = plate(), right = plate(100'000);
  const document::Subject both(document, {left, right});
  ASSERT_TRUE(LogEnvelopeAdd(both));
  // Untouched sides change nothing.
  EXPECT_EQ(left.GetObjectBBox(), Rect::between({0, 0}, {100'000, 100'000}));
  for (int preset = 1; preset <= Envelope::presets; ++preset) {
    ASSERT_TRUE(LogEnvelopeAdd(both, {.mode = Envelope::Mode::vertical}, preset));
    EXPECT_EQ(left.GetObjectBBox().right, 100'000) << "moved sideways by preset " << preset;
    ASSERT_TRUE(LogEnvelopeClear(both));
  }
  EXPECT_TRUE(LogEnvelopeClear(both));
  EXPECT_FALSE(LogEnvelopeClear(both));
}

TEST_F(EnvelopeTest, RunsAlongTheOutlineOfAnotherShape) {
  const Rect box = Rect::between({0, 0}, {200'000, 100'000});
  geometry::Path turned = geometry::rectangle(box);
  geometry::reverse(turned);
  for (const geometry::Path& outline : {geometry::rectangle(box), turned, geometry::ellipse(box)}) {
    const auto along = Envelope::along(outline);
    ASSERT_TRUE(along);
    EXPECT_EQ(along->left.points.front(), along->bottom.points.front());
    EXPECT_EQ(along->left.points.back(), along->top.points.front());
    EXPECT_EQ(along->right.points.back(), along->top.points.back());
    EXPECT_EQ(along->right.points.front(), along->bottom.points.back());
    EXPECT_LT(along->bottom.points.front().y, along->top.points.front().y);
    EXPECT_LT(along->bottom.points.front().x, along->bottom.points.back().x);
  }
  geometry::Path line;
  line.moveTo({0, 0});
  line.lineTo({100, 100});
  EXPECT_FALSE(Envelope::along(line));
}
