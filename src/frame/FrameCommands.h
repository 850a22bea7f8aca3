// The commands of the main window, a group in each file. CMainFrame's message map is made of these
// and of what features add.
#pragma once

#include "module/app/CommandMap.h"
#include "module/frame/CMainFrame.h"

using FrameCommands = CommandMap<CMainFrame>;

void addBarCommands(FrameCommands& map);
/// The options on which the user changes them.
void registerCustomisePages(CMainFrame& frame);
void registerWorkspacePage(CMainFrame& frame);
void addFillCommands(FrameCommands& map);
void addOutlineCommands(FrameCommands& map);
void addPaletteCommands(FrameCommands& map);
void addStyleListCommands(FrameCommands& map);
