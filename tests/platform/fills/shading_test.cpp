/*
 * Checks the colours that fountains, tiles, textures and meshes give to rows of pixels. Fountains
 * become a row of colours, and tiles and textures a picture; the shadings then look up each pixel
 * by its place on the page. A row is asked for by first x, y and number of pixels, and a pixel
 * must come out the same wherever its row begins. Expected values are worked out by hand or taken
 * from the exact calculation of LaidFountain.
 */
#include "fills/Shading.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <span>

#include "colour/Conversion.h"
#include "fills/TextureCatalogue.h"
#include "raster/Builder.h"

using namespace fills;
using colour::Colour;

namespace {

const colour::Conversion& plain() {
  return *colour::Conversion::plain();
}

constexpr std::uint32_t red = 0xFFFF0000;
constexpr std::uint32_t green = 0xFF00FF00;
constexpr std::uint32_t blue = 0xFF0000FF;

Fountain redToBlue() {
  Fountain fountain;
  fountain.stops = {{Colour::rgb(255, 0, 0), 0}, {Colour::rgb(0, 0, 255), 100}};
  return fountain;
}

// Pixels hold alpha, red, green and blue from the highest byte down, so red is bits 16 to 23.
int redOf(std::uint32_t pixel) {
  return pixel >> 16 & 255;
}

/// One dot to the pixel; pixels count downwards from the object's upper left corner.
constexpr Rect box{0, 40000, 80000, 0};
// A pixel is 1000 units wide: the object covers 80 by 40 pixels, with y = 40000 at pixel row 0 and
// y = 0 at 40.
constexpr Matrix pageToPixels{0.001, 0, 0, 0, -0.001, 40};

}  // namespace

TEST(ColourRow, FollowsStopsStepsAndMidPoint) {
  Fountain fountain = redToBlue();
  const auto smooth = colourRow(fountain, plain(), 101);
  EXPECT_EQ(smooth.front(), red);
  // With 101 entries the index is the percentage: a quarter of the way leaves 255 * 0.75 = 191 of
  // red.
  EXPECT_NEAR(redOf(smooth[25]), 191, 1);
  EXPECT_EQ(smooth.back(), blue);

  fountain.midPoint = 20;
  // The middle point moves the even mixture of both colours from 50 to 20 percent.
  EXPECT_NEAR(redOf(colourRow(fountain, plain(), 101)[20]), 128, 2);

  fountain.steps = 3;
  // With steps the row has one entry per step, not the 101 asked for.
  EXPECT_EQ(colourRow(fountain, plain(), 101).size(), 3u);

  fountain = redToBlue();
  fountain.setColour(30, Colour::rgb(0, 255, 0));
  // Setting a colour between the ends switches the blend to stops by itself.
  EXPECT_EQ(fountain.blend, FountainBlend::stops);
  EXPECT_EQ(colourRow(fountain, plain(), 101)[30], green);
}

TEST(ColourRow, RunsBothWaysRoundTheColourCircle) {
  Fountain fountain = redToBlue();
  fountain.blend = FountainBlend::anticlockwise;
  // Red lies at 0 degrees and blue at 240: halfway anticlockwise is green at 120, halfway
  // clockwise from 360 down to 240 is magenta at 300.
  EXPECT_EQ(colourRow(fountain, plain(), 3)[1], green);
  fountain.blend = FountainBlend::clockwise;
  const std::uint32_t magenta = colourRow(fountain, plain(), 3)[1];
  EXPECT_EQ(magenta >> 8 & 255, 0u);
  EXPECT_EQ(redOf(magenta), 255);
}

TEST(FountainShading, APixelIsTheSameInEveryRow) {
  for (const auto type :
       {FountainType::linear, FountainType::radial, FountainType::conical, FountainType::square}) {
    Fountain fountain = redToBlue();
    fountain.type = type;
    fountain.angle = 17 * angleUnitsPerDegree;
    const Frame frame{box, {}};
    const FountainShading shading(fountain, frame, pageToPixels, plain());
    std::array<std::uint32_t, 80> whole;
    std::array<std::uint32_t, 30> part;
    shading.row(0, 7, 80, whole.data());
    shading.row(33, 7, 30, part.data());
    // Position 33 must not depend on the pixels before it, so a row can be drawn in pieces without
    // seams.
    EXPECT_TRUE(std::equal(part.begin(), part.end(), whole.begin() + 33)) << int(type);

    // It shows what the exact calculation says.
    const LaidFountain laid(fountain, frame);
    for (const int x : {0, 20, 41, 79}) {
      // The middle of the pixel is taken back to the page; sampling its corner would be off by
      // half a pixel.
      const double run = laid.at(pageToPixels.inverted().map(RealPoint{x + 0.5, 7.5}));
      EXPECT_NEAR(redOf(whole[x]), 255 * (1 - run), 1.5) << int(type) << " at " << x;
    }
  }
}

TEST(TileShading, RepeatsShiftsAndMirrorsTheTile) {
  // An upright tile of 2 x 2 dots, one of them set, each dot 4 pixels wide.
  Fill fill = defaultFill(FillKind::dotPattern);
  auto& pattern = *fill.as<DotPattern>();
  pattern.dots = DotPattern::Dots(2, 2);
  pattern.dots.set(0, 0, true);
  pattern.foreground = Colour::rgb(255, 0, 0);
  pattern.background = Colour::rgb(0, 0, 255);
  pattern.tiling.width = pattern.tiling.height = 8000;

  // The middles of the dots of a row, as a text: # for the foreground.
  const auto dots = [&](int y) {
    const Frame frame{box, {}};
    const auto picture = tilePicture(fill, tileSizeInPixels(fill, frame, pageToPixels), plain());
    EXPECT_EQ(picture->width, 8);
    std::array<std::uint32_t, 32> row;
    TileShading(fill, picture, frame, pageToPixels).row(0, y, 32, row.data());
    std::string text;
    // Starting at 2 and stepping by 4 hits each dot inside its 4 pixels; a blended colour would
    // show up as a question mark.
    for (int x = 2; x < 32; x += 4) text += row[x] == red ? '#' : row[x] == blue ? '.' : '?';
    return text;
  };
  // Tiles start at the object's lower edge. Row 34 lies 5.5 pixels above it, in the upper half of
  // the first tile where the set dot is; row 38 lies at 1.5, in the lower half.
  EXPECT_EQ(dots(34), "#.#.#.#.");
  EXPECT_EQ(dots(38), "........");
  pattern.tiling.shift = 50;
  EXPECT_EQ(dots(34), "#.#.#.#.");
  // Row 26 is 13.5 pixels up, in the second row of tiles, which is shifted by half a tile, or one
  // dot. The first row stays in place.
  EXPECT_EQ(dots(26), ".#.#.#.#");
  pattern.tiling.shift = 0;
  pattern.tiling.mirrored = true;
  EXPECT_EQ(dots(34), "#..##..#");
  // The second row of tiles is also turned upside down, so its set dot lies in the lower half, at
  // 9.5 pixels, and row 26 is empty.
  EXPECT_EQ(dots(30), "#..##..#");
  EXPECT_EQ(dots(26), "........");
}

TEST(TileShading, KeepsTheOtherEdgeAwayFromASingleTile) {
  auto builder = raster::Builder::make(raster::Kind::grey, {2, 2});
  for (const int x : {0, 1}) builder->row(0)[x] = 200;
  Fill fill;
  fill.content = ImagePattern{"", builder->finish(), {.width = 80000, .height = 40000}};
  for (const bool isRepeated : {false, true}) {
    // The tile is as large as the smaller box. The larger one holds two tiles each way, with the
    // upper tile still in the same place.
    const Frame frame{{0, 40000, isRepeated ? 160000 : 80000, isRepeated ? -40000 : 0}, {}};
    std::array<std::uint32_t, 40> row;
    TileShading(fill, tilePicture(fill, {80, 40}, plain()), frame, pageToPixels)
        .row(0, 0, 40, row.data());
    // A single tile shows its top row unmixed at 200. Where tiles repeat, the edge pixel blends
    // with the bottom row of the tile above.
    EXPECT_EQ(redOf(row[20]) == 200, !isRepeated);
  }
}

TEST(TileShading, ReducesLargeImagesToTheSizeOfTheTile) {
  auto builder = raster::Builder::make(raster::Kind::grey, {100, 60});
  for (int y = 0; y < 60; ++y) {
    for (int x = 0; x < 100; x += 2) builder->row(y)[x] = 200;
  }
  Fill fill;
  fill.content = ImagePattern{"", builder->finish(), {}};
  const auto picture = tilePicture(fill, {7, 5}, plain());
  ASSERT_TRUE(picture);
  EXPECT_EQ(picture->width, 7);
  // Columns alternate between 200 and 0, so averaging gives about 100; picking single pixels would
  // give one or the other.
  for (const std::uint32_t pixel : picture->pixels) EXPECT_NEAR(redOf(pixel), 100, 12);
}

TEST(Textures, HaveEdgesThatFitAndValuesThatAct) {
  for (const Texture& texture : textureCatalogue()) {
    const raster::Picture picture = paintTexture(texture, {256, 256}, plain());
    ASSERT_EQ(picture.pixels.size(), 256u * 256u) << texture.style;
    // The step across the edge is no greater than steps inside the tile.
    const auto step = [&](int a, int b) {
      double sum = 0;
      for (int i = 0; i < 256; ++i) {
        sum += std::abs(redOf(picture.row(i)[a]) - redOf(picture.row(i)[b]));
        sum += std::abs(redOf(picture.row(a)[i]) - redOf(picture.row(b)[i]));
      }
      return sum;
    };
    double greatest = 0;
    for (int i = 0; i < 255; ++i) greatest = std::max(greatest, step(i, i + 1));
    EXPECT_LE(step(255, 0), greatest * 1.05) << texture.style;

    Texture changed = texture;
    // A texture that already had 77 here would fail below, since its picture could not change.
    changed.values[0][0] = 77;
    // In this style alone the first value has no effect on the picture.
    const bool hasSeed = texture.style != "Weave";
    EXPECT_EQ(paintTexture(changed, {64, 64}, plain()).pixels !=
                  paintTexture(texture, {64, 64}, plain()).pixels,
              hasSeed)
        << texture.style;
  }
  Texture texture;
  EXPECT_FALSE(selectTexture(texture, "Nobody", "Nothing"));
  EXPECT_EQ(texture, Texture());
}

TEST(MeshShading, RunsBetweenItsNodesAndIsTheSameInAnyRow) {
  Mesh mesh(1, 1, Colour::rgb(0, 0, 0));
  // Nodes are numbered row by row, two to a row, so 0 and 2 are the left edge.
  mesh.nodes[0].colour = mesh.nodes[2].colour = Colour::rgb(255, 0, 0);
  const MeshShading shading(mesh, {box, Matrix()}, pageToPixels, plain());
  std::array<std::uint32_t, 90> row;
  // Half a pixel beside the object lies its border.
  for (const int y : {-1, 0, 20, 39, 40}) {
    shading.row(-5, y, int(row.size()), row.data());
    EXPECT_NEAR(redOf(row[0]), 255, 1) << y;
    // The row starts at -5, so entry 45 is pixel 40, the middle of the 80; entries 0 and 89 lie
    // outside and take the colour of the nearest edge.
    EXPECT_NEAR(redOf(row[45]), 127, 2) << y;
    EXPECT_NEAR(redOf(row[89]), 0, 1) << y;
  }
  std::array<std::uint32_t, 7> part;
  // The loop left row 40 in the array. Row 20 is drawn again, and pixel 30 is then found at entry
  // 30 + 5 = 35.
  shading.row(-5, 20, int(row.size()), row.data());
  shading.row(30, 20, int(part.size()), part.data());
  EXPECT_TRUE(std::ranges::equal(part, std::span(row).subspan(35, 7)));
}

TEST(Mesh, LooksTheSameWithMoreLines) {
  Mesh mesh(2, 2, Colour::rgb(200, 0, 0));
  // Three nodes to a row make number 4 the middle one. Its displaced place and bent line test the
  // curves, not just a flat grid.
  mesh.nodes[4].place = {0.3, 0.6};
  mesh.nodes[4].ways[MeshNode::right] = {0.1, 0.2};
  mesh.nodes[4].colour = Colour::rgb(0, 0, 200);
  // Adds a column at 0.5 and a row at 1.25. Old column 1 thus becomes 2, old row 1 stays 1, and
  // the new node is (1, 2).
  const Mesh finer = mesh.withNode({0.5, 1.25});
  ASSERT_EQ(finer.columns, 3);
  ASSERT_EQ(finer.rows, 3);
  // Old lines have moved on by one where a new one was put before them.
  for (const auto& [before, now] : {std::pair<RealPoint, RealPoint>{{1, 1}, {2, 1}},
                                    {{1.5, 1}, {2.5, 1}},
                                    {{0.5, 1.25}, {1, 2}}}) {
    EXPECT_NEAR(length(finer.placeOf(now) - mesh.placeOf(before)), 0, 1e-3);
    EXPECT_EQ(finer.colourOf(now), mesh.colourOf(before));
  }
  // gridPlaceOf undoes placeOf, but only nearly, hence the wider tolerance.
  const RealPoint found = mesh.gridPlaceOf(mesh.placeOf({0.75, 1.5}));
  EXPECT_NEAR(length(found - RealPoint{0.75, 1.5}), 0, 0.01);
  EXPECT_EQ(finer.withoutNode(1, 2).columns, 2);
}
