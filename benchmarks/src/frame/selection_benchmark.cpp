// How quickly the window follows what is selected.
#include <benchmark/benchmark.h>

#include <random>

#include "document/DocumentData.h"
#include "document/operations/Properties.h"
#include "harness/RunningProgram.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"
#include "module/selection/ObjectDescription.h"
#include "names/dialogs/ObjectManager.h"
#include "platform/document/Drawing.h"
#include "tools/base/Creation.h"
#include "windows/controls/CRowsCtrl.h"

namespace {

constexpr int objects = 10000;

struct Selected {
  Selected() {
    std::mt19937 random(1);
    std::uniform_int_distribution<int> x(-1400000, 1400000), y(-1000000, 1000000);
    std::vector<document::Node> nodes;
    for (int i = 0; i < objects; ++i) nodes.push_back(drawing::curve({x(random), y(random)}));
    ids = drawing::add(program.document(), std::move(nodes));
    select();
    program.settle();
  }
  void select() {
    CTreeMgr& tree = *program.document().TreeMgr();
    for (const document::NodeId id : ids) tree.SelectNode(program.document().handle(id));
  }

  RunningProgram program;
  std::vector<document::NodeId> ids;
};

/// An idle turn with 10,000 objects selected: all that can be seen is asked for its state.
void command_states_10k(benchmark::State& state) {
  Selected drawing;
  for (auto _ : state) drawing.program.frame().refresh();
}
BENCHMARK(command_states_10k)->Unit(benchmark::kMicrosecond);

/// From a click on an object of another kind, among 10,000, until the bars are painted anew.
void selection_change(benchmark::State& state) {
  Selected drawing;
  RunningProgram& program = drawing.program;
  constexpr std::int32_t size = 40 * unitsPerMillimetre;
  const auto draw = [&](document::PathType type, auto measures, std::int32_t left) {
    const Matrix place = Matrix::translation(left, 0);
    (void)tools::create(program.view(), tools::shapeOf(type, document::Recipe(measures), place));
    (void)LogLook(program.document(),
                  fills::alike(fills::Fill(colour::Colour::rgb(200, 200, 200))));
    const Rect box = program.document().GetSelectionInfo().GetSelectionBBox();
    return std::pair(program.view().zoom().toPixels(rounded(box.centre())), type);
  };
  const std::array targets{
      draw(document::PathType::rectangle, document::RectangleRecipe{size, size}, -2 * size),
      draw(document::PathType::ellipse, document::EllipseRecipe{size, size}, size)};
  program.settle();
  std::size_t next = 0;
  for (auto _ : state) {
    const auto& [place, type] = targets[next++ % targets.size()];
    test_input::click(program.view(), place);
    program.settle();
    if (program.document().GetSelectionInfo().GetPrimaryPathType() != type) {
      state.SkipWithError("The click has missed its object.");
    }
  }
}
BENCHMARK(selection_change)->Unit(benchmark::kMicrosecond);

/// From another selection of 10,000 objects until bars and open panels show it: with an argument
/// the tree of the drawing, where all of them can be seen, and the properties.
void dockers_selection_10k(benchmark::State& state) {
  Selected drawing;
  RunningProgram& program = drawing.program;
  WVGDoc& document = program.document();
  for (const GUID& docker : program.frame().openDockers())
    program.frame().showDocker(docker, false);
  if (state.range(0)) {
    program.frame().showDocker(dockerIds::objectManager, true);
    program.frame().showDocker(dockerIds::properties, true);
    program.settle();
    auto* tree = program.frame()
                     .dockerWindow(dockerIds::objectManager)
                     ->GetDlgItem<CRowsCtrl>(dialogs::ObjectManager::tree);
    tree->Expand(document.version().data().activeLayer);
  }
  const document::Selection all(drawing.ids);
  document::Selection others = all;
  others.remove(drawing.ids.front());
  bool isAll = true;
  for (auto _ : state) {
    isAll = !isAll;
    document.TreeMgr()->restore(isAll ? all : others);
    program.settle();
  }
}
BENCHMARK(dockers_selection_10k)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

/// From a new selection of 10,000 objects to the words about it.
void status_text(benchmark::State& state) {
  Selected drawing;
  WVGDoc& document = drawing.program.document();
  const WNodeHandle last = document.handle(drawing.ids.back());
  for (auto _ : state) {
    document.TreeMgr()->UnSelectNode(last);
    document.TreeMgr()->SelectNode(last);
    benchmark::DoNotOptimize(describeSelection(document));
  }
}
BENCHMARK(status_text)->Unit(benchmark::kMicrosecond);

}  // namespace
