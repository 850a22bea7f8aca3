/*
 * Maps style attributes to bits in the stored words and to the fields of an attribute record. One
 * table, indexed by the number of the attribute, serves both: has and set look up the word and the
 * bit, while fields and of translate whole sets in either direction. The order of the table must
 * therefore match styles::Attribute. Two bits outside the table follow from others, and set keeps
 * them in step.
 */
#include "styles/StyleFlags.h"

#include <initializer_list>
#include <vector>

namespace {

using text::Field;

/// Where a flag is stored, and what it stands for: its first field tells whether it is on.
struct Place {
  std::uint8_t word;
  std::uint16_t bit;
  std::vector<Field> fields;
};

Field eastAsian(Field field) {
  return of(field, text::ScriptGroup::eastAsian);
}
Field rightToLeft(Field field) {
  return of(field, text::ScriptGroup::rightToLeft);
}

// By the number of the attribute. Two more flags are stored but never shown.
const std::vector<Place>& places() {
  using enum text::Field;
  // The position counts. Entry 4, for example, is size = 3 plus one for East Asian, stored in word
  // 5 as 0x0002.
  static const std::vector<Place> table{
      {0, 0x0080, {family}},
      {5, 0x0001, {eastAsian(family)}},
      {5, 0x0200, {rightToLeft(family)}},
      {0, 0x0100, {size}},
      {5, 0x0002, {eastAsian(size)}},
      {5, 0x0400, {rightToLeft(size)}},
      {0, 0x8000, {weight, slant}},
      {5, 0x0100, {eastAsian(weight), eastAsian(slant)}},
      {6, 0x0002, {rightToLeft(weight), rightToLeft(slant)}},
      {1, 0x0001, {alignment, direction}},
      {1, 0x1000, {hyphenation}},
      {2, 0x0004, {columns, verticalAlignment, verticalWriting}},
      {1, 0x0004, {characterSpacing, largestCharacterSpacing}},
      {1, 0x0010, {wordSpacing, smallestWordSpacing, largestWordSpacing}},
      {1, 0x0020, {lineSpacing, spacingUnit}},
      {1, 0x0008, {kerning, horizontalShift, verticalShift, angle}},
      {1, 0x0040, {spaceBefore, spacingUnit}},
      {1, 0x0080, {spaceAfter, spacingUnit}},
      {0, 0x0200, {underline}},
      {5, 0x0004, {eastAsian(underline)}},
      {5, 0x0800, {rightToLeft(underline)}},
      {0, 0x0400, {strikeout}},
      {5, 0x0008, {eastAsian(strikeout)}},
      {5, 0x1000, {rightToLeft(strikeout)}},
      {0, 0x0800, {overline}},
      {5, 0x0010, {eastAsian(overline)}},
      {5, 0x2000, {rightToLeft(overline)}},
      {1, 0x4000, {leftIndent, bulletIndent}},
      {2, 0x0001, {firstIndent}},
      {2, 0x0002, {rightIndent}},
      {1, 0x8000, {tabs}},
      {0, 0x1000, {capitals}},
      {5, 0x0020, {eastAsian(capitals)}},
      {5, 0x4000, {rightToLeft(capitals)}},
      {0, 0x2000, {elevation}},
      {5, 0x0040, {eastAsian(elevation)}},
      {5, 0x8000, {rightToLeft(elevation)}},
      {1, 0x2000, {bullet, dropCap}},
      {0, 0x0020, {fill}},
      {0, 0x0040, {outline}},
      {0, 0x4000, {language}},
      {1, 0x0100, {lineBreakRules}},
  };
  return table;
}

// Set whenever any of the lines under, through or over text is.
constexpr std::uint16_t anyLine = 0x0800;
constexpr int firstLine = int(styles::Attribute::underline);
constexpr int lastLine = int(styles::Attribute::overline) + 2;
// A second copy of the bullet's flag.
constexpr std::uint16_t bulletCopy = 0x0008;

}  // namespace

// A number outside the table makes at() throw std::out_of_range, here and in set.
bool STYLEFLAGS::has(int attribute) const {
  const Place& place = places().at(attribute);
  return words_[place.word] & place.bit;
}

void STYLEFLAGS::set(int attribute, bool on) {
  const auto put = [&](int word, std::uint16_t bit, bool on) {
    words_[word] = static_cast<std::uint16_t>(on ? words_[word] | bit : words_[word] & ~bit);
  };
  const Place& place = places().at(attribute);
  put(place.word, place.bit, on);
  if (attribute == int(styles::Attribute::bullet)) put(2, bulletCopy, on);
  // Looks at all nine flags after the new bit is in place. Switching off underline thus clears the
  // common bit only if no other line, in whatever script, is still on.
  if (attribute >= firstLine && attribute <= lastLine) {
    bool any = false;
    for (int i = firstLine; i <= lastLine; ++i) any = any || has(i);
    put(1, anyLine, any);
  }
}

text::Fields STYLEFLAGS::fields() const {
  text::Fields fields;
  for (int i = 0; i < int(places().size()); ++i) {
    if (!has(i)) continue;
    // spacingUnit comes with three flags: line spacing, space before and space after.
    for (const Field field : places()[i].fields) fields.add(field);
  }
  return fields;
}

STYLEFLAGS STYLEFLAGS::of(const text::Fields& fields) {
  STYLEFLAGS flags;
  for (int i = 0; i < int(places().size()); ++i) {
    // Only the first field counts: weight alone switches the font style on, slant alone does not.
    // Going there and back can therefore add fields, as weight returns together with slant.
    if (fields.has(places()[i].fields.front())) flags.set(i, true);
  }
  return flags;
}
