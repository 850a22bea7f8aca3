#include "document/CreatedObjects.h"

#include "document/OneStep.h"
#include "document/operations/Projection.h"

namespace {

bool isCollecting = false;
document::Nodes collected;

}  // namespace

Result SelectAndLogNewObject(ZAdadTransDoc& document, WNodeHandle node, bool selects,
                             const CDrawingPlane& plane, Result (*log)(const document::Subject&)) {
  CTransactionMgr& history = *document.GetTransactionMgr();
  document.TreeMgr()->ClearSel();
  if (selects) document.TreeMgr()->SelectNode(node, ELocking::any);
  const Result logged = document::allOrNothing(document, [&] {
    const Result created = log({document, {node}});
    if (!created || plane.IsIdentity()) return created;
    return LogDistortProject({document, {node}}, plane, rounded(node.GetObjectBBox().centre()))
        .result();
  });
  if (logged) {
    CollectCreatedObjects({node});
  } else {
    history.TakeBackUnlogged();
  }
  return logged;
}

void BeginCollectCreatedObjects() {
  isCollecting = true;
}

void CollectCreatedObjects(const document::Nodes& nodes) {
  if (isCollecting) collected.insert(collected.end(), nodes.begin(), nodes.end());
}

document::Nodes GetCollectedObjects() {
  document::Nodes living = collected;
  std::erase_if(living, [](const WNodeHandle& node) { return !node; });
  return living;
}

void SelectCollectedObjects(ZAdadTransDoc& document) {
  document::Selection selection;
  for (const WNodeHandle& node : GetCollectedObjects()) {
    const bool isDefinition = node.GetAbove().GetStaticID() == document::symbolRoot;
    if (node.GetDocument() == &document && !isDefinition) selection.add(node.GetStaticID());
  }
  document.TreeMgr()->restore(selection);
}

void EndCollectCreatedObjects() {
  isCollecting = false;
  collected = {};
}
