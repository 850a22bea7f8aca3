// The panel with the saved views of the drawing: named, chosen, and what each of them brings back.
#pragma once

#include "framework/WDrawDockPPage.h"
#include "module/display/CViewMgr.h"
#include "names/dialogs/SavedViews.h"
#include "windows/controls/CRowsCtrl.h"

class WViewMgrDockWnd : public WDrawDockPPage {
 public:
  WViewMgrDockWnd();

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void Refresh() override;

 private:
  class Rows;

  CRowsCtrl& list() const { return *GetDlgItem<CRowsCtrl>(dialogs::SavedViews::views); }
  void OnSave();
  void OnGo();
  void OnDelete();
  void OnRename();
  void OnZoomButtons();
  void OnContextMenu(WPARAM window, LPARAM place);
  void updateWithChoice(CCmdUI& ui);
  void showZoomButtons();

  std::shared_ptr<Rows> rows_;
};
