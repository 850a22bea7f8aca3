/*
 * Carries single values between controls and members, in the direction that m_bSaveAndValidate
 * gives. Fail marks the whole exchange as failed, and the functions that follow then return
 * without touching their values. Members taken before the failure keep their new values.
 */
#include "windows/dialogs/CDataExchange.h"

#include <cmath>
#include <limits>

#include "base/Strings.h"
#include "base/Text.h"
#include "base/Units.h"
#include "names/texts/dialogs.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CDialog.h"

void CDataExchange::Fail(int control, const std::string& message) {
  failed_ = true;
  AfxMessageBox(message, MB_OK | MB_ICONEXCLAMATION);
  CWnd* const item = dialog_.GetDlgItem(control);
  if (!item) return;
  item->SetFocus();
  if (auto* edit = dynamic_cast<CEdit*>(item)) edit->SelectAll();
}

void DDX_Text(CDataExchange& dx, int control, std::string& value) {
  if (dx.hasFailed()) return;
  if (dx.m_bSaveAndValidate) {
    value = dx.dialog().GetDlgItemText(control);
  } else {
    dx.dialog().SetDlgItemText(control, value);
  }
}

void DDX_Text(CDataExchange& dx, int control, double& value) {
  if (dx.hasFailed()) return;
  // Needed both ways: it is what the field gets when showing, and what its text is compared with
  // when saving.
  const std::string shown = units::format(value, Unit::plain);
  if (!dx.m_bSaveAndValidate) return dx.dialog().SetDlgItemText(control, shown);
  const std::string text = dx.dialog().GetDlgItemText(control);
  // The field shows fewer decimals than the value may have: untouched, it must not lose them.
  if (text == shown) return;
  const Outcome<double> typed = units::parse(text, Unit::plain);
  if (typed) {
    value = *typed;
  } else {
    dx.Fail(control, typed.reason());
  }
}

void DDX_Text(CDataExchange& dx, int control, int& value) {
  // Goes through the version for double, which holds any int exactly. If that one fails, value is
  // left as it was.
  double number = value;
  DDX_Text(dx, control, number);
  if (dx.hasFailed() || !dx.m_bSaveAndValidate) return;
  constexpr double least = std::numeric_limits<int>::min(), most = std::numeric_limits<int>::max();
  // The range is tested before the cast, since converting a double that does not fit an int is
  // undefined. 2.5 is refused because its floor is 2.
  if (number < least || number > most || number != std::floor(number)) {
    dx.Fail(control, loadString(texts::dialogWholeNumber));
  } else {
    value = static_cast<int>(number);
  }
}

void DDX_Check(CDataExchange& dx, int control, int& value) {
  if (dx.hasFailed()) return;
  if (dx.m_bSaveAndValidate) {
    value = dx.dialog().IsDlgButtonChecked(control);
  } else {
    dx.dialog().CheckDlgButton(control, value);
  }
}

void DDX_CBString(CDataExchange& dx, int control, std::string& value) {
  auto* box = dx.dialog().GetDlgItem<CComboBox>(control);
  if (!box || dx.hasFailed()) return;
  if (dx.m_bSaveAndValidate) {
    value = box->GetWindowText();
  } else if (const int found = box->FindStringExact(value); found >= 0) {
    box->SetCurSel(found);
  } else {
    box->SetWindowText(value);
  }
}

void DDX_SpinCtrl(CDataExchange& dx, int control, double& value) {
  auto* box = dx.dialog().GetDlgItem<WNumbox>(control);
  if (!box || dx.hasFailed()) return;
  if (dx.m_bSaveAndValidate) {
    value = box->GetValue();
  } else {
    box->SetValue(value);
  }
}

// Showing sets the limit on the control, saving tests the member. The call therefore belongs after
// the DDX call for the same value, or it would test the old text. The length counts UTF-16 units,
// so a character outside the basic plane, such as an emoji, counts as two.
void DDV_MaxChars(CDataExchange& dx, int control, const std::string& value, int most) {
  if (!dx.m_bSaveAndValidate) {
    if (auto* edit = dx.dialog().GetDlgItem<CEdit>(control)) edit->LimitText(most);
    if (auto* box = dx.dialog().GetDlgItem<CComboBox>(control)) box->LimitText(most);
  } else if (!dx.hasFailed() && toUtf16(value).size() > std::size_t(most)) {
    dx.Fail(control, filled(loadString(texts::dialogTooLong), {std::to_string(most)}));
  }
}
