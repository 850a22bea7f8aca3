// The exact pixels that effects make of small pictures.
#include <gmock/gmock.h>
#include <lcms2.h>

#include "platform/colour/InkProfile.h"
#include "platform/raster/Samples.h"
#include "raster/ColourMode.h"
#include "raster/Profiles.h"
#include "raster/effects/Catalogue.h"
#include "raster/effects/Levels.h"

namespace raster::effects {

using namespace test;
using testing::Each;
using testing::ElementsAre;
using testing::ElementsAreArray;

namespace {

using Levels8 = std::vector<int>;

/// A grey picture, or one of a kind with 3 or 4 samples, row by row.
ImagePtr image(Kind kind, int width, const Levels8& samples) {
  // Any kind other than cmyk and grey counts as one of 3 samples. The number of samples must be a
  // multiple of planes * width, because the height below comes from a whole division that drops a
  // remainder.
  const int planes = kind == Kind::cmyk ? 4 : kind == Kind::grey ? 1 : 3;
  Builder made = builder(kind, width, int(samples.size()) / planes / width);
  std::size_t i = 0;
  for (int y = 0; y < made.size().height; ++y) {
    for (int x = 0; x < width * planes; ++x) made.row(y)[x] = std::uint8_t(samples[i++]);
  }
  return made.finish();
}

Levels8 samplesOf(const Image& image) {
  Levels8 samples;
  for (int y = 0; y < image.height(); ++y) {
    const std::uint8_t* row = image.row(y);
    // Takes only the bytes of the pixels, whatever length a row has in memory. This fits kinds
    // with one byte per sample.
    samples.insert(samples.end(), row, row + image.width() * image.planes());
  }
  return samples;
}

Levels8 after(const char* effect, const ImagePtr& image) {
  const auto result = Settings::fromText(effect).value().apply(*image, {plain()});
  // An effect that refuses the picture gives an empty list, which differs from what the tables
  // below expect.
  return result ? samplesOf(**result) : Levels8();
}

/// A light pixel in the middle of a dark square.
ImagePtr speck(int side, int light, int dark) {
  Levels8 samples(std::size_t(side * side), dark);
  // The side must be odd for this to be the centre: with 3, index 9 / 2 = 4 has four pixels before
  // it and four after.
  samples[samples.size() / 2] = light;
  return image(Kind::grey, side, samples);
}

}  // namespace

TEST(Pixels, LevelsBecomeOthers) {
  // Some of the numbers: gamma 200 stands for 2.0 and takes 64 to 255 * sqrt(64 / 255) = 127.7,
  // cut down to 127. LightenCurve=1 multiplies by 1.25, so 204 just reaches 255. Levels from 50 to
  // 150 take 100 to (100 - 50) / 100 * 255 = 127.5, rounded up to 128, and the automatic ones find
  // 60 and 100 as their ends by themselves. A threshold of 50 includes 50 itself, while 51 stays.
  const struct {
    const char* effect;
    Levels8 before;
    Levels8 after;
  } cases[] = {
      {"BCIEffect BCIBrightness=100", {0, 10}, {255, 255}},
      {"BCIEffect BCIContrast=100", {0, 64, 128, 255}, {0, 0, 128, 255}},
      {"GammaEffect Gamma_Level=200", {0, 64, 255}, {0, 127, 255}},
      {"PosterizeEffect PosterizLevel=2", {100, 127, 128, 255}, {0, 0, 255, 255}},
      {"SolarizeEffect SolarizeLevel=255", {0, 127, 128, 255}, {0, 255, 255, 0}},
      {"LightenEffect LightenCurve=1", {100, 204}, {125, 255}},
      {"LightenEffect LightenCurve=3", {0, 1, 2, 100, 242}, {9, 9, 40, 215, 255}},
      {"LightenEffect LightenCurve=4", {0, 1, 100, 128, 255}, {0, 13, 168, 193, 255}},
      {"ThresholdEffect ThresholdMode=0,ThresholdLevel=50", {50, 51}, {0, 51}},
      {"ThresholdEffect ThresholdMode=2", {127, 128}, {0, 255}},
      {"LevelsEffect LevelsInputLow=50|,LevelsInputHigh=150|", {40, 100, 200}, {0, 128, 255}},
      {"LevelsEffect LevelsAutomatic=1", {60, 80, 100}, {0, 128, 255}},
      {"ToneCurveEffect ToneCurveFrom=0|255|,ToneCurveTo=255|0|", {0, 100}, {255, 155}},
      {"InvertEffect", {0, 100}, {255, 155}},
  };
  for (const auto& [effect, before, wanted] : cases) {
    // Each list is a picture of a single row. The levels must match exactly, so a change in
    // rounding shows up here.
    EXPECT_THAT(after(effect, image(Kind::grey, int(before.size()), before)),
                ElementsAreArray(wanted))
        << effect;
  }
}

/// Its pixels are greys: what makes no colours of them leaves the inks.
TEST(Pixels, ADuotoneKeepsItsInks) {
  Duotone blue;
  blue.inks[0].colour = colour::Colour::rgb(0, 0, 255);
  // The samples remain the grey levels 0, 100 and 255. Blue is only the colour that they are shown
  // in.
  const auto duotone = inMode(*image(Kind::grey, 3, {0, 100, 255}), blue, plain());
  ASSERT_TRUE(duotone);
  const auto changed = Settings::fromText("InvertEffect")->apply(**duotone, {plain()});
  ASSERT_TRUE(changed);
  EXPECT_TRUE((*changed)->isDuotone());
  EXPECT_THAT(samplesOf(**changed), ElementsAre(255, 155, 0));
  // With SharpenLuminance only the lightness changes, so one level for each pixel is still enough.
  const auto sharp = Settings::fromText("SharpenEffect SharpenPercent=100,SharpenLuminance=1")
                         ->apply(**duotone, {plain()});
  ASSERT_TRUE(sharp);
  EXPECT_TRUE((*sharp)->isDuotone());
  // A shift towards red can't be expressed as levels of a blue ink, so the result has to leave the
  // duotone behind.
  const auto tinted =
      Settings::fromText("ColorBalanceEffect ClrBalanceCyanRed=80")->apply(**duotone, {plain()});
  ASSERT_TRUE(tinted);
  EXPECT_FALSE((*tinted)->isDuotone());
}

TEST(Pixels, ColoursBecomeOthers) {
  // Samples of an rgb picture lie in the order blue, green, red, while the effect texts name red
  // first: ReplaceNewColor=1|2|3| therefore appears as 3, 2, 1. Samples of cmyk are amounts of
  // ink, with 255 for full cover and black last.
  const Levels8 red{0, 0, 255}, green{0, 255, 0}, cyan{255, 255, 0};
  // Greys from inks follow the light that gets through. For 102, 153, 178, 102 the black lets 0.6
  // pass, which leaves red 92, green 61 and blue 46. The mean of the largest and the smallest is
  // 69, and 255 - 69 = 186 is the black expected. In the same way an output low of 55 takes 100 of
  // ink, a light of 155, to 55 + 155 * 200 / 255 = 177, and so to 78 of ink.
  const struct {
    const char* effect;
    Kind kind;
    Levels8 before;
    Levels8 after;
  } cases[] = {
      {"DesaturateEffect", Kind::rgb, red, {128, 128, 128}},
      // Black is the opposite of white, whichever inks it is made of.
      {"InvertEffect", Kind::cmyk, {0, 0, 0, 0, 0, 0, 0, 255}, {0, 0, 0, 255, 0, 0, 0, 0}},
      {"DesaturateEffect", Kind::cmyk, {0, 0, 0, 100}, {0, 0, 0, 100}},
      {"DesaturateEffect", Kind::cmyk, {255, 0, 0, 0}, {0, 0, 0, 127}},
      // An edge is light, and all else is dark.
      {"UserDefinedEffect UserDefinedMatrix=0|0|0|0|0|0|0|0|0|0|0|-1|1|",
       Kind::cmyk,
       {0, 0, 0, 255, 0, 0, 0, 0},
       {0, 0, 0, 255, 0, 0, 0, 0}},
      // Half black lets half of the light through.
      {"DesaturateEffect", Kind::cmyk, {127, 127, 127, 128}, {0, 0, 0, 192}},
      {"HueSaturationLightnessEffect HSLHue=180|", Kind::rgb, red, cyan},
      {"HueSaturationLightnessEffect HSLHue=0|180|", Kind::rgb, red, {0, 255, 255}},
      {"HueSaturationLightnessEffect HSLHue=0|180|", Kind::rgb, green, green},
      {"SelectiveColorEffect SelectiveCyan=100|", Kind::rgb, red, {0, 0, 0}},
      {"SelectiveColorEffect SelectiveCyan=100|", Kind::rgb, green, green},
      {"SelectiveColorEffect SelectiveCyan=100|,SelectiveRelative=1", Kind::rgb, red, red},
      {"ReplaceColorsEffect ReplaceOldColor=255|0|0|,ReplaceNewColor=1|2|3|,ReplaceTolerance=0",
       Kind::rgb,
       {0, 0, 255, 0, 0, 254},
       {3, 2, 1, 0, 0, 254}},
      // However much black makes a colour dark, it is the one that is seen.
      {"ReplaceColorsEffect ReplaceOldColor=0|0|0|,ReplaceNewColor=255|255|255|,ReplaceTolerance=0",
       Kind::cmyk,
       {255, 255, 255, 0, 0, 0, 0, 255, 0, 0, 0, 100},
       {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 100}},
      {"ReplaceColorsEffect ReplaceOldColor=255|0|0|,ReplaceNewColor=0|255|0|",
       Kind::rgb,
       {0, 0, 128, 128, 0, 0},
       {0, 128, 0, 128, 0, 0}},
      // The hue of a scanned black is chance: it finds dark pixels, neither red ones nor white.
      {"ReplaceColorsEffect ReplaceOldColor=4|0|2|,ReplaceNewColor=0|0|255|,ReplaceSingleColor=1",
       Kind::rgb,
       {9, 8, 8, 0, 0, 255, 255, 255, 255},
       {255, 0, 0, 0, 0, 255, 255, 255, 255}},
      // That of photographed metal is chance, too: what its pixels get would show as coloured
      // specks.
      {"ReplaceColorsEffect ReplaceOldColor=200|40|30|,ReplaceNewColor=250|220|60|",
       Kind::rgb,
       {124, 125, 130},
       {124, 125, 130}},
      {"HueSaturationLightnessEffect HSLSaturation=50|",
       Kind::rgb,
       {126, 128, 128},
       {126, 128, 128}},
      {"HueSaturationLightnessEffect HSLSaturation=50|", Kind::rgb, {50, 50, 150}, {25, 25, 175}},
      {"HueSaturationLightnessEffect HSLLightness=0|-50|",
       Kind::rgb,
       {124, 125, 130},
       {124, 125, 130}},
      {"HueSaturationLightnessEffect HSLSaturation=0|0|0|0|0|0|0|50|",
       Kind::rgb,
       {128, 128, 128, 126, 128, 128},
       {191, 191, 63, 190, 190, 63}},
      {"SelectiveColorEffect SelectiveCyan=50|", Kind::rgb, {124, 125, 130}, {124, 125, 130}},
      {"ThresholdEffect ThresholdChannel=1,ThresholdMode=0", Kind::rgb, {5, 6, 7}, {5, 6, 0}},
      // What is said of light holds for inks too, although more of them is darker.
      {"ThresholdEffect ThresholdMode=0",
       Kind::cmyk,
       {0, 0, 0, 200, 9, 9, 9, 0},
       {0, 0, 0, 255, 9, 9, 9, 0}},
      {"LevelsEffect LevelsOutputLow=55|", Kind::cmyk, {0, 100, 255, 0}, {0, 78, 200, 0}},
      {"ToneCurveEffect ToneCurveFrom=0|255|,ToneCurveTo=55|255|",
       Kind::cmyk,
       {0, 100, 255, 0},
       {0, 78, 200, 0}},
      {"ColorMapEffect ColorMapShadows=1,ColorMapShadowsTo=120|0|0|",
       Kind::cmyk,
       {0, 60, 0, 0},
       {0, 60, 0, 0}},
      {"HueSaturationLightnessEffect HSLLightness=40|",
       Kind::cmyk,
       {0, 128, 213, 195},
       {0, 127, 212, 45}},
      {"HueSaturationLightnessEffect HSLLightness=40|", Kind::rgb, {10, 30, 60}, {35, 105, 210}},
      {"HueSaturationLightnessEffect HSLLightness=-40|",
       Kind::cmyk,
       {150, 100, 100, 255},
       {150, 100, 100, 255}},
      {"DesaturateEffect", Kind::cmyk, {102, 153, 178, 102}, {0, 0, 0, 186}},
      {"MinMaxEffect MinMaxShape=0",
       Kind::cmyk,
       {0, 0, 0, 10, 0, 0, 0, 90},
       {0, 0, 0, 10, 0, 0, 0, 10}},
      // As the dialogs begin nothing changes, nor do the inks that give the same colour.
      {"BCIEffect", Kind::cmyk, {200, 90, 30, 60}, {200, 90, 30, 60}},
      {"ColorBalanceEffect", Kind::cmyk, {200, 90, 30, 60}, {200, 90, 30, 60}},
      {"SelectiveColorEffect", Kind::lab, {77, 33, 240}, {77, 33, 240}},
  };
  // HSLLightness=40 on 10, 30, 60 goes 40 percent of the way from a lightness of 35 to white,
  // which is 123. Hue and saturation stay, so all three samples grow by 3.5, to 35, 105 and 210.
  // SelectiveCyan=100 takes all the red out of red, but as a relative amount it does nothing,
  // since red holds no cyan to add to.
  for (const auto& [effect, kind, before, wanted] : cases) {
    const int planes = kind == Kind::cmyk ? 4 : 3;
    const Levels8 found = after(effect, image(kind, int(before.size()) / planes, before));
    // Must stop the test here: an effect that refused the kind gives no samples, and the loop
    // below would then compare nothing and pass.
    ASSERT_EQ(found.size(), wanted.size()) << effect;
    for (std::size_t i = 0; i < found.size(); ++i) EXPECT_NEAR(found[i], wanted[i], 1) << effect;
  }
}

TEST(Pixels, ColoursOfAPhotoWithItsOwnProfileAreFoundAsTheyAreSeen) {
  // Its numbers for red mean green, and the other way round.
  const cmsCIExyY white{0.3127, 0.3290, 1};
  // The first entry belongs to the red numbers and has the place of a green, the second has that
  // of a red. Blue keeps its usual place, so the new colour needs the same numbers in either
  // profile.
  const cmsCIExyYTRIPLE inks{{0.30, 0.60, 1}, {0.64, 0.33, 1}, {0.15, 0.06, 1}};
  // One curve serves all three channels. The profile takes copies, so it is freed once, after the
  // profile has been written.
  cmsToneCurve* const curve = cmsBuildGamma(nullptr, 2.2);
  cmsToneCurve* curves[] = {curve, curve, curve};
  const cmsHPROFILE made = cmsCreateRGBProfile(&white, &inks, curves);
  cmsUInt32Number size = 0;
  // Without a buffer the call only tells the size. The second call fills the bytes.
  cmsSaveProfileToMem(made, nullptr, &size);
  std::vector<std::uint8_t> bytes(size);
  cmsSaveProfileToMem(made, bytes.data(), &size);
  cmsCloseProfile(made);
  cmsFreeToneCurve(curve);

  // The first pixel has the numbers of green but is seen as red, so it is the one to turn blue.
  // The second has the numbers of red, is seen as green and must stay.
  const ImagePtr photo =
      labelled(image(Kind::rgb, 2, {0, 255, 0, 0, 0, 255}), *colour::Profile::read(bytes));
  const Levels8 found = after(
      "ReplaceColorsEffect ReplaceOldColor=255|0|0|,ReplaceNewColor=0|0|255|,ReplaceSingleColor=1",
      photo);
  const Levels8 wanted{255, 0, 0, 0, 0, 255};
  // The new colour passes through the profile, hence the wider tolerance of 8. at() throws if the
  // effect gave no samples, where [] would read past the end.
  for (std::size_t i = 0; i < wanted.size(); ++i) EXPECT_NEAR(found.at(i), wanted[i], 8) << i;
}

TEST(Pixels, APaletteKeepsTheLookThatItsProfileGives) {
  auto red = Builder::make(Kind::palette, {3, 3});
  // The only entry says red, but through the profile it is seen as blue. Blurring a flat picture
  // changes no colour, so the result must still be seen as blue, whichever kind and profile it has
  // by then.
  red->properties.palette = std::make_shared<const Palette>(std::vector<Rgb>{{255, 0, 0}});
  red->properties.profile = colour::test::swappedProfile();
  const auto blurred = Settings::fromText("BlurEffect")->apply(*red->finish(), {plain()});
  const colour::Rgb seen = plain().rgb(seenColourAt(**blurred, {1, 1}, plain()));
  EXPECT_LT(seen.red, 20);
  EXPECT_GT(seen.blue, 235);
}

TEST(Pixels, NeighboursAreWeighed) {
  // Most weights can be read from the results. BoxBlurEffect counts a pixel twice and its eight
  // neighbours once: 100 / 10 = 10 around the speck and 20 in it. SmoothEffect weighs by 1, 2 and
  // 4 out of 16, so 160 gives 10, 20 and 40. Sharpening adds the differences to all eight
  // neighbours: 110 + 8 * 10 = 190, and 100 - 10 = 90 beside it. A threshold is taken off that
  // sum: 102 + (16 - 10) = 108, while a sum of 2 stays below it and changes nothing.
  const struct {
    const char* effect;
    ImagePtr image;
    Levels8 after;
  } cases[] = {
      {"BlurEffect BlurRadius=25", speck(3, 255, 0), {0, 8, 0, 8, 219, 8, 0, 8, 0}},
      {"BoxBlurEffect", speck(3, 100, 0), {10, 10, 10, 10, 20, 10, 10, 10, 10}},
      {"BoxBlurEffect BoxBlurWidth=1,BoxBlurHeight=1",
       speck(3, 100, 0),
       {0, 0, 0, 0, 100, 0, 0, 0, 0}},
      {"SmoothEffect SmoothPercent=100", speck(3, 160, 0), {10, 20, 10, 20, 40, 20, 10, 20, 10}},
      {"SharpenEffect SharpenPercent=100",
       speck(3, 110, 100),
       {90, 90, 90, 90, 190, 90, 90, 90, 90}},
      {"SharpenEffect SharpenPercent=100,SharpenThreshold=10",
       speck(3, 102, 100),
       {100, 100, 100, 100, 108, 100, 100, 100, 100}},
      {"SharpenEffect SharpenPercent=25",
       speck(3, 101, 100),
       {99, 99, 99, 99, 103, 99, 99, 99, 99}},
      {"UserDefinedEffect UserDefinedMatrix=0|0|0|0|0|0|0|0|0|0|0|0|0|1|",
       speck(3, 9, 1),
       {1, 1, 1, 9, 1, 1, 1, 1, 1}},
      {"MedianEffect", speck(3, 255, 0), Levels8(9, 0)},
      {"MinMaxEffect MinMaxShape=0", speck(3, 255, 0), Levels8(9, 255)},
      {"MinMaxEffect MinMaxShape=5,MinMaxPercent=50",
       speck(3, 90, 0),
       {5, 5, 5, 5, 50, 5, 5, 5, 5}},
      {"DustAndScratchEffect DustThreshold=50", speck(3, 49, 0), samplesOf(*speck(3, 49, 0))},
      {"PixelateEffect PixelateWidth=2",
       image(Kind::grey, 3, {9, 8, 7, 1, 3, 5, 2, 6, 8}),
       {8, 8, 7, 3, 3, 6, 3, 3, 6}},
      {"TwoLevelsEffect TwoLevelsGlobal=1", image(Kind::grey, 3, {255, 255, 40}), {255, 255, 0}},
  };
  // Pixels beyond the edge are taken as copies of the edge. UserDefinedMatrix has five columns, so
  // its fourteenth entry is the neighbour to the right, and the speck moves one place to the left.
  // PixelateEffect cuts its means down: 9 and 8 give 8, and 5 and 8 give 6.
  for (const auto& [effect, image, wanted] : cases) {
    EXPECT_THAT(after(effect, image), ElementsAreArray(wanted)) << effect;
  }
}

TEST(Pixels, FlatPicturesStayFlat) {
  const ImagePtr flat = image(Kind::grey, 40, Levels8(40 * 40, 201));
  // The weights of a blur have to add up to one at every radius, also where it reaches far beyond
  // the 40 pixels of the picture. A sum slightly too small would already show as 200.
  for (const int radius : {20, 59, 60, 199, 250, 399, 400, 777, 1000, 1001, 4000, 100000}) {
    const std::string effect = "BlurEffect BlurRadius=" + std::to_string(radius);
    EXPECT_THAT(after(effect.c_str(), flat), Each(201)) << radius;
  }
  // These move pixels or choose among them. A place taken from outside the picture, or a piece
  // averaged with too few pixels, would bring in another level than 201.
  for (const char* effect : {"SwirlEffect", "WaveEffect", "RippleEffect", "PinchPunchEffect",
                             "MapToObjectEffect", "ScatterEffect", "DetailEffect", "SoftenEffect",
                             "MedianEffect MedianRadius=7", "PixelateEffect PixelateMode=2"}) {
    EXPECT_THAT(after(effect, flat), Each(201)) << effect;
  }
}

TEST(Pixels, LengthsShrinkWithThePicture) {
  const auto scaled = [](const std::string& mode) {
    const std::string text = "PixelateEffect PixelateMode=" + mode;
    // A quarter of the size needs a quarter of each length: 40 becomes 10. An angle is the same at
    // any size.
    return Settings::fromText(text + ",PixelateWidth=40,PixelateHeight=40")->scaled(0.25).text();
  };
  EXPECT_THAT(scaled("1"), testing::HasSubstr("PixelateWidth=10,PixelateHeight=10"));
  // The pieces of rings have an angle for their width.
  EXPECT_THAT(scaled("2"), testing::HasSubstr("PixelateWidth=40,PixelateHeight=10"));
}

/// The colours of hidden pixels are nobody's business.
TEST(Pixels, HiddenColoursDontSpread) {
  Builder made = builder(Kind::rgb, 40, 40);
  Builder alpha = builder(Kind::mask, 40, 40);
  for (int y = 0; y < 40; ++y) {
    for (int x = 0; x < 40; ++x) {
      const bool isSeen = x >= 20;
      // Hidden pixels get 200 in blue and seen ones 200 in red. The other samples stay at the zero
      // that the builder begins with, so any blue found in a visible pixel has come from a hidden
      // one.
      made.row(y)[x * 3 + (isSeen ? 2 : 0)] = 200;
      alpha.row(y)[x] = isSeen ? 255 : 0;
    }
  }
  // The alpha must be finished and in place before the picture itself is finished.
  made.properties.alpha = alpha.finish();
  const ImagePtr half = made.finish();
  for (const char* effect :
       {"BlurEffect BlurRadius=300", "BlurEffect BlurRadius=600", "BlurEffect BlurRadius=2000",
        "BoxBlurEffect", "SmoothEffect", "SwirlEffect", "PixelateEffect PixelateWidth=7"}) {
    const auto result = *Settings::fromText(effect)->apply(*half, {plain()});
    for (int x = 0; x < 40; ++x) {
      const std::uint8_t* pixel = result->row(20) + x * 3;
      // Pixels that are hardly visible are left out, as their colour counts for next to nothing.
      // In the others red has to stay near 200: a mean that ignored the alpha would give about 100
      // of red and 100 of blue at the border.
      if (result->alpha()->row(20)[x] < 8) continue;
      EXPECT_NEAR(pixel[2], 200, 3) << effect << ' ' << x;
      EXPECT_LE(pixel[0], 1) << effect << ' ' << x;
    }
  }
}

/// With any radius, whether it sorts squares or moves counts along, and also where one strip of the
/// picture ends and the next begins.
TEST(Pixels, TheMedianIsInTheMiddle) {
  constexpr PixelSize size{270, 17};
  const ImagePtr bytes = grainy(size.width, size.height);
  for (const ImagePtr& image : {bytes, grainy16(size.width, size.height)}) {
    const auto at = [&](const Image& from, int x, int y) {
      const std::uint8_t* row = from.row(y);
      // Compares the first sample of each pixel. The choice between 8 and 16 bits looks at the
      // image of the outer loop, not at the one passed in, so the result of an effect must have
      // the same depth as its source.
      return image == bytes ? row[x * 3] : reinterpret_cast<const std::uint16_t*>(row)[x * 3];
    };
    for (const int radius : {1, 2, 3, 9, 20}) {
      const auto found = *Settings::fromText("MedianEffect MedianRadius=" + std::to_string(radius))
                              ->apply(*image, {plain()});
      // Rows 0, 4, 8, 12 and 16 include both the first and the last.
      for (int y = 0; y < size.height; y += 4) {
        // Sorting a square for each pixel is slow, so columns 30 to 180 are tried in steps of 30,
        // and those before 30 and from 210 on one by one.
        for (int x = 0; x < size.width; x += x < 30 || x > 200 ? 1 : 30) {
          Levels8 square;
          for (int down = -radius; down <= radius; ++down) {
            for (int across = -radius; across <= radius; ++across) {
              // Clamping repeats the edge pixels, so a square is always full. With radius 20 it is
              // higher than the picture of 17 rows and still has 41 * 41 = 1681 values.
              square.push_back(at(*image, std::clamp(x + across, 0, size.width - 1),
                                  std::clamp(y + down, 0, size.height - 1)));
            }
          }
          const auto middle = square.begin() + std::ssize(square) / 2;
          // The number of values is odd, so there is one exact middle: index 4 of 9 for radius 1.
          // Only that value has to be in its sorted place.
          std::ranges::nth_element(square, middle);
          ASSERT_EQ(at(*found, x, y), *middle) << radius << ' ' << x << ' ' << y;
        }
      }
    }
  }
}

TEST(Pixels, SplinesPassThroughTheirPoints) {
  const float places[] = {0, 100, 255}, levels[] = {0, 100, 255};
  // The points lie on the line where level equals place, so the slope is 1 at each of them.
  EXPECT_THAT(splineSlopes(places, levels), Each(testing::FloatNear(1, 1e-5f)));
  const CurvePoint points[] = {{0, 10}, {64, 100}, {128, 90}, {255, 200}};
  const Curve curve = curveThrough(points);
  // The curve holds at its points exactly, also at 128, where it has fallen from 100 to 90.
  for (const CurvePoint& point : points) EXPECT_EQ(curve[std::size_t(point.from)], point.to);
  const float twice[] = {5, 5, 9};
  // Two points at the same place would need a division by a distance of zero. No slopes at all is
  // the answer to that.
  EXPECT_TRUE(splineSlopes(twice, levels).empty());
}

}  // namespace raster::effects
