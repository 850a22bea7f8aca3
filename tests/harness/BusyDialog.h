// The dialog of work that takes long: on a slow machine it comes in every test, and goes by itself.
// Whoever answers dialogs leaves it alone, for it only offers to stop.
#pragma once

#include "names/dialogs/Busy.h"
#include "windows/dialogs/CDialog.h"
#include "windows/Keys.h"
#include "windows/native/TestDialogs.h"
#include "windows/native/TestInput.h"

inline bool isBusyDialogOpen() {
  const auto* const dialog = dynamic_cast<CDialog*>(test_input::openDialog());
  return dialog && dialog->templateId() == dialogs::busy;
}

/// Somebody who has no time: he stops all work that lets him, and wants to know nothing.
class InAHurry : public CWnd {
 public:
  explicit InAHurry(CWnd& parent) {
    Create(&parent, {0, 0, 1, 1});
    SetTimer(1, 10);
  }
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message == WM_TIMER && test_input::openDialog()) test_input::keyInDialog(VK_ESCAPE);
    return CWnd::WindowProc(message, wParam, lParam);
  }
};
