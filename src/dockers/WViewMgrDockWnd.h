// The panel with the saved views of the drawing: named, chosen, and what each of them brings back.
#pragma once

#include "framework/WDrawDockPPage.h"
#include "module/display/CViewMgr.h"
#include "names/dialogs/SavedViews.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/transfer/COleDropTarget.h"

class WViewMgrDockWnd : public WDrawDockPPage {
 public:
  WViewMgrDockWnd();

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void Refresh() override;

 private:
  class Rows;
  /// Takes the row that is dragged to another place of the list.
  class Order : public COleDropTarget {
   public:
    explicit Order(WViewMgrDockWnd& panel) : panel_(panel) {}
    unsigned OnDragOver(CWnd& list, const COleDataObject& data, UINT keys, PixelPoint at) override;
    void OnDragLeave(CWnd& list) override;
    bool OnDrop(CWnd& list, const COleDataObject& data, unsigned effect, PixelPoint at) override;

   private:
    WViewMgrDockWnd& panel_;
  };

  CRowsCtrl& list() const { return *GetDlgItem<CRowsCtrl>(dialogs::SavedViews::views); }
  void OnSave();
  void OnChoose(NMROWS& chosen);
  void OnGo();
  void goToChosen();
  void OnDelete();
  void OnRename();
  bool areAllTicked(UINT command) const;
  void OnTickAll(UINT command);
  void updateTickAll(CCmdUI& ui);
  void OnZoomButtons();
  void OnDrag(NMROWS& dragged);
  void OnContextMenu(WPARAM window, LPARAM place);
  void updateWithChoice(CCmdUI& ui);
  void showZoomButtons();

  std::shared_ptr<Rows> rows_;
  Order order_{*this};
  std::optional<RowId> dragged_;
};
