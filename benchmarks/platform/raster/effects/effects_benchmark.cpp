// Effects on a picture of ten megapixels, and what a preview of one costs.
#include <benchmark/benchmark.h>

#include "platform/raster/Samples.h"
#include "raster/effects/Catalogue.h"

namespace raster::effects {

namespace {

void measure(benchmark::State& state, const char* effect) {
  static const ImagePtr image = test::grainy(3872, 2592);
  const Settings settings = *Settings::fromText(effect);
  for (auto _ : state) benchmark::DoNotOptimize(*settings.apply(*image, {test::plain()}));
}

/// The processor's time shows what all cores do together.
void median_of_16_bits(benchmark::State& state) {
  const ImagePtr image = test::grainy16(3872, 2592);
  const Settings settings = *Settings::fromText("MedianEffect MedianRadius=8");
  for (auto _ : state) benchmark::DoNotOptimize(*settings.apply(*image, {test::plain()}));
}
BENCHMARK(median_of_16_bits)
    ->Name("median_10mp/16_bits")
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

/// From a moved slider to the pixels that the screen shows.
void effect_preview(benchmark::State& state) {
  static const ImagePtr image = test::grainy(3872, 2592);
  const auto keep = image->picture(1, test::plain());
  int radius = 0;
  for (auto _ : state) {
    radius = radius % 5000 + 100;
    const auto settings = Settings::fromText("BlurEffect BlurRadius=" + std::to_string(radius));
    const ImagePtr small = *onScreen(*image, {test::plain()});
    const ImagePtr changed = *settings->scaled(0.5).apply(*small, {test::plain()});
    benchmark::DoNotOptimize(changed->picture(0, test::plain()));
  }
}
BENCHMARK(effect_preview)->Unit(benchmark::kMillisecond)->UseRealTime();

void add(const char* name, const char* effect) {
  benchmark::RegisterBenchmark(name, &measure, effect)
      ->Unit(benchmark::kMillisecond)
      ->UseRealTime();
}

const bool added = [] {
  add("tone_10mp", "BCIEffect BCIBrightness=10,BCIContrast=20");
  add("blur_10mp", "BlurEffect BlurRadius=3000");
  add("blur_10mp/2px", "BlurEffect BlurRadius=200");
  add("blur_10mp/8px", "BlurEffect BlurRadius=800");
  add("sharpen_10mp", "SharpenEffect SharpenPercent=50");
  add("median_10mp", "MedianEffect MedianRadius=2");
  add("median_10mp/radius_8", "MedianEffect MedianRadius=8");
  add("hue_10mp", "HueSaturationLightnessEffect HSLHue=20|");
  add("swirl_10mp", "SwirlEffect");
  return true;
}();

}  // namespace

}  // namespace raster::effects
