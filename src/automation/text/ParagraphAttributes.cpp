// How paragraphs are set, and how they begin.
#include <algorithm>

#include "base/Text.h"
#include "module/automation/Bound.h"
#include "module/automation/text/AttributeForms.h"
#include "text/Commands.h"

using com::Units;
using text::Bullet;
using text::Field;
using text::SpacingUnit;

namespace look {

namespace {

using enum text::Field;

/// Points or per cent, as the paragraphs count it.
template <auto member>
TextAttribute<float> distance(const char* name, Field field) {
  // The member comes as a template argument because `read` and `write` are plain function
  // pointers, so their lambdas can capture nothing. `unit` makes put() mark spacingUnit together
  // with the distance: the same stored number is a length in one unit and a share in the others.
  return {.name = name,
          .fields = {field},
          .unit = {spacingUnit},
          .mixed = mixedSingle,
          .read =
              [](const auto& look, const Units&) {
                // One unit serves the line, before and after distances alike, so it decides here
                // how each of them is read.
                const text::Spacing& spacing = look.paragraph.spacing;
                return spacing.unit == SpacingUnit::length ? inPoints(spacing.*member)
                                                           : float(spacing.*member / percent);
              },
          .write =
              [](auto& look, const float& value, const Units&) {
                // The value is taken in the unit that the look already has. 12 is stored as 12
                // points where that is a length, and otherwise as 12 times `percent`. put() has
                // checked it by the same unit: up to 2000 in points, up to 72'000 otherwise.
                text::Spacing& spacing = look.paragraph.spacing;
                spacing.*member = spacing.unit == SpacingUnit::length ? text::fromPoints(value)
                                                                      : toUnit(value * percent);
              },
          .highest = 72'000,
          .measure = TextAttribute<float>::Measure::spacing,
          .isFramed = field != text::Field::lineSpacing};
}

// The bound that the three letter counts below share; a double, as the bounds of TextAttribute
// are.
constexpr double mostLetters = 2000;

/// Two changed places.
constexpr text::Alignment alignments[] = {text::Alignment::none,  text::Alignment::left,
                                          text::Alignment::right, text::Alignment::centre,
                                          text::Alignment::full,  text::Alignment::forced};

// For the measures of a bullet that are kept as lengths. Where there is no bullet, of() answers 0
// and put() marks nothing as set.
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

// Macros count the places in `alignments`, from 0 to 5. put() has checked the number before
// `write` runs, so it can serve as an index unchecked. The mixed answer, 6, is one past the last
// place.
const TextAttribute<int> alignment{
    .name = "Alignment",
    .fields = {text::Field::alignment},
    .mixed = 6,
    .read =
        [](const auto& look, const Units&) {
          // The distance from the front is the number: `right` stands third and gives 2. An
          // alignment that is not in the table would give 6, the same as mixed.
          return int(std::ranges::find(alignments, look.paragraph.alignment) - alignments);
        },
    .write = [](auto& look, const int& number,
                const Units&) { look.paragraph.alignment = alignments[number]; },
    .highest = 5};

// The accessor takes a constant look as well as a changeable one and returns a reference, so a
// single lambda can serve both reading and writing.
const TextAttribute<double> firstLineIndent = length(
    [](auto& look) -> auto& { return look.paragraph.indents.first; }, "FirstLineIndent",
    firstIndent);
const TextAttribute<double> leftIndent = length(
    [](auto& look) -> auto& { return look.paragraph.indents.left; }, "LeftIndent",
    text::Field::leftIndent);
const TextAttribute<double> rightIndent = length(
    [](auto& look) -> auto& { return look.paragraph.indents.right; }, "RightIndent",
    text::Field::rightIndent);

// mixedSingle is the smallest positive normal float, not the most negative one, so a test for
// values below zero does not find it.
const TextAttribute<float> smallestWordSpacing = ratio<float>(
    [](auto& look) -> auto& { return look.paragraph.spacing.smallestWord; }, "MinWordSpacing",
    text::Field::smallestWordSpacing, 0, 300, mixedSingle);
const TextAttribute<float> largestWordSpacing = ratio<float>(
    [](auto& look) -> auto& { return look.paragraph.spacing.largestWord; }, "MaxWordSpacing",
    text::Field::largestWordSpacing, 60, 2000, mixedSingle);
const TextAttribute<float> largestCharacterSpacing = ratio<float>(
    [](auto& look) -> auto& { return look.paragraph.spacing.largestCharacter; }, "MaxCharSpacing",
    text::Field::largestCharacterSpacing, -100, 2000, mixedSingle);
const TextAttribute<float> wordSpacing = ratio<float>(
    [](auto& look) -> auto& { return look.paragraph.spacing.word; }, "WordSpacing",
    text::Field::wordSpacing, 0, 2000, mixedSingle);
const TextAttribute<float> characterSpacing = ratio<float>(
    [](auto& look) -> auto& { return look.paragraph.spacing.character; }, "CharSpacing",
    text::Field::characterSpacing, -100, 2000, mixedSingle);

// The only one of the three distances that text without a frame has as well: distance() derives
// `isFramed` from the field.
const TextAttribute<float> lineSpacing =
    distance<&text::Spacing::line>("LineSpacing", text::Field::lineSpacing);
const TextAttribute<float> spaceBefore =
    distance<&text::Spacing::before>("SpaceBefore", text::Field::spaceBefore);
const TextAttribute<float> spaceAfter =
    distance<&text::Spacing::after>("SpaceAfter", text::Field::spaceAfter);
// Sets the unit alone and leaves the stored distances as they are. The order matters when both are
// set: a distance is converted by the unit in the look at that moment, so the unit goes first. 3
// is again one past the highest number.
const TextAttribute<int> lineSpacingType{
    .name = "LineSpacingType",
    .fields = {spacingUnit},
    .mixed = 3,
    .read = [](const auto& look, const Units&) { return int(look.paragraph.spacing.unit); },
    .write = [](auto& look, const int& unit,
                const Units&) { look.paragraph.spacing.unit = SpacingUnit(unit); },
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
// The same switch under the same macro name as usesHyphenation, but as a bool. That has no room
// for the -2 with which the number tells mixed text apart.
const TextAttribute<bool> hyphenates = member<bool>(
    [](auto& look) -> auto& { return look.paragraph.hyphenation.isOn; }, "UseHyphenation",
    hyphenation);
// All the hyphenation settings share one field. Setting one therefore marks them all, and the
// others go along with the values that the look already holds. Likewise paragraphs that differ in
// one of them count as mixed for the others too.
const TextAttribute<bool> breaksCapitalised = member<bool>(
    [](auto& look) -> auto& { return look.paragraph.hyphenation.breaksCapitalised; },
    "HyphenationFlag2", hyphenation);
const TextAttribute<int> shortestWord = member<int>(
    [](auto& look) -> auto& { return look.paragraph.hyphenation.shortestWord; },
    "HyphenationCount1", hyphenation, mostLetters);
const TextAttribute<int> lettersBefore = member<int>(
    [](auto& look) -> auto& { return look.paragraph.hyphenation.lettersBefore; },
    "HyphenationCount2", hyphenation, mostLetters);
const TextAttribute<int> lettersAfter = member<int>(
    [](auto& look) -> auto& { return look.paragraph.hyphenation.lettersAfter; },
    "HyphenationCount3", hyphenation, mostLetters);
const TextAttribute<double> hyphenationZone = [] {
  auto zone = length(
      [](auto& look) -> auto& { return look.paragraph.hyphenation.zone; }, "HyphenationDistance",
      hyphenation);
  // The attribute is built inside a lambda so that it can be adjusted before it becomes constant.
  // Unlike an indent, the zone is also there for text without a frame.
  zone.isFramed = false;
  return zone;
}();

// ---- How paragraphs begin

const TextAttribute<int> dropCapLines = [] {
  auto lines = member<int>(
      [](auto& look) -> auto& { return look.paragraph.dropCap.lines; }, "DropCapLines", dropCap, 10,
      &hasDropCap);
  // put() checks the number before it asks for a drop cap, so 1 is refused even where there is
  // none and nothing would be set.
  lines.lowest = 2;
  return lines;
}();
const TextAttribute<double> dropCapDistance = [] {
  auto distance = length(
      [](auto& look) -> auto& { return look.paragraph.dropCap.distance; }, "DropCapDistance",
      dropCap);
  // Without a drop cap the distance reads as 0, and setting it changes nothing.
  distance.applies = &hasDropCap;
  return distance;
}();
// The 0 only fills the place before the last argument: put() checks no range for a bool.
const TextAttribute<bool> dropCapHangs = member<bool>(
    [](auto& look) -> auto& { return look.paragraph.dropCap.isHanging; }, "DropCapHanging", dropCap,
    0, &hasDropCap);

// `write` may take the installed name without a test, since put() asks `isMissing` first and
// leaves the text alone for a font that is not there. An empty name does not get that far:
// installedFamily() throws for it.
const TextAttribute<std::string> bulletFont{
    .name = "BulletFont",
    .fields = {bullet},
    .mixed = {},
    .read =
        [](const auto& look, const Units& units) {
          // An empty family means that the bullet has no font of its own and follows the letters,
          // so their font is the answer.
          const std::string& own = look.paragraph.bullet.family;
          return own.empty() ? font.read(look, units) : own;
        },
    .write = [](auto& look, const std::string& name,
                const Units&) { look.paragraph.bullet.family = *installedFamily(name); },
    .applies = &hasBullet,
    .isMissing = [](const std::string& name) { return !installedFamily(name); }};
const TextAttribute<std::string> bulletSymbol{
    .name = "BulletSymbol",
    .fields = {bullet},
    .mixed = {},
    .read =
        [](const auto& look, const Units&) {
          // The view covers exactly one character, since the field is a single code point and not
          // a string with an end.
          return toUtf8(std::u32string_view(&look.paragraph.bullet.character, 1));
        },
    .write =
        [](auto& look, const std::string& symbol, const Units&) {
          // An empty string has no first character to take below.
          if (symbol.empty()) throw com::Error(E_INVALIDARG);
          // Only the first code point counts: "ab" sets a bullet of "a".
          look.paragraph.bullet.character = toUtf32(symbol).front();
        },
    .applies = &hasBullet};
const TextAttribute<float> bulletSize = [] {
  auto size = bulletLength<&Bullet::size>("BulletSize");
  // Without one of its own it is as large as the letters.
  size.read = [](const TXT_Attributes& text, const Units& units) {
    // Zero stands for no size of its own. With letters of 12 points and 0 here the answer is 12;
    // with 8 points here it is 8. The letters' size needs its namespace in front, because the
    // local `size` hides it.
    const std::int32_t own = text.paragraph.bullet.size;
    return own == 0 ? look::size.read(text, units) : inPoints(own);
  };
  return size;
}();
const TextAttribute<float> bulletOffset = bulletLength<&Bullet::shift>("BulletOffset");
// Kept among the indents and with a field of its own, so it can be set without marking the rest of
// the bullet. It still applies only where there is one.
const TextAttribute<double> bulletIndent = [] {
  auto indent = length(
      [](auto& look) -> auto& { return look.paragraph.indents.bullet; }, "BulletIndent",
      text::Field::bulletIndent);
  indent.applies = &hasBullet;
  return indent;
}();
// Nothing stores this: it is worked out from the indents and set by changing them. Hence both
// indent fields belong to it, so that paragraphs that differ in either read as mixed, and put()
// marks both.
const TextAttribute<bool> bulletHangs{
    .name = "BulletHangingIndent",
    .fields = {firstIndent, text::Field::leftIndent},
    .mixed = false,
    .read = [](const auto& look, const Units&) { return isHangingIndent(look); },
    .write = [](auto& look, const bool& hangs, const Units&) { fitIndentsToBullet(look, hangs); },
    .applies = &hasBullet};

}  // namespace look
