/*
 * Runs dialogs whose behaviour is a function instead of a class, and reads or switches single
 * controls by their number. The functions that change a control do nothing when the dialog has
 * none of that number.
 */
#include "module/controls/DialogItems.h"

#include "windows/controls/CButton.h"
#include "windows/dialogs/WTrackingDlg.h"

namespace {

class ProcedureDialog : public WTrackingDlg {
 public:
  ProcedureDialog(CWnd* parent, DialogProcedure procedure, int templateId)
      : WTrackingDlg(templateId, parent), procedure_(std::move(procedure)) {}

  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    // The test is whether there is an answer, not its value: 0 also ends the handling here, which
    // lets a procedure keep OK from closing the dialog.
    if (const auto answer = procedure_(*this, {GetSafeHwnd(), message, wParam, lParam})) {
      return *answer;
    }
    return WTrackingDlg::WindowProc(message, wParam, lParam);
  }

 private:
  DialogProcedure procedure_;
};

}  // namespace

int RunModalDialogBox(CWnd* parent, DialogProcedure procedure, int templateId) {
  return ProcedureDialog(parent, std::move(procedure), templateId).DoModal();
}

bool isPressed(int button, const MSG& message) {
  return message.message == WM_COMMAND && int(message.wParam.low()) == button &&
         message.wParam.high() == BN_CLICKED;
}

int GetDlgCheckState(const CDialog& dialog, int control) {
  const CWnd* const item = dialog.GetDlgItem(control);
  return item && !item->IsWindowEnabled() ? BST_INDETERMINATE : dialog.IsDlgButtonChecked(control);
}

void SetDlgCheckboxThreeState(CDialog& dialog, int control, bool on) {
  if (auto* box = dialog.GetDlgItem<CButton>(control)) box->SetThreeState(on);
}

void EnableDlgItemKeepFocus(CDialog& dialog, int control, bool on, int focusTo) {
  CWnd* const item = dialog.GetDlgItem(control);
  if (!item || item->IsWindowEnabled() == on) return;
  CWnd* const next = focusTo < 0 ? nullptr : dialog.GetDlgItem(focusTo);
  // The focus must move before the control is disabled, because a disabled window that holds it
  // gets no keys.
  if (!on && next && item->HasFocus()) next->SetFocus();
  dialog.enableItem(control, on);
}
