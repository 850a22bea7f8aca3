// The nodes of the object tree as they stand in a file.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/Wire.h"
#include "document/Node.h"
#include "text/Layout.h"

namespace filters {

/// No more nodes stand in one chunk, so that many threads have work and a page can be read alone.
constexpr std::size_t mostNodes = 2048;

/// A story with the frames it runs through, which the objects that are those frames share.
struct StoredText {
  std::shared_ptr<const text::Story> story;
  /// Null for a story that has no frames yet.
  std::shared_ptr<const text::Layout> layout;
};

/// All texts of a drawing, each once: nodes name them by number.
class TextNumbers {
 public:
  void add(const document::Details& details);
  std::uint32_t of(const document::Details& details) const;
  const std::vector<StoredText>& texts() const { return texts_; }

 private:
  std::unordered_map<const void*, std::uint32_t> numbers_;
  std::vector<StoredText> texts_;
};

/// Writes nodes one after the other. What several of them have in common is written once.
class NodeWriter {
 public:
  NodeWriter(wire::Attachments& images, const TextNumbers& texts) : texts_(texts), out_(&images) {}

  void add(const document::Node& node);
  const std::string& bytes() const { return out_.bytes(); }

 private:
  template <class Value>
  void part(std::uint32_t field, const std::shared_ptr<const Value>& value);
  void details(const document::Details& details);

  const TextNumbers& texts_;
  wire::Writer out_;
  std::unordered_map<std::uint32_t, std::unordered_map<const void*, std::uint32_t>> written_;
  document::NodeId lastId_ = document::noNode;
  document::NodeId lastParent_ = document::noNode;
};

struct ReadValues {
  wire::Attachments::Values images;
  std::vector<StoredText> texts;
};

/// The nodes of a chunk with their numbers and parents, in drawing order. Empty when damaged.
std::vector<document::Shared<document::Node>> readNodes(std::string_view bytes,
                                                        const ReadValues& shared);

void write(wire::Writer& out, std::uint32_t field, const StoredText& text);
void read(wire::Reader& in, StoredText& text);

void write(wire::Writer& out, std::uint32_t field, const document::PageData& page);
void read(wire::Reader& in, document::PageData& page);

}  // namespace filters
