#include "module/printing/PrintPreviewDialog.h"

#include "base/Strings.h"

PrintPreviewDialog::PrintPreviewDialog(const PrintDescription& described, PrintSettings settings)
    : SheetPreviewDialog(9554, described), settings_(std::move(settings)) {}

bool PrintPreviewDialog::OnInitDialog() {
  SetDlgItemText(IDOK, loadString("print.go-on"));
  SetDlgItemText(IDCANCEL, loadString("print.close"));
  print::Stock stock;
  if (settings_.printer != "") {
    if (auto abilities = print::abilitiesOf(settings_.printer.value_or("")))
      stock = abilities->stock;
  }
  (void)showSheets(description.jobFor(settings_), stock);
  return CDialog::OnInitDialog();
}
