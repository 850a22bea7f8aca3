// The rollover that the user works on, and which of its states he sees.
#pragma once

#include <string>

#include "document/operations/Rollovers.h"

class WVGDoc;

/// The one that is being edited, or else the only object that is selected; null for no rollover.
const document::Node* rolloverAtHand(const WVGDoc& document);

/// Shows another state of it.
void RegroupRolloverState(WVGDoc& document, document::MouseState state);

/// As the user reads it; empty for no state.
std::string GetRolloverStateName(document::MouseState state);
