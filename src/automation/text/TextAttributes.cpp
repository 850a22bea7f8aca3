#include "module/automation/text/TextAttributes.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/Text.h"
#include "fonts/CFM.h"
#include "module/automation/Bound.h"
#include "text/Commands.h"
#include "text/LanguageNumbers.h"

using com::Units;
using text::Bullet;
using text::DropCap;
using text::Field;
using text::Fields;
using text::Hyphenation;
using text::SpacingUnit;
using text::Type;

namespace {

constexpr double percent = text::whole / 100.0;
constexpr double longestLength = 1000.0 * unitsPerInch;

const Type& typeOf(const TXT_Attributes& look) {
  return look.character.type(text::scriptGroup(look.character.language));
}
template <class Value, class Own>
void setTypes(TXT_Attributes& look, Own Type::*member, const Value& value) {
  for (Type& type : look.character.types) type.*member = Own(value);
}

std::string describe(double number) {
  std::string text = std::to_string(number);
  text.erase(text.find_last_not_of('0') + 1);
  if (text.back() == '.') text.pop_back();
  return text;
}

float inPoints(std::int32_t units) {
  constexpr double exactness = 1000;
  return float(std::round(text::toPoints(units) * exactness) / exactness);
}

}  // namespace

void needNumber(const char* name, double value, double lowest, double highest) {
  if (value >= lowest && value <= highest) return;
  com::fail(E_INVALIDARG, "script.range", {name, describe(lowest), describe(highest)});
}

bool isUniform(const TXT_Attributes& look, const Fields& fields) {
  constexpr int partsOfType = int(Field::language) / text::scriptGroups;
  const auto own = text::scriptGroup(look.character.language);
  Fields open = fields - look.set;
  if (open.isEmpty()) return true;
  // Letters of other scripts may be there, but are not what is asked for.
  for (int i = 0; i < partsOfType * text::scriptGroups; ++i)
    if (i % text::scriptGroups != int(own)) open.remove(Field(i));
  return open.isEmpty();
}

std::string installedFamily(const std::string& name) {
  const auto face = CFMGetFace(CFMGetFaceFromFamily(name));
  if (!face) com::fail(E_INVALIDARG, "macro-text.no-font", {name});
  return face->name;
}

bool hasBullet(const TXT_Attributes& look) {
  return look.has(Field::bullet) && look.paragraph.bullet.isOn;
}
bool hasDropCap(const TXT_Attributes& look) {
  return look.has(Field::dropCap) && look.paragraph.dropCap.isOn;
}

void changeSpacingUnit(TXT_Attributes& look, SpacingUnit unit) {
  text::Spacing& spacing = look.paragraph.spacing;
  if (unit == spacing.unit) return;
  // About what letters take from top to bottom.
  const auto lengthOfWhole = [size = typeOf(look).size](SpacingUnit counted) {
    return counted == SpacingUnit::length ? double(text::whole)
                                          : size * (counted == SpacingUnit::typeSize ? 1 : 1.2);
  };
  const double factor = lengthOfWhole(spacing.unit) / lengthOfWhole(unit);
  const auto offsetOf = [](SpacingUnit counted) {
    // As a ratio the space before a paragraph counts from the line above.
    return counted == SpacingUnit::length ? 0 : text::whole;
  };
  const int before = std::max(spacing.before - offsetOf(spacing.unit), 0);
  spacing.line = toUnit(spacing.line * factor);
  spacing.before = toUnit(before * factor) + offsetOf(unit);
  spacing.after = toUnit(spacing.after * factor);
  spacing.unit = unit;
}

template <class Type>
Type TextAttribute<Type>::of(const TXT_Attributes& look, const Units& units) const {
  if (applies && !applies(look)) return Type();
  return isUniform(look, fields) ? read(look, units) : mixed;
}

template <class Type>
void TextAttribute<Type>::put(TXT_Attributes& look, const Type& value, const Units& units) const {
  if constexpr (std::is_arithmetic_v<Type> && !std::is_same_v<Type, bool>) {
    constexpr double mostPoints = 2000;
    const bool isInPoints =
        measure == Measure::spacing && look.paragraph.spacing.unit == SpacingUnit::length;
    const double scale = measure == Measure::length ? units.factor[0] : 1;
    needNumber(name, double(value), lowest / scale, isInPoints ? mostPoints : highest / scale);
  }
  const bool isThere = !applies || applies(look);
  look.set = {};
  if (!isThere) return;
  write(look, value, units);
  look.set = look.set | fields;
}

template struct TextAttribute<std::string>;
template struct TextAttribute<int>;
template struct TextAttribute<float>;
template struct TextAttribute<double>;
template struct TextAttribute<bool>;

namespace look {

namespace {

using enum text::Field;

/// `part` leads to a ratio; macros have it in per cent.
template <class Value, auto part>
TextAttribute<Value> ratio(const char* name, Field field, double lowest, double highest,
                           Value mixed) {
  return {.name = name,
          .fields = {field},
          .mixed = mixed,
          .read = [](const auto& look, const Units&) { return Value(part(look) / percent); },
          .write = [](auto& look, const Value& value,
                      const Units&) { part(look) = toUnit(value * percent); },
          .lowest = lowest,
          .highest = highest};
}

template <auto part>
TextAttribute<double> length(const char* name, Field field) {
  return {.name = name,
          .fields = {field},
          .mixed = mixedDouble,
          .read = [](const auto& look, const Units& units) { return part(look) / units.factor[0]; },
          .write = [](auto& look, const double& value,
                      const Units& units) { part(look) = toUnit(value * units.factor[0]); },
          .highest = longestLength,
          .measure = TextAttribute<double>::Measure::length,
          .isFramed = true};
}

/// Points or per cent, as the paragraphs count it.
template <auto member>
TextAttribute<float> distance(const char* name, Field field) {
  return {.name = name,
          .fields = {field, spacingUnit},
          .mixed = mixedSingle,
          .read =
              [](const auto& look, const Units&) {
                const text::Spacing& spacing = look.paragraph.spacing;
                return spacing.unit == SpacingUnit::length ? inPoints(spacing.*member)
                                                           : float(spacing.*member / percent);
              },
          .write =
              [](auto& look, const float& value, const Units&) {
                text::Spacing& spacing = look.paragraph.spacing;
                spacing.*member = spacing.unit == SpacingUnit::length ? text::fromPoints(value)
                                                                      : toUnit(value * percent);
              },
          .highest = 72'000,
          .measure = TextAttribute<float>::Measure::spacing,
          .isFramed = field != text::Field::lineSpacing};
}

/// `values` are in the order of the numbers that macros use.
template <auto member, Field field, auto... values>
TextAttribute<int> choice(const char* name) {
  static constexpr std::array all{values...};
  return {.name = name,
          .fields = Fields::ofAllScripts(field),
          .mixed = int(all.size()),
          .read =
              [](const auto& look, const Units&) {
                return int(std::ranges::find(all, typeOf(look).*member) - all.begin());
              },
          .write = [](auto& look, const int& value,
                      const Units&) { setTypes(look, member, all[std::size_t(value)]); },
          .highest = double(all.size() - 1)};
}

template <auto member, Field field>
TextAttribute<int> line(const char* name) {
  using enum text::LineKind;
  return choice<member, field, none, thin, thinWords, thick, thickWords, doubled, doubledWords>(
      name);
}

/// One of several that are set together, so each paragraph tells its own.
template <class Value, auto part>
TextAttribute<Value> member(const char* name, Field field, double highest = 0,
                            bool (*applies)(const TXT_Attributes&) = nullptr) {
  return {.name = name,
          .fields = {field},
          .mixed = Value(),
          .read = [](const auto& look, const Units&) { return Value(part(look)); },
          .write = [](auto& look, const Value& value, const Units&) { part(look) = value; },
          .highest = highest,
          .applies = applies};
}

constexpr double mostLetters = 2000;

/// Two changed places.
constexpr text::Alignment alignments[] = {text::Alignment::none,  text::Alignment::left,
                                          text::Alignment::right, text::Alignment::centre,
                                          text::Alignment::full,  text::Alignment::forced};

/// In the order of their numbers.
constexpr fonts::Style styles[] = {{400, false}, {700, false}, {400, true},  {700, true},
                                   {300, false}, {300, true},  {200, false}, {200, true},
                                   {500, false}, {500, true},  {600, false}, {600, true},
                                   {800, false}, {800, true},  {900, false}, {900, true}};
constexpr int mixedStyle = int(std::size(styles));

template <std::int32_t Bullet::*part>
TextAttribute<float> bulletLength(const char* name) {
  return {
      .name = name,
      .fields = {bullet},
      .mixed = 0,
      .read = [](const auto& look, const Units&) { return inPoints(look.paragraph.bullet.*part); },
      .write = [](auto& look, const float& value,
                  const Units&) { look.paragraph.bullet.*part = text::fromPoints(value); },
      .lowest = -3000,
      .highest = 3000,
      .applies = &hasBullet};
}

}  // namespace

// ---- Letters

const TextAttribute<std::string> font{
    .name = "Font",
    .fields = Fields::ofAllScripts(family),
    .mixed = {},
    .read =
        [](const auto& look, const Units&) {
          const std::string& name = typeOf(look).family;
          return name.empty() ? CFMGetFace(CFMGetDefaultFont())->name : name;
        },
    .write = [](auto& look, const std::string& name,
                const Units&) { setTypes(look, &Type::family, installedFamily(name)); }};

const TextAttribute<float> size{
    .name = "Size",
    .fields = Fields::ofAllScripts(text::Field::size),
    .mixed = mixedSingle,
    .read = [](const auto& look, const Units&) { return inPoints(typeOf(look).size); },
    .write = [](auto& look, const float& value,
                const Units&) { setTypes(look, &Type::size, text::fromPoints(value)); },
    .lowest = 0.001F,
    .highest = 3000};

const TextAttribute<int> style{
    .name = "Style",
    .fields = Fields::ofAllScripts(weight) | Fields::ofAllScripts(slant),
    .mixed = mixedStyle,
    .read =
        [](const auto& look, const Units&) {
          return int(std::ranges::find(styles, typeOf(look).style) - styles);
        },
    .write = [](auto& look, const int& value,
                const Units&) { setTypes(look, &Type::style, styles[value]); },
    .highest = mixedStyle - 1};

const TextAttribute<bool> bold{
    .name = "Bold",
    .fields = Fields::ofAllScripts(weight),
    .mixed = false,
    .read = [](const auto& look, const Units&) { return typeOf(look).style.weight > 400; },
    .write =
        [](auto& look, const bool& isOn, const Units&) {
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
          look.character.language = text::languageOfNumber(number);
          if (look.character.language.empty())
            com::fail(E_INVALIDARG, "macro-text.no-language", {std::to_string(number)});
        },
    .lowest = 1,
    .highest = 0xFFFF};

const TextAttribute<int> kerning = ratio < int, [](auto&look) -> auto & {
  return look.character.kerning;
}
> ("ExtendedFontValue", text::Field::kerning, -100, 10'000, mixedLong);
const TextAttribute<int> shiftAcross = ratio < int, [](auto&look) -> auto & {
  return look.character.horizontalShift;
}
> ("ShiftA", horizontalShift, -10'000, 10'000, mixedLong);
const TextAttribute<int> shiftUp = ratio < int, [](auto&look) -> auto & {
  return look.character.verticalShift;
}
> ("ShiftB", verticalShift, -10'000, 10'000, mixedLong);
const TextAttribute<float> angle{
    .name = "Angle",
    .fields = {text::Field::angle},
    .mixed = mixedSingle,
    .read = [](const auto& look, const Units&) { return float(toDegrees(look.character.angle)); },
    .write = [](auto& look, const float& degrees,
                const Units&) { look.character.angle = toAngle(degrees); },
    .lowest = -180,
    .highest = 360};

// ---- Paragraphs

const TextAttribute<int> alignment{
    .name = "Alignment",
    .fields = {text::Field::alignment},
    .mixed = 6,
    .read =
        [](const auto& look, const Units&) {
          return int(std::ranges::find(alignments, look.paragraph.alignment) - alignments);
        },
    .write = [](auto& look, const int& number,
                const Units&) { look.paragraph.alignment = alignments[number]; },
    .highest = 5};

const TextAttribute<double> firstLineIndent = length < [](auto& look) -> auto& {
  return look.paragraph.indents.first;
}
> ("FirstLineIndent", firstIndent);
const TextAttribute<double> leftIndent = length < [](auto& look) -> auto& {
  return look.paragraph.indents.left;
}
> ("LeftIndent", text::Field::leftIndent);
const TextAttribute<double> rightIndent = length < [](auto& look) -> auto& {
  return look.paragraph.indents.right;
}
> ("RightIndent", text::Field::rightIndent);

const TextAttribute<float> smallestWordSpacing = ratio < float, [](auto&look) -> auto & {
  return look.paragraph.spacing.smallestWord;
}
> ("MinWordSpacing", text::Field::smallestWordSpacing, 0, 300, mixedSingle);
const TextAttribute<float> largestWordSpacing = ratio < float, [](auto&look) -> auto & {
  return look.paragraph.spacing.largestWord;
}
> ("MaxWordSpacing", text::Field::largestWordSpacing, 60, 2000, mixedSingle);
const TextAttribute<float> largestCharacterSpacing = ratio < float, [](auto&look) -> auto & {
  return look.paragraph.spacing.largestCharacter;
}
> ("MaxCharSpacing", text::Field::largestCharacterSpacing, -100, 2000, mixedSingle);
const TextAttribute<float> wordSpacing = ratio < float, [](auto&look) -> auto & {
  return look.paragraph.spacing.word;
}
> ("WordSpacing", text::Field::wordSpacing, 0, 2000, mixedSingle);
const TextAttribute<float> characterSpacing = ratio < float, [](auto&look) -> auto & {
  return look.paragraph.spacing.character;
}
> ("CharSpacing", text::Field::characterSpacing, -100, 2000, mixedSingle);

const TextAttribute<float> lineSpacing =
    distance<&text::Spacing::line>("LineSpacing", text::Field::lineSpacing);
const TextAttribute<float> spaceBefore =
    distance<&text::Spacing::before>("SpaceBefore", text::Field::spaceBefore);
const TextAttribute<float> spaceAfter =
    distance<&text::Spacing::after>("SpaceAfter", text::Field::spaceAfter);
const TextAttribute<int> lineSpacingType{
    .name = "LineSpacingType",
    .fields = {spacingUnit, text::Field::lineSpacing, text::Field::spaceBefore,
               text::Field::spaceAfter},
    .mixed = 3,
    .read = [](const auto& look, const Units&) { return int(look.paragraph.spacing.unit); },
    .write = [](auto& look, const int& unit,
                const Units&) { changeSpacingUnit(look, SpacingUnit(unit)); },
    .highest = 2};

// ---- How words are divided

const TextAttribute<int> usesHyphenation{
    .name = "UseHyphenation",
    .fields = {hyphenation},
    .mixed = -2,
    .read = [](const auto& look, const Units&) { return look.paragraph.hyphenation.isOn ? -1 : 0; },
    .write = [](auto& look, const int& isOn,
                const Units&) { look.paragraph.hyphenation.isOn = isOn != 0; },
    .lowest = -1};
const TextAttribute<bool> hyphenates = member < bool, [](auto&look) -> auto & {
  return look.paragraph.hyphenation.isOn;
}
> ("UseHyphenation", hyphenation);
const TextAttribute<bool> breaksCapitalised = member < bool, [](auto&look) -> auto & {
  return look.paragraph.hyphenation.breaksCapitalised;
}
> ("HyphenationFlag2", hyphenation);
const TextAttribute<int> shortestWord = member < int, [](auto&look) -> auto & {
  return look.paragraph.hyphenation.shortestWord;
}
> ("HyphenationCount1", hyphenation, mostLetters);
const TextAttribute<int> lettersBefore = member < int, [](auto&look) -> auto & {
  return look.paragraph.hyphenation.lettersBefore;
}
> ("HyphenationCount2", hyphenation, mostLetters);
const TextAttribute<int> lettersAfter = member < int, [](auto&look) -> auto & {
  return look.paragraph.hyphenation.lettersAfter;
}
> ("HyphenationCount3", hyphenation, mostLetters);
const TextAttribute<double> hyphenationZone = [] {
  auto zone = length < [](auto& look) -> auto& {
    return look.paragraph.hyphenation.zone;
  }
  > ("HyphenationDistance", hyphenation);
  zone.isFramed = false;
  return zone;
}();

// ---- How paragraphs begin

const TextAttribute<int> dropCapLines = [] {
  auto lines = member < int, [](auto&look) -> auto & {
    return look.paragraph.dropCap.lines;
  }
  > ("DropCapLines", dropCap, 10, &hasDropCap);
  lines.lowest = 2;
  return lines;
}();
const TextAttribute<double> dropCapDistance = [] {
  auto distance = length < [](auto& look) -> auto& {
    return look.paragraph.dropCap.distance;
  }
  > ("DropCapDistance", dropCap);
  distance.applies = &hasDropCap;
  return distance;
}();
const TextAttribute<bool> dropCapHangs = member < bool, [](auto&look) -> auto & {
  return look.paragraph.dropCap.isHanging;
}
> ("DropCapHanging", dropCap, 0, &hasDropCap);

const TextAttribute<std::string> bulletFont{
    .name = "BulletFont",
    .fields = {bullet},
    .mixed = {},
    .read =
        [](const auto& look, const Units& units) {
          const std::string& own = look.paragraph.bullet.family;
          return own.empty() ? font.read(look, units) : own;
        },
    .write = [](auto& look, const std::string& name,
                const Units&) { look.paragraph.bullet.family = installedFamily(name); },
    .applies = &hasBullet};
const TextAttribute<std::string> bulletSymbol{
    .name = "BulletSymbol",
    .fields = {bullet},
    .mixed = {},
    .read =
        [](const auto& look, const Units&) {
          return toUtf8(std::u32string_view(&look.paragraph.bullet.character, 1));
        },
    .write =
        [](auto& look, const std::string& symbol, const Units&) {
          if (symbol.empty()) throw com::Error(E_INVALIDARG);
          look.paragraph.bullet.character = toUtf32(symbol).front();
        },
    .applies = &hasBullet};
const TextAttribute<float> bulletSize = bulletLength<&Bullet::size>("BulletSize");
const TextAttribute<float> bulletOffset = bulletLength<&Bullet::shift>("BulletOffset");
const TextAttribute<double> bulletIndent = [] {
  auto indent = length < [](auto& look) -> auto& {
    return look.paragraph.indents.bullet;
  }
  > ("BulletIndent", text::Field::bulletIndent);
  indent.applies = &hasBullet;
  return indent;
}();
const TextAttribute<bool> bulletHangs{
    .name = "BulletHangingIndent",
    .fields = {firstIndent, text::Field::leftIndent},
    .mixed = false,
    .read = [](const auto& look, const Units&) { return TXTCC_IsHangingIndent(look); },
    .write = [](auto& look, const bool& hangs,
                const Units&) { TXTCC_AdjustIndentforBullet(look, hangs); },
    .applies = &hasBullet};

}  // namespace look
