#include "panels/ColourDialog.h"

#include "base/Strings.h"

ColourDialog::ColourDialog(const colour::Colour& before)
    : CPropertySheet(loadString("colour.title")), colour(before), page_(before) {
  AddPage(page_);
}

ColourDialog::~ColourDialog() {
  RemovePage(page_);
}

bool ColourDialog::OnInitDialog() {
  showItem(ID_APPLY_NOW, false);
  showItem(sheetTabs, false);
  return CPropertySheet::OnInitDialog();
}

void ColourDialog::OnOK() {
  if (!page_.OnKillActive()) return;
  colour = page_.colour();
  CPropertySheet::OnOK();
}
