// The nine places of a box that positions and sizes in bars and panels refer to. The user counts
// them row by row from the upper left corner, as the preference Anchor keeps them; 0 is none in
// particular, and means the middle.
#pragma once

#include "base/Geometry.h"

class WVGDoc;

/// The box whose position that is, around what is selected: of a single callout only the words
/// move.
Rect GetPositionedBox(const WVGDoc& document);
Point GetAnchorPointOfRect(int anchor, const Rect& box);
/// Its number in operations: see document/operations/Transforms.h.
int MapAnchorToReferencePoint(int anchor);
