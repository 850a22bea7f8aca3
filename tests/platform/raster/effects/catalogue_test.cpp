// What holds for every effect, whatever the picture is like.
#include "raster/effects/Catalogue.h"

#include <gtest/gtest.h>
#include <sched.h>

#include <cerrno>

#include "platform/raster/Samples.h"
#include "raster/Transform.h"

namespace raster::effects {

using namespace test;

namespace {

ImagePtr sample(Kind kind, int width, int height) {
  const ImagePtr rgb = grainy(width, height);
  if (kind == Kind::rgb) return rgb;
  // converted() refuses deviceN, so that kind is built by hand below.
  if (kind != Kind::deviceN) return *converted(*rgb, kind, plain());
  Builder made = builder(kind, width, height, 2);
  // Two planes need width * 2 bytes, and an rgb row has width * 3, so the copy stays inside the
  // row. The values are only grain: what colour they had doesn't matter.
  for (int y = 0; y < height; ++y) std::copy_n(rgb->row(y), width * 2, made.row(y));
  made.properties.inks = {colour::Colour::black(), colour::Colour::cmyk(100, 0, 0, 0)};
  return made.finish();
}

ImagePtr withAlpha(const Image& image, int level) {
  Builder alpha = builder(Kind::mask, image.width(), image.height());
  for (int y = 0; y < image.height(); ++y) std::fill_n(alpha.row(y), image.width(), level);
  // The properties are copied, changed and handed to with(), so the picture passed in keeps its
  // own alpha.
  Properties properties = image.properties();
  properties.alpha = alpha.finish();
  return image.with(properties);
}

bool hasSamePixels(const Image& a, const Image& b) {
  if (a.kind() != b.kind() || a.size() != b.size()) return false;
  // Rounded up to whole bytes: 37 pixels of one bit take 5. The three spare bits of the last byte
  // are compared too, but nothing that may follow in the row.
  const std::size_t bytes = (std::size_t(a.width() * a.bitsPerPixel()) + 7) / 8;
  for (int y = 0; y < a.height(); ++y) {
    if (!std::equal(a.row(y), a.row(y) + bytes, b.row(y))) return false;
  }
  // Equal indices are equal colours only if the palettes agree.
  return !a.palette() || *a.palette() == *b.palette();
}

/// While it lives, this thread and those that it starts have one core.
class OneCore {
 public:
  OneCore() {
    sched_getaffinity(0, sizeof(before_), &before_);
    cpu_set_t one;
    CPU_ZERO(&one);
    // Takes the first core that this thread may already use. Core 0 may be closed to it, and then
    // asking for that one would fail.
    for (int i = 0; i < CPU_SETSIZE; ++i) {
      if (!CPU_ISSET(i, &before_)) continue;
      CPU_SET(i, &one);
      break;
    }
    // The 0 means the calling thread. Threads that it starts from now on inherit the mask, whereas
    // those already running keep theirs.
    sched_setaffinity(0, sizeof(one), &one);
  }
  ~OneCore() { sched_setaffinity(0, sizeof(before_), &before_); }

 private:
  cpu_set_t before_;
};

class EachEffect : public testing::TestWithParam<const Effect*> {
 protected:
  // The settings of the effect as they are before anyone changes them.
  const Settings settings{*GetParam()};
};

std::string nameOf(const testing::TestParamInfo<const Effect*>& info) {
  // GoogleTest makes this a part of the test's name, so effect names must be unique and consist of
  // letters, digits and underscores.
  return std::string(info.param->name);
}

std::vector<const Effect*> all() {
  std::vector<const Effect*> effects;
  // The tests use these pointers until the end of the run, so the catalogue must live as long and
  // never move its effects.
  for (const Effect& effect : catalogue()) effects.push_back(&effect);
  return effects;
}

}  // namespace

TEST_P(EachEffect, WorksOnAPictureOrSaysThatItCannot) {
  constexpr Kind kinds[] = {Kind::rgb, Kind::cmyk,  Kind::grey,   Kind::blackWhite, Kind::palette,
                            Kind::lab, Kind::rgb16, Kind::grey16, Kind::deviceN,    Kind::mask};
  for (const Kind kind : kinds) {
    // One pixel without neighbours, a picture narrower than most neighbourhoods, and a width that
    // doesn't fill whole bytes at one bit per pixel.
    for (const PixelSize size : {PixelSize{1, 1}, {2, 40}, {37, 23}}) {
      const ImagePtr image = sample(kind, size.width, size.height);
      const auto result = settings.apply(*image, {plain()});
      if (!result) {
        EXPECT_EQ(result.result().systemError(), ENOTSUP) << int(kind);
        // An effect may refuse other kinds, with ENOTSUP, but each of them has to work on rgb.
        EXPECT_NE(kind, Kind::rgb);
        continue;
      }
      EXPECT_EQ((*result)->size(), size) << int(kind);

      // An alpha that hides nothing changes nothing.
      const auto seen = settings.apply(*withAlpha(*image, 255), {plain()});
      ASSERT_TRUE(seen) << int(kind);
      if (GetParam()->name != "ScatterEffect") {
        EXPECT_TRUE(hasSamePixels(**result, **seen)) << int(kind) << ' ' << size.width;
      }
      ASSERT_TRUE((*seen)->alpha()) << int(kind);
      // Where nothing was visible nothing may appear, not even through effects that move or mix
      // pixels.
      const auto hidden = settings.apply(*withAlpha(*image, 0), {plain()});
      ASSERT_TRUE(hidden) << int(kind);
      EXPECT_EQ((*hidden)->alpha()->row(0)[0], 0) << int(kind);
    }
  }
}

TEST_P(EachEffect, GivesTheSameOnOneCoreAndOnAll) {
  const ImagePtr image = withAlpha(*grainy(500, 301), 128);
  // This run must come before OneCore is made, since the restriction lasts until the end of the
  // test.
  const auto many = settings.apply(*image, {plain()});
  const OneCore alone;
  const auto one = settings.apply(*image, {plain()});
  ASSERT_TRUE(many && one);
  EXPECT_TRUE(hasSamePixels(**many, **one));
  // hasSamePixels() doesn't look at the alpha, so it is compared on its own.
  EXPECT_TRUE(hasSamePixels(*(*many)->alpha(), *(*one)->alpha()));
}

TEST_P(EachEffect, CanBeStoppedAndComesFromItsText) {
  const auto again = Settings::fromText(settings.text());
  ASSERT_TRUE(again) << settings.text();
  EXPECT_EQ(again->text(), settings.text());

  Progress progress;
  // Cancelled before the start, so that the outcome doesn't depend on how fast the effect is.
  progress.cancel();
  const ImagePtr image = grainy(30, 40);
  const auto result = settings.apply(*image, {plain(), &progress});
  if (!result) {
    EXPECT_EQ(result.result().systemError(), ECANCELED);
  } else {
    // Settings that change nothing have no work to stop.
    EXPECT_TRUE(hasSamePixels(**result, *image));
  }
}

INSTANTIATE_TEST_SUITE_P(Effects, EachEffect, testing::ValuesIn(all()), nameOf);

TEST(Catalogue, ReadsAndWritesWhatMacrosSay) {
  for (const char* text :
       {"InvertEffect ", "BCIEffect BCIBrightness=10,BCIContrast=-20,BCIIntensity=30",
        "GammaEffect Gamma_Level=234", "PosterizeEffect PosterizLevel=32",
        "ColorBalanceEffect ClrBalanceShadows=1,ClrBalanceMidtones=0,ClrBalanceHighlights=1,"
        "ClrBalanceLuminance=0,ClrBalanceCyanRed=-5,ClrBalanceMagentaGreen=6,ClrBalanceYellowBlue="
        "7",
        "HueSaturationLightnessEffect HSLChannel=0,HSLHue=5|6|0|0|0|0|0|0|,"
        "HSLSaturation=10|0|0|0|0|0|0|0|,HSLLightness=0|0|0|0|0|0|0|0|"}) {
    const auto settings = Settings::fromText(text);
    ASSERT_TRUE(settings) << text;
    // The text must come back to the letter, including the space after a name without settings and
    // the bar after the last entry of a list.
    EXPECT_EQ(settings->text(), text);
  }
  // A number beyond the range of its setting is brought back to the limit, here from 99 to 32. The
  // texts below are refused instead: an unknown effect, a setting without a value or of another
  // effect, and a number that doesn't fit 32 bits.
  EXPECT_EQ(Settings::fromText("PosterizeEffect PosterizLevel=99")->text(),
            "PosterizeEffect PosterizLevel=32");
  for (const char* text : {"", "NoEffect", "GammaEffect Gamma_Level", "GammaEffect Gamma_Level=a",
                           "GammaEffect Size=1", "GammaEffect Gamma_Level=99999999999"}) {
    EXPECT_FALSE(Settings::fromText(text)) << text;
  }
}

/// Inks are dark where light is bright.
TEST(Previews, OfInksGoTheWayOfTheResult) {
  const ImagePtr image = sample(Kind::cmyk, 1600, 1200);
  const effects::Run run{plain()};
  for (const char* effect : {"LightenEffect",
                             "ToneCurveEffect ToneCurveFrom=0|128|255|,ToneCurveTo="
                             "0|60|255|",
                             "EqualizeEffect"}) {
    const auto settings = *Settings::fromText(effect);
    const ImagePtr result = *settings.apply(*image, run);
    // The effect on the picture prepared for the screen has to look like the full result made
    // smaller afterwards. An effect that took ink for light would go the opposite way in one of
    // them.
    const ImagePtr preview = *settings.apply(**onScreen(*image, run), run);
    EXPECT_LT(difference(*preview, **resized(*result, preview->size())), 3) << effect;
  }
  const ImagePtr lighter = *Settings::fromText("LightenEffect")->apply(*image, run);
  // Sample 0 of pixel 100 in the middle row. A lighter picture has less ink, so the number falls
  // where that of an rgb picture would rise.
  EXPECT_LT(lighter->row(600)[100 * 4], image->row(600)[100 * 4]);
}

}  // namespace raster::effects
