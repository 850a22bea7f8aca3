/*
 * Wraps the outline page as a dialog placed beside its subject; OK is refused while the dashes are
 * bad.
 */
#include "panels/OutlineDialog.h"

#include "windows/dialogs/Beside.h"

bool OutlineDialog::OnInitDialog() {
  const bool focusToFirst = OutlinePage::OnInitDialog();
  placeBeside(*this, subjectOnScreen);
  return focusToFirst;
}

void OutlineDialog::OnOK() {
  if (!checkDashes()) return;
  unit = GetDlgItem<WNumbox>(dialogs::Outline::widthBox)->format().unit;
  OutlinePage::OnOK();
}
