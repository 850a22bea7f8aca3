/*
 * Cuts pieces of stories loose and fits them to stand alone: the first paragraph loses its bullet
 * and first indent, the last line is filled, and a bullet can be turned into letters. The story
 * passed in stays as it is, and what comes back is a new one. `excerpt` uses `withoutBeginning` by
 * itself when its range starts inside a paragraph, but leaves `withoutEnd` to the caller.
 */
#include "text/Excerpt.h"

#include "base/Text.h"
#include "text/Layout.h"
#include "text/Lines.h"

namespace text {

std::vector<int> hyphensIn(const Layout& layout, int frame) {
  std::vector<int> letters;
  // A hyphen at a divided word has this sign and the position of the letter it follows.
  for (const PlacedGlyph& glyph : layout.contents(frame).glyphs) {
    // Those of a tab only lead to its end.
    if (glyph.sign == U'-' && layout.story()->characterAt(glyph.position) != U'\t')
      letters.push_back(glyph.position);
  }
  return letters;
}

std::shared_ptr<const Story> withoutBeginning(const Story& story, int position) {
  const auto goOn = [](ParagraphFormat& format) {
    format.indents.first = format.indents.left;
    format.bullet.isOn = format.dropCap.isOn = false;
  };
  return story.reformatParagraphs({position, position}, goOn).story;
}

std::shared_ptr<const Story> withoutEnd(const Story& story, int position) {
  // The lines that were broken by hand would be filled as well.
  constexpr char32_t breaks[] = {lineBreak, columnBreak, 0};
  const Paragraph& paragraph = story.paragraph(story.place(position).paragraph);
  // The search reads `breaks` up to its closing 0, so another break has to go before that.
  if (paragraph.characters.find_first_of(breaks) != std::u32string::npos)
    return std::make_shared<const Story>(story);
  const auto fill = [](ParagraphFormat& format) {
    if (format.alignment == Alignment::full) format.alignment = Alignment::forced;
  };
  return story.reformatParagraphs({position, position}, fill).story;
}

std::shared_ptr<const Story> withWrittenBullet(const Story& story, int paragraph) {
  const Paragraph& in = story.paragraph(paragraph);
  const Bullet& bullet = in.format->bullet;
  CharacterFormat look = lookOf(bullet, *in.formatAt(0));
  // From units to millionths of the type size: a shift of 1000 at size 4000 gives 250000.
  look.verticalShift = toUnit(double(bullet.shift) / look.types[0].size * whole);
  const int start = story.position({paragraph, in.opening()});
  return story
      .replace({start, start}, toUtf8(std::u32string{bullet.character, U'\t'}),
               std::make_shared<const CharacterFormat>(std::move(look)))
      .story;
}

std::shared_ptr<const Story> excerpt(const Story& story, Range range) {
  TXT_SetAttributes whole = story.attributes({range.begin, range.begin});
  // Only these two are applied on top; the formats come in with the new story itself.
  whole.set = {Field::verticalWriting, Field::lineBreakRules};
  const Edit empty = Story(whole.character, whole.paragraph).apply({}, whole);
  const auto words = empty.story->replace({}, story.copy(range)).story;
  const Place begin = story.place(range.begin);
  // A range that starts at the opening or before it misses nothing of the paragraph, so its bullet
  // and first indent stay.
  const bool isBeginning = begin.offset <= story.paragraph(begin.paragraph).opening();
  return isBeginning ? words : withoutBeginning(*words, 0);
}

}  // namespace text
