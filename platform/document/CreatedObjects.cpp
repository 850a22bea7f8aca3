/*
 * Keeps one list for the whole program, which grows while collecting is on. Starting does not
 * empty it but ending does, so the objects have to be fetched or selected before the end.
 */
#include "document/CreatedObjects.h"

#include "document/ZAdadTransDoc.h"

namespace {

bool isCollecting = false;
document::Nodes collected;

}  // namespace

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
    // What stands directly below symbolRoot is the definition of a symbol and is left out of the
    // selection.
    const bool isDefinition = node.GetAbove().GetStaticID() == document::symbolRoot;
    if (node.GetDocument() == &document && !isDefinition) selection.add(node.GetStaticID());
  }
  document.TreeMgr()->restore(selection);
}

void EndCollectCreatedObjects() {
  isCollecting = false;
  collected = {};
}
