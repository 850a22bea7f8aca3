// Answers the question that the program is about to ask.
#pragma once

#include "harness/BusyDialog.h"
#include "windows/Keys.h"
#include "windows/native/TestInput.h"

/// A window that presses a key, Enter to begin with, in the dialog or message box which is open
/// when messages come next.
struct Answering : CWnd {
  static constexpr UINT pressKey = 0x5001;

  explicit Answering(CWnd& parent, int key = VK_RETURN) : key_(key) {
    Create(&parent, {0, 0, 1, 1});
    PostMessage(pressKey);
  }
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message == pressKey || message == WM_TIMER) answer();
    return CWnd::WindowProc(message, wParam, lParam);
  }
  /// False when no dialog was open.
  bool hasAnswered() const { return hasAnswered_; }

 private:
  void answer() {
    KillTimer(1);
    if (isBusyDialogOpen()) return SetTimer(1, 10);
    hasAnswered_ = test_input::keyInDialog(key_);
  }

  int key_;
  bool hasAnswered_ = false;
};
