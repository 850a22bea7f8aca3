// How a stretch of text looks.
#include <optional>

#include "base/Text.h"
#include "document/Node.h"
#include "fonts/CFM.h"
#include "module/automation/coVGFill.h"
#include "module/automation/coVGOutline.h"
#include "module/automation/text/coVGTextRange.h"
#include "module/docview/WVGDoc.h"
#include "module/selection/text/TextAttributes.h"
#include "names/texts/macro-text.h"
#include "text/Commands.h"
#include "text/LanguageNumbers.h"

using text::Field;
using text::Fields;

TXT_Attributes coVGTextRange::attributes() const {
  const text::Range range = this->range();
  const bool isTyped = range.isEmpty() && editor() && stream().GetSelection() == range;
  return isTyped ? stream().GetSelectionAttributes() : story()->attributes(range);
}
void coVGTextRange::apply(const TXT_SetAttributes& change) const {
  if (change.set.isEmpty()) return;
  const document::Node before = data();
  const bool isAligned = change.has(Field::alignment) && !isFramed();
  edit(
      [&](TEXT& text) {
        if (!text.ApplyAttributes(change)) return false;
        return !isAligned || document()
                                 .edit([&](document::Draft& draft) {
                                   align(draft, before, change);
                                   return Result();
                                 })
                                 .ok();
      },
      range());
}

// ---- Letters

namespace {

/// The character set of fonts that hold signs of their own.
constexpr int symbols = 2;

}  // namespace

int coVGTextRange::characterSet() const {
  const auto story = this->story();
  const text::Range range = this->range();
  std::optional<int> all;
  bool isSame = true;
  const auto look = [&](const text::CharacterFormat& format) {
    const text::Type& type = format.type(text::scriptGroup(format.language));
    const auto face = faceNumbered(fontNumber(type.family));
    const int own = face && face->isSymbol ? symbols : text::characterSetOf(format.language);
    isSame = isSame && all.value_or(own) == own;
    all = own;
  };
  if (range.isEmpty()) look(*story->typingFormat(range.begin));
  for (const auto& paragraph : story->copy(range).paragraphs)
    for (const text::Run& run : paragraph->runs) look(*run.format);
  return isSame ? *all : -1;
}

/// Fonts have the letters of all languages: there is nothing else to choose. Only symbols are no
/// letters.
void coVGTextRange::setCharacterSet(int number) const {
  constexpr int last = 0xFF;
  needWithin("CharSet", number, 0, last);
  if (!range().isEmpty() && (number == symbols) != (characterSet() == symbols))
    com::fail(E_FAIL, texts::macroTextNoCharacterSet, {std::to_string(number)});
}

ComPtr<coVGFill> coVGTextRange::fill() {
  const ComPtr<coVGTextRange> self(this);
  const auto read = [self] {
    const TXT_Attributes look = self->attributes();
    const auto& own = self->data().fill;
    if (!look.has(Field::fill)) return fills::Fill();
    return look.character.fill ? *look.character.fill : own ? *own : fills::Fill();
  };
  const auto write = [self](fills::Fill fill) {
    TXT_SetAttributes look;
    look.character.fill = std::make_shared<const fills::Fill>(std::move(fill));
    look.set = {Field::fill};
    self->apply(look);
  };
  return makeCom<coVGFill>(fillOf(self, node(), read, write));
}

ComPtr<coVGOutline> coVGTextRange::outline() {
  const ComPtr<coVGTextRange> self(this);
  const auto read = [self] {
    const TXT_Attributes look = self->attributes();
    const auto& own = self->data().outline;
    if (look.has(Field::outline) && look.character.outline) return *look.character.outline;
    return own ? *own : fills::Outline::none();
  };
  const auto write = [self](fills::Outline outline) {
    TXT_SetAttributes look;
    look.character.outline = std::make_shared<const fills::Outline>(std::move(outline));
    look.set = {Field::outline};
    self->apply(look);
  };
  return makeCom<coVGOutline>(outlineOf(self, node(), read, write));
}

// ---- Paragraphs

void coVGTextRange::setLineSpacing(int type, float line, float before, float after) const {
  constexpr double mostPoints = 2000, mostPercent = 72'000;
  needWithin("Type", type, 0, int(text::SpacingUnit::typeSize));
  const bool isInPoints = text::SpacingUnit(type) == text::SpacingUnit::length;
  for (const float value : {line, before, after})
    needNumber("Spacing", value, -1, isInPoints ? mostPoints : mostPercent);
  TXT_SetAttributes look = attributes();
  look::lineSpacingType.put(look, type, units());
  // Each paragraph keeps what is not given, counted anew.
  Fields fields{Field::spacingUnit};
  const auto put = [&](const auto& attribute, float value, Field field) {
    if (value < 0) return;
    attribute.put(look, value, units());
    fields.add(field);
  };
  put(look::lineSpacing, line, Field::lineSpacing);
  put(look::spaceBefore, before, Field::spaceBefore);
  put(look::spaceAfter, after, Field::spaceAfter);
  look.set = fields;
  apply(look);
}

int coVGTextRange::paragraphEffect() const {
  const TXT_Attributes look = attributes();
  if (hasBullet(look)) return 1;
  if (hasDropCap(look)) return 2;
  return look.has(Field::bullet) && look.has(Field::dropCap) ? 0 : -1;
}

void coVGTextRange::removeParagraphEffect() const {
  needFramed();
  TXT_SetAttributes look = attributes();
  const bool hadBullet = look.paragraph.bullet.isOn;
  look.set = {Field::bullet, Field::dropCap};
  look.paragraph.bullet.isOn = look.paragraph.dropCap.isOn = false;
  if (hadBullet) fitIndentsToBullet(look, false);
  apply(look);
}

void coVGTextRange::applyBullet(const std::string& symbol, const std::string& font, float size,
                                float offset, com::Width indent, bool hangs) const {
  constexpr double mostPoints = 3000;
  needFramed();
  needNumber("Size", size, 0, mostPoints);
  needNumber("Offset", offset, -mostPoints, mostPoints);
  TXT_SetAttributes look = attributes();
  look.paragraph.bullet = {.isOn = true,
                           .family = font.empty() ? font : installedFamily(font).value_or(""),
                           .character = symbol.empty() ? U'!' : toUtf32(symbol).front(),
                           .size = text::fromPoints(size),
                           .shift = text::fromPoints(offset)};
  look.paragraph.indents.bullet = indent;
  look.set = {Field::bullet, Field::bulletIndent};
  fitIndentsToBullet(look, hangs);
  apply(look);
}

void coVGTextRange::applyDropCap(int lines, com::Width distance, bool hangs) const {
  needFramed();
  needWithin("Lines", lines, 2, 10);
  TXT_SetAttributes look = attributes();
  look.set = {Field::bullet, Field::dropCap};
  look.paragraph.bullet.isOn = false;
  look.paragraph.dropCap = {.isOn = true, .isHanging = hangs, .lines = lines, .distance = distance};
  apply(look);
}

// ---- Names

namespace {

template <const auto& attribute>
com::Row row() {
  using Value = typename std::remove_cvref_t<decltype(attribute)>::Value;
  using R = coVGTextRange;
  return com::property(attribute.name, &R::get<attribute>, &R::set<attribute, Value>);
}

}  // namespace

std::vector<com::Row> coVGTextRange::letterRows() {
  using R = coVGTextRange;
  return {row<look::style>(),
          row<look::bold>(),
          row<look::italic>(),
          row<look::underline>(),
          row<look::strikeout>(),
          row<look::overline>(),
          row<look::font>(),
          row<look::size>(),
          row<look::script>(),
          row<look::effect>(),
          row<look::angle>(),
          row<look::shiftAcross>(),
          row<look::shiftUp>(),
          row<look::kerning>(),
          row<look::language>(),
          com::property("CharSet", &R::characterSet, &R::setCharacterSet),
          com::property("Fill", &R::fill),
          com::property("Outline", &R::outline)};
}

std::vector<com::Row> coVGTextRange::paragraphRows() {
  using R = coVGTextRange;
  using com::method;
  return {row<look::alignment>(),
          row<look::firstLineIndent>(),
          row<look::leftIndent>(),
          row<look::rightIndent>(),
          row<look::smallestWordSpacing>(),
          row<look::largestWordSpacing>(),
          row<look::largestCharacterSpacing>(),
          row<look::wordSpacing>(),
          row<look::characterSpacing>(),
          row<look::spaceBefore>(),
          row<look::spaceAfter>(),
          row<look::lineSpacing>(),
          com::property("LineSpacingType", &R::get<look::lineSpacingType>),
          method("SetLineSpacing", &R::setLineSpacing,
                 "Type, LineSpacing, SpaceBefore=-1, SpaceAfter=-1"),
          row<look::usesHyphenation>(),
          row<look::breaksCapitalised>(),
          row<look::hyphenationZone>(),
          row<look::shortestWord>(),
          row<look::lettersBefore>(),
          row<look::lettersAfter>(),
          com::property("ParagraphEffect", &R::paragraphEffect),
          row<look::dropCapLines>(),
          row<look::dropCapDistance>(),
          row<look::dropCapHangs>(),
          row<look::bulletFont>(),
          row<look::bulletSymbol>(),
          row<look::bulletSize>(),
          row<look::bulletOffset>(),
          row<look::bulletIndent>(),
          row<look::bulletHangs>(),
          method("RemoveParagraphEffect", &R::removeParagraphEffect),
          method("ApplyBulletEffect", &R::applyBullet,
                 "Symbol, Font, Size, Offset, Indent, HangingIndent"),
          method("ApplyDropCapEffect", &R::applyDropCap, "Lines, Distance, Hanging")};
}
