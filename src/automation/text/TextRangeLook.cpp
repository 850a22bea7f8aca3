// How a stretch of text looks.
#include <optional>

#include "base/Meanwhile.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/Node.h"
#include "fonts/CFM.h"
#include "module/automation/coVGFill.h"
#include "module/automation/coVGOutline.h"
#include "module/automation/text/coVGTextRange.h"
#include "module/docview/WVGDoc.h"
#include "module/selection/text/TextAttributes.h"
#include "names/texts/macro-text.h"
#include "styles/ColourStyles.h"
#include "text/AlikeLetters.h"
#include "text/Commands.h"
#include "text/EachField.h"
#include "text/LanguageNumbers.h"

using text::Field;
using text::Fields;

// For an empty stretch where the selection of the open editor stands, the look comes from the
// stream's selection; otherwise the story is asked.
TXT_Attributes coVGTextRange::attributesOf(text::Range letters) const {
  const bool isTyped = letters.isEmpty() && editor() && stream().GetSelection() == letters;
  return asShown(isTyped ? stream().GetSelectionAttributes() : story()->attributes(letters),
                 node());
}
TXT_Attributes coVGTextRange::attributes() const {
  return attributesOf(letters());
}

void coVGTextRange::apply(const TXT_SetAttributes& wanted) const {
  const TXT_SetAttributes change = suitedTo(node(), wanted);
  // Alignment goes on even when nothing in the suited change is left to set, because align() below
  // works from wanted and not from change.
  if (change.set.isEmpty() && !wanted.has(Field::alignment)) return;
  // Copied before the edit, as align() needs the node as it was before the text changed.
  const document::Node before = data();
  edit([&](TEXT& text) { return text.ApplyAttributes(change); }, letters(),
       [&](document::Draft& draft) {
         if (!isFramed()) align(draft, before, wanted);
       });
}

// Calls next with the look of each alike piece and applies what it returns, so a change can depend
// on what each piece had before. The changes are all gathered before the first one is applied.
void coVGTextRange::applyEach(const Next& next) const {
  const text::Range all = letters();
  std::vector<std::pair<text::Range, TXT_SetAttributes>> changes;
  for (const text::AlikeLetters& piece : alikeLettersOf(*story(), all))
    changes.emplace_back(piece.letters, next(attributesOf(piece.letters)));
  // An empty stretch may yield no pieces; it then gets one change of its own, which also makes
  // front() below valid.
  if (changes.empty()) changes.emplace_back(all, next(attributesOf(all)));
  const TXT_SetAttributes& first = changes.front().second;
  // Two changes are alike when they set the same fields to the same values. Fields that are not
  // set may differ, since they are not applied.
  const auto isLikeFirst = [&](const auto& each) {
    bool isSame = each.second.set == first.set;
    text::eachField([&](Field field, auto access) {
      isSame = isSame && (!first.has(field) || text::isSame(access(each.second), access(first)));
    });
    return isSame;
  };
  // One change for the whole stretch can take the ordinary way through apply().
  if (std::ranges::all_of(changes, isLikeFirst)) return apply(first);
  edit(
      [&](TEXT& text) {
        // Selects each piece in turn within one edit and stops at the first that fails. A piece
        // with nothing to set counts as done.
        const bool isDone = std::ranges::all_of(changes, [&](const auto& each) {
          text.Select(each.first);
          return each.second.set.isEmpty() || text.ApplyAttributes(suitedTo(node(), each.second));
        });
        // The loop leaves the last piece it reached selected, so the whole stretch is selected
        // again, after a failure too.
        text.Select(all);
        return isDone;
      },
      all);
}

void coVGTextRange::forEachLook(const std::function<void()>& call) {
  // While a piece is set, or when there is nothing to divide, call runs just once. This keeps a
  // nested call from dividing the text again.
  if (piece_ || isEmpty()) return call();
  for (const text::AlikeLetters& piece : alikeLettersOf(*story(), range())) {
    // Lives for one turn of the loop, so piece_ names the current stretch only while call runs.
    const Meanwhile<std::optional<text::Range>> here(piece_, piece.letters);
    call();
  }
}

// ---- Letters

namespace {

/// The character set of fonts that hold signs of their own.
constexpr int symbols = 2;

}  // namespace

// Gives the one set that the runs of the range share, or -1 when they differ. An empty range is
// judged by the format for typing at its place.
int coVGTextRange::characterSet() const {
  const auto story = this->story();
  const text::Range range = this->range();
  std::optional<int> all;
  bool isSame = true;
  const auto look = [&](const text::CharacterFormat& format) {
    const text::Type& type = format.type(text::scriptGroup(format.language));
    const auto face = faceNumbered(fontNumber(type.family));
    // A symbol font decides by itself; otherwise the set follows from the language of the run.
    const int own = face && face->isSymbol ? symbols : text::characterSetOf(format.language);
    // The first run is compared with itself through value_or, and each later one with the run
    // before it.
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
  // Only a step between symbols and letters is refused. On ordinary text 2 fails, while other
  // numbers from 0 to 255 pass without changing anything. Mixed text counts as letters here, since
  // characterSet() gives -1 for it.
  if (!range().isEmpty() && (number == symbols) != (characterSet() == symbols))
    com::fail(E_FAIL, texts::macroTextNoCharacterSet, {std::to_string(number)});
}

ComPtr<coVGFill> coVGTextRange::fill() {
  // The functions below may run after this call has returned, so they hold the range through self
  // and not through a bare this.
  const ComPtr<coVGTextRange> self(this);
  const auto read = [self] {
    const TXT_Attributes look = self->attributes();
    const auto& own = self->data().fill;
    if (!look.has(Field::fill)) return fills::Fill();
    // The fill of the letters comes first, then that of the node, then a default one. A fill that
    // the letters do not share has already led to the default above.
    return look.character.fill ? *look.character.fill : own ? *own : fills::Fill();
  };
  const auto write = [self](fills::Fill fill) {
    letGo(fill, *self->document().version().data().colourStyles);
    TXT_SetAttributes look;
    look.character.fill = std::make_shared<const fills::Fill>(std::move(fill));
    // Names the fill as the only field to set, so that apply() leaves the rest of the look alone.
    look.set = {Field::fill};
    self->apply(look);
  };
  const auto forEach = [self](const auto& call) { self->forEachLook(call); };
  return makeCom<coVGFill>(fillOf({self, node(), read, write, forEach}));
}

ComPtr<coVGOutline> coVGTextRange::outline() {
  const ComPtr<coVGTextRange> self(this);
  const auto read = [self] {
    const TXT_Attributes look = self->attributes();
    const auto& own = self->data().outline;
    // The outline of the letters wins, then that of the node; without either there is none.
    if (look.has(Field::outline) && look.character.outline) return *look.character.outline;
    return own ? *own : fills::Outline::none();
  };
  const auto write = [self](fills::Outline outline) {
    letGo(outline, *self->document().version().data().colourStyles);
    TXT_SetAttributes look;
    look.character.outline = std::make_shared<const fills::Outline>(std::move(outline));
    look.set = {Field::outline};
    self->apply(look);
  };
  const auto forEach = [self](const auto& call) { self->forEachLook(call); };
  return makeCom<coVGOutline>(outlineOf({self, node(), read, write, forEach}));
}

// ---- Paragraphs

void coVGTextRange::setLineSpacing(int type, float line, float before, float after) const {
  constexpr double mostPoints = 2000, mostPercent = 72'000;
  // Checked before the number is turned into a SpacingUnit below, which also picks the upper limit
  // for the values.
  needWithin("Type", type, 0, int(text::SpacingUnit::typeSize));
  const bool isInPoints = text::SpacingUnit(type) == text::SpacingUnit::length;
  // The lower limit is -1 because that stands for a value not given.
  for (const float value : {line, before, after})
    needNumber("Spacing", value, -1, isInPoints ? mostPoints : mostPercent);
  // Starts from the present look, so spacings that are not given are already there when the unit
  // changes.
  TXT_SetAttributes look = attributes();
  look::lineSpacingType.put(look, type, units());
  // Each paragraph keeps what is not given, counted anew.
  Fields fields{Field::spacingUnit};
  // Puts in a value and marks its field. A type and a line spacing alone, with both others at -1,
  // mark just spacingUnit and lineSpacing.
  const auto put = [&](const auto& attribute, float value, Field field) {
    if (value < 0) return;
    attribute.put(look, value, units());
    fields.add(field);
  };
  put(look::lineSpacing, line, Field::lineSpacing);
  put(look::spaceBefore, before, Field::spaceBefore);
  put(look::spaceAfter, after, Field::spaceAfter);
  // Replaces the set that came with attributes(); otherwise apply() would write fields that nobody
  // asked to change.
  look.set = fields;
  apply(look);
}

// Gives 1 for a bullet, 2 for a drop cap, 0 for neither and -1 when the paragraphs differ. The
// bullet is asked for first.
int coVGTextRange::paragraphEffect() const {
  const TXT_Attributes look = attributes();
  if (hasBullet(look)) return 1;
  if (hasDropCap(look)) return 2;
  return look.has(Field::bullet) && look.has(Field::dropCap) ? 0 : -1;
}

void coVGTextRange::removeParagraphEffect() const {
  needFramed();
  applyEach([](TXT_Attributes own) {
    // Read before the bullet is switched off, since only paragraphs that had one get their indents
    // fitted again.
    const bool hadBullet = own.paragraph.bullet.isOn;
    // Set ahead of fitIndentsToBullet, because assigning it afterwards would drop any field added
    // there.
    own.set = {Field::bullet, Field::dropCap};
    own.paragraph.bullet.isOn = own.paragraph.dropCap.isOn = false;
    if (hadBullet) fitIndentsToBullet(own, false);
    return own;
  });
}

// Gives all paragraphs of the range the same bullet, built from one look, unlike applyDropCap,
// which works piece by piece. The checks come before anything is changed.
void coVGTextRange::applyBullet(const std::string& symbol, const std::string& font, float size,
                                float offset, com::Width indent, bool hangs) const {
  constexpr double mostPoints = 3000;
  needFramed();
  needNumber("Size", size, 0, mostPoints);
  needNumber("Offset", offset, -mostPoints, mostPoints);
  TXT_SetAttributes look = attributes();
  // The whole bullet is replaced, so members not named here take their defaults. Only the first
  // character of the symbol counts: "ab" gives a, and an empty one gives an exclamation mark. A
  // font that is not installed is stored as an empty name, just like none at all.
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
  applyEach([&](TXT_Attributes own) {
    // The bullet is switched off along with setting the drop cap. If it stayed, paragraphEffect()
    // would still answer 1, as it looks for bullets first.
    own.set = {Field::bullet, Field::dropCap};
    own.paragraph.bullet.isOn = false;
    own.paragraph.dropCap = {
        .isOn = true, .isHanging = hangs, .lines = lines, .distance = distance};
    return own;
  });
}

// ---- Names

namespace {

// Makes the property for one attribute, with a getter and setter of its own. The attribute is a
// reference, so its type has to be stripped before Value can be named.
template <const auto& attribute>
com::Row row() {
  using Value = typename std::remove_cvref_t<decltype(attribute)>::Value;
  using R = coVGTextRange;
  return com::property(attribute.name, &R::get<attribute>, &R::set<attribute, Value>);
}

}  // namespace

// The last three are written out because they have accessors of their own instead of the common
// get and set.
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
  // LineSpacingType can only be read: the unit is changed through SetLineSpacing, together with a
  // value counted in it. The defaults of -1 there are what setLineSpacing skips. ParagraphEffect
  // is likewise read only, and changes through the three methods for effects.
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
