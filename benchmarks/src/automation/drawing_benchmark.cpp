// Drawings made and read by macros.
#include <benchmark/benchmark.h>

#include "harness/RunningProgram.h"
#include "module/macros/WVBAApp.h"
#include "names/commands.h"

namespace {

// Times macros that create 10,000 rectangles, change the fill or outline of a selection, or call
// one cheap member again and again. projectWith() adds the given text as module Tiles to the first
// project of the macro host and returns that project by reference; run() then calls procedures of
// this module by name. Each benchmark keeps a RunningProgram alive from before projectWith() until
// its last run.
macros::HostedProject& projectWith(const std::string& text) {
  WVBAApp& host = WVBAApp::instance();
  host.InitVBA(true);
  macros::HostedProject& project = *host.globals().all().front();
  std::vector<macros::StoredModule> modules = project.content().modules;
  modules.push_back({.name = "Tiles", .text = text});
  project.change(std::move(modules));
  return project;
}

// A fault in the macro goes to the state as an error, which also ends the timed loop, so that a
// broken macro gives no figure.
void run(benchmark::State& state, macros::HostedProject& project, const char* procedure) {
  const auto outcome = WVBAApp::instance().run(project, "Tiles", procedure);
  if (outcome.fault) state.SkipWithError(outcome.fault->text.c_str());
}

/// 10,000 rectangles, each with a fill.
void macro_create_10k(benchmark::State& state) {
  RunningProgram program;
  macros::HostedProject& project = projectWith(
      "Sub Main()\nDim i As Long\nOptimization = True\n"
      "Dim red As Color\nSet red = CreateRGBColor(255, 0, 0)\n"
      "For i = 0 To 9999\nActiveLayer.CreateRectangle2(i Mod 100, i \\ 100, "
      "0.9, 0.9).Fill.UniformColor = red\nNext\nEnd Sub\n");
  for (auto _ : state) {
    run(state, project, "Main");
    // The next round needs an empty drawing, or each would work on 10,000 rectangles more than the
    // one before. Getting it is not timed.
    state.PauseTiming();
    program.document().OnCloseDocument();
    program.command(cmd::newDrawing);
    state.ResumeTiming();
  }
}
BENCHMARK(macro_create_10k)->Unit(benchmark::kMillisecond);

/// Given to 10,000 rectangles at once, all of them in other colours.
void assign(benchmark::State& state, const std::string& statement) {
  RunningProgram program;
  // Make gives each rectangle a colour of its own and leaves them all selected, which the
  // statement relies on. n belongs to the module and not to Assign, so that it can count on from
  // run to run and the assigned value changes.
  macros::HostedProject& project = projectWith(
      "Dim n As Long\nSub Make()\nDim i As Long\nOptimization = True\n"
      "For i = 0 To 9999\nActiveLayer.CreateRectangle2(i Mod 100, i \\ 100, 0.9, 0.9)"
      ".Fill.UniformColor = CreateRGBColor(0, i Mod 100, i \\ 100)\nNext\n"
      "ActivePage.Shapes.All.CreateSelection\nEnd Sub\n"
      "Sub Assign()\nn = n + 1\n" +
      statement + "\nEnd Sub\n");
  run(state, project, "Make");
  for (auto _ : state) run(state, project, "Assign");
}
// Gives the selection one whole new colour; Mod keeps red between 0 and 255.
BENCHMARK_CAPTURE(assign, fill,
                  "ActiveSelection.Fill.UniformColor = CreateRGBColor(n Mod 256, 0, 0)")
    ->Name("macro_fill_10k")
    ->Unit(benchmark::kMillisecond);
// Sets only the red part, where the fill above gives a whole colour.
BENCHMARK_CAPTURE(assign, red, "ActiveSelection.Fill.UniformColor.RGBRed = n Mod 256")
    ->Name("macro_redden_10k")
    ->Unit(benchmark::kMillisecond);
// Widths go from 0.1 to 0.18 and differ between one run and the next.
BENCHMARK_CAPTURE(assign, pen, "ActiveSelection.Outline.Width = 0.1 + (n Mod 9) / 100")
    ->Name("macro_pen_10k")
    ->Unit(benchmark::kMillisecond);

/// A million calls of a member that does next to nothing.
void macro_member(benchmark::State& state) {
  RunningProgram program;
  // With a million calls in a round, the milliseconds shown are also the nanoseconds for one call,
  // its share of the loop included: 50 ms means 50 ns.
  macros::HostedProject& project = projectWith(
      "Sub Main()\nDim i As Long, n As Long, c As Color\nSet c = CreateRGBColor(0, 0, 0)\n"
      "For i = 1 To 1000000\nn = c.RGBGreen\nNext\nEnd Sub\n");
  for (auto _ : state) run(state, project, "Main");
}
BENCHMARK(macro_member)->Unit(benchmark::kMillisecond);

}  // namespace
