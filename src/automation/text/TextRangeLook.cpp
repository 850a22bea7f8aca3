// How a stretch of text looks.
#include <optional>

#include "base/Text.h"
#include "document/Node.h"
#include "fonts/CFM.h"
#include "module/automation/OneByOne.h"
#include "module/automation/coVGFill.h"
#include "module/automation/coVGOutline.h"
#include "module/automation/text/coVGTextRange.h"
#include "module/docview/WVGDoc.h"
#include "module/selection/text/TextAttributes.h"
#include "names/texts/macro-text.h"
#include "text/AlikeLetters.h"
#include "text/Commands.h"
#include "text/LanguageNumbers.h"

using text::Field;
using text::Fields;

TXT_Attributes coVGTextRange::attributes() const {
  const text::Range range = this->range();
  const bool isTyped = range.isEmpty() && editor() && stream().GetSelection() == range;
  return asShown(isTyped ? stream().GetSelectionAttributes() : story()->attributes(range), node());
}
void coVGTextRange::apply(const TXT_SetAttributes& change) const {
  if (change.set.isEmpty()) return;
  const document::Node before = data();
  const bool isAligned = change.has(Field::alignment) && !isFramed();
  edit(
      [&](TEXT& text) {
        if (!text.ApplyAttributes(suitedTo(node(), change))) return false;
        return !isAligned || document()
                                 .edit([&](document::Draft& draft) {
                                   align(draft, before, change);
                                   return Result();
                                 })
                                 .ok();
      },
      range());
}

void coVGTextRange::applyToEach(const std::function<void(TXT_SetAttributes& own)>& change) const {
  const text::Range range = this->range();
  const auto story = this->story();
  // Neighbours often have the same format.
  std::vector<text::Range> alike;
  const auto paragraphAt = [&](int position) { return story->place(position).paragraph; };
  const int first = paragraphAt(range.begin);
  const int last = range.isEmpty() ? first : paragraphAt(range.end - 1);
  for (int i = first; i <= last; ++i) {
    const int start = story->position({i, 0});
    const text::Range own{std::max(start, range.begin),
                          std::min(start + story->paragraph(i).length(), range.end)};
    const bool isLikeLast =
        i > first && *story->paragraph(i).format == *story->paragraph(i - 1).format;
    if (isLikeLast)
      alike.back().end = own.end;
    else
      alike.push_back(own);
  }
  if (alike.size() < 2) {
    TXT_SetAttributes look = attributes();
    change(look);
    return apply(look);
  }
  std::vector<TXT_SetAttributes> looks;
  for (const text::Range& stretch : alike) {
    looks.push_back(asShown(story->attributes(stretch), node()));
    change(looks.back());
  }
  const auto isEmpty = [](const TXT_SetAttributes& look) { return look.set.isEmpty(); };
  if (std::ranges::all_of(looks, isEmpty)) return;
  edit(
      [&](TEXT& text) {
        bool isDone = true;
        text.BeginChange();
        for (std::size_t i = 0; i < alike.size(); ++i) {
          if (isEmpty(looks[i])) continue;
          text.Select(alike[i]);
          isDone = isDone && text.ApplyAttributes(suitedTo(node(), looks[i]));
        }
        text.EndChange();
        text.Select(range);
        return isDone;
      },
      range);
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

namespace {

/// The fill or the outline of a stretch. Letters that differ in it each get what the macro makes of
/// their own.
template <class Value>
class LookOfLetters {
 public:
  using Look = std::shared_ptr<const Value>;

  LookOfLetters(ComPtr<coVGTextRange> letters, Field field, Look text::CharacterFormat::*ofLetters,
                Look document::Node::*ofText, Value none)
      : letters_(std::move(letters)),
        field_(field),
        ofLetters_(ofLetters),
        ofText_(ofText),
        none_(std::move(none)) {}

  Value read() const {
    if (const Value* const given = each_.given()) return *given;
    if (each_.object()) return seen(looks_[each_.object() - 1]);
    const TXT_Attributes look = letters_->attributes();
    return look.has(field_) ? seen(look.character.*ofLetters_) : none_;
  }
  /// `isWhole`: also for letters that have none yet, where others have one.
  void write(Value value, bool isWhole) {
    if (!each_.object()) return letters_->apply(changeTo(std::move(value)));
    isWhole_ = isWhole_ || (isWhole && !read().isNone());
    each_.give(std::move(value));
  }
  void forEachPart(const std::function<void()>& call) {
    const text::Range range = letters_->range();
    const auto pieces = alikeLettersOf(*letters_->story(), range);
    looks_.clear();
    // They are numbered from 1.
    std::vector<document::NodeId> numbers;
    const auto numberOf = [&](const text::AlikeLetters& piece) {
      const Look& own = (*piece.format).*ofLetters_;
      const auto isSame = [&](const Look& other) {
        return own == other || (own && other && *own == *other);
      };
      return document::NodeId(std::ranges::find_if(looks_, isSame) - looks_.begin()) + 1;
    };
    for (const text::AlikeLetters& piece : pieces) {
      if (numberOf(piece) <= looks_.size()) continue;
      looks_.push_back((*piece.format).*ofLetters_);
      numbers.push_back(looks_.size());
    }
    if (looks_.size() < 2) return call();
    isWhole_ = false;
    auto gifts = each_.run(numbers, call);
    const auto isBare = [&](const auto& gift) { return seen(looks_[gift.object - 1]).isNone(); };
    if (!isWhole_ && !std::ranges::all_of(gifts, isBare)) std::erase_if(gifts, isBare);
    if (gifts.empty()) return;
    const auto change = [&](TEXT& text) {
      bool isDone = true;
      text.BeginChange();
      for (const text::AlikeLetters& piece : pieces) {
        const auto gift = std::ranges::find(gifts, numberOf(piece), &OneByOne<Value>::Gift::object);
        if (gift == gifts.end()) continue;
        text.Select(piece.letters);
        isDone = isDone && text.ApplyAttributes(changeTo(gift->value));
      }
      text.EndChange();
      text.Select(range);
      return isDone;
    };
    letters_->edit(change, range);
  }

 private:
  /// Letters without a look of their own show that of their text.
  Value seen(const Look& own) const {
    const Look& shown = own ? own : letters_->data().*ofText_;
    return shown ? *shown : none_;
  }
  TXT_SetAttributes changeTo(Value value) const {
    TXT_SetAttributes look;
    look.character.*ofLetters_ = std::make_shared<const Value>(std::move(value));
    look.set = {field_};
    return look;
  }

  const ComPtr<coVGTextRange> letters_;
  const Field field_;
  Look text::CharacterFormat::*const ofLetters_;
  Look document::Node::*const ofText_;
  const Value none_;
  std::vector<Look> looks_;
  OneByOne<Value> each_;
  bool isWhole_ = false;
};

}  // namespace

ComPtr<coVGFill> coVGTextRange::fill() {
  const ComPtr<coVGTextRange> self(this);
  const auto look = std::make_shared<LookOfLetters<fills::Fill>>(
      self, Field::fill, &text::CharacterFormat::fill, &document::Node::fill, fills::Fill());
  return makeCom<coVGFill>(
      fillOf(self, node(),
             {.read = [look] { return look->read(); },
              .write = [look](fills::Fill fill) { look->write(std::move(fill), true); },
              .forEachPart = [look](const auto& call) { look->forEachPart(call); }}));
}

ComPtr<coVGOutline> coVGTextRange::outline() {
  const ComPtr<coVGTextRange> self(this);
  const auto look = std::make_shared<LookOfLetters<fills::Outline>>(
      self, Field::outline, &text::CharacterFormat::outline, &document::Node::outline,
      fills::Outline::none());
  return makeCom<coVGOutline>(
      outlineOf(self, node(),
                {.read = [look] { return look->read(); },
                 .write =
                     [look](fills::Outline outline, WOutlineFlags parts) {
                       look->write(std::move(outline), parts.has(WOutlineFlags::type));
                     },
                 .forEachPart = [look](const auto& call) { look->forEachPart(call); }}));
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
  applyToEach([](TXT_SetAttributes& look) {
    const bool hadBullet = look.paragraph.bullet.isOn;
    look.set = {Field::bullet, Field::dropCap};
    look.paragraph.bullet.isOn = look.paragraph.dropCap.isOn = false;
    if (hadBullet) fitIndentsToBullet(look, false);
  });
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
