#include "module/guides/WPresetGuidesPage.h"

#include <cmath>

#include "module/docview/PresetGuidelines.h"
#include "module/docview/WVGDoc.h"
#include "tools/base/Creation.h"
#include "windows/controls/WNumbox.h"

namespace {

using enum dialogs::PresetGuidesPage::Control;

struct Switch {
  int control;
  bool (WPrefsDoc::*get)() const;
  bool (WPrefsDoc::*set)(const bool&);
};

constexpr Switch switches[] = {
    {inchMargin, &WPrefsDoc::GetOneInchMargin, &WPrefsDoc::SetOneInchMargin},
    {bleedArea, &WPrefsDoc::GetBleedAreaMargin, &WPrefsDoc::SetBleedAreaMargin},
    {pageBorder, &WPrefsDoc::GetPageBorderMargin, &WPrefsDoc::SetPageBorderMargin},
    {printableArea, &WPrefsDoc::GetPrintableAreaMargin, &WPrefsDoc::SetPrintableAreaMargin},
    {threeColumns, &WPrefsDoc::GetThreeColumnMargin, &WPrefsDoc::SetThreeColumnMargin},
    {basicGrid, &WPrefsDoc::GetBasicGridMargin, &WPrefsDoc::SetBasicGridMargin},
    {upperLeftGrid, &WPrefsDoc::GetUpperLeftGridMargin, &WPrefsDoc::SetUpperLeftGridMargin},
    {margins, &WPrefsDoc::GetUseMarginGuidelines, &WPrefsDoc::SetUseMarginGuidelines},
    {mirrored, &WPrefsDoc::GetMirrorMarginGuidelines, &WPrefsDoc::SetMirrorMarginGuidelines},
    {columns, &WPrefsDoc::GetUseColumnGuidelines, &WPrefsDoc::SetUseColumnGuidelines},
    {grid, &WPrefsDoc::GetUseGridGuidelines, &WPrefsDoc::SetUseGridGuidelines},
};
constexpr int lastLayout = upperLeftGrid;

struct Length {
  int control;
  Unit (WPrefsDoc::*unit)() const;
  double (WPrefsDoc::*get)() const;
  bool (WPrefsDoc::*set)(const double&);
};

constexpr Length lengths[] = {
    {topMargin, &WPrefsDoc::GetYRulerUnits, &WPrefsDoc::GetTopMargin, &WPrefsDoc::SetTopMargin},
    {bottomMargin, &WPrefsDoc::GetYRulerUnits, &WPrefsDoc::GetBottomMargin,
     &WPrefsDoc::SetBottomMargin},
    {leftMargin, &WPrefsDoc::GetXRulerUnits, &WPrefsDoc::GetLeftMargin, &WPrefsDoc::SetLeftMargin},
    {rightMargin, &WPrefsDoc::GetXRulerUnits, &WPrefsDoc::GetRightMargin,
     &WPrefsDoc::SetRightMargin},
    {columnGap, &WPrefsDoc::GetXRulerUnits, &WPrefsDoc::GetDistanceBetweenGuidelines,
     &WPrefsDoc::SetDistanceBetweenGuidelines},
};

constexpr double farthest = 114'300'000;

}  // namespace

WPresetGuidesPage::WPresetGuidesPage(WVGDoc& document)
    : CPropertyPage(dialogs::presetGuidesPage),
      document_(document),
      grid_(*this, {gridAcross, gridDown, byDistance, byFrequency}) {}

const MessageMap& WPresetGuidesPage::GetMessageMap() const {
  static const auto map = [this] {
    MessageMapOf<WPresetGuidesPage> map(CPropertyPage::GetMessageMap());
    for (const Switch& each : switches)
      map.command(UINT(each.control), &WPresetGuidesPage::OnSwitch);
    for (const int choice : {int(layouts), int(ownGuides)}) {
      map.command(UINT(choice), &WPresetGuidesPage::OnSwitch);
    }
    for (const Length& each : lengths) {
      map.control(NBN_CHANGE, UINT(each.control), &WPresetGuidesPage::OnChange);
    }
    for (const int box : {int(columnCount), int(gridAcross), int(gridDown)}) {
      map.control(NBN_CHANGE, UINT(box), &WPresetGuidesPage::OnChange);
    }
    map.command(byDistance, &WPresetGuidesPage::OnGridMode)
        .command(byFrequency, &WPresetGuidesPage::OnGridMode);
    return map;
  }();
  return map;
}

bool WPresetGuidesPage::OnInitDialog() {
  const WPrefsDoc& preferences = *document_.GetDocPrefs();
  for (const Switch& each : switches) CheckDlgButton(each.control, (preferences.*each.get)());
  for (const Length& each : lengths) {
    const double least = each.control == columnGap ? 0 : -farthest;
    GetDlgItem<WNumbox>(each.control)
        ->Initialize({.range = {least, farthest},
                      .unit = (preferences.*each.unit)(),
                      .units = units::lengths()},
                     (preferences.*each.get)());
  }
  GetDlgItem<WNumbox>(columnCount)
      ->Initialize({.range = {2, 100}, .unit = Unit::integer},
                   preferences.GetNumColumnGuidelines());
  const bool usesLayouts = preferences.GetUseNubixPresets();
  CheckDlgButton(layouts, usesLayouts);
  CheckDlgButton(ownGuides, !usesLayouts);
  grid_.show(preferences,
             {preferences.GetHFrequencyForGuidelines(), preferences.GetVFrequencyForGuidelines()},
             false);
  OnSwitch();
  SetModified(false);
  return CPropertyPage::OnInitDialog();
}

/// Only what counts can be set.
void WPresetGuidesPage::OnSwitch() {
  const bool isOwn = IsDlgButtonChecked(ownGuides);
  for (const Switch& each : switches) {
    enableItem(each.control, each.control <= lastLayout ? !isOwn : isOwn);
  }
  const bool hasMargins = isOwn && IsDlgButtonChecked(margins);
  const bool areSame = IsDlgButtonChecked(mirrored);
  enableItem(mirrored, hasMargins);
  for (const int box : {int(topMargin), int(leftMargin)}) enableItem(box, hasMargins);
  for (const int box : {int(bottomMargin), int(rightMargin)})
    enableItem(box, hasMargins && !areSame);
  for (const int box : {int(columnCount), int(columnGap)}) {
    enableItem(box, isOwn && IsDlgButtonChecked(columns));
  }
  for (const int item : {int(gridAcross), int(gridDown), int(byDistance), int(byFrequency)}) {
    enableItem(item, isOwn && IsDlgButtonChecked(grid));
  }
  SetModified();
}

void WPresetGuidesPage::OnOK() {
  WPrefsDoc& preferences = *document_.GetDocPrefs();
  const WPrefsDoc before = preferences;
  for (const Switch& each : switches) (preferences.*each.set)(IsDlgButtonChecked(each.control));
  for (const Length& each : lengths) {
    (preferences.*each.set)(std::round(GetDlgItem<WNumbox>(each.control)->GetValue()));
  }
  preferences.SetUseNubixPresets(IsDlgButtonChecked(layouts));
  preferences.SetNumColumnGuidelines(int(GetDlgItem<WNumbox>(columnCount)->GetValue()));
  const RealPoint frequency = grid_.frequency();
  preferences.SetHFrequencyForGuidelines(frequency.x);
  preferences.SetVFrequencyForGuidelines(frequency.y);
  if (!(preferences == before)) tools::report(ApplyPresetGuidelines(document_));
  CPropertyPage::OnOK();
}
