// Names and values as drawings keep them for elements of web pages. Either of a pair may be
// missing, which is something else than an empty text.
#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <vector>

#include "document/NumberedProperties.h"

namespace document {

class WHTMLAttrList {
 public:
  struct Pair {
    std::optional<std::string> name;
    std::optional<std::string> value;

    friend bool operator==(const Pair&, const Pair&) = default;
  };
  std::vector<Pair> pairs;

  void Add(std::string name, std::string value) {
    pairs.push_back({std::move(name), std::move(value)});
  }
  /// A switch, which is written down by one sign.
  void AddFlag(std::string name, bool on) { Add(std::move(name), on ? "<" : ">"); }
  /// The value behind a name; empty where there is none.
  std::string GetAttr(const std::string& name) const;
  bool GetFlagAttr(const std::string& name) const { return GetAttr(name).starts_with('<'); }
  int GetIntAttr(const std::string& name, int usual) const;

  std::vector<std::byte> ToBlob() const;
  /// Of a damaged one what is whole.
  static WHTMLAttrList FromBlob(const std::vector<std::byte>& blob);

  static WHTMLAttrList LoadFromNode(const Node& node, PropertyNumber property);
  void SaveToNode(Details& details, PropertyNumber property) const;

  friend bool operator==(const WHTMLAttrList&, const WHTMLAttrList&) = default;
};

}  // namespace document
