// How characters and paragraphs look. Formats are values; stories share them between all the
// stretches that look the same.
//
// Lengths are document units, percentages and other ratios millionths.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Geometry.h"
#include "fonts/Style.h"

namespace fills {
class Fill;
class Outline;
}  // namespace fills

namespace text {

using Millionths = std::int32_t;
constexpr Millionths whole = 1000000;

/// Document units of a type size in points, and back.
constexpr std::int32_t fromPoints(double points) {
  return static_cast<std::int32_t>(points * (unitsPerInch / 72.0));
}
constexpr double toPoints(std::int32_t units) {
  return units * (72.0 / unitsPerInch);
}

constexpr std::int32_t smallestSize = 4;        ///< 0.001 points
constexpr std::int32_t largestSize = 10583333;  ///< 3000 points

/// Each character has three types to choose from, by the script it belongs to.
enum class ScriptGroup : std::uint8_t { latin, eastAsian, rightToLeft };
constexpr int scriptGroups = 3;

/// The group of the script in which a language is written; `language` as in "ja" or "en-GB".
ScriptGroup scriptGroup(std::string_view language);

/// A line under, over or through the text; the kinds with `Words` leave out the spaces.
enum class LineKind : std::uint8_t {
  none,
  thin,
  thinWords,
  thick,
  thickWords,
  doubled,
  doubledWords
};

enum class Elevation : std::uint8_t { none, superscript, subscript };
enum class Capitals : std::uint8_t { asTyped, small, all };

/// What a typesetter takes from the case: font, style and size, and the lines that go with it.
struct Type {
  std::string family;  ///< kept as it was given, whether or not the font is installed
  std::int32_t size = fromPoints(12);
  fonts::Style style;
  LineKind underline = LineKind::none;
  LineKind overline = LineKind::none;
  LineKind strikeout = LineKind::none;
  Elevation elevation = Elevation::none;
  Capitals capitals = Capitals::asTyped;

  friend bool operator==(const Type&, const Type&) = default;
};

struct CharacterFormat {
  std::array<Type, scriptGroups> types;
  std::string language = "en-US";

  /// Null where the text takes the fill or outline of its object.
  std::shared_ptr<const fills::Fill> fill;
  std::shared_ptr<const fills::Outline> outline;

  Millionths kerning = 0;          ///< space after each character, in widths of a space
  Millionths horizontalShift = 0;  ///< of the type size, to the right
  Millionths verticalShift = 0;    ///< of the type size, upwards
  Angle angle = 0;                 ///< each character turned about its origin

  std::string link;   ///< address that the characters lead to
  std::string field;  ///< name of the merge field that the characters stand for

  std::string unknown;  ///< what a newer version has stored with it

  const Type& type(ScriptGroup group) const { return types[int(group)]; }
  Type& type(ScriptGroup group) { return types[int(group)]; }

  /// Fills and outlines are compared by what they are, not by where they stand.
  friend bool operator==(const CharacterFormat& a, const CharacterFormat& b);
};

/// `none` sets text like `left` and keeps letters where they were moved by hand. `full` fills all
/// lines but the last of a paragraph, `forced` the last as well.
enum class Alignment : std::uint8_t { none, left, centre, right, full, forced };

/// What the spacing between lines and paragraphs counts in.
enum class SpacingUnit : std::uint8_t { characterHeight, length, typeSize };

struct Spacing {
  Millionths character = 0;  ///< between characters, in widths of a space
  Millionths word = whole;   ///< of the width of a space
  SpacingUnit unit = SpacingUnit::characterHeight;
  /// From line to line. These three are document units when `unit` is length, otherwise ratios.
  std::int32_t line = whole;
  /// Above the paragraph. As a ratio it counts from the line before, so 100 % adds nothing.
  std::int32_t before = whole;
  std::int32_t after = 0;
  /// How far justified lines may be stretched or squeezed.
  Millionths largestCharacter = 2 * whole;
  Millionths smallestWord = 600000;
  Millionths largestWord = 3 * whole;

  friend bool operator==(const Spacing&, const Spacing&) = default;
};

struct Indents {
  std::int32_t bullet = 0;  ///< from the edge to the bullet
  std::int32_t right = 0;
  std::int32_t first = 0;  ///< from the edge to the first line
  std::int32_t left = 0;   ///< from the edge to all other lines

  friend bool operator==(const Indents&, const Indents&) = default;
};

struct Hyphenation {
  bool isOn = false;
  bool breaksCapitalised = false;
  std::int32_t shortestWord = 6;
  std::int32_t lettersBefore = 3;
  std::int32_t lettersAfter = 2;
  /// Words are divided only when the line would otherwise stay empty for more than this.
  std::int32_t zone = 127000;

  friend bool operator==(const Hyphenation&, const Hyphenation&) = default;
};

enum class TabAlignment : std::uint8_t { left, right, centre, decimal };

struct TabStop {
  std::int32_t position = 0;
  TabAlignment alignment = TabAlignment::left;
  bool hasLeader = false;

  friend bool operator==(const TabStop&, const TabStop&) = default;
};

struct Tabs {
  static constexpr int mostStops = 64;

  std::vector<TabStop> stops;  ///< by ascending position
  char32_t leader = U'.';
  std::int32_t leaderSpacing = 0;  ///< spaces between two leader characters, 0 to 10

  friend bool operator==(const Tabs&, const Tabs&) = default;
};

struct Bullet {
  bool isOn = false;
  std::string family;  ///< of the text when empty
  fonts::Style style;
  char32_t character = U'\u2022';
  std::int32_t size = 0;   ///< of the text when 0
  std::int32_t shift = 0;  ///< upwards

  friend bool operator==(const Bullet&, const Bullet&) = default;
};

struct DropCap {
  bool isOn = false;
  bool isHanging = false;  ///< stands before the text instead of in it
  std::int32_t lines = 3;
  std::int32_t distance = 0;  ///< from the letter to the text

  friend bool operator==(const DropCap&, const DropCap&) = default;
};

struct ParagraphFormat {
  Alignment alignment = Alignment::none;
  bool isRightToLeft = false;
  Spacing spacing;
  Indents indents;
  Hyphenation hyphenation;
  Tabs tabs;
  Bullet bullet;
  DropCap dropCap;
  std::string style;  ///< name of the paragraph's style

  std::string unknown;  ///< what a newer version has stored with it

  friend bool operator==(const ParagraphFormat&, const ParagraphFormat&) = default;
};

}  // namespace text
