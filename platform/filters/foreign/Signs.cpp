/*
 * Replaces the codes of sign fonts by the Unicode characters that those fonts show, so that a font
 * for letters can show them. tellSigns() goes through a text and asks signOf() for each code; if
 * all goes well, text and family change together. Families are compared without regard to case.
 */
#include "filters/foreign/Signs.h"

#include <algorithm>
#include <utility>

#include "base/Text.h"
#include "filters/foreign/pdf/StandardFonts.h"

namespace foreign {

namespace {

/// Those of "Wingdings" that lists and notes have.
constexpr std::pair<char16_t, char16_t> wingdings[] = {
    {0x46, u'☞'}, {0x4A, u'☺'}, {0x4C, u'☹'}, {0x6C, u'●'}, {0x6D, u'❍'}, {0x6E, u'■'},
    {0x6F, u'□'}, {0x71, u'❑'}, {0x72, u'❒'}, {0x73, u'⬧'}, {0x74, u'⧫'}, {0x75, u'◆'},
    {0x76, u'❖'}, {0x77, u'⬥'}, {0x9F, u'•'}, {0xA7, u'▪'}, {0xA8, u'◻'}, {0xD8, u'➢'},
    {0xDF, u'←'}, {0xE0, u'→'}, {0xE1, u'↑'}, {0xE2, u'↓'}, {0xE3, u'↖'}, {0xE4, u'↗'},
    {0xE5, u'↙'}, {0xE6, u'↘'}, {0xE8, u'➔'}, {0xEF, u'⇦'}, {0xF0, u'⇨'}, {0xF1, u'⇧'},
    {0xF2, u'⇩'}, {0xFB, u'✗'}, {0xFC, u'✓'}, {0xFD, u'☒'}, {0xFE, u'☑'}};

/// Of fonts for tolerances, from "a" on.
constexpr std::u16string_view tolerances = u"∠⟂⏥⌓○∥⌭↗⌯⌖⌒ⓁⓂØ□Ⓟ℄◎Ⓢ⌰⏤⌴⌵↧⌲⌳";

bool isAnyOf(std::string_view family, std::initializer_list<std::string_view> names) {
  return std::ranges::any_of(
      names, [family](std::string_view name) { return equalsIgnoringCase(family, name); });
}
bool isGreek(std::string_view family) {
  return isAnyOf(family, {"greeks", "greekc"});
}
bool isForTolerances(std::string_view family) {
  return isAnyOf(family, {"gdt", "amgdt", "aigdt"});
}

/// Files tell such codes also by characters that mean nothing elsewhere.
constexpr char16_t ownArea = 0xF000;

}  // namespace

bool isOfSigns(std::string_view family) {
  return isAnyOf(family, {"Symbol", "Wingdings"}) || isGreek(family) || isForTolerances(family);
}

// Any family not tested for here is looked up as Wingdings, so callers ask isOfSigns() first.
char16_t signOf(std::string_view family, char16_t code) {
  // 0xF0FC becomes 0xFC, which is "✓" in Wingdings.
  if ((code & 0xFF00) == ownArea) code &= 0xFF;
  const bool isSmall = code >= u'a' && code <= u'z';
  // The row must have one UTF-16 unit for each letter up to "z": "n" is at 13 and gives "Ø".
  if (isForTolerances(family)) return isSmall ? tolerances[code - u'a'] : 0;
  if (isGreek(family) && !isSmall && (code < u'A' || code > u'Z')) return 0;
  if (isGreek(family) || equalsIgnoringCase(family, "Symbol"))
    return char16_t(pdf::standardSign("Symbol", code).character);
  // Numbers in circles, and white ones in black.
  if (code >= 0x81 && code <= 0x8A) return char16_t(u'①' + code - 0x81);
  if (code >= 0x8C && code <= 0x95) return char16_t(u'❶' + code - 0x8C);
  const auto sign = std::ranges::find(wingdings, code, &std::pair<char16_t, char16_t>::first);
  return sign == std::end(wingdings) ? 0 : sign->second;
}

void tellSigns(std::string& text, std::string& family, std::string_view forLetters,
               Letters letters) {
  if (!isOfSigns(family)) return;
  // Changes are made in a copy, so that the return in the loop leaves text and family as they
  // came, even after some signs were found.
  std::u16string signs = toUtf16(text);
  for (char16_t& character : signs) {
    // Where characters are told as such, an "m" in Symbol stays "m", and only those above 0xFF are
    // looked up.
    const bool isCode = letters == Letters::areCodes || character > 0xFF;
    const char16_t sign = isCode ? signOf(family, character) : 0;
    // Only the font itself may have all of its pictures.
    if (sign == 0 && character > u' ' && equalsIgnoringCase(family, "Wingdings")) return;
    if (sign != 0) character = sign;
  }
  text = toUtf8(signs);
  // Also where no sign was found: digits in a font for tolerances stay digits, but move to the
  // font for letters.
  family = forLetters;
}

}  // namespace foreign
