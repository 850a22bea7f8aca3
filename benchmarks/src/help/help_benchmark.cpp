// How long the user waits for the manual.
#include <benchmark/benchmark.h>

#include "harness/RunningProgram.h"
#include "names/commands.h"

namespace {

/// From F1 until the page stands there, for the first time after the start.
void help_open(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    auto program = std::make_unique<RunningProgram>();
    state.ResumeTiming();
    program->command(cmd::help);
    program->settle();
    state.PauseTiming();
    program.reset();
    state.ResumeTiming();
  }
}
BENCHMARK(help_open)->Unit(benchmark::kMillisecond)->Iterations(10);

}  // namespace
