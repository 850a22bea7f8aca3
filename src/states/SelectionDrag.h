// Dragging objects out of a view with the right button: to another place, another drawing or
// another program.
#pragma once

#include "base/Geometry.h"

class WVGDoc;
class WVGView;

/// Takes the object at a place of the view, or what is selected with it, and returns when the user
/// has let go. Nothing happens where there is no object, or in tools that have a use of their own
/// for the button.
void DragSelectionFromView(WVGView& view, PixelPoint from);
/// The same for what is selected, as if it had been taken at a place of the page. Answers what
/// became of it, as COleDataSource does.
unsigned DragSelection(WVGView& view, Point from);
/// Where the last drag began.
Point GetDragPoint();

/// Whether what is being dragged comes from this drawing.
bool isDraggedFrom(const WVGDoc& document);
/// It has found its place in the drawing where it came from, so nothing leaves that.
void keepDragged();
/// Lets it come to lie at the place where it was dropped, or a copy of it.
bool dropDragged(WVGDoc& document, Point at, bool leavesOriginals);
