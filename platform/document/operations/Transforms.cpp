#include "document/operations/Operations.h"

namespace document::operations {

Result move(Work& work, IDrawMoveData& data) {
  for (const NodeId id : work.nodes) work.draft.shift(id, data.offset.x, data.offset.y);
  return {};
}

}  // namespace document::operations
