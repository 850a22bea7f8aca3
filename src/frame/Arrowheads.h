// New arrowheads out of what is drawn.
#pragma once

class WVGDoc;

bool CanCreateArrowhead(const WVGDoc& document);
/// Adds the selected shape to the user's arrowheads and answers its number, or -1. Silent, it asks
/// and tells nothing.
int CreateArrowheadFromSelection(WVGDoc& document, bool silent = false);
