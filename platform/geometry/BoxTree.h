// Finds which of many boxes touch another, without asking them all.
#pragma once

#include <cstddef>
#include <vector>

#include "geometry/Segment.h"

namespace geometry {

class BoxTree {
 public:
  BoxTree() = default;
  explicit BoxTree(std::vector<Box> boxes);

  /// Calls visit(index) for each box that touches the area, borders included.
  template <class Visit>
  void visit(const Box& area, Visit visit) const {
    if (nodes_.empty()) return;
    std::size_t stack[64], size = 0;
    stack[size++] = 0;
    while (size > 0) {
      const Node& node = nodes_[stack[--size]];
      if (!node.box.touches(area)) continue;
      if (node.isLeaf) {
        for (std::size_t i = node.first; i < node.last; ++i) {
          if (boxes_[order_[i]].touches(area)) visit(order_[i]);
        }
      } else {
        stack[size++] = node.last;
        stack[size++] = node.first;
      }
    }
  }

 private:
  /// A leaf holds the places first to last of the order; others name their two halves.
  struct Node {
    Box box;
    std::size_t first = 0;
    std::size_t last = 0;
    bool isLeaf = true;
  };
  std::size_t build(std::size_t first, std::size_t last);

  std::vector<Box> boxes_;
  std::vector<std::size_t> order_;
  std::vector<Node> nodes_;
};

}  // namespace geometry
