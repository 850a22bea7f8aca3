#include "module/objectmanager/WObjMgrDockWnd.h"

#include "document/DocumentData.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "tools/base/Creation.h"

WObjMgrDockWnd::WObjMgrDockWnd() : WDrawDockPPage(dialogs::objectManager) {}

const MessageMap& WObjMgrDockWnd::GetMessageMap() const {
  static const auto map =
      MessageMapOf<WObjMgrDockWnd>(WDrawDockPPage::GetMessageMap())
          .notify(RWN_SELCHANGED, dialogs::ObjectManager::tree, &WObjMgrDockWnd::OnChoice);
  return map;
}

bool WObjMgrDockWnd::OnInitDialog() {
  tree().SetModel(rows_);
  return WDrawDockPPage::OnInitDialog();
}

void WObjMgrDockWnd::Refresh() {
  const WVGDoc* const document = GetActiveVGDoc();
  rows_->show(document ? std::optional(document->latest()) : std::nullopt);
  tree().Refresh();
  if (!document) return;
  // Only where the user comes to: he may close it again. What is empty cannot be opened yet.
  const document::DocumentData& data = document->version().data();
  for (auto& [opened, now] : {std::pair(&openedPage_, document->handle(data.activePage)),
                              std::pair(&openedLayer_, document->handle(data.activeLayer))}) {
    if (*opened == now || !rows_->hasRows(now.GetStaticID())) continue;
    *opened = now;
    tree().Expand(now.GetStaticID());
  }
  tree().SelectRows(document->selection().ids(),
                    g_pVGApp->GetAppPrefs().GetExpandToShowSelection());
}

LRESULT WObjMgrDockWnd::OnChoice(NMROWS& chosen) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document) return 0;
  std::vector<document::NodeId> objects;
  for (const RowId row : tree().selectedRows()) {
    const document::Node* const node = document->version().find(row);
    if (node && !isStructural(node->treeNodeType)) objects.push_back(row);
  }
  document->TreeMgr()->restore(document::Selection(objects));
  const WNodeHandle node = document->handle(chosen.row);
  if (node.IsLayer()) document->SetActiveLayer(node);
  if (node.IsPage()) tools::report(document->SetCurrentPage(node));
  return 0;
}
