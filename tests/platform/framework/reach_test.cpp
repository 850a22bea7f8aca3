// Whatever menus and bars show can be started by the mouse alone, and by the keyboard alone.

#include <gmock/gmock.h>

#include "base/Files.h"
#include "framework/WCmnUI_MDIFrameWnd.h"
#include "framework/native/TestBars.h"
#include "names/commands.h"
#include "windows/CWinApp.h"
#include "windows/MessageLoop.h"

namespace {

using test_input::BarUser;

/// Everything is enabled in it, and nothing happens.
struct Listening : WCmnUI_MDIFrameWnd {
  Listening() {
    // Reads shownBar at each call, so a test changes the property bar by assigning a name.
    choosePropertyBar = [this] { return framework::PropertyBar{shownBar, {shownBar, ""}}; };
  }
  bool OnCmdMsg(UINT id, int code, CCmdUI* ui, CommandHandlerInfo* info) override {
    // With info set, the caller only asks who would handle the command, so that does not count as
    // a start.
    if (code == CN_COMMAND && !info) last = id;
    if (ui) ui->Enable();
    // Commands end here as handled, except the one that moves the focus between bars and panels.
    // The keyboard needs that one to work, so the frame gets it.
    return id != cmd::nextBarOrPanel || WCmnUI_MDIFrameWnd::OnCmdMsg(id, code, ui, info);
  }

  std::string shownBar;
  UINT last = 0;
};

struct Reach : testing::TestWithParam<BarUser::Means> {
  void SetUp() override {
    setenv("XDG_CONFIG_HOME", settings->path().c_str(), 1);
    setenv("XDG_DATA_HOME", settings->path().c_str(), 1);
    ASSERT_TRUE(AfxWinInit("test", {}));
    app.m_pMainWnd = frame = new Listening;
    ASSERT_TRUE(frame->LoadFrame(1, WS_OVERLAPPEDWINDOW, nullptr));
    frame->MoveWindow({0, 0, 800, 760});
    frame->ShowWindow(SW_SHOW);
    settle();
  }
  void TearDown() override { AfxWinTerm(); }

  void settle() {
    PostMessage({}, WM_USER);
    while (app.TakeTurn() == CWinApp::Turn::busy) {
    }
  }

  /// Answers how many there are.
  int expectAllStartOn(const std::string& bar) {
    settle();
    BarUser user(*frame, [this] { settle(); });
    int count = 0;
    for (const test_input::ShownItem& item : user.items()) {
      if (item.bar != bar) continue;
      ++count;
      // Each item starts from the same place, with the focus in the drawing, so that the one
      // before cannot help or hinder it.
      frame->SetActiveWindow();
      frame->focusDrawing();
      settle();
      // Cleared so that the command of an earlier item cannot pass for this one.
      frame->last = 0;
      EXPECT_EQ(user.use(item, GetParam()), BarUser::Use::done) << bar << ' ' << item.command;
      EXPECT_EQ(frame->last, item.command) << bar << ' ' << frame->shownBar;
    }
    // The callers compare this with a minimum, since a loop that found no items would pass without
    // checking anything.
    return count;
  }

  Outcome<TemporaryFile> settings = TemporaryFile::createFolder();
  CWinApp app;
  Listening* frame = nullptr;
};

}  // namespace

TEST_P(Reach, InMenus) {
  EXPECT_GT(expectAllStartOn(""), 400);
}

TEST_P(Reach, OnBars) {
  frame->MoveWindow({0, 0, 500, 760});  // too narrow for the longer ones
  EXPECT_GT(expectAllStartOn("Toolbox"), 40);
  for (std::size_t i = 0; i < frame->toolbars().size(); ++i) {
    if (!frame->toolbars()[i].isVisible) frame->toggleToolbar(i);
    EXPECT_GT(expectAllStartOn(frame->toolbars()[i].name), 0);
    // Hides the toolbar after its turn, which leaves its room to the next.
    frame->toggleToolbar(i);
  }
  int properties = 0;
  for (const framework::Item& bar : frame->workspace().propertyBars) {
    // The settle() at the start of expectAllStartOn gives the frame time to change to this bar.
    frame->shownBar = bar.name;
    properties += expectAllStartOn("Properties");
  }
  EXPECT_GT(properties, 100);
}

// Runs both tests once per means, with names such as By/Reach.InMenus/Mouse.
INSTANTIATE_TEST_SUITE_P(By, Reach,
                         testing::Values(BarUser::Means::mouse, BarUser::Means::keyboard),
                         [](const auto& info) {
                           return info.param == BarUser::Means::mouse ? "Mouse" : "Keyboard";
                         });
