// The panel on which the selected objects become lenses.
#pragma once

#include "framework/WCmnUI_FrameWrkMgr.h"
#include "module/frame/FrameCommands.h"

void registerLensPanel(WCmnUI_FrameWrkMgr& frame);
void addLensCommands(FrameCommands& map);
