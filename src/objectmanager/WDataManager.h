// The window with the table of object data: values are typed as in a spreadsheet, exchanged with
// one, and printed.
#pragma once

#include "document/Selection.h"
#include "module/objectmanager/DataTable.h"
#include "names/dialogs/DataSheet.h"
#include "windows/controls/CSheetCtrl.h"
#include "windows/dialogs/WTrackingDlg.h"

class WDataManager : public WTrackingDlg {
 public:
  /// For what is selected in the drawing.
  explicit WDataManager(WVGDoc& document);

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  bool OnCommand(WPARAM wParam, LPARAM lParam) override;
  bool PreTranslateMessage(MSG& message) override;
  void OnOK() override { OnCancel(); }
  void OnCancel() override;

 private:
  CSheetCtrl& sheet() const { return *GetDlgItem<CSheetCtrl>(dialogs::DataSheet::sheet); }
  /// The field of the only column in which cells are chosen; null for none.
  const document::DataField* chosenField() const;
  void showColumns();
  void refresh();
  /// What depends on the cell with the cursor, and on the history.
  void showState();
  /// With members of groups, or without.
  void listAgain();

  void OnChoice(NMSHEET& change);
  /// Takes what was typed into the line above the table.
  void OnLineLeft();
  void OnColumnWidth(NMSHEET& change);
  void OnRequest(NMSHEET& request);
  void OnOptions();
  void OnStep(UINT command);
  void OnCopy() { (void)copy(); }
  bool copy() const;
  void OnCut();
  void OnPaste();
  void OnClear();
  void OnPrint();
  void OnFields();
  void OnFormat();
  void OnSwitch(UINT command);
  void OnLook(UINT command);
  void OnDepth(UINT command);
  void updateSwitch(CCmdUI& ui);
  void updateLook(CCmdUI& ui);

  WVGDoc& document_;
  std::shared_ptr<objectmanager::DataTable> table_;
  /// Before the window opened; the objects are selected again when it closes.
  document::Selection objects_;
};
