#include "effects/lens/Lens.h"

#include "platform/effects/Stage.h"

using fills::LensKind;

class LensTest : public Stage {
 protected:
  void SetUp() override { InitializeLensEffect(); }
};

TEST_F(LensTest, AnObjectIsALensOrClear) {
  const WNodeHandle object = plate();
  const document::Subject subject(document, {object});
  ASSERT_TRUE(LogLensSet(subject, {.kind = LensKind::invert}));
  EXPECT_EQ(effects::lensOf(document.version(), node(object))->kind, LensKind::invert);
  ASSERT_TRUE(LogTransparencySet(subject, {.start = 30}));
  EXPECT_FALSE(node(object).details->lens);
  ASSERT_TRUE(LogLensClear(subject));
  EXPECT_FALSE(node(object).details->transparency);
}

TEST_F(LensTest, AFrozenLensShowsWhatLayBelowItWhereverItIs) {
  const WNodeHandle below = plate();
  const WNodeHandle lens = add(shapes::rectangle(50'000, 50'000, 150'000, 150'000));
  ASSERT_TRUE(LogLensSet({document, {lens}}, {.kind = LensKind::invert}, true));
  const document::Node& group = *document.version().parent(node(lens));
  ASSERT_TRUE(effects::isFrozenLens(group));
  // The paper, the corner of the plate and its outline; then the object itself.
  ASSERT_EQ(parts(group).size(), 4u);
  EXPECT_EQ(*parts(group)[0]->fill, fills::Fill(colour::Colour::rgb(0, 0, 0)));
  EXPECT_EQ(*parts(group)[1]->fill, fills::Fill(colour::Colour::rgb(0, 255, 255)));
  EXPECT_EQ(boxes(group)[1], Rect::between({50'000, 50'000}, {100'000, 100'000}));
  ASSERT_TRUE(LogObjectDelete({document, {below}}));
  ASSERT_TRUE(LogDistortMove({document, {document.handle(group)}}, {300'000, 0}));

  ASSERT_TRUE(LogLensSet({document, {document.handle(*document.version().parent(node(lens)))}},
                         {.kind = LensKind::invert}));
  EXPECT_TRUE(node(lens).details->lens) << "thawed";
  EXPECT_EQ(lens.GetObjectBBox().left, 350'000);
}
