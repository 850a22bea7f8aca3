// How quickly editing commands work on 10,000 selected objects, until the bars show the result.
#include <benchmark/benchmark.h>

#include "harness/RunningProgram.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "platform/document/Scattered.h"

namespace {

// Sends one editing command to the main window with 10,000 objects selected and times it until the
// frame is refreshed. With the clock stopped, the command is undone and the program settles, so
// that the next round finds the drawing as it was.
void run(benchmark::State& state, UINT command) {
  RunningProgram program;
  WVGDoc& drawing = program.document();
  drawing.TreeMgr()->restore(
      document::Selection(drawing::add(drawing, drawing::scattered(10'000))));
  drawing.GetTransactionMgr()->Init();
  // Paste needs something to insert, so the selection is copied before the first round.
  program.command(cmd::copy);
  for (auto _ : state) {
    program.frame().SendMessage(WM_COMMAND, command);
    program.frame().refresh();
    state.PauseTiming();
    // Copying leaves the drawing as it is and gives nothing to undo. For the others a failed undo
    // shows that the command did nothing.
    if (command != cmd::copy && !drawing.GetTransactionMgr()->Undo())
      state.SkipWithError("not done");
    program.settle();
    state.ResumeTiming();
  }
}

BENCHMARK_CAPTURE(run, , cmd::copy)->Name("copy_10k")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(run, , cmd::paste)->Name("paste_10k")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(run, , cmd::duplicate)->Name("duplicate_10k")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(run, , cmd::alignLeft)->Name("align_10k")->Unit(benchmark::kMillisecond);

}  // namespace
