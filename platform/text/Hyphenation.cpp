/*
 * Finds where a word may be divided, from the patterns of the Hyphen library and the limits in the
 * paragraph's rules. `dividingPlaces` narrows the word to its first run of letters, turns away
 * what the rules exclude before a dictionary is loaded, and converts the library's marks to
 * offsets in the word as it was given. Dictionaries are loaded at first use and kept, behind one
 * lock.
 */
#include "text/Hyphenation.h"

#include <hyphen.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <memory>
#include <mutex>

#include "text/Plain.h"

namespace text {

namespace {

constexpr std::size_t longestWord = 100;

struct FreeDictionary {
  void operator()(HyphenDict* dictionary) const { hnj_hyphen_free(dictionary); }
};
using Dictionary = std::unique_ptr<HyphenDict, FreeDictionary>;

Dictionary load(std::string language) {
  for (char& c : language) {
    if (c == '-') c = '_';
    const bool isPartOfName =
        (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '_';
    // The language becomes part of a path, so a slash or a dot in it ends the search.
    if (!isPartOfName) return nullptr;
  }
  // For "en-GB" this tries hyph_en_GB.dic, then hyph_en.dic.
  for (const std::string& name : {language, language.substr(0, language.find('_'))}) {
    Dictionary found(hnj_hyphen_load(("/usr/share/hyphen/hyph_" + name + ".dic").c_str()));
    // Words are handed over as UTF-8, so dictionaries in other encodings are passed over.
    if (found && found->utf8) return found;
  }
  return nullptr;
}

/// Kept once loaded; null for languages without one.
HyphenDict* dictionaryFor(const std::string& language) {
  static std::mutex mutex;
  static std::map<std::string, Dictionary> dictionaries;
  const std::lock_guard lock(mutex);
  const auto [place, isNew] = dictionaries.try_emplace(language);
  // Null is kept as well, so a missing dictionary is looked for only once.
  if (isNew) place->second = load(language);
  return place->second.get();
}

}  // namespace

std::vector<int> dividingPlaces(std::u32string_view word, const std::string& language,
                                const Hyphenation& rules) {
  const auto isLetter = [](char32_t c) { return u_isalpha(UChar32(c)); };
  const auto begin = std::find_if(word.begin(), word.end(), isLetter);
  const auto end = std::find_if_not(begin, word.end(), isLetter);
  const int length = int(end - begin);
  const bool isAllowed = rules.breaksCapitalised || begin == end || !u_isupper(UChar32(*begin));
  if (length < std::max(rules.shortestWord, 2) || !isAllowed) return {};
  HyphenDict* const dictionary = dictionaryFor(language);
  if (!dictionary || length > int(longestWord)) return {};

  std::u32string lower(begin, end);
  // This mapping gives one character for one, which keeps offsets in `lower` valid for the word.
  for (char32_t& c : lower) c = char32_t(u_tolower(UChar32(c)));
  std::string bytes;
  appendPlain(bytes, lower);
  // The library needs 5 bytes more than the word has.
  std::string hyphens(bytes.size() + 5, '\0');
  char** replacements = nullptr;
  int* positions = nullptr;
  int* cuts = nullptr;
  const bool failed =
      hnj_hyphen_hyphenate2(dictionary, bytes.c_str(), int(bytes.size()), hyphens.data(), nullptr,
                            &replacements, &positions, &cuts) != 0;
  std::vector<int> places;
  const int first = int(begin - word.begin());
  for (int i = 0; !failed && i + 1 < length; ++i) {
    // Where dividing would change the spelling the word stays whole.
    const bool changesLetters = replacements && replacements[i];
    // An odd mark allows a division behind letter i. In "(dividing)" `first` is 1, so a mark at i
    // = 3 leaves 4 letters on either side and gives place 5.
    if (hyphens[i] % 2 == 1 && !changesLetters && i + 1 >= rules.lettersBefore &&
        length - i - 1 >= rules.lettersAfter) {
      places.push_back(first + i + 1);
    }
  }
  // The library allocates these and leaves them to the caller to free.
  for (std::size_t i = 0; replacements && i < bytes.size(); ++i) std::free(replacements[i]);
  std::free(replacements);
  std::free(positions);
  std::free(cuts);
  return places;
}

}  // namespace text
