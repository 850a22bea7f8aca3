// Commands for what the objects of a drawing say of themselves.
#pragma once

#include "module/docview/DocumentCommands.h"
#include "module/frame/FrameCommands.h"

void addDataCommands(DocumentCommands& map);
/// Those about the row of the panel where the keyboard is.
void addDataPanelCommands(FrameCommands& map);
