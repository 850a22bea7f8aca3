// Pages as they come from a scanner: crooked, with margins, on uneven paper.
#include "raster/effects/Scans.h"

#include <gtest/gtest.h>

#include "platform/raster/Samples.h"
#include "raster/Transform.h"
#include "raster/effects/Threshold.h"

namespace raster::effects {

using namespace test;

namespace {

// These also bound the loops over results further down, so a page that is checked pixel by pixel
// has to be of this size.
constexpr int width = 850, height = 1100;  // letter paper at 100 dots per inch

Builder blankPage(int paper = 240, PixelSize size = {width, height}) {
  Builder page = builder(Kind::grey, size.width, size.height);
  page.properties.horizontal = page.properties.vertical = Resolution::perInch(100);
  for (int y = 0; y < size.height; ++y) std::fill_n(page.row(y), size.width, paper);
  return page;
}

// The right and bottom edges are left out and nothing is clipped, so an area must lie inside the
// page. One without width paints nothing, which the test of filled areas uses at the left rim.
void paint(Builder& page, const PixelRect& area, int level) {
  for (int y = area.top; y < area.bottom; ++y) {
    std::fill_n(page.row(y) + area.left, area.width(), level);
  }
}

/// Lines of words, as dark as print.
ImagePtr textPage() {
  Builder page = blankPage();
  int letter = 0;
  // The count of letters runs on from line to line. A line has 80 places, and 80 leaves 3 when
  // divided by 7, so the gaps between words move from one line to the next and don't line up as
  // white columns. One letter in three starts 4 pixels higher, as those with ascenders do.
  for (int y = 120; y < 980; y += 24) {
    for (int x = 100; x < 740; x += 8) {
      if (++letter % 7 == 0) continue;
      paint(page, {x, y + (letter % 3 == 0 ? -4 : 0), x + 5, y + 9}, 20);
    }
  }
  return page.finish();
}

/// A drawing with a dark ground, whose rim can be seen.
ImagePtr darkPage() {
  Builder page = blankPage(250);
  paint(page, {150, 200, 700, 900}, 60);
  return page.finish();
}

/// A frame, a title block and a hatched part.
ImagePtr lineDrawing() {
  Builder page = blankPage();
  for (const int y : {80, 960, 1020}) paint(page, {60, y, 790, y + 2}, 30);
  // The middle line starts at 960 and so divides the title block alone; the other two run the
  // whole height of the frame.
  for (const int x : {60, 500, 788}) paint(page, {x, x == 500 ? 960 : 80, x + 2, 1022}, 30);
  // Ten strokes of 45 degrees: each step goes one pixel right and one down. They compete with the
  // upright lines of the frame when the skew is measured.
  for (int i = 0; i < 200; ++i) {
    for (int line = 0; line < 300; line += 30)
      paint(page, {200 + i + line, 300 + i, 202 + i + line, 301 + i}, 30);
  }
  return page.finish();
}

/// A frame around a few letters.
ImagePtr labelledDrawing() {
  Builder page = blankPage(255, {400, 270});
  for (const int y : {33, 233}) paint(page, {33, y, 366, y + 2}, 0);
  for (const int x : {33, 364}) paint(page, {x, 33, x + 2, 235}, 0);
  for (int x = 130; x < 200; x += 14) {
    paint(page, {x, 125, x + 3, 139}, 20);
    paint(page, {x, 132, x + 9, 135}, 20);
  }
  return page.finish();
}

/// Coloured fields below a coloured bar.
ImagePtr form() {
  Builder page = blankPage();
  paint(page, {60, 60, 790, 110}, 90);
  // The fields are only 40 levels darker than the paper.
  for (int y = 160; y < 800; y += 60) paint(page, {220, y, 780, y + 36}, 200);
  return page.finish();
}

// straightened() takes out a skew given in hundredths of a degree. An upright page that is
// straightened by -130 therefore ends up crooked by 1.3 degrees, which is what skewOf() should
// then find.
ImagePtr turned(const ImagePtr& page, double degrees) {
  return *straightened(*page, {-int(std::lround(degrees * 100))}, {plain()});
}

}  // namespace

TEST(Scans, TellHowCrookedTheyLie) {
  // These two are kept by name because the loop tells pages apart by their pointers; the others
  // are made in place.
  const ImagePtr text = textPage(), dark = darkPage();
  for (const ImagePtr& page : {text, dark, lineDrawing(), labelledDrawing(), form()}) {
    for (const double degrees : {0.0, 0.4, -0.7, 1.3, 2.0, 5.0, -7.0, 12.0, -20.0}) {
      // A drawing may have lines that run so.
      if (page != text && page != dark && degrees == -20) continue;
      const auto skew = skewOf(*turned(page, degrees), {plain()});
      ASSERT_TRUE(skew);
      // Dark paper is seen by its edges alone.
      EXPECT_NEAR(*skew / 100.0, degrees, page == dark ? 1 : 0.25);
    }
  }
  // The card is cut out of the text without a margin at the left, and the blank page has nothing
  // to measure. Both must give exactly 0, not a small angle or a failure.
  const ImagePtr card = *cropped(*text, {100, 100, 400, 300});
  for (const ImagePtr& upright : {card, blankPage().finish()})
    EXPECT_EQ(*skewOf(*upright, {plain()}), 0);
  // Six pixels are too few to show a direction, yet the answer is still 0.
  EXPECT_EQ(*skewOf(*gradient(3, 2), {plain()}), 0);
}

TEST(Scans, TellWhereThereIsAnything) {
  const PixelRect content = *contentOf(*darkPage(), {plain()});
  const PixelRect wanted{150, 200, 700, 900};
  EXPECT_NEAR(content.left, wanted.left, 12);
  EXPECT_NEAR(content.top, wanted.top, 12);
  EXPECT_NEAR(content.right, wanted.right, 12);
  EXPECT_NEAR(content.bottom, wanted.bottom, 12);

  // An empty page is all there is.
  EXPECT_EQ(*contentOf(*blankPage().finish(), {plain()}), (PixelRect{0, 0, width, height}));
  EXPECT_EQ(*contentOf(*gradient(3, 2), {plain()}), (PixelRect{0, 0, 3, 2}));
}

TEST(Scans, LieOnWhiteWhateverTheirPaletteHas) {
  // No pixel is set, so the test counts on fresh ones being entry 0, the red.
  Builder few = *Builder::make(Kind::palette, {40, 30});
  few.properties.palette = std::make_shared<const Palette>(std::vector<Rgb>{{200, 0, 0}});
  const ImagePtr straight = turned(few.finish(), 20);
  // The corner lies beyond the turned sheet and must be white, though the palette had no white. As
  // the kind stays the same, the palette has to gain an entry.
  EXPECT_EQ(straight->kind(), Kind::palette);
  EXPECT_EQ(plain().rgb(straight->colourAt({0, 0})), (Rgb{255, 255, 255}));
  EXPECT_EQ(plain().rgb(straight->colourAt({straight->width() / 2, straight->height() / 2})),
            (Rgb{200, 0, 0}));
}

TEST(Scans, InkIsBlackOnDarkPaperToo) {
  // The paper gets darker to the right until it is nearly as dark as the ink at the left.
  const auto isInk = [](int x, int y) { return x % 40 < 20 && y % 40 < 20; };
  Builder page = blankPage();
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      // Paper falls from 240 at the left to 121 at the right, and ink, a third of it, from 80 to
      // 40.
      const int paper = 240 - x * 120 / width;
      page.row(y)[x] = std::uint8_t(isInk(x, y) ? paper / 3 : paper);
    }
  }
  const auto result = *inTwoLevels(*page.finish(), {}, {plain()});
  int wrong = 0;
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) wrong += result->row(y)[x] != (isInk(x, y) ? 0 : 255);
  }
  // One pixel in a hundred may be wrong, 9350 of 935000, which leaves room for errors at the rims
  // of the squares.
  EXPECT_LT(wrong, width * height / 100);
}

TEST(Scans, FilledAreasAreBlack) {
  for (const int left : {0, 200, 211}) {
    Builder page = blankPage();
    const PixelRect area{left, 100, 500, 200};
    paint(page, {std::max(0, left - 1), area.top, left, area.bottom}, 130);  // a soft edge
    paint(page, area, 60);
    const auto result = *inTwoLevels(*page.finish(), {}, {plain()});
    // The column of the soft edge may become black or white, so the black pixels are at least as
    // many as the area is wide, not exactly as many.
    for (int y = area.top; y < area.bottom; ++y)
      EXPECT_GE(std::count(result->row(y), result->row(y) + width, 0), area.width()) << left;
  }
}

TEST(Scans, PaperIsWhiteInADarkCornerOfAPhotograph) {
  for (const bool isLeft : {false, true}) {
    for (const bool isBelow : {false, true}) {
      Builder page = blankPage();
      for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
          // Both count from the dark corner, where the level is 75; the opposite corner reaches 75
          // + 99 + 39 = 213. There is no ink at all, so a single black pixel is a failure.
          const int across = isLeft ? x : width - 1 - x, down = isBelow ? height - 1 - y : y;
          page.row(y)[x] = std::uint8_t(75 + across * 100 / width + down * 40 / height);
        }
      }
      const auto result = *inTwoLevels(*page.finish(), {}, {plain()});
      for (int y = 0; y < height; ++y)
        ASSERT_EQ(std::count(result->row(y), result->row(y) + width, 255), width) << y;
    }
  }
}

/// One threshold for the whole picture, and the bias at its ends.
TEST(Scans, TheBiasGoesFromBlackToWhite) {
  const ImagePtr page = textPage();
  const auto white = [&](int isGlobal, int bias) {
    const auto result = *inTwoLevels(*page, {isGlobal, bias}, {plain()});
    int count = 0;
    for (int y = 0; y < height; ++y)
      count += std::count(result->row(y), result->row(y) + width, 255);
    return count;
  };
  EXPECT_EQ(white(1, 0), 0);
  EXPECT_EQ(white(1, 100), width * height);
  // The levels in between only have to rise, since the exact counts depend on how the bias is
  // scaled.
  EXPECT_LT(white(1, 20), white(1, 95));
  // Print covers far less than half of the page, so with a threshold that isn't global the paper
  // must come out white at the middle bias.
  EXPECT_GT(white(0, 50), width * height / 2);
}

}  // namespace raster::effects
