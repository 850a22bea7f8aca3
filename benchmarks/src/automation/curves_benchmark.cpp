// Curves read by macros, node by node.
#include <benchmark/benchmark.h>

#include "harness/RunningProgram.h"
#include "module/macros/WVBAApp.h"

namespace {

/// The place and the type of each of 10,000 nodes.
void macro_nodes_10k(benchmark::State& state) {
  RunningProgram program;
  WVBAApp& host = WVBAApp::instance();
  host.InitVBA(true);
  macros::HostedProject& project = *host.globals().all().front();
  // A copy with the new module added is handed back whole, so that the modules already in the
  // project stay.
  std::vector<macros::StoredModule> modules = project.content().modules;
  // Draw builds the curve and Main reads it. In Basic, / binds tighter than Mod, so i Mod 100 / 10
  // means i Mod 10: node 1234 lies at 4 and 1.234.
  modules.push_back({.name = "Nodes",
                     .text =
                         "Sub Draw()\nDim i As Long, e(9999) As CurveElement\n"
                         "For i = 0 To 9999\ne(i).PositionX = i Mod 100 / 10\n"
                         "e(i).PositionY = i / 1000\nIf i > 0 Then e(i).ElementType = 1\n"
                         "Next\nActiveLayer.CreateCurve ActiveDocument.CreateCurveFromArray(e)\n"
                         "End Sub\n"
                         "Function Main() As Long\nDim n As Node, x As Double, t As Long\n"
                         "For Each n In ActiveShape.Curve.Nodes\nx = x + n.PositionX * "
                         "n.PositionY\nt = t + n.Type\nMain = Main + 1\nNext\nEnd Function\n"});
  project.change(std::move(modules));
  // Runs once before the loop, so that only the reading is timed. After an error here the loop
  // makes no rounds.
  const auto drawn = host.run(project, "Nodes", "Draw");
  if (drawn.fault) state.SkipWithError(drawn.fault->text.c_str());
  for (auto _ : state) {
    const auto outcome = host.run(project, "Nodes", "Main");
    // Main adds one for each node, so 10,000 shows that the loop went over the whole curve. The
    // sums in x and t are there only to have the members read.
    if (outcome.fault || outcome.result.toInteger() != 10'000) state.SkipWithError("not read");
  }
}
BENCHMARK(macro_nodes_10k)->Unit(benchmark::kMillisecond);

}  // namespace
