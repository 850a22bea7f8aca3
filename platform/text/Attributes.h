// The one record in which text attributes travel: what a stretch of text has in common, what a
// style carries, and what is to be changed.
#pragma once

#include <bitset>
#include <initializer_list>
#include <memory>
#include <vector>

#include "text/Format.h"

namespace text {

/// The members of the record that can be read and applied each by itself.
enum class Field : std::uint8_t {
  // Each of these three times, for the scripts in the order of ScriptGroup.
  family,
  size = family + scriptGroups,
  weight = size + scriptGroups,
  slant = weight + scriptGroups,
  underline = slant + scriptGroups,
  overline = underline + scriptGroups,
  strikeout = overline + scriptGroups,
  elevation = strikeout + scriptGroups,
  capitals = elevation + scriptGroups,
  // Of characters
  language = capitals + scriptGroups,
  fill,
  outline,
  kerning,
  horizontalShift,
  verticalShift,
  angle,
  link,
  mergeField,
  // Of paragraphs
  alignment,
  direction,
  characterSpacing,
  wordSpacing,
  spacingUnit,
  lineSpacing,
  spaceBefore,
  spaceAfter,
  largestCharacterSpacing,
  smallestWordSpacing,
  largestWordSpacing,
  bulletIndent,
  rightIndent,
  firstIndent,
  leftIndent,
  hyphenation,
  tabs,
  bullet,
  dropCap,
  style,
  // Of frames and of the whole story
  columns,
  verticalAlignment,
  verticalWriting,
  lineBreakRules,
  count
};

/// The field of one script: of(Field::size, ScriptGroup::eastAsian).
constexpr Field of(Field field, ScriptGroup group) {
  return Field(int(field) + int(group));
}

class Fields {
 public:
  Fields() = default;
  Fields(std::initializer_list<Field> fields) {
    for (Field field : fields) add(field);
  }
  /// One of the first nine fields for all scripts.
  static Fields ofAllScripts(Field field);
  static Fields ofCharacters();
  static Fields ofParagraphs();
  static Fields all();

  friend bool operator==(const Fields&, const Fields&) = default;
  friend Fields operator|(Fields a, const Fields& b) { return a.bits_ |= b.bits_, a; }
  friend Fields operator&(Fields a, const Fields& b) { return a.bits_ &= b.bits_, a; }
  friend Fields operator-(Fields a, const Fields& b) { return a.bits_ &= ~b.bits_, a; }

  bool has(Field field) const { return bits_[int(field)]; }
  bool isEmpty() const { return bits_.none(); }
  void add(Field field) { bits_.set(int(field)); }
  void remove(Field field) { bits_.reset(int(field)); }

 private:
  std::bitset<int(Field::count)> bits_;
};

/// Columns of a frame, from left to right.
struct Columns {
  static constexpr int most = 8;

  struct Column {
    std::int32_t width = 0;
    std::int32_t gutter = 0;  ///< to the next column

    friend bool operator==(const Column&, const Column&) = default;
  };

  /// Empty for a frame that is one column. Where the widths don't add up to that of the frame they
  /// are taken as proportions of it.
  std::vector<Column> columns;
  bool areEqual = true;  ///< the first entry counts for all

  friend bool operator==(const Columns&, const Columns&) = default;
};

/// Where the lines stand in a frame that they don't fill.
enum class VerticalAlignment : std::uint8_t { top, centre, bottom, full };

/// Characters that may not begin or end a line, and those that may hang out of it, for the four
/// East Asian languages ("zh-CN", "zh-TW", "ja", "ko").
class LineBreakRules {
 public:
  struct Characters {
    std::u32string notAtStart;
    std::u32string notAtEnd;
    std::u32string hanging;

    friend bool operator==(const Characters&, const Characters&) = default;
  };
  static constexpr int languages = 4;

  /// Null for all other languages.
  const Characters* of(std::string_view language) const;
  Characters* of(std::string_view language);

  friend bool operator==(const LineBreakRules&, const LineBreakRules&) = default;

 private:
  std::array<Characters, languages> characters_;
};

}  // namespace text

class TXT_Attributes {
 public:
  text::CharacterFormat character;
  text::ParagraphFormat paragraph;
  text::Columns columns;
  text::VerticalAlignment verticalAlignment = text::VerticalAlignment::top;
  bool isVertical = false;
  std::shared_ptr<const text::LineBreakRules> rules;

  /// The members that count. Read from text: those that are the same everywhere in the stretch, the
  /// others are mixed. Applied to text: those to change.
  text::Fields set;

  bool has(text::Field field) const { return set.has(field); }

  /// Takes over what the other record sets.
  void Merge(const TXT_Attributes& change);
  /// Leaves set only what both records set to the same value.
  void MergeTXTAttribsForAmbigiousState(const TXT_Attributes& other);
};

using TXT_SetAttributes = TXT_Attributes;
using TXT_Tabs = text::Tabs;
using TXT_Bullet = text::Bullet;
using TXT_Indents = text::Indents;
using TXT_Columns = text::Columns;
using TXT_VJustify = text::VerticalAlignment;
using TXT_FarEastRules = text::LineBreakRules;
