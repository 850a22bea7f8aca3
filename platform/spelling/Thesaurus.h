// Words that say nearly the same as another.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace spelling {

/// One of the things that a word can say.
struct Meaning {
  std::string name;
  /// Written as the word is: with a capital letter, or in capitals.
  std::vector<std::string> words;
};

bool hasThesaurus(const std::string& language);
/// None for words that it lacks. Those with an ending are looked up without it, and the others get
/// theirs.
std::vector<Meaning> meaningsOf(std::string_view word, const std::string& language);

}  // namespace spelling
