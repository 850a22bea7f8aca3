/*
 * Changes letters between their wide and narrow forms and between the two syllable alphabets, one
 * UTF-16 unit at a time. widened and narrowed read the same table in opposite directions: a
 * letter's place in it is its distance from U+FF61. A syllable with a mark is one wide letter but
 * two narrow ones, so these two can change the length of a text. The alphabets lie at a fixed
 * distance from each other, so a plain shift is enough for them.
 */
#include "macros/library/Widths.h"

namespace macros::library {
namespace {

/// From U+FF61 on.
constexpr std::u16string_view wideSyllables =
    u"。「」、・ヲァィゥェォャュョッーアイウエオカキクケコサシスセソタチツテト"
    u"ナニヌネノハヒフヘホマミムメモヤユヨラリルレロワン゛゜";
constexpr char16_t firstNarrow = 0xFF61, voiced = 0xFF9E, halfVoiced = 0xFF9F;
// Distance from ASCII to the wide forms: "A" is U+0041 and becomes U+FF21. The blank lies outside
// this row and has its own code.
constexpr char16_t toWideLatin = 0xFEE0, wideBlank = 0x3000;
// The form with a mark follows each of these directly in Unicode, as U+30AC follows U+30AB; the
// form with the half mark is two further on.
constexpr std::u16string_view withMark = u"カキクケコサシスセソタチツテトハヒフヘホ",
                              withHalfMark = u"ハヒフヘホ";

bool isIn(char16_t c, char16_t first, char16_t last) {
  return c >= first && c <= last;
}

std::u16string moved(std::u16string_view text, char16_t first, char16_t last, int distance) {
  std::u16string other(text);
  for (char16_t& c : other)
    if (isIn(c, first, last)) c = char16_t(c + distance);
  return other;
}

}  // namespace

// A narrow syllable is first written wide, and a mark after it then changes that last letter
// instead of adding one. A mark without a fitting syllable before it falls through to the table
// and stays a letter of its own.
std::u16string widened(std::u16string_view text) {
  std::u16string wide;
  for (const char16_t c : text) {
    // A mark belongs to the syllable before it, whose next letters have it.
    if (c == voiced && !wide.empty() && withMark.find(wide.back()) != withMark.npos)
      ++wide.back();
    else if (c == voiced && wide.ends_with(u'ウ'))
      wide.back() = u'ヴ';
    else if (c == halfVoiced && !wide.empty() && withHalfMark.find(wide.back()) != withMark.npos)
      wide.back() = char16_t(wide.back() + 2);
    else if (isIn(c, firstNarrow, halfVoiced))
      wide += wideSyllables[std::size_t(c - firstNarrow)];
    else
      wide += c == ' ' ? wideBlank : isIn(c, '!', '~') ? char16_t(c + toWideLatin) : c;
  }
  return wide;
}

std::u16string narrowed(std::u16string_view text) {
  std::u16string narrow;
  // Writes the narrow form and tells whether there was one, so that the conditions below can try a
  // letter and write it in one step.
  const auto add = [&](char16_t c) {
    const std::size_t place = wideSyllables.find(c);
    if (place != wideSyllables.npos) narrow += char16_t(firstNarrow + place);
    return place != wideSyllables.npos;
  };
  for (const char16_t c : text) {
    if (add(c)) continue;
    if (c == u'ヴ' && add(u'ウ'))
      narrow += voiced;
    else if (withMark.find(char16_t(c - 1)) != withMark.npos && add(char16_t(c - 1)))
      narrow += voiced;
    else if (withHalfMark.find(char16_t(c - 2)) != withMark.npos && add(char16_t(c - 2)))
      narrow += halfVoiced;
    else
      narrow += c == wideBlank ? u' ' : isIn(c, u'！', u'～') ? char16_t(c - toWideLatin) : c;
  }
  return narrow;
}

std::u16string asKatakana(std::u16string_view text) {
  // U+3041 plus 0x60 is U+30A1, the same syllable in the other alphabet.
  return moved(text, u'ぁ', u'ゖ', 0x60);
}

std::u16string asHiragana(std::u16string_view text) {
  return moved(text, u'ァ', u'ヶ', -0x60);
}

}  // namespace macros::library
