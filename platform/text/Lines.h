// Paragraphs set into lines, each in its place.
#pragma once

#include <memory>
#include <vector>

#include "text/Area.h"
#include "text/LineBreaking.h"

namespace text {

/// Where setting goes on.
struct Pen {
  int frame = 0;
  int column = 0;
  /// How many of the free stretches beside each other at `depth` are used up; 0 for a new line.
  int stretch = 0;
  bool isAtTop = true;  ///< no line stands in the column yet
  double depth = 0;     ///< of the last baseline
  double gap = 0;       ///< that the paragraph before wants below it

  friend bool operator==(const Pen&, const Pen&) = default;
};

struct LaidLine {
  enum class Kind : std::uint8_t { text, bullet, dropCap };

  Kind kind = Kind::text;
  bool hasHyphen = false;
  Pen start;  ///< the pen before this line
  int frame = 0;
  int column = 0;
  int begin = 0;  ///< offsets in the paragraph
  int end = 0;
  int visibleEnd = 0;  ///< without the blanks at its end
  /// Justified lines stretch from here on; the blanks by one amount, all letters by another.
  int stretchedFrom = 0;
  float blankGap = 0;
  float letterGap = 0;
  double along = 0;  ///< where the visible text begins, on the left
  double depth = 0;  ///< of the baseline
  double width = 0;  ///< of the visible text
  Height height;
  std::vector<TabRoom> tabs;
  std::shared_ptr<const Shaped> own;         ///< null where it is a part of the paragraph's
  std::shared_ptr<const Paragraph> ownText;  ///< of bullets and drop caps
};

struct LaidParagraph {
  std::shared_ptr<const Paragraph> paragraph;
  std::shared_ptr<const Shaped> shaped;
  std::vector<LaidLine> lines;
  Pen start;
  Pen end;
  bool isComplete = true;  ///< false where the frames ended before it

  int extent() const { return 1; }
  int textEnd() const { return lines.empty() ? 0 : lines.back().end; }
};

/// Of a bullet before letters that look so. Its shift is not in it.
CharacterFormat lookOf(const Bullet& bullet, CharacterFormat letters);

/// Sets a paragraph from a pen on. An older version of it saves work, most when it was set in the
/// same areas; it may be null.
std::shared_ptr<const LaidParagraph> laid(const std::shared_ptr<const Paragraph>& paragraph,
                                          const Pen& start, const std::vector<Area>& areas,
                                          const ShapingRules& rules, const LaidParagraph* old,
                                          bool isInSameAreas);

}  // namespace text
