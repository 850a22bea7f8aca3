// All nodes of a version by their number: a radix tree whose pages versions share.
#pragma once

#include <array>

#include "document/Node.h"

namespace document {

class NodeTable {
 public:
  /// Null for a number that names nothing here.
  const Node* find(NodeId id) const;
  std::size_t size() const { return size_; }

  void put(Shared<Node> node);
  void remove(NodeId id);
  /// The node for changing: a state of its own when another version holds the present one.
  Node* edit(NodeId id);

  bool isSameAs(const NodeTable& other) const { return root_ == other.root_; }

  /// Calls `see(const Node* before, const Node* after)` for every state that is not shared by the
  /// two; null stands for a node that is not there. Costs as much as has changed.
  template <class See>
  static void compare(const NodeTable& before, const NodeTable& after, See&& see);

 private:
  static constexpr int bits = 5;
  static constexpr std::size_t width = 1 << bits;

  struct Page : Counted {
    virtual ~Page() = default;
  };
  struct Leaf : Page {
    std::array<Shared<Node>, width> nodes;
  };
  struct Branch : Page {
    std::array<Shared<Page>, width> below;
  };

  static std::size_t slot(NodeId id, int level) { return id >> (bits * level) & (width - 1); }
  bool reaches(NodeId id) const {
    return root_ && (levels_ * bits >= 64 || id >> (levels_ * bits) == 0);
  }
  Leaf& leafFor(NodeId id);

  template <class See>
  static void comparePages(const Page* before, const Page* after, int level, See& see);
  /// The page that stands `level` levels up and holds the lowest numbers.
  const Page* pageAt(int level) const;

  Shared<Page> root_;
  /// Levels of pages; the lowest holds the nodes.
  int levels_ = 0;
  std::size_t size_ = 0;
};

}  // namespace document
