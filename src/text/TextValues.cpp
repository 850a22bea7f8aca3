// The values of characters, paragraphs and frames; see FontValues.cpp and PathValues.cpp for the
// others.

#include "module/text/TextValues.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <utility>

#include "application/RulerFormat.h"
#include "application/text/TextPreferences.h"
#include "base/Strings.h"
#include "module/app/WVGApp.h"
#include "module/selection/text/PendingText.h"
#include "module/selection/text/TextAttributes.h"
#include "names/texts/text.h"
#include "tools/base/Creation.h"

namespace text_values {

using framework::Choice;
using text::Field;
using text::Fields;

namespace {

// Offers the attributes of text as fields that a dialog or the properties can show and change. The
// fields hold no values: they mostly read through current() when asked and write through change()
// or changeEach(). These work on `instead`, which an Instead object fills for as long as it lives,
// and otherwise on the active document. An empty value means that there is no text to ask or that
// the attribute is not set in what current() gives. Small builders for numbers and lists sit
// between these functions and the public ones.
std::optional<Letters> instead;

}  // namespace

// Only one can be in force at a time: a second would replace the first, and the destructor empties
// the place rather than bringing the first back. The letters must not come from currentLetters(),
// or current() would call itself without end.
Instead::Instead(Letters letters) {
  instead = std::move(letters);
}

Instead::~Instead() {
  instead.reset();
}

// Can be null, so callers test it first. They ask for the pointer anew each time, as the document
// or `instead` may change between calls.
const TXT_Attributes* current() {
  if (instead) return instead->attributes();
  WVGDoc* const document = GetActiveVGDoc();
  return document ? &GetCurrentTextAttributes(*document) : nullptr;
}

void change(Fields fields, const std::function<void(TXT_Attributes&)>& set) {
  if (!current()) return;
  // A full copy of the present values, of which the callback changes a few. The rest travel along
  // but do not count, since change.set below names the fields that are meant.
  TXT_SetAttributes change = *current();
  set(change);
  change.set = fields;
  currentLetters().apply(change);
}

// For edits that depend on what each piece of text has of its own, where change() would give all
// the same values. Letters in `instead` have just one set of attributes, so there the edit becomes
// a plain change.
void changeEach(const Each<TXT_Attributes>& each) {
  if (instead) {
    if (current()) instead->apply(changeOf(*current(), each));
  } else if (WVGDoc* const document = GetActiveVGDoc()) {
    tools::report(
        PendingText::applyWith(*document, [&] { return ApplyTextAttributes(*document, each); }));
  }
}

// The functions look at `instead` when they are called, not when they are made, so the same
// Letters go on working after an Instead comes or goes.
Letters currentLetters() {
  return {.attributes = &current,
          .apply =
              [](const TXT_SetAttributes& change) {
                if (instead) return instead->apply(change);
                WVGDoc* const document = GetActiveVGDoc();
                if (document) tools::report(PendingText::apply(*document, change));
              },
          .words =
              [] {
                if (instead) return instead->words();
                WVGDoc* const document = GetActiveVGDoc();
                return document ? GetFontSample(*document) : std::string();
              }};
}

// Keeps the sample words of currentLetters() but not the rest: the attributes are the pending
// ones, and a change is merged into them instead of being applied.
Letters pendingLetters() {
  Letters letters = currentLetters();
  letters.attributes = []() -> const TXT_Attributes* {
    WVGDoc* const document = GetActiveVGDoc();
    // Where nothing can be chosen, that of new texts would only seem to be that of a new dimension.
    return document && meansText(*document) ? &PendingText::attributes(*document) : nullptr;
  };
  letters.apply = [](const TXT_SetAttributes& change) {
    if (WVGDoc* const document = GetActiveVGDoc()) PendingText::merge(*document, change);
  };
  return letters;
}

// The place in `names` is the number that `value` gives and `change` receives, so the names must
// follow that order.
ChoiceField listOf(std::vector<TextId> names, std::function<std::optional<int>()> value,
                   std::function<void(int)> change) {
  const auto choice = [names](std::optional<int> place) {
    // A missing number, or one beyond the list such as 7 among seven names, shows an empty choice
    // and reads no name out of range.
    const bool isOne = place && *place >= 0 && *place < int(names.size());
    return isOne ? Choice{loadString(names[*place]), ""} : Choice();
  };
  return {.label = {},
          .width = 120,
          .choices =
              [=] {
                std::vector<Choice> choices;
                for (int i = 0; i < int(names.size()); ++i) choices.push_back(choice(i));
                return choices;
              },
          .shown = [=] { return choice(value()); },
          .choose = [change](std::size_t place) { change(int(place)); }};
}

NumberFormat lengthFormat(units::Range range) {
  const WVGDoc* const document = GetActiveVGDoc();
  return document ? drawnLength(document->version().preferences(), range)
                  : NumberFormat{.range = range, .unit = Unit::millimetre};
}

namespace {

constexpr int numberWidth = 68;
constexpr double longest = 100 * unitsPerInch;

/// `member` leads from the attributes to the one of them that `field` stands for.
template <class Member>
auto valueOf(Field field, Member member) {
  using Value = std::remove_cvref_t<decltype(member(*current()))>;
  // `member` is called here on const attributes and in the setters on a changeable copy, which is
  // why the callers pass generic lambdas with auto&.
  return current() && current()->has(field) ? std::optional<Value>(member(*current()))
                                            : std::nullopt;
}

template <class Member>
NumberField number(Field field, Member member, std::function<NumberFormat()> format) {
  return {.label = {},
          .width = numberWidth,
          .format = std::move(format),
          .value = [=]() -> std::optional<double> { return valueOf(field, member); },
          .change =
              [=](double value) {
                change({field}, [&](TXT_Attributes& all) { member(all) = toUnit(value); });
              }};
}

template <class Member>
ChoiceField list(Field field, Member member, std::vector<TextId> names) {
  using Value = std::remove_cvref_t<decltype(member(*current()))>;
  return listOf(
      std::move(names),
      [=] {
        const auto value = valueOf(field, member);
        return value ? std::optional(int(*value)) : std::nullopt;
      },
      [=](int place) {
        // The place is cast to the type of the attribute: for direction, place 1 becomes true,
        // which is right to left.
        change({field}, [&](TXT_Attributes& all) { member(all) = Value(place); });
      });
}

/// The Latin type stands for those of all scripts.
template <class Value>
ChoiceField listOfTypes(Field field, Value text::Type::*member, std::vector<TextId> names) {
  ChoiceField made = list(
      field, [=](auto& all) -> auto& { return all.character.types[0].*member; }, std::move(names));
  // Replaces the setter of list(), which would change types[0] alone. The fields of all scripts
  // are named as well, as otherwise the other types would be written but not count.
  made.choose = [=](std::size_t place) {
    change(Fields::ofAllScripts(field), [&](TXT_Attributes& all) {
      for (text::Type& type : all.character.types) type.*member = Value(place);
    });
  };
  return made;
}

ChoiceField lineOfTypes(Field field, text::LineKind text::Type::*member) {
  return listOfTypes(
      field, member,
      {texts::textNone, texts::textLineThin, texts::textLineThinWords, texts::textLineThick,
       texts::textLineThickWords, texts::textLineDoubled, texts::textLineDoubledWords});
}

/// Of millionths, between so many per cent.
auto percent(double lowest, double highest) {
  constexpr double one = text::whole / 100;
  // With a whole of 1,000,000 one per cent is 10,000: a range of -100 to 2000 becomes -1,000,000
  // to 20,000,000, one step is 50,000, and the scale shows 50,000 as 5.0.
  return [=] {
    return NumberFormat{.range = {lowest * one, highest * one},
                        .unit = Unit::plain,
                        .increment = 5 * one,
                        .text = {.decimals = 1},
                        .scale = 1 / one};
  };
}

template <class Value>
NumberField ofCharacters(Field field, Value text::CharacterFormat::*member,
                         std::function<NumberFormat()> format) {
  return number(
      field, [=](auto& all) -> auto& { return all.character.*member; }, std::move(format));
}

NumberField spacing(Field field, std::int32_t text::Spacing::*member,
                    std::function<NumberFormat()> format) {
  return number(
      field, [=](auto& all) -> auto& { return all.paragraph.spacing.*member; }, std::move(format));
}

/// Texts from elsewhere may count it in points.
NumberFormat formatBetweenLines() {
  const bool isLength = current() && current()->paragraph.spacing.unit == text::SpacingUnit::length;
  return isLength ? NumberFormat{.range = {0, text::largestSize}, .unit = Unit::point}
                  : percent(0, 2000)();
}

/// All of the text counts it as the box shows it then.
NumberField betweenLines(Field field, std::int32_t text::Spacing::*member) {
  NumberField made = spacing(field, member, &formatBetweenLines);
  // The number means nothing without its unit. Where the unit is not set, the box stays empty
  // rather than show points as per cent.
  made.value = [value = std::move(made.value)] {
    return current() && current()->has(Field::spacingUnit) ? value() : std::nullopt;
  };
  made.change = [=](double value) {
    // The unit comes with the copy that change() takes from current(); naming its field makes the
    // new number and its unit reach the text together.
    change({field, Field::spacingUnit},
           [&](TXT_Attributes& all) { all.paragraph.spacing.*member = toUnit(value); });
  };
  return made;
}

NumberField indent(Field field, std::int32_t text::Indents::*member) {
  return number(
      field, [=](auto& all) -> auto& { return all.paragraph.indents.*member; },
      [] {
        return lengthFormat({0, longest});
      });
}

// Columns

const std::vector<text::Columns::Column>* columns() {
  return current() && current()->has(Field::columns) ? &current()->columns.columns : nullptr;
}

/// Columns of equal width: as wide as they were where the frame follows them, else in its width.
void divide(text::Columns& columns, int count, std::optional<std::int32_t> wanted) {
  constexpr std::int32_t usualGutter = 50'000;
  const auto& now = columns.columns;
  // Each column counts with the gutter after it, so the last gutter is taken off again: two
  // columns of 300 with a gutter of 50 give 650. Without columns six inches are assumed. The sum
  // has 64 bits, as 32-bit widths added up could overflow.
  std::int64_t width = now.empty() ? 6 * unitsPerInch : -now.back().gutter;
  for (const auto& column : now) width += column.width + column.gutter;
  if (textPreferences().GetAutoAdjustFrameWidth() && !now.empty()) {
    const auto before = std::int64_t(now.size());
    const std::int32_t gutter = wanted.value_or(before > 1 ? now.front().gutter : usualGutter);
    // Without the gutter, 600 is left of the 650, and the average width is 300. Three columns then
    // have 300 each with 50 between, and the frame grows to 1000.
    for (const auto& column : now | std::views::take(before - 1)) width -= column.gutter;
    columns.columns.assign(count, {std::int32_t(width / before), gutter});
    return;
  }
  // Here the frame keeps its width. The gutter is held to one share of it, so that the gutters
  // together stay below the whole: 650 in three gives at most 216. `count` must be at least 1.
  const std::int32_t gutter = std::int32_t(std::min<std::int64_t>(
      wanted.value_or(now.size() > 1 ? now.front().gutter : usualGutter), width / count));
  // With a gutter of 50, three columns in 650 get (650 - 100) / 3 = 183. The lower limit of 1
  // keeps a very narrow frame from columns without width.
  const auto each =
      std::int32_t(std::max<std::int64_t>(1, (width - std::int64_t(gutter) * (count - 1)) / count));
  columns.columns.assign(count, {each, gutter});
}

}  // namespace

ChoiceField underline() {
  return lineOfTypes(Field::underline, &text::Type::underline);
}
ChoiceField strikeout() {
  return lineOfTypes(Field::strikeout, &text::Type::strikeout);
}
ChoiceField overline() {
  return lineOfTypes(Field::overline, &text::Type::overline);
}
ChoiceField elevation() {
  return listOfTypes(Field::elevation, &text::Type::elevation,
                     {texts::textOnLine, texts::textSuperscript, texts::textSubscript});
}
ChoiceField capitals() {
  return listOfTypes(Field::capitals, &text::Type::capitals,
                     {texts::textAsTyped, texts::textSmallCapitals, texts::textAllCapitals});
}
NumberField kerning() {
  return ofCharacters(Field::kerning, &text::CharacterFormat::kerning, percent(-1000, 2000));
}
NumberField horizontalShift() {
  return ofCharacters(Field::horizontalShift, &text::CharacterFormat::horizontalShift,
                      percent(-2000, 2000));
}
NumberField verticalShift() {
  return ofCharacters(Field::verticalShift, &text::CharacterFormat::verticalShift,
                      percent(-2000, 2000));
}
NumberField angle() {
  NumberField field = ofCharacters(Field::angle, &text::CharacterFormat::angle, [] {
    return NumberFormat{.range = {-360, 360}, .unit = Unit::degree, .wraps = true};
  });
  // The attribute is kept in the units of Angle while the box shows degrees. Both functions are
  // captured before they are replaced, so the new ones wrap the old and do not call themselves.
  field.value = [value = field.value] {
    return value() ? std::optional(toDegrees(Angle(*value()))) : std::nullopt;
  };
  field.change = [change = field.change](double degrees) { change(toAngle(degrees)); };
  return field;
}

ChoiceField alignment() {
  return list(Field::alignment, [](auto& all) -> auto& { return all.paragraph.alignment; },
              {texts::textNoAlignment, texts::textLeft, texts::textCentre, texts::textRight,
               texts::textJustified, texts::textAllJustified});
}
ChoiceField direction() {
  return list(Field::direction, [](auto& all) -> auto& { return all.paragraph.isRightToLeft; },
              {texts::textLeftToRight, texts::textRightToLeft});
}
NumberField characterSpacing() {
  return spacing(Field::characterSpacing, &text::Spacing::character, percent(-100, 2000));
}
NumberField wordSpacing() {
  return spacing(Field::wordSpacing, &text::Spacing::word, percent(0, 2000));
}
NumberField lineSpacing() {
  return betweenLines(Field::lineSpacing, &text::Spacing::line);
}
NumberField spaceBefore() {
  return betweenLines(Field::spaceBefore, &text::Spacing::before);
}
NumberField spaceAfter() {
  return betweenLines(Field::spaceAfter, &text::Spacing::after);
}
NumberField firstIndent() {
  return indent(Field::firstIndent, &text::Indents::first);
}
NumberField leftIndent() {
  return indent(Field::leftIndent, &text::Indents::left);
}
NumberField rightIndent() {
  return indent(Field::rightIndent, &text::Indents::right);
}
Switch hyphenation() {
  return {
      [] {
        return valueOf(
            Field::hyphenation, [](auto& all) -> auto& { return all.paragraph.hyphenation.isOn; });
      },
      // Each paragraph keeps how its words are divided.
      [](bool on) {
        changeEach(Each<TXT_Attributes>(
            [](TXT_Attributes& own, bool wanted) { own.paragraph.hyphenation.isOn = wanted; }, on));
      }};
}

NumberField columnCount() {
  return {.label = {},
          .format =
              [] {
                return NumberFormat{.range = {1, text::Columns::most}, .unit = Unit::integer};
              },
          .value =
              [] {
                return columns() ? std::optional(std::max(1.0, double(columns()->size())))
                                 : std::nullopt;
              },
          .change =
              [](double count) {
                // Each frame is divided by its own width, so frames of different sizes get the
                // same count but not the same columns.
                changeEach(Each<TXT_Attributes>(
                    [](TXT_Attributes& own, int wanted) { divide(own.columns, wanted, {}); },
                    int(toUnit(count))));
              }};
}
NumberField gutter() {
  return {.label = {},
          .format =
              [] {
                return lengthFormat({0, longest});
              },
          .value =
              [] {
                return columns() && columns()->size() > 1
                           ? std::optional<double>(columns()->front().gutter)
                           : std::nullopt;
              },
          .change =
              [](double width) {
                const auto edit = [](TXT_Attributes& own, std::int32_t wanted) {
                  const int count = int(own.columns.columns.size());
                  // Frames with one column are passed over. divide() is given the present count,
                  // so it also makes the columns equally wide.
                  if (count > 1) divide(own.columns, count, wanted);
                };
                changeEach(Each<TXT_Attributes>(edit, toUnit(width)));
              }};
}
Switch equalColumns() {
  return {[] {
            return valueOf(
                Field::columns, [](auto& all) -> auto& { return all.columns.areEqual; });
          },
          [](bool on) {
            const auto edit = [](TXT_Attributes& own, bool areEqual) {
              // A frame that has the wanted setting already is left before divide() could change
              // its widths. Turning it off changes no width either.
              if (std::exchange(own.columns.areEqual, areEqual) == areEqual) return;
              // An empty list would give a count of 0, by which divide() cannot divide.
              if (areEqual) divide(own.columns, std::max(1, int(own.columns.columns.size())), {});
            };
            changeEach(Each<TXT_Attributes>(edit, on));
          }};
}
Switch frameFollowsColumns() {
  // A preference of the application that divide() reads, so it has a value even without text.
  return {[] { return std::optional(textPreferences().GetAutoAdjustFrameWidth()); },
          [](bool on) { g_pVGApp->GetAppPrefs().SetAutoAdjustFrameWidth(on); }};
}
ChoiceField verticalAlignment() {
  return list(Field::verticalAlignment, [](auto& all) -> auto& { return all.verticalAlignment; },
              {texts::textTop, texts::textMiddle, texts::textBottom, texts::textWholeHeight});
}

}  // namespace text_values
