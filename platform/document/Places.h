// Where the objects of a page lie: finds those that touch a rectangle without looking at the
// others.
//
// An object is filed under the size class of its width and of its height, and within them under the
// cell that its lower left corner lies in, cells in Morton order. So a search looks at a few runs
// of neighbouring cells in each size class. The index is part of the page's state: snapshots share
// it, and undo brings the old one back.
#pragma once

#include <compare>
#include <cstdint>
#include <span>
#include <vector>

#include "base/Geometry.h"
#include "document/NodeTypes.h"
#include "document/SortedTree.h"

namespace document {

struct Placed {
  struct Key {
    std::uint64_t cell = 0;
    NodeId id = noNode;
    friend auto operator<=>(const Key&, const Key&) = default;
  };

  std::uint64_t cell = 0;
  NodeId id = noNode;
  Rect box;

  Placed() = default;
  Placed(NodeId id, const Rect& box);

  Key key() const { return {cell, id}; }
};

class Places {
 public:
  std::size_t size() const { return tree_.size(); }

  /// Adds to `found` every object whose box touches the area, in no order.
  void find(const Rect& area, std::vector<NodeId>& found) const;

  /// Both lists may be in any order; they are sorted here.
  void update(std::vector<Placed>& gone, std::vector<Placed>& come);

 private:
  SortedTree<Placed> tree_;
};

}  // namespace document
