// The panels for technical drawing, and the commands that open them.
#pragma once

#include "module/frame/FrameCommands.h"

namespace technical {

void registerPanels(WCmnUI_FrameWrkMgr& frame);
void addPanelCommands(FrameCommands& map);

}  // namespace technical
