#include "module/printing/PrintPreviewDialog.h"

#include "base/Strings.h"
#include "names/dialogs/PrintPreview.h"
#include "names/texts/print.h"

PrintPreviewDialog::PrintPreviewDialog(const PrintDescription& described, PrintSettings settings)
    : SheetPreviewDialog(dialogs::printPreview, described),
      settings_(described.possible(std::move(settings))) {}

bool PrintPreviewDialog::OnInitDialog() {
  SetDlgItemText(IDOK, loadString(texts::printGoOn));
  SetDlgItemText(IDCANCEL, loadString(texts::printClose));
  print::Stock stock;
  if (settings_.printer != "") {
    if (auto abilities = print::abilitiesOf(settings_.printer.value_or("")))
      stock = abilities->stock;
  }
  (void)showSheets(description.jobFor(settings_), stock);
  return CDialog::OnInitDialog();
}
