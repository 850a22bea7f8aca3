// The values of what paragraphs begin with: bullets and drop caps. Each paragraph keeps what it has
// of its own beside the one that is changed.

#include <algorithm>
#include <utility>

#include "application/text/TextPreferences.h"
#include "base/Text.h"
#include "module/docview/WVGDoc.h"
#include "module/text/TextValues.h"
#include "names/commands.h"
#include "names/texts/text.h"
#include "panels/FontBox.h"
#include "text/Commands.h"

namespace text_values {

namespace {

using framework::Choice;
using text::Bullet;
using text::DropCap;
using text::Field;

// In document units. It bounds the bullet indent and the drop cap distance that can be typed, and
// also the paragraph indents that bulletIndent() moves along.
constexpr std::int32_t longest = 100 * unitsPerInch;
// The order counts: bulletSign() lists these from first to last, and a chosen place is used as the
// index here. The list is walked as a string view, which leaves out the closing zero of the
// literal.
constexpr char32_t usualSigns[] = U"•○■□◆►–✓★";

/// Null where the paragraphs differ.
const text::ParagraphFormat* paragraphWith(Field field) {
  const TXT_Attributes* const now = current();
  // Also null when there is no current text at all, so callers need just this one check before
  // they read the format.
  return now && now->has(field) ? &now->paragraph : nullptr;
}

/// What a menu does, for a box that can be ticked.
Switch toggled(int command, Field field, bool (*isOn)(const text::ParagraphFormat&)) {
  // The state that the box hands over is ignored. The change is worked out by textCommand() from
  // the command and the current attributes, so ticking the box and choosing the command give the
  // same result.
  return {.value = [=]() -> std::optional<bool> {
            const text::ParagraphFormat* const now = paragraphWith(field);
            return now ? std::optional(isOn(*now)) : std::nullopt;
          },
          .change =
              [=](bool) {
                if (!current()) return;
                if (const auto each = textCommand(command, *current())) changeEach(*each);
              }};
}

// Two member pointers lead to the value: first the part of the format, such as the bullet, then
// one member of that part. Just this member is written in each paragraph's own attributes, so
// paragraphs with different bullets keep their other differences. The lambda captures nothing;
// what it needs is handed to Each beside it.
template <class Part, class Value>
void set(Part text::ParagraphFormat::*part, Value Part::*member, const Value& value) {
  changeEach(Each<TXT_Attributes>(
      [](TXT_Attributes& own, Part text::ParagraphFormat::*in, Value Part::*which,
         const Value& wanted) { (own.paragraph.*in).*which = wanted; },
      part, member, value));
}

template <class Part>
NumberField number(Field field, Part text::ParagraphFormat::*part, std::int32_t Part::*member,
                   std::function<NumberFormat()> format) {
  // Reading and writing go through the same pair of pointers, so a field can't show one member and
  // change another. The format is a function rather than a value, so that a unit changed in the
  // preferences counts the next time it is asked for.
  return {.label = {},
          .format = std::move(format),
          .value = [=]() -> std::optional<double> {
            const text::ParagraphFormat* const now = paragraphWith(field);
            return now ? std::optional<double>((now->*part).*member) : std::nullopt;
          },
          .change = [=](double value) { set(part, member, toUnit(value)); }};
}

// The highest value is the largest type size for both users of this. A size starts at 0, while a
// shift starts at minus the largest size, as it can go either way.
NumberFormat typeFormat(std::int32_t lowest) {
  return {.range = {double(lowest), double(text::largestSize)},
          .unit = textPreferences().GetDefaultTextUnit()};
}

Choice nameOf(char32_t sign) {
  return {toUtf8(std::u32string(1, sign)), ""};
}

Result typeSign(const std::string& typed) {
  // Counted in characters, not in bytes: "•" takes three bytes in UTF-8 but is one element here.
  // Spaces around it are cut off first. Nothing typed, or two signs, fails before any paragraph is
  // changed.
  const std::u32string signs = toUtf32(trimmed(typed));
  if (signs.size() != 1) return Result::failure(texts::textOneSign);
  set(&text::ParagraphFormat::bullet, &Bullet::character, signs.front());
  return {};
}

}  // namespace

Switch bullet() {
  return toggled(cmd::bulletedList, Field::bullet,
                 [](const text::ParagraphFormat& now) { return now.bullet.isOn; });
}

ChoiceField bulletSign() {
  return {.label = {},
          .choices =
              [] {
                std::vector<Choice> choices;
                for (const char32_t sign : std::u32string_view(usualSigns))
                  choices.push_back(nameOf(sign));
                return choices;
              },
          .shown =
              [] {
                const text::ParagraphFormat* const now = paragraphWith(Field::bullet);
                // Made from the character itself, not looked up in the list, so a typed sign that
                // is not among the usual ones is shown too.
                return now ? nameOf(now->bullet.character) : Choice();
              },
          .choose =
              [](std::size_t place) {
                set(&text::ParagraphFormat::bullet, &Bullet::character, usualSigns[place]);
              },
          .type = &typeSign};
}

ChoiceField bulletFont() {
  return panels::fontBox(
      {.family =
           [] {
             const text::ParagraphFormat* const now = paragraphWith(Field::bullet);
             if (!now) return std::string();
             // A bullet without a family of its own shows that of the letters. Reading current()
             // unchecked is fine here, because paragraphWith() has just found it.
             return now->bullet.family.empty() ? current()->character.types[0].family
                                               : now->bullet.family;
           },
       .setFamily =
           [](const std::string& name) {
             set(&text::ParagraphFormat::bullet, &Bullet::family, name);
           },
       .documentFonts =
           [] {
             const WVGDoc* const document = GetActiveVGDoc();
             return document ? panels::CollectDocumentFonts(document->version())
                             : std::set<std::string>();
           },
       .words =
           [] {
             const text::ParagraphFormat* const now = paragraphWith(Field::bullet);
             return now ? nameOf(now->bullet.character).text : std::string();
           }});
}

NumberField bulletSize() {
  return number(Field::bullet, &text::ParagraphFormat::bullet, &Bullet::size,
                [] { return typeFormat(0); });
}

NumberField bulletShift() {
  return number(Field::bullet, &text::ParagraphFormat::bullet, &Bullet::shift,
                [] { return typeFormat(-text::largestSize); });
}

/// The text keeps its distance from the bullet.
NumberField bulletIndent() {
  NumberField field =
      number(Field::bulletIndent, &text::ParagraphFormat::indents, &text::Indents::bullet, [] {
        return lengthFormat({0, longest});
      });
  // Replaces the change that number() made, since that would write the indent alone and leave the
  // text where it was.
  field.change = [](double value) {
    changeEach(Each<TXT_Attributes>(
        [](TXT_Attributes& own, std::int32_t wanted) {
          text::Indents& indents = own.paragraph.indents;
          // The exchange stores the new indent and gives back the old one. From 200 to 300 the way
          // is 100, so a first indent of 200 becomes 300 and a left indent of 500 becomes 600.
          const std::int32_t way = wanted - std::exchange(indents.bullet, wanted);
          // Without a bullet the new indent is kept for later, but the text stays in place.
          if (!own.paragraph.bullet.isOn) return;
          // Both lines move by the same way, so their difference stays as it is unless one of them
          // meets a limit: a first indent of 200 moved by -300 stops at 0.
          for (std::int32_t* const each : {&indents.first, &indents.left})
            *each = std::clamp(*each + way, 0, longest);
        },
        toUnit(value)));
  };
  return field;
}

Switch bulletHangs() {
  return {.value = []() -> std::optional<bool> {
            // Whether the indent hangs is read from the merged attributes, so it has an answer
            // only where the paragraphs agree in both indents.
            return paragraphWith(Field::bulletIndent) && paragraphWith(Field::leftIndent)
                       ? std::optional(isHangingIndent(*current()))
                       : std::nullopt;
          },
          .change =
              [](bool hangs) {
                changeEach(Each<TXT_Attributes>(
                    [](TXT_Attributes& own, bool wanted) {
                      // In a mixed selection the paragraphs without a bullet are passed over, and
                      // their indents stay.
                      if (own.paragraph.bullet.isOn) fitIndentsToBullet(own, wanted);
                    },
                    hangs));
              }};
}

Switch dropCap() {
  return toggled(cmd::dropCap, Field::dropCap,
                 [](const text::ParagraphFormat& now) { return now.dropCap.isOn; });
}

NumberField dropCapLines() {
  return number(Field::dropCap, &text::ParagraphFormat::dropCap, &DropCap::lines, [] {
    return NumberFormat{.range = {2, 10}, .unit = Unit::integer};
  });
}

NumberField dropCapDistance() {
  return number(Field::dropCap, &text::ParagraphFormat::dropCap, &DropCap::distance, [] {
    return lengthFormat({0, longest});
  });
}

Switch dropCapHangs() {
  return {.value = []() -> std::optional<bool> {
            const text::ParagraphFormat* const now = paragraphWith(Field::dropCap);
            // Written straight to the member, unlike the switch of the drop cap itself, which goes
            // through its command.
            return now ? std::optional(now->dropCap.isHanging) : std::nullopt;
          },
          .change =
              [](bool hangs) { set(&text::ParagraphFormat::dropCap, &DropCap::isHanging, hangs); }};
}

}  // namespace text_values
