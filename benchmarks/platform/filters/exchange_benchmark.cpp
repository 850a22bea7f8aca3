// The whole road between a file of another program and a drawing.
#include <benchmark/benchmark.h>

#include "Drawing50k.h"
#include "filters/WFilterManager.h"
#include "filters/exchange/DrawingBuilder.h"

namespace filters {
namespace {

const Drawing& drawing() {
  static const Drawing made = [] {
    DrawingBuilder builder;
    foreign::drawMany(builder);
    Drawing drawing;
    drawing.content = *builder.finish();
    return drawing;
  }();
  return made;
}

TemporaryFile written(const char* ending) {
  const auto file = TemporaryFile::create(ending);
  Progress progress;
  const Filter& filter = *WFilterManager::instance().ofName(file->path());
  (void)filter.write(file->path(), {.content = drawing()}, progress);
  return *file;
}

void import(benchmark::State& state, const char* ending) {
  const TemporaryFile file = written(ending);
  const Filter& filter = *WFilterManager::instance().ofName(file.path());
  for (auto _ : state) {
    Progress progress;
    const auto read = filter.read(*InputFile::open(file.path()), {}, progress);
    if (!read) return state.SkipWithError(read.reason().c_str());
    state.counters["nodes"] = double(std::get<Drawing>(*read).content.version.nodeCount());
  }
}

void import_svg_50k(benchmark::State& state) {
  import(state, ".svg");
}
BENCHMARK(import_svg_50k)->Unit(benchmark::kMillisecond)->UseRealTime();

void import_pdf_50k(benchmark::State& state) {
  import(state, ".pdf");
}
BENCHMARK(import_pdf_50k)->Unit(benchmark::kMillisecond)->UseRealTime();

void export_pdf_50k(benchmark::State& state) {
  const auto file = TemporaryFile::create(".pdf");
  (void)drawing();
  for (auto _ : state) {
    Progress progress;
    const Result result = WFilterManager::instance()
                              .ofName(file->path())
                              ->write(file->path(), {.content = drawing()}, progress);
    if (!result.ok()) return state.SkipWithError(result.reason().c_str());
  }
}
BENCHMARK(export_pdf_50k)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace filters
