// The commands of a view, a group in each file. WVGView's message map is made of these and of what
// features add.
#pragma once

#include "module/app/CommandMap.h"
#include "module/docview/WVGView.h"

using ViewCommands = CommandMap<WVGView>;

void addContextMenuCommand(ViewCommands& map);
void addDisplayCommands(ViewCommands& map);
void addNodeCommands(ViewCommands& map);
void addNudgeCommands(ViewCommands& map);
void addWorkCommands(ViewCommands& map);
void addZoomCommands(ViewCommands& map);
