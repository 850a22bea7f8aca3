// The parts of this feature.
#pragma once

#include "module/docview/DocumentCommands.h"

class WCmnUI_FrameWrkMgr;

// pathtext::install passes on the first three as functions and calls the last itself.
void addPathPresetCommands(DocumentCommands& map);
void registerPathPresetField(WCmnUI_FrameWrkMgr& frame);
void registerPathTextPanel(WCmnUI_FrameWrkMgr& frame);
void installPathPresets();
