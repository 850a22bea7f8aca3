// Operations on pictures: their pixels change, the objects keep their place.
#include <gtest/gtest.h>

#include "document/ColourMasks.h"
#include "document/PixelAt.h"
#include "document/operations/Arranging.h"
#include "document/operations/BitmapEffects.h"
#include "document/operations/BitmapMaking.h"
#include "document/operations/BitmapMask.h"
#include "document/operations/BitmapPixels.h"
#include "document/operations/ObjectData.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/Styles.h"
#include "document/operations/TimeLines.h"
#include "document/operations/WebAddresses.h"
#include "fills/Alike.h"
#include "fills/Lens.h"
#include "fills/Stored.h"
#include "geometry/Shapes.h"
#include "harness/Unlogged.h"
#include "platform/colour/InkProfile.h"
#include "platform/document/Drawing.h"
#include "raster/Builder.h"
#include "raster/Convert.h"
#include "styles/WStyleList.h"

using document::Node;
using document::NodeId;

namespace {

// The level is the same in each pixel, so a test can work out the result of an effect by hand and
// read it at whichever pixel suits it.
raster::ImagePtr image(int width, int height, int level) {
  auto made = *raster::Builder::make(raster::Kind::grey, {width, height});
  made.fill({0, 0, width, height}, colour::Colour::grey(level), *colour::Conversion::plain());
  return made.finish();
}

/// 100 units for each pixel.
Node bitmap(const raster::ImagePtr& image) {
  Node node;
  node.pathType = document::PathType::bitmap;
  auto details = std::make_shared<document::Details>();
  details->image = image;
  // The order is left, top, right, bottom, with y growing upwards: a picture of 40 by 30 pixels
  // gets {0, 3000, 4000, 0}.
  details->imageBox = {0, image->height() * 100, image->width() * 100, 0};
  // The outline starts as the rectangle of the picture itself. Tests that crop replace the path
  // and leave imageBox alone, since the two are separate.
  node.path = std::make_shared<const geometry::Path>(geometry::rectangle(details->imageBox));
  node.details = std::move(details);
  return node;
}

// Holds a document with one grey picture of 40 by 30 pixels at level 100. The helpers go by id and
// look the object up in the current version at each call, so a test that assigns another id moves
// subject(), node() and level() to that object, and what they tell after a step or an undo is up
// to date.
class Bitmaps : public testing::Test {
 protected:
  // Must be declared before id, whose initialiser already adds a picture to it.
  ZAdadTransDoc document;
  NodeId id = drawing::add(document, {bitmap(image(40, 30, 100))}).front();

  // Runs after the members are initialised, so the picture is in the document before the
  // transaction manager starts. Tests that add a picture later and count their undos call Init
  // again.
  void SetUp() override { document.GetTransactionMgr()->Init(); }

  document::Subject subject() { return {document, document.handles({id})}; }
  const Node& node() const { return *document.version().find(id); }
  // Reads the middle of the 40 by 30 picture. It needs one byte per pixel and at least 21 by 16
  // pixels.
  int level() const { return node().details->image->row(15)[20]; }
};

}  // namespace

// Inverting takes level 100 to 255 - 100 = 155, and the box on the page must not move with it.
TEST_F(Bitmaps, EffectsChangeThePixelsAndCanBeUndone) {
  const Rect box = document.version().box(node());
  ASSERT_TRUE(LogBmpFx(subject(), {"InvertEffect"}));
  EXPECT_EQ(level(), 155);
  EXPECT_EQ(document.version().box(node()), box);
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  EXPECT_EQ(level(), 100);

  // Effects in one string run from left to right: 100 is inverted to 155, which lies in the upper
  // half and so becomes 255 when two levels are left. One undo takes back the whole chain.
  ASSERT_TRUE(LogBmpFx(subject(), {"InvertEffect; PosterizeEffect PosterizLevel=2"}));
  EXPECT_EQ(level(), 255);
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());

  // An unknown effect, an unknown property and a malformed value are each refused. The first
  // string begins with a valid effect, so the level of 100 afterwards shows that a refused chain
  // isn't carried out in part.
  EXPECT_FALSE(LogBmpFx(subject(), {"InvertEffect; Nothing"}));
  EXPECT_FALSE(LogBmpFx(subject(), {"InvertEffect Sideways=1"}));
  EXPECT_FALSE(LogBmpFx(subject(), {"HueSaturationLightnessEffect HSLHue=9|"}));
  EXPECT_EQ(level(), 100);
}

// Only the handle of the group is passed on, so the effect has to find the children by itself.
// Pictures change in their pixels, 100 to 155 and 200 to 55, and the curve changes in its fill,
// where rgb(255, 0, 10) becomes rgb(0, 255, 245).
TEST_F(Bitmaps, EffectsReachIntoGroupsAndChangeTheColoursOfDrawnObjects) {
  Node plate = drawing::curve({0, 0});
  plate.fill = std::make_shared<const fills::Fill>(colour::Colour::rgb(255, 0, 10));
  const auto drawn = drawing::add(document, {plate, bitmap(image(5, 5, 200))});
  const document::Subject all{document, document.handles({id, drawn[0], drawn[1]})};
  ASSERT_TRUE(LogGroup(all));
  const NodeId group = document.version().find(id)->parent;
  ASSERT_TRUE(LogBmpFx({document, document.handles({group})}, {"InvertEffect"}));
  EXPECT_EQ(level(), 155);
  EXPECT_EQ(document.version().find(drawn[1])->details->image->row(2)[2], 55);
  EXPECT_EQ(*document.version().find(drawn[0])->fill->colours()[0],
            colour::Colour::rgb(0, 255, 245));
}

// Black has no hue to turn. The whole fill is compared, so a detour through another colour model
// that returned a similar black in other numbers would fail here.
TEST_F(Bitmaps, EffectsLeaveColoursAloneThatTheyDontChange) {
  Node plate = drawing::curve({0, 0});
  fills::Fill black(colour::Colour::cmyk(0, 0, 0, 255));
  plate.fill = std::make_shared<const fills::Fill>(black);
  const NodeId drawn = drawing::add(document, {plate}).front();
  ASSERT_TRUE(
      LogBmpFx({document, document.handles({drawn})}, {"HueSaturationLightnessEffect HSLHue=90"}));
  EXPECT_EQ(*document.version().find(drawn)->fill, black);
}

// More brightness means less ink: 100 of black less 20 gives 80. The other three inks must stay at
// 0, which they might not if the colour went through RGB and back.
TEST_F(Bitmaps, EffectsKeepWhatIsMixedFromInksInInks) {
  Node plate = drawing::curve({0, 0});
  plate.fill = std::make_shared<const fills::Fill>(colour::Colour::cmyk(0, 0, 0, 100));
  const NodeId drawn = drawing::add(document, {plate}).front();
  ASSERT_TRUE(LogBmpFx({document, document.handles({drawn})}, {"BCIEffect BCIBrightness=20"}));
  EXPECT_EQ(*document.version().find(drawn)->fill->colours()[0], colour::Colour::cmyk(0, 0, 0, 80));
}

/// Black on the left, white on the right.
raster::ImagePtr blackAndWhite() {
  auto made = *raster::Builder::make(raster::Kind::blackWhite, {20, 10});
  // The right and bottom edges of a pixel area are exclusive, so this fills columns 10 to 19 and
  // leaves 0 to 9 as the builder made them.
  made.fill({10, 0, 20, 10}, colour::Colour::white(), *colour::Conversion::plain());
  return made.finish();
}

// In a black and white picture the outline colours the black dots and the fill colours the white
// ones. Other modes have to take these two colours into the pixels.
TEST_F(Bitmaps, InAnotherModeTheyKeepTheColoursOfTheirDots) {
  using colour::Colour;
  const Colour ink = Colour::cmyk(0, 100, 100, 0), paper = Colour::rgb(255, 255, 0);
  Node scan = bitmap(blackAndWhite());
  scan.outline = std::make_shared<const fills::Outline>(1000, ink);
  scan.fill = std::make_shared<const fills::Fill>(paper);
  const NodeId dots = drawing::add(document, {scan}).front();
  document.GetTransactionMgr()->Init();
  const document::Subject subject{document, document.handles({dots})};
  // Looks the node up anew each time, because conversions and undos in the loop put another
  // version in its place.
  const auto now = [&]() -> const Node& { return *document.version().find(dots); };
  const auto colourAt = [&](int x) {
    // Pixels are 100 units wide and the picture is 1000 units high, so this looks at column x at
    // half height. Column 5 is in the black half, column 15 in the white one.
    return *colourSeenAt(now(), {x * 100, 500}, *colour::Conversion::plain());
  };
  EXPECT_EQ(colourAt(5), ink);
  EXPECT_EQ(colourAt(15), paper);
  // The clone gets an outline of its own, so it can't just follow its master when the outline has
  // to go. The loop checks both.
  const auto clones = LogClone(subject);
  ASSERT_TRUE(clones && LogOutline({document, *clones}, Colour::black()));

  const struct {
    raster::ColourMode mode;
    Colour ink, paper;
  } cases[] = {{raster::Kind::rgb, Colour::rgb(255, 0, 0), paper},
               {raster::Paletted{.count = 16}, Colour::rgb(255, 0, 0), paper},
               {raster::Kind::cmyk, ink, Colour::cmyk(0, 0, 100, 0)},
               {raster::BlackAndWhite(), ink, paper}};
  for (const auto& [mode, dark, light] : cases) {
    ASSERT_TRUE(LogBmpConvFx(subject, {mode}));
    EXPECT_TRUE(isSame(colourAt(5), dark)) << mode.index();
    EXPECT_TRUE(isSame(colourAt(15), light)) << mode.index();
    // It would go around the picture.
    const bool hasDots = now().details->image->kind() == raster::Kind::blackWhite;
    // The outline stays just where it still colours dots.
    EXPECT_EQ(now().outline != nullptr, hasDots);
    EXPECT_EQ(document.version().find(clones->front().GetStaticID())->outline != nullptr, hasDots);
    // Brings back the black and white picture, from which each case must start.
    ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  }
}

// The same step is given a grey picture and a black and white one together. It must succeed for
// both, yet leave the grey one plain, while the dots of the other take the colours.
TEST_F(Bitmaps, PhotographsGetNoFillAndNoOutline) {
  const fills::Fill red(colour::Colour::rgb(255, 0, 0));
  const fills::Outline line(1000, colour::Colour::black());
  Node scan = bitmap(blackAndWhite());
  const NodeId dots = drawing::add(document, {scan}).front();
  const document::Subject both{document, document.handles({id, dots})};
  TXT_Attributes look;
  look.character.fill = std::make_shared<const fills::Fill>(red);
  look.character.outline = std::make_shared<const fills::Outline>(line);
  look.set = {text::Field::fill, text::Field::outline};
  ASSERT_TRUE(LogStyleNew({document, {}}, styles::Kind::graphic, "Thick", look));
  // A missing fill or outline counts the same as one that is there but set to none.
  const auto isPlain = [&](NodeId picture) {
    const Node& node = *document.version().find(picture);
    return (!node.fill || node.fill->isNone()) && (!node.outline || node.outline->isNone());
  };
  // Three ways to the same look: a fill set directly, an outline set directly, and a style that
  // brings both.
  const std::function<Result()> steps[] = {
      [&] { return LogLook(both, fills::alike(red)); },
      [&] { return LogOutline(both, colour::Colour::black()); },
      [&] { return LogStyleApply(both, "Thick"); },
  };
  for (const auto& step : steps) {
    ASSERT_TRUE(step());
    EXPECT_TRUE(isPlain(id));
    EXPECT_FALSE(isPlain(dots));
    ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  }
  // They look as the usual style says, which has no lines, and go on without any.
  look.character.outline = std::make_shared<const fills::Outline>(fills::Outline::none());
  const std::string usual =
      document.version().data().styles->defaultOf(styles::Kind::graphic)->GetName();
  ASSERT_TRUE(LogStyleUpdate({document, {}}, usual, look));
  look.character.outline = std::make_shared<const fills::Outline>(line);
  // The usual style goes from no line to a thick one, so this is a real change that reaches the
  // pictures using the style. The grey one must still come out plain.
  ASSERT_TRUE(LogStyleUpdate({document, {}}, usual, look));
  EXPECT_TRUE(isPlain(id));
}

/// A dark picture with a white rim that the outline cuts off.
TEST_F(Bitmaps, WhatTheOutlineCutsOffCountsForNothingAndStaysCutOff) {
  auto scan = *raster::Builder::make(raster::Kind::grey, {40, 30});
  scan.fill({0, 0, 40, 30}, colour::Colour::grey(255), *colour::Conversion::plain());
  scan.fill({10, 10, 30, 20}, colour::Colour::grey(50), *colour::Conversion::plain());
  // Paints over the left half of the dark block: columns 10 to 19 are now at 100, columns 20 to 29
  // at 50, and the rim around them at 255.
  scan.fill({10, 10, 20, 20}, colour::Colour::grey(100), *colour::Conversion::plain());
  Node cut = bitmap(scan.finish());
  geometry::Path diamond;
  // The corners lie on the middles of the block's sides, which run from 1000 to 3000 across and
  // from 1000 to 2000 up. The white rim is therefore wholly outside.
  diamond.moveTo({1000, 1500});
  diamond.lineTo({2000, 2000});
  diamond.lineTo({3000, 1500});
  diamond.lineTo({2000, 1000});
  diamond.close();
  cut.path = std::make_shared<const geometry::Path>(diamond);
  id = drawing::add(document, {cut}).front();
  ASSERT_TRUE(LogBmpFx(subject(), {"EqualizeEffect EqualizeClip=100"}));
  const raster::Image& equalised = *node().details->image;
  // Both pixels lie within the diamond and were 50 levels apart. Equalising has to spread them to
  // more than 100, reckoning with the two greys inside and not with the white rim.
  EXPECT_GT(equalised.row(15)[15] - equalised.row(15)[25], 100);
  EXPECT_FALSE(equalised.alpha());

  // An outline that touches all sides of the picture is no plain one.
  auto details = std::make_shared<document::Details>(*cut.details);
  // The picture now fills just the box around the diamond, {1000, 2000, 3000, 1000}. The path has
  // the same bounds as the picture without being its rectangle, so comparing boxes isn't enough to
  // tell whether a picture is cropped.
  details->imageBox = diamond.pointBox();
  cut.details = details;
  id = drawing::add(document, {cut}).front();
  ASSERT_TRUE(LogBitmapInflate(subject(), {{60, 50}}));
  // A plain rectangle would grow along with the picture. A drawn outline has to stay as it is.
  EXPECT_EQ(*node().path, diamond);
}

TEST_F(Bitmaps, StepsThatKeepMuchOfPicturesAreDroppedInTime) {
  id = drawing::add(document, {bitmap(image(1000, 1000, 100))}).front();
  document.GetTransactionMgr()->Init();
  // A grey picture of 1000 by 1000 pixels takes 1,000,000 bytes. Five older ones fit into
  // 5,500,000 with some room for the rest of the steps, a sixth doesn't, so 5 of the 20 steps can
  // still be undone.
  document.GetTransactionMgr()->SetMemoryAllowed(5'500'000);
  for (int step = 0; step < 20; ++step) ASSERT_TRUE(LogBmpFx(subject(), {"InvertEffect"}));
  int undone = 0;
  while (document.GetTransactionMgr()->Undo()) ++undone;
  EXPECT_EQ(undone, 5);
}

/// What a mask hides comes back exactly, also what was half seen before and was cropped or scaled
/// since.
TEST_F(Bitmaps, HiddenColoursComeBack) {
  auto pixels = *raster::Builder::make(raster::Kind::grey, {4, 2});
  auto alpha = *raster::Builder::make(raster::Kind::mask, {4, 2});
  for (int x = 0; x < 4; ++x) {
    // Columns 0 and 1 are white, 2 and 3 black, and their alpha is 60, 120, 180 and 240. No two
    // columns share a value, so each can be recognised when it comes back.
    pixels.row(0)[x] = pixels.row(1)[x] = x < 2 ? 255 : 0;
    alpha.row(0)[x] = alpha.row(1)[x] = std::uint8_t(60 * x + 60);
  }
  pixels.properties.alpha = alpha.finish();
  id = drawing::add(document, {bitmap(pixels.finish())}).front();
  const auto alphaAt = [&](int x) { return int(node().details->image->alpha()->row(0)[x]); };

  raster::ColourMask white;
  // Uses the fourth row with the others left empty, so a mask can't be judged by its first row
  // alone.
  white.rows[3] = {colour::Colour::rgb(255, 255, 255), true, 20};
  ASSERT_TRUE(LogBitmapColorMask(subject(), {white}));
  EXPECT_EQ(document::colourMaskOf(node()), white);
  EXPECT_EQ(alphaAt(1), 0);
  EXPECT_EQ(alphaAt(2), 180);
  // Turns the mask round: the listed colour is now what is seen. White gets back its own alpha of
  // 120 rather than a full 255, and black goes to 0.
  white.shows = true;
  ASSERT_TRUE(LogBitmapColorMask(subject(), {white}));
  EXPECT_EQ(alphaAt(1), 120);
  EXPECT_EQ(alphaAt(2), 0);

  // Twice the size with the nearest pixel makes two columns out of each: new column 2 comes from
  // old column 1, and new column 5 from old column 2. The alpha kept behind the mask must be
  // scaled in the same way, which shows when the mask is taken off below.
  ASSERT_TRUE(LogBitmapResample(subject(), {.size = {8, 4}, .scaling = raster::Scaling::nearest}));
  EXPECT_EQ(alphaAt(5), 0);
  ASSERT_TRUE(LogBitmapColorMask(subject(), {}));
  EXPECT_FALSE(document::colourMaskOf(node()));
  EXPECT_EQ(alphaAt(2), 120);
  EXPECT_EQ(alphaAt(5), 180);
}

/// Drawings know no alpha within the alpha of an alpha.
TEST_F(Bitmaps, APictureThatLostItsMaskCanGetAnotherAndBeSaved) {
  auto pixels = *raster::Builder::make(raster::Kind::grey, {4, 2});
  pixels.properties.alpha = image(4, 2, 200);
  id = drawing::add(document, {bitmap(pixels.finish())}).front();
  raster::ColourMask black;
  black.rows[0] = {colour::Colour::rgb(0, 0, 0), true, 20};
  ASSERT_TRUE(LogBitmapColorMask(subject(), {black}));
  // Hands over the image without the details that tell of its mask. Its alpha, with what the mask
  // had put aside, now counts as the picture's own when the second mask is set.
  id = drawing::add(document, {bitmap(node().details->image)}).front();
  ASSERT_TRUE(LogBitmapColorMask(subject(), {black}));
  wire::Writer out;
  // Writes the picture and reads it back. The reader has to step to the field with next() before
  // the value can be read.
  fills::write(out, 1, *node().details->image);
  const std::string bytes = out.take();
  wire::Reader in(bytes);
  raster::ImagePtr back;
  ASSERT_TRUE(in.next());
  fills::read(in, back);
  EXPECT_TRUE(in.ok());
}

// The picture has CMYK pixels and a profile already, so converting it to CMYK must not mix its
// colours anew. Pure black stays in the fourth byte, where 100 of ink is stored as 255, and the
// first ink stays at 0.
TEST_F(Bitmaps, InksStayAsTheyWereMixedWhenAllPicturesAreToHaveThem) {
  auto text = *raster::Builder::make(raster::Kind::cmyk, {4, 2});
  text.fill({0, 0, 4, 2}, colour::Colour::cmyk(0, 0, 0, 100), *colour::Conversion::plain());
  text.properties.profile = colour::test::InkProfile::make();
  id = drawing::add(document, {bitmap(text.finish())}).front();
  ASSERT_TRUE(LogBmpConvFx(subject(), {raster::Kind::cmyk}));
  EXPECT_EQ(node().details->image->row(0)[0], 0);
  EXPECT_EQ(node().details->image->row(0)[3], 255);
  EXPECT_TRUE(node().details->image->properties().profile);
}

// Column 0 is white and hidden when the picture gets its palette. The palette still needs that
// white, or the pixel would return in another colour once the mask is gone.
TEST_F(Bitmaps, HiddenColoursAreThereInAnotherModeToo) {
  auto page = *raster::Builder::make(raster::Kind::rgb, {4, 2});
  page.fill({0, 0, 4, 2}, colour::Colour::white(), *colour::Conversion::plain());
  page.fill({1, 0, 3, 2}, colour::Colour::rgb(200, 0, 0), *colour::Conversion::plain());
  id = drawing::add(document, {bitmap(page.finish())}).front();
  raster::ColourMask white;
  white.rows[0] = {colour::Colour::rgb(255, 255, 255), true, 20};
  ASSERT_TRUE(LogBitmapColorMask(subject(), {white}));
  ASSERT_TRUE(LogBmpConvFx(subject(), {raster::Paletted{.count = 16}}));
  EXPECT_EQ(node().details->image->alpha()->row(0)[0], 0);
  ASSERT_TRUE(LogBitmapColorMask(subject(), {}));
  EXPECT_EQ(node().details->image->colourAt({0, 0}), colour::Colour::rgb(255, 255, 255));
}

/// A black line on paper that is hidden: the paper becomes what it would be without the mask.
TEST_F(Bitmaps, EffectsTreatHiddenColoursToo) {
  const colour::Conversion& plain = *colour::Conversion::plain();
  auto page = *raster::Builder::make(raster::Kind::grey, {40, 30});
  page.fill({0, 0, 40, 30}, colour::Colour::grey(255), plain);
  page.fill({15, 5, 25, 25}, colour::Colour::grey(0), plain);
  const raster::ImagePtr grey = page.finish();
  // Goes through colourAt and RGB because the bytes of a palette picture are places in the palette
  // and not levels of light.
  const auto lightAt = [&](const raster::ImagePtr& image, int x, int y) {
    return int(plain.rgb(image->colourAt({x, y})).red);
  };
  raster::ColourMask white;
  white.rows[0] = {colour::Colour::rgb(255, 255, 255), true, 20};
  // The same page in grey and with a palette: both must give the same results.
  for (const raster::ImagePtr& image :
       {grey, *raster::converted(*grey, raster::Kind::palette, plain)}) {
    id = drawing::add(document, {bitmap(image)}).front();
    document.GetTransactionMgr()->Init();
    for (const std::string effect :
         {"", "BlurEffect BlurRadius=100", "SharpenEffect", "SwirlEffect", "MedianEffect",
          "StraightenEffect StraightenAngle=500", "StraightenEffect StraightenCrop=1"}) {
      // An empty entry in the list means scaling to half the size; the others are passed on as
      // effects.
      const auto change = [&] {
        return effect.empty() ? LogBitmapResample(subject(), {.size = {20, 15}})
                              : LogBmpFx(subject(), {effect});
      };
      ASSERT_TRUE(LogBitmapColorMask(subject(), {white}));
      ASSERT_TRUE(change());
      // Keeps the masked picture itself, since the next step replaces the one in the document. The
      // two are compared below: what is seen with the mask, and what lies beneath it.
      const raster::ImagePtr masked = node().details->image;
      ASSERT_TRUE(LogBitmapColorMask(subject(), {}));
      const raster::ImagePtr bare = node().details->image;
      EXPECT_FALSE(bare->alpha()) << effect;
      EXPECT_EQ(masked->alpha()->row(0)[0], 0) << effect;
      EXPECT_EQ(lightAt(bare, 0, 0), 255) << effect;
      // The size is taken from the result because scaling and cropping change it. The middle falls
      // on the line, for instance at (20, 15) of 40 by 30 or (10, 7) of 20 by 15.
      const int x = bare->width() / 2, y = bare->height() / 2;
      EXPECT_EQ(masked->alpha()->row(y)[x], 255) << effect;
      EXPECT_EQ(lightAt(bare, x, y), 0) << effect;
      // Nor has the line a rim of paper where it is half hidden.
      for (int i = 0; i < masked->width(); ++i) {
        // Where the line's edge is at least about an eighth visible, it must be as black as the
        // line. White from the hidden paper mixed into it would show as a light rim.
        if (masked->alpha()->row(y)[i] >= 32) EXPECT_LE(lightAt(masked, i, y), 1) << effect;
      }
      // One undo each for setting the mask, the change and removing the mask, so the next effect
      // starts from the untouched picture.
      for (int i = 0; i < 3; ++i) ASSERT_TRUE(document.GetTransactionMgr()->Undo());
    }
  }
}

// A clone follows its master's mask until it is given one, and an empty mask counts as its own
// too. After that, changes to the master still reach its pixels but not its mask, until it is sent
// back to the master.
TEST_F(Bitmaps, ClonesHideTheSameColoursUntilTheyHaveTheirOwn) {
  const auto clones = LogClone(subject());
  ASSERT_TRUE(clones);
  const NodeId clone = clones->front().GetStaticID();
  const auto isSeen = [&](NodeId of) {
    const auto& image = document.version().find(of)->details->image;
    return !image->alpha() || image->alpha()->row(1)[1] != 0;
  };
  raster::ColourMask mask;
  // Level 100 is the colour of the whole picture, so this mask hides it entirely and one pixel is
  // enough for isSeen.
  mask.rows[0] = {colour::Colour::rgb(100, 100, 100), true, 5};
  ASSERT_TRUE(LogBitmapColorMask(subject(), {mask}));
  EXPECT_FALSE(isSeen(id));
  EXPECT_FALSE(isSeen(clone));
  ASSERT_TRUE(LogBitmapColorMask({document, document.handles({clone})}, {}));
  EXPECT_TRUE(isSeen(clone));
  ASSERT_TRUE(LogBmpFx(subject(), {"BCIEffect BCIBrightness=1"}));
  EXPECT_TRUE(isSeen(clone)) << "the master's mask came back with its pixels";
  ASSERT_TRUE(LogCloneRevertToMaster({document, document.handles({clone})}, {.colourMask = true}));
  EXPECT_FALSE(isSeen(clone));
}

TEST_F(Bitmaps, WhatNeedsMoreRoomGrowsAboutTheMiddle) {
  const RealPoint centre = document.version().box(node()).centre();
  // A quarter turn makes 40 by 30 pixels into 30 by 40, so the height grows from 3000 to 4000. The
  // centre may shift by 50 units, half a pixel.
  ASSERT_TRUE(LogBmpFx(subject(), {"StraightenEffect StraightenAngle=9000"}));
  const Rect turned = document.version().box(node());
  EXPECT_EQ(turned.height(), 4000);
  EXPECT_NEAR(turned.centre().x, centre.x, 50);
  EXPECT_NEAR(turned.centre().y, centre.y, 50);
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());

  // One column more and twenty rows more. Row 0 is new and must be transparent, while row 25 was
  // part of the old picture and stays opaque.
  ASSERT_TRUE(LogBitmapInflate(subject(), {{41, 50}}));
  EXPECT_EQ(document.version().box(node()).width(), 4100);
  EXPECT_EQ(document.version().box(node()).height(), 5000);
  EXPECT_EQ(node().details->image->alpha()->row(0)[20], 0);
  EXPECT_EQ(node().details->image->alpha()->row(25)[20], 255);
  // Less room takes the edges away.
  ASSERT_TRUE(LogBitmapInflate(subject(), {{10, 60}}));
  EXPECT_EQ(node().details->image->size(), PixelSize(10, 60));
  EXPECT_EQ(document.version().box(node()).width(), 1000);
}

/// A page with two thin lines: what is cut off doesn't move them.
TEST_F(Bitmaps, AStraightenedPageLosesItsEmptyMargin) {
  auto page = *raster::Builder::make(raster::Kind::grey, {400, 300});
  const auto fill = [&](const PixelRect& area, int level) {
    page.fill(area, colour::Colour::grey(level), *colour::Conversion::plain());
  };
  fill({0, 0, 400, 300}, 240);
  fill({100, 50, 104, 150}, 20);
  // Together the lines cover columns 60 to 199 and rows 50 to 149. These bounds decide what may be
  // cut off.
  fill({60, 100, 200, 104}, 20);
  const raster::ImagePtr scan = page.finish();
  id = drawing::add(document, {bitmap(scan)}).front();
  const Rect before = document.version().box(node());
  ASSERT_TRUE(LogBmpFx(subject(), {"StraightenEffect StraightenCrop=1"}));
  const Rect after = document.version().box(node());
  // The dark part begins 60 pixels from the left and 50 from the top, so about 6000 and 5000 units
  // go. The 1000 allowed either way leaves up to ten pixels of margin.
  EXPECT_NEAR(after.left - before.left, 6000, 1000);
  EXPECT_NEAR(before.top - after.top, 5000, 1000);
  EXPECT_LT(after.width(), 17000);
  const auto& image = *node().details->image;
  // The point 10150 units from the old left edge lies in column 101, within the upright line. Less
  // the new left edge and divided by 100, it gives the column in the cropped picture, where the
  // line must still be found.
  const int column = int((before.left + 10150 - after.left) / 100);
  EXPECT_LT(image.row(image.height() / 4)[column], 60);

  // One that was cropped ends where its picture does, too.
  Node part = bitmap(scan);
  // Cuts 80 columns off by the path alone, while the image keeps them. The left side must stay at
  // this cut, although the level line goes on beneath it to column 60; the other three sides move
  // as before.
  part.path = std::make_shared<const geometry::Path>(
      geometry::rectangle({before.left + 8000, before.top, before.right, before.bottom}));
  id = drawing::add(document, {part}).front();
  ASSERT_TRUE(LogBmpFx(subject(), {"StraightenEffect StraightenCrop=1"}));
  EXPECT_EQ(document.version().box(node()),
            (Rect{before.left + 8000, after.top, after.right, after.bottom}));
}

TEST_F(Bitmaps, ABlurSpreadsBeyondTheEdgesWhereItMay) {
  document.GetDocPrefs()->SetAutoInflateBitmapsForEffects(true);
  ASSERT_TRUE(LogBmpFx(subject(), {"BlurEffect BlurRadius=500"}));
  // The pixels added on each side at this radius: 40 + 2 * 13 = 66 wide, which makes 6600 units,
  // and 30 + 2 * 13 = 56 high.
  constexpr int room = 13;
  EXPECT_EQ(node().details->image->size(), PixelSize(40 + 2 * room, 30 + 2 * room));
  EXPECT_EQ(document.version().box(node()).width(), 6600);
  // The middle row of the old picture, counted in the new one. At the old edge the alpha must be
  // partly faded, and at the new edge almost 0, so that the blur runs out within the added room.
  const std::uint8_t* const opaque = node().details->image->alpha()->row(room + 15);
  EXPECT_GT(opaque[room], 50);
  EXPECT_LT(opaque[room], 200);
  EXPECT_LT(opaque[0], 3) << "it is cut off";
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());

  document.GetDocPrefs()->SetAutoInflateBitmapsForEffects(false);
  ASSERT_TRUE(LogBmpFx(subject(), {"BlurEffect BlurRadius=500"}));
  EXPECT_EQ(node().details->image->size(), PixelSize(40, 30));
}

TEST_F(Bitmaps, ObjectsBecomeOne) {
  // Stands in for the real painter. The width tells how many objects it was given and at how many
  // dots per inch, and the fixed box lets the test see that the new picture is placed where the
  // painter says.
  document::setPainter([](const document::Version&, const std::vector<NodeId>& objects,
                          const IDrawConvertToBitmapData& wanted, const Progress*) {
    return Outcome(document::PaintedObjects{
        image(int(objects.size()) * wanted.dotsPerInch, 20, 200), {1000, 9000, 5000, 7000}});
  });
  const auto others = drawing::add(document, {drawing::curve({0, 0}), drawing::curve({500, 0})});
  ASSERT_TRUE(LogObjectTimeLine(document.handle(others.front()), {3, 6}));
  ASSERT_TRUE(LogObjectTimeLine(document.handle(others.back()), {5, 9}));
  const NodeId layer = document.version().data().activeLayer;
  // Asks for 5 dots per inch, which is raised to fewestDots. With two objects the painted width is
  // then 2 * fewestDots.
  ASSERT_TRUE(LogConvertToBitmap({document, document.handles(others)},
                                 {.bitsPerPixel = 8, .isGrey = true, .dotsPerInch = 5}));
  const auto& children = document.version().find(layer)->children;
  // The picture of the fixture and the new one: both curves are gone.
  ASSERT_EQ(children.size(), 2u);
  NodeId made = document::noNode;
  // Goes from back to front and keeps the last child, so made ends up as the frontmost one.
  children.fromBack([&](NodeId child) { made = child; });
  const Node& picture = *document.version().find(made);
  EXPECT_EQ(document.version().box(picture), (Rect{1000, 9000, 5000, 7000}));
  EXPECT_EQ(picture.details->image->width(), 2 * document::fewestDots);
  EXPECT_EQ(picture.details->image->kind(), raster::Kind::grey);
  EXPECT_EQ(timeLineOf(picture), (document::TimeLine{3, 9})) << "seen as long as any of them";
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  EXPECT_FALSE(document.version().find(made));

  // A single one stays the part that it was.
  const WNodeHandle part = document.handle(others.front());
  ASSERT_TRUE(LogObjectDataModifyData({document, {part}}, "Name", "Bolt"));
  ASSERT_TRUE(LogObjectDataModifyData({document, {part}}, "Part number", "M8"));
  ASSERT_TRUE(LogUrlUpdate({document, {part}},
                           Each<URLINFO>::alike({.address = "https://example.org/bolts"})));
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    draft.changeDetails(others.front(), [](document::Details& details) {
      details.transparency = std::make_shared<const fills::Transparency>(
          fills::Transparency{.start = 40, .mergeMode = fills::MergeMode::multiply});
    });
    return Result();
  }));
  const auto alone = LogConvertToBitmap({document, {part}},
                                        {.bitsPerPixel = 8, .isGrey = true, .isTransparent = true});
  ASSERT_TRUE(alone);
  const Node& told = *document.version().find(alone->front().GetStaticID());
  EXPECT_EQ(told.name(), "Bolt");
  EXPECT_EQ(dataOf(told, "Part number")->text, "M8");
  EXPECT_EQ(document::webAddressOf(told).address, "https://example.org/bolts");
  EXPECT_EQ(told.details->transparency->mergeMode, fills::MergeMode::multiply);
  // The strength of 40 must not be applied a second time to a picture painted with it, so it goes
  // back to 0. The merge mode depends on what lies beneath and has to stay with the object.
  EXPECT_EQ(told.details->transparency->start, 0);
  document::setPainter(nullptr);
}

/// An A4 page at 10000 dots per inch has more bytes than 32 bits can say.
TEST(BitmapSizes, CountFarEnough) {
  // 210 by 297 mm at 10,000 units per mm. At 300 dots per inch that is 2480.3 by 3507.9, rounded
  // to the nearest pixel. At 10,000 it is 82677 by 116929 pixels of three bytes each, about 29.002
  // thousand million bytes, far beyond the 4.29 thousand million that 32 bits can count.
  const Rect page{0, 2'970'000, 2'100'000, 0};
  EXPECT_EQ(document::pixelsIn(page, 300), (PixelSize{2480, 3508}));
  EXPECT_GT(document::bytesOfBitmap(document::pixelsIn(page, 10'000), 24), 29'000'000'000u);
}
