// What it costs that files of other programs are read in a process of their own.
#include <benchmark/benchmark.h>

#include "filters/foreign/ReadApart.h"

namespace {

/// A file with next to nothing in it: all the time goes to the reader's start and end.
void reader_start(benchmark::State& state) {
  struct Nothing : foreign::Port {
    void shape(const foreign::Shape&) override {}
    void picture(const foreign::Picture&) override {}
    void text(const foreign::Text&) override {}
  } nothing;
  const auto place = TemporaryFile::create(".svg");
  (void)replaceFile(place->path(), "<svg width='1' height='1'><path d='M0 0h1'/></svg>");
  const auto file = InputFile::open(place->path());
  for (auto _ : state) {
    Progress progress;
    if (!foreign::readApart(foreign::Format::svg, *file, nothing, progress))
      state.SkipWithError("The reader has failed.");
  }
}
BENCHMARK(reader_start)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
