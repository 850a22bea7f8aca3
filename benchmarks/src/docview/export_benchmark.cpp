// How long an export of 100,000 objects holds the window up: while it begins, and when its end is
// told. It is written beside the user's work.
#include <benchmark/benchmark.h>

#include <random>
#include <thread>

#include "filters/WFilterManager.h"
#include "harness/RunningProgram.h"
#include "module/docview/files/Exporting.h"
#include "module/docview/tasks/LastingTasks.h"
#include "platform/document/Drawing.h"

namespace {

void waitForExport(benchmark::State& state) {
  RunningProgram program;
  std::mt19937 random(1);
  std::uniform_int_distribution<int> place(-1'000'000, 1'000'000);
  std::vector<document::Node> nodes;
  for (int i = 0; i < 100'000; ++i) nodes.push_back(drawing::curve({place(random), place(random)}));
  WVGDoc& drawing = program.document();
  drawing::add(drawing, std::move(nodes));
  const filters::Filter& svg = *WFilterManager::instance().find(filters::svgId);
  const std::filesystem::path path = program.home() / "plate.svg";
  for (auto _ : state) {
    ExportBesideWork(drawing, svg, path, exportRequestOf(drawing, {}));
    state.PauseTiming();
    for (const auto& each : WDocThreadInfo::all())
      while (!each->isDone()) std::this_thread::yield();
    state.ResumeTiming();
    FinishLastingTasks();
    state.PauseTiming();
    if (!std::filesystem::remove(path)) state.SkipWithError("not written");
    state.ResumeTiming();
  }
}

// Most of an export is not timed, so that the number of rounds has to be told.
BENCHMARK(waitForExport)->Name("export_wait_100k")->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
