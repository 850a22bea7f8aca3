#include "effects/lens/Lens.h"

#include "display/Painting.h"
#include "document/operations/Meshes.h"
#include "platform/effects/Stage.h"
#include "raster/Convert.h"

using fills::LensKind;

class LensTest : public Stage {
 protected:
  void SetUp() override { InitializeLensEffect(); }

  WNodeHandle addNode(document::Node node) {
    return document.handle(drawing::add(document, {std::move(node)}).front());
  }
  /// Green, a centimetre wide and high.
  WNodeHandle addPicture() {
    document::Node node;
    node.pathType = document::PathType::bitmap;
    node.path = std::make_shared<const geometry::Path>(shapes::rectangle(0, 0, 100'000, 100'000));
    document::Details details;
    details.image = *raster::imageOf({2, 2, std::vector<std::uint32_t>(4, 0xFF00FF00)});
    details.imageBox = Rect::between({0, 0}, {100'000, 100'000});
    node.details = std::make_shared<const document::Details>(std::move(details));
    return addNode(std::move(node));
  }
  WNodeHandle addWord() {
    document::NodeId text = 0;
    EXPECT_TRUE(document.edit([&](document::Draft& draft) {
      text = addText(draft, text::Story::of("Valve"), {}, {},
                     document::Spot::frontOf(draft.version().data().activeLayer));
      return Result();
    }));
    return document.handle(text);
  }
  /// A hundredth of a centimetre for each pixel, from (0, 100'000) on.
  std::vector<std::uint32_t> seen() const {
    constexpr double scale = 1e-3;
    return display::pictureOf({.version = document.latest(),
                               .pages = {{document.version().data().activePage, {}}}},
                              {scale, 0, 0, 0, -scale, 100}, {100, 100})
        .pixels;
  }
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

TEST_F(LensTest, TextAndPicturesAreLensesTooAndLookTheSameFrozen) {
  using Kind = fills::LensKind;
  const auto inked = [](const std::vector<std::uint32_t>& pixels, std::uint32_t colour) {
    return std::ranges::count(pixels, colour);
  };
  add(shapes::rectangle(-10'000, -10'000, 110'000, 110'000));
  const struct {
    bool isWord;
    Kind kind;
    std::uint32_t colour;
  } cases[] = {{true, Kind::invert, 0xFF00FFFF},
               {false, Kind::invert, 0xFF00FFFF},
               {false, Kind::transparency, 0xFF7F8000}};
  for (const auto& [isWord, kind, colour] : cases) {
    const WNodeHandle object = isWord ? addWord() : addPicture();
    const document::Subject subject(document, {object});
    const auto before = seen();
    ASSERT_TRUE(LogLensSet(subject, {.kind = kind}));
    const auto live = seen();
    EXPECT_GT(inked(live, colour), 20) << int(kind);
    ASSERT_TRUE(LogLensSet(subject, {.kind = kind}, true));
    EXPECT_NEAR(inked(seen(), colour), inked(live, colour), 5);
    ASSERT_TRUE(
        LogLensClear({document, {document.handle(*document.version().parent(node(object)))}}));
    EXPECT_EQ(seen(), before) << "with its own fill again";
    ASSERT_TRUE(LogObjectDelete(subject));
  }
}

TEST_F(LensTest, AFrozenClearObjectKeepsWhatLayBelowItAndItsOwnFill) {
  const WNodeHandle below = plate();
  const WNodeHandle film = add(shapes::rectangle(50'000, 50'000, 150'000, 150'000));
  ASSERT_TRUE(LogTransparencySet({document, {film}}, {.start = 30}, true));
  const document::Node& group = *document.version().parent(node(film));
  ASSERT_TRUE(effects::isFrozenTransparency(group));
  EXPECT_EQ(effects::transparencyOf(document.version(), group)->start, 30);
  // The corner of the plate and its outline.
  ASSERT_EQ(parts(group).size(), 3u);
  EXPECT_EQ(*parts(group)[0]->fill, *node(below).fill);
  ASSERT_TRUE(LogTransparencySet({document, {document.handle(group)}}, {.start = 60}));
  EXPECT_EQ(node(film).details->transparency->start, 60) << "thawed";
}

TEST_F(LensTest, ALensTakesAMeshAway) {
  const WNodeHandle object = plate();
  const document::Subject subject(document, {object});
  ASSERT_TRUE(LogMeshFill(subject, fills::Mesh(2, 2, colour::Colour::rgb(1, 2, 3))));
  EXPECT_EQ(object.GetPathType(), document::PathType::mesh);
  ASSERT_TRUE(LogLensSet(subject, {.kind = LensKind::invert}));
  EXPECT_EQ(*node(object).fill, fills::Fill(colour::Colour::rgb(1, 2, 3)));
  EXPECT_EQ(object.GetPathType(), document::PathType::curve);
}
