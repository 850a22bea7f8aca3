/*
 * Keeps nodes in the order they were chosen, the latest at the back, beside a map from node to
 * slot; changes go through a chain no copy shares.
 */
#include "document/Selection.h"

namespace document {

NodeId Selection::next(NodeId id) const {
  return contains(id) ? lastBefore(chain_->index.at(id)) : noNode;
}

std::vector<NodeId> Selection::ids() const {
  std::vector<NodeId> ids;
  if (!chain_) return ids;
  ids.reserve(size());
  for (auto id = chain_->order.rbegin(); id != chain_->order.rend(); ++id) {
    if (*id != noNode) ids.push_back(*id);
  }
  return ids;
}

void Selection::add(NodeId id) {
  if (id == noNode || contains(id)) return;
  Chain& chain = ownChain();
  chain.index.emplace(id, chain.order.size());
  chain.order.push_back(id);
}

void Selection::remove(NodeId id) {
  if (!contains(id)) return;
  Chain& chain = ownChain();
  // Leaving a gap keeps the slots of later nodes valid in the index.
  chain.order[chain.index.extract(id).mapped()] = noNode;
  // With 4 nodes left, 25 slots exceed 2 * 4 + 16 = 24: the chain is rebuilt in the same order
  // without gaps.
  if (chain.order.size() > 2 * size() + 16) *this = Selection(ids());
}

NodeId Selection::lastBefore(std::size_t index) const {
  const std::vector<NodeId>& order = chain_->order;
  while (index > 0 && order[index - 1] == noNode) --index;
  return index > 0 ? order[index - 1] : noNode;
}

Selection::Chain& Selection::ownChain() {
  // A null chain counts 0, so it gets its first one here.
  if (chain_.use_count() != 1) {
    chain_ = chain_ ? std::make_shared<Chain>(*chain_) : std::make_shared<Chain>();
  }
  return *chain_;
}

}  // namespace document
