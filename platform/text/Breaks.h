// Where text may be parted, and in which direction it runs, by the rules of Unicode.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "text/Attributes.h"

namespace text {

/// What is to be known of a character when lines are made.
enum CharacterFlags : std::uint8_t {
  beginsLine = 1,    ///< a line may begin with it
  beginsLetter = 2,  ///< it does not combine with the one before, so the caret may stand there
  isBlank = 4,       ///< it vanishes at the end of a line
  breaksShape = 8,   ///< a line that begins here looks different from what was shaped
  isJoined = 16,     ///< to its neighbours, so that no space may come between
  endsLine = 32,     ///< the line ends behind it
  mayHang = 64,      ///< over the edge of the line
  hasGlyph = 128,    ///< of its own; others are parts of the glyph before
};

/// The first two flags of the characters from `begin` up to `end`. `rules` may be null.
std::vector<std::uint8_t> breaksOf(std::u32string_view text, int begin, int end,
                                   const std::string& language,
                                   const LineBreakRules::Characters* rules);

/// The level of each character: odd ones run from right to left. Empty when all run like the
/// paragraph.
std::vector<std::uint8_t> levelsOf(std::u32string_view text, bool isRightToLeft);

/// Whether the first letter that has a direction runs from right to left; nothing without letters.
std::optional<bool> firstRunsLeft(std::u32string_view text);
bool hasRightToLeft(std::u32string_view text);

/// The next place behind an offset, or before it, where a letter with all that combines with it
/// begins or the text ends.
int nextLetter(std::u32string_view text, int offset);
int previousLetter(std::u32string_view text, int offset);

/// The start of the word behind an offset, or of the word that the character before it belongs to.
/// Blanks belong to the word that they follow.
int nextWord(std::u32string_view text, int offset, const std::string& language);
int previousWord(std::u32string_view text, int offset, const std::string& language);
/// The starts of all these words.
std::vector<int> wordStartsOf(std::u32string_view text, const std::string& language);

/// The word around an offset, without the blanks behind it: what a double click chooses.
struct Word {
  int begin = 0;
  int end = 0;
};
Word wordAt(std::u32string_view text, int offset, const std::string& language);

/// Where the words of a text begin, and the blanks and marks between them.
std::vector<int> wordsOf(std::u32string_view text, const std::string& language);
/// Where its sentences begin.
std::vector<int> sentencesOf(std::u32string_view text, const std::string& language);

}  // namespace text
