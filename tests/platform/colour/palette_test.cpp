#include <gtest/gtest.h>

#include <fstream>

#include "TestData.h"
#include "base/Files.h"
#include "colour/ColourText.h"
#include "colour/WClrPaletteMgr.h"

namespace fs = std::filesystem;

namespace colour {

namespace {

class PaletteManager : public testing::Test {
 protected:
  void write(const fs::path& file, std::string_view text) {
    fs::create_directories(file.parent_path());
    std::ofstream(file) << text;
  }

  TemporaryFile folder_ = *TemporaryFile::createFolder();
  fs::path own_ = folder_.path() / "own";
  fs::path delivered_ = folder_.path() / "delivered";
  WClrPaletteMgr manager_{own_, delivered_};
};

constexpr int invalid = WClrPaletteMgr::kInvalidColorIndex;

}  // namespace

TEST(ColourText, EveryModelSurvivesTheWayToTextAndBack) {
  std::vector<Colour> colours = {Colour::cmyk(10, 20, 30, 40),
                                 Colour::rgb(1, 2, 3).inPalette(25),
                                 Colour::grey(7),
                                 Colour::registration(),
                                 Colour::ofPalette(36, 18, 50),
                                 Colour::ofPalette(3, -7, 0),
                                 Colour::ofInk("Glue \"42\", (wet)", Colour::rgb(1, 2, 3), 30)};
  for (const Model model :
       {Model::cmyk255, Model::cmy, Model::hsb, Model::hls, Model::blackWhite, Model::yiq,
        Model::lab, Model::finePrint, Model::lab255, Model::xyz, Model::rgb16}) {
    colours.push_back(Conversion::plain()->convert(Colour::rgb(250, 20, 100), model));
  }
  colours.emplace_back(Model::paletteIndex, std::array{200, 0, 0, 0});
  for (const Colour& colour : colours) EXPECT_EQ(fromText(toText(colour)), colour);

  for (const char* text :
       {"", "rgb", "rgb(1, 2)", "rgb(1, 2, 3", "rgb(1, 2, 3) more", "rgb(1, 2, 99999999999)",
        "rgb(1, 2, 3, in 70000)", "ink(\"a\", rgb(1, 2, 3))", "ink(\"a, rgb(1, 2, 3), 4)",
        "ink(\"a\", ink(\"b\", rgb(1, 2, 3), 4), 5)", "spot(5, 1, 1)"}) {
    EXPECT_TRUE(fromText(text).isNone()) << text;
  }
}

TEST(Palette, FilesComeBackAndHostileOnesAreRefused) {
  const Palette palette{"My colours ü",
                        {{Colour::ofInk("Varnish", Colour::cmyk(0, 0, 50, 0), 50), "in 5 minutes"},
                         {Colour::black(), ""},
                         {Colour::rgb(1, 2, 3), "two\nlines"}}};
  const auto back = paletteFrom(toBytes(palette));
  ASSERT_TRUE(back.ok());
  EXPECT_EQ(back->name, palette.name);
  EXPECT_EQ(back->entries[0], palette.entries[0]);
  EXPECT_EQ(back->entries[2].name, "two lines");
  EXPECT_EQ(paletteFrom(toBytes(palette, false))->entries[0].colour, Colour::cmyk(0, 0, 25, 0));

  const std::string start = "Pelitrex palette 1\nName\n";
  std::string endless = start;
  for (std::size_t i = 0; i <= largestPalette; ++i) endless += "grey(1)\n";
  for (const std::string& bytes : {std::string(), std::string("Pelitrex palette 2\nName\n"),
                                   start + "rgb(1, 2)\n", start + "\xFF\n", endless}) {
    EXPECT_FALSE(paletteFrom(bytes).ok());
  }
}

TEST_F(PaletteManager, ColoursAreFoundByNameValueAndLook) {
  write(delivered_ / "nubixplx.npl",
        "Pelitrex palette 1\nDefault\ncmyk(0, 0, 0, 100) Black\nrgb(200, 0, 0) Red\n"
        "spot(36, 0, 100) Signal\n");
  const PaletteID palette = manager_.GetDefaultPalette();
  ASSERT_EQ(manager_.GetPaletteSize(palette), 3);
  EXPECT_EQ(manager_.GetColorIndex(palette, "rEd"), 1);
  EXPECT_EQ(manager_.GetColorIndex(palette, Colour(Model::cmyk255, {0, 0, 0, 255})), 0);
  EXPECT_EQ(manager_.GetColorIndex(palette, Colour::rgb(0, 0, 0)), invalid);
  EXPECT_EQ(manager_.GetColorIndex(palette, Colour::ofPalette(36, 0, 50)), invalid);
  EXPECT_EQ(manager_.FindClosestColor(palette, Colour::rgb(190, 5, 5), *Conversion::plain()), 1);
  EXPECT_EQ(manager_.GetColorName(Colour::rgb(200, 0, 0)), "Red");
  EXPECT_EQ(manager_.GetColorName(Colour::ofPalette(36, 18)), "Black");
  EXPECT_EQ(manager_.GetColorName(Colour::rgb(9, 9, 9)), "");
  EXPECT_TRUE(manager_.GetPaletteColor(palette, 3).isNone());
}

TEST_F(PaletteManager, ChangesReachTheUsersFileAndNeverADeliveredOne) {
  constexpr std::string_view text = "Pelitrex palette 1\nDefault\ngrey(0) Black\n";
  write(delivered_ / "nubixplx.npl", text);
  const PaletteID palette = manager_.GetDefaultPalette();
  EXPECT_TRUE(manager_.AddColor(palette, {Colour::rgb(1, 2, 3), "Night"}));
  EXPECT_TRUE(manager_.InsertColor(palette, 0, {Colour::white(), "White"}));
  EXPECT_FALSE(manager_.InsertColor(palette, 4, {Colour::white(), ""}));
  EXPECT_FALSE(manager_.AddColor(palette, {Colour(), "None"}));
  EXPECT_TRUE(manager_.RemoveColor(palette, 1));
  EXPECT_FALSE(manager_.RemoveColor(palette, 2));
  ASSERT_TRUE(manager_.WritePalette(palette).ok());

  WClrPaletteMgr later(own_, delivered_);
  EXPECT_EQ(later.GetPaletteSize(later.GetDefaultPalette()), 2);
  EXPECT_EQ(*readFile(delivered_ / "nubixplx.npl", 999), text);

  const PaletteID web = manager_.GetPaletteID(25);
  EXPECT_EQ(manager_.GetPaletteSize(web), 216);
  EXPECT_TRUE(manager_.IsFixedPalette(manager_.GetPaletteType(web)));
  EXPECT_FALSE(manager_.AddColor(web, {Colour::white(), ""}));
  EXPECT_FALSE(manager_.WritePalette(web).ok());
  EXPECT_EQ(manager_.GetPaletteID(manager_.GetFixedPaletteFileName(25).string()), web);
  EXPECT_EQ(manager_.GetPaletteID(8), 0);
}

TEST_F(PaletteManager, ColoursOfTwoRunsOfTheProgramStayInOneFile) {
  write(delivered_ / "nubixplx.npl",
        "Pelitrex palette 1\nDefault\ngrey(0) Black\nrgb(9, 9, 9) Old\n");
  WClrPaletteMgr other(own_, delivered_);
  const PaletteID own = manager_.GetDefaultPalette(), theirs = other.GetDefaultPalette();
  EXPECT_TRUE(other.AddColor(theirs, {Colour::rgb(200, 0, 0), "Red"}));
  ASSERT_TRUE(other.WritePalette(theirs).ok());
  EXPECT_TRUE(manager_.RemoveColor(own, 1));
  EXPECT_TRUE(manager_.AddColor(own, {Colour::rgb(0, 0, 200), "Blue"}));
  for (int i = 0; i < 2; ++i) ASSERT_TRUE(manager_.WritePalette(own).ok());

  EXPECT_EQ(
      *readFile(own_ / "nubixplx.npl", 999),
      "Pelitrex palette 1\nDefault\ngrey(0) Black\nrgb(0, 0, 200) Blue\nrgb(200, 0, 0) Red\n");
  EXPECT_EQ(manager_.GetColorIndex(own, "Red"), 2);
}

TEST_F(PaletteManager, PalettesOpenByFileAndNameAndCanBeAskedAfterTheirEnd) {
  write(own_ / "screws.npl", "Pelitrex palette 1\nScrews and nuts\ngrey(100) Steel\n");
  const PaletteID palette = manager_.GetPaletteID("screws AND nuts");
  ASSERT_NE(palette, 0);
  EXPECT_EQ(manager_.GetPaletteID((own_ / "screws.npl").string()), palette);
  manager_.ReleasePaletteID(palette);
  EXPECT_TRUE(manager_.IsValidPalette(palette));
  manager_.ReleasePaletteID(palette);
  EXPECT_FALSE(manager_.IsValidPalette(palette));
  EXPECT_EQ(manager_.GetPaletteSize(palette), 0);
  EXPECT_EQ(manager_.GetPaletteID("nothing of that name"), 0);
}

TEST_F(PaletteManager, InksStayInksAmongTheUsersOwnColours) {
  const Colour delivered = Colour::ofPalette(36, 0, 50);
  const Colour own = Colour::ofInk("Varnish", Colour::cmyk(0, 0, 50, 0));
  const PaletteID palette = manager_.GetPaletteID(userPalette);
  EXPECT_TRUE(manager_.AddColor(palette, {delivered, ""}));
  EXPECT_TRUE(manager_.AddColor(palette, {own, ""}));
  EXPECT_EQ(manager_.GetPaletteColor(palette, 0), delivered);
  EXPECT_EQ(manager_.GetPaletteColor(palette, 1), own);
}

TEST_F(PaletteManager, ADamagedDefaultPaletteIsKeptAsideAndReplaced) {
  write(own_ / "nubixplx.npl", "garbage");
  write(delivered_ / "nubixplx.npl", "Pelitrex palette 1\nDefault\ngrey(0) Black\n");
  const PaletteID palette = manager_.GetDefaultPalette();
  EXPECT_EQ(manager_.GetPaletteName(palette), "Default");
  ASSERT_TRUE(manager_.WritePalette(palette).ok());
  EXPECT_EQ(*readFile(own_ / "nubixplx.npl.damaged", 99), "garbage");
}

TEST(Resources, TheDeliveredPalettesCanBeRead) {
  for (const char* name : {"nubixplx.npl", "nubixpnt.npl"}) {
    const auto bytes = readFile(fs::path(testData) / "../../../resources/palettes" / name, 99999);
    ASSERT_TRUE(bytes.ok());
    const auto palette = paletteFrom(*bytes);
    ASSERT_TRUE(palette.ok()) << palette.reason();
    EXPECT_GT(palette->entries.size(), 30u);
  }
}

}  // namespace colour
