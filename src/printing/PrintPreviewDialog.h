// The sheets in a large window. OK means that the user wants to print.
#pragma once

#include "module/printing/SheetPreviewDialog.h"

class PrintPreviewDialog : public SheetPreviewDialog {
 public:
  PrintPreviewDialog(const PrintDescription& description, PrintSettings settings);

 protected:
  bool OnInitDialog() override;

 private:
  PrintSettings settings_;
};
