// Pages as a PDF file for a printing shop: with bleed and marks, and in the colours of print.
#pragma once

#include "module/printing/SheetPreviewDialog.h"

class PublishDialog : public SheetPreviewDialog {
 public:
  explicit PublishDialog(const PrintDescription& description);

  /// But for its file. What was chosen stands there again when the dialog is opened once more.
  print::Job job;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void OnNumbers();
  void follow();
  /// That of the colour management.
  bool hasPress() const;

  PrintSettings::Range range_ = PrintSettings::Range::all;
  std::string numbers_;
  /// The controls are being filled.
  bool isShowing_ = true;
};
