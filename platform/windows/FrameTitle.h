// What the title of a document's window says.
#pragma once

#include <string>

#include "windows/CFrameWnd.h"

/// The document's title, with the number of the window where it has several, and a star while it
/// has unsaved changes.
std::string frameTitle(const CDocument& document, int window = 0);
/// That of a document's own window: files of one name are told apart by their folders.
std::string frameTitle(const CMDIChildWnd& window);
/// For idle turns: titles follow what was changed or saved.
void updateFrameTitles(const CMDIFrameWnd& frame);
