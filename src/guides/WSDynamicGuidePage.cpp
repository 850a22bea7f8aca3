/*
 * Edits the switches of dynamic guides, the spacing of their ticks and a list of angles with a
 * preview. The angles are parsed from the application's preferences into a sorted vector that the
 * row model reads and changes directly. Adding, removing and ticking work on this copy, followed
 * by a refresh of the list or the preview. Only OnOK turns it back into text and stores it.
 */
#include "module/guides/WSDynamicGuidePage.h"

#include <algorithm>

#include "application/RulerFormat.h"
#include "base/Strings.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/OptionPages.h"
#include "names/commands.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/controls/WNumbox.h"

using document::GuideAngle;
using enum dialogs::DynamicGuidesPage::Control;

/// A row is the place of its angle.
class WSDynamicGuidePage::Rows : public RowModel {
 public:
  // The model keeps a reference to the page and no data of its own, so it must not be used after
  // the page is gone.
  explicit Rows(WSDynamicGuidePage& page) : page_(page) {}

  std::vector<RowId> rowsIn(RowId) const override {
    // Made anew on each call, as rows shift when an angle is added or removed. A RowId is
    // therefore good only until the next change of the vector.
    std::vector<RowId> rows(page_.angles_.size());
    for (std::size_t row = 0; row < rows.size(); ++row) rows[row] = row;
    return rows;
  }
  RowCell cell(RowId row, int) const override {
    const GuideAngle& angle = page_.angles_[row];
    // Four decimals, as in the box where angles are typed, so a row shows what was entered.
    return {.text = units::format(angle.degrees, Unit::degree, {.decimals = 4}),
            .tick = angle.isShown};
  }
  void tick(RowId row, int, bool on) override {
    // Changes the page's copy only; the preferences wait for OnOK.
    page_.angles_[row].isShown = on;
    page_.preview_.Invalidate();
  }

 private:
  WSDynamicGuidePage& page_;
};

WSDynamicGuidePage::WSDynamicGuidePage()
    : PreferencePage(dialogs::dynamicGuidesPage,
                     {{guides, &WPrefsApp::GetDynamicGuideOn, &WPrefsApp::SetDynamicGuideOn},
                      {extends, &WPrefsApp::GetExtendDynamicGuideAlongSegment,
                       &WPrefsApp::SetExtendDynamicGuideAlongSegment},
                      {parallels, &WPrefsApp::GetGenerateParallelGuides,
                       &WPrefsApp::SetGenerateParallelGuides},
                      {angleTip, &WPrefsApp::GetShowAngleTip, &WPrefsApp::SetShowAngleTip},
                      {distanceTip, &WPrefsApp::GetShowDistanceScreenTip,
                       &WPrefsApp::SetShowDistanceScreenTip},
                      {ticks, &WPrefsApp::GetUseDynamicTicks, &WPrefsApp::SetUseDynamicTicks}}),
      angles_(document::guideAnglesIn(g_pVGApp->GetAppPrefs().GetDynamicGuideAngles())),
      rows_(std::make_shared<Rows>(*this)) {
  // OnAdd() searches with lower_bound, which needs ascending order from the start.
  std::ranges::sort(angles_, {}, &GuideAngle::degrees);
}

const MessageMap& WSDynamicGuidePage::GetMessageMap() const {
  static const auto map = MessageMapOf<WSDynamicGuidePage>(PreferencePage::GetMessageMap())
                              .command(add, &WSDynamicGuidePage::OnAdd)
                              .command(removeChosen, &WSDynamicGuidePage::OnRemove)
                              .command(showAll, &WSDynamicGuidePage::OnShow)
                              .command(hideAll, &WSDynamicGuidePage::OnShow)
                              .notify(RWN_SELCHANGED, dialogs::DynamicGuidesPage::angles,
                                      &WSDynamicGuidePage::OnChoice);
  return map;
}

bool WSDynamicGuidePage::OnInitDialog() {
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  const WVGDoc* const drawing = GetActiveVGDoc();
  // Spacing is shown in the ruler units of the open drawing, or in those for new documents if none
  // is open.
  const WPrefsDoc& rulers =
      drawing ? drawing->version().preferences() : g_pVGApp->GetDefaultDocPrefs();
  NumberFormat distances = drawnLength(rulers, {10, 10'000'000});
  distances.units = units::lengths();
  GetDlgItem<WNumbox>(spacing)->Initialize(std::move(distances), preferences.GetTicksSpacing());
  // Angles are compared as plain numbers: -90 and 270 are two entries, for nothing here brings
  // them to one turn.
  GetDlgItem<WNumbox>(angle)->Initialize(
      {.range = {-360, 360}, .unit = Unit::degree, .text = {.decimals = 4}}, 10);
  CRowsCtrl& list = *GetDlgItem<CRowsCtrl>(dialogs::DynamicGuidesPage::angles);
  list.SetColumns({{"", 0}});
  list.SetModel(rows_);
  preview_.SubclassDlgItem(dialogs::DynamicGuidesPage::preview, *this);
  ShowKeyOf(cmd::dynamicGuides, *this, guides);
  // Needs the model and the preview in place. At the start it sets the button for removing and
  // tells the preview what is chosen.
  OnChoice();
  return PreferencePage::OnInitDialog();
}

void WSDynamicGuidePage::OnChoice() {
  const auto chosen = GetDlgItem<CRowsCtrl>(dialogs::DynamicGuidesPage::angles)->selectedRows();
  enableItem(removeChosen, !chosen.empty());
  // The index one past the last angle stands for no choice.
  preview_.choose(chosen.empty() ? angles_.size() : std::size_t(chosen.front()));
}

void WSDynamicGuidePage::OnAdd() {
  const double degrees = GetDlgItem<WNumbox>(angle)->GetValue();
  // With 0, 30 and 90 in the list, 45 finds the place of 90 and becomes row 2. A second 30 finds
  // row 1, adds nothing and is only selected. The row is worked out before the insertion, which
  // makes the iterator invalid.
  const auto place = std::ranges::lower_bound(angles_, degrees, {}, &GuideAngle::degrees);
  const auto row = RowId(place - angles_.begin());
  if (place == angles_.end() || place->degrees != degrees) angles_.insert(place, {degrees});
  CRowsCtrl& list = *GetDlgItem<CRowsCtrl>(dialogs::DynamicGuidesPage::angles);
  list.Refresh();
  list.SelectRows({row});
  OnChoice();
}

void WSDynamicGuidePage::OnRemove() {
  CRowsCtrl& list = *GetDlgItem<CRowsCtrl>(dialogs::DynamicGuidesPage::angles);
  const std::vector<RowId> chosen = list.selectedRows();
  if (chosen.empty()) return;
  // Only the first selected row goes. The refresh must follow, since the rows after it have moved
  // up by one.
  angles_.erase(angles_.begin() + std::ptrdiff_t(chosen.front()));
  list.Refresh();
  OnChoice();
}

void WSDynamicGuidePage::OnShow(UINT button) {
  // Both buttons come here, and the one pressed tells whether the angles are shown or hidden.
  for (GuideAngle& each : angles_) each.isShown = button == showAll;
  GetDlgItem<CRowsCtrl>(dialogs::DynamicGuidesPage::angles)->Refresh();
  preview_.Invalidate();
}

void WSDynamicGuidePage::OnOK() {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  preferences.SetTicksSpacing(toUnit(GetDlgItem<WNumbox>(spacing)->GetValue()));
  // textOf() writes the form that guideAnglesIn() reads when the page is next made.
  preferences.SetDynamicGuideAngles(document::textOf(angles_));
  PreferencePage::OnOK();
}
