#include "module/docview/WSmartDupMan.h"

#include "document/KeyFrames.h"
#include "document/operations/Objects.h"
#include "module/docview/NudgeSettings.h"
#include "module/docview/WVGDoc.h"

namespace {

using document::Node;

/// The first object that is no group, in two trees that are alike.
std::pair<const Node*, const Node*> firstLeaves(const document::Version& version, const Node* one,
                                                const Node* other) {
  while (one && other && !one->children.isEmpty() && !other->children.isEmpty()) {
    one = version.find(one->children.front());
    other = version.find(other->children.front());
  }
  return {one, other};
}

}  // namespace

WSmartDupMan::WSmartDupMan(WVGDoc& document)
    : document_(document), selectionChanged_(document.selectionChanged.listen([this] {
        if (!copies_.empty() && document_.TreeMgr()->selectedNodes() != copies_) OnUnselect();
      })) {}

std::optional<Matrix> WSmartDupMan::lastChange() const {
  if (copies_.empty()) return std::nullopt;
  const document::Version& version = document_.version();
  const auto [original, copy] = firstLeaves(version, version.find(originals_.front().GetStaticID()),
                                            version.find(copies_.front().GetStaticID()));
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
