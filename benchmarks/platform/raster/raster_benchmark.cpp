// A picture of ten megapixels: colours, decoding, and getting it onto the screen.
#include <benchmark/benchmark.h>

#include "platform/colour/InkProfile.h"
#include "platform/raster/Samples.h"
#include "raster/Files.h"
#include "raster/Transform.h"

namespace raster {

namespace {

const Image& photo(Kind kind) {
  static const ImagePtr rgb = test::grainy(3872, 2592);
  static const ImagePtr cmyk = *converted(*rgb, Kind::cmyk, test::plain());
  return kind == Kind::cmyk ? *cmyk : *rgb;
}

const colour::Conversion& press() {
  static const auto conversion = *colour::Conversion::make({{}, colour::test::InkProfile::make()});
  return *conversion;
}

void decode(benchmark::State& state, FileFormat format, Kind kind) {
  const std::string bytes = *toBytes(photo(kind), format, test::plain());
  for (auto _ : state) benchmark::DoNotOptimize(*read(bytes));
}

void cmyk_to_rgb_10mp(benchmark::State& state) {
  const Image& image = photo(Kind::cmyk);
  for (auto _ : state) benchmark::DoNotOptimize(*converted(image, Kind::rgb, press()));
}

/// The first reduced picture after loading, as a drawing in which it is small needs it.
void picture_10mp(benchmark::State& state, Kind kind) {
  const Image& image = photo(kind);
  for (auto _ : state) {
    const ImagePtr fresh = image.with(image.properties());
    benchmark::DoNotOptimize(fresh->picture(2, press()));
  }
}

void resize_10mp(benchmark::State& state) {
  const Image& image = photo(Kind::rgb);
  for (auto _ : state) benchmark::DoNotOptimize(*resized(image, {1000, 670}));
}

void enlarge_10mp(benchmark::State& state) {
  const Image& image = photo(Kind::rgb);
  const PixelSize twice{2 * image.width(), 2 * image.height()};
  for (auto _ : state) benchmark::DoNotOptimize(*resized(image, twice));
}

void reduce_10mp(benchmark::State& state, Dither dither) {
  const Image& image = photo(Kind::rgb);
  for (auto _ : state) {
    benchmark::DoNotOptimize(*converted(image, Kind::palette, test::plain(), {dither}));
  }
}

}  // namespace

BENCHMARK(cmyk_to_rgb_10mp)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(decode, jpeg_10mp, FileFormat::jpeg, Kind::rgb)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(decode, jpeg_cmyk_10mp, FileFormat::jpeg, Kind::cmyk)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(decode, png_10mp, FileFormat::png, Kind::rgb)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(decode, tiff_10mp, FileFormat::tiff, Kind::cmyk)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(picture_10mp, rgb, Kind::rgb)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(picture_10mp, cmyk, Kind::cmyk)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(resize_10mp)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(enlarge_10mp)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(reduce_10mp, plain, Dither::none)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(reduce_10mp, diffused, Dither::floydSteinberg)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();

}  // namespace raster
