// How long an idle turn takes that brings all visible buttons, boxes and panels up to date.
#include <benchmark/benchmark.h>

#include "framework/Look.h"
#include "framework/WCmnUI_MDIFrameWnd.h"
#include "windows/CWinApp.h"
#include "windows/MessageLoop.h"

namespace {

using framework::NumberField;

constexpr UINT firstCommand = 32000, lastCommand = 42500;

struct Frame : WCmnUI_MDIFrameWnd {
  int turn = 0;
  /// Whether the states are others at each turn, as when the selection changes.
  bool isLively = false;

  Frame() {
    for (const UINT command : {35587u, 35589u, 35595u, 36910u}) {
      const NumberField field{{"X", ""},
                              84,
                              [] {
                                return NumberFormat{.unit = Unit::millimetre,
                                                    .text = {.decimals = 2, .padded = true}};
                              },
                              [this] { return std::optional(isLively ? turn * 100.0 : 100.0); },
                              [](double) {}};
      registerFields(command, {field, field});
    }
    choosePropertyBar = [] { return framework::PropertyBar{"Curve", {"Curve", "rectangle"}}; };
  }

  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<Frame>(WCmnUI_MDIFrameWnd::GetMessageMap())
                                .updates(firstCommand, lastCommand, [](Frame& self, CCmdUI& ui) {
                                  ui.Enable(!self.isLively || (ui.m_nID + self.turn) % 2);
                                });
    return map;
  }
};

void measure(benchmark::State& state, bool isLively) {
  AfxWinInit("benchmark", {});
  {
    CWinApp app;
    framework::applyLook();
    auto* frame = new Frame;
    app.m_pMainWnd = frame;
    frame->LoadFrame(1, WS_OVERLAPPEDWINDOW, nullptr);
    frame->MoveWindow({0, 0, 1600, 1000});
    frame->ShowWindow(SW_SHOW);
    while (app.TakeTurn() == CWinApp::Turn::busy) {
    }
    frame->isLively = isLively;
    for (auto _ : state) {
      ++frame->turn;
      frame->OnIdleUpdateCmdUI();
    }
    AfxWinTerm();
  }
}

void command_states(benchmark::State& state) {
  measure(state, false);
}
void command_states_changing(benchmark::State& state) {
  measure(state, true);
}

BENCHMARK(command_states)->Unit(benchmark::kMicrosecond);
BENCHMARK(command_states_changing)->Unit(benchmark::kMicrosecond);

}  // namespace
