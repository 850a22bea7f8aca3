// Fills whose colours run between the nodes of a grid.
#pragma once

#include "base/Each.h"
#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"
#include "fills/Fill.h"

struct IDrawMeshFillData {
  static constexpr IID iid = "{72577C20-DFEF-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::meshFill};
  Each<fills::Mesh> each{};
};

/// Closed outlines alone can have one. A lens gives way to it, and a plain fill takes its place
/// when it goes. Objects that get a new one begin with it in their own colour.
Result LogMeshFill(const document::Subject& objects, const Each<fills::Mesh>& each);

namespace document {
struct Work;
}
namespace document::operations {

Result setMesh(Work& work, IDrawMeshFillData& data);

}  // namespace document::operations
