// Shows what a drawing holds, to read, save and print.
#pragma once

#include "module/documentinfo/ReportRows.h"
#include "windows/dialogs/WTrackingDlg.h"

class CRowsCtrl;

class CDocInfoDialog : public WTrackingDlg {
 public:
  explicit CDocInfoDialog(WVGDoc& document);

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void ShowReport();
  void OnSaveAsText();
  void OnPrint();

  WVGDoc& document_;
  // Collected once in OnInitDialog; ticking sections doesn't count anew.
  documentinfo::Statistics statistics_;
  // Shared with the list as its model, so changed lines need a Refresh.
  std::shared_ptr<ReportRows> rows_;
  // Null until OnInitDialog; ShowReport relies on it.
  CRowsCtrl* list_ = nullptr;
};
