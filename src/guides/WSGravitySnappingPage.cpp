#include "module/guides/WSGravitySnappingPage.h"

#include <algorithm>

#include "base/Strings.h"
#include "framework/Commands.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "names/commands.h"
#include "names/texts/rulers.h"
#include "names/texts/tools.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CRowsCtrl.h"

using enum dialogs::SnappingPage::Control;

namespace {

struct Kind {
  TextId name;
  const char* icon;
  /// Its key chooses this kind alone while it is held.
  UINT key;
  bool (WPrefsApp2::*get)() const;
  bool (WPrefsApp2::*set)(const bool&);
};

using Preferences = WPrefsApp2;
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
constexpr std::size_t grid = std::size(allKinds) - 2;

struct Radius {
  TextId name;
  int pixels;
};
constexpr Radius radii[] = {
    {texts::snapsFromNear, 5}, {texts::snapsFromMiddle, 10}, {texts::snapsFromFar, 15}};
constexpr int usualRadius = 1;

}  // namespace

class WSGravitySnappingPage::Kinds : public RowModel {
 public:
  void load() {
    const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
    for (const Kind& kind : allKinds) on_.push_back(kind.get && (preferences.*kind.get)());
    const WVGDoc* const drawing = GetActiveVGDoc();
    on_[grid] = drawing && drawing->version().preferences().GetSnapToGrid();
    stored_ = on_;
  }
  /// The page of the grid sets one of them as well, so only what was changed here counts.
  void store() {
    WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
    for (std::size_t i = 0; i < std::size(allKinds); ++i) {
      if (allKinds[i].set && on_[i] != stored_[i]) (preferences.*allKinds[i].set)(on_[i]);
    }
    WVGDoc* const drawing = GetActiveVGDoc();
    if (drawing && on_[grid] != stored_[grid]) drawing->GetDocPrefs()->SetSnapToGrid(on_[grid]);
    stored_ = on_;
  }
  void setAll(bool on) { std::fill(on_.begin(), on_.begin() + grid + 1, on); }

  std::vector<RowId> rowsIn(RowId) const override {
    std::vector<RowId> rows(std::size(allKinds));
    for (std::size_t row = 0; row < rows.size(); ++row) rows[row] = row;
    return rows;
  }
  RowCell cell(RowId row, int column) const override {
    const Kind& kind = allKinds[row];
    if (column == 1) return {.text = framework::Commands::all().find(kind.key)->keys};
    RowCell cell{.text = loadString(kind.name), .icon = kind.icon};
    if (row <= grid) cell.tick = on_[row];
    return cell;
  }
  void tick(RowId row, int, bool on) override { on_[row] = on; }

 private:
  std::vector<bool> on_, stored_;
};

WSGravitySnappingPage::WSGravitySnappingPage()
    : CPropertyPage(dialogs::snappingPage), kinds_(std::make_shared<Kinds>()) {}

const MessageMap& WSGravitySnappingPage::GetMessageMap() const {
  static const auto map = MessageMapOf<WSGravitySnappingPage>(CPropertyPage::GetMessageMap())
                              .command(marks, &WSGravitySnappingPage::OnMarks)
                              .command(selectAll, &WSGravitySnappingPage::OnSelect)
                              .command(selectNone, &WSGravitySnappingPage::OnSelect);
  return map;
}

bool WSGravitySnappingPage::snapsToObjects() {
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  return preferences.GetGravityOn() && preferences.GetSnapToObject();
}

bool WSGravitySnappingPage::OnInitDialog() {
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  CheckDlgButton(snaps, snapsToObjects());
  CheckDlgButton(marks, preferences.GetHighlightSnapNodes());
  CheckDlgButton(names, preferences.GetShowSnapScreenTip());
  CComboBox& distances = *GetDlgItem<CComboBox>(radius);
  for (const Radius& each : radii) distances.AddString(loadString(each.name));
  const auto now = std::ranges::find(radii, preferences.GetGravityRadius(), &Radius::pixels);
  distances.SetCurSel(now == std::end(radii) ? usualRadius : int(now - radii));
  kinds_->load();
  CRowsCtrl& list = *GetDlgItem<CRowsCtrl>(dialogs::SnappingPage::kinds);
  list.SetColumns({{loadString(texts::snappingKinds), 0}, {loadString(texts::snapKeyColumn), 60}});
  list.SetModel(kinds_);
  OnMarks();
  return CPropertyPage::OnInitDialog();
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
  if (const bool isOn = IsDlgButtonChecked(snaps); isOn != snapsToObjects()) {
    preferences.SetSnapToObject(isOn);
    // Guides and grid have switches of their own.
    if (isOn) preferences.SetGravityOn(true);
  }
  preferences.SetHighlightSnapNodes(IsDlgButtonChecked(marks));
  preferences.SetShowSnapScreenTip(IsDlgButtonChecked(names));
  preferences.SetGravityRadius(radii[GetDlgItem<CComboBox>(radius)->GetCurSel()].pixels);
  kinds_->store();
  CPropertyPage::OnOK();
}
