/*
 * Wraps a single colour page in a sheet without tabs or an Apply button, and hands out its colour
 * on OK.
 */
#include "panels/ColourDialog.h"

#include "base/Strings.h"
#include "names/texts/status.h"
#include "windows/dialogs/Beside.h"

ColourDialog::ColourDialog(const colour::Colour& before, const std::string& title)
    : CPropertySheet(title.empty() ? loadString(texts::colourTitle) : title),
      colour(before),
      page_(before) {
  // Posted, so that the page's handler has returned before the dialog closes.
  page_.onDone = [this] { PostMessage(WM_COMMAND, IDOK); };
  page_.onChange = [this] {
    if (onChange) onChange(page_.colour());
  };
  AddPage(page_);
}

ColourDialog::~ColourDialog() {
  // The page is a member and dies before the base class, which must not keep it.
  RemovePage(page_);
}

bool ColourDialog::OnInitDialog() {
  showItem(ID_APPLY_NOW, false);
  showItem(sheetTabs, false);
  const bool focusToFirst = CPropertySheet::OnInitDialog();
  placeBeside(*this, subjectOnScreen);
  return focusToFirst;
}

void ColourDialog::OnOK() {
  if (!page_.OnKillActive()) return;
  colour = page_.colour();
  CPropertySheet::OnOK();
}
