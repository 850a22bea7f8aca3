// The parts of this feature.
#pragma once

#include "module/docview/DocumentCommands.h"

class WCmnUI_FrameWrkMgr;

void addStyleCommands(DocumentCommands& map);
/// Ten styles of a drawing can have shortcuts of their own. Before there are bars.
void offerStyleKeys();
/// Of '0' to '9'; the command's name where the user has taken it away.
std::string shortcutOf(char hotKey);
/// Before any drawing is made.
void installStylePicking();
/// From the panel: the object that the user clicks next gives its look to a style.
void updateStyleFromNextObject(WVGDoc& document, const std::string& style);
void registerStylesPage();
/// Opens the options there.
void editStyle(const std::string& style);
void registerStyleField(WCmnUI_FrameWrkMgr& frame);
void registerObjectStylesPanel(WCmnUI_FrameWrkMgr& frame);
void registerColourStylesPanel(WCmnUI_FrameWrkMgr& frame);

void installLookPresets();
void addPresetCommands(DocumentCommands& map);
void registerPresetFields(WCmnUI_FrameWrkMgr& frame);
void registerPresetsPanel(WCmnUI_FrameWrkMgr& frame);
