// The nodes of the object tree as bytes: in files and on the clipboard.
#pragma once

#include <cstdint>
#include <memory>
#include <memory_resource>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/Wire.h"
#include "document/Node.h"
#include "document/StoredValues.h"

namespace document {

/// Writes nodes one after the other. What several of them have in common is written once.
class NodeWriter {
 public:
  /// Images become attachments. The texts must hold those of all nodes to come.
  NodeWriter(wire::Attachments& images, const TextNumbers& texts) : texts_(texts), out_(&images) {}

  void add(const Node& node);
  std::string take() { return out_.take(); }

 private:
  template <class Value>
  void part(std::uint32_t field, const std::shared_ptr<const Value>& value);

  const TextNumbers& texts_;
  wire::Writer out_;
  /// Nearly every node adds an entry, and all go at once.
  std::pmr::monotonic_buffer_resource memory_;
  std::pmr::unordered_map<std::uint32_t, std::pmr::unordered_map<const void*, std::uint32_t>>
      written_{&memory_};
  NodeId lastId_ = noNode;
  NodeId lastParent_ = noNode;
};

/// Nodes with their numbers and parents, in the order in which they were written. Empty when the
/// bytes are damaged or hold more than `most`.
std::vector<Shared<Node>> readNodes(std::string_view bytes, const wire::Attachments::Values& images,
                                    const std::vector<StoredText>& texts, std::size_t most);

}  // namespace document
