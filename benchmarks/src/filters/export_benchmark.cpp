// How long an export of 100,000 objects holds the window up: what the command does in the window's
// thread, from its first dialog until the user hears that the file is there. The rest is done
// beside his work, and isn't timed.
#include <benchmark/benchmark.h>

#include <thread>

#include "filters/WFilterManager.h"
#include "harness/RunningProgram.h"
#include "module/docview/files/Losses.h"
#include "module/docview/tasks/LastingTasks.h"
#include "module/filters/ExportFileDialog.h"
#include "module/filters/FormatOptionsDialog.h"
#include "platform/document/Scattered.h"

namespace {

/// The window hears at rest that a thread is done.
void finish(benchmark::State& state) {
  state.PauseTiming();
  for (const auto& each : WDocThreadInfo::all())
    while (!each->isDone()) std::this_thread::yield();
  state.ResumeTiming();
  FinishLastingTasks();
}

void waitForExport(benchmark::State& state, ExportRange range) {
  RunningProgram program;
  WVGDoc& drawing = program.document();
  const std::vector<document::NodeId> all = drawing::add(drawing, drawing::scattered(100'000));
  if (range == ExportRange::selection) drawing.TreeMgr()->restore(document::Selection(all));
  const filters::Filter& svg = *WFilterManager::instance().find(filters::svgId);
  const std::filesystem::path path = program.home() / "plate.svg";
  for (auto _ : state) {
    const ExportFileDialog file(drawing, {&svg}, true);
    filters::WriteRequest request = exportRequestOf(drawing, partOf(drawing, range));
    request.options = rememberedOptions(svg);
    lookForLosses(drawing, svg, request, [&](WVGDoc&, const std::string& losses) {
      const FormatOptionsDialog options(svg, request, losses);
    });
    finish(state);
    ExportBesideWork(drawing, svg, path, request);
    finish(state);
    state.PauseTiming();
    if (!std::filesystem::remove(path)) state.SkipWithError("not written");
    state.ResumeTiming();
  }
}

// Most of an export is not timed, so that the number of rounds has to be told.
BENCHMARK_CAPTURE(waitForExport, whole, ExportRange::allPages)
    ->Name("export_wait_100k")
    ->Iterations(5)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(waitForExport, selection, ExportRange::selection)
    ->Name("export_wait_selected_100k")
    ->Iterations(5)
    ->Unit(benchmark::kMillisecond);

}  // namespace
