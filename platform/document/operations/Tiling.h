// Fills an area with copies of what was just placed in its upper left corner.
#pragma once

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"

struct IDrawSymbolCloneData {
  static constexpr IID iid = "{72577C07-DFEF-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::tile};
  /// Every second row is moved by half a tile.
  enum Placement : int { straight, shifted };

  bool isOn = true;
  /// The tiles are as high as they are wide.
  bool isProportional = false;
  std::int32_t width = 0;
  std::int32_t height = 0;
  Rect area{};
  Placement placement = straight;
};

Result LogSymbolClone(const document::Subject& objects, const IDrawSymbolCloneData& tiling);

namespace document {
struct Work;
}
namespace document::operations {

Result tile(Work& work, IDrawSymbolCloneData& data);

}  // namespace document::operations
