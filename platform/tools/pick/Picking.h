// Which objects a click, a frame or the Tab key selects.
#pragma once

#include "document/Version.h"
#include "tools/base/DragTool.h"

class CZozivorDoc;

namespace tools {

/// What a click there selects: with Alt what lies below the selected object, with Control the next
/// smaller part of a group. Null for nothing.
const document::Node* pickedAt(const CZozivorView& view, const Pointer& at);

/// Whether the pointer is on something that is selected, or within its outline.
bool isOnSelection(const CZozivorView& view, Point place);

/// Adds an object to the selection, or takes it out, a body by any of its sides. Locked ones are
/// not mixed with others.
void toggleSelected(CZozivorDoc& document, const document::Node& object);

/// Adds what lies within a frame, or what the frame touches.
void selectInFrame(CZozivorDoc& document, const Rect& frame, bool touching);

/// Walks from back to front through the objects of the page, or through the members of a group.
void selectNext(CZozivorDoc& document, bool backwards);

}  // namespace tools
