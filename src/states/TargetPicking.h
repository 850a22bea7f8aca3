// Commands that need another object than the selected ones: the user clicks it.
#pragma once

#include "module/docview/DocumentCommands.h"

void addTargetCommands(DocumentCommands& map);
/// Once, before any view is made.
void initializeTargetPicking();
