#include "document/CreatedObjects.h"

#include "document/OneStep.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"

namespace {

bool isCollecting = false;
document::Nodes collected;

Result project(ZAdadTransDoc& document, WNodeHandle node, const Matrix& plane) {
  const RealPoint middle = node.GetObjectBBox().centre();
  return LogDistortMatrix({document, {node}},
                          then(then(Matrix::translation(-middle.x, -middle.y), plane),
                               Matrix::translation(middle.x, middle.y)));
}

}  // namespace

Result SelectAndLogNewObject(ZAdadTransDoc& document, WNodeHandle node, bool selects,
                             const Matrix& plane) {
  CTransactionMgr& history = *document.GetTransactionMgr();
  document.TreeMgr()->ClearSel();
  if (selects) document.TreeMgr()->SelectNode(node, ELocking::any);
  const Result logged = document::allOrNothing(document, [&] {
    const Result created = LogObjectCreate({document, {node}});
    return created && plane != Matrix() ? project(document, node, plane) : created;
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

bool IsCollectingCreatedObjects() {
  return isCollecting;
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
