// Cut, copy and paste of objects. While a text is being edited, its state does it with the letters.
#pragma once

#include "base/Result.h"

class WVGDoc;

/// After a failure the clipboard is as it was.
Result CopySelectionToClipboard(WVGDoc& document);
/// Deletes only what it has copied.
Result CutSelectionToClipboard(WVGDoc& document);
Result PasteFromClipboard(WVGDoc& document);
bool CanPasteFromClipboard();
