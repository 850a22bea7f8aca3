/*
 * Declares what adds the bitmap commands, filters, property section and colour mask panel to the
 * program, and the selection test that commands and panel share.
 */
#pragma once

#include "framework/WCmnUI_FrameWrkMgr.h"
#include "module/docview/ViewCommands.h"

constexpr GUID colourMaskPanel = "7ef910da-e881-4f59-86ea-94456da7761d"_guid;

void addBitmapCommands(ViewCommands& map);
void addEffectCommands(ViewCommands& map);
void addMakingCommands(ViewCommands& map);
void installImageFilters();
void registerBitmapSection();
void registerColourMaskPanel(WCmnUI_FrameWrkMgr& frame);

/// Null unless one bitmap alone is selected.
const document::Node* selectedBitmap(const WVGDoc& drawing);
