/*
 * Cuts paragraphs into words and asks the dictionary of each word's language about them. wordsIn
 * splits at blanks, passes over pieces that look like code and finds the words in the rest;
 * errorsIn, nextError and wordAround build on it. Offsets in a Word count from the start of its
 * paragraph, so the functions that take a Story add the position where the paragraph begins.
 * errorsIn gives up when a dictionary is still being read, while isMisspelt waits for it.
 */
#include "spelling/Checking.h"

#include <unicode/uchar.h>

#include <algorithm>

#include "base/Text.h"
#include "spelling/Dictionary.h"
#include "spelling/UserWords.h"

namespace spelling {

namespace {

/// Words in capitals that are no longer than this stand for something else.
constexpr int longestAbbreviation = 5;
// Anything longer counts as right and is not looked up.
constexpr int longestWord = 60;

bool isLetter(char32_t c) {
  // Combining marks count, so a letter written as a base and its accent does not end the word.
  constexpr int marks = U_GC_MN_MASK | U_GC_MC_MASK;
  return c < 0x80 ? (c | 0x20) >= 'a' && (c | 0x20) <= 'z'
                  : (U_GET_GC_MASK(UChar32(c)) & (U_GC_L_MASK | marks)) != 0;
}

bool isDigit(char32_t c) {
  return c < 0x80 ? c >= '0' && c <= '9' : u_isdigit(UChar32(c));
}

bool isBlank(char32_t c) {
  return c <= ' ' || (c >= 0x80 && u_isUWhiteSpace(UChar32(c))) || c == text::lineBreak;
}

/// Between letters they belong to the word.
bool joins(char32_t c) {
  return c == '\'' || c == U'\u2019' || c == text::softHyphen;
}

/// Addresses, paths, and the names that programs use.
bool isCode(std::u32string_view part) {
  for (std::size_t i = 0; i < part.size(); ++i) {
    const char32_t c = part[i];
    if (c == '@' || c == '\\' || c == '_' || (c == ':' && part.substr(i).starts_with(U"://")))
      return true;
    // The full stop of a sentence does not count, but the first dot of "e.g." stands between
    // letters, so that whole piece is passed over.
    const bool isDotInside =
        c == '.' && i > 0 && i + 1 < part.size() && isLetter(part[i - 1]) && isLetter(part[i + 1]);
    if (isDotInside) return true;
  }
  return false;
}

void addWords(std::u32string_view all, int begin, int end, std::vector<Word>& words) {
  for (int i = begin; i < end;) {
    if (!isLetter(all[i]) && !isDigit(all[i])) {
      ++i;
      continue;
    }
    Word word{i, i};
    bool hasDigit = false;
    // A joining character needs a letter behind it: "don't" is one word, while the last quote of
    // "dogs'" stays outside. A digit spoils the whole run, so "M8x20" does not leave an "x" to be
    // checked.
    while (i < end && (isLetter(all[i]) || isDigit(all[i]) ||
                       (joins(all[i]) && i + 1 < end && isLetter(all[i + 1])))) {
      hasDigit = hasDigit || isDigit(all[i]);
      ++i;
    }
    word.end = i;
    if (!hasDigit) words.push_back(word);
  }
}

// "NATO" is one; "DON'T" is not, because its apostrophe is no capital.
bool isAbbreviation(std::u32string_view word) {
  return int(word.size()) <= longestAbbreviation &&
         std::ranges::all_of(word, [](char32_t c) { return u_isupper(UChar32(c)); });
}

}  // namespace

std::vector<Word> wordsIn(const text::Paragraph& paragraph) {
  const std::u32string_view all = paragraph.characters;
  const int length = int(all.size());
  std::vector<Word> words;
  for (int i = 0; i < length;) {
    if (isBlank(all[i])) {
      ++i;
      continue;
    }
    int end = i;
    while (end < length && !isBlank(all[end])) ++end;
    if (!isCode(all.substr(i, end - i))) addWords(all, i, end, words);
    i = end;
  }
  std::erase_if(words,
                [&](const Word& word) { return !paragraph.formatAt(word.begin)->field.empty(); });
  return words;
}

bool isMisspelt(std::u32string_view word, const std::string& language) {
  Dictionary* const dictionary = Dictionary::of(language);
  if (!dictionary || int(word.size()) > longestWord || isAbbreviation(word)) return false;
  // Only a word with a soft hyphen or a curly apostrophe needs a converted copy. The user's words
  // are asked last, with the word as the text has it.
  const bool isPlain = std::ranges::none_of(
      word, [](char32_t c) { return c == text::softHyphen || c == U'\u2019'; });
  if (isPlain ? dictionary->knows(word) : dictionary->knows(plain(word))) return false;
  return !UserWords::instance().has(toUtf8(word));
}

std::optional<std::vector<Word>> errorsIn(const text::Paragraph& paragraph,
                                          const std::function<void()>& whenReady) {
  // The languages of all runs are asked before the first word is checked, so that isMisspelt finds
  // their dictionaries read.
  for (const text::Run& run : paragraph.runs) {
    if (!Dictionary::isRead(run.format->language, whenReady)) return std::nullopt;
  }
  std::vector<Word> words = wordsIn(paragraph);
  std::erase_if(words, [&](const Word& word) {
    return !isMisspelt(std::u32string_view(paragraph.characters)
                           .substr(std::size_t(word.begin), std::size_t(word.end - word.begin)),
                       paragraph.formatAt(word.begin)->language);
  });
  return words;
}

std::optional<text::Range> nextError(const text::Story& story, int from, int end) {
  const text::Place start = story.place(from);
  int position = story.position({start.paragraph, 0});
  for (int i = start.paragraph; i < story.paragraphCount() && position < end; ++i) {
    const text::Paragraph& paragraph = story.paragraph(i);
    for (const Word& word : wordsIn(paragraph)) {
      // Where a word begins decides: with from = 12 and end = 20, one from 10 to 14 is passed
      // over, and one from 18 to 23 can be found.
      if (position + word.begin < from || position + word.begin >= end) continue;
      const auto letters = std::u32string_view(paragraph.characters)
                               .substr(std::size_t(word.begin), std::size_t(word.end - word.begin));
      if (isMisspelt(letters, paragraph.formatAt(word.begin)->language))
        return text::Range{position + word.begin, position + word.end};
    }
    position += paragraph.extent();
  }
  return std::nullopt;
}

text::Range wordAround(const text::Story& story, int position) {
  const text::Place place = story.place(position);
  const int start = position - place.offset;
  for (const Word& word : wordsIn(story.paragraph(place.paragraph))) {
    // Both ends count, so a position right behind the last letter still finds the word. Two words
    // never touch, so no more than one can match.
    if (word.begin <= place.offset && place.offset <= word.end)
      return {start + word.begin, start + word.end};
  }
  return {position, position};
}

}  // namespace spelling
