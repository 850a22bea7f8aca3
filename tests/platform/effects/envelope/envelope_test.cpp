#include "effects/envelope/Envelope.h"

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
