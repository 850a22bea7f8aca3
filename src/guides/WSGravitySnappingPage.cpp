/*
 * Chooses what the pointer snaps to, from how far, and whether such places are marked. The kinds
 * are rows of a fixed table; the model keeps their ticks in a copy until OnOK stores them, except
 * for the grid, whose switch lies in the ruler settings shared with the grid page. A setting read
 * at construction decides whether the main box stands for objects alone or for all snapping, and
 * with it which control sets the radius.
 */
#include "module/guides/WSGravitySnappingPage.h"

#include <algorithm>

#include "base/Settings.h"
#include "base/Strings.h"
#include "framework/Commands.h"
#include "module/app/WVGApp.h"
#include "module/display/CRulerGridBehavior.h"
#include "module/docview/WVGView.h"
#include "module/frame/OptionPages.h"
#include "names/commands.h"
#include "names/texts/rulers.h"
#include "names/texts/tools.h"
#include "tools/base/Creation.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/controls/WNumbox.h"

using enum dialogs::SnappingPage::Control;

namespace {

// One row of the list. Without get and set a kind has no preference of its own, and the model
// treats it by its row number.
struct Kind {
  TextId name;
  const char* icon;
  /// Its key chooses this kind alone while it is held.
  UINT key;
  bool (WPrefsApp2::*get)() const;
  bool (WPrefsApp2::*set)(const bool&);
};

using Preferences = WPrefsApp2;
// Rows are numbered by their place here, and the last two must stay last: the constant grid counts
// back from the end. A new kind with a preference belongs before them.
constexpr Kind allKinds[] = {
    {texts::snapNode, "snap-nodes-cusp", cmd::snapToNodesOnly,
     &Preferences::GetExertGravityOnObjectNode, &Preferences::SetExertGravityOnObjectNode},
    {texts::snapIntersection, "snap-nodes-intersection", cmd::snapToIntersectionsOnly,
     &Preferences::GetExertGravityOnIntersection, &Preferences::SetExertGravityOnIntersection},
    {texts::snapMidpoint, "snap-nodes-midpoint", cmd::snapToMidpointsOnly,
     &Preferences::GetExertGravityOnMidPoint, &Preferences::SetExertGravityOnMidPoint},
    {texts::snapQuadrant, "snap-bounding-box-midpoints", cmd::snapToQuadrantsOnly,
     &Preferences::GetExertGravityOnQuadrant, &Preferences::SetExertGravityOnQuadrant},
    {texts::snapTangent, "tangent-guide", cmd::snapToTangentsOnly,
     &Preferences::GetExertGravityOnTangent, &Preferences::SetExertGravityOnTangent},
    {texts::snapPerpendicular, "perpendicular-guide", cmd::snapToPerpendicularsOnly,
     &Preferences::GetExertGravityOnPerpendicular, &Preferences::SetExertGravityOnPerpendicular},
    {texts::snapEdge, "snap-nodes-path", cmd::snapToEdgesOnly, &Preferences::GetExertGravityOnEdge,
     &Preferences::SetExertGravityOnEdge},
    {texts::snapCentre, "snap-nodes-center", cmd::snapToCentresOnly,
     &Preferences::GetExertGravityOnCenter, &Preferences::SetExertGravityOnCenter},
    {texts::snapBaseline, "snap-text-baseline", cmd::snapToTextLinesOnly,
     &Preferences::GetExertGravityOnTextBaseline, &Preferences::SetExertGravityOnTextBaseline},
    // The drawing keeps this one itself.
    {texts::snapGrid, "snap-grid-guide-intersections", cmd::snapToGridOnly, nullptr, nullptr},
    // Only as long as its key is held.
    {texts::snapNothing, "", cmd::stayAtPointer, nullptr, nullptr},
};
// Rows below this one have a preference and a tick, this one is the grid, and the one after it
// never gets a tick.
constexpr std::size_t grid = std::size(allKinds) - 2;

struct Radius {
  TextId name;
  int pixels;
};
constexpr Radius radii[] = {
    {texts::snapsFromNear, 5}, {texts::snapsFromMiddle, 10}, {texts::snapsFromFar, 15}};

/// The nearest one for a number of the user's own, which stays as long as he chooses no other.
int entryOf(int pixels) {
  // A radius of 7 is 2, 3 and 8 away from the three entries and shows as the first; 12 shows as
  // the second, and 30 as the third.
  const auto distance = [pixels](const Radius& each) { return std::abs(each.pixels - pixels); };
  return int(std::ranges::min_element(radii, {}, distance) - radii);
}
/// Where the user may choose any.
constexpr units::Range anyRadius{3, 35};

/// Without that, the page switches all snapping: "SnapToObjectSnapping=0" below "[Tarmis]" in the
/// settings.
bool areObjectsApart() {
  const Settings settings(g_pVGApp->settingsFile());
  // A missing entry counts as 1, so only an explicit 0 turns the separation off.
  return settings.number("Tarmis", "SnapToObjectSnapping").value_or(1) != 0;
}

}  // namespace

class WSGravitySnappingPage::Kinds : public RowModel {
 public:
  void load() {
    const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
    // on_ is what the user edits, stored_ what the preferences held. Kinds without a getter are
    // entered as false, which keeps the indexes equal to the rows.
    on_.clear();
    for (const Kind& kind : allKinds) on_.push_back(kind.get && (preferences.*kind.get)());
    stored_ = on_;
  }
  void store() {
    WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
    for (std::size_t i = 0; i < std::size(allKinds); ++i) {
      // Only kinds that differ from the loaded state are written. One that was changed elsewhere
      // while the page was open is thus not set back by a row nobody touched.
      if (allKinds[i].set && on_[i] != stored_[i]) (preferences.*allKinds[i].set)(on_[i]);
    }
    stored_ = on_;
    // The grid's switch belongs to a drawing, so without a view there is nothing more to store.
    if (!view_) return;
    tools::report(rulers_->ApplySettings(*view_));
    rulers_->LoadSettings(*view_);
  }
  void setAll(bool on) {
    // Includes the grid but stops before the last row, which cannot be switched.
    for (RowId row = 0; row <= grid; ++row) tick(row, 1, on);
  }

  std::vector<RowId> rowsIn(RowId) const override {
    std::vector<RowId> rows(std::size(allKinds));
    for (std::size_t row = 0; row < rows.size(); ++row) rows[row] = row;
    return rows;
  }
  RowCell cell(RowId row, int column) const override {
    const Kind& kind = allKinds[row];
    // The key of each kind must be a command known to Commands, as the result is used directly.
    if (column == 1) return {.text = framework::Commands::all().find(kind.key)->keys};
    RowCell cell{.text = loadString(kind.name), .icon = kind.icon};
    if (row < grid) cell.tick = on_[row];
    // Without an open drawing the grid gets no tick, just as the last row.
    if (row == grid && view_) cell.tick = rulers_->snapsToGrid;
    return cell;
  }
  void tick(RowId row, int, bool on) override {
    // Other kinds wait in on_ for store(), while the grid changes the shared settings at once. A
    // tick on any other row is ignored.
    if (row < grid) on_[row] = on;
    if (row == grid && view_) rulers_->snapsToGrid = on;
  }

 private:
  std::vector<bool> on_, stored_;
  /// The page of the grid shows its switch as well.
  WVGView* const view_ = GetActiveVGView();
  // Must be declared after view_, from which it is initialised.
  const std::shared_ptr<CRulerGridBehavior> rulers_ = view_ ? rulersOfSheet(*view_) : nullptr;
};

WSGravitySnappingPage::WSGravitySnappingPage()
    : CPropertyPage(dialogs::snappingPage),
      isForObjects_(areObjectsApart()),
      kinds_(std::make_shared<Kinds>()) {}

const MessageMap& WSGravitySnappingPage::GetMessageMap() const {
  static const auto map = MessageMapOf<WSGravitySnappingPage>(CPropertyPage::GetMessageMap())
                              .command(marks, &WSGravitySnappingPage::OnMarks)
                              .command(selectAll, &WSGravitySnappingPage::OnSelect)
                              .command(selectNone, &WSGravitySnappingPage::OnSelect);
  return map;
}

bool WSGravitySnappingPage::isOn() const {
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  // Snapping to objects works only while snapping as a whole is on. With the whole off and objects
  // on, the box is therefore empty. If objects are not apart, their own switch is left out of
  // account.
  return preferences.GetGravityOn() && (preferences.GetSnapToObject() || !isForObjects_);
}

bool WSGravitySnappingPage::OnInitDialog() {
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  CheckDlgButton(snaps, isOn());
  if (!isForObjects_)
    SetDlgItemText(snaps, framework::Commands::all().find(cmd::snapping)->caption);
  ShowKeyOf(isForObjects_ ? cmd::snapToObjects : cmd::snapping, *this, snaps);
  CheckDlgButton(marks, preferences.GetHighlightSnapNodes());
  CheckDlgButton(names, preferences.GetShowSnapScreenTip());
  CComboBox& distances = *GetDlgItem<CComboBox>(radius);
  for (const Radius& each : radii) distances.AddString(loadString(each.name));
  distances.SetCurSel(entryOf(preferences.GetGravityRadius()));
  GetDlgItem<WNumbox>(pixels)->Initialize({.range = anyRadius, .unit = Unit::integer},
                                          preferences.GetGravityRadius());
  // Both controls for the radius are filled, but only one is used: the list of three distances
  // when objects are apart, else the box for a number of pixels.
  const int other = isForObjects_ ? int(pixels) : int(radius);
  showItem(other, false);
  enableItem(other, false);
  enableItem(radiusLabel, true);
  // Must come before the list gets its model, because cell() reads on_, which is empty until then.
  kinds_->load();
  CRowsCtrl& list = *GetDlgItem<CRowsCtrl>(dialogs::SnappingPage::kinds);
  list.SetColumns({{loadString(texts::snappingKinds), 0}, {loadString(texts::snapKeyColumn), 60}});
  list.SetModel(kinds_);
  OnMarks();
  return CPropertyPage::OnInitDialog();
}

/// The page of the grid may have switched its kind.
bool WSGravitySnappingPage::OnSetActive() {
  // Ticks of the other kinds are kept in the model, so drawing the list again loses none of them.
  GetDlgItem<CRowsCtrl>(dialogs::SnappingPage::kinds)->Refresh();
  return CPropertyPage::OnSetActive();
}

void WSGravitySnappingPage::OnMarks() {
  enableItem(names, IsDlgButtonChecked(marks));
}

void WSGravitySnappingPage::OnSelect(UINT button) {
  kinds_->setAll(button == selectAll);
  GetDlgItem<CRowsCtrl>(dialogs::SnappingPage::kinds)->Refresh();
}

void WSGravitySnappingPage::OnOK() {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  // All snapping may be off for a moment: then an empty box says nothing about objects.
  if (const bool wanted = IsDlgButtonChecked(snaps); wanted != isOn()) {
    // Clearing the box when objects are apart switches off only these. Ticking it switches on both
    // them and snapping as a whole, for otherwise isOn() would still be false. If the box was left
    // as shown, neither preference is touched.
    if (isForObjects_) preferences.SetSnapToObject(wanted);
    // Guides and grid have switches of their own.
    if (wanted || !isForObjects_) preferences.SetGravityOn(wanted);
  }
  preferences.SetHighlightSnapNodes(IsDlgButtonChecked(marks));
  preferences.SetShowSnapScreenTip(IsDlgButtonChecked(names));
  const int chosen = GetDlgItem<CComboBox>(radius)->GetCurSel();
  if (!isForObjects_) {
    // Here the box gives the number itself, between 3 and 35, with no rounding to an entry.
    preferences.SetGravityRadius(int(GetDlgItem<WNumbox>(pixels)->GetValue()));
  } else if (chosen != entryOf(preferences.GetGravityRadius())) {
    // A stored radius of 7 shows as the first entry. It stays 7 if that entry is left chosen, and
    // becomes 10 only when the second is picked.
    preferences.SetGravityRadius(radii[chosen].pixels);
  }
  kinds_->store();
  CPropertyPage::OnOK();
}
