// How quick a long story is set into its frames.
#include <benchmark/benchmark.h>

#include "platform/text/LongStory.h"

namespace {

using namespace text;

void layout_100k(benchmark::State& state) {
  const auto text = longStory(int(state.range(0)));
  const auto places = linkedFrames();
  for (auto _ : state) {
    const auto layout = Layout::of(text, places);
    if (layout->overflows()) state.SkipWithError("the text does not fit");
  }
}
BENCHMARK(layout_100k)
    ->ArgName("paragraph")
    ->Arg(200)
    ->Arg(longLength)
    ->Unit(benchmark::kMillisecond);

}  // namespace
