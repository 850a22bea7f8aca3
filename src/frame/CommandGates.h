// What keeps commands from being used whatever their own handlers say.
#pragma once

#include "windows/Message.h"

class WVGDoc;

/// While a task has the drawing for itself, or the preview the screen, or the page sorter the view.
bool isCommandBlocked(UINT command);
/// Whether the user could start one of the document's own commands now.
bool CmdUIEnabled(WVGDoc& document, UINT command);
