// The letters of a set line from left to right: what drawing, caret, mouse and selection all go by.
#pragma once

#include <span>

#include "text/Lines.h"

namespace text {

/// One letter with all that combines with it, several in a ligature, or a tab.
struct Letter {
  int begin = 0;  ///< offsets in the paragraph
  int end = 0;
  double along = 0;  ///< its left edge in the line's flow
  double width = 0;
  const GlyphRun* run = nullptr;
  std::span<const Glyph> glyphs;
  double glyphsFrom = 0;  ///< room before the glyphs, where the text runs to the left
  int parts = 1;          ///< letters in a ligature
  bool runsLeft = false;

  double right() const { return along + width; }
  /// Where the caret stands before the character at an offset, or behind the last for `end`.
  double edge(int offset) const {
    double part = offset <= begin ? 0 : 1;
    if (parts > 1 && offset > begin && offset < end) part = double(offset - begin) / (end - begin);
    return along + width * (runsLeft ? 1 - part : part);
  }
};

/// All letters of a line in visual order, the blanks at its end as well.
std::vector<Letter> lettersOf(const LaidLine& line, const LaidParagraph& paragraph);

}  // namespace text
