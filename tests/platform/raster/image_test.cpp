/*
 * Checks how pictures are built, shown and shared. A Builder takes colours and properties, and
 * finish() makes an image of it that can't be painted any more. The tests then look at it in two
 * ways: colourAt() gives the colour of one stored pixel, and picture() gives the whole in 32-bit
 * pixels, halved as many times as its first argument says. Those pixels hold alpha in the top
 * byte, then red, green and blue, with the colours already multiplied by alpha.
 */
#include "raster/Image.h"

#include <gtest/gtest.h>

#include <thread>

#include "platform/colour/InkProfile.h"
#include "platform/raster/Samples.h"
#include "raster/Profiles.h"

namespace raster {

using colour::Colour;
using colour::Conversion;

using namespace test;

TEST(Image, EveryKindTakesAColourAndShowsIt) {
  const Colour orange = Colour::rgb(255, 128, 0);
  const struct {
    Kind kind;
    // What orange turns into. Grey is 0x97, or 151, as 0.299 * 255 + 0.587 * 128 comes to; black
    // and white rounds it to white; the palette has just blue and red, and red is nearer.
    std::uint32_t seen;
  } cases[] = {
      {Kind::rgb, 0xFFFF8000},   {Kind::cmyk, 0xFFFF8000},       {Kind::grey, 0xFF979797},
      {Kind::mask, 0xFF979797},  {Kind::blackWhite, 0xFFFFFFFF}, {Kind::palette, 0xFFFF0000},
      {Kind::rgb16, 0xFFFF8000}, {Kind::grey16, 0xFF979797},     {Kind::deviceN, 0xFFFF8000},
  };
  for (const auto& [kind, seen] : cases) {
    Builder made = builder(kind, 5, 3, 2);
    made.properties.palette = std::make_shared<Palette>(std::vector<Rgb>{{0, 0, 255}, {255, 0, 0}});
    const Colour ink = Colour::ofInk("Orange", orange);
    made.properties.inks = {Colour::black(), ink};
    // The area runs far beyond the right edge and is clipped there, so it covers row 1 from column
    // 1 on. The checks below look at its last pixel, at the one to its left and at the row
    // beneath.
    made.fill({1, 1, 99, 2}, kind == Kind::deviceN ? ink : orange, plain());
    const ImagePtr image = made.finish();

    const auto picture = image->picture(0, plain());
    EXPECT_EQ(picture->row(1)[4], seen) << int(kind);
    EXPECT_NE(picture->row(1)[0], seen) << int(kind);
    EXPECT_NE(picture->row(2)[4], seen) << int(kind);
    const Rgb colour = plain().rgb(image->colourAt({4, 1}));
    EXPECT_EQ(0xFF000000u | colour.red << 16 | colour.green << 8 | colour.blue, seen) << int(kind);
    // Column 5 is one too far in a picture 5 wide, and gives no colour rather than a wrong read.
    EXPECT_TRUE(image->colourAt({5, 1}).isNone());
  }
}

TEST(Image, ImpossibleSizesAreRefusedBeforeMemoryIsTaken) {
  constexpr int huge = std::numeric_limits<int>::max();
  for (const PixelSize size :
       {PixelSize{0, 5}, {5, -1}, {huge, huge}, {huge, 1}, {900'000, 900'000}}) {
    // At 6 bytes a pixel the row of huge width alone would need about 13 GB and the last square
    // nearly 5 TB, while huge by huge overflows 32-bit arithmetic.
    EXPECT_FALSE(Builder::make(Kind::rgb16, size).ok());
  }
  EXPECT_FALSE(Builder::make(Kind::deviceN, {1, 1}, 1000).ok());
}

TEST(Image, PropertiesThatDontFitThePixelsAreLeftOut) {
  Properties properties;
  properties.horizontal = Resolution::perInch(0);
  properties.palette = std::make_shared<Palette>(std::vector<Rgb>{});
  // One row too many for the picture below.
  properties.alpha = builder(Kind::mask, 4, 5).finish();
  const ImagePtr image = builder(Kind::rgb, 4, 4).finish()->with(properties);
  // A resolution of 0 is replaced by 72, as sizes on paper are found by dividing by it.
  EXPECT_EQ(image->properties().horizontal, Resolution::perInch(72));
  EXPECT_FALSE(image->palette());
  EXPECT_FALSE(image->alpha());
  // A palette picture can't do without one, so it gets one even if none was set.
  EXPECT_TRUE(builder(Kind::palette, 4, 4).finish()->palette());
}

TEST(Image, ReducedPicturesAreAveragesWeightedByAlpha) {
  Builder made = builder(Kind::rgb, 3, 3);
  made.fill({0, 0, 3, 3}, Colour::rgb(200, 100, 0), plain());
  made.fill({0, 0, 1, 1}, Colour::rgb(0, 0, 255), plain());
  Builder alpha = builder(Kind::mask, 3, 3);
  alpha.fill({0, 0, 3, 3}, Colour::grey(255), plain());
  alpha.fill({0, 0, 1, 1}, Colour::grey(0), plain());
  made.properties.alpha = alpha.finish();
  const ImagePtr image = made.finish();

  // Halves are rounded up, so 3 by 3 becomes 2 by 2. The first pixel averages four, one of them
  // hidden: alpha is 255 * 3 / 4 = 191 or 0xBF, and 200 and 100 under it become 150 and 75, 0x96
  // and 0x4B. The last pixel has just the corner to average and keeps its colour.
  const auto half = image->picture(1, plain());
  ASSERT_EQ(half->width, 2);
  ASSERT_EQ(half->height, 2);
  // The hidden blue pixel leaves no trace but its transparency.
  EXPECT_EQ(half->row(0)[0], 0xBF964B00);
  EXPECT_EQ(half->row(1)[1], 0xFFC86400);
  EXPECT_EQ(image->picture(9, plain())->pixels.size(), 1u);
}

TEST(Image, PixelsAreSeenAsTheProfileOfTheirPictureSays) {
  for (const Kind kind : {Kind::rgb, Kind::rgb16, Kind::palette}) {
    auto red = Builder::make(kind, {1, 1});
    if (kind == Kind::palette)
      red->properties.palette = std::make_shared<const Palette>(std::vector<Rgb>{{255, 0, 0}});
    else
      red->fill({0, 0, 1, 1}, Colour::rgb(255, 0, 0), plain());
    // Under this profile the red that is stored has to be seen as blue.
    red->properties.profile = colour::test::swappedProfile();
    const ImagePtr image = red->finish();
    // Also in files that hold no profile.
    const ImagePtr bare = *withoutProfile(*image, plain());
    EXPECT_FALSE(bare->properties().profile);
    // The colour seen through the profile and the one stored after its removal must agree.
    for (const Colour& colour : {seenColourAt(*image, {0, 0}, plain()), bare->colourAt({0, 0})}) {
      const colour::Rgb seen = plain().rgb(colour);
      EXPECT_LT(seen.red, 20) << int(kind);
      EXPECT_GT(seen.blue, 235) << int(kind);
    }
  }
}

TEST(Image, ThreadsShareOnePictureAndANewProfileMakesANewOne) {
  Builder made = builder(Kind::cmyk, 700, 500);
  made.fill({0, 0, 700, 500}, Colour::cmyk(0, 0, 0, 100), plain());
  const ImagePtr image = made.finish();

  // The vector has its full size before the threads start, so each writes an element of its own
  // and no lock is needed.
  std::vector<std::shared_ptr<const Picture>> seen(8);
  std::vector<std::jthread> threads;
  for (std::size_t i = 0; i < seen.size(); ++i) {
    threads.emplace_back(
        [&, i] { seen[i] = image->picture(static_cast<int>(i % 2) + 1, plain()); });
  }
  // A jthread joins when it is destroyed, so the results are complete from here on.
  threads.clear();
  // Pointers are compared: threads that asked for the same reduction must hold the very same
  // picture, not equal copies.
  for (std::size_t i = 2; i < seen.size(); ++i) EXPECT_EQ(seen[i], seen[i % 2]);

  colour::WorkingSpace press{{}, colour::test::InkProfile::make()};
  press.matchesBlack = false;
  // Another conversion mustn't get the picture kept for the first one. That one stays valid, since
  // seen still holds it.
  EXPECT_NE(image->picture(1, **Conversion::make(press))->row(0)[0], seen[0]->row(0)[0]);
}

TEST(Builder, CopiesAreClippedToBothImages) {
  for (const Kind kind : {Kind::rgb, Kind::blackWhite}) {
    Builder source = builder(kind, 20, 4);
    source.fill({3, 0, 20, 4}, Colour::white(), plain());
    const ImagePtr from = source.finish();
    Builder target = builder(kind, 10, 3);
    // The area starts at (1, -5) and lands on (-1, -4), so a source pixel (x, y) goes to (x - 2, y
    // + 1). White starts at column 3 there and at column 1 here, and row 0 gets nothing because
    // its source would be row -1.
    target.copy({-1, -4}, *from, {1, -5, 99, 99});
    const ImagePtr image = target.finish();
    const auto isWhite = [&](int x, int y) {
      return plain().rgb(image->colourAt({x, y})) == Rgb{255, 255, 255};
    };
    EXPECT_FALSE(isWhite(5, 0));
    EXPECT_FALSE(isWhite(0, 1));
    EXPECT_TRUE(isWhite(1, 1));
    EXPECT_TRUE(isWhite(9, 2));
  }
}

}  // namespace raster
