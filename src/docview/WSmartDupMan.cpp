#include "module/docview/WSmartDupMan.h"

#include <set>

#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/operations/Objects.h"
#include "module/docview/NudgeSettings.h"
#include "module/docview/WVGDoc.h"

namespace {

using document::Node;

/// A block may be selected as the shape that it is made from, or as a whole.
std::set<document::NodeId> shapesOf(const document::Version& version,
                                    const document::Nodes& objects) {
  std::set<document::NodeId> shapes;
  for (const WNodeHandle& each : objects)
    if (const Node* const node = version.find(each.GetStaticID()))
      shapes.insert(shapeMeantBy(version, *node).id);
  return shapes;
}

/// The first object that is no group.
const Node* firstShape(const document::Version& version, const WNodeHandle& object) {
  const Node* node = version.find(object.GetStaticID());
  if (node) node = &shapeMeantBy(version, *node);
  while (node && !node->children.isEmpty())
    node = &shapeMeantBy(version, *version.find(node->children.front()));
  return node;
}

}  // namespace

WSmartDupMan::WSmartDupMan(WVGDoc& document)
    : document_(document), selectionChanged_(document.selectionChanged.listen([this] {
        const document::Version& version = document_.version();
        if (!copies_.empty() &&
            shapesOf(version, document_.TreeMgr()->selectedNodes()) != shapesOf(version, copies_))
          OnUnselect();
      })) {}

std::optional<Matrix> WSmartDupMan::lastChange() const {
  if (copies_.empty()) return std::nullopt;
  const document::Version& version = document_.version();
  const Node* const original = firstShape(version, originals_.front());
  const Node* const copy = firstShape(version, copies_.front());
  if (!original || !copy || original->path != copy->path ||
      !original->transformation.isInvertible()) {
    return std::nullopt;
  }
  return then(original->transformation.inverted(), copy->transformation);
}

Result WSmartDupMan::duplicate() {
  const document::Nodes originals = document_.handles(document::selectedNow(document_));
  const std::optional<Matrix> change = lastChange();
  const Point offset = nudgeSettings(document_).duplicateOffset;
  const auto copies =
      change ? LogObjectDuplicateBy(document_, *change) : LogObjectDuplicate(document_, offset);
  if (!copies) return copies.result();
  originals_ = originals;
  copies_ = *copies;
  return {};
}
