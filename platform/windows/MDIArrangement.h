// The windows of documents stand as tabs until the user arranges them. They become tabs again when
// one of them is maximised or only one is left.
#pragma once

#include "windows/CFrameWnd.h"

enum class MDIArrangement { tabs, cascade, aboveEachOther, sideBySide, minimised };

/// Minimised windows stand in a row at the bottom; the others share what is left.
void arrangeMDIChildren(CMDIFrameWnd& frame, MDIArrangement how);
bool areMDIChildrenTabs(const CMDIFrameWnd& frame);
/// Brings the window to the front whose tab lies there, if there is one.
void openMDITabAt(const CMDIFrameWnd& frame, PixelPoint at);
/// The room that they share, from its own upper left corner on.
PixelRect GetMDIClientRect(const CMDIFrameWnd& frame);
/// Whether some window is minimised, or some is not.
bool HasMDIChildWithIconicState(const CMDIFrameWnd& frame, bool iconic);
/// For idle turns.
void returnToTabsIfDue(CMDIFrameWnd& frame);
