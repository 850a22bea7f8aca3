// The nodes directly below another one, in stacking order. The first child is the one in front.
#pragma once

#include "document/NodeTypes.h"
#include "document/SortedTree.h"

namespace document {

struct Child {
  std::uint64_t place = 0;
  NodeId id = noNode;

  std::uint64_t key() const { return place; }
};

class Children {
 public:
  std::size_t size() const { return tree_.size(); }
  bool isEmpty() const { return tree_.isEmpty(); }

  NodeId front() const { return isEmpty() ? noNode : tree_.last().id; }
  NodeId back() const { return isEmpty() ? noNode : tree_.first().id; }
  /// The neighbour towards the front, or towards the back, of the child at a place.
  NodeId inFrontOf(std::uint64_t place) const;
  NodeId behind(std::uint64_t place) const;
  /// Counted from the front, from 0.
  NodeId at(std::size_t index) const { return tree_.at(size() - 1 - index).id; }
  std::size_t indexOf(std::uint64_t place) const { return size() - 1 - tree_.indexOf(place); }

  /// Calls `see(id)` in drawing order.
  template <class See>
  void fromBack(See&& see) const {
    tree_.forEach([&](const Child& child) { return see(child.id), true; });
  }
  template <class See>
  void fromFront(See&& see) const {
    tree_.forEachBackwards([&](const Child& child) { return see(child.id), true; });
  }

  const SortedTree<Child>& tree() const { return tree_; }
  SortedTree<Child>& tree() { return tree_; }

 private:
  SortedTree<Child> tree_;
};

}  // namespace document
