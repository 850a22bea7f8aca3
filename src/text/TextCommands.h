// The commands and fields for text.
#pragma once

#include "module/docview/DocumentCommands.h"
#include "module/docview/ViewCommands.h"
#include "module/frame/PropertyFields.h"

void addTextFormatCommands(DocumentCommands& map);
void addTextObjectCommands(DocumentCommands& map);
void addTextEditCommands(ViewCommands& map);
void registerTextFields(WCmnUI_FrameWrkMgr& frame);
