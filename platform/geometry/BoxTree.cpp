/*
 * Halves an order of indexes at the median centre, along the longer side of their common box, down
 * to leaves of at most four. The boxes stay where they are; the root is node 0.
 */
#include "geometry/BoxTree.h"

#include <algorithm>
#include <numeric>

namespace geometry {

BoxTree::BoxTree(std::vector<Box> boxes) : boxes_(std::move(boxes)), order_(boxes_.size()) {
  std::iota(order_.begin(), order_.end(), std::size_t(0));
  nodes_.reserve(boxes_.size());
  if (!boxes_.empty()) build(0, boxes_.size());
}

std::size_t BoxTree::build(std::size_t first, std::size_t last) {
  constexpr std::size_t leafSize = 4;
  const std::size_t index = nodes_.size();
  nodes_.push_back({Box(), first, last, true});
  Box box;
  for (std::size_t i = first; i < last; ++i) box.include(boxes_[order_[i]]);
  // Reached by index, as a reference would not outlast a push_back that moves the nodes.
  nodes_[index].box = box;
  if (last - first <= leafSize) return index;

  const std::size_t middle = (first + last) / 2;
  const bool wide = box.right - box.left > box.top - box.bottom;
  const auto centre = [&](std::size_t i) {
    const Box& b = boxes_[i];
    // Twice the centre, which sorts just as well.
    return wide ? b.left + b.right : b.bottom + b.top;
  };
  std::nth_element(order_.begin() + first, order_.begin() + middle, order_.begin() + last,
                   [&](std::size_t a, std::size_t b) { return centre(a) < centre(b); });
  const std::size_t low = build(first, middle), high = build(middle, last);
  nodes_[index].first = low;
  nodes_[index].last = high;
  nodes_[index].isLeaf = false;
  return index;
}

}  // namespace geometry
