#include "document/CTreeMgr.h"

#include "document/ZAdadTransDoc.h"

namespace {

ELocking lockingOf(const document::Node& node) {
  if (node.flags.internallyLocked) return ELocking::internallyLocked;
  return node.flags.locked ? ELocking::locked : ELocking::ordinary;
}

bool matches(const document::Node* node, ELocking locking) {
  return node && (locking == ELocking::any || lockingOf(*node) == locking);
}

}  // namespace

WNodeHandle CTreeMgr::FirstSelected(ELocking locking) const {
  document::NodeId id = selection_.first();
  while (id != document::noNode && !matches(document_.version().find(id), locking)) {
    id = selection_.next(id);
  }
  return id == document::noNode ? WNodeHandle() : document_.handle(id);
}

std::size_t CTreeMgr::NumSelected(ELocking locking) const {
  if (locking == ELocking::any) return selection_.size();
  std::size_t count = 0;
  for (const auto id : selection_.ids()) count += matches(document_.version().find(id), locking);
  return count;
}

bool CTreeMgr::SelectNode(WNodeHandle node, ELocking locking) {
  const auto id = node.GetStaticID();
  if (node.GetDocument() != &document_ || !matches(document_.version().find(id), locking)) {
    return false;
  }
  if (!selection_.contains(id)) {
    selection_.add(id);
    document_.selectionChanged.tell();
  }
  return true;
}

void CTreeMgr::UnSelectNode(WNodeHandle node) {
  if (node.GetDocument() != &document_ || !selection_.contains(node.GetStaticID())) return;
  selection_.remove(node.GetStaticID());
  document_.selectionChanged.tell();
}

void CTreeMgr::ClearSel() {
  if (selection_.isEmpty()) return;
  selection_ = {};
  document_.selectionChanged.tell();
}

void CTreeMgr::restore(const document::Selection& selection) {
  if (follow(selection)) document_.selectionChanged.tell();
}

document::Nodes CTreeMgr::selectedNodes(ELocking locking) const {
  document::Nodes nodes;
  for (const auto id : selection_.ids()) {
    if (matches(document_.version().find(id), locking)) nodes.push_back(document_.handle(id));
  }
  return nodes;
}

WNodeHandle CTreeMgr::GetSelector() const {
  return document_.handle(document::selector);
}

bool CTreeMgr::follow(std::optional<document::Selection> selection) {
  const bool isNew = selection && *selection != selection_;
  if (isNew) selection_ = std::move(*selection);
  const std::size_t size = selection_.size();
  for (const auto id : selection_.ids()) {
    if (!document_.version().find(id)) selection_.remove(id);
  }
  return isNew || selection_.size() != size;
}
