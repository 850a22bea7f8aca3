#include "module/docview/SelectionTests.h"

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/NodeIds.h"
#include "document/PageTree.h"
#include "document/Pick.h"
#include "document/Reach.h"

namespace selection {

std::vector<document::NodeId> idsOf(const document::Subject& objects) {
  const ZAdadTransDoc& document = objects.document();
  return objects.isSelection() ? document::selectedNow(document) : document::idsOf(objects.nodes());
}

std::vector<const document::Node*> allToSelect(const document::Version& version) {
  std::vector<const document::Node*> objects = editableObjects(version);
  std::erase_if(objects, [&](const document::Node* object) {
    return isLeftToAllPages(version, *object) ||
           !isFree(version, lockedOrItself(version, *object), document::toSelect);
  });
  return objects;
}

std::vector<const document::Node*> objectsToSelect(const document::Version& version) {
  std::vector<const document::Node*> objects = allToSelect(version);
  std::erase_if(objects, [](const document::Node* object) {
    return object->pathType == document::PathType::guideline ||
           object->pathType == document::PathType::sound || isBody(*object);
  });
  return objects;
}

document::Nodes lockedObjects(const WVGDoc& document) {
  const document::Version& version = document.version();
  document::Nodes locked;
  for (const document::Node* const node :
       everythingIn(version, {document::masterPage, version.data().activePage})) {
    if (node->flags.isLockedItself &&
        isFree(version, *node, document::toClick - document::elsewhere))
      locked.push_back(document.handle(*node));
  }
  return locked;
}

void choose(WVGDoc& document, const document::Nodes& nodes) {
  document::Selection chosen;
  for (const WNodeHandle& node : nodes) chosen.add(node.GetStaticID());
  document.TreeMgr()->restore(chosen);
}

void chooseShapesOfBodies(WVGDoc& document) {
  document.TreeMgr()->restore(
      document::Selection(shapesMeantBy(document.version(), document.selection().ids())));
}

bool isSelected(const WVGDoc& document, document::NodeId object) {
  const document::Version& version = document.version();
  const document::Node* node = version.find(object);
  while (node && !document.selection().contains(node->id)) node = version.parent(*node);
  return node != nullptr;
}

}  // namespace selection
