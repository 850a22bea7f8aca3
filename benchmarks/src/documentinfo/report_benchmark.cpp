// How quickly the program tells what a drawing holds.
#include <benchmark/benchmark.h>

#include <random>

#include "harness/RunningProgram.h"
#include "module/documentinfo/Report.h"
#include "platform/document/Drawing.h"

namespace {

// Fills a drawing with 100,000 curves at random places, then times a whole report: the statistics
// are collected once in a round, and each section is described from them.
void report_100k(benchmark::State& state) {
  RunningProgram program;
  // A fixed seed, so that runs with the same standard library measure the same drawing.
  std::mt19937 random(1);
  std::uniform_int_distribution<int> x(-1400000, 1400000), y(-1000000, 1000000);
  std::vector<document::Node> nodes;
  for (int i = 0; i < 100'000; ++i) nodes.push_back(drawing::curve({x(random), y(random)}));
  drawing::add(program.document(), std::move(nodes));
  for (auto _ : state) {
    Progress progress;
    const documentinfo::Statistics found =
        documentinfo::collectStatistics(program.document().version(), progress);
    // Sections are numbered from 0, so the count serves as the limit.
    for (int section = 0; section < documentinfo::sections; ++section) {
      benchmark::DoNotOptimize(describe(documentinfo::Section(section), program.document(), found));
    }
  }
}
BENCHMARK(report_100k)->Unit(benchmark::kMillisecond);

}  // namespace
