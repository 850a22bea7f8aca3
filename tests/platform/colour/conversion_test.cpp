/*
 * Converts colours between models in two ways, plainly without profiles and managed by the press
 * from InkProfile.h, and compares the results with known values or with the way back. Rows of
 * pixels must agree with single colours, and mixtures must stay in the fitting model. The last
 * test feeds damaged profiles to the reader.
 */
#include "colour/Conversion.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <vector>

#include "platform/colour/InkProfile.h"

namespace colour {

// Stands beside Colour and not in the unnamed namespace, so that GoogleTest finds it by
// argument-dependent lookup.
void PrintTo(const Colour& c, std::ostream* out) {
  *out << "model " << static_cast<int>(c.model()) << " (" << c[0] << ", " << c[1] << ", " << c[2]
       << ", " << c[3] << ")";
}
void PrintTo(const Rgb& c, std::ostream* out) {
  *out << int(c.red) << ", " << int(c.green) << ", " << int(c.blue);
}

namespace {

using test::InkProfile;

const Conversion& plain() {
  return *Conversion::plain();
}

// Made on first use and then shared by the tests. The first profile, for drawing, is left empty;
// the second is the press.
Conversion const& managed() {
  static const auto conversion = *Conversion::make({{}, InkProfile::make()});
  return *conversion;
}

// Grey, black and white, spot and palette models are left out, since they cannot hold an arbitrary
// colour.
constexpr Model processModels[] = {Model::cmyk,      Model::cmyk255, Model::cmy, Model::rgb,
                                   Model::hsb,       Model::hls,     Model::yiq, Model::lab,
                                   Model::finePrint, Model::lab255,  Model::xyz, Model::rgb16};

}  // namespace

TEST(Conversion, WellKnownColoursInEveryModel) {
  // CMYK counts in percent, so grey 51 becomes 100 * (1 - 51 / 255) = 80 % black, while CMY and
  // RGB go up to 255. Input out of range is brought back first: a hue of -60 is 300, and 999
  // counts as 255, which makes magenta.
  const struct {
    Colour from, to;
  } cases[] = {
      {Colour::rgb(255, 0, 0), {Model::hsb, {0, 255, 255}}},
      {Colour::rgb(0, 0, 255), {Model::hls, {240, 128, 255}}},
      {Colour::rgb(255, 0, 255), {Model::hsb, {300, 255, 255}}},
      {Colour::rgb(255, 0, 0), {Model::cmyk, {0, 100, 100, 0}}},
      {Colour::rgb(0, 255, 255), {Model::cmy, {255, 0, 0}}},
      {Colour::rgb(255, 255, 255), {Model::yiq, {255, 128, 128}}},
      {Colour::rgb(255, 255, 255), {Model::lab, {100, 0, 0}}},
      {Colour::rgb(255, 0, 0), {Model::lab, {54, 81, 70}}},
      {Colour::rgb(255, 255, 255), {Model::lab255, {255, 128, 128}}},
      {Colour::rgb(255, 0, 0), {Model::rgb16, {65535, 0, 0}}},
      {Colour::rgb(10, 200, 10), {Model::blackWhite, {0}}},
      {Colour::rgb(255, 255, 0), {Model::blackWhite, {1}}},
      {Colour::grey(51), {Model::cmyk, {0, 0, 0, 80}}},
      {Colour::black(), Colour::grey(0)},
      {Colour::black(), Colour::rgb(0, 0, 0)},
      {Colour::registration(), Colour::cmyk(100, 100, 100, 100)},
      {Colour::ofPalette(36, 18, 40), Colour::cmyk(0, 0, 0, 40)},
      {Colour::ofInk("Glue", Colour::rgb(0, 255, 0), 0), Colour::rgb(255, 255, 255)},
      {{Model::hsb, {-60, 255, 999}}, Colour::rgb(255, 0, 255)},
  };
  for (const auto& [from, to] : cases) {
    EXPECT_EQ(plain().convert(from, to.model()), to) << testing::PrintToString(from);
  }

  // No ink can be chosen for a mere RGB colour, and an unknown palette entry has no look, so the
  // answer is no colour at all.
  EXPECT_TRUE(plain().convert(Colour::rgb(1, 2, 3), Model::spot).isNone());
  EXPECT_TRUE(plain().convert(Colour::ofPalette(3, 12), Model::rgb).isNone());
  EXPECT_TRUE(plain().convert({Model::paletteIndex, {3}}, Model::rgb).isNone());
}

TEST(Conversion, PercentAndFineFormsReadBackTheSame) {
  for (int percent = 0; percent <= 100; ++percent) {
    const Colour ink = Colour::cmyk(percent, 100 - percent, 50, percent);
    for (const Model fine : {Model::cmyk255, Model::finePrint}) {
      EXPECT_EQ(managed().convert(managed().convert(ink, fine), Model::cmyk), ink);
    }
    const Colour lab(Model::lab, {percent, percent - 128, 127 - percent});
    EXPECT_EQ(managed().convert(managed().convert(lab, Model::lab255), Model::lab), lab);
  }
}

TEST(Conversion, ColoursSurviveTheWayThroughEveryModel) {
  for (const Conversion* conversion : {&plain(), &managed()}) {
    for (int i = 0; i < 125; ++i) {
      // Light enough that the tests' press can print them.
      const Colour start = Colour::rgb(80 + i % 5 * 40, 80 + i / 5 % 5 * 40, 80 + i / 25 * 40);
      for (const Model model : processModels) {
        const Colour there = conversion->convert(start, model);
        const Rgb back = conversion->rgb(there);
        const int far = std::max({std::abs(back.red - start[0]), std::abs(back.green - start[1]),
                                  std::abs(back.blue - start[2])});
        EXPECT_LE(far, 5) << testing::PrintToString(start) << " through "
                          << testing::PrintToString(there);
      }
    }
  }
}

TEST(Conversion, AProfileShowsInkAsItPrintsAndLeavesGreysBlackInk) {
  WorkingSpace press{{}, InkProfile::make()};
  // With matchesBlack left on, black ink is shown as true black; without it, as the press prints
  // it, 0.14 * 255 or about 36.
  EXPECT_EQ((*Conversion::make(press))->rgb(Colour::black()), (Rgb{0, 0, 0}));
  press.matchesBlack = false;
  EXPECT_EQ((*Conversion::make(press))->rgb(Colour::white()), (Rgb{255, 255, 255}));
  EXPECT_NEAR((*Conversion::make(press))->rgb(Colour::black()).green, test::darkest * 255, 2);

  // Taken through the press's table, black would be mixed from all inks; a grey becomes black ink
  // alone.
  EXPECT_EQ(managed().convert(Colour::grey(0), Model::cmyk), Colour::black());
  EXPECT_EQ(managed().convert(Colour::black(), Model::grey), Colour::grey(0));
  EXPECT_FALSE(Conversion::make({InkProfile::make(), {}}).ok());
}

TEST(Conversion, RowsOfPixelsAgreeWithSingleColours) {
  constexpr PixelFormat formats[] = {PixelFormat::grey8, PixelFormat::grey16, PixelFormat::rgb8,
                                     PixelFormat::rgb16, PixelFormat::cmyk8,  PixelFormat::lab8};
  // 700 pixels, so that a row is longer than one piece.
  std::vector<std::uint8_t> start(700 * 3);
  for (std::size_t i = 0; i < start.size(); ++i)
    start[i] = static_cast<std::uint8_t>(120 + i * 7 % 100);

  for (const Conversion* conversion : {&plain(), &managed()}) {
    for (const PixelFormat from : formats) {
      // Six bytes a pixel suffice for the widest format, three parts of 16 bits.
      std::vector<std::uint8_t> source(700 * 6);
      conversion->pixels(PixelFormat::rgb8, from)->row(start.data(), source.data(), 700);
      // Shows the source by itself. The way over the target format is compared with this and not
      // with start, so that what the source format has already lost does not count.
      std::vector<std::uint8_t> straight(700 * 3);
      conversion->pixels(from, PixelFormat::rgb8)->row(source.data(), straight.data(), 700);
      for (const PixelFormat to : formats) {
        // Grey loses colours, and becomes black ink whatever the press makes of it.
        const bool isGrey = from == PixelFormat::grey8 || from == PixelFormat::grey16;
        const bool losesColour = to == PixelFormat::grey8 || to == PixelFormat::grey16;
        if (from != to && (losesColour || (isGrey && to == PixelFormat::cmyk8))) continue;
        std::vector<std::uint8_t> target(700 * 6), seen(700 * 3);
        conversion->pixels(from, to)->row(source.data(), target.data(), 700);
        conversion->pixels(to, PixelFormat::rgb8)->row(target.data(), seen.data(), 700);
        int far = 0;
        for (std::size_t i = 0; i < seen.size(); ++i) {
          far = std::max(far, std::abs(seen[i] - straight[i]));
        }
        EXPECT_LE(far, 6) << int(from) << " to " << int(to);
      }
    }
    for (std::size_t i = 0; i < 700; i += 50) {
      const std::uint8_t* pixel = &start[i * 3];
      std::uint8_t ink[4];
      conversion->pixels(PixelFormat::rgb8, PixelFormat::cmyk8)->row(pixel, ink, 1);
      // The bytes of rgb8 lie in the order blue, green, red.
      const Colour one =
          conversion->convert(Colour::rgb(pixel[2], pixel[1], pixel[0]), Model::cmyk255);
      for (std::size_t c = 0; c < 4; ++c) EXPECT_NEAR(ink[c], one[c], 4);
    }
  }
}

TEST(Conversion, MixesInksAsInksAndTintsAsTints) {
  // The last number is the share of the second colour in percent: 75 % cyan and 25 % yellow.
  EXPECT_EQ(plain().mix(Colour::cmyk(100, 0, 0, 0), Colour::cmyk(0, 0, 100, 0), 25),
            Colour::cmyk(75, 0, 25, 0));
  EXPECT_EQ(plain().mix(Colour::grey(100), Colour::rgb(200, 0, 0), 50), Colour::rgb(150, 50, 50));
  // Next to an ink colour, a white grey means no ink, so half of 80 cyan is 40, whichever side it
  // stands on.
  EXPECT_EQ(managed().mix(Colour::grey(255), Colour::cmyk(80, 0, 0, 0), 50),
            Colour::cmyk(40, 0, 0, 0));
  EXPECT_EQ(managed().mix(Colour::cmyk(80, 0, 0, 0), Colour::grey(255), 50),
            Colour::cmyk(40, 0, 0, 0));
  // White takes the model of the other colour: here RGB, with (255 + 55) / 2 = 155, and in the
  // next check CMYK.
  EXPECT_EQ(plain().mix(Colour::white(), Colour::rgb(55, 155, 255), 50),
            Colour::rgb(155, 205, 255));
  EXPECT_TRUE(plain().mix(Colour::rgb(255, 255, 255), Colour::cmyk(0, 90, 80, 0), 50).isCmyk());
  EXPECT_EQ(plain().mix(Colour::rgb(255, 0, 0), Colour::rgb(0, 0, 255), 100),
            Colour::rgb(0, 0, 255));
  EXPECT_EQ(plain().mix(Colour::ofPalette(36, 2, 20), Colour::ofPalette(36, 2, 60), 50),
            Colour::ofPalette(36, 2, 40));
  const Colour gold = Colour::ofInk("Gold", Colour::cmyk(0, 20, 80, 10));
  // White thins a spot colour and leaves it a spot colour: 25 % white gives a tint of 75, and 25 %
  // gold in white a tint of 25.
  for (const Colour& white : {Colour::white(), Colour::rgb(255, 255, 255), Colour::grey(255)}) {
    EXPECT_EQ(managed().mix(gold, white, 25), gold.withTint(75));
    EXPECT_EQ(managed().mix(white, gold, 25), gold.withTint(25));
  }
  // No colour has no share, so the other stays whole even at 10 %.
  EXPECT_EQ(plain().mix(Colour(), Colour::black(), 10), Colour::black());
}

TEST(Profile, DamagedOnesAreRefusedAndNeverCrash) {
  const auto whole = InkProfile::make()->bytes();
  EXPECT_EQ((*Profile::read(whole))->name(), "Test press");
  EXPECT_FALSE(Profile::read({}).ok());
  EXPECT_FALSE(Profile::read({1, 2, 3}).ok());
  EXPECT_FALSE(Profile::read({whole.begin(), whole.begin() + 200}).ok());
  // A fixed start gives the same damage in each run, and unsigned overflow just wraps.
  std::uint32_t state = 1;
  for (int round = 0; round < 300; ++round) {
    auto bytes = whole;
    for (int i = 0; i < 8; ++i) {
      state = state * 1664525 + 1013904223;
      // Damage goes to the first 600 bytes, which begin with the header of 128 bytes and the tag
      // table.
      bytes[(state >> 8) % 600] = static_cast<std::uint8_t>(state >> 24);
    }
    const auto read = Profile::read(bytes);
    // A damaged profile may still open. Building a conversion puts it to use, and the result is
    // dropped, as only a crash would matter.
    if (read.ok() && (*read)->model() == Model::cmyk) (void)Conversion::make({{}, *read});
  }
}

}  // namespace colour
