// The groups of what this feature brings. Each registers its own.
#pragma once

#include "module/docview/DocumentCommands.h"

class WCmnUI_FrameWrkMgr;

namespace web {

/// On bars, and among the properties of objects.
void registerLinkFields(WCmnUI_FrameWrkMgr& frame);
void registerLinkSection();
void addLinkCommands(DocumentCommands& map);
void addLinkMenu(DocumentCommands& map);

void addPublishCommands(DocumentCommands& map);

/// The panel with all objects that links can lead to.
void registerBookmarksPanel(WCmnUI_FrameWrkMgr& frame);
/// Controls of web forms: the tool that places them, and what is set for them.
void addFormTool();
void registerFormFields(WCmnUI_FrameWrkMgr& frame);
void registerFormSections();
/// Files and applets that web pages show by themselves.
void addActiveTool();
void registerActiveSection();

/// Marks in the drawing for who wants to see where its links are.
void showLinkAreas();

}  // namespace web
