#include "effects/brush/Brush.h"

#include "platform/effects/Stage.h"

using document::PathType;
using effects::Brush;

class BrushTest : public Stage {
 protected:
  void SetUp() override { InitializeBrushEffect(); }
};

TEST_F(BrushTest, SwellsAlongItsLine) {
  geometry::Path line;
  line.moveTo({0, 0});
  line.lineTo({400'000, 0});
  const WNodeHandle control = add(line);
  for (int preset = 0; preset < Brush::presets; ++preset) {
    ASSERT_TRUE(LogArtisticMediaPreset({document, {control}}, {.preset = preset, .width = 20'000}));
    const Rect box = boxes(*effect(control, PathType::artisticMedia)).front();
    EXPECT_EQ(box.width(), 400'000) << preset;
    EXPECT_NEAR(double(box.height()), 20'000, 500) << preset;
  }
  expectToFollow(control, PathType::artisticMedia);
}
