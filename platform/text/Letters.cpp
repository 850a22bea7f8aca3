#include "text/Letters.h"

#include <algorithm>

namespace text {

namespace {

/// A part of a run that lies in the line, all in one direction.
struct Stretch {
  const Shaped::Part* part;
  const GlyphRun* run;
  int begin;  ///< from the start of the piece
  int end;
  std::uint8_t level;
};

/// Brings stretches from reading order into the order from left to right: from the highest level
/// down to 1, what lies on that level or above is turned round.
void order(std::vector<Stretch>& stretches) {
  std::uint8_t highest = 0;
  for (const Stretch& stretch : stretches) highest = std::max(highest, stretch.level);
  for (std::uint8_t level = highest; level > 0; --level) {
    for (auto from = stretches.begin(); from != stretches.end();) {
      if (from->level < level) {
        ++from;
        continue;
      }
      const auto to =
          std::find_if(from, stretches.end(), [&](const Stretch& s) { return s.level < level; });
      std::reverse(from, to);
      from = to;
    }
  }
}

}  // namespace

std::vector<Letter> lettersOf(const LaidLine& line, const LaidParagraph& paragraph) {
  const Shaped& shaped = line.own ? *line.own : *paragraph.shaped;
  const std::uint8_t ownLevel = paragraph.paragraph->format->isRightToLeft ? 1 : 0;
  const bool stands = line.kind != LaidLine::Kind::text;
  const int begin = line.kind == LaidLine::Kind::bullet ? 0 : line.begin;
  const int end = stands ? line.ownText->length() : line.end;
  const int visibleEnd = stands ? end : line.visibleEnd;
  std::vector<Letter> letters;
  if (begin == end) return letters;
  letters.reserve(end - begin);

  std::vector<Stretch> stretches;
  for (const Shaped::Part& part : shaped.parts()) {
    if (part.end() <= begin) continue;
    if (part.begin >= end) break;
    for (const GlyphRun& run : part.piece->runs) {
      const int from = std::max(run.begin, begin - part.begin);
      const int to = std::min(run.end, end - part.begin);
      if (from >= to) continue;
      // Blanks at the end of a line follow the direction of the paragraph.
      const int visible = std::clamp(visibleEnd - part.begin, from, to);
      if (from < visible) stretches.push_back({&part, &run, from, visible, run.level});
      if (visible < to) stretches.push_back({&part, &run, visible, to, ownLevel});
    }
  }
  order(stretches);

  double x = line.along;
  for (const Stretch& stretch : stretches) {
    const Piece& piece = *stretch.part->piece;
    const GlyphRun& run = *stretch.run;
    const bool runsLeft = stretch.level % 2 == 1;
    const auto glyphs =
        std::span(piece.glyphs).subspan(run.firstGlyph, run.lastGlyph - run.firstGlyph);
    const std::size_t firstLetter = letters.size();
    for (int i = stretch.begin; i < stretch.end;) {
      int next = i + 1;
      Letter letter;
      while (!glyphs.empty() && next < stretch.end && !(piece.characters[next].flags & hasGlyph)) {
        if (piece.characters[next].flags & beginsLetter) ++letter.parts;
        ++next;
      }
      letter.begin = stretch.part->begin + i;
      letter.end = stretch.part->begin + next;
      letter.width = piece.characters[i].advance;
      letter.run = &run;
      letter.runsLeft = runsLeft;
      if (run.isTab) {
        for (const TabRoom& tab : line.tabs) {
          if (tab.offset == letter.begin) letter.width = tab.width;
        }
      }
      const bool isStretched = letter.begin >= line.stretchedFrom && letter.end <= visibleEnd;
      if (isStretched) {
        const std::uint8_t flags = piece.characters[i].flags;
        if (flags & isBlank) letter.width += line.blankGap;
        if (letter.width > 0 && !(flags & isJoined) && letter.end < visibleEnd) {
          letter.width += line.letterGap;
        }
      }
      letters.push_back(letter);
      i = next;
    }
    if (runsLeft) std::reverse(letters.begin() + firstLetter, letters.end());
    // Glyphs stand from left to right like the letters, so that both are walked together.
    auto glyph = std::partition_point(glyphs.begin(), glyphs.end(), [&](const Glyph& g) {
      return run.runsLeft() ? g.character >= stretch.end : g.character < stretch.begin;
    });
    for (auto letter = letters.begin() + firstLetter; letter != letters.end(); ++letter) {
      letter->along = x;
      x += letter->width;
      const auto from = glyph;
      double width = 0;
      for (; glyph != glyphs.end() && glyph->character + stretch.part->begin == letter->begin;
           ++glyph) {
        width += glyph->advance * run.scale;
      }
      letter->glyphs = {from, glyph};
      letter->glyphsFrom = runsLeft ? letter->width - width : 0;
    }
  }
  // The blanks behind a line that runs to the left stand before it.
  if (ownLevel == 1) {
    double before = 0;
    for (const Letter& letter : letters) {
      if (letter.begin < visibleEnd) break;
      before += letter.width;
    }
    for (Letter& letter : letters) letter.along -= before;
  }
  return letters;
}

}  // namespace text
