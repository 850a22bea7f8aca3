// The chain of selected nodes: the one chosen last leads it. A value: a copy is a backup,
// and costs nothing until one of the two changes.
#pragma once

#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

#include "document/NodeTypes.h"

namespace document {

class Selection {
 public:
  Selection() = default;
  explicit Selection(const std::vector<NodeId>& ids) {
    for (auto id = ids.rbegin(); id != ids.rend(); ++id) add(*id);
  }
  friend bool operator==(const Selection& a, const Selection& b) {
    return a.chain_ == b.chain_ || a.ids() == b.ids();
  }

  std::size_t size() const { return chain_ ? chain_->index.size() : 0; }
  bool isEmpty() const { return size() == 0; }
  bool contains(NodeId id) const { return chain_ && chain_->index.contains(id); }

  /// What the others are aligned to, or what they shape.
  NodeId first() const { return chain_ ? lastBefore(chain_->order.size()) : noNode; }
  /// The one chosen before a selected node; noNode after the last.
  NodeId next(NodeId id) const;
  std::vector<NodeId> ids() const;

  /// Before the others, unless it is selected already.
  void add(NodeId id);
  void remove(NodeId id);

 private:
  struct Chain {
    /// As they were chosen, with gaps where nodes were taken out.
    std::vector<NodeId> order;
    std::unordered_map<NodeId, std::size_t> index;
  };

  NodeId lastBefore(std::size_t index) const;
  Chain& ownChain();

  /// Shared with copies; null when nothing was ever selected.
  std::shared_ptr<Chain> chain_;
};

}  // namespace document
