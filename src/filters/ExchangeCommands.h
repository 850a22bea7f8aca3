// Import and export.
#pragma once

#include "module/docview/DocumentCommands.h"

void addExportCommands(DocumentCommands& map);
void addImportCommands(DocumentCommands& map);
