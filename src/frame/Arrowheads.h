// New arrowheads out of what is drawn.
#pragma once

#include "base/Result.h"
#include "document/Node.h"

class WVGDoc;

bool CanCreateArrowhead(const WVGDoc& document);
/// Asks the user first.
void createArrowheadFromSelection(const WVGDoc& document);
/// Adds a shape to the user's arrowheads, and answers its number. Null is no shape.
Outcome<int> createArrowhead(const document::Node* node);
