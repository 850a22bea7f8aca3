// The main window and its loop: failures, macros, the end of the session.
#include <gmock/gmock.h>

#include "harness/Answering.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "src/states/Hand.h"

namespace {

void drawRectangle(RunningProgram& program) {
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  Hand(program).drag({0, 0}, {400'000, 300'000});
}

/// A macro that shows a form for some turns.
struct Macro : IMacroRuntime {
  bool MayContinue(bool isMainLoop) override { return isMainLoop || --turns > 0; }
  bool DoIdle(Idle) override { return turns > 0; }
  void OnAboutToWait() override {}
  bool PreTranslateMessage(MSG& message) override {
    return turns > 0 && message.message == WM_COMMAND;
  }
  bool MayTerminate() override { return turns == 0; }

  int turns = 5;
};

struct Failing : CWnd {
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message == WM_COMMAND || message == WM_TIMER) throw std::bad_alloc();
    return CWnd::WindowProc(message, wParam, lParam);
  }
};

}  // namespace

TEST(MainLoop, AQuitWaitsForTheMacroThatRuns) {
  RunningProgram program;
  Macro macro;
  program.app().setMacroRuntime(&macro);
  program.frame().PostMessage(WM_COMMAND, cmd::newDrawing);
  program.frame().PostMessage(WM_CLOSE);
  EXPECT_EQ(program.app().RunMessageLoop(false), WPelitrexApp::LoopEnd::stopped);
  EXPECT_EQ(program.app().GetOpenDocumentCount(), 1);
  EXPECT_EQ(program.runUntilClosed(), 0);
}

TEST(MainLoop, AFailureIsToldOnlyWhenTheUserHasAskedForSomething) {
  RunningProgram program;
  Failing failing;
  failing.Create(&program.frame(), {0, 0, 1, 1});
  for (const UINT message : {WM_COMMAND, WM_TIMER}) {
    failing.PostMessage(message);
    const Answering answering(program.frame());
    program.settle();
    EXPECT_EQ(answering.hasAnswered(), message == WM_COMMAND);
  }
}

TEST(MainWindow, KeepsUnsavedWorkWhenTheSessionEnds) {
  RunningProgram program;
  drawRectangle(program);
  {
    const Answering cancelling(program.frame(), VK_ESCAPE);
    EXPECT_FALSE(program.frame().SendMessage(WM_QUERYENDSESSION).number());
  }
  program.frame().SendMessage(WM_ENDSESSION);
  EXPECT_TRUE(std::filesystem::is_regular_file(program.document().backup().file()));
}

TEST(MainWindow, ShowsOneDrawingInTwoWindows) {
  RunningProgram program;
  WVGView& first = program.view();
  ASSERT_TRUE(program.command(cmd::newWindow));
  program.settle();
  ASSERT_NE(&program.view(), &first);
  EXPECT_EQ(program.view().GetParentFrame()->GetWindowText(), "Drawing 1:2");
  drawRectangle(program);
  // The drawing stays in the other window, so nobody is asked.
  ASSERT_TRUE(program.command(SC_CLOSE));
  program.settle();
  EXPECT_EQ(&program.view(), &first);
  EXPECT_EQ(first.GetParentFrame()->GetWindowText(), "Drawing 1*");
  EXPECT_EQ(Hand(program).objects().size(), 1u);
}
