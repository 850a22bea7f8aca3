// Which elements a rule of a style sheet is for.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "filters/foreign/svg/Tree.h"

namespace foreign::svg {

/// Tags, ids, classes and other attributes, of the element and of those around it, and its number
/// among its neighbours: what drawing programs write.
class Selector {
 public:
  /// None for all other kinds.
  static std::optional<Selector> read(std::string_view text);

  bool fits(const Element& element) const;
  /// The heavier one wins.
  int weight() const { return weight_; }
  /// The id, first class or tag that an element must have; may be empty.
  std::string_view key() const;

 private:
  struct Step {
    std::string_view tag;
    std::string_view id;
    std::vector<std::string_view> classes;
    struct Attribute {
      std::string_view name;
      std::string_view value;
      /// '=', or '^', '$', '*' and '~' where it begins or ends with the value, or has it within,
      /// as a word for the last.
      char comparison = '\0';
    };
    std::vector<Attribute> attributes;
    /// It lies right inside the one before, not anywhere.
    bool isChild = false;
    /// Which of its neighbours it is, from 1: `first`, and every `step` from there on. 0 for any.
    int first = 0;
    int step = 0;
    bool isLast = false;
    /// Lists of which nothing may fit, and such of which something must.
    std::vector<std::vector<Step>> others, choices;

    bool fits(const Element& element) const;
    /// ":nth-child(2n+1)" and the like. False for what is not known.
    bool readNumber(std::string_view text);
    /// What stands in brackets: "width" or "class^='big'".
    void readAttribute(std::string_view text);
  };

  /// Of what stands in ":is(…)": single steps, with the weight of the heaviest.
  static std::optional<Selector> readList(std::string_view text);

  /// The outermost first.
  std::vector<Step> steps_;
  int weight_ = 0;
};

std::vector<std::string_view> classesOf(const Element& element);

}  // namespace foreign::svg
