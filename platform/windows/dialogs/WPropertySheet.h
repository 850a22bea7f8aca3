// The program's usual sheet, which may leave out some of its buttons, and its usual page.
#pragma once

#include <functional>

#include "windows/dialogs/WTrackingDlg.h"

class WPropertySheet : public WTrackingPropSheet {
 public:
  using WTrackingPropSheet::WTrackingPropSheet;

  enum Button { okButton = 1, cancelButton = 2, helpButton = 4, applyButton = 8 };
  /// The buttons that are there, added up. Set it before the sheet opens.
  int buttons = okButton | cancelButton | helpButton | applyButton;

 protected:
  bool OnInitDialog() override;
};

class WPropertyPage : public CPropertyPage {
 public:
  using CPropertyPage::CPropertyPage;

  /// Lets another library fill and drive the page: it sees every message first, and
  /// WM_INITDIALOG after the page. An answer of 0 leaves the message to the page.
  using Hook = std::function<LRESULT(CWnd* page, UINT message, WPARAM, LPARAM)>;
  Hook hook;

  void SetModified(bool on = true) override;
  bool IsModified() const { return modified_; }

  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

 private:
  bool modified_ = false;
};

/// Asks the hook for its value; it writes it into the record.
constexpr MessageWith<int> queryHookValue{0x5400};
