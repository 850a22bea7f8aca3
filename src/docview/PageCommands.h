// What can be done to the pages of a drawing. Each change is one step. Pages are counted from 1.
#pragma once

#include "base/Result.h"
#include "document/WNodeHandle.h"

class WVGDoc;

/// The pages that are shown together: without facing pages the active one alone.
struct Spread {
  int first = 1;
  int last = 1;
};
Spread currentSpread(const WVGDoc& document);
int currentPageNumber(const WVGDoc& document);

Result RenamePage(WVGDoc& document, const WNodeHandle& page, const std::string& name);

/// Beside a page, or beside the current spread for -1. It gets the size that new pages have, and is
/// answered.
Outcome<WNodeHandle> InsertOnePage(WVGDoc& document, int reference, bool isBefore,
                                   bool goesThere = true);
/// Beside the current spread: with facing pages two, as far as there is room.
Result InsertPageAtStartOrEnd(WVGDoc& document, bool isBefore);
/// As many as there is room for; `count` tells how many those were. A page that is not there stands
/// for the current spread.
Result InsertPagesAfter(WVGDoc& document, int& count, int page);
