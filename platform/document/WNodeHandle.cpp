/*
 * Answers questions about a node from a key and an id, looking the node up afresh at each call
 * instead of holding a pointer to it. Most questions go through `answer`, which picks the version
 * to ask and gives a fallback value when the node or its document isn't there. Whether a node is
 * in use is decided apart, by stricter rules. What concerns the selection comes from the open
 * document and not from a version.
 */
#include "document/WNodeHandle.h"

#include "document/ZAdadTransDoc.h"

using document::Node;
using document::NodeId;
using document::TreeNodeType;
using document::Version;

namespace {

/// Lets `ask(const Version&, const Node&)` answer from the version that this thread reads.
template <class Answer, class Ask>
Answer answer(const document::DocumentKey* key, NodeId id, Answer otherwise, Ask ask) {
  if (!key) return otherwise;
  const auto from = [&](const Version& version) {
    const Node* node = version.find(id);
    return node ? Answer(ask(version, *node)) : otherwise;
  };
  // This comes before the document is asked for, so a thread that reads a fixed version gets all
  // its answers from that one, even while the document goes on changing.
  if (const Version* read = document::Reading::of(key)) return from(*read);
  ZAdadTransDoc* document = key->document();
  if (!document) return otherwise;
  // Only the document's own thread may go on to its present state and its transactions; others get
  // the latest version through the key.
  if (!key->isOwnThread()) return from(key->latest());
  const Version& present = document->version();
  // Whoever is told of a deletion may still ask what it was that was deleted.
  const Version* previous = document->GetTransactionMgr()->previousVersion();
  // The present wins wherever it has the node. The older version serves only for one that is gone,
  // so its parent, siblings and name can still be told.
  return previous && !present.find(id) ? from(*previous) : from(present);
}

}  // namespace

// Doesn't use `answer`, whose look into the previous version would make a deleted node seem to be
// there. On the document's own thread a handle can thus be false and still tell its type or name.
bool WNodeHandle::NodeInUse() const {
  if (!document_) return false;
  if (const Version* read = document::Reading::of(document_)) return read->find(id_);
  const ZAdadTransDoc* document = document_->document();
  if (!document) return false;
  return document_->isOwnThread() ? document->version().find(id_) != nullptr
                                  : document_->latest().find(id_) != nullptr;
}

ZAdadTransDoc* WNodeHandle::GetDocument() const {
  return document_ ? document_->document() : nullptr;
}

TreeNodeType WNodeHandle::GetTreeNodeType() const {
  return answer(document_, id_, TreeNodeType::none,
                [](const Version&, const Node& node) { return node.treeNodeType; });
}

document::PathType WNodeHandle::GetPathType() const {
  return answer(document_, id_, document::PathType::none,
                [](const Version&, const Node& node) { return node.pathType; });
}

bool WNodeHandle::IsStructuralObject() const {
  return isStructural(GetTreeNodeType());
}
bool WNodeHandle::IsNormalObject() const {
  return GetTreeNodeType() == TreeNodeType::object;
}
bool WNodeHandle::IsPage() const {
  return GetTreeNodeType() == TreeNodeType::page;
}
bool WNodeHandle::IsLayer() const {
  return GetTreeNodeType() == TreeNodeType::layer;
}

WNodeHandle WNodeHandle::GetAbove() const {
  return to(answer(document_, id_, document::noNode,
                   [](const Version&, const Node& node) { return node.parent; }));
}

WNodeHandle WNodeHandle::GetBelow() const {
  // The children of the selector aren't taken from a version: the selected objects stand in for
  // them, and `GetAux` leads from one to the next.
  if (id_ == document::selector) {
    ZAdadTransDoc* document = GetDocument();
    return document ? document->TreeMgr()->FirstSelected() : WNodeHandle();
  }
  return to(answer(document_, id_, document::noNode,
                   [](const Version&, const Node& node) { return node.children.front(); }));
}

WNodeHandle WNodeHandle::GetLastChild() const {
  return to(answer(document_, id_, document::noNode,
                   [](const Version&, const Node& node) { return node.children.back(); }));
}

WNodeHandle WNodeHandle::GetNext() const {
  // Node and parent come from the same version, so `place` fits the parent's list of children. A
  // node without a parent has no siblings.
  return to(answer(document_, id_, document::noNode, [](const Version& version, const Node& node) {
    const Node* parent = version.parent(node);
    return parent ? parent->children.behind(node.place) : document::noNode;
  }));
}

WNodeHandle WNodeHandle::GetPrev() const {
  return to(answer(document_, id_, document::noNode, [](const Version& version, const Node& node) {
    const Node* parent = version.parent(node);
    return parent ? parent->children.inFrontOf(node.place) : document::noNode;
  }));
}

WNodeHandle WNodeHandle::GetAux() const {
  const ZAdadTransDoc* document = GetDocument();
  // The selection belongs to the document, so a version being read has no influence here, and a
  // closed document gives an empty handle.
  return document ? to(document->selection().next(id_)) : WNodeHandle();
}

bool WNodeHandle::GetVisible() const {
  // The node's own flag only: an object on a hidden layer can still give true.
  // `Version::isVisible` takes the layer into account.
  return answer(document_, id_, false,
                [](const Version&, const Node& node) { return bool(node.flags.isVisibleItself); });
}

bool WNodeHandle::GetLocked() const {
  return answer(document_, id_, false,
                [](const Version&, const Node& node) { return bool(node.flags.isLockedItself); });
}

bool WNodeHandle::GetNodeSelected() const {
  const ZAdadTransDoc* document = GetDocument();
  return document && document->selection().contains(id_);
}

Rect WNodeHandle::GetObjectBBox() const {
  // The box is copied out inside `answer`, so it doesn't depend on how long the version lives.
  return answer(document_, id_, Rect(),
                [](const Version& version, const Node& node) { return version.box(node); });
}

Rect WNodeHandle::GetPreviewBBox() const {
  return answer(document_, id_, Rect(),
                [](const Version& version, const Node& node) { return version.paintedBox(node); });
}

std::string WNodeHandle::GetName() const {
  return answer(document_, id_, std::string(),
                [](const Version&, const Node& node) { return node.name(); });
}
