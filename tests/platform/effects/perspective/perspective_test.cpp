#include "effects/perspective/Perspective.h"

#include "platform/effects/Stage.h"

using effects::Perspective;

class PerspectiveTest : public Stage {
 protected:
  void SetUp() override { InitializePerspectiveEffect(); }
};

TEST_F(PerspectiveTest, BendsShapesAndTexts) {
  expectToBend(
      [&](const document::Subject& subject) {
        Result added = LogPerspectiveAdd(subject);
        if (!added) return added;
        Perspective record = *effects::perspectiveOf(document.version(), node(subject.nodes().front()));
        record.corners[2].y += 30'000;
        return LogPerspectiveEdit(subject, record);
      },
      &LogPerspectiveClear);
}

TEST_F(PerspectiveTest, HasVanishingPointsAndRefusesWhatCantBeSeen) {
  Perspective record = Perspective::of(Rect::between({0, 0}, {1000, 1000}));
  EXPECT_FALSE(record.vanishingPoint(0));
  record.corners[1] = {250, 500};
  record.corners[2] = {750, 500};
  EXPECT_EQ(*record.vanishingPoint(0), (RealPoint{500, 1000}));
  EXPECT_FALSE(record.vanishingPoint(1));
  const auto moved = record.withVanishingPoint(0, {600, 1200}).vanishingPoint(0);
  EXPECT_LT(length(*moved - RealPoint{600, 1200}), 5);

  const WNodeHandle control = plate();
  record.corners[2] = {250, 500};
  EXPECT_FALSE(LogPerspectiveEdit({document, {control}}, record));
  EXPECT_FALSE(node(control).details && node(control).details->bends);
}
