// Font, size and style of the current text. The Latin type stands for those of all scripts.

#include <algorithm>
#include <set>

#include "application/text/TextPreferences.h"
#include "base/Strings.h"
#include "fonts/Library.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/OptionPages.h"
#include "module/text/TextValues.h"
#include "names/texts/text.h"
#include "panels/FontBox.h"
#include "text/Sizes.h"
#include "tools/base/Pointing.h"
#include "tools/base/StateMachine.h"

namespace text_values {

namespace {

using framework::Choice;
using text::Field;
using text::Fields;

/// Null where the letters differ in that.
const text::Type* typeWith(const Letters& letters, Field field) {
  const TXT_Attributes* const now = letters.attributes();
  // Also null when there are no attributes to show.
  return now && now->has(field) ? &now->character.types[0] : nullptr;
}

// The value is written into the types of all scripts, but `fields` decides what is applied. It has
// to cover the given member, and for all scripts, or part of the change is left out.
template <class Value>
void set(const Letters& letters, Fields fields, Value text::Type::*member, const Value& value) {
  TXT_SetAttributes change;
  for (text::Type& type : change.character.types) type.*member = value;
  change.set = fields;
  letters.apply(change);
}

// Size

constexpr std::int16_t webSizes[] = {8, 10, 12, 14, 18, 24, 36};

std::string textOfSize(std::int32_t size) {
  return units::format(size, textPreferences().GetDefaultTextUnit(), {.decimals = 2});
}

void setSize(const Letters& letters, double size) {
  set(letters, Fields::ofAllScripts(Field::size), &text::Type::size, toUnit(size));
}

Result typeSize(const Letters& letters, const std::string& text) {
  // The limit for typing lies one unit above the largest size, and what falls between is cut back
  // to the largest below. So a largest size that was rounded up when it was written as text can be
  // typed back.
  const auto size = units::parse(text, textPreferences().GetDefaultTextUnit(), {},
                                 {text::smallestSize, text::largestSize + 1});
  // When the text can't be read as a size, nothing is changed and the result says why.
  if (size) setSize(letters, std::min<double>(*size, text::largestSize));
  return size.result();
}

/// By how much a free text will grow that is being stretched.
double heightInHand() {
  const SelectionPreview* preview = SMGetPreview();
  const document::Node* only = preview ? tools::onlySelected(*GetActiveVGDoc()) : nullptr;
  // Only for a single artistic text; otherwise the factor 1 leaves sizes as they are. The absolute
  // value is needed because a stretch past the opposite side turns the scale negative.
  return only && only->pathType == document::PathType::artisticText
             ? std::abs(preview->change.yScale())
             : 1;
}

/// `name` makes a line of the list of a size and its place.
template <class Name>
ChoiceField sizesOf(const Letters& letters, std::span<const std::int16_t> points, Name name) {
  // The lambdas keep the span and not the sizes, so the array behind it has to outlive the field.
  // `name` writes both the lines of the list and the shown size, so that the two can match.
  return {.label = {},
          .width = 84,
          .choices =
              [=] {
                std::vector<Choice> choices;
                for (const int each : points) choices.push_back({name(text::fromPoints(each)), ""});
                return choices;
              },
          .shown =
              [=] {
                const text::Type* const type = typeWith(letters, Field::size);
                // The stored size stays as it is during a stretch. With 24 points and a scale of
                // 1.5, the box already shows 36.
                return type ? Choice{name(toUnit(type->size * heightInHand())), ""} : Choice();
              },
          .choose = [=](std::size_t place) { setSize(letters, text::fromPoints(points[place])); }};
}

// Style

std::string nameOf(fonts::Style style) {
  // The weight is part of the name of the text, as in "font.weight700".
  const std::string weight = loadString("font.weight" + std::to_string(style.weight));
  if (!style.italic) return weight;
  const std::string italic = loadString(texts::fontItalic);
  // Regular italic is called by the word for italic alone, while weight 700 puts its own name
  // before it.
  return style.weight == 400 ? italic : weight + " " + italic;
}

/// Null where the letters differ.
const fonts::Style* presentStyle(const Letters& letters) {
  const text::Type* const type = typeWith(letters, Field::weight);
  // A style holds weight and slant together, so it counts as present only if the letters agree in
  // both.
  return type && typeWith(letters, Field::slant) ? &type->style : nullptr;
}

/// Those of the font, and the present one, which another font may have had.
std::vector<fonts::Style> styles(const Letters& letters) {
  const text::Type* const type = typeWith(letters, Field::family);
  const fonts::Style* const present = presentStyle(letters);
  // Null as well when the letters have several families, and then the general offer below applies.
  const auto family = type ? fonts::Library::installed().family(type->family) : nullptr;
  std::vector<fonts::Style> found;
  // Light to heavy, upright before italic. The place of a choice is an index into this order.
  for (int weight = 100; weight <= 900; weight += 100) {
    for (const bool italic : {false, true}) {
      const fonts::Style style{weight, italic};
      // Without a known family, weights 400 and 700 are offered, each upright and italic, which
      // makes four styles.
      const bool isOffered = family ? family->styles.has(style) : weight == 400 || weight == 700;
      // The present style is tested inside the loop, so it takes its place in the order and isn't
      // listed twice if the font has it too.
      if (isOffered || (present && *present == style)) found.push_back(style);
    }
  }
  return found;
}

}  // namespace

ChoiceField family(const Letters& letters) {
  return panels::fontBox({.family =
                              [=] {
                                const text::Type* const type = typeWith(letters, Field::family);
                                // An empty name where the letters differ in family.
                                return type ? type->family : std::string();
                              },
                          .setFamily =
                              [=](const std::string& name) {
                                set(letters, Fields::ofAllScripts(Field::family),
                                    &text::Type::family, name);
                              },
                          .documentFonts =
                              [] {
                                const WVGDoc* const document = GetActiveVGDoc();
                                return document ? panels::CollectDocumentFonts(document->version())
                                                : std::set<std::string>();
                              },
                          .words = letters.words,
                          .showOptions = [] { ShowOptionsSheet(optionsOf::fonts); }});
}

ChoiceField size(const Letters& letters) {
  // The list and the shown size come from sizesOf(). Typing is added here, and webSize() goes
  // without it, as it knows only its seven steps.
  ChoiceField field = sizesOf(letters, text::listedSizes(), &textOfSize);
  field.type = [=](const std::string& text) { return typeSize(letters, text); };
  return field;
}

ChoiceField webSize(const Letters& letters) {
  return sizesOf(letters, webSizes, [](std::int32_t size) {
    // A size between two steps is shown as the nearest one: 20 points is 2 away from 18 and 4 from
    // 24, so it counts as 18, the fifth step, and is shown with the number 5. If two are equally
    // near, the smaller one is taken, as it comes first.
    const auto nearest = std::ranges::min_element(
        webSizes, {}, [&](int points) { return std::abs(text::fromPoints(points) - size); });
    return std::to_string(nearest - webSizes + 1) + " (" + textOfSize(text::fromPoints(*nearest)) +
           ")";
  });
}

// The list isn't kept. Choosing builds it again and takes the style at that place, which fits as
// long as the letters still have the same family and style as when the list was shown.
ChoiceField style(const Letters& letters) {
  return {.label = {},
          .width = 100,
          .choices =
              [=] {
                std::vector<Choice> choices;
                for (const fonts::Style each : styles(letters))
                  choices.push_back({nameOf(each), ""});
                return choices;
              },
          .shown =
              [=] {
                const fonts::Style* const present = presentStyle(letters);
                return present ? Choice{nameOf(*present), ""} : Choice();
              },
          .choose =
              [=](std::size_t place) {
                set(letters,
                    Fields::ofAllScripts(Field::weight) | Fields::ofAllScripts(Field::slant),
                    &text::Type::style, fonts::Style(styles(letters)[place]));
              }};
}

}  // namespace text_values
