#include "document/NodeTable.h"

namespace document {

NodeTable::Leaf& NodeTable::ownLeaf(NodeId id, bool& wasOwn) {
  wasOwn = true;
  while (!reaches(id)) {
    if (levels_ == 0) {
      root_ = Shared<Page>(new Leaf);
    } else {
      auto above = makeShared<Branch>();
      above->below[0] = std::move(root_);
      root_ = Shared<Page>(above.get());
    }
    ++levels_;
  }
  Shared<Page>* page = &root_;
  for (int level = levels_ - 1;; --level) {
    if (!*page) {
      *page = level > 0 ? Shared<Page>(new Branch) : Shared<Page>(new Leaf);
    } else if (!page->isSole()) {
      wasOwn = false;
      *page = level > 0 ? Shared<Page>(new Branch(static_cast<const Branch&>(**page)))
                        : Shared<Page>(new Leaf(static_cast<const Leaf&>(**page)));
    }
    if (level == 0) return static_cast<Leaf&>(**page);
    page = &static_cast<Branch&>(**page).below[slot(id, level)];
  }
}

NodeId NodeTable::last() const {
  const auto lastIn = [](const auto& self, const Page* page, int level, NodeId first) -> NodeId {
    for (std::size_t i = page ? width : 0; i-- > 0;) {
      const NodeId id = first << bits | i;
      if (level > 0) {
        const Page* const below = static_cast<const Branch*>(page)->below[i].get();
        if (const NodeId found = self(self, below, level - 1, id); found != noNode) return found;
      } else if (static_cast<const Leaf*>(page)->nodes[i]) {
        return id;
      }
    }
    return noNode;
  };
  return lastIn(lastIn, root_.get(), levels_ - 1, 0);
}

void NodeTable::put(Shared<Node> node) {
  bool wasOwn = false;
  auto& held = ownLeaf(node->id, wasOwn).nodes[slot(node->id, 0)];
  if (!held) ++size_;
  held = std::move(node);
}

void NodeTable::remove(NodeId id) {
  if (!find(id)) return;
  bool wasOwn = false;
  ownLeaf(id, wasOwn).nodes[slot(id, 0)] = {};
  --size_;
}

Node& NodeTable::edit(NodeId id, bool& wasOwn) {
  auto& held = ownLeaf(id, wasOwn).nodes[slot(id, 0)];
  if (!held.isSole()) {
    wasOwn = false;
    held = makeShared<Node>(*held);
  }
  return *held;
}

}  // namespace document
