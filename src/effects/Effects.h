// Live effects in the menus and on the bars.
#pragma once

#include "framework/WCmnUI_FrameWrkMgr.h"
#include "module/docview/DocumentCommands.h"

void registerEffectFields(WCmnUI_FrameWrkMgr& frame);
void addEffectCommands(DocumentCommands& map);
void addBlendCommands(DocumentCommands& map);
/// The command that waits for a click on a curve.
void addBlendPathPicking();
void registerEffectSections();
