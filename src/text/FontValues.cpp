// Font, size and style of the current text. The Latin type stands for those of all scripts.

#include <algorithm>
#include <set>

#include "application/text/TextPreferences.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/TextFrames.h"
#include "fonts/Library.h"
#include "module/docview/WVGDoc.h"
#include "module/text/TextValues.h"
#include "text/Sizes.h"
#include "text/Survey.h"
#include "tools/base/Pointing.h"
#include "tools/base/StateMachine.h"

namespace text_values {

namespace {

using framework::Choice;
using text::Field;
using text::Fields;

/// Null where the texts differ in that.
const text::Type* typeWith(Field field) {
  return current() && current()->has(field) ? &current()->character.types[0] : nullptr;
}

template <class Value>
void set(Fields fields, Value text::Type::*member, const Value& value) {
  change(fields, [&](TXT_Attributes& all) {
    for (text::Type& type : all.character.types) type.*member = value;
  });
}

// Font

std::set<std::string> CollectDocumentFonts(const document::Version& version) {
  std::set<std::string> names;
  const auto collect = [&](const auto& self, const document::Node& node) -> void {
    if (isText(node) && node.details->frame == 0) {
      for (const auto& [name, styles] : text::fontsOf(*node.details->story)) names.insert(name);
    }
    version.forEachChild(node, [&](const document::Node& child) { self(self, child); });
  };
  for (const auto root : {document::pagesRoot, document::masterRoot})
    collect(collect, *version.find(root));
  if (names.erase("") > 0) names.insert(fonts::Library::installed().defaultFamily());
  return names;
}

/// Those of the drawing first, the missing ones among them with a warning.
std::vector<Choice> families() {
  const fonts::Library& library = fonts::Library::installed();
  std::vector<Choice> choices;
  if (const WVGDoc* const document = GetActiveVGDoc()) {
    for (const std::string& name : CollectDocumentFonts(document->version())) {
      choices.push_back({name, library.family(name) ? "draw-text" : "dialog-warning"});
    }
  }
  for (const fonts::Family& family : library.families()) choices.push_back({family.name, ""});
  return choices;
}

void setFamily(const std::string& name) {
  set(Fields::ofAllScripts(Field::family), &text::Type::family, name);
}

/// The beginning of a name is enough.
Result typeFamily(const std::string& name) {
  const fonts::Library& library = fonts::Library::installed();
  if (const auto family = library.family(name)) return setFamily(family->name), Result();
  for (const fonts::Family& family : library.families()) {
    if (name.empty() || !startsWithIgnoringCase(family.name, name)) continue;
    setFamily(family.name);
    return {};
  }
  return Result::failure(loadString("font.notInstalled"));
}

// Size

constexpr std::int16_t webSizes[] = {8, 10, 12, 14, 18, 24, 36};

std::string textOfSize(std::int32_t size) {
  return units::format(size, textPreferences().GetDefaultTextUnit(), {.decimals = 2});
}

void setSize(double size) {
  set(Fields::ofAllScripts(Field::size), &text::Type::size, toUnit(size));
}

Result typeSize(const std::string& text) {
  const auto size = units::parse(text, textPreferences().GetDefaultTextUnit(), {},
                                 {text::smallestSize, text::largestSize + 1});
  if (size) setSize(std::min<double>(*size, text::largestSize));
  return size.result();
}

/// By how much a free text will grow that is being stretched.
double heightInHand() {
  const SelectionPreview* preview = SMGetPreview();
  const document::Node* only = preview ? tools::onlySelected(*GetActiveVGDoc()) : nullptr;
  return only && only->pathType == document::PathType::artisticText
             ? std::abs(preview->change.yScale())
             : 1;
}

/// `name` makes a line of the list of a size and its place.
template <class Name>
ChoiceField sizesOf(std::span<const std::int16_t> points, Name name) {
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
                const text::Type* const type = typeWith(Field::size);
                return type ? Choice{name(toUnit(type->size * heightInHand())), ""} : Choice();
              },
          .choose = [=](std::size_t place) { setSize(text::fromPoints(points[place])); }};
}

// Style

std::string nameOf(fonts::Style style) {
  const std::string weight = loadString("font.weight" + std::to_string(style.weight));
  if (!style.italic) return weight;
  const std::string italic = loadString("font.italic");
  return style.weight == 400 ? italic : weight + " " + italic;
}

std::vector<fonts::Style> styles() {
  const text::Type* const type = typeWith(Field::family);
  const auto family = type ? fonts::Library::installed().family(type->family) : nullptr;
  std::vector<fonts::Style> found;
  for (int weight = 100; weight <= 900; weight += 100) {
    for (const bool italic : {false, true}) {
      const fonts::Style style{weight, italic};
      if (family ? family->styles.has(style) : weight == 400 || weight == 700)
        found.push_back(style);
    }
  }
  return found;
}

}  // namespace

ChoiceField family() {
  return {
      .label = {},
      .width = 150,
      .choices = &families,
      .shown =
          [] {
            return typeWith(Field::family) ? Choice{typeWith(Field::family)->family, ""} : Choice();
          },
      .choose = [](std::size_t place) { setFamily(families()[place].text); },
      .type = &typeFamily};
}

ChoiceField size() {
  ChoiceField field = sizesOf(text::listedSizes(), &textOfSize);
  field.type = &typeSize;
  return field;
}

ChoiceField webSize() {
  return sizesOf(webSizes, [](std::int32_t size) {
    const auto nearest = std::ranges::min_element(
        webSizes, {}, [&](int points) { return std::abs(text::fromPoints(points) - size); });
    return std::to_string(nearest - webSizes + 1) + " (" + textOfSize(text::fromPoints(*nearest)) +
           ")";
  });
}

ChoiceField style() {
  return {.label = {},
          .width = 100,
          .choices =
              [] {
                std::vector<Choice> choices;
                for (const fonts::Style each : styles()) choices.push_back({nameOf(each), ""});
                return choices;
              },
          .shown =
              [] {
                const text::Type* const type = typeWith(Field::weight);
                return type && typeWith(Field::slant) ? Choice{nameOf(type->style), ""} : Choice();
              },
          .choose =
              [](std::size_t place) {
                set(Fields::ofAllScripts(Field::weight) | Fields::ofAllScripts(Field::slant),
                    &text::Type::style, fonts::Style(styles()[place]));
              }};
}

}  // namespace text_values
