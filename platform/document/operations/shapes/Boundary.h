// Outlines the region around a place, as it would run full of paint.
#pragma once

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"

struct IDrawBoundaryData {
  static constexpr IID iid = "{5B0E7C1D-3A52-4E86-9F14-C6D8A07B2E35}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::drawBoundary};

  Point place{};
  /// The new object lies in front of the others; else behind them, so that a fill hides no lines.
  bool isInFront = false;
  /// The objects go, and the new one is selected.
  bool deletesSources = false;
  /// Given back: locked objects enclose it, too.
  WNodeHandle result{};
  bool hasLockedSources = false;
  /// All that was looked at: also groups of effects, and not what these are made from.
  document::Nodes sources{};
};

/// Lines that nearly meet enclose a region too. Texts, pictures and hidden objects don't count.
Outcome<WNodeHandle> LogBoundary(const document::Subject& objects, Point place,
                                 bool isInFront = false, bool deletesSources = false);

/// Whether the object, or something in the group, has lines that can bound a region.
bool IsNodeUsableForBoundary(WNodeHandle node);

namespace document {
struct Work;
}
namespace document::operations {

Result makeBoundary(Work& work, IDrawBoundaryData& data);

}  // namespace document::operations
