// The parts of this feature.
#pragma once

#include "module/docview/DocumentCommands.h"

class WCmnUI_FrameWrkMgr;

void addSymbolCommands(DocumentCommands& map);
void registerSymbolsPanel(WCmnUI_FrameWrkMgr& frame);
