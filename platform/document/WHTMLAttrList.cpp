/*
 * Packs a list of name and value pairs into bytes and unpacks it again, and keeps the packed form
 * among a node's numbered properties. Writing and reading mirror each other: a count, then name
 * and value of each pair, so a change on one side needs the same on the other. Lookups by name
 * work on the unpacked list alone.
 */
#include "document/WHTMLAttrList.h"

#include <algorithm>
#include <charconv>

#include "base/Text.h"
#include "document/NumberedProperties.h"

namespace document {

namespace {

// Numbers are four bytes, the lowest first. Texts are UTF-16 with their length, a zero counted in.

void append(std::vector<std::byte>& to, std::uint32_t number, int bytes) {
  for (int i = 0; i < bytes; ++i) to.push_back(std::byte(number >> (8 * i) & 0xFF));
}

// A missing text is the length 0 alone, an empty one the length 1 and a zero unit, so the two stay
// apart. "ab" becomes length 3 and three units, ten bytes in all.
void append(std::vector<std::byte>& to, const std::optional<std::string>& text) {
  if (!text) return append(to, 0, 4);
  const std::u16string units = toUtf16(*text);
  append(to, std::uint32_t(units.size()) + 1, 4);
  for (const char16_t unit : units) append(to, unit, 2);
  append(to, 0, 2);
}

class Reader {
 public:
  explicit Reader(const std::vector<std::byte>& bytes) : bytes_(bytes) {}

  std::optional<std::uint32_t> number(int size = 4) {
    // `at_` never passes the end, so the subtraction can't wrap. On failure nothing is consumed.
    if (bytes_.size() - at_ < std::size_t(size)) return {};
    std::uint32_t value = 0;
    for (int i = 0; i < size; ++i) value |= std::uint32_t(bytes_[at_++]) << (8 * i);
    return value;
  }

  /// False where the bytes end too early.
  bool text(std::optional<std::string>& to) {
    const auto length = number();
    // Halving the rest can't overflow, as doubling the length could. After this check each
    // `number(2)` below finds its bytes.
    if (!length || *length > (bytes_.size() - at_) / 2) return false;
    if (*length == 0) return true;
    std::u16string units;
    for (std::uint32_t i = 0; i < *length; ++i) units += char16_t(*number(2));
    // Without a zero `find` gives npos, and `min` then keeps the whole text.
    units.resize(std::min(units.find(u'\0'), units.size()));
    to = toUtf8(units);
    return true;
  }

 private:
  const std::vector<std::byte>& bytes_;
  std::size_t at_ = 0;
};

}  // namespace

std::string WHTMLAttrList::GetAttr(const std::string& name) const {
  const auto pair = std::ranges::find(pairs, std::optional(name), &Pair::name);
  return pair != pairs.end() ? pair->value.value_or("") : std::string();
}

int WHTMLAttrList::GetIntAttr(const std::string& name, int usual) const {
  const std::string text = GetAttr(name);
  // Where no number can be read, `from_chars` leaves `usual` untouched; "12px" gives 12.
  std::from_chars(text.data(), text.data() + text.size(), usual);
  return usual;
}

std::vector<std::byte> WHTMLAttrList::ToBlob() const {
  std::vector<std::byte> blob;
  append(blob, std::uint32_t(pairs.size()), 4);
  for (const Pair& pair : pairs) {
    append(blob, pair.name);
    append(blob, pair.value);
  }
  return blob;
}

WHTMLAttrList WHTMLAttrList::FromBlob(const std::vector<std::byte>& blob) {
  WHTMLAttrList list;
  Reader reader(blob);
  const std::uint32_t count = reader.number().value_or(0);
  for (std::uint32_t i = 0; i < count; ++i) {
    Pair pair;
    // A pair cut off halfway is dropped, and all before it stay.
    if (!reader.text(pair.name) || !reader.text(pair.value)) break;
    list.pairs.push_back(std::move(pair));
  }
  return list;
}

WHTMLAttrList WHTMLAttrList::LoadFromNode(const Node& node, PropertyNumber property) {
  const auto* const blob = findProperty<std::vector<std::byte>>(node, property);
  return blob ? FromBlob(*blob) : WHTMLAttrList();
}

void WHTMLAttrList::SaveToNode(Details& details, PropertyNumber property) const {
  // An absent property loads as an empty list, so nothing need be stored for one.
  if (pairs.empty()) {
    details.properties.erase(property);
  } else {
    details.properties[property] = ToBlob();
  }
}

}  // namespace document
