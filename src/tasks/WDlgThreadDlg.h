// All background tasks: what they do, for which drawing and how far they are. The user can pause,
// slow down and stop them. The window stays open beside the drawing.
#pragma once

#include "module/docview/tasks/WDocThreadInfo.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/dialogs/WProdDialog.h"

/// Opens the list, or brings it to the front.
CDialog& ShowDocThreadDialog(CWnd& parent);

class WDlgThreadDlg : public WProdDialog {
 public:
  WDlgThreadDlg();

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;

 private:
  class Rows;
  using Steer = void (WDocThreadInfo::*)();

  CRowsCtrl& list();
  std::shared_ptr<WDocThreadInfo> chosen();
  void refresh();
  void updateButtons();
  template <Steer steer>
  void OnSteer() {
    if (const auto task = chosen()) ((*task).*steer)();
    refresh();
  }
  void OnPause();

  std::shared_ptr<Rows> rows_;
};
