// The commands that belong to no drawing. Each group stands in the folder of its subject; WVGApp's
// message map is made of all groups, so a new one needs its line here and there.
#pragma once

#include "module/app/WVGApp.h"
#include "windows/MessageMap.h"

using AppCommands = MessageMapOf<WVGApp>;

void addFileCommands(AppCommands& map);
void addToolCommands(AppCommands& map);
void addToolGroupCommands(AppCommands& map);
void addWindowCommands(AppCommands& map);

/// What every update handler of the application answers with: a command that makes sense is still
/// disabled while the page sorter has the view for itself, unless it can be used there.
void updateCommandEnable(CCmdUI& ui, bool wanted);
