// How long the user waits for the options.
#include <benchmark/benchmark.h>

#include "harness/RunningProgram.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "windows/native/TestDialogs.h"

namespace {

/// Ends the options as soon as they are painted.
struct Watcher : CWnd {
  explicit Watcher(CWnd& parent) {
    Create(&parent, {}, 0, WS_CHILD);
    SetTimer(1, 1);
  }
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    CWnd* const sheet = message == WM_TIMER ? test_input::openDialog() : nullptr;
    if (sheet) {
      sheet->UpdateWindow();
      sheet->SendMessage(WM_COMMAND, IDCANCEL);
    }
    return CWnd::WindowProc(message, wParam, lParam);
  }
};

/// From the command until the page of last time is painted, and away again.
void options_open(benchmark::State& state) {
  RunningProgram program;
  Watcher watcher(program.frame());
  for (auto _ : state) program.command(cmd::options);
}
BENCHMARK(options_open)->Unit(benchmark::kMillisecond);

}  // namespace
