// Copies of whole pages.
#pragma once

#include "base/Result.h"
#include "document/WNodeHandle.h"

class WVGDoc;

/// Puts a copy of a page, with everything on it, beside the page of that number, counted from 1, or
/// beside the current spread for -1. Answers the new page.
Outcome<WNodeHandle> CopyPageToNewPage(WVGDoc& document, WNodeHandle source, int reference,
                                       bool isBefore, bool goesThere = true);
/// The same for several in their order, which are all answered. Text that flows from one to the
/// next does so on the copies.
Outcome<document::Nodes> CopyPagesToNewPages(WVGDoc& document, const document::Nodes& sources,
                                             int reference, bool isBefore, bool goesThere = true);
