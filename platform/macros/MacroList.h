// The macros in the text of a module. Nothing is compiled for that, so that they are known also
// while one of them is being written.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace macros {

struct Macro {
  std::string module;
  std::string name;
  /// What is told of it in the comment above, or in an attribute.
  std::string description;
  int line;
};

/// The public procedures without parameters, in the order of the text.
std::vector<Macro> macrosIn(const std::string& module, std::string_view text);

}  // namespace macros
