#include "module/docview/WSmartDupMan.h"

#include <set>

#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/operations/Objects.h"
#include "module/docview/NudgeSettings.h"
#include "module/docview/WVGDoc.h"

namespace {

using document::Node;

/// Who drags a block by its wall takes the body in place of the shape that it was made from.
const Node* sourceOf(const document::Version& version, const Node* node) {
  return node && document::isEffectGroup(*node) ? version.find(document::controlsOf(*node).front())
                                                : node;
}

std::set<document::NodeId> sourcesOf(const document::Version& version,
                                     const document::Nodes& objects) {
  std::set<document::NodeId> sources;
  for (const WNodeHandle& each : objects)
    if (const Node* const source = sourceOf(version, version.find(each.GetStaticID())))
      sources.insert(source->id);
  return sources;
}

/// The first object that is no group.
const Node* firstShape(const document::Version& version, const WNodeHandle& object) {
  const Node* node = sourceOf(version, version.find(object.GetStaticID()));
  while (node && !node->children.isEmpty())
    node = sourceOf(version, version.find(node->children.front()));
  return node;
}

}  // namespace

WSmartDupMan::WSmartDupMan(WVGDoc& document)
    : document_(document), selectionChanged_(document.selectionChanged.listen([this] {
        const document::Version& version = document_.version();
        if (!copies_.empty() &&
            sourcesOf(version, document_.TreeMgr()->selectedNodes()) != sourcesOf(version, copies_))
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
