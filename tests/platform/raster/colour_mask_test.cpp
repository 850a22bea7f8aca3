#include "raster/ColourMask.h"

#include <gtest/gtest.h>

#include "platform/raster/Samples.h"
#include "raster/Mask.h"

namespace raster {

using namespace test;

TEST(ColourMask, ComesBackFromItsFile) {
  ColourMask mask;
  mask.rows[0] = {colour::Colour::rgb(255, 0, 0), true, toleranceOfPercent(40)};
  mask.rows[9] = {{colour::Model::cmyk255, {10, 20, 30, 40}}, false, 255};
  for (const bool shows : {false, true}) {
    mask.shows = shows;
    EXPECT_EQ(readColourMask(*IniText::parse(toIni(mask, plain()).toText())), mask);
  }
}

TEST(ColourMask, DamagedFilesHideNothingByChance) {
  const ColourMask mask = readColourMask(*IniText::parse(
      "[BITMAPCOLORMASK]\nColor0=0,999,-5,0,0\nParams0=1,9999\nColor1=x\nParams1=1\nColor2=0,1\n"));
  EXPECT_EQ(mask.rows[0], (ColourMask::Row{colour::Colour::rgb(255, 0, 0), true, 255}));
  EXPECT_EQ(mask.rows[1], (ColourMask::Row{colour::Colour::rgb(0, 0, 0), true, 26}));
  EXPECT_FALSE(mask.rows[2].isOn);
  EXPECT_FALSE(mask.shows);
}

/// Two colours, with black behind what is clear around them.
TEST(Mask, ClearEdgesHaveTheColourBesideThem) {
  Builder image = builder(Kind::grey, 50, 3), alpha = builder(Kind::mask, 50, 3);
  for (const auto& [x, level] : {std::pair(10, 200), {14, 90}}) {
    image.row(1)[x] = std::uint8_t(level);
    alpha.row(1)[x] = 255;
  }
  image.properties.alpha = alpha.finish();
  const ImagePtr made = *withColoursBehindEdges(*image.finish());
  for (int y = 0; y < 3; ++y) {
    EXPECT_EQ(made->row(y)[9], 200);
    EXPECT_EQ(made->row(y)[11], 200);
    EXPECT_EQ(made->row(y)[13], 90);
    EXPECT_EQ(made->row(y)[15], 90);
    EXPECT_EQ(made->row(y)[49], 0);
  }
}

}  // namespace raster
