// Font, size and style of the text that is edited or selected, or of the text that will be written.

#include <algorithm>

#include "base/Strings.h"
#include "base/Units.h"
#include "fonts/Library.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"
#include "module/text/TextAttributes.h"
#include "text/Sizes.h"
#include "tools/base/Creation.h"

namespace {

using framework::Choice;
using framework::ChoiceField;
using text::Field;
using text::Fields;

// Offers three list fields for family, size and style. What they show is read through current(),
// and is left empty without a document or where the attributes lack the field. What is chosen or
// typed goes through change(), which applies it to the types of all scripts at once. A chosen
// entry arrives as a place in a list that is built again at that moment, so list and lookup must
// keep the same order.
constexpr int styleCount = 18;

/// The Latin type of the text, which stands for those of all scripts; null where there is no text.
const TXT_Attributes* current() {
  // One copy serves all callers and each call overwrites it, so the pointer shows the state of the
  // latest call and should not be kept.
  static TXT_Attributes attributes;
  const WVGDoc* document = GetActiveVGDoc();
  if (!document) return nullptr;
  attributes = GetCurrentTextAttributes(*document);
  return &attributes;
}

/// Gives the types of all scripts what `set` does to one.
template <class Set>
void change(Fields fields, Set&& set) {
  WVGDoc* document = GetActiveVGDoc();
  if (!document) return;
  TXT_SetAttributes change;
  for (text::Type& type : change.character.types) set(type);
  // Must name all that `set` writes. The types above start from their defaults, not from the
  // present text, so their other values carry no meaning.
  change.set = fields;
  tools::report(ApplyTextAttributes(*document, change));
}

// Font

std::vector<Choice> families() {
  std::vector<Choice> choices;
  for (const fonts::Family& family : fonts::Library::installed().families()) {
    choices.push_back({family.name, ""});
  }
  return choices;
}

Choice shownFamily() {
  const TXT_Attributes* now = current();
  return {now && now->has(Field::family) ? now->character.types[0].family : std::string(), ""};
}

void setFamily(const std::string& name) {
  change(Fields::ofAllScripts(Field::family), [&](text::Type& type) { type.family = name; });
}

Result typeFamily(const std::string& name) {
  const auto family = fonts::Library::installed().family(name);
  if (!family) return Result::failure(loadString("font.notInstalled"));
  // Passes on the name as the library has it, not as it was typed.
  setFamily(family->name);
  return {};
}

// Size

std::string textOfSize(std::int32_t size) {
  return units::format(size, Unit::point, {.decimals = 2});
}

std::vector<Choice> sizes() {
  std::vector<Choice> choices;
  for (const int points : text::listedSizes()) choices.push_back({std::to_string(points), ""});
  return choices;
}

Choice shownSize() {
  const TXT_Attributes* now = current();
  return {now && now->has(Field::size) ? textOfSize(now->character.types[0].size) : std::string(),
          ""};
}

void setSize(double size) {
  change(Fields::ofAllScripts(Field::size), [&](text::Type& type) { type.size = toUnit(size); });
}

Result typeSize(const std::string& text) {
  // Sizes below 1 point or above the largest one are out of range. On failure the result goes back
  // to the field and the text stays as it is.
  const auto size = units::parse(text, Unit::point, {}, {text::fromPoints(1), text::largestSize});
  if (!size) return size.result();
  setSize(*size);
  return {};
}

// Style

std::string nameOf(fonts::Style style) {
  const std::string weight = loadString("font.weight" + std::to_string(style.weight));
  if (!style.italic) return weight;
  const std::string italic = loadString("font.italic");
  // Regular italic goes by the italic word alone, while at 700 the name of the weight stands
  // before it.
  return style.weight == 400 ? italic : weight + " " + italic;
}

std::vector<fonts::Style> styles() {
  const TXT_Attributes* now = current();
  // Null without text, without a family in the attributes or when that family is not installed;
  // the loop below then falls back to common styles.
  const auto family = now && now->has(Field::family)
                          ? fonts::Library::installed().family(now->character.types[0].family)
                          : nullptr;
  std::vector<fonts::Style> found;
  for (int i = 0; i < styleCount; ++i) {
    // Each weight comes upright, then italic: 6 gives 400 upright, 7 gives 400 italic and 17, the
    // last, 900 italic.
    const fonts::Style style{.weight = 100 * (i / 2 + 1), .italic = i % 2 == 1};
    // With no known family, 400 and 700 are offered, each upright and italic, so four styles.
    if (family ? family->styles.has(style) : style.weight == 400 || style.weight == 700) {
      found.push_back(style);
    }
  }
  return found;
}

std::vector<Choice> styleChoices() {
  std::vector<Choice> choices;
  for (const fonts::Style style : styles()) choices.push_back({nameOf(style), ""});
  return choices;
}

Choice shownStyle() {
  const TXT_Attributes* now = current();
  // A style is weight and slant together, so no name can be shown if either is lacking.
  if (!now || !now->has(Field::weight) || !now->has(Field::slant)) return {};
  return {nameOf(now->character.types[0].style), ""};
}

void chooseStyle(std::size_t place) {
  // The place counts in the list for the present family, in the order that styleChoices() shows,
  // and must lie within it.
  const fonts::Style style = styles()[place];
  // Both fields are named because a style sets both; with weight alone the slant would not be
  // marked as set.
  change(Fields::ofAllScripts(Field::weight) | Fields::ofAllScripts(Field::slant),
         [&](text::Type& type) { type.style = style; });
}

}  // namespace

void registerTextFields(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(33680,
                       {ChoiceField{{},
                                    150,
                                    &families,
                                    &shownFamily,
                                    [](std::size_t place) { setFamily(families()[place].text); },
                                    &typeFamily}});
  // The place counts in listedSizes(), which sizes() shows unchanged; the points found there are
  // converted before they are set.
  frame.registerFields(
      33682,
      {ChoiceField{{},
                   72,
                   &sizes,
                   &shownSize,
                   [](std::size_t place) { setSize(text::fromPoints(text::listedSizes()[place])); },
                   &typeSize}});
  // Has no function for typed text, unlike the two fields above: a style can be picked from the
  // list only.
  frame.registerFields(33684, {ChoiceField{{}, 100, &styleChoices, &shownStyle, &chooseStyle}});
}
