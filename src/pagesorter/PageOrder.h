// Pages in another order. Each change is one step of the history.
#pragma once

#include <vector>

#include "base/Result.h"
#include "document/WNodeHandle.h"
#include "module/pagesorter/PageGrid.h"

class WVGDoc;

/// The order of `count` pages after some of them were put into a gap. Pages are counted from 0.
std::vector<int> orderAfter(int count, std::vector<int> moved, const PageGrid::Gap& gap);

Result movePages(WVGDoc& document, const std::vector<WNodeHandle>& pages, const PageGrid::Gap& gap);
/// Answers the copies, in the order of their originals.
Outcome<document::Nodes> copyPages(WVGDoc& document, const std::vector<WNodeHandle>& pages,
                                   const PageGrid::Gap& gap);
