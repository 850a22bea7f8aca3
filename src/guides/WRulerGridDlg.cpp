/*
 * Puts the units, scale, nudge steps and grid of a drawing into two property pages and writes them
 * back on OK. OnInitDialog of a page copies the document's preferences into its controls, and its
 * OnOK takes them out again, so until then the boxes alone hold what the user has changed. The
 * small helpers above the classes translate between controls and lengths in base units. The sheet
 * owns both pages.
 */
#include "module/guides/WRulerGridDlg.h"

#include <cmath>

#include "document/preferences/WPrefsDoc.h"
#include "document/snapping/SnapPreferences.h"
#include "module/display/RulerUnits.h"
#include "module/display/WDesktopPageView.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "names/dialogs/GridPage.h"
#include "names/dialogs/RulerPage.h"
#include "names/texts/rulers.h"
#include "tools/base/Creation.h"
#include "tools/dimension/DimensionTool.h"
#include "windows/controls/UnitChoice.h"
#include "windows/controls/WNumbox.h"

namespace {

// Rulers.
using enum dialogs::RulerPage::Control;

// Grid.
using enum dialogs::GridPage::Control;

constexpr double longest = 457'200'000;

// The value goes in as base units, and a length also gets the list of units to choose from. Plain
// counts such as the multiple of the super nudge go without that list.
void show(CDialog& dialog, int control, double value, Unit unit, units::Range range) {
  NumberFormat format{.range = range, .unit = unit};
  if (units::isLength(unit)) format.units = units::lengths();
  dialog.GetDlgItem<WNumbox>(control)->Initialize(format, value);
}

double valueOf(const CDialog& dialog, int control) {
  return dialog.GetDlgItem<WNumbox>(control)->GetValue();
}

Unit unitOf(const CDialog& dialog, int control) {
  return chosenUnit(*dialog.GetDlgItem<CComboBox>(control), Unit::millimetre);
}

}  // namespace

const MessageMap& WRulerPage::GetMessageMap() const {
  static const auto map = MessageMapOf<WRulerPage>(CPropertyPage::GetMessageMap())
                              .control(CBN_SELENDOK, unitAcross, &WRulerPage::OnUnit)
                              .command(sameUnits, &WRulerPage::OnUnit);
  return map;
}

bool WRulerPage::OnInitDialog() {
  const WPrefsDoc& preferences = view_.GetDocument()->version().preferences();
  const Unit unit = preferences.GetXRulerUnits();
  fillWithUnits(*GetDlgItem<CComboBox>(unitAcross), units::lengths(), unit);
  fillWithUnits(*GetDlgItem<CComboBox>(unitDown), units::lengths(), preferences.GetYRulerUnits());
  CheckDlgButton(sameUnits, unit == preferences.GetYRulerUnits());
  CheckDlgButton(showRulers, view_.GetViewPrefs().GetShowRuler());
  const double paper = units::toBase(1, unit);
  // One of the two is a single unit, as people say it: 1 to 50, or 10 to 1.
  const double scale = preferences.GetWorldScale();
  // A scale of 0.25 gives four units on paper and one in the world; a scale of 50 gives one and
  // fifty. The range starts above zero because OnOK divides by this box.
  show(*this, onPaper, scale < 1 ? paper / scale : paper, unit, {1, 1e15});
  show(*this, inWorld, scale < 1 ? paper : paper * scale, unit, {1, 1e15});
  show(*this, nudge, preferences.GetNudgeOffset(), preferences.GetNudgeAndDuplicateUnits(),
       {0, 114'300'000});
  show(*this, superNudge, preferences.GetSuperNudgeMultiple(), Unit::integer, {1, 100});
  show(*this, microNudge, preferences.GetMicroNudgeDivisor(), Unit::integer, {1, 100});
  OnUnit();
  return CPropertyPage::OnInitDialog();
}

// Copying the index is enough, since both lists are filled from units::lengths() in the same
// order. OnInitDialog calls this too, so that the second list starts out enabled or disabled to
// match the tick.
void WRulerPage::OnUnit() {
  const bool areSame = IsDlgButtonChecked(sameUnits);
  enableItem(unitDown, !areSame);
  if (!areSame) return;
  GetDlgItem<CComboBox>(unitDown)->SetCurSel(GetDlgItem<CComboBox>(unitAcross)->GetCurSel());
}

void WRulerPage::OnOK() {
  WVGDoc& document = *view_.GetDocument();
  setRulerUnits(document, unitOf(*this, unitAcross), unitOf(*this, unitDown));
  WPrefsDoc& preferences = *document.GetDocPrefs();
  // Both boxes give base units, so the quotient holds even if their units differ: 50 m over 1 m
  // makes 50. The dimensions are updated after this because they have to find the new scale.
  preferences.SetWorldScale(valueOf(*this, inWorld) / valueOf(*this, onPaper));
  tools::report(tools::updateDimensions(document));
  preferences.SetNudgeOffset(toUnit(valueOf(*this, nudge)));
  preferences.SetSuperNudgeMultiple(int(std::lround(valueOf(*this, superNudge))));
  preferences.SetMicroNudgeDivisor(int(std::lround(valueOf(*this, microNudge))));
  view_.GetViewPrefs().SetShowRuler(IsDlgButtonChecked(showRulers));
  // Showing or hiding the rulers changes the layout of the page view, if there is one.
  if (WDesktopPageView* page = view_.pageView()) page->RecalcLayout();
  CPropertyPage::OnOK();
}

bool WGridPage::OnInitDialog() {
  const WPrefsDoc& preferences = view_.GetDocument()->version().preferences();
  const document::DocumentGrid grid = document::gridOf(preferences);
  show(*this, distanceAcross, grid.step.x, preferences.GetXRulerUnits(), {100, longest});
  show(*this, distanceDown, grid.step.y, preferences.GetYRulerUnits(), {100, longest});
  CheckRadioButton(asLines, asDots, preferences.GetGridShowAsLines() ? asLines : asDots);
  CheckDlgButton(showGrid, preferences.GetGridVisible());
  CheckDlgButton(snapToGrid, preferences.GetSnapToGrid());
  return CPropertyPage::OnInitDialog();
}

void WGridPage::OnOK() {
  WPrefsDoc& preferences = *view_.GetDocument()->GetDocPrefs();
  // Preferences keep lines per ruler unit, not a distance: a step of a quarter of a unit is stored
  // as 4. The unit is the one in the preferences at this moment, and the lower limit of 100 in
  // OnInitDialog keeps the divisor above zero.
  preferences.SetXGridFreq(units::toBase(1, preferences.GetXRulerUnits()) /
                           valueOf(*this, distanceAcross));
  preferences.SetYGridFreq(units::toBase(1, preferences.GetYRulerUnits()) /
                           valueOf(*this, distanceDown));
  preferences.SetGridShowAsLines(IsDlgButtonChecked(asLines));
  preferences.SetGridVisible(IsDlgButtonChecked(showGrid));
  preferences.SetSnapToGrid(IsDlgButtonChecked(snapToGrid));
  CPropertyPage::OnOK();
}

WRulerGridDlg::WRulerGridDlg(WVGView& view, Page first)
    : CPropertySheet(texts::rulersAndGrid, nullptr, first), rulers_(view), grid_(view) {
  // The order of the pages must match the enum Page, whose value picks the one to open first.
  AddPage(rulers_);
  AddPage(grid_);
}
