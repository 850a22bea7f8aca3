#pragma once

#include "module/docview/ViewCommands.h"

namespace links {

/// Pictures that follow files.
void addPictureCommands(ViewCommands& map);
/// Files of other programs in the drawing.
void addEmbeddedCommands(ViewCommands& map);

/// Files that are pasted as they are, or that no filter reads.
void takeOtherFiles();
/// Once, before any view is made.
void initializeChartTool();

void registerLinksPage();
/// Of the object's properties.
void registerFileSection();

}  // namespace links
