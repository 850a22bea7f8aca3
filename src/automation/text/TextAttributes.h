// The look of text as macros read and set it: each attribute by its name, in their measures. Text
// ranges offer them, and so do records that carry several.
#pragma once

#include <limits>
#include <optional>
#include <type_traits>

#include "com/Automation.h"
#include "text/Attributes.h"

template <class Type>
struct TextAttribute {
  using Value = Type;

  const char* name;
  /// All that it consists of: letters have a type for each group of scripts.
  text::Fields fields;
  /// Set with it, since it means nothing without.
  text::Fields unit = {};
  /// Read where the text has no single value.
  Value mixed;
  Value (*read)(const TXT_Attributes& look, const com::Units& units);
  void (*write)(TXT_Attributes& look, const Value& value, const com::Units& units);
  /// Of numbers.
  double lowest = 0;
  double highest = 0;
  enum class Measure { plain, length, spacing } measure = Measure::plain;
  /// Only paragraphs in frames have it.
  bool isFramed = false;
  /// Whether a text has what the attribute belongs to. Without it nothing is read or set.
  bool (*applies)(const TXT_Attributes& look) = nullptr;
  /// For values that no text can take on here: they leave it as it is.
  bool (*isMissing)(const Value& value) = nullptr;

  Value of(const TXT_Attributes& look, const com::Units& units) const;
  bool leavesAlone(const Value& value) const { return isMissing && isMissing(value); }
  /// `look` is what the text has; in the end only this attribute is set in it. Throws for a value
  /// that no text can have.
  void put(TXT_Attributes& look, const Value& value, const com::Units& units) const;
};

namespace look {

constexpr float mixedSingle = std::numeric_limits<float>::min();
constexpr double mixedDouble = std::numeric_limits<double>::min();
constexpr int mixedLong = std::numeric_limits<int>::min();

// Letters
extern const TextAttribute<std::string> font;
extern const TextAttribute<float> size, angle;
extern const TextAttribute<int> style, underline, overline, strikeout, script, effect, language,
    kerning, shiftAcross, shiftUp;
extern const TextAttribute<bool> bold, italic;

// Paragraphs
extern const TextAttribute<int> alignment, lineSpacingType;
extern const TextAttribute<double> firstLineIndent, leftIndent, rightIndent;
extern const TextAttribute<float> smallestWordSpacing, largestWordSpacing, largestCharacterSpacing,
    wordSpacing, characterSpacing, lineSpacing, spaceBefore, spaceAfter;

// How words are divided
extern const TextAttribute<int> usesHyphenation, shortestWord, lettersBefore, lettersAfter;
extern const TextAttribute<bool> hyphenates, breaksCapitalised;
extern const TextAttribute<double> hyphenationZone;

// How paragraphs begin
extern const TextAttribute<int> dropCapLines;
extern const TextAttribute<double> dropCapDistance, bulletIndent;
extern const TextAttribute<bool> dropCapHangs, bulletHangs;
extern const TextAttribute<std::string> bulletFont, bulletSymbol;
extern const TextAttribute<float> bulletSize, bulletOffset;

}  // namespace look

// Parts of them that others work with, too.

/// Whether the look has the same values everywhere in the text.
bool isUniform(const TXT_Attributes& look, const text::Fields& fields);
/// None for a font that is not installed. Fails without a name.
std::optional<std::string> installedFamily(const std::string& name);
bool hasBullet(const TXT_Attributes& look);
bool hasDropCap(const TXT_Attributes& look);
void needNumber(const char* name, double value, double lowest, double highest);
