/*
 * Checks how a duotone turns grey levels into ink, how it looks as a palette and how it is stored.
 * blackAndCyan() supplies the sample that three of the tests share: they change its curves, write
 * it to bytes and read it back, or damage those bytes. The curve test works on a bare list of
 * handles, from which toneTable() makes the amount of ink for each darkness.
 */
#include "raster/Duotone.h"

#include <gmock/gmock.h>

#include "platform/raster/Samples.h"
#include "raster/DuotoneFile.h"

namespace raster {

using namespace test;

namespace {

Duotone blackAndCyan() {
  Duotone duotone;
  duotone.inks[0] = {colour::Colour::rgb(0, 0, 0), {{0, 0}, {100, 30}, {255, 255}}};
  duotone.inks[1] = {colour::Colour::rgb(0, 255, 255), {{0, 0}, {255, 128}}};
  // Inks 2 and 3 lie beyond inkCount, yet they get colours of other models, so that the file tests
  // cover unused inks too.
  duotone.inks[2].colour = colour::Colour::cmyk(0, 100, 0, 0);
  duotone.inks[3].colour = colour::Colour::ofPalette(36, 3, 80);
  duotone.inkCount = 2;
  // Comes last, once the inks and their count are set.
  computeOverprints(duotone, plain());
  return duotone;
}

}  // namespace

TEST(Duotone, CurvesPassThroughTheirHandles) {
  std::vector<Duotone::Handle> curve{{0, 0}, {255, 128}};
  // Two handles give a straight line: 100 * 128 / 255 is 50 in whole numbers.
  EXPECT_EQ(toneTable(curve)[100], 100 * 128 / 255);
  EXPECT_EQ(toneTable(curve)[255], 128);
  // The handles come out of order and the curve may fall again, here from 100 at 120 to 40 at 200.
  for (const Duotone::Handle handle : {Duotone::Handle{60, 90}, {120, 100}, {200, 40}, {30, 70}}) {
    ASSERT_TRUE(addHandle(curve, handle));
  }
  const auto table = toneTable(curve);
  for (const Duotone::Handle& handle : curve) {
    EXPECT_EQ(table[std::size_t(handle.darkness)], handle.ink) << handle.darkness;
  }
  // A darkness that has a handle takes no second one, and the two ends can't be removed, so a
  // curve spans 0 to 255 throughout.
  EXPECT_FALSE(addHandle(curve, {0, 5}));
  EXPECT_FALSE(addHandle(curve, {255, 5}));
  EXPECT_FALSE(removeHandle(curve, 0));
  EXPECT_FALSE(removeHandle(curve, curve.size() - 1));
  EXPECT_TRUE(removeHandle(curve, 1));
}

TEST(Duotone, ThePaletteShowsThePrint) {
  Duotone duotone = blackAndCyan();
  duotone.inks[0].curve = duotone.inks[1].curve = {{0, 0}, {255, 255}};
  for (const bool usesOverprints : {false, true}) {
    duotone.usesOverprints = usesOverprints;
    const PalettePtr palette = paletteOf(duotone, plain());
    // The index is a light level: 255 is bare paper and 0 is full ink.
    EXPECT_EQ((*palette)[255], (Rgb{255, 255, 255}));
    EXPECT_EQ((*palette)[0], (Rgb{0, 0, 0}));
    // More cyan than black in between.
    EXPECT_LT((*palette)[128].red, (*palette)[128].blue);
  }
  duotone.inkCount = 1;
  // Index 100 is a darkness of 155. Black ink of that amount leaves 100 of the light.
  EXPECT_EQ((*paletteOf(duotone, plain()))[100], (Rgb{100, 100, 100}));
}

TEST(Duotone, FilesKeepEverything) {
  const Duotone duotone = blackAndCyan();
  const std::string bytes = toBytes(duotone);
  // That is 301 bytes: all four inks are stored with 13 bytes each, used or not, and nine handles
  // with 8 bytes each. Five handles belong to the first two inks, the other four to the curves
  // that inks 2 and 3 begin with.
  EXPECT_EQ(bytes.size(), 176u + 1 + 4 * 13 + 9 * 8);
  EXPECT_EQ(*readDuotone(bytes), duotone);
  EXPECT_EQ(*readInk(toBytes(duotone.inks[0])), duotone.inks[0]);

  // Old files know the amounts in percent only.
  const auto old = readDuotone(std::string_view(bytes).substr(0, 176 + 1 + 4 * 13 + 9 * 4));
  ASSERT_TRUE(old);
  // An amount of 30 is 11.8 percent, stored as 12, which gives 30.6 again: hence the tolerance of
  // 1.
  EXPECT_NEAR(old->inks[0].curve[1].ink, 30, 1);

  // No ink covers more than all, whatever other programs write.
  Duotone::Ink strong = duotone.inks[0];
  strong.curve[1].ink = 300;
  EXPECT_EQ(readInk(toBytes(strong))->curve[1].ink, 255);
}

TEST(Duotone, DamagedFilesAreRefused) {
  const std::string bytes = toBytes(blackAndCyan());
  for (std::size_t size = 0; size < bytes.size(); ++size) {
    // At this length, 265 bytes, the file is a complete old one and has to be read.
    if (size == 176 + 1 + 4 * 13 + 9 * 4) continue;
    EXPECT_FALSE(readDuotone(bytes.substr(0, size))) << size;
  }
  const auto changed = [&](std::size_t place, char byte) {
    std::string other = bytes;
    other[place] = byte;
    return readDuotone(other).ok();
  };
  EXPECT_FALSE(changed(176, 0));               // no inks
  EXPECT_FALSE(changed(176, 5));               // too many
  EXPECT_FALSE(changed(177 + 12, 1));          // a curve of one handle
  EXPECT_FALSE(changed(177 + 12, char(99)));   // or of more than there are
  EXPECT_FALSE(changed(bytes.size() - 4, 0));  // a curve that goes nowhere
  EXPECT_FALSE(changed(177, 99));              // an unknown colour model
}

}  // namespace raster
