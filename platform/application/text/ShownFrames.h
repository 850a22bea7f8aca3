// The frames of a text that can be seen and pointed at now.
#pragma once

#include <vector>

#include "document/WNodeHandle.h"

class CZozivorView;
class TEXT;

/// On the active page, or on all pages.
bool isOnShownPage(WNodeHandle frame);
/// Those on the shown page, in the order of the text.
std::vector<WNodeHandle> shownFrames(WNodeHandle text);

/// On the shown page. Two pixels beside a frame are near enough.
bool IsPointInTextFrame(const CZozivorView& view, WNodeHandle frame, Point place);
/// The first frame of a text for which that holds.
WNodeHandle FindTextFrameAtPoint(const CZozivorView& view, const TEXT& text, Point place);
