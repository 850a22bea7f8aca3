/*
 * Edits the preferences for preset guides: ready layouts, or the user's own margins, columns and
 * grid. Two tables, switches and lengths, tie controls to the getters and setters of WPrefsDoc,
 * and loops over them load, watch and store the values. grid_ looks after the spacing of the grid.
 * Until OK, changes stay in the controls; OnOK() then writes them into a copy of the preferences
 * and gives that to SetMeasures().
 */
#include "module/guides/WPresetGuidesPage.h"

#include <cmath>

#include "base/Strings.h"
#include "document/preferences/OwnPreferences.h"
#include "module/docview/PresetGuidelines.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/guides/WRulerGridPages.h"
#include "names/texts/rulers.h"
#include "tools/base/Creation.h"
#include "windows/controls/WNumbox.h"

namespace {

using enum dialogs::PresetGuidesPage::Control;

struct Switch {
  int control;
  bool (WPrefsDoc::*get)() const;
  bool (WPrefsDoc::*set)(const bool&);
};

// A row here is enough to have a tick box loaded, stored and watched. Whether it belongs to the
// layouts or to the user's own guides is told by its control number and lastLayout.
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
// Compared with control numbers, not with places in the table: the numbers of the layouts have to
// be no higher than this, and those of the others higher.
constexpr int lastLayout = upperLeftGrid;

// The axis tells which ruler gives unit and resolution: margins at top and bottom take the one
// that runs down.
struct Length {
  int control;
  CRulerGridBehavior::Axis CRulerGridBehavior::*axis;
  double (WPrefsDoc::*get)() const;
  bool (WPrefsDoc::*set)(const double&);
};

constexpr Length lengths[] = {
    {topMargin, &CRulerGridBehavior::down, &WPrefsDoc::GetTopMargin, &WPrefsDoc::SetTopMargin},
    {bottomMargin, &CRulerGridBehavior::down, &WPrefsDoc::GetBottomMargin,
     &WPrefsDoc::SetBottomMargin},
    {leftMargin, &CRulerGridBehavior::across, &WPrefsDoc::GetLeftMargin, &WPrefsDoc::SetLeftMargin},
    {rightMargin, &CRulerGridBehavior::across, &WPrefsDoc::GetRightMargin,
     &WPrefsDoc::SetRightMargin},
    {columnGap, &CRulerGridBehavior::across, &WPrefsDoc::GetDistanceBetweenGuidelines,
     &WPrefsDoc::SetDistanceBetweenGuidelines},
};

constexpr double farthest = 114'300'000;

/// In the unit of the rulers, but on paper.
NumberFormat formatOf(const Length& length, const CRulerGridBehavior& rulers) {
  const CRulerGridBehavior::Axis& axis = rulers.*length.axis;
  // A margin may be negative, a gap between columns not.
  return {.range = {length.control == columnGap ? 0 : -farthest, farthest},
          .unit = axis.unit,
          .resolution = Resolution::perKilometre(axis.dots),
          .units = units::lengths()};
}

/// The distances of its lines.
RealPoint presetGridOf(const WVGView& view) {
  const WPrefsDoc& preferences = view.GetDocument()->version().preferences();
  CRulerGridBehavior now;
  // The stored frequencies count lines per unit of the view's present rulers, so these are loaded
  // here; rulers_ may already have another unit. A unit of size 1000 with a frequency of 4 gives a
  // distance of 250.
  now.LoadSettings(view);
  return {now.across.sizeOfUnit() / preferences.GetHFrequencyForGuidelines(),
          now.down.sizeOfUnit() / preferences.GetVFrequencyForGuidelines()};
}

}  // namespace

WPresetGuidesPage::WPresetGuidesPage(WVGView& view)
    : CPropertyPage(dialogs::presetGuidesPage),
      view_(view),
      rulers_(rulersOfSheet(view)),
      grid_(*this, {gridAcross, gridDown, byDistance, byFrequency}) {}

const MessageMap& WPresetGuidesPage::GetMessageMap() const {
  // Built at the first call and shared by later pages. The lambda needs this to ask the base class
  // for its map; the handlers are registered as pointers to members.
  static const auto map = [this] {
    MessageMapOf<WPresetGuidesPage> map(CPropertyPage::GetMessageMap());
    for (const Switch& each : switches)
      map.command(UINT(each.control), &WPresetGuidesPage::OnSwitch);
    for (const int choice : {int(layouts), int(ownGuides)}) {
      map.command(UINT(choice), &WPresetGuidesPage::OnSwitch);
    }
    for (const Length& each : lengths) {
      map.control(NBN_CHANGE, UINT(each.control), &WPresetGuidesPage::OnLength);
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
  const WPrefsDoc& preferences = view_.GetDocument()->version().preferences();
  for (const Switch& each : switches) CheckDlgButton(each.control, (preferences.*each.get)());
  for (const Length& each : lengths) {
    GetDlgItem<WNumbox>(each.control)
        ->Initialize(formatOf(each, *rulers_), (preferences.*each.get)());
  }
  GetDlgItem<WNumbox>(columnCount)
      ->Initialize({.range = {2, 100}, .unit = Unit::integer},
                   preferences.GetNumColumnGuidelines());
  const bool usesLayouts = preferences.GetUseNubixPresets();
  CheckDlgButton(layouts, usesLayouts);
  CheckDlgButton(ownGuides, !usesLayouts);
  grid_.show(*rulers_, presetGridOf(view_),
             !ownPreference(preferences, document::presetGridPreference).empty());
  // Goes by the ticks and by grid_, so both have to be set before.
  enableWhatCounts();
  return CPropertyPage::OnInitDialog();
}

/// The rulers may have got another unit or scale.
bool WPresetGuidesPage::OnSetActive() {
  for (const Length& each : lengths) {
    GetDlgItem<WNumbox>(each.control)->SetFormat(formatOf(each, *rulers_));
  }
  // The distances are read with the old rulers before show() takes the new ones, so they stay the
  // same and are told in the new unit. In pixels the grid falls back to distances.
  grid_.show(*rulers_, grid_.steps(), grid_.isByFrequency());
  enableWhatCounts();
  return CPropertyPage::OnSetActive();
}

void WPresetGuidesPage::OnLength() {
  mirrorMargins();
  SetModified();
}

// Top and left lead: with 500 at the top and 300 at the bottom, both become 500.
// enableWhatCounts() disables the two boxes that are copied into.
void WPresetGuidesPage::mirrorMargins() {
  if (!IsDlgButtonChecked(mirrored)) return;
  for (const auto& [from, to] :
       {std::pair(topMargin, bottomMargin), std::pair(leftMargin, rightMargin)}) {
    GetDlgItem<WNumbox>(to)->SetValue(GetDlgItem<WNumbox>(from)->GetValue());
  }
}

void WPresetGuidesPage::OnSwitch() {
  enableWhatCounts();
  mirrorMargins();
  SetModified();
}

void WPresetGuidesPage::enableWhatCounts() {
  const bool isOwn = IsDlgButtonChecked(ownGuides);
  for (const Switch& each : switches) {
    enableItem(each.control, each.control <= lastLayout ? !isOwn : isOwn);
  }
  const bool hasMargins = isOwn && IsDlgButtonChecked(margins);
  const bool areSame = IsDlgButtonChecked(mirrored);
  // The loop has enabled this for all own guides, but it counts only together with margins, so
  // this line has to come after the loop.
  enableItem(mirrored, hasMargins);
  for (const int box : {int(topMargin), int(leftMargin)}) enableItem(box, hasMargins);
  for (const int box : {int(bottomMargin), int(rightMargin)})
    enableItem(box, hasMargins && !areSame);
  for (const int box : {int(columnCount), int(columnGap)}) {
    enableItem(box, isOwn && IsDlgButtonChecked(columns));
  }
  const bool hasGrid = isOwn && IsDlgButtonChecked(grid);
  for (const int item : {int(gridAcross), int(gridDown), int(byDistance)})
    enableItem(item, hasGrid);
  enableItem(byFrequency, hasGrid && grid_.canBeByFrequency());
}

void WPresetGuidesPage::writeTo(WPrefsDoc& preferences) const {
  for (const Switch& each : switches) (preferences.*each.set)(IsDlgButtonChecked(each.control));
  // Lengths are stored as whole numbers: 250.4 becomes 250.
  for (const Length& each : lengths) {
    (preferences.*each.set)(std::round(GetDlgItem<WNumbox>(each.control)->GetValue()));
  }
  preferences.SetUseNubixPresets(IsDlgButtonChecked(layouts));
  preferences.SetNumColumnGuidelines(int(GetDlgItem<WNumbox>(columnCount)->GetValue()));
  setOwnPreference(preferences, document::presetGridPreference, grid_.isByFrequency() ? "1" : "");
  const RealPoint now = presetGridOf(view_), steps = grid_.steps();
  // Leaves the frequencies alone when the grid is as it was, so that a round trip through the
  // boxes doesn't shift them a little.
  if (length(steps - now) < 1e-3) return;
  // Frequency times distance is the size of the unit, so dividing by the new distance gives the
  // new frequency: 4 lines at 250 become 2 at 500.
  preferences.SetHFrequencyForGuidelines(preferences.GetHFrequencyForGuidelines() * now.x /
                                         steps.x);
  preferences.SetVFrequencyForGuidelines(preferences.GetVFrequencyForGuidelines() * now.y /
                                         steps.y);
}

void WPresetGuidesPage::OnOK() {
  WVGDoc& document = *view_.GetDocument();
  WPrefsDoc preferences = document.version().preferences();
  writeTo(preferences);
  tools::report(SetMeasures(document, preferences));
  CPropertyPage::OnOK();
}
