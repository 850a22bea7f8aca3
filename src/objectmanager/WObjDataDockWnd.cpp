/*
 * Shows the data fields of one object of the active drawing and writes changes back to it.
 * Refresh() passes the document and, in the advanced form, the settings of the filter controls to
 * the rows, then shows either the list or the notice that there is nothing to list. Edits come
 * back through the callbacks set in OnInitDialog(), which look up the target object afresh and log
 * an operation on it. Whether the panel is advanced is settled when it opens and decides which
 * columns and controls it has.
 */
#include "module/objectmanager/WObjDataDockWnd.h"

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/operations/ObjectData.h"
#include "framework/Commands.h"
#include "module/app/WVGApp.h"
#include "module/frame/CMainFrame.h"
#include "module/objectmanager/AdvancedData.h"
#include "names/commands.h"
#include "names/texts/objectmanager.h"
#include "tools/base/Creation.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"

namespace ui = dialogs::ObjectData;

const MessageMap& WObjDataDockWnd::GetMessageMap() const {
  // The filter controls are connected to Refresh() itself: it reads their state each time, so a
  // click needs no handler of its own.
  static const auto map = MessageMapOf<WObjDataDockWnd>(WDrawDockPPage::GetMessageMap())
                              .control(CBN_SELCHANGE, ui::target, &WObjDataDockWnd::Refresh)
                              .command(ui::types01, &WObjDataDockWnd::Refresh)
                              .command(ui::types23, &WObjDataDockWnd::Refresh)
                              .command(ui::onlyWithValue, &WObjDataDockWnd::Refresh)
                              .update(ui::types01, &WObjDataDockWnd::OnUpdateSwitch)
                              .update(ui::types23, &WObjDataDockWnd::OnUpdateSwitch)
                              .update(ui::onlyWithValue, &WObjDataDockWnd::OnUpdateSwitch)
                              .notify(RWN_ACTIVATED, ui::fields, &WObjDataDockWnd::OnActivated)
                              .notify(RWN_COLUMNWIDTH, ui::fields, &WObjDataDockWnd::OnColumnWidth)
                              .message(WM_CONTEXTMENU, [](WObjDataDockWnd&, WPARAM, LPARAM place) {
                                g_pVGApp->mainFrame()->showPanelMenu("Object data", place.point());
                              });
  return map;
}

bool WObjDataDockWnd::OnInitDialog() {
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  std::vector<RowColumn> columns{
      {loadString(texts::dataField), preferences.GetODMListNameColumnWidth()},
      {loadString(texts::dataValue), 0}};
  // Asked once, before columns and controls are set up; Refresh() later relies on it to know
  // whether the filter counts.
  isAdvanced_ = objectmanager::isDataAdvanced();
  if (isAdvanced_) {
    constexpr int typeWidth = 40;
    columns.push_back({loadString(texts::dataType), typeWidth});
    columns.push_back(
        {loadString(texts::dataConstraint), preferences.GetODMListConstraintColumnWidth()});
  }
  list().SetColumns(columns);
  for (const int each : {ui::target, ui::types01, ui::types23, ui::onlyWithValue}) {
    showItem(each, isAdvanced_);
  }
  // Both groups of types start switched on; otherwise the filter would leave them out from the
  // beginning.
  for (const int each : {ui::types01, ui::types23}) CheckDlgButton(each, BST_CHECKED);
  GetDlgItem<CButton>(ui::onlyWithValue)->SetIcon("view-filter");
  list().SetModel(rows_);
  // Finds the document and the object at the time of the edit, as both may have changed since the
  // panel opened. Without an idle document or a target the edit is dropped silently.
  const auto change = [](const auto& log) {
    WVGDoc* const document = GetActiveVGDocIfIdle();
    const document::Node* const object = document ? objectmanager::dataTarget(*document) : nullptr;
    if (object) tools::report(log(document::Subject(*document, {document->handle(*object)})));
  };
  // Emptying a cell clears the field's data and does not store an empty text.
  rows_->edited = [change](const document::DataField& field, const std::string& text) {
    change([&](const document::Subject& object) {
      return text.empty() ? LogObjectDataClearData(object, {field.name})
                          : LogObjectDataModifyData(object, field.name, text);
    });
  };
  // A tick gives the object the field; taking it away clears the data, just as an empty text does.
  rows_->ticked = [change](const document::DataField& field, bool on) {
    change([&](const document::Subject& object) {
      return on ? LogObjectDataFieldAdd(object, {field.name})
                : LogObjectDataClearData(object, {field.name});
    });
  };
  for (const int button : {ui::table, ui::editFields, ui::copyFrom, ui::clearValue, ui::clearAll}) {
    // The buttons' numbers are also those of commands, which supply icon and caption. A button
    // added here has to have a registered command, since the result is dereferenced.
    const framework::Command* const command = framework::Commands::all().find(UINT(button));
    GetDlgItem<CButton>(button)->SetIcon(command->icon);
    GetDlgItem(button)->SetToolTip(command->caption);
  }
  return WDrawDockPPage::OnInitDialog();
}

void WObjDataDockWnd::showTargets(const WVGDoc* document) {
  auto& list = *GetDlgItem<CComboBox>(ui::target);
  // Has to be read before ResetContent() empties the box.
  const std::string chosen = filter().target;
  const std::vector<std::string> targets =
      document ? objectmanager::targetsIn(document->version()) : std::vector<std::string>();
  list.ResetContent();
  list.AddString(loadString(texts::dataAllTargets));
  for (const std::string& each : targets) list.AddString(each);
  const auto place = std::ranges::find(targets, chosen);
  // Entry 0 stands for all targets, so the others are shifted by one: the second target is entry
  // 2. A target that is gone falls back to 0.
  list.SetCurSel(place == targets.end() ? 0 : int(place - targets.begin()) + 1);
}

objectmanager::ObjectDataRows::Filter WObjDataDockWnd::filter() const {
  const auto& targets = *GetDlgItem<CComboBox>(ui::target);
  // The first entry and no entry at all both give an empty target.
  return {.target = targets.GetCurSel() > 0 ? targets.GetLBText(targets.GetCurSel()) : "",
          .withTypes01 = IsDlgButtonChecked(ui::types01) == BST_CHECKED,
          .withTypes23 = IsDlgButtonChecked(ui::types23) == BST_CHECKED,
          .onlyWithValue = IsDlgButtonChecked(ui::onlyWithValue) == BST_CHECKED};
}

void WObjDataDockWnd::Refresh() {
  const WVGDoc* const document = GetActiveVGDoc();
  // Comes before filter(), which reads the choice from this box.
  if (isAdvanced_) showTargets(document);
  rows_->show(document, isAdvanced_ ? std::optional(filter()) : std::nullopt);
  list().Refresh();
  const bool hasTarget = !rows_->rowsIn(topRow).empty();
  showItem(ui::fields, hasTarget);
  showItem(ui::nothing, !hasTarget);
  UpdateDialogControls();
}

// The widths go to the application's preferences. That of the type column is fixed and not kept.
void WObjDataDockWnd::OnColumnWidth(NMROWS& column) {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  using Rows = objectmanager::ObjectDataRows;
  if (column.column == Rows::field) preferences.SetODMListNameColumnWidth(column.width);
  if (column.column == Rows::value) preferences.SetODMListValueColumnWidth(column.width);
  if (column.column == Rows::constraint) preferences.SetODMListConstraintColumnWidth(column.width);
}

void WObjDataDockWnd::OnActivated(NMROWS& cell) {
  // Values are edited in place; activating another column opens the editing of the fields
  // themselves.
  if (cell.column == objectmanager::ObjectDataRows::value) {
    list().EditCell(cell.row, cell.column);
  } else {
    AfxGetMainWnd()->SendMessage(WM_COMMAND, cmd::editDataFields);
  }
}
