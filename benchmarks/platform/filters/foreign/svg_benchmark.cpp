#include <benchmark/benchmark.h>

#include "Drawing50k.h"
#include "filters/foreign/SvgReader.h"
#include "filters/foreign/SvgWriter.h"

namespace foreign {

void import_svg_50k(benchmark::State& state) {
  const auto writer = makeSvgWriter();
  drawMany(*writer);
  std::string file;
  const Result written = writer->finish([&](std::string_view bytes) {
    file += bytes;
    return Result();
  });
  if (!written.ok()) state.SkipWithError(written.reason().c_str());
  for (auto _ : state) {
    Kept drawing;
    if (!readSvg(file, drawing).ok()) state.SkipWithError("not read");
    state.counters["shapes"] = double(drawing.shapes.size());
  }
  state.counters["bytes"] = double(file.size());
}
BENCHMARK(import_svg_50k)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace foreign
