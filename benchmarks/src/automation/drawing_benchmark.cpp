// Drawings made and read by macros.
#include <benchmark/benchmark.h>

#include "harness/RunningProgram.h"
#include "module/macros/WVBAApp.h"
#include "names/commands.h"

namespace {

/// 10,000 rectangles, each with a fill.
void macro_create_10k(benchmark::State& state) {
  RunningProgram program;
  WVBAApp& host = WVBAApp::instance();
  host.InitVBA(true);
  macros::HostedProject& project = *host.globals().all().front();
  std::vector<macros::StoredModule> modules = project.content().modules;
  modules.push_back({.name = "Tiles",
                     .text = "Sub Main()\nDim i As Long\nOptimization = True\n"
                             "Dim red As Color\nSet red = CreateRGBColor(255, 0, 0)\n"
                             "For i = 0 To 9999\nActiveLayer.CreateRectangle2(i Mod 100, i \\ 100, "
                             "0.9, 0.9).Fill.UniformColor = red\nNext\nEnd Sub\n"});
  project.change(std::move(modules));
  for (auto _ : state) {
    const auto outcome = host.run(project, "Tiles", "Main");
    if (outcome.fault) state.SkipWithError(outcome.fault->text.c_str());
    state.PauseTiming();
    program.document().OnCloseDocument();
    program.command(cmd::newDrawing);
    state.ResumeTiming();
  }
}
BENCHMARK(macro_create_10k)->Unit(benchmark::kMillisecond);

}  // namespace
