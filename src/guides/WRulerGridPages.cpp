#include "module/guides/WRulerGridPages.h"

#include <algorithm>
#include <cmath>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/PageData.h"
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

constexpr double farthest = 457'200'000;

/// So long on paper, so long in reality.
struct Scale {
  int paper;
  int world;
};
constexpr Scale typicalScales[] = {
    {1, 1},   {1, 2},   {1, 4},   {1, 8},    {1, 10}, {1, 12}, {1, 16}, {1, 20},  {1, 24},
    {1, 30},  {1, 32},  {1, 40},  {1, 48},   {1, 50}, {1, 64}, {1, 96}, {1, 100}, {1, 128},
    {1, 192}, {1, 384}, {1, 768}, {1, 1536}, {2, 1},  {4, 1},  {8, 1},  {10, 1},  {100, 1}};

/// Preferences count thousandths of dots per metre.
constexpr double dotsPerInch = 39.37007874015748 * 1000;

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
                              .command(sameUnits, &WRulerPage::OnUnit)
                              .control(CBN_SELENDOK, typicalScale, &WRulerPage::OnTypicalScale)
                              .control(NBN_CHANGE, onPaper, &WRulerPage::OnScale)
                              .control(NBN_CHANGE, inWorld, &WRulerPage::OnScale);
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
  show(*this, onPaper, scale < 1 ? paper / scale : paper, unit, {1, 1e15});
  show(*this, inWorld, scale < 1 ? paper : paper * scale, unit, {1, 1e15});
  CComboBox& scales = *GetDlgItem<CComboBox>(typicalScale);
  for (const Scale& each : typicalScales) {
    scales.AddString(filled(loadString(texts::rulerScale),
                            {std::to_string(each.paper), std::to_string(each.world)}));
  }
  scales.AddString(loadString(texts::scaleOfYourOwn));
  OnScale();
  const RealPoint origin = RealPoint(preferences.GetDrawingOrigin()) - cornerOfPage();
  show(*this, originX, origin.x, unit, {-farthest, farthest});
  show(*this, originY, origin.y, preferences.GetYRulerUnits(), {-farthest, farthest});
  show(*this, dotsAcross, preferences.GetHPixelResolution() / dotsPerInch, Unit::integer,
       {10, 10000});
  show(*this, dotsDown, preferences.GetVPixelResolution() / dotsPerInch, Unit::integer,
       {10, 10000});
  // 0 for as many as the unit has.
  show(*this, ticks, preferences.GetMinorTick(), Unit::integer, {0, 20});
  CheckDlgButton(showFractions, preferences.GetShowFraction());
  show(*this, nudge, preferences.GetNudgeOffset(), preferences.GetNudgeAndDuplicateUnits(),
       {0, 114'300'000});
  show(*this, superNudge, preferences.GetSuperNudgeMultiple(), Unit::integer, {1, 100});
  show(*this, microNudge, preferences.GetMicroNudgeDivisor(), Unit::integer, {1, 100});
  OnUnit();
  return CPropertyPage::OnInitDialog();
}

void WRulerPage::OnUnit() {
  const bool areSame = IsDlgButtonChecked(sameUnits);
  enableItem(unitDown, !areSame);
  if (!areSame) return;
  GetDlgItem<CComboBox>(unitDown)->SetCurSel(GetDlgItem<CComboBox>(unitAcross)->GetCurSel());
}

/// Zero points are told from there.
RealPoint WRulerPage::cornerOfPage() const {
  const document::Version& version = view_.GetDocument()->version();
  const Rect page = version.find(version.data().activePage)->details->page->area();
  return Point{page.left, page.bottom};
}

void WRulerPage::OnTypicalScale() {
  const int chosen = GetDlgItem<CComboBox>(typicalScale)->GetCurSel();
  if (chosen < 0 || chosen >= int(std::size(typicalScales))) return;
  const double unit = units::toBase(1, unitOf(*this, unitAcross));
  GetDlgItem<WNumbox>(onPaper)->SetValue(typicalScales[chosen].paper * unit);
  GetDlgItem<WNumbox>(inWorld)->SetValue(typicalScales[chosen].world * unit);
}

void WRulerPage::OnScale() {
  const double scale = valueOf(*this, inWorld) / valueOf(*this, onPaper);
  const auto same = std::ranges::find_if(typicalScales, [scale](const Scale& each) {
    return std::abs(scale * each.paper / each.world - 1) < 1e-9;
  });
  GetDlgItem<CComboBox>(typicalScale)->SetCurSel(int(same - typicalScales));
}

void WRulerPage::OnOK() {
  WVGDoc& document = *view_.GetDocument();
  setRulerUnits(document, unitOf(*this, unitAcross), unitOf(*this, unitDown));
  WPrefsDoc& preferences = *document.GetDocPrefs();
  preferences.SetWorldScale(valueOf(*this, inWorld) / valueOf(*this, onPaper));
  tools::report(tools::updateDimensions(document));
  preferences.SetDrawingOrigin(
      rounded(cornerOfPage() + RealPoint{valueOf(*this, originX), valueOf(*this, originY)}));
  // The boxes show them rounded: who has not touched them keeps them.
  const auto changed = [&](int box, double before) {
    const double dots = valueOf(*this, box);
    return std::abs(dots * dotsPerInch / before - 1) < 0.001 ? before : dots * dotsPerInch;
  };
  preferences.SetHPixelResolution(changed(dotsAcross, preferences.GetHPixelResolution()));
  preferences.SetVPixelResolution(changed(dotsDown, preferences.GetVPixelResolution()));
  preferences.SetMinorTick(int(valueOf(*this, ticks)));
  preferences.SetShowFraction(IsDlgButtonChecked(showFractions));
  preferences.SetNudgeOffset(toUnit(valueOf(*this, nudge)));
  preferences.SetSuperNudgeMultiple(int(std::lround(valueOf(*this, superNudge))));
  preferences.SetMicroNudgeDivisor(int(std::lround(valueOf(*this, microNudge))));
  view_.GetViewPrefs().SetShowRuler(IsDlgButtonChecked(showRulers));
  if (WDesktopPageView* page = view_.pageView()) page->RecalcLayout();
  CPropertyPage::OnOK();
}

WGridPage::WGridPage(WVGView& view)
    : CPropertyPage(dialogs::gridPage),
      view_(view),
      steps_(*this, {distanceAcross, distanceDown, byDistance, byFrequency}) {}

const MessageMap& WGridPage::GetMessageMap() const {
  static const auto map = MessageMapOf<WGridPage>(CPropertyPage::GetMessageMap())
                              .command(byDistance, &WGridPage::OnMode)
                              .command(byFrequency, &WGridPage::OnMode);
  return map;
}

bool WGridPage::OnInitDialog() {
  const WPrefsDoc& preferences = view_.GetDocument()->version().preferences();
  const RealPoint step = document::gridOf(preferences).step;
  steps_.show(preferences,
              {units::toBase(1, preferences.GetXRulerUnits()) / step.x,
               units::toBase(1, preferences.GetYRulerUnits()) / step.y},
              preferences.GetGridUseFrequency());
  CheckRadioButton(asLines, asDots, preferences.GetGridShowAsLines() ? asLines : asDots);
  CheckDlgButton(showGrid, preferences.GetGridVisible());
  CheckDlgButton(snapToGrid, preferences.GetSnapToGrid());
  return CPropertyPage::OnInitDialog();
}

void WGridPage::OnOK() {
  WPrefsDoc& preferences = *view_.GetDocument()->GetDocPrefs();
  const RealPoint frequency = steps_.frequency();
  preferences.SetXGridFreq(frequency.x);
  preferences.SetYGridFreq(frequency.y);
  preferences.SetGridUseFrequency(steps_.isByFrequency());
  preferences.SetGridShowAsLines(IsDlgButtonChecked(asLines));
  preferences.SetGridVisible(IsDlgButtonChecked(showGrid));
  preferences.SetSnapToGrid(IsDlgButtonChecked(snapToGrid));
  CPropertyPage::OnOK();
}
