// The chain of selected nodes: the one chosen last leads it. A value: a copy is a backup.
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
  friend bool operator==(const Selection& a, const Selection& b) { return a.ids() == b.ids(); }

  std::size_t size() const { return index_.size(); }
  bool isEmpty() const { return index_.empty(); }
  bool contains(NodeId id) const { return index_.contains(id); }

  /// What the others are aligned to, or what they shape.
  NodeId first() const { return lastBefore(order_.size()); }
  /// The one chosen before a selected node; noNode after the last.
  NodeId next(NodeId id) const;
  std::vector<NodeId> ids() const;

  /// Before the others, unless it is selected already.
  void add(NodeId id);
  void remove(NodeId id);

 private:
  NodeId lastBefore(std::size_t index) const;

  /// As they were chosen, with gaps where nodes were taken out.
  std::vector<NodeId> order_;
  std::unordered_map<NodeId, std::size_t> index_;
};

}  // namespace document
