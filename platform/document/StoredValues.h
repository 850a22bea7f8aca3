// What nodes, pages, layers and the document itself hold, as bytes: in files and on the clipboard.
//
// A member that is added to one of these values has to be stored too: the function that writes the
// value does not compile until it names it. Whatever a newer version has added is kept and written
// again.
#pragma once

#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

#include "base/Wire.h"
#include "document/DocumentData.h"
#include "document/LayerData.h"
#include "document/Node.h"
#include "document/preferences/PreferenceSet.h"
#include "text/Layout.h"

namespace document {

/// A story with the frames that it runs through. The objects that are those frames share it.
struct StoredText {
  std::shared_ptr<const text::Story> story;
  /// Null for a story that has no frames yet.
  std::shared_ptr<const text::Layout> layout;
};

void write(wire::Writer& out, std::uint32_t field, const StoredText& text);
void read(wire::Reader& in, StoredText& text);

/// All texts of a drawing, each once: nodes name them by number.
class TextNumbers {
 public:
  void add(const Details& details);
  std::uint32_t of(const Details& details) const;
  const std::vector<StoredText>& texts() const { return texts_; }

 private:
  std::unordered_map<const void*, std::uint32_t> numbers_;
  std::vector<StoredText> texts_;
};

/// The fields of the details stand among those of their node, and begin with this one.
constexpr std::uint32_t firstDetail = 30;
void write(wire::Writer& out, const Details& details, const TextNumbers& texts);
void readField(wire::Reader& in, Details& details, const std::vector<StoredText>& texts);

void write(wire::Writer& out, std::uint32_t field, const DocumentData& data);
void read(wire::Reader& in, DocumentData& data);

void write(wire::Writer& out, std::uint32_t field, const PreferenceSet& preferences);
void read(wire::Reader& in, PreferenceSet& preferences);

}  // namespace document
