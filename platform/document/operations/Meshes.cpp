#include "document/operations/Meshes.h"

#include "document/Log.h"
#include "document/MeshObjects.h"
#include "document/TransactionTable.h"
#include "document/operations/Properties.h"
#include "names/texts/operations.h"

Result LogMeshFill(const document::Subject& objects, const std::optional<fills::Mesh>& mesh) {
  IDrawMeshFillData data{mesh};
  return document::log(objects, document::Operation::meshFill, data);
}

namespace document::operations {

Result setMesh(Work& work, IDrawMeshFillData& data) {
  bool isChanged = false;
  for (const NodeId id : work.objects()) {
    const Node& object = work.node(id);
    if (data.mesh ? !canHaveMesh(object) : !meshOf(object)) continue;
    isChanged = true;
    if (!data.mesh) {
      setFill(work.draft, id, withoutMesh(object.fill));
      continue;
    }
    fills::Fill fill;
    fill.content = *data.mesh;
    fill.overprints = object.fill && object.fill->overprints;
    const bool isLens = object.details && object.details->lens;
    setFill(work.draft, id, std::make_shared<const fills::Fill>(std::move(fill)));
    if (isLens) work.draft.changeDetails(id, [](Details& details) { details.lens = nullptr; });
  }
  return isChanged || !data.mesh ? Result() : refused(texts::operationNoMesh);
}

}  // namespace document::operations
