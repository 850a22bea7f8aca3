// Somebody who answers the program's dialogs, one after the other, as the test has told him:
//
//   User user(program.frame());
//   user.answers("Save the changes", IDYES).choosesFile(path);
//   program.command(cmd::closeDrawing);
//
// A dialog that he does not expect fails the test, and so does one that never comes.
#pragma once

#include <gmock/gmock.h>

#include <deque>
#include <functional>

#include "harness/BusyDialog.h"
#include "windows/Keys.h"
#include "windows/native/TestInput.h"

class User : public CWnd {
 public:
  explicit User(CWnd& parent) {
    Create(&parent, {}, 0, WS_CHILD);
    SetTimer(1, 1);
  }
  ~User() override { EXPECT_EQ(steps_.size(), 0u) << "dialogs that never came"; }

  /// The step has to end the dialog.
  User& does(std::function<void()> step) {
    steps_.push_back(std::move(step));
    return *this;
  }
  User& answers(const std::string& partOfText, int button) {
    return does([=] {
      EXPECT_THAT(test_input::openMessage().value_or(""), testing::HasSubstr(partOfText));
      EXPECT_TRUE(test_input::isMessageWhole()) << partOfText;
      test_input::answerMessage(button);
    });
  }
  User& choosesFile(const std::string& path) {
    return does([=] { test_input::chooseFile(path); });
  }
  User& cancels() {
    return does([] { test_input::keyInDialog(VK_ESCAPE); });
  }
  User& inDialog(std::function<void(CDialog&)> step) {
    return does([=] {
      auto* dialog = dynamic_cast<CDialog*>(test_input::openDialog());
      ASSERT_TRUE(dialog) << test_input::openMessage().value_or("");
      step(*dialog);
    });
  }

  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message == WM_TIMER) look();
    return CWnd::WindowProc(message, wParam, lParam);
  }

 private:
  void look() {
    CWnd* const open = test_input::openDialog();
    if (!open && !test_input::openMessage()) return;
    if (isBusyDialogOpen()) return;
    if (steps_.empty()) {
      ADD_FAILURE() << "unexpected dialog: "
                    << (open ? open->GetWindowText() : *test_input::openMessage());
      test_input::keyInDialog(VK_ESCAPE);
      return;
    }
    const auto step = std::move(steps_.front());
    steps_.pop_front();
    step();
  }

  std::deque<std::function<void()>> steps_;
};

/// Answers what opens above a dialog.
class UserAbove : public User {
 public:
  explicit UserAbove(CDialog& dialog) : User(dialog), dialog_(dialog) {}
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message == WM_TIMER && test_input::openDialog() == &dialog_) return 0;
    return User::WindowProc(message, wParam, lParam);
  }

 private:
  CDialog& dialog_;
};
