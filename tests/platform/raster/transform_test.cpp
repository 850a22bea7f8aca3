/*
 * Checks operations that make a new picture from an old one: turning, mirroring, cropping and
 * resizing, and with them histograms, masks and painting one picture into another. The tests use
 * tiny pictures with one marked pixel or a few fields, so the right answer can be worked out by
 * hand. Alpha is checked along with the colours in many of them, because it has to move, shrink
 * and count together with its pixels. The helper fading() gives an alpha that falls from left to
 * right, 255, 170 and 85 for a width of 3.
 */
#include "raster/Transform.h"

#include <gtest/gtest.h>

#include "platform/raster/Samples.h"
#include "raster/Compose.h"
#include "raster/Histogram.h"
#include "raster/Mask.h"

namespace raster {

using namespace test;

namespace {

/// A picture of every kind, with one white pixel at (1, 0).
ImagePtr marked(Kind kind) {
  Builder made = builder(kind, 3, 2);
  made.properties.palette = std::make_shared<Palette>(std::vector<Rgb>{{}, {255, 255, 255}});
  made.fill({0, 0, 3, 2}, colour::Colour::black(), plain());
  made.fill({1, 0, 2, 1}, colour::Colour::white(), plain());
  made.properties.horizontal = Resolution::perInch(100);
  made.properties.alpha = fading(3, 2);
  return made.finish();
}

// Searches row by row and gives the first match. Without one the answer is (-1, -1), which fits
// none of the expected places.
PixelPoint whitePixel(const Image& image) {
  for (int y = 0; y < image.height(); ++y) {
    for (int x = 0; x < image.width(); ++x) {
      if (plain().rgb(image.colourAt({x, y})) == Rgb{255, 255, 255}) return {x, y};
    }
  }
  return {-1, -1};
}

}  // namespace

TEST(Transform, EveryKindTurnsAndMirrorsWithItsAlpha) {
  for (const Kind kind : {Kind::rgb, Kind::blackWhite, Kind::palette, Kind::grey16, Kind::cmyk}) {
    const ImagePtr image = marked(kind);
    const struct {
      Outcome<ImagePtr> result;
      PixelPoint white;
      PixelPoint clearest;
    } cases[] = {
        {turned(*image, 1), {1, 1}, {0, 2}},       {turned(*image, 2), {1, 1}, {0, 0}},
        {turned(*image, -1), {0, 1}, {0, 0}},      {mirrored(*image, true), {1, 0}, {0, 0}},
        {mirrored(*image, false), {1, 1}, {2, 0}}, {cropped(*image, {1, -9, 9, 1}), {0, 0}, {1, 0}},
    };
    // A turn to the right takes (x, y) to (1 - y, x) in this 3 by 2 picture, so the white pixel
    // goes from (1, 0) to (1, 1). The clearest alpha, 85, starts in column 2 and ends in row 2.
    for (const auto& [result, white, clearest] : cases) {
      ASSERT_TRUE(result.ok());
      const Image& there = **result;
      EXPECT_EQ(whitePixel(there), white) << int(kind);
      EXPECT_EQ(there.alpha()->row(clearest.y)[clearest.x], 85) << int(kind);
    }
    // A quarter turn swaps the resolutions too: the 100 was set for the horizontal direction.
    EXPECT_EQ((*turned(*image, 1))->properties().vertical, Resolution::perInch(100));
  }
  // The area starts just behind the last column, so nothing is left of it and there is no picture
  // to give.
  EXPECT_FALSE(cropped(*marked(Kind::rgb), {3, 0, 9, 9}).ok());
}

TEST(Transform, ResizingKeepsThePictureAndItsSizeOnPaper) {
  const ImagePtr image = gradient(300, 200);
  for (const PixelSize size : {PixelSize{30, 20}, {900, 400}, {299, 201}, {1, 1}}) {
    for (const Scaling scaling : {Scaling::smooth, Scaling::nearest}) {
      const auto there = resized(*image, size, scaling);
      ASSERT_TRUE(there.ok());
      // The resolution changes with the pixels: 900 instead of 300 across make 216 dots per inch
      // instead of 72, and the width on paper stays the same.
      EXPECT_NEAR((*there)->properties().horizontal.perInch(), 72.0 * size.width / 300, 1e-6);
      // A single pixel can't resemble a gradient, so just its resolution is checked.
      if (size.width == 1) continue;
      EXPECT_LE(difference(**there, *gradient(size.width, size.height)), 5);
    }
  }
}

TEST(Transform, HiddenPixelsDontColourTheirNeighbours) {
  Builder made = builder(Kind::rgb, 64, 8);
  made.fill({0, 0, 32, 8}, colour::Colour::rgb(255, 0, 0), plain());
  made.fill({32, 0, 64, 8}, colour::Colour::rgb(0, 255, 0), plain());
  Builder alpha = builder(Kind::mask, 64, 8);
  alpha.fill({0, 0, 32, 8}, colour::Colour::grey(255), plain());
  made.properties.alpha = alpha.finish();
  const auto small = resized(*made.finish(), {9, 2});
  // Each new pixel covers 64 / 9 = 7.1 old ones, and the one at column 4 reaches from 28.4 to
  // 35.6, half over the opaque red and half over the hidden green. It must be pure red at half the
  // alpha. Red is the third byte of a pixel.
  const std::uint8_t* edge = (*small)->row(0) + 4 * 3;
  EXPECT_EQ(edge[2], 255);
  EXPECT_EQ(edge[1], 0);
  EXPECT_NEAR((*small)->alpha()->row(0)[4], 128, 2);
}

TEST(Transform, FineLinesOfScansStayAtLowerResolutions) {
  struct Case {
    int reduction;
    int width;
  };
  const auto black = colour::Colour::black(), white = colour::Colour::white();
  for (const auto [reduction, width] : {Case{2, 2}, {4, 3}}) {
    // The line is tried at each position within a reduced pixel. With a reduction of 4, a line
    // from column 18 to 20 covers two columns of one pixel and one of the next.
    for (int left = 16; left < 16 + reduction; ++left) {
      for (const bool isLight : {false, true}) {
        Builder scan = builder(Kind::blackWhite, 40, 40);
        scan.fill({0, 0, 40, 40}, isLight ? black : white, plain());
        scan.fill({left, 0, left + width, 40}, isLight ? white : black, plain());
        const auto small = resized(*scan.finish(), {40 / reduction, 40 / reduction});
        int onLine = 0;
        // Counts the pixels that have the colour of the line, be it dark on light or the reverse.
        // None would mean a lost line, more than two a swollen one.
        for (int x = 0; x < (*small)->width(); ++x)
          onLine += (plain().rgb((*small)->colourAt({x, 5})) == Rgb{}) != isLight;
        EXPECT_THAT(onLine, testing::AnyOf(1, 2)) << reduction << " " << left << isLight;
      }
    }
  }
}

TEST(Transform, FineLinesOfFewColoursStayAtHalfTheResolution) {
  Builder made = builder(Kind::palette, 40, 4);
  made.properties.palette = std::make_shared<const Palette>(std::vector<Rgb>{{250, 240, 230}, {}});
  for (int y = 0; y < 4; ++y)
    for (int x = 3; x < 40; x += 8) made.row(y)[x] = 1;
  const auto small = resized(*made.finish(), {20, 2});
  ASSERT_EQ((*small)->kind(), Kind::palette);
  EXPECT_EQ(plain().rgb((*small)->colourAt({3, 0})), Rgb(250, 240, 230));
  // The lines at 3, 11, 19 and so on fall into columns 1, 5 and 9 at half the size, where they
  // share the pixel with paper. An even mix has a red of 125; simply picking one of the two could
  // lose the line.
  for (int x = 1; x < 20; x += 4) EXPECT_LT(plain().rgb((*small)->colourAt({x, 0})).red, 200) << x;
}

TEST(Histogram, CountsWhatIsShown) {
  Builder made = builder(Kind::rgb, 4, 4);
  made.fill({0, 0, 4, 4}, colour::Colour::rgb(10, 20, 30), plain());
  made.fill({0, 0, 4, 1}, colour::Colour::rgb(200, 200, 200), plain());
  Builder alpha = builder(Kind::mask, 4, 4);
  alpha.fill({1, 0, 3, 3}, colour::Colour::grey(255), plain());
  made.properties.alpha = alpha.finish();
  const ImagePtr image = made.finish();
  // The area is clipped to the picture. Of its 16 pixels the 6 under the opaque part count: 2 in
  // the light row and 4 below it.
  const Histogram counts = histogram(*image, {0, 0, 99, 99}, plain());
  ASSERT_EQ(counts.channels.size(), 3u);
  EXPECT_EQ(counts.channels[0][10], 4u);
  EXPECT_EQ(counts.channels[2][30], 4u);
  // A pixel counts once here and not once for each channel, or there would be 6.
  EXPECT_EQ(counts.all[200], 2u);
}

TEST(Mask, HidesColoursOrShowsThemAlone) {
  Builder made = builder(Kind::rgb, 3, 1);
  made.fill({0, 0, 1, 1}, colour::Colour::rgb(100, 100, 100), plain());
  made.fill({1, 0, 2, 1}, colour::Colour::rgb(110, 95, 100), plain());
  made.properties.alpha = fading(3, 1);
  const ImagePtr image = made.finish();
  // The second pixel differs by 10 in red, one more than the range allows, so it lies outside.
  const std::vector<ColourRange> greys{{{100, 100, 100}, 9}};
  const auto without = maskOfColours(*image, greys, true, plain());
  EXPECT_EQ((*without)->row(0)[0], 0);
  // Pixels outside the range keep the alpha they had, 170 in the second column.
  EXPECT_EQ((*without)->row(0)[1], 170);
  const auto alone = maskOfColours(*image, greys, false, plain());
  EXPECT_EQ((*alone)->row(0)[0], 255);
  EXPECT_EQ((*alone)->row(0)[1], 0);
}

TEST(Compose, PaintsIntoAnAreaWithAlphaAndOpacity) {
  Builder target = builder(Kind::rgb, 40, 40);
  Properties properties;
  properties.alpha = fading(10, 10);
  Builder white = builder(Kind::grey, 10, 10);
  white.fill({0, 0, 10, 10}, colour::Colour::white(), plain());
  const ImagePtr image = white.finish()->with(properties);
  // The area sticks out by 10 at the top and 20 at the right, so the picture is enlarged four
  // times and clipped.
  ASSERT_TRUE(paint(target, {20, -10, 60, 30}, *image, plain(), 128).ok());
  const ImagePtr result = target.finish();
  EXPECT_EQ(result->row(10)[19 * 3], 0);
  EXPECT_NEAR(result->row(10)[20 * 3], 128, 2);
  // Column 39 is nearly halfway across the area, where the alpha has faded to a little over half;
  // of the 128 for opacity about 70 remain.
  EXPECT_NEAR(result->row(10)[39 * 3], 70, 10);
  // Row 30 is the first below the area and must stay black.
  EXPECT_EQ(result->row(30)[30 * 3], 0);

  Builder palette = builder(Kind::palette, 4, 4);
  // Mixed colours may not be in a palette, so such a target is refused.
  EXPECT_FALSE(paint(palette, {0, 0, 4, 4}, *image, plain()).ok());
}

}  // namespace raster
