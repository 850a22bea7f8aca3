// How long the user waits for a folder.
#include <benchmark/benchmark.h>

#include <fstream>

#include "harness/RunningProgram.h"
#include "module/scrapbook/FolderView.h"
#include "module/scrapbook/ScrapbookPages.h"
#include "names/dialogs/FolderView.h"

namespace {

namespace fs = std::filesystem;
namespace ui = dialogs::FolderView;
using scrapbook::FolderView;

FolderView& openView(RunningProgram& program) {
  auto* const view = dynamic_cast<FolderView*>(scrapbook::showPage(scrapbook::Page::browse));
  program.settle();
  return *view;
}

fs::path fill(const RunningProgram& program, int files) {
  const fs::path folder = program.home() / "pictures";
  fs::create_directories(folder);
  for (int i = 0; i < files; ++i) {
    std::ofstream(folder / ("Part " + std::to_string(i) + ".svg"))
        << "<svg xmlns='http://www.w3.org/2000/svg' width='40' height='30'>"
           "<rect x='"
        << i % 20 << "' width='20' height='30' fill='#0b7285'/></svg>";
  }
  return folder;
}

/// From the address of a folder with 10,000 files until all are in the list and one is clicked.
void folder_10k(benchmark::State& state) {
  constexpr int files = 10'000;
  RunningProgram program;
  FolderView& view = openView(program);
  const fs::path folder = fill(program, files);
  auto& icons = *view.GetDlgItem<CIconsCtrl>(ui::icons);
  for (auto _ : state) {
    view.Navigate(folders::open(folder.string()));
    while (view.count() < files) program.settle();
    icons.UpdateWindow();
    test_input::click(icons, {40, 40});
    state.PauseTiming();
    if (view.chosen().items.size() != 1) state.SkipWithError("The click has missed its file.");
    view.Navigate(folders::open(""));
    while (view.isReading()) program.settle();
    program.settle();
    state.ResumeTiming();
  }
}
BENCHMARK(folder_10k)->Unit(benchmark::kMillisecond);

/// From the first look at a folder until all thumbnails in sight are painted. They were made at
/// another time, and come from the disc.
void thumbnails_cached(benchmark::State& state) {
  RunningProgram program;
  FolderView& view = openView(program);
  const fs::path folder = fill(program, 200);
  const folders::FolderPtr opened = folders::open(folder.string());
  std::vector<folders::Item> items;
  Progress progress;
  (void)opened->list([&](std::vector<folders::Item> some) { items = std::move(some); }, progress);
  // As many as a list shows that is spread over the screen.
  constexpr std::size_t screenful = 60;
  items.resize(screenful);
  const auto lookAtAll = [&](scrapbook::Thumbnails& thumbnails) {
    std::size_t there = 0;
    while (there < items.size()) {
      there = 0;
      for (const folders::Item& item : items) there += bool(thumbnails.of(opened, item));
      if (there < items.size() && !thumbnails.collect()) std::this_thread::yield();
    }
  };
  {
    scrapbook::Thumbnails first(view.GetSafeHwnd(), WM_USER + 0x70);
    lookAtAll(first);
  }
  for (auto _ : state) {
    scrapbook::Thumbnails thumbnails(view.GetSafeHwnd(), WM_USER + 0x70);
    lookAtAll(thumbnails);
  }
}
BENCHMARK(thumbnails_cached)->Unit(benchmark::kMillisecond);

/// The same for files that nobody has looked at yet.
void thumbnails_new(benchmark::State& state) {
  RunningProgram program;
  FolderView& view = openView(program);
  const fs::path folder = fill(program, 100);
  const folders::FolderPtr opened = folders::open(folder.string());
  int round = 0;
  for (auto _ : state) {
    state.PauseTiming();
    std::vector<folders::Item> items;
    Progress progress;
    (void)opened->list([&](std::vector<folders::Item> some) { items = std::move(some); }, progress);
    for (folders::Item& item : items) *item.changed += std::chrono::seconds(round + 1);
    ++round;
    state.ResumeTiming();
    scrapbook::Thumbnails thumbnails(view.GetSafeHwnd(), WM_USER + 0x70);
    for (std::size_t there = 0; there < items.size();) {
      there = 0;
      for (const folders::Item& item : items) there += bool(thumbnails.of(opened, item));
      if (there < items.size() && !thumbnails.collect()) std::this_thread::yield();
    }
  }
}
BENCHMARK(thumbnails_new)->Unit(benchmark::kMillisecond);

}  // namespace
