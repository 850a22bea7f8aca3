/*
 * Translates between the look of text and the values that macros use, by constant tables of plain
 * functions and bounds. of() answers an empty value where an attribute does not apply, `mixed`
 * where the text has no single value, and otherwise what `read` finds. put() takes the look that
 * the text has now, checks the value against it, and hands it back with only the written fields
 * marked. Attributes of letters are read from the type for the script of the language, but written
 * to the types of all scripts.
 */
#include "module/automation/text/TextAttributes.h"

#include <algorithm>
#include <array>

#include "fonts/CFM.h"
#include "module/automation/Bound.h"
#include "module/automation/text/AttributeForms.h"
#include "names/texts/macro-text.h"
#include "names/texts/macros.h"
#include "text/LanguageNumbers.h"

using com::Units;
using text::Field;
using text::Fields;
using text::SpacingUnit;
using text::Type;

namespace {

// Letters keep one type for each group of scripts; the language of the text chooses the one that
// speaks for it.
const Type& typeOf(const TXT_Attributes& look) {
  return look.character.type(text::scriptGroup(look.character.language));
}
// Writes to every script, to match attributes whose fields are those of all scripts. `Own` is
// deduced apart from `Value`, so the value is converted to whatever the member holds.
template <class Value, class Own>
void setTypes(TXT_Attributes& look, Own Type::*member, const Value& value) {
  for (Type& type : look.character.types) type.*member = Own(value);
}

// std::to_string always writes six decimals, so there is a point that keeps the zeros before it
// from being stripped. 2000 goes from "2000.000000" to "2000." and then "2000"; 0.001 goes from
// "0.001000" to "0.001".
std::string describe(double number) {
  std::string text = std::to_string(number);
  text.erase(text.find_last_not_of('0') + 1);
  if (text.back() == '.') text.pop_back();
  return text;
}

}  // namespace

// Both bounds are allowed. NaN fails either comparison and is therefore refused like a number out
// of range.
void needNumber(const char* name, double value, double lowest, double highest) {
  if (value >= lowest && value <= highest) return;
  com::fail(E_INVALIDARG, texts::scriptRange, {name, describe(lowest), describe(highest)});
}

// Fields below `language` are numbered part by part, with one place for each script group, so the
// remainder by the number of groups tells the script. With three groups and the second in use, 0
// and 2 are dropped and 1 still counts. This rests on the order of the enumeration: fields of
// types first, then `language`.
bool isUniform(const TXT_Attributes& look, const Fields& fields) {
  constexpr int partsOfType = int(Field::language) / text::scriptGroups;
  const auto own = text::scriptGroup(look.character.language);
  // What is asked for but not marked in the look has no single value.
  Fields open = fields - look.set;
  if (open.isEmpty()) return true;
  // Letters of other scripts may be there, but are not what is asked for.
  for (int i = 0; i < partsOfType * text::scriptGroups; ++i)
    if (i % text::scriptGroups != int(own)) open.remove(Field(i));
  // What is left belongs to the script in use or to no script at all, and either makes the text
  // mixed.
  return open.isEmpty();
}

// The name returned is that of the face found, not the one passed in.
std::optional<std::string> installedFamily(const std::string& name) {
  if (name.empty()) throw com::Error(E_INVALIDARG);
  const auto face = faceNumbered(installedFontNumber(name));
  return face ? std::optional(face->name) : std::nullopt;
}

// `isOn` alone is not enough: the look must have the field too. Where it does not, attributes of
// bullets read as empty values and not as mixed.
bool hasBullet(const TXT_Attributes& look) {
  return look.has(Field::bullet) && look.paragraph.bullet.isOn;
}
bool hasDropCap(const TXT_Attributes& look) {
  return look.has(Field::dropCap) && look.paragraph.dropCap.isOn;
}

template <class Type>
Type TextAttribute<Type>::of(const TXT_Attributes& look, const Units& units) const {
  // Asked before uniformity, so an attribute that does not apply gives 0, false or an empty
  // string, never `mixed`.
  if (applies && !applies(look)) return Type();
  return isUniform(look, fields) ? read(look, units) : mixed;
}

template <class Type>
void TextAttribute<Type>::put(TXT_Attributes& look, const Type& value, const Units& units) const {
  // bool counts as arithmetic too, but has no range to check.
  if constexpr (std::is_arithmetic_v<Type> && !std::is_same_v<Type, bool>) {
    constexpr double mostPoints = 2000;
    // A spacing has two limits. 2500 is refused while the unit is a length, but passes as a share,
    // where `highest` counts.
    const bool isInPoints =
        measure == Measure::spacing && look.paragraph.spacing.unit == SpacingUnit::length;
    // Values of lengths come in the units of the macro, so the bounds are converted to those. With
    // a factor of 2, a highest of 100 lets values up to 50 through, and the message names 50.
    const double scale = measure == Measure::length ? units.factor[0] : 1;
    needNumber(name, double(value), lowest / scale, isInPoints ? mostPoints : highest / scale);
  }
  // Must come before the set is cleared: hasBullet() and hasDropCap() look for their field in it
  // and would then find nothing.
  const bool isThere = !applies || applies(look);
  look.set = {};
  // The set is already empty here, so the look that goes back asks for no change.
  if (!isThere || leavesAlone(value)) return;
  write(look, value, units);
  // `unit` goes along, so that a distance arrives with the unit by which it was converted.
  look.set = look.set | fields | unit;
}

// The bodies of of() and put() are only in this file, so the types that others use are
// instantiated here.
template struct TextAttribute<std::string>;
template struct TextAttribute<int>;
template struct TextAttribute<float>;
template struct TextAttribute<double>;
template struct TextAttribute<bool>;

namespace look {

namespace {

using enum text::Field;

/// `values` are in the order of the numbers that macros use.
template <auto member, Field field, auto... values>
TextAttribute<int> choice(const char* name) {
  // Static, so that the lambdas can use it without a capture and stay plain functions.
  static constexpr std::array all{values...};
  return {.name = name,
          .fields = Fields::ofAllScripts(field),
          .mixed = int(all.size()),
          .read =
              [](const auto& look, const Units&) {
                // The place in the list is the number: for "Script", subscript is 1 and
                // superscript 2. A value that is not listed gives the size of the list, 3 there,
                // which also stands for mixed.
                return int(std::ranges::find(all, typeOf(look).*member) - all.begin());
              },
          .write = [](auto& look, const int& value,
                      const Units&) { setTypes(look, member, all[std::size_t(value)]); },
          .highest = double(all.size() - 1)};
}

// Seven kinds, so the numbers run from 0 to 6, with `doubled` as 5, and mixed text reads as 7.
template <auto member, Field field>
TextAttribute<int> line(const char* name) {
  using enum text::LineKind;
  return choice<member, field, none, thin, thinWords, thick, thickWords, doubled, doubledWords>(
      name);
}

/// In the order of their numbers.
constexpr fonts::Style styles[] = {{400, false}, {700, false}, {400, true},  {700, true},
                                   {300, false}, {300, true},  {200, false}, {200, true},
                                   {500, false}, {500, true},  {600, false}, {600, true},
                                   {800, false}, {800, true},  {900, false}, {900, true}};
// There are sixteen styles, 0 to 15, so 16 is free for mixed text. 700 with italic is number 3.
constexpr int mixedStyle = int(std::size(styles));

}  // namespace

// ---- Letters

const TextAttribute<std::string> font{
    .name = "Font",
    .fields = Fields::ofAllScripts(family),
    .mixed = {},
    .read =
        [](const auto& look, const Units&) {
          // A type without a family is set in the default font, so that name is given instead of
          // an empty one, which would look like mixed text.
          const std::string& name = typeOf(look).family;
          return name.empty() ? faceNumbered(defaultFontNumber())->name : name;
        },
    .write = [](auto& look, const std::string& name,
                const Units&) { setTypes(look, &Type::family, *installedFamily(name)); },
    .isMissing = [](const std::string& name) { return !installedFamily(name); }};

// The lowest bound lies just above zero, so that zero and negative sizes are refused.
const TextAttribute<float> size{
    .name = "Size",
    .fields = Fields::ofAllScripts(text::Field::size),
    .mixed = mixedSingle,
    .read = [](const auto& look, const Units&) { return inPoints(typeOf(look).size); },
    .write = [](auto& look, const float& value,
                const Units&) { setTypes(look, &Type::size, text::fromPoints(value)); },
    .lowest = 0.001F,
    .highest = 3000};

// A style is weight and slant together: text that differs in either is mixed, and setting it
// replaces both.
const TextAttribute<int> style{
    .name = "Style",
    .fields = Fields::ofAllScripts(weight) | Fields::ofAllScripts(slant),
    .mixed = mixedStyle,
    .read =
        [](const auto& look, const Units&) {
          // A weight that is not in the table also gives 16.
          return int(std::ranges::find(styles, typeOf(look).style) - styles);
        },
    .write = [](auto& look, const int& value,
                const Units&) { setTypes(look, &Type::style, styles[value]); },
    .highest = mixedStyle - 1};

// Works on the weight alone and leaves the slant. Any weight above 400 reads as bold, so 500 does
// too; setting it knows only 700 and 400, so turning it off makes letters of 300 heavier.
const TextAttribute<bool> bold{
    .name = "Bold",
    .fields = Fields::ofAllScripts(weight),
    .mixed = false,
    .read = [](const auto& look, const Units&) { return typeOf(look).style.weight > 400; },
    .write =
        [](auto& look, const bool& isOn, const Units&) {
          // setTypes() replaces whole members of a type. The weight is only a part of `style`, and
          // the slant beside it has to stay.
          for (Type& type : look.character.types) type.style.weight = isOn ? 700 : 400;
        }};

const TextAttribute<bool> italic{
    .name = "Italic",
    .fields = Fields::ofAllScripts(slant),
    .mixed = false,
    .read = [](const auto& look, const Units&) { return typeOf(look).style.italic; },
    .write =
        [](auto& look, const bool& isOn, const Units&) {
          for (Type& type : look.character.types) type.style.italic = isOn;
        }};

const TextAttribute<int> underline = line<&Type::underline, text::Field::underline>("Underline");
const TextAttribute<int> overline = line<&Type::overline, text::Field::overline>("Overline");
const TextAttribute<int> strikeout = line<&Type::strikeout, text::Field::strikeout>("Strikeout");
const TextAttribute<int> script =
    choice<&Type::elevation, elevation, text::Elevation::none, text::Elevation::subscript,
           text::Elevation::superscript>("Script");
const TextAttribute<int> effect = choice<&Type::capitals, capitals, text::Capitals::asTyped,
                                         text::Capitals::small, text::Capitals::all>("Effect");

const TextAttribute<int> language{
    .name = "LanguageID",
    .fields = {text::Field::language},
    .mixed = -1,
    .read = [](const auto& look,
               const Units&) { return text::numberOfLanguage(look.character.language); },
    .write =
        [](auto& look, const int& number, const Units&) {
          // The range lets through numbers that belong to no language, and only the conversion
          // shows it. The new language also decides which type typeOf() reads from this look
          // afterwards.
          look.character.language = text::languageOfNumber(number);
          if (look.character.language.empty())
            com::fail(E_INVALIDARG, texts::macroTextNoLanguage, {std::to_string(number)});
        },
    .lowest = 1,
    .highest = 0xFFFF};

// mixedLong is the most negative int and lies outside the bounds of all three ratios here, so it
// cannot be mistaken for a value.
const TextAttribute<int> kerning = ratio<int>(
    [](auto& look) -> auto& { return look.character.kerning; }, "ExtendedFontValue",
    text::Field::kerning, -100, 10'000, mixedLong);
const TextAttribute<int> shiftAcross = ratio<int>(
    [](auto& look) -> auto& { return look.character.horizontalShift; }, "ShiftA", horizontalShift,
    -10'000, 10'000, mixedLong);
const TextAttribute<int> shiftUp = ratio<int>(
    [](auto& look) -> auto& { return look.character.verticalShift; }, "ShiftB", verticalShift,
    -10'000, 10'000, mixedLong);
const TextAttribute<float> angle{
    .name = "Angle",
    .fields = {text::Field::angle},
    .mixed = mixedSingle,
    .read = [](const auto& look, const Units&) { return float(toDegrees(look.character.angle)); },
    .write = [](auto& look, const float& degrees,
                const Units&) { look.character.angle = toAngle(degrees); },
    .lowest = -180,
    .highest = 360};

}  // namespace look
