// Shapes of a large drawing, read and moved by macros.
#include <benchmark/benchmark.h>

#include "harness/RunningProgram.h"
#include "module/macros/WVBAApp.h"
#include "platform/document/Drawing.h"

namespace {

// Times short macros over a drawing with the given number of curves. The curves are added directly
// to the document, without a macro, and the given lines become the body of Main in a new module,
// which each round runs once. The transaction manager is initialised before the first round and
// again after each one, outside the timing, so that rounds start alike in this respect; the shapes
// themselves are not put back.
void run(benchmark::State& state, int objects, const char* lines) {
  RunningProgram program;
  std::vector<document::Node> nodes;
  // A hundred to a row: object 1234 stands at 34 * 20,000 = 680,000 and 12 * 2,000 = 24,000.
  for (int i = 0; i < objects; ++i)
    nodes.push_back(drawing::curve({i % 100 * 20'000, i / 100 * 2'000}));
  drawing::add(program.document(), std::move(nodes));
  program.document().GetTransactionMgr()->Init();
  WVBAApp& host = WVBAApp::instance();
  host.InitVBA(true);
  macros::HostedProject& project = *host.globals().all().front();
  std::vector<macros::StoredModule> modules = project.content().modules;
  // The lines can use s, r and t, which are declared for them here.
  modules.push_back({.name = "Measured",
                     .text = std::string("Sub Main()\nDim s As Shape, r As ShapeRange, t As String"
                                         "\nOptimization = True\n") +
                             lines + "\nEnd Sub\n"});
  project.change(std::move(modules));
  for (auto _ : state) {
    const auto outcome = host.run(project, "Measured", "Main");
    if (outcome.fault) state.SkipWithError(outcome.fault->text.c_str());
    state.PauseTiming();
    program.document().GetTransactionMgr()->Init();
    state.ResumeTiming();
  }
}

// Each round moves the shapes on from where the last one left them, with one call for each shape.
BENCHMARK_CAPTURE(run, , 10'000, "For Each s In ActivePage.Shapes\ns.Move 0.01, 0.01\nNext")
    ->Name("macro_move_each_10k")
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(run, , 10'000,
                  "For Each s In ActivePage.Shapes\ns.Fill.UniformColor = CreateRGBColor(9, 8, 7)"
                  "\nNext")
    ->Name("macro_recolour_10k")
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(run, , 100'000, "For Each s In ActivePage.Shapes\nt = s.Name\nNext")
    ->Name("macro_each_100k")
    ->Unit(benchmark::kMillisecond);
// Moves the shapes with a single call on a range, for comparison with the loop that moves them one
// by one.
BENCHMARK_CAPTURE(run, , 100'000,
                  "Set r = CreateShapeRange\nr.AddRange ActivePage.Shapes.All\nr.Move 0.01, 0.01")
    ->Name("macro_range_100k")
    ->Unit(benchmark::kMillisecond);

}  // namespace
