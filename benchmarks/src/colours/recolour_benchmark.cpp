// How quickly objects follow a colour that is being mixed.
#include <benchmark/benchmark.h>

#include <random>

#include "harness/RunningProgram.h"
#include "module/colours/Recolouring.h"
#include "platform/document/Drawing.h"

namespace {

/// One step of a drag with 10,000 objects selected, without the picture.
void recolour_drag_10k(benchmark::State& state) {
  RunningProgram program;
  std::mt19937 random(1);
  std::uniform_int_distribution<int> x(-1400000, 1400000), y(-1000000, 1000000);
  std::vector<document::Node> nodes;
  for (int i = 0; i < 10'000; ++i) nodes.push_back(drawing::curve({x(random), y(random)}));
  CTreeMgr& tree = *program.document().TreeMgr();
  for (const document::NodeId id : drawing::add(program.document(), std::move(nodes))) {
    tree.SelectNode(program.document().handle(id));
  }
  program.settle();
  Recolouring recolouring;
  int step = 0;
  for (auto _ : state) {
    recolouring.preview(Recolouring::Part::fill, colour::Colour::rgb(++step % 256, 100, 100));
  }
}
BENCHMARK(recolour_drag_10k)->Unit(benchmark::kMillisecond);

}  // namespace
