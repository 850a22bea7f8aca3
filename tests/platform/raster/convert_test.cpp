/*
 * Checks that changes of kind, halftones and palettes stay close to the picture they start from.
 * The tests take a gradient or fill a Builder with flat colours, finish it into an image and
 * convert that. The outcome is then judged in one of two ways: difference() compares whole
 * pictures, while picture(9, ...) supplies a single pixel that stands for the mean level of a
 * dithered or screened area. The last test needs no conversion and holds PaletteSearch against the
 * palette that it was built from.
 */
#include "raster/Convert.h"

#include <gtest/gtest.h>

#include "platform/raster/Samples.h"
#include "raster/Halftone.h"
#include "raster/PaletteSearch.h"
#include "raster/Palettes.h"

namespace raster {

using namespace test;

TEST(Convert, EveryKindKeepsThePictureAsFarAsItCan) {
  const ImagePtr image = gradient(120, 90);
  const struct {
    Kind kind;
    double far;
  } cases[] = {{Kind::rgb, 0},   {Kind::cmyk, 0.7},  {Kind::lab, 1.5},
               {Kind::rgb16, 0}, {Kind::palette, 6}, {Kind::grey, 40}};
  // The bound grows with what a kind loses: rgb16 must keep an rgb picture exactly, while grey may
  // be up to 40 away. The way back to rgb has a bound of 0, so all of the loss has to happen on
  // the way there.
  for (const auto& [kind, far] : cases) {
    const auto there = converted(*image, kind, plain());
    ASSERT_TRUE(there.ok());
    EXPECT_EQ((*there)->kind(), kind);
    EXPECT_LE(difference(*image, **there), far) << int(kind);
    const auto back = converted(**there, Kind::rgb, plain());
    EXPECT_LE(difference(**there, **back), 0) << int(kind);
  }
  EXPECT_FALSE(converted(*image, Kind::deviceN, plain()).ok());
}

TEST(Convert, DitheringKeepsTheMeanLevel) {
  Builder made = builder(Kind::grey, 64, 64);
  made.fill({0, 0, 64, 64}, colour::Colour::grey(64), plain());
  const ImagePtr grey = made.finish();
  // Level 64 is about a quarter of 255, so about one pixel in four has to become white for the
  // mean to stay at 64.
  for (const Dither dither : {Dither::floydSteinberg, Dither::ordered, Dither::stucki,
                              Dither::jarvis, Dither::scattered}) {
    for (const Kind kind : {Kind::blackWhite, Kind::palette}) {
      Reduction reduction{dither};
      reduction.palette = std::make_shared<Palette>(std::vector<Rgb>{{0, 0, 0}, {255, 255, 255}});
      const auto reduced = converted(*grey, kind, plain(), reduction);
      const auto mean = (*reduced)->picture(9, plain())->row(0)[0] & 255;
      // Between two colours only, the fixed patterns of a palette are rough ones.
      const bool isFixed = dither == Dither::ordered || dither == Dither::scattered;
      EXPECT_NEAR(mean, 64, kind == Kind::palette && isFixed ? 16 : 3) << int(dither);
    }
  }
  // A level equal to the threshold counts as light: 64 against 64 turns white, not black.
  const auto hard = converted(*grey, Kind::blackWhite, plain(), {.threshold = 64});
  EXPECT_EQ((*hard)->picture(9, plain())->row(0)[0], 0xFFFFFFFF);
}

TEST(Convert, HalftonesPrintAsMuchAsTheGreyIsDark) {
  Builder made = builder(Kind::grey, 128, 128);
  made.fill({0, 0, 128, 128}, colour::Colour::grey(180), plain());
  const ImagePtr grey = made.finish();
  for (const Dot dot : {Dot::square, Dot::round, Dot::line, Dot::cross}) {
    for (const int angle : {0, 30, 45}) {
      const auto print = halftoned(*grey, {dot, angle, 8}, plain());
      EXPECT_NEAR((*print)->picture(9, plain())->row(0)[0] & 255, 180, 6) << int(dot) << angle;
    }
  }
}

TEST(Palettes, ThePaletteOfFewColoursIsExact) {
  Builder made = builder(Kind::rgb, 4, 1);
  // Right and bottom edges are exclusive, so the two fills cover pixels 0 to 1 and pixel 2. Pixel
  // 3 stays as the builder made it, which is why {0, 0, 0} is expected as a third colour. Of the
  // 16 colours allowed only these three are used.
  made.fill({0, 0, 2, 1}, colour::Colour::rgb(1, 2, 3), plain());
  made.fill({2, 0, 3, 1}, colour::Colour::rgb(1, 2, 4), plain());
  const ImagePtr image = made.finish();
  const auto palette = optimisedPalette(*image, 16, plain());
  EXPECT_EQ(palette->colours(), (std::vector<Rgb>{{0, 0, 0}, {1, 2, 3}, {1, 2, 4}}));
  EXPECT_EQ(difference(*image, **converted(*image, Kind::palette, plain())), 0);
}

TEST(Palettes, BlackThatReachesTheLeftEdgeGetsIntoThePalette) {
  Builder made = builder(Kind::rgb, 4, 3);
  made.fill({0, 0, 4, 3}, colour::Colour::white(), plain());
  made.fill({0, 1, 4, 2}, colour::Colour::rgb(0, 0, 0), plain());
  const ImagePtr image = made.finish();
  EXPECT_EQ(difference(*image, **converted(*image, Kind::palette, plain())), 0);
}

TEST(Palettes, AFavouriteGetsMoreColours) {
  const ImagePtr image = gradient(200, 200);
  const auto nearRed = [](const PalettePtr& palette) {
    return std::ranges::count_if(palette->colours(), [](Rgb colour) {
      return distanceBetween(colour, {230, 40, 200}) < 20000;
    });
  };
  const Favourite favourite{{230, 40, 200}, 500};
  EXPECT_GT(nearRed(optimisedPalette(*image, 64, plain(), favourite)),
            nearRed(optimisedPalette(*image, 64, plain())));
}

TEST(PaletteSearch, AnswersWhatThePaletteDoes) {
  for (const PalettePtr& palette :
       {standardPalette(), greyPalette(), optimisedPalette(*gradient(99, 99), 200, plain())}) {
    const PaletteSearch search(*palette);
    // A fixed seed makes a failure repeatable. The colour comes from bits 8 to 31, because the
    // lowest bits of such a generator repeat after few steps. Where two entries are equally near,
    // both searches must still choose alike.
    std::uint32_t state = 7;
    for (int i = 0; i < 20000; ++i) {
      state = state * 1664525 + 1013904223;
      const Rgb colour{std::uint8_t(state >> 8), std::uint8_t(state >> 16),
                       std::uint8_t(state >> 24)};
      ASSERT_EQ(search.nearest(colour), palette->nearest(colour));
    }
  }
}

}  // namespace raster
