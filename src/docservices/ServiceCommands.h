// Files, the clipboard.
#pragma once

#include "module/app/AppCommands.h"
#include "module/docview/DocumentCommands.h"

// The overloads are told apart by the type of map alone, so one name serves application and
// document.
void addFileCommands(AppCommands& map);
void addFileCommands(DocumentCommands& map);
void addSendToCommands(AppCommands& map);
void addClipboardCommands(DocumentCommands& map);

/// Among the options.
void registerBackupPage();
