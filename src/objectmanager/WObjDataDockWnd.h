// The panel with what the selected object says of itself: its part number, its material.
#pragma once

#include "framework/WDrawDockPPage.h"
#include "module/objectmanager/ObjectDataRows.h"
#include "names/dialogs/ObjectData.h"
#include "windows/controls/CRowsCtrl.h"

class WObjDataDockWnd : public WDrawDockPPage {
 public:
  WObjDataDockWnd() : WDrawDockPPage(dialogs::objectData) {}

  /// Null when no row has the keyboard.
  const document::DataField* currentField() const { return rows_->fieldAt(list().currentRow()); }

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void Refresh() override;

 private:
  CRowsCtrl& list() const { return *GetDlgItem<CRowsCtrl>(dialogs::ObjectData::fields); }
  void showTargets(const WVGDoc* document);
  objectmanager::ObjectDataRows::Filter filter() const;
  void OnActivated(NMROWS& cell);
  void OnColumnWidth(NMROWS& column);
  /// Those that choose fields belong to the panel alone, and stay as the user sets them.
  void OnUpdateSwitch(CCmdUI& state) { state.SetCheck(IsDlgButtonChecked(int(state.m_nID))); }

  /// With types and constraints.
  bool isAdvanced_ = false;
  std::shared_ptr<objectmanager::ObjectDataRows> rows_ =
      std::make_shared<objectmanager::ObjectDataRows>();
};
