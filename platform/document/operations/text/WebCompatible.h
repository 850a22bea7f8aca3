// Framed text that stays text on web pages: it has a simpler look, and a layer of its own.
#pragma once

#include "document/ZAdadTransDoc.h"

/// As one step. Without `isForWeb` the texts go back to the layer on which the user works, and keep
/// their look.
Result SetTextWebCompatible(ZAdadTransDoc& document, const document::Nodes& texts, bool isForWeb);
