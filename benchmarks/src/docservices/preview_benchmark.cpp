// Pointing at a file in the dialog, until its preview shows.
#include <benchmark/benchmark.h>

#include "harness/RunningProgram.h"
#include "module/docview/files/FilePreview.h"
#include "platform/document/Drawing.h"

namespace {

// Saves a drawing of 100,000 curves once, then times making its preview from the path and fitting
// it into 256 x 256.
void preview(benchmark::State& state) {
  RunningProgram program;
  std::vector<document::Node> nodes;
  // Rows of 300: object 1234 stands at 34 * 9000 = 306,000 and 4 * 6000 = 24,000.
  for (int i = 0; i < 100000; ++i)
    nodes.push_back(drawing::curve({i % 300 * 9000, i / 300 * 6000}));
  drawing::add(program.document(), std::move(nodes));
  const std::string path = program.home() / "large.plx";
  if (!program.document().DoSave(path)) return state.SkipWithError("the drawing was not saved");
  for (auto _ : state) benchmark::DoNotOptimize(FilePreview::of(path).fittedInto({256, 256}, 1));
}
BENCHMARK(preview)->Unit(benchmark::kMillisecond);

}  // namespace
