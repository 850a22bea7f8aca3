// An XML file as a tree of elements.
#pragma once

#include <deque>
#include <memory>
#include <memory_resource>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "base/Result.h"

namespace foreign::svg {

struct Element {
  /// Without the prefix of a namespace. Empty for a piece of text.
  std::string_view name;
  std::string_view text;
  std::vector<std::pair<std::string_view, std::string_view>> attributes;
  std::vector<const Element*> children;
  const Element* parent = nullptr;
  /// Among its neighbours, from 1; texts don't count.
  int number = 0;

  /// Empty when it is missing. Prefixes don't matter but for "xml:space".
  std::string_view attribute(std::string_view name) const;
  bool has(std::string_view name) const { return attribute(name).data() != nullptr; }
};

class Tree {
 public:
  /// Deeper files are refused.
  static constexpr std::size_t deepest = 400;

  /// The tree refers to the file, which must live as long.
  static Outcome<std::shared_ptr<const Tree>> read(std::string_view file);

  const Element& root() const { return elements_.front(); }
  /// Null for an unknown name, which may begin with "#".
  const Element* find(std::string_view id) const;
  /// From an element, or from those that it refers to.
  std::string_view inherited(const Element& element, std::string_view name) const;
  /// The element, or the one that it refers to, that has a child of this name; any child for an
  /// empty one. Null where there is none.
  const Element* withChild(const Element& element, std::string_view name) const;
  const std::vector<const Element*>& styleSheets() const { return styleSheets_; }

 private:
  friend class TreeBuilder;

  std::pmr::monotonic_buffer_resource texts_;
  std::deque<Element> elements_;
  std::unordered_map<std::string_view, const Element*> names_;
  std::vector<const Element*> styleSheets_;
};

}  // namespace foreign::svg
