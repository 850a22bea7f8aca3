// For tests of dialogs: they run a script in the dialog once it is open, as a user would come to
// it, and answer message boxes.
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "TestData.h"
#include "base/Strings.h"
#include "windows/CWinApp.h"
#include "windows/MessageLoop.h"
#include "windows/native/TestInput.h"

/// Runs in whatever loop is then the innermost one, such as that of a menu.
constexpr MessageWith<std::function<void()>> later{0x5001};

/// A dialog, sheet or page that calls `script` when it is open.
template <class Dialog>
struct Scripted : Dialog {
  using Dialog::Dialog;
  std::function<void()> script;

  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (auto* run = wParam.record<std::function<void()>>(); run && message == later.number) {
      (*run)();
      return 1;
    }
    const LRESULT answer = Dialog::WindowProc(message, wParam, lParam);
    if (message == WM_INITDIALOG) PostMessage(this->GetSafeHwnd(), later, script);
    return answer;
  }
};

inline std::filesystem::path drawn(const char* name) {
  return std::filesystem::path(testData) / "dialogs" / name;
}

class OpenDialogs : public testing::Test {
 protected:
  struct App : CWinApp {
    std::vector<std::string> messages;
    std::vector<int> answers;
    bool hasHelp = false;
    bool HasHelp(int) const override { return hasHelp; }
    int DoMessageBox(const std::string& prompt, UINT, int, TickBox*) override {
      messages.push_back(prompt);
      if (answers.empty()) return IDOK;
      const int answer = answers.front();
      answers.erase(answers.begin());
      return answer;
    }
  };

  void SetUp() override {
    ASSERT_TRUE(AfxWinInit("test", {}));
    installStrings();
  }
  void TearDown() override { AfxWinTerm(); }

  void settle() {
    while (messageLoop::pump() == messageLoop::Pumped::messages) {
    }
    test_input::awaitFocus();
  }

  App app;
};
