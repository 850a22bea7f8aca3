// How quickly the tree of a drawing and the table of its data show many objects.
#include <benchmark/benchmark.h>

#include "document/DocumentData.h"
#include "document/operations/Layers.h"
#include "document/operations/ObjectData.h"
#include "harness/RunningProgram.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"
#include "names/commands.h"
#include "names/dialogs/ObjectManager.h"
#include "platform/document/Drawing.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/native/TestDialogs.h"

namespace {

constexpr std::int32_t step = 5 * unitsPerMillimetre;

std::vector<document::NodeId> drawCurves(RunningProgram& program, int count) {
  std::vector<document::Node> nodes;
  for (int i = 0; i < count; ++i)
    nodes.push_back(drawing::curve({i % 50 * step, i / 50 % 40 * step}));
  return drawing::add(program.document(), std::move(nodes));
}

struct Tree {
  Tree() {
    refresh();
    program.settle();
  }
  /// As when the program comes to rest.
  void refresh() {
    panel.SendMessage(WM_DOCKERSETTINGS);
    panel.SendMessage(WM_IDLEUPDATECMDUI);
  }

  RunningProgram program;
  std::vector<document::NodeId> objects = drawCurves(program, 100'000);
  CWnd& panel = *program.frame().dockerWindow(dockerIds::objectManager);
  CRowsCtrl& rows = *panel.GetDlgItem<CRowsCtrl>(dialogs::ObjectManager::tree);
  RowId layer = program.document().version().data().activeLayer;
};

/// From the click that opens their layer until its rows and the window are painted.
void objects_open_100k(benchmark::State& state) {
  Tree tree;
  for (auto _ : state) {
    state.PauseTiming();
    tree.rows.Expand(tree.layer, false);
    tree.program.settle();
    state.ResumeTiming();
    tree.rows.Expand(tree.layer);
    tree.program.settle();
  }
}
BENCHMARK(objects_open_100k)->Unit(benchmark::kMillisecond);

/// After one object was named anew, with all of them unfolded, until the window is painted.
void nameOneAnew(benchmark::State& state, const std::string& filter) {
  Tree tree;
  WVGDoc& document = tree.program.document();
  tree.panel.GetDlgItem(dialogs::ObjectManager::filter)->SetWindowText(filter);
  tree.refresh();
  tree.rows.Expand(tree.layer);
  tree.program.settle();
  int names = 0;
  for (auto _ : state) {
    state.PauseTiming();
    (void)LogLayerRename(document, document.handle(tree.objects.back()),
                         "Curve " + std::to_string(++names));
    state.ResumeTiming();
    tree.refresh();
    tree.program.settle();
  }
}
BENCHMARK_CAPTURE(nameOneAnew, , "")
    ->Name("objects_step_100k")
    ->Unit(benchmark::kMillisecond)
    ->Iterations(50);
BENCHMARK_CAPTURE(nameOneAnew, , "curve")
    ->Name("objects_filter_100k")
    ->Unit(benchmark::kMillisecond)
    ->Iterations(50);

/// Ends the table as soon as it is painted.
struct Watcher : CWnd {
  explicit Watcher(CWnd& parent) {
    Create(&parent, {}, 0, WS_CHILD);
    SetTimer(1, 1);
  }
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    CWnd* const table = message == WM_TIMER ? test_input::openDialog() : nullptr;
    if (table) {
      table->UpdateWindow();
      table->SendMessage(WM_COMMAND, IDCANCEL);
    }
    return CWnd::WindowProc(message, wParam, lParam);
  }
};

/// The table of 10,000 objects with their prices added up: from the command until it is painted.
void data_sheet_10k(benchmark::State& state) {
  RunningProgram program;
  WVGDoc& document = program.document();
  std::vector<document::DataCell> cells;
  const std::vector<document::NodeId> objects = drawCurves(program, 10'000);
  for (const document::NodeId id : objects) {
    cells.push_back({document.handle(id), "Price",
                     document::DataValue{document::DataValue::Kind::number, double(id)}});
  }
  if (!LogObjectDataPaste(document, std::move(cells))) state.SkipWithError("no data");
  document.TreeMgr()->restore(document::Selection(objects));
  program.settle();
  Watcher watcher(program.frame());
  for (auto _ : state) program.command(cmd::objectDataTable);
}
BENCHMARK(data_sheet_10k)->Unit(benchmark::kMillisecond);

}  // namespace
