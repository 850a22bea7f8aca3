#include "module/objectmanager/WObjDataDockWnd.h"

#include "base/Strings.h"
#include "document/operations/ObjectData.h"
#include "framework/Commands.h"
#include "module/app/WVGApp.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "names/texts/objectmanager.h"
#include "tools/base/Creation.h"
#include "windows/controls/CButton.h"

namespace ui = dialogs::ObjectData;

const MessageMap& WObjDataDockWnd::GetMessageMap() const {
  static const auto map = MessageMapOf<WObjDataDockWnd>(WDrawDockPPage::GetMessageMap())
                              .notify(RWN_ACTIVATED, ui::fields, &WObjDataDockWnd::OnActivated)
                              .message(WM_CONTEXTMENU, [](WObjDataDockWnd&, WPARAM, LPARAM place) {
                                g_pVGApp->mainFrame()->showPanelMenu("Object data", place.point());
                              });
  return map;
}

bool WObjDataDockWnd::OnInitDialog() {
  constexpr int nameWidth = 104;
  list().SetColumns({{loadString(texts::dataField), nameWidth}, {loadString(texts::dataValue), 0}});
  list().SetModel(rows_);
  rows_->edited = [](const document::DataField& field, const std::string& text) {
    WVGDoc* const document = GetActiveVGDocIfIdle();
    const document::Node* const object = document ? objectmanager::dataTarget(*document) : nullptr;
    if (!object) return;
    const document::Subject subject(*document, {document->handle(*object)});
    tools::report(text.empty() ? LogObjectDataClearData(subject, {field.name})
                               : LogObjectDataModifyData(subject, field.name, text));
  };
  for (const int button : {ui::table, ui::editFields, ui::copyFrom, ui::clearValue, ui::clearAll}) {
    const framework::Command* const command = framework::Commands::all().find(UINT(button));
    GetDlgItem<CButton>(button)->SetIcon(command->icon);
    GetDlgItem(button)->SetToolTip(command->caption);
  }
  return WDrawDockPPage::OnInitDialog();
}

void WObjDataDockWnd::Refresh() {
  const WVGDoc* const document = GetActiveVGDoc();
  rows_->show(document);
  list().Refresh();
  const bool hasTarget = !rows_->rowsIn(topRow).empty();
  showItem(ui::fields, hasTarget);
  showItem(ui::nothing, !hasTarget);
  UpdateDialogControls();
}

void WObjDataDockWnd::OnActivated(NMROWS& cell) {
  if (cell.column == objectmanager::ObjectDataRows::value) {
    list().EditCell(cell.row, cell.column);
  } else {
    AfxGetMainWnd()->SendMessage(WM_COMMAND, cmd::editDataFields);
  }
}
