#include "effects/distortion/Distortion.h"

#include "document/TUSR.h"
#include "document/operations/Styles.h"
#include "document/operations/shapes/Curves.h"
#include "platform/effects/Stage.h"

using effects::Distortion;
using Kind = Distortion::Kind;

class DistortionTest : public Stage {
 protected:
  void SetUp() override { InitializeDistortionEffect(); }
};

TEST_F(DistortionTest, BendsShapesAndTexts) {
  for (const Distortion& record :
       {Distortion{.amplitude = 40}, Distortion{.kind = Kind::zigzag, .amplitude = 30},
        Distortion{.kind = Kind::twist, .angle = 70'000'000}}) {
    expectToBend(
        [&](const document::Subject& subject) { return LogDistortionAdd(subject, record); },
        &LogDistortionClear);
  }
}

TEST_F(DistortionTest, DistortionsStack) {
  const WNodeHandle control = plate();
  const document::Subject subject(document, {control});
  ASSERT_TRUE(LogDistortionAdd(subject, {.amplitude = 50}));
  const auto once = *node(control).path;
  ASSERT_TRUE(LogDistortionAdd(subject, {.kind = Kind::twist, .angle = 90'000'000}));
  EXPECT_EQ(effects::distortionOf(document.version(), node(control))->kind, Kind::twist);
  ASSERT_TRUE(LogDistortionEdit(subject, Each<effects::Distortion>::alike({.amplitude = 999'999})))
      << "changes the last one";
  EXPECT_EQ(node(control).details->bends->all.size(), 2u);
  EXPECT_EQ(effects::distortionOf(document.version(), node(control))->amplitude, 200);
  ASSERT_TRUE(LogDistortionClear(subject));
  EXPECT_EQ(*node(control).path, once);
}

TEST_F(DistortionTest, RepeatedItLiesInEachObjectAsInTheFirst) {
  const WNodeHandle first = plate();
  const Point way{700'000, -300'000};
  const WNodeHandle second = LogObjectDuplicate({document, {first}}, way)->front();
  const Rect box = first.GetObjectBBox();
  const Point corner{box.right, box.bottom};
  const auto centre = [&](WNodeHandle object) {
    return effects::distortionOf(document.version(), node(object))->centre;
  };
  ASSERT_TRUE(LogDistortionAdd(
      {document, {first}},
      {.kind = Kind::twist, .centre = corner, .radius = 50'000, .angle = 70'000'000}));
  const auto repeatOn = [&](WNodeHandle object) {
    document.TreeMgr()->restore(document::Selection({object.GetStaticID()}));
    EXPECT_TRUE(document.GetTransactionMgr()->Repeat());
  };
  repeatOn(first);
  EXPECT_EQ(centre(first), corner);
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  for (int i = 0; i < 2; ++i) {
    repeatOn(second);
    EXPECT_NEAR(centre(second).x, corner.x + way.x, 2);
    EXPECT_NEAR(centre(second).y, corner.y + way.y, 2);
  }
}

TEST_F(DistortionTest, ClonesFollowTheirMasterWhereTheyAre) {
  const WNodeHandle master = plate();
  ASSERT_TRUE(LogDistortRotate({document, {master}}, 20 * angleUnitsPerDegree, {50'000, 0}));
  const WNodeHandle clone = LogClone({document, {master}})->front();
  const Point way{700'000, -300'000};
  ASSERT_TRUE(LogDistortMove({document, {clone}}, way));
  const auto expectSame = [&] {
    const Rect box = master.GetObjectBBox();
    const Rect other = clone.GetObjectBBox();
    EXPECT_EQ(other.left - box.left, way.x);
    EXPECT_EQ(other.right - box.right, way.x);
    EXPECT_EQ(other.bottom - box.bottom, way.y);
    EXPECT_EQ(other.top - box.top, way.y);
  };
  ASSERT_TRUE(LogDistortionAdd({document, {master}}, {.kind = Kind::twist, .angle = 70'000'000}));
  expectSame();
  ASSERT_TRUE(LogDistortionClear({document, {master}}));
  expectSame();
  ASSERT_TRUE(LogDistortionAdd({document, {master}}, {.amplitude = 40}));
  ASSERT_TRUE(LogConvertToCurves({document, {master}}));
  expectSame();
  ASSERT_TRUE(LogDistortionAdd({document, {master}}, {.amplitude = 40}));
  expectSame();
}

TEST_F(DistortionTest, TextsStayAsTheyAreWhenTheyAreAlignedAnew) {
  const WNodeHandle text = createArtisticText(document, {50'000, 20'000}, "Save 60 %");
  const document::Subject master(document, {text});
  ASSERT_TRUE(LogDistortionAdd(master, {.kind = Kind::twist, .angle = 70'000'000}));
  const WNodeHandle clone = LogClone(master, {0, -500'000})->front();
  const Rect before[] = {text.GetObjectBBox(), clone.GetObjectBBox()};
  TXT_Attributes centred;
  centred.paragraph.alignment = text::Alignment::centre;
  centred.set = {text::Field::alignment};
  ASSERT_TRUE(LogStyleNew(document, styles::Kind::artisticText, "Title", centred));
  ASSERT_TRUE(LogStyleApply(master, "Title"));
  constexpr int rounding = 20;
  EXPECT_TRUE(before[0].grown(rounding).contains(text.GetObjectBBox()));
  EXPECT_TRUE(before[1].grown(rounding).contains(clone.GetObjectBBox()));
  EXPECT_TRUE(text.GetObjectBBox().grown(rounding).contains(before[0]));
  EXPECT_TRUE(clone.GetObjectBBox().grown(rounding).contains(before[1]));
}
