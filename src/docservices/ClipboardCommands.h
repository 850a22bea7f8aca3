// Cut, copy and paste of objects. While a text is being edited, its state does it with the letters.
#pragma once

#include "document/CTransactionMgr.h"

class WVGDoc;

/// After a failure the clipboard is as it was.
Result copyToClipboard(const document::Subject& objects);
/// Deletes only what it has copied.
Result cutToClipboard(const document::Subject& objects);
Result PasteFromClipboard(WVGDoc& document);
bool CanPasteFromClipboard();
