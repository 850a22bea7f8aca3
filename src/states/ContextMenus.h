// The menu that the right button opens in a view.
#pragma once

#include "base/Geometry.h"
#include "document/WNodeHandle.h"

class WVGDoc;
class WVGView;

/// For what lies at a place of the view. It is selected first unless it is already.
void showViewContextMenu(WVGView& view, PixelPoint at);
/// The same for what is selected, wherever it is listed. `at` lies on the screen.
void showSelectionContextMenu(const WVGDoc& document, PixelPoint at);

/// By which the manual tells of what lies there.
int helpTopicAt(WVGView& view, PixelPoint at);

WNodeHandle GetContextMenuNode();
