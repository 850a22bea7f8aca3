#include "document/Selection.h"

namespace document {

NodeId Selection::next(NodeId id) const {
  const auto found = index_.find(id);
  return found == index_.end() ? noNode : lastBefore(found->second);
}

std::vector<NodeId> Selection::ids() const {
  std::vector<NodeId> ids;
  ids.reserve(size());
  for (auto id = order_.rbegin(); id != order_.rend(); ++id) {
    if (*id != noNode) ids.push_back(*id);
  }
  return ids;
}

void Selection::add(NodeId id) {
  if (id != noNode && index_.emplace(id, order_.size()).second) order_.push_back(id);
}

void Selection::remove(NodeId id) {
  const auto found = index_.find(id);
  if (found == index_.end()) return;
  order_[found->second] = noNode;
  index_.erase(found);
  if (order_.size() > 2 * size() + 16) *this = Selection(ids());
}

NodeId Selection::lastBefore(std::size_t index) const {
  while (index > 0 && order_[index - 1] == noNode) --index;
  return index > 0 ? order_[index - 1] : noNode;
}

}  // namespace document
