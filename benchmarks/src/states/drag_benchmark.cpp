// How quickly a drag of many objects follows the hand.
#include <benchmark/benchmark.h>

#include <random>

#include "harness/RunningProgram.h"
#include "module/states/ZAdadStateMachine.h"
#include "platform/document/Drawing.h"

namespace {

/// One mouse move with all objects of the drawing in hand, and everything on that they snap to.
void drag(benchmark::State& state) {
  RunningProgram program;
  std::mt19937 random(1);
  std::uniform_int_distribution<int> x(-1400000, 1400000), y(-1000000, 1000000);
  std::vector<document::Node> nodes;
  for (int i = 0; i < state.range(0); ++i) nodes.push_back(drawing::curve({x(random), y(random)}));
  WVGDoc& document = program.document();
  for (const document::NodeId id : drawing::add(document, std::move(nodes))) {
    document.TreeMgr()->SelectNode(document.handle(id));
  }
  program.settle();
  program.view().finishPicture();

  ZAdadStateMachine& machine = *program.view().GetStateMachine();
  const document::Node& held = *document.version().find(document.selection().first());
  const PixelPoint middle =
      program.view().zoom().toPixels(held.transformation.map(held.path->points.front()));
  machine.DispatchMessage(WM_LBUTTONDOWN, MK_LBUTTON, middle);
  int step = 0;
  for (auto _ : state) {
    const int aside = 20 + ++step % 100;
    machine.DispatchMessage(WM_MOUSEMOVE, MK_LBUTTON, PixelPoint{middle.x + aside, middle.y + 7});
  }
  if (!SMGetPreview()) state.SkipWithError("The hand holds nothing.");
  machine.DispatchMessage(WM_KEYDOWN, VK_ESCAPE, {});
}
BENCHMARK(drag)->Name("drag_10k")->Arg(10'000)->Unit(benchmark::kMillisecond);
// As many as are still shown by their outlines.
BENCHMARK(drag)->Name("drag_outlines")->Arg(450)->Unit(benchmark::kMillisecond);

}  // namespace
