// What drawing tools do with what they have drawn.
#pragma once

#include "base/Result.h"
#include "document/Node.h"
#include "tools/base/DragTool.h"

namespace tools {

/// The box that is being dragged out: with Control its sides are equal, with Shift it grows around
/// the place where the drag began.
Rect boxOf(const Pointer& from, const Pointer& to);

/// Adds an object to the active layer as one undoable step, and selects it. It gets the fill and the
/// outline that new objects have unless it brings its own.
Result create(CZozivorView& view, document::Node node);

/// Tells the user why an operation did not happen.
void report(const Result& result);

}  // namespace tools
