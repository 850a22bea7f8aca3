/*
 * Fills the controls of a page from the preferences and writes them back on OK, reaching each
 * preference through the pair of member pointers in its row. Nothing is stored before OK, and
 * drawings are redrawn only after all values are set.
 */
#include "module/frame/PreferencePage.h"

#include <cmath>

#include "module/app/WVGApp.h"
#include "windows/CDocument.h"

PreferencePage::PreferencePage(int templateId, std::vector<Switch> switches,
                               std::vector<Number> numbers)
    : CPropertyPage(templateId), switches_(std::move(switches)), numbers_(std::move(numbers)) {}

bool PreferencePage::OnInitDialog() {
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  for (const Switch& each : switches_) CheckDlgButton(each.control, (preferences.*each.get)());
  for (const Number& each : numbers_) {
    // Scaled numbers may have a fraction: with scale 10, a preference of 25 shows as 2.5.
    const Unit unit = each.scale == 1 ? Unit::integer : Unit::plain;
    GetDlgItem<WNumbox>(each.control)
        ->Initialize({.range = each.range, .unit = unit}, (preferences.*each.get)() / each.scale);
  }
  return CPropertyPage::OnInitDialog();
}

void PreferencePage::OnOK() {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  for (const Switch& each : switches_) {
    (preferences.*each.set)(IsDlgButtonChecked(each.control));
  }
  for (const Number& each : numbers_) {
    // Rounded, since a product can fall just short: 0.29 * 100 is 28.999… in a double and would be
    // cut to 28.
    const double value = GetDlgItem<WNumbox>(each.control)->GetValue();
    (preferences.*each.set)(int(std::lround(value * each.scale)));
  }
  for (CDocument* drawing : g_pVGApp->documents()) drawing->UpdateAllViews(nullptr);
  CPropertyPage::OnOK();
}
