/*
 * Asks ICU where letters, words, sentences and lines may begin and which way text runs. Callers
 * count in characters and ICU in UTF-16 units, so text goes in through Utf16 and boundaries come
 * back through characterAt(). eachBoundary() is the shared path for all four kinds, with an
 * iterator kept for each thread. Moves around an offset look only at a Window, and breaksOf() only
 * at its stretch with some context, so that long texts don't slow them down.
 */
#include "text/Breaks.h"
#include "base/Destroy.h"

#include <unicode/ubidi.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/utf16.h>

#include <algorithm>
#include <map>
#include <memory>
#include <utility>

namespace text {

namespace {

using BreakIterator = std::unique_ptr<UBreakIterator, Destroy<ubrk_close>>;
using Directions = std::unique_ptr<UBiDi, Destroy<ubidi_close>>;

/// So many characters around a stretch have a say in how it may be parted.
constexpr int context = 60;

/// ICU counts in UTF-16.
struct Utf16 {
  std::u16string units;
  std::vector<int> characters;  ///< for each unit the character; empty when they are one to one

  explicit Utf16(std::u32string_view text) {
    units.reserve(text.size());
    for (const char32_t c : text) {
      // The first character that needs a pair starts the work over with a table. Other text goes
      // without one, as units and characters then have the same numbers.
      if (c > 0xFFFF) {
        withPairs(text);
        return;
      }
      units += char16_t(c);
    }
  }

  int characterAt(int unit) const {
    if (characters.empty()) return unit;
    // With U+1F600 between two Latin letters the table is 0, 1, 1, 2. Unit 4, the end of the text,
    // lies behind it and gives character 3.
    return unit < int(characters.size()) ? characters[unit] : characters.back() + 1;
  }
  int unitOf(int character) const {
    if (characters.empty()) return character;
    return int(std::lower_bound(characters.begin(), characters.end(), character) -
               characters.begin());
  }

 private:
  void withPairs(std::u32string_view text) {
    units.clear();
    for (int i = 0; i < int(text.size()); ++i) {
      if (text[i] > 0xFFFF) {
        units += char16_t(U16_LEAD(text[i]));
        // The first of two entries, as a pair takes two units; the second is added below.
        characters.push_back(i);
        units += char16_t(U16_TRAIL(text[i]));
      } else {
        units += char16_t(text[i]);
      }
      characters.push_back(i);
    }
  }
};

/// Making an iterator takes longer than using it, so each thread keeps its own.
UBreakIterator* iterator(UBreakIteratorType kind, const std::string& language) {
  thread_local std::map<std::pair<int, std::string>, BreakIterator> iterators;
  BreakIterator& kept = iterators[{kind, language}];
  // Where opening failed the entry stays null, and the next call tries again.
  if (!kept) {
    UErrorCode error = U_ZERO_ERROR;
    kept.reset(ubrk_open(kind, language.c_str(), nullptr, 0, &error));
  }
  return kept.get();
}

/// Calls `found` for each boundary, in characters. The first and last are the ends of the text.
template <class Found>
void eachBoundary(UBreakIteratorType kind, const std::string& language, const Utf16& text,
                  const Found& found) {
  UBreakIterator* const boundaries = iterator(kind, language);
  // Then nothing is reported, and callers fall back on the ends of the text or on an empty list.
  if (!boundaries) return;
  UErrorCode error = U_ZERO_ERROR;
  // The iterator refers to these units without owning them, so the text has to be set anew before
  // each walk. `found` must not start another walk of the same kind and language, which would move
  // this very iterator.
  ubrk_setText(boundaries, text.units.data(), int(text.units.size()), &error);
  for (int unit = ubrk_first(boundaries); unit != UBRK_DONE; unit = ubrk_next(boundaries)) {
    found(text.characterAt(unit));
  }
}

bool combines(std::u32string_view text) {
  // Combining marks begin at U+0300; text wholly below needs no search for letters.
  return std::any_of(text.begin(), text.end(), [](char32_t c) { return c >= 0x300; });
}

/// The strict rules keep small kana and the like from the start of a line.
std::string lineLanguage(const std::string& language) {
  return language.starts_with("ja") ? "ja@lb=strict" : language;
}

// Decides only whether ICU has to work out levels. A range too wide costs time, one too narrow
// would lose a direction. The marks and controls that set a direction are included.
bool mayRunLeft(char32_t c) {
  if (c < 0x590) return false;
  return c <= 0x8FF || (c >= 0x200E && c <= 0x200F) || (c >= 0x202A && c <= 0x202E) ||
         (c >= 0x2066 && c <= 0x2069) || (c >= 0xFB1D && c <= 0xFDFF) ||
         (c >= 0xFE70 && c <= 0xFEFC) || (c >= 0x10800 && c <= 0x10FFF) ||
         (c >= 0x1E800 && c <= 0x1EFFF);
}

/// A part of the text around an offset, large enough to find words in it.
struct Window {
  int begin;
  std::u32string_view text;

  Window(std::u32string_view whole, int offset)
      : begin(std::max(0, offset - 2000)), text(whole.substr(begin, 4000)) {}
};

std::vector<int> boundariesAround(const Window& window, UBreakIteratorType kind,
                                  const std::string& language) {
  std::vector<int> found;
  eachBoundary(kind, language, Utf16(window.text),
               [&](int offset) { found.push_back(window.begin + offset); });
  return found;
}

std::vector<int> startsOf(std::u32string_view text, UBreakIteratorType kind,
                          const std::string& language) {
  std::vector<int> starts;
  eachBoundary(kind, language, Utf16(text), [&](int offset) {
    // The end of the text is a boundary too, but nothing starts there.
    if (offset < int(text.size())) starts.push_back(offset);
  });
  return starts;
}

bool isSpace(char32_t c) {
  return u_isUWhiteSpace(UChar32(c));
}

}  // namespace

std::vector<std::uint8_t> breaksOf(std::u32string_view text, int begin, int end,
                                   const std::string& language,
                                   const LineBreakRules::Characters* rules) {
  std::vector<std::uint8_t> flags(end - begin, 0);
  const int from = std::max(0, begin - context);
  // For 100 up to 150 this takes 40 up to 210, or less where the text ends sooner.
  const std::u32string_view around = text.substr(from, end + context - from);
  const Utf16 units(around);
  const auto mark = [&](std::uint8_t flag) {
    return [&, flag](int offset) {
      const int character = from + offset;
      // Boundaries in the context helped to find the others but have no flag here.
      if (character >= begin && character < end) flags[character - begin] |= flag;
    };
  };
  eachBoundary(UBRK_LINE, lineLanguage(language), units, mark(beginsLine));
  // ICU reports the start of the text as a boundary, yet there is nothing before it to break from.
  if (begin == 0 && end > 0) flags[0] &= ~beginsLine;
  if (combines(around)) {
    eachBoundary(UBRK_CHARACTER, "", units, mark(beginsLetter));
  } else {
    for (std::uint8_t& flag : flags) flag |= beginsLetter;
  }
  if (rules) {
    // The rules only take breaks away. Starting at 1 keeps text[i - 1] within the text.
    for (int i = std::max(begin, 1); i < end; ++i) {
      if (rules->notAtStart.find(text[i]) != std::u32string::npos ||
          rules->notAtEnd.find(text[i - 1]) != std::u32string::npos) {
        flags[i - begin] &= ~beginsLine;
      }
    }
  }
  return flags;
}

std::vector<std::uint8_t> levelsOf(std::u32string_view text, bool isRightToLeft) {
  // Spares plain left-to-right text the work; an empty result means the same to the caller as
  // levels that are all 0.
  if (!isRightToLeft && std::none_of(text.begin(), text.end(), mayRunLeft)) return {};
  const Utf16 units(text);
  const Directions directions(ubidi_open());
  UErrorCode error = U_ZERO_ERROR;
  ubidi_setPara(directions.get(), units.units.data(), int(units.units.size()),
                isRightToLeft ? 1 : 0, nullptr, &error);
  const UBiDiLevel* levels = ubidi_getLevels(directions.get(), &error);
  if (U_FAILURE(error) || !levels) return {};
  std::vector<std::uint8_t> found(text.size());
  for (std::size_t unit = 0; unit < units.units.size(); ++unit) {
    // Both units of a pair have the same level, so writing it twice does no harm.
    found[units.characterAt(int(unit))] = levels[unit];
  }
  return found;
}

std::optional<bool> firstRunsLeft(std::u32string_view text) {
  // Digits, blanks and most signs have no strong direction and are passed over: "12 abc" gives
  // false, "12" alone gives nothing.
  for (const char32_t c : text) {
    const UCharDirection direction = u_charDirection(UChar32(c));
    if (direction == U_LEFT_TO_RIGHT) return false;
    if (direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC) return true;
  }
  return std::nullopt;
}

bool hasRightToLeft(std::u32string_view text) {
  // Asks for one character at a time, because firstRunsLeft() would stop at a Latin letter in
  // front.
  return std::ranges::any_of(text, [](char32_t c) {
    return firstRunsLeft({&c, 1}).value_or(false);
  });
}

int nextLetter(std::u32string_view text, int offset) {
  const Window window(text, offset);
  const auto found = boundariesAround(window, UBRK_CHARACTER, "");
  // For "e", U+0301 and "x" the boundaries are 0, 2 and 3, so offsets 0 and 1 both lead to 2.
  const auto next = std::upper_bound(found.begin(), found.end(), offset);
  return next == found.end() ? int(text.size()) : *next;
}

int previousLetter(std::u32string_view text, int offset) {
  const Window window(text, offset);
  const auto found = boundariesAround(window, UBRK_CHARACTER, "");
  // The boundary at the offset itself does not count: in the same text 2 leads back to 0, and 0
  // stays 0.
  const auto next = std::lower_bound(found.begin(), found.end(), offset);
  return next == found.begin() ? 0 : *std::prev(next);
}

int nextWord(std::u32string_view text, int offset, const std::string& language) {
  const int length = int(text.size());
  for (const int boundary : boundariesAround(Window(text, offset), UBRK_WORD, language)) {
    // "one two" has boundaries at 0, 3, 4 and 7. From 0 the one at 3 is a blank, so the answer is
    // 4. The length is checked before the character is read.
    if (boundary > offset && boundary < length && !isSpace(text[boundary])) return boundary;
  }
  return length;
}

int previousWord(std::u32string_view text, int offset, const std::string& language) {
  const auto found = boundariesAround(Window(text, offset), UBRK_WORD, language);
  for (auto boundary = found.rbegin(); boundary != found.rend(); ++boundary) {
    // In "one two" offset 6 leads to 4, and offset 4 to 0, past the blank at 3.
    if (*boundary < offset && !isSpace(text[*boundary])) return *boundary;
  }
  return 0;
}

Word wordAt(std::u32string_view text, int offset, const std::string& language) {
  const auto found = boundariesAround(Window(text, offset), UBRK_WORD, language);
  const auto next = std::upper_bound(found.begin(), found.end(), offset);
  if (next == found.begin()) return {offset, offset};
  // At the end of the text the last word is taken: offset 7 in "one two" gives 4 up to 7.
  if (next == found.end()) return {found.size() > 1 ? *(next - 2) : offset, int(text.size())};
  return {*std::prev(next), *next};
}

std::vector<int> wordStartsOf(std::u32string_view text, const std::string& language) {
  std::vector<int> starts = wordsOf(text, language);
  // Only blanks go, marks stay: "a, b" keeps 0, 1 and 3.
  std::erase_if(starts, [&](int start) { return isSpace(text[std::size_t(start)]); });
  return starts;
}
std::vector<int> wordsOf(std::u32string_view text, const std::string& language) {
  return startsOf(text, UBRK_WORD, language);
}

std::vector<int> sentencesOf(std::u32string_view text, const std::string& language) {
  return startsOf(text, UBRK_SENTENCE, language);
}

}  // namespace text
