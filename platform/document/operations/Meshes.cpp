#include "document/operations/Meshes.h"

#include <algorithm>

#include "document/Log.h"
#include "document/MeshObjects.h"
#include "document/TransactionTable.h"
#include "document/operations/Properties.h"
#include "names/texts/operations.h"

Result LogMeshFill(const document::Subject& objects, const Each<fills::Mesh>& each) {
  IDrawMeshFillData data{each};
  return document::log(objects, document::Operation::meshFill, data);
}

namespace document::operations {

Result setMesh(Work& work, IDrawMeshFillData& data) {
  const std::vector<NodeId> objects = work.objects();
  const bool isAlone =
      std::ranges::none_of(objects, [&](NodeId id) { return meshOf(work.node(id)) != nullptr; });
  bool isMeant = false;
  for (const NodeId id : objects) {
    const Node& object = work.node(id);
    const fills::Mesh* const own = meshOf(object);
    if (!own && !canHaveMesh(object)) continue;
    isMeant = true;
    std::optional<fills::Mesh> next = data.each.of(own, isAlone);
    if (!next) {
      if (own) setFill(work.draft, id, withoutMesh(object.fill));
      continue;
    }
    if (!own) {
      const fills::Mesh fresh = newMeshFor(object, next->columns, next->rows);
      next = data.each.of(&fresh);
    }
    // In a thin object a short way on the page is many times its width: no file keeps those.
    if (!next->isValid()) continue;
    fills::Fill fill;
    fill.content = *std::move(next);
    fill.overprints = object.fill && object.fill->overprints;
    const bool isLens = object.details && object.details->lens;
    setFill(work.draft, id, std::make_shared<const fills::Fill>(std::move(fill)));
    if (isLens) work.draft.changeDetails(id, [](Details& details) { details.lens = nullptr; });
  }
  return isMeant ? Result() : refused(texts::operationNoMesh);
}

}  // namespace document::operations
