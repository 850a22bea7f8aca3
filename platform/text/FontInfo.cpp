/*
 * Reads and writes the type that text attributes hold for the script group of a language, with its
 * style packed into one 32-bit number. Languages of the same group share one type, so a change for
 * one shows for the others. Values and the marks in `attributes.set` are separate: the SetType
 * functions touch only the value and the SetUse functions only the mark, so a caller who wants
 * both has to call both.
 */
#include "text/FontInfo.h"

using text::Field;
using text::scriptGroup;
using text::Type;

namespace {

const Type& typeOf(const TXT_Attributes& attributes, std::string_view language) {
  return attributes.character.type(scriptGroup(language));
}
Type& typeOf(TXT_Attributes& attributes, std::string_view language) {
  return attributes.character.type(scriptGroup(language));
}

// `of` turns the general field into that of the language's group, so marks of other groups do not
// count.
bool isUsed(const TXT_Attributes& attributes, Field field, std::string_view language) {
  return attributes.has(of(field, scriptGroup(language)));
}

// Changes the mark of one group only; the value behind it stays.
void use(TXT_Attributes& attributes, Field field, bool isOn, std::string_view language) {
  const Field own = of(field, scriptGroup(language));
  isOn ? attributes.set.add(own) : attributes.set.remove(own);
}

/// Where a part stands in the packed style.
template <class Part>
struct Bits {
  int shift;
  // Applied after shifting down, so it counts from bit 0: 7 for three bits, 3 for two.
  FONTSTYLE mask;

  // A line of kind `doubled` has the value 5, so as an underline it becomes 5 << 18, which is
  // 0x140000. Nothing is masked here: a part too large for its bits would run into the next one.
  FONTSTYLE pack(Part part) const { return FONTSTYLE(part) << shift; }
  /// Values that stand for nothing count as none.
  Part part(FONTSTYLE style, Part last) const {
    // Shifting binds tighter than `&`, so the part is moved down first and then freed from those
    // above it.
    const FONTSTYLE value = style >> shift & mask;
    // Three bits can hold 7, but LineKind ends at 6; a 7 therefore becomes the enumerator with
    // value 0, `none`.
    return value <= FONTSTYLE(last) ? Part(value) : Part();
  }
};

// Bits 0 to 17, the share that `fonts::StyleSet` reads and writes.
constexpr FONTSTYLE styles = 0x3FFFF;
// Each part begins where the one before ends: 18 + 3 = 21, 21 + 3 = 24, 24 + 3 = 27, 27 + 2 = 29.
// Widening one means moving all that follow.
constexpr Bits<text::LineKind> underline{18, 7};
constexpr Bits<text::LineKind> overline{21, 7};
constexpr Bits<text::LineKind> strikeout{24, 7};
constexpr Bits<text::Elevation> elevation{27, 3};
constexpr Bits<text::Capitals> capitals{29, 3};

}  // namespace

int GetTypeNumLang(const TXT_Attributes& attributes, std::string_view language) {
  const std::string& family = typeOf(attributes, language).family;
  // Text that names no family gets the number of the default font.
  return family.empty() ? CFMGetDefaultFont() : CFMGetFontNumber(family);
}

std::int32_t GetTypeSizeLang(const TXT_Attributes& attributes, std::string_view language) {
  return typeOf(attributes, language).size;
}

FONTSTYLE GetTypeStyleLang(const TXT_Attributes& attributes, std::string_view language) {
  const Type& type = typeOf(attributes, language);
  // The parts have bits of their own, so they can be joined without disturbing each other.
  return fonts::StyleSet(type.style).bits() | underline.pack(type.underline) |
         overline.pack(type.overline) | strikeout.pack(type.strikeout) |
         elevation.pack(type.elevation) | capitals.pack(type.capitals);
}

void SetTypeNumLang(TXT_Attributes& attributes, int font, std::string_view language) {
  // A number without a face leaves the family as it was.
  if (const auto face = CFMGetFace(font)) typeOf(attributes, language).family = face->name;
}

void SetTypeSizeLang(TXT_Attributes& attributes, std::int32_t size, std::string_view language) {
  typeOf(attributes, language).size = size;
}

void SetTypeStyleLang(TXT_Attributes& attributes, FONTSTYLE style, std::string_view language) {
  Type& type = typeOf(attributes, language);
  // The bits of lines, elevation and capitals are cut off before `StyleSet` sees them. `nearest`
  // is given the present style, so that must still be the old one here.
  type.style = fonts::StyleSet(style & styles).nearest(type.style);
  // The last enumerator is the limit for what counts as valid; a kind added behind it would be
  // read as none until it is named here.
  type.underline = underline.part(style, text::LineKind::doubledWords);
  type.overline = overline.part(style, text::LineKind::doubledWords);
  type.strikeout = strikeout.part(style, text::LineKind::doubledWords);
  type.elevation = elevation.part(style, text::Elevation::subscript);
  type.capitals = capitals.part(style, text::Capitals::all);
}

bool GetUseTypeNumLang(const TXT_Attributes& attributes, std::string_view language) {
  return isUsed(attributes, Field::family, language);
}
bool GetUseTypeSizeLang(const TXT_Attributes& attributes, std::string_view language) {
  return isUsed(attributes, Field::size, language);
}
bool GetUseTSWeightLang(const TXT_Attributes& attributes, std::string_view language) {
  // Weight and slant are marked apart; with only one of them marked the answer is no.
  return isUsed(attributes, Field::weight, language) && isUsed(attributes, Field::slant, language);
}
bool GetUseTSUnderlineLang(const TXT_Attributes& attributes, std::string_view language) {
  return isUsed(attributes, Field::underline, language);
}
bool GetUseTSOverlineLang(const TXT_Attributes& attributes, std::string_view language) {
  return isUsed(attributes, Field::overline, language);
}
bool GetUseTSStrikeoutLang(const TXT_Attributes& attributes, std::string_view language) {
  return isUsed(attributes, Field::strikeout, language);
}
bool GetUseTSScriptLang(const TXT_Attributes& attributes, std::string_view language) {
  return isUsed(attributes, Field::elevation, language);
}
bool GetUseTSEffectLang(const TXT_Attributes& attributes, std::string_view language) {
  return isUsed(attributes, Field::capitals, language);
}

void SetUseTypeNumLang(TXT_Attributes& attributes, bool isOn, std::string_view language) {
  use(attributes, Field::family, isOn, language);
}
void SetUseTypeSizeLang(TXT_Attributes& attributes, bool isOn, std::string_view language) {
  use(attributes, Field::size, isOn, language);
}
void SetUseTSWeightLang(TXT_Attributes& attributes, bool isOn, std::string_view language) {
  // Both marks change together, so that `GetUseTSWeightLang` gives back what was set here.
  use(attributes, Field::weight, isOn, language);
  use(attributes, Field::slant, isOn, language);
}
void SetUseTSUnderlineLang(TXT_Attributes& attributes, bool isOn, std::string_view language) {
  use(attributes, Field::underline, isOn, language);
}
void SetUseTSOverlineLang(TXT_Attributes& attributes, bool isOn, std::string_view language) {
  use(attributes, Field::overline, isOn, language);
}
void SetUseTSStrikeoutLang(TXT_Attributes& attributes, bool isOn, std::string_view language) {
  use(attributes, Field::strikeout, isOn, language);
}
void SetUseTSScriptLang(TXT_Attributes& attributes, bool isOn, std::string_view language) {
  use(attributes, Field::elevation, isOn, language);
}
void SetUseTSEffectLang(TXT_Attributes& attributes, bool isOn, std::string_view language) {
  use(attributes, Field::capitals, isOn, language);
}
