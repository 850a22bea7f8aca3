// A dialog in which plug-ins take part.
#pragma once

#include "windows/WWndPlugInClient.h"
#include "windows/dialogs/CDialog.h"

class WDialog : public CDialog, public WWndPlugInClient {
 public:
  using CDialog::CDialog;

  /// What stands in the title; the program's name where the dialog has none of its own.
  std::string GetTemplateCaption() const;

  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    return runPlugIns(*this, {GetSafeHwnd(), message, wParam, lParam},
                      [&] { return CDialog::WindowProc(message, wParam, lParam); });
  }
};
