// Finds the words of a text that no dictionary knows, each by the language of its letters.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "text/Story.h"

namespace spelling {

/// A stretch of a paragraph that is a word, by offsets.
struct Word {
  int begin = 0;
  int end = 0;

  friend bool operator==(const Word&, const Word&) = default;
};

/// Also takes those that are right. Numbers, addresses, codes of parts and merge fields are none.
std::vector<Word> wordsIn(const text::Paragraph& paragraph);

/// In a language without a dictionary nothing is wrong.
bool isMisspelt(std::u32string_view word, const std::string& language);

/// Nothing as long as a dictionary for it has still to be read; then `whenReady` is called, in
/// another thread.
std::optional<std::vector<Word>> errorsIn(const text::Paragraph& paragraph,
                                          const std::function<void()>& whenReady);

/// The first misspelt word that begins at a position of a story or behind it, but before `end`. It
/// waits for dictionaries.
std::optional<text::Range> nextError(const text::Story& story, int from, int end);

/// The word around a position; empty beside all words.
text::Range wordAround(const text::Story& story, int position);

}  // namespace spelling
