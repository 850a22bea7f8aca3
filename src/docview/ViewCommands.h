// The commands of a view, a group of them in each file. WVGView's message map is made of all
// groups.
#pragma once

#include "module/app/CommandMap.h"
#include "module/docview/WVGView.h"

using ViewCommands = CommandMap<WVGView>;

void addCurveGuideCommands(ViewCommands& map);
void addBitmapCommands(ViewCommands& map);
void addContextMenuCommand(ViewCommands& map);
void addDisplayCommands(ViewCommands& map);
void addNodeCommands(ViewCommands& map);
void addNudgeCommands(ViewCommands& map);
void addPlaneCommands(ViewCommands& map);
void addTextEditCommands(ViewCommands& map);
void addWorkCommands(ViewCommands& map);
void addZoomCommands(ViewCommands& map);
