/*
 * Checks how Canvas covers pixels: partly covered ones, the two fill rules, overlapping parts, and
 * shapes cut by tile borders. polygon turns corners into a FlatShape; a canvas is then begun with
 * a tile, filled, and read row by row before it is begun again. drawn repeats this over a whole
 * picture and joins the tiles, so that pictures made with different tile sizes can be compared.
 */
#include "display/Canvas.h"

#include <gtest/gtest.h>

#include <random>

using display::Canvas;
using display::FlatShape;
using display::Pixel;
using geometry::FillRule;

namespace {

// Holds all the near shapes, while the far corners of the last test, up to 3e8 away, lie well
// outside.
constexpr PixelRect reach{-1000000, -1000000, 1000000, 1000000};

FlatShape polygon(std::vector<RealPoint> corners, bool mayOverlap = false) {
  geometry::Polylines lines;
  // The single line ends after its last corner. The size has to be read before the corners are
  // moved away.
  lines.ends.push_back(corners.size());
  lines.points = std::move(corners);
  return FlatShape(lines, reach, mayOverlap);
}

/// Draws shapes tile by tile, as pictures are drawn.
std::vector<Pixel> drawn(const std::vector<FlatShape>& shapes, PixelRect picture, int tileWidth,
                         int tileHeight, FillRule rule) {
  std::vector<Pixel> pixels(std::size_t(picture.width()) * picture.height());
  Canvas canvas;
  for (int top = picture.top; top < picture.bottom; top += tileHeight) {
    for (int left = picture.left; left < picture.right; left += tileWidth) {
      // Tiles at the right and bottom are cut to the picture, so the copy below stays within
      // pixels.
      const PixelRect tile =
          PixelRect{left, top, left + tileWidth, top + tileHeight}.intersected(picture);
      canvas.begin(tile, display::white);
      for (unsigned i = 0; i < shapes.size(); ++i) {
        // Translucent and different for each shape, so that shapes underneath still count in the
        // result. The remainder binds before the minus: the third value stays between 1 and 200.
        canvas.fill(shapes[i], rule,
                    {display::pixel(40 * i % 256, 90, 200 - 9 * i % 200, 160), {}});
      }
      for (int y = tile.top; y < tile.bottom; ++y) {
        // row takes the y of the picture, but its pixels count from the left edge of the tile.
        std::copy_n(canvas.row(y), tile.width(),
                    &pixels[std::size_t(y - picture.top) * picture.width() + left - picture.left]);
      }
    }
  }
  return pixels;
}

}  // namespace

TEST(Canvas, EdgesCoverPixelsByTheAreaInside) {
  Canvas canvas;
  canvas.begin({10, 10, 20, 20}, display::clearPixel);
  // A quarter of a pixel wide at the left, half a pixel high at the top, and beyond the right.
  canvas.fill(polygon({{11.75, 12.5}, {99, 12.5}, {99, 15}, {11.75, 15}}), FillRule::nonZero,
              {display::white, {}});
  const auto alpha = [&](int x, int y) { return display::alphaOf(canvas.row(y)[x - 10]); };
  // Alpha is 255 times the covered area, rounded: a quarter gives 63.75, so 64; a half gives 128;
  // their product, an eighth, gives 32.
  EXPECT_EQ(alpha(11, 13), 64u);
  EXPECT_EQ(alpha(12, 12), 128u);
  EXPECT_EQ(alpha(11, 12), 32u);
  EXPECT_EQ(alpha(19, 14), 255u);
  // The shape ends exactly at y = 15, so row 15 gets nothing.
  EXPECT_EQ(alpha(12, 15), 0u);
  EXPECT_EQ(alpha(10, 13), 0u);
}

TEST(Canvas, WhatIsCoveredTwiceIsAHoleOnlyByTheEvenOddRule) {
  // One line that goes round the same square twice, so points inside have a winding of 2.
  const std::vector<RealPoint> twice{{0, 0}, {8, 0}, {8, 8}, {0, 8},
                                     {0, 0}, {8, 0}, {8, 8}, {0, 8}};
  for (const auto& [rule, alpha] : {std::pair{FillRule::evenOdd, 0u}, {FillRule::nonZero, 255u}}) {
    Canvas canvas;
    canvas.begin({0, 0, 8, 8}, display::clearPixel);
    canvas.fill(polygon(twice), rule, {display::white, {}});
    EXPECT_EQ(display::alphaOf(canvas.row(4)[4]), alpha);
  }
}

TEST(Canvas, PartsOfAFineShapeThatLieOnEachOtherInAPixelCountOnce) {
  // Three times the same quarter of a pixel, and a part of its own.
  std::vector<RealPoint> corners;
  // Each round returns to its first corner, so the way to the next part runs along y = 0 there and
  // back and encloses nothing; pixel 3 must stay empty. Added up, the three quarters would give
  // 191 instead of 64.
  for (int i = 0; i < 3; ++i)
    corners.insert(corners.end(), {{2.25, 0}, {2.5, 0}, {2.5, 8}, {2.25, 8}, {2.25, 0}});
  corners.insert(corners.end(), {{4, 0}, {4.5, 0}, {4.5, 8}, {4, 8}, {4, 0}});
  Canvas canvas;
  canvas.begin({0, 0, 8, 8}, display::clearPixel);
  canvas.fill(polygon(std::move(corners), true), FillRule::nonZero, {display::white, {}});
  EXPECT_EQ(display::alphaOf(canvas.row(4)[2]), 64u);
  EXPECT_EQ(display::alphaOf(canvas.row(4)[4]), 128u);
  EXPECT_EQ(display::alphaOf(canvas.row(4)[3]), 0u);
}

TEST(Canvas, AShapeIsTheSameInWhateverTilesItIsDrawn) {
  std::mt19937 random(7);
  std::uniform_real_distribution<double> near(-60, 460);
  std::uniform_real_distribution<double> far(-3e8, 3e8);
  std::vector<FlatShape> shapes;
  for (int i = 0; i < 40; ++i) {
    std::vector<RealPoint> corners;
    // Every fourth shape has 300 corners, and every third is declared as overlapping. Shapes 1, 6,
    // 11 and so on alternate between near and very far corners, which gives long edges across many
    // tiles.
    const int count = i % 4 == 0 ? 300 : 5;
    for (int k = 0; k < count; ++k) {
      const bool isFar = i % 5 == 1 && k % 2 == 0;
      corners.push_back(isFar ? RealPoint{far(random), far(random)}
                              : RealPoint{near(random), near(random)});
    }
    shapes.push_back(polygon(std::move(corners), i % 3 == 0));
  }
  // 300 by 200 pixels from an odd and a negative edge, so tile borders don't fall on round
  // coordinates.
  const PixelRect picture{3, -5, 303, 195};
  for (const FillRule rule : {FillRule::evenOdd, FillRule::nonZero}) {
    // Not one tile but three, 128, 128 and 44 pixels wide and of full height. The other sizes must
    // match it exactly.
    const auto whole = drawn(shapes, picture, 128, 200, rule);
    EXPECT_EQ(drawn(shapes, picture, 128, 128, rule), whole);
    EXPECT_EQ(drawn(shapes, picture, 17, 61, rule), whole);
    EXPECT_EQ(drawn(shapes, picture, 5, 3, rule), whole);
  }
}
