// The commands and fields for text.
#pragma once

#include "module/app/AppCommands.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/ViewCommands.h"
#include "module/frame/PropertyFields.h"

void addTextFrameCommands(AppCommands& map);
void addTextFormatCommands(DocumentCommands& map);
void addTextObjectCommands(DocumentCommands& map);
void addTextEditCommands(ViewCommands& map);
void registerTextFields(WCmnUI_FrameWrkMgr& frame);
void addTextOptionsCommand(AppCommands& map);
void registerTextOptionPages();
void registerTextSections();
