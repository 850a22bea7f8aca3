// All nodes of a version by their number: a radix tree whose pages versions share.
#pragma once

#include <array>

#include "base/Pool.h"
#include "document/Node.h"

namespace document {

class NodeTable {
 public:
  /// Null for a number that names nothing here.
  const Node* find(NodeId id) const {
    if (!reaches(id)) return nullptr;
    const Page* page = root_.get();
    for (int level = levels_ - 1; level > 0; --level) {
      page = static_cast<const Branch*>(page)->below[slot(id, level)].get();
      if (!page) return nullptr;
    }
    return static_cast<const Leaf*>(page)->nodes[slot(id, 0)].get();
  }
  std::size_t size() const { return size_; }
  /// The greatest number in it; noNode when it is empty.
  NodeId last() const;

  void put(Shared<Node> node);
  void remove(NodeId id);
  /// A state for changing that no other version holds: a copy unless it is so already. The node
  /// must be there. `wasOwn` tells which it was.
  Node& edit(NodeId id, bool& wasOwn);

  bool isSameAs(const NodeTable& other) const { return root_ == other.root_; }

  /// Calls `see(const Node* before, const Node* after)` for every state that the two do not share;
  /// null stands for a node that is not there. Costs as much as has changed.
  template <class See>
  static void compare(const NodeTable& before, const NodeTable& after, See&& see) {
    if (before.root_ == after.root_) return;
    comparePages(before.root_.get(), before.levels_, after.root_.get(), after.levels_, see);
  }

 private:
  static constexpr int bits = 5;
  static constexpr std::size_t width = 1 << bits;

  struct Page : Counted {
    virtual ~Page() = default;
  };
  struct Leaf final : Page, Pooled<Leaf> {
    std::array<Shared<Node>, width> nodes;
  };
  struct Branch final : Page, Pooled<Branch> {
    std::array<Shared<Page>, width> below;
  };

  static std::size_t slot(NodeId id, int level) { return id >> (bits * level) & (width - 1); }
  bool reaches(NodeId id) const {
    return levels_ > 0 && (levels_ * bits >= 64 || id >> (levels_ * bits) == 0);
  }
  /// The leaf for a number, its way there held by this table alone. `wasOwn` tells if it was so.
  Leaf& ownLeaf(NodeId id, bool& wasOwn);

  /// Pages of the same numbers; a page of more levels begins with those of one with fewer.
  template <class See>
  static void comparePages(const Page* a, int levelsOfA, const Page* b, int levelsOfB, See& see) {
    if (levelsOfA <= 1 && levelsOfB <= 1) {
      for (std::size_t i = 0; i < width; ++i) {
        const Node* before = a ? static_cast<const Leaf*>(a)->nodes[i].get() : nullptr;
        const Node* after = b ? static_cast<const Leaf*>(b)->nodes[i].get() : nullptr;
        if (before != after) see(before, after);
      }
      return;
    }
    const int levels = std::max(levelsOfA, levelsOfB);
    for (std::size_t i = 0; i < width; ++i) {
      const Page* const one = pageBelow(a, levelsOfA, levels, i);
      const Page* const other = pageBelow(b, levelsOfB, levels, i);
      // Nearly all are the same, and not worth a call.
      if (one == other) continue;
      comparePages(one, std::min(levelsOfA, levels - 1), other, std::min(levelsOfB, levels - 1),
                   see);
    }
  }
  static const Page* pageBelow(const Page* page, int levels, int wanted, std::size_t i) {
    if (!page) return nullptr;
    if (levels < wanted) return i == 0 ? page : nullptr;
    return static_cast<const Branch*>(page)->below[i].get();
  }

  Shared<Page> root_;
  /// Levels of pages; the lowest holds the nodes.
  int levels_ = 0;
  std::size_t size_ = 0;
};

}  // namespace document
