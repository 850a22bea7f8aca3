// What operators do with texts: joining, comparing, Like.
#include <algorithm>
#include <compare>

#include "base/Text.h"
#include "macros/Operators.h"

namespace macros {

using com::Error;

// Throws before anything is added, so `text` is then as it was. The limit is 268,435,456 UTF-16
// units, and a text of just that length is still allowed.
void append(std::u16string& text, std::u16string_view more) {
  constexpr std::size_t longest = std::size_t(1) << 28;
  if (text.size() + more.size() > longest) throw Error(com::basicError(14));
  text += more;
}

namespace {

/// The letter without its accent, for the order of texts.
char16_t plainLetter(char16_t c) {
  // The place in the table is the code less 0xE0: "é" is U+00E9, so place 9, which holds 'e'. Each
  // sign must keep its place. Capitals below U+00E0 are not covered, as compareTexts passes lower
  // case.
  constexpr std::u16string_view plain =
      u"aaaaaaaceeeeiiiidnooooo\u00F7ouuuuyty"  // from U+00E0 on
      u"aaaaaaccccccccddddeeeeeeeeeegggggggghhhhiiiiiiiiiiiijjkkklllllll"
      u"lllnnnnnnnnnoooooooorrrrrrssssssssttttttuuuuuuuuuuuuwwyyyzzzzzzs";  // from U+0100 on
  constexpr char16_t first = 0xE0;
  return c >= first && c < first + plain.size() ? plain[std::size_t(c - first)] : c;
}

}  // namespace

int compareTexts(std::u16string_view left, std::u16string_view right, bool asText) {
  // Callers may rely on the sign alone, since compare can give other numbers than -1 and 1.
  if (!asText) return left.compare(right);
  const std::u16string a = toUtf16(toLower(toUtf8(left))), b = toUtf16(toLower(toUtf8(right)));
  const auto order = std::lexicographical_compare_three_way(
      a.begin(), a.end(), b.begin(), b.end(),
      [](char16_t x, char16_t y) { return plainLetter(x) <=> plainLetter(y); });
  // Accents count only when the plain letters are all equal: "cote" comes before "coté", and both
  // come before "cotf".
  return order < 0 ? -1 : order > 0 ? 1 : a.compare(b);
}

namespace {

/// What a place of a pattern stands for: "?", "#", "[a-z]" or a letter.
struct PatternPlace {
  std::u16string_view set;
  char16_t kind;  // '?', '#', '[' or 0
  bool isExcluded = false;

  bool holds(char16_t c) const {
    if (kind == '?') return true;
    if (kind == '#') return c >= '0' && c <= '9';
    if (kind == 0) return c == set[0];
    bool isIn = false;
    for (std::size_t i = 0; i < set.size(); ++i) {
      // A '-' makes a range only with a sign on both sides. "a-c" holds 'b', while in "a-" or "-a"
      // the '-' stands for itself.
      if (i + 2 < set.size() && set[i + 1] == '-') {
        isIn |= c >= set[i] && c <= set[i + 2];
        i += 2;
      } else {
        isIn |= c == set[i];
      }
    }
    return isIn != isExcluded;
  }
};

// Needs `at` inside the pattern and moves it behind the place that was read. The set is a view
// into the pattern.
PatternPlace takePlace(std::u16string_view pattern, std::size_t& at) {
  const char16_t c = pattern[at];
  if (c == '?' || c == '#') return {pattern.substr(at++, 1), c};
  if (c != '[') return {pattern.substr(at++, 1), 0};
  const std::size_t end = pattern.find(u']', at + 1);
  if (end == pattern.npos) throw Error(com::basicError(93));
  std::u16string_view set = pattern.substr(at + 1, end - at - 1);
  at = end + 1;
  // A '!' alone is an ordinary sign: "[!]" holds '!', but "[!a]" holds all except 'a'.
  const bool isExcluded = set.size() > 1 && set.starts_with(u'!');
  if (isExcluded) set.remove_prefix(1);
  return {set, '[', isExcluded};
}

}  // namespace

bool isLike(std::u16string_view text, std::u16string_view pattern, bool asText) {
  if (asText) {
    return isLike(toUtf16(toLower(toUtf8(text))), toUtf16(toLower(toUtf8(pattern))), false);
  }
  // After a failure only the last "*" takes one letter more.
  std::size_t at = 0, in = 0, star = pattern.npos, starAt = 0;
  // For "aab" and "*ab" the star first takes nothing. 'a' fits, then 'b' fails against the second
  // 'a', so the star takes one letter and "ab" is tried from place 1, which fits.
  while (at < text.size()) {
    if (in < pattern.size() && pattern[in] == '*') {
      star = ++in;
      starAt = at;
      continue;
    }
    if (in < pattern.size()) {
      const PatternPlace place = takePlace(pattern, in);
      // Empty brackets use up no letter: the pattern moves on and the text stays.
      if (place.kind == '[' && place.set.empty()) continue;
      if (place.holds(text[at])) {
        ++at;
        continue;
      }
    }
    if (star == pattern.npos) return false;
    in = star;
    at = ++starAt;
  }
  while (in < pattern.size() && pattern[in] == '*') ++in;
  // The text is used up here, so what is left of the pattern may only have been stars: "a" is like
  // "a**" but not like "a?".
  return in == pattern.size();
}

}  // namespace macros
