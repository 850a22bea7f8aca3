/*
 * Shows the range and the step of a number format as texts, and lets the user enter a value in a
 * box of that format. OnOK leaves the result in `value` for the caller.
 */
#include "windows/controls/WNumboxPropDlg.h"

#include <cmath>

#include "base/Strings.h"
#include "names/dialogs/NumberProperties.h"
#include "names/texts/dialogs.h"

using enum dialogs::NumberProperties::Control;

WNumboxPropDlg::WNumboxPropDlg(NumberFormat format, double increment, std::optional<double> value,
                               std::string name)
    : WTrackingDlg(dialogs::numberProperties),
      value(value),
      format_(std::move(format)),
      increment_(increment),
      name_(std::move(name)) {}

std::string WNumboxPropDlg::textOf(double number) const {
  if (!std::isfinite(number)) return loadString(texts::numbersNoLimit);
  // Scaled as in the box: with a scale of 100, 0.5 is written as 50.
  return units::format(number * format_.scale, format_.unit, format_.text, format_.resolution);
}

bool WNumboxPropDlg::OnInitDialog() {
  if (!name_.empty()) SetWindowText(name_);
  SetDlgItemText(lowest, textOf(format_.range.lowest));
  SetDlgItemText(highest, textOf(format_.range.highest));
  SetDlgItemText(step, textOf(increment_));
  GetDlgItem<WNumbox>(number)->Initialize(format_, value.value_or(0));
  // After Initialize, because setting a value ends the ambiguous state.
  if (!value) GetDlgItem<WNumbox>(number)->SetAmbiguous();
  return WTrackingDlg::OnInitDialog();
}

void WNumboxPropDlg::OnOK() {
  WNumbox& box = *GetDlgItem<WNumbox>(number);
  // Read before IsAmbiguous, since taking typed text can end that state.
  const double entered = box.GetValue();
  if (!box.IsAmbiguous()) value = entered;
  WTrackingDlg::OnOK();
}
