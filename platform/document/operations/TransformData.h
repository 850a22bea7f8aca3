// Data of the operations that move and reshape objects as a whole.
#pragma once

#include "com/Guid.h"
#include "document/Transaction.h"

struct IDrawMoveData {
  static constexpr IID iid = "{FB1BC641-DFC8-11D3-B6B6-009027575F64}"_guid;
  Point offset;
};
