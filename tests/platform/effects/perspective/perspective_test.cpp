#include "effects/perspective/Perspective.h"

#include "effects/envelope/Envelope.h"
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
        Perspective record =
            *effects::perspectiveOf(document.version(), node(subject.nodes().front()));
        record.corners[2].y += 30'000;
        return LogPerspectiveEdit(subject, Each<effects::Perspective>::alike(record));
      },
      &LogPerspectiveClear);
}

TEST_F(PerspectiveTest, GoesAlongWithItsObjectUntilThatIsBentOtherwise) {
  InitializeEnvelopeEffect();
  const WNodeHandle control = plate();
  const document::Subject subject(document, {control});
  const auto place = [&] {
    return placeOfBend(document.version(), node(control), document::EffectKind::perspective);
  };
  ASSERT_TRUE(LogPerspectiveAdd(subject));
  const Matrix way = then(Matrix::rotation(30), Matrix::translation(20'000, 0));
  ASSERT_TRUE(LogDistortMatrix(subject, way));
  EXPECT_EQ(place(), way);
  ASSERT_TRUE(LogEnvelopeAdd(subject, {}, 3));
  EXPECT_FALSE(place());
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

  // Both at once, on any side; the box itself where no plane looks so.
  const Rect box = Rect::between({0, 0}, {100'000, 100'000});
  for (const double x : {-300'000, 400'000}) {
    for (const double y : {-250'000, 350'000}) {
      const RealPoint upright{20'000, y}, level{x, 70'000};
      const Perspective seen = Perspective::towards(box, upright, level);
      EXPECT_LT(length(*seen.vanishingPoint(0) - upright), 100);
      EXPECT_LT(length(*seen.vanishingPoint(1) - level), 100);
      EXPECT_LT(length(*Perspective::towards(box, {}, level).vanishingPoint(1) - level), 100);
    }
  }
  EXPECT_EQ(Perspective::towards(box, RealPoint{50'000, 50'000}, {}), Perspective::of(box));

  const WNodeHandle control = plate();
  record.corners[2] = {250, 500};
  EXPECT_FALSE(
      LogPerspectiveEdit({document, {control}}, Each<effects::Perspective>::alike(record)));
  EXPECT_FALSE(node(control).details && node(control).details->bends);
}
