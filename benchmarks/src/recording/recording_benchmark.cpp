// What recording costs the user: a move of 10,000 objects, until its line is in the macro.
#include <benchmark/benchmark.h>

#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "harness/RunningProgram.h"
#include "module/macros/WVBAApp.h"
#include "module/recording/MacroRecorder.h"
#include "platform/document/Scattered.h"

namespace {

void move(benchmark::State& state) {
  RunningProgram program;
  WVGDoc& drawing = program.document();
  const auto added = drawing::add(drawing, drawing::scattered(10'000));
  // A step of their own, or they would come with the first move.
  if (!LogObjectCreate({drawing, drawing.handles(added)})) return state.SkipWithError("not drawn");
  // Not all of what the layer holds, which would have one name.
  document::Selection chosen;
  for (std::size_t i = 0; i + 1 < added.size(); ++i) chosen.add(added[i]);
  WVBAApp& host = WVBAApp::instance();
  RecordingTarget target;
  if (!host.InitVBA(true) || !target.StartMacro(*host.globals().all().front(), "Moves", {}))
    return state.SkipWithError("no macro");
  MacroRecorder& recorder = MacroRecorder::instance();
  recorder.begin(target, {}, &drawing);
  drawing.TreeMgr()->restore(chosen);
  // What can't be undone any more gets its line: the move before.
  drawing.GetTransactionMgr()->SetNumUndosAllowed(1);
  for (int i = 0; i < 3; ++i)
    if (!LogDistortMove(drawing, {1000, 0})) return state.SkipWithError("not moved");
  for (auto _ : state)
    if (!LogDistortMove(drawing, {1000, 0})) state.SkipWithError("not moved");
  if (!recorder.end().empty()) state.SkipWithError("not recorded");
}

BENCHMARK(move)->Name("record_move_10k")->Unit(benchmark::kMillisecond);

}  // namespace
