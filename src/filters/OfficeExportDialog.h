// A picture of the drawing for letters, manuals and slides: the few choices that matter there.
#pragma once

#include "module/docview/files/Exporting.h"
#include "windows/dialogs/CDialog.h"

class WFltOfficeExportDlg : public CDialog {
 public:
  /// The areas are those of the page and of the selection, which is empty when there is none.
  WFltOfficeExportDlg(const Rect& page, const Rect& selection);

  // After OK.
  const filters::Filter* filter = nullptr;
  ComPtr<IDispatch> options;
  ExportRange range = ExportRange::currentPage;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  /// Takes what the controls say, and shows what comes of it.
  void follow();

  Rect page_;
  Rect selection_;
};
