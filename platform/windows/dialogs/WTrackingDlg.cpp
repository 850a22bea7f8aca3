/*
 * Restores the place after the base's OnInitDialog, and saves it in DestroyWindow before the base
 * ends the window.
 */
#include "windows/dialogs/WTrackingDlg.h"

#include "windows/dialogs/WindowPositions.h"

bool WWindowPosRecord::Restore() {
  saved_ = false;
  return owner_ && windowPositions::restore(*owner_, name_);
}

void WWindowPosRecord::Save(int page) {
  // A second DestroyWindow finds saved_ set and writes nothing. Restore clears it for the next
  // opening.
  if (owner_ && *owner_ && !std::exchange(saved_, true)) {
    windowPositions::remember(*owner_, name_, page);
  }
}

int WWindowPosRecord::lastPage() const {
  return owner_ ? windowPositions::lastPage(name_) : -1;
}

bool WTrackingDlg::DestroyWindow() {
  place_.Save();
  return CDialog::DestroyWindow();
}

bool WTrackingDlg::OnInitDialog() {
  const bool focusToFirst = CDialog::OnInitDialog();
  place_.Restore();
  return focusToFirst;
}

void WTrackingDlg::CenterIfNotRestored(CWnd* over) {
  if (!place_.Restore() && over) CenterWindow(over);
}

bool WTrackingPropSheet::DestroyWindow() {
  place_.Save(GetActiveIndex());
  return CPropertySheet::DestroyWindow();
}

bool WTrackingPropSheet::OnInitDialog() {
  // Settled before the base opens the first page. If page 5 is remembered and 3 are left, it
  // becomes 2; if none is known it stays -1.
  if (firstPage_ < 0) firstPage_ = std::min(place_.lastPage(), GetPageCount() - 1);
  const bool focusToFirst = CPropertySheet::OnInitDialog();
  place_.Restore();
  return focusToFirst;
}
