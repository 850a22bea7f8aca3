#include <gtest/gtest.h>

#include "framework/WCmnUI_MDIFrameWnd.h"
#include "windows/CWinApp.h"
#include "windows/MessageLoop.h"
#include "windows/native/TestInput.h"

namespace {

constexpr UINT commandNew = 32854;
constexpr UINT commandSave = 57603;

struct Frame : WCmnUI_MDIFrameWnd {
  int made = 0;
  int saved = 0;
  int asked = 0;
  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<Frame>(WCmnUI_MDIFrameWnd::GetMessageMap())
                                .command(commandNew, [](Frame& self) { ++self.made; })
                                .command(commandSave, [](Frame& self) { ++self.saved; })
                                .update(commandSave, [](Frame& self, CCmdUI& ui) {
                                  ++self.asked;
                                  ui.Enable(false);
                                });
    return map;
  }
};

class FrameTest : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_TRUE(AfxWinInit("test", {}));
    app.m_pMainWnd = frame = new Frame;
    ASSERT_TRUE(frame->LoadFrame(1, WS_OVERLAPPEDWINDOW, nullptr));
    frame->MoveWindow({0, 0, 800, 600});
    frame->ShowWindow(SW_SHOW);
    settle();
  }
  void TearDown() override { AfxWinTerm(); }
  void settle() {
    PostMessage({}, WM_USER);
    while (app.TakeTurn() == CWinApp::Turn::busy) {
    }
  }

  CWinApp app;
  Frame* frame = nullptr;
};

}  // namespace

TEST_F(FrameTest, ToolbarButtonsAndKeysStartWhatIsEnabled) {
  const PixelPoint newButton{16, 40}, saveButton{72, 40};
  test_input::click(*frame, newButton);
  test_input::key(*frame, 'N', {.control = true});
  settle();
  EXPECT_EQ(frame->made, 2);

  EXPECT_GT(frame->asked, 0);
  test_input::click(*frame, saveButton);
  test_input::key(*frame, 'S', {.control = true});
  settle();
  EXPECT_EQ(frame->saved, 0);
}
