/*
 * Shows the sheet's buttons by the bits of `buttons`, where 5 stands for OK and Help, and leads a
 * page's messages through its hook.
 */
#include "windows/dialogs/WPropertySheet.h"

bool WPropertySheet::OnInitDialog() {
  const bool focusToFirst = WTrackingPropSheet::OnInitDialog();
  showItem(IDOK, buttons & okButton);
  showItem(IDCANCEL, buttons & cancelButton);
  showItem(IDHELP, buttons & helpButton);
  showItem(ID_APPLY_NOW, buttons & applyButton);
  return focusToFirst;
}

void WPropertyPage::SetModified(bool on) {
  modified_ = on;
  CPropertyPage::SetModified(on);
}

LRESULT WPropertyPage::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
  if (!hook) return CPropertyPage::WindowProc(message, wParam, lParam);
  if (message == WM_INITDIALOG) {
    CPropertyPage::WindowProc(message, wParam, lParam);
    return hook(this, message, wParam, lParam);
  }
  const LRESULT answer = hook(this, message, wParam, lParam);
  // The hook cannot give 0 as a final answer, as 0 hands the message to the page.
  return answer != 0 ? answer : CPropertyPage::WindowProc(message, wParam, lParam);
}
