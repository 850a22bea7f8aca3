// What can stand at a place in the text of a macro, for an editor.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "macros/Surroundings.h"

namespace macros {

struct Completions {
  /// What stands there of the word already.
  std::string typed;
  /// All that begin so. Behind a dot the members of the object, as far as its class is known; else
  /// what every macro knows.
  std::vector<std::string> words;
  bool isBehindDot = false;
  /// The class of the object before the dot, as far as it is known.
  std::string owner = {};
};

/// `text` ends at the caret.
Completions completionsAt(const Surroundings& surroundings, std::string_view text);

}  // namespace macros
