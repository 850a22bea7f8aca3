// The look of the text that the user means: the one being edited, or all that is selected. Bars,
// dialogs and commands read and change it here.
#pragma once

#include "document/TEXT.h"
#include "module/docview/WVGDoc.h"

/// The selected texts, in the order of selection.
document::Nodes selectedTexts(const WVGDoc& document);

/// What the text has in common; the members that differ are not set. Without any text, what new
/// text gets: `framed` tells which kind is meant.
TXT_Attributes GetCurrentTextAttributes(const WVGDoc& document, bool framed = false);

/// Makes one step. Without any text, new text will look so.
Result ApplyTextAttributes(WVGDoc& document, const TXT_SetAttributes& change);
