// The parts of this feature.
#pragma once

#include "module/docview/DocumentCommands.h"

class WCmnUI_FrameWrkMgr;

void registerInsertCharacterPanel(WCmnUI_FrameWrkMgr& frame);
void registerSymbolState();
/// Adds the selected object as a character to a font.
void addFontCharacterCommand(DocumentCommands& map);
