// Fills whose colours run between the nodes of a grid.
#pragma once

#include <optional>

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"
#include "fills/Fill.h"

struct IDrawMeshFillData {
  static constexpr IID iid = "{72577C20-DFEF-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::meshFill};
  /// None leaves a plain fill in the place of the mesh.
  std::optional<fills::Mesh> mesh{};
};

/// Closed outlines alone can have one. A lens gives way to it.
Result LogMeshFill(const document::Subject& objects, const std::optional<fills::Mesh>& mesh);

namespace document {
struct Work;
}
namespace document::operations {

Result setMesh(Work& work, IDrawMeshFillData& data);

}  // namespace document::operations
