// Data of the operations that make and remove objects.
#pragma once

#include "com/Guid.h"
#include "document/Transaction.h"

struct IDrawDuplicateData {
  static constexpr IID iid = "{B060A0BB-DF33-11D3-B6B6-009027575F64}"_guid;
  Point offset;
  /// Given back: the copy of each object.
  document::Nodes duplicates;
};
