// The commands that belong to no drawing, a group in each file. WVGApp's message map is made of
// these and of what features add.
#pragma once

#include "module/app/CommandMap.h"
#include "module/app/WVGApp.h"

using AppCommands = CommandMap<WVGApp>;

void addDefaultSettingsCommand(AppCommands& map);
void addLauncherCommands(AppCommands& map);
void addSnappingCommands(AppCommands& map);
void addToolCommands(AppCommands& map);
void addToolGroupCommands(AppCommands& map);
void addWindowCommands(AppCommands& map);

/// Whether the page sorter has the view for itself, and the command is of no use there.
bool isUselessInPageSorter(UINT command);
/// What every update handler of the application answers with: a command that makes sense is still
/// disabled by the page sorter, and while the preview has the screen.
void updateCommandEnable(CCmdUI& ui, bool wanted);
