/*
 * Counts open dialogs: the first disables the main window, and only the end of the last enables it
 * again.
 */
#include "windows/dialogs/DialogTurn.h"

#include "windows/CWinApp.h"

namespace {

int open = 0;

void tell(bool isEnabled) {
  if (CWnd* const main = AfxGetMainWnd()) main->SendMessage(WM_ENABLE, isEnabled);
}

}  // namespace

DialogTurn::DialogTurn() {
  if (open++ == 0) tell(false);
}

DialogTurn::~DialogTurn() {
  if (--open == 0) tell(true);
}

bool DialogTurn::isAny() {
  return open > 0;
}
