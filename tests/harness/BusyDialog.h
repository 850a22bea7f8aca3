// The dialog of work that takes long: on a slow machine it comes in every test, and goes by itself.
// Whoever answers dialogs leaves it alone, for it only offers to stop.
#pragma once

#include "names/dialogs/Busy.h"
#include "windows/dialogs/CDialog.h"
#include "windows/native/TestDialogs.h"

inline bool isBusyDialogOpen() {
  const auto* const dialog = dynamic_cast<CDialog*>(test_input::openDialog());
  return dialog && dialog->templateId() == dialogs::busy;
}
