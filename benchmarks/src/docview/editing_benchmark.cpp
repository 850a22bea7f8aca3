// How quickly editing commands work on 10,000 selected objects, until the bars show the result.
#include <benchmark/benchmark.h>

#include <random>

#include "harness/RunningProgram.h"
#include "module/frame/CMainFrame.h"
#include "platform/document/Drawing.h"

namespace {

constexpr UINT copy = 33552;

void run(benchmark::State& state, UINT command) {
  RunningProgram program;
  std::mt19937 random(1);
  std::uniform_int_distribution<int> place(-1'000'000, 1'000'000);
  std::vector<document::Node> nodes;
  for (int i = 0; i < 10'000; ++i) nodes.push_back(drawing::curve({place(random), place(random)}));
  WVGDoc& drawing = program.document();
  drawing.TreeMgr()->restore(document::Selection(drawing::add(drawing, std::move(nodes))));
  drawing.GetTransactionMgr()->Init();
  program.command(copy);
  for (auto _ : state) {
    program.frame().SendMessage(WM_COMMAND, command);
    program.frame().refresh();
    state.PauseTiming();
    if (command != copy && !drawing.GetTransactionMgr()->Undo()) state.SkipWithError("not done");
    program.settle();
    state.ResumeTiming();
  }
}

BENCHMARK_CAPTURE(run, , copy)->Name("copy_10k")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(run, , 33553)->Name("paste_10k")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(run, , 33556)->Name("duplicate_10k")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(run, , 33991)->Name("align_10k")->Unit(benchmark::kMillisecond);

}  // namespace
