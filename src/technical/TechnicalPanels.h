// The panels for technical drawing, and the commands that open them.
#pragma once

#include "module/docview/DocumentCommands.h"
#include "module/frame/FrameCommands.h"

namespace technical {

void registerPanels(WCmnUI_FrameWrkMgr& frame);
void addPanelCommands(FrameCommands& map);
/// Each opens the panel for shaping on its operation.
void addShapingPanelCommands(DocumentCommands& map);

}  // namespace technical
