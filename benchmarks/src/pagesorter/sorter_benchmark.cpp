// How long the user waits for the page sorter.
#include <benchmark/benchmark.h>

#include "document/operations/Pages.h"
#include "harness/RunningProgram.h"
#include "module/display/WDesktopPageView.h"
#include "module/pagesorter/WPageImageMgr.h"
#include "names/commands.h"
#include "platform/document/Drawing.h"

namespace {

/// From the command until the thumbnails of 500 pages with 1,000 objects each can be clicked. They
/// are drawn after that, by threads.
void sorter_500(benchmark::State& state) {
  constexpr int pages = 500, objects = 1000;
  RunningProgram program;
  WVGDoc& document = program.document();
  (void)LogPageCreate(document, {.count = pages - 1, .page = 1, .goesThere = false});
  for (const document::Node* page : document.latest().pages()) {
    document.SetActivePage(document.handle(*page));
    std::vector<document::Node> nodes;
    for (int i = 0; i < objects; ++i) {
      nodes.push_back(drawing::curve({i % 40 * 60000 - 1200000, i / 40 * 60000 - 800000}, 50000));
    }
    drawing::add(document, std::move(nodes));
  }
  // The page sorter begins where the user is.
  document.GoToPage(0);
  program.settle();
  for (auto _ : state) {
    program.command(cmd::pageSorter);
    CWnd* const sorter = CWnd::WindowFromPoint(program.view().pageView()->ClientToScreen({5, 5}));
    sorter->UpdateWindow();
    test_input::click(*sorter, {PageGrid::margin + PageGrid::side / 2, PageGrid::side / 2});
    state.PauseTiming();
    if (dynamic_cast<WPageImageMgr*>(sorter)->GetSelectedPageNodes().size() != 1) {
      state.SkipWithError("The click has missed its page.");
    }
    program.command(cmd::pageSorter);
    program.settle();
    state.ResumeTiming();
  }
}
BENCHMARK(sorter_500)->Unit(benchmark::kMillisecond);

}  // namespace
