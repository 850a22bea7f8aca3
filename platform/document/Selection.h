// The chain of selected nodes, in the order in which they were chosen. A value: a copy is a backup.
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
    for (const NodeId id : ids) add(id);
  }
  friend bool operator==(const Selection& a, const Selection& b) { return a.ids() == b.ids(); }

  std::size_t size() const { return index_.size(); }
  bool isEmpty() const { return index_.empty(); }
  bool contains(NodeId id) const { return index_.contains(id); }

  NodeId first() const { return firstFrom(0); }
  /// The one chosen after a selected node; noNode after the last.
  NodeId next(NodeId id) const;
  std::vector<NodeId> ids() const;

  /// Behind the others, unless it is selected already.
  void add(NodeId id);
  void remove(NodeId id);

 private:
  NodeId firstFrom(std::size_t index) const;

  /// With gaps where nodes were taken out.
  std::vector<NodeId> order_;
  std::unordered_map<NodeId, std::size_t> index_;
};

}  // namespace document
