/*
 * Moves values between the active drawing's preferences and the controls of a page, driven by two
 * tables of member function pointers. OnInitDialog reads through each getter, and OnOK writes
 * through each setter, so a derived page only has to pass its tables.
 */
#include "module/options/DrawingPreferencePage.h"

#include "module/docview/WVGDoc.h"

DrawingPreferencePage::DrawingPreferencePage(int templateId, std::vector<Switch> switches,
                                             std::vector<Number> numbers)
    : CPropertyPage(templateId), switches_(std::move(switches)), numbers_(std::move(numbers)) {}

bool DrawingPreferencePage::OnInitDialog() {
  const WPrefsDoc& preferences = GetActiveVGDoc()->version().preferences();
  for (const Switch& each : switches_) {
    const bool isOn = (preferences.*each.get)();
    CheckDlgButton(each.control, isOn);
    if (each.opposite != 0) CheckDlgButton(each.opposite, !isOn);
  }
  for (const Number& each : numbers_) {
    GetDlgItem<WNumbox>(each.control)
        ->Initialize({.range = each.range, .unit = Unit::integer}, (preferences.*each.get)());
  }
  return CPropertyPage::OnInitDialog();
}

void DrawingPreferencePage::OnOK() {
  WPrefsDoc& preferences = *GetActiveVGDoc()->GetDocPrefs();
  // The opposite button is not read: a switch is off whenever its first control is not checked.
  for (const Switch& each : switches_) {
    (preferences.*each.set)(IsDlgButtonChecked(each.control));
  }
  // The box gives a floating-point value, so it is rounded to the nearest whole number, not cut
  // off.
  for (const Number& each : numbers_) {
    (preferences.*each.set)(int(std::lround(GetDlgItem<WNumbox>(each.control)->GetValue())));
  }
  CPropertyPage::OnOK();
}
