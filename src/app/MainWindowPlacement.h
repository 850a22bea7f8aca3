// The main window comes back where it was.
#pragma once

class CWnd;

/// Shows the window at its last place, moved onto a screen that is there.
void restoreMainWindow(CWnd& window, int showCommand);
void rememberMainWindow(const CWnd& window);
