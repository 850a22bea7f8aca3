// The space between letters, words and lines: moved apart by dragging the size of a text, and
// counted in another unit.
#pragma once

#include "text/Story.h"

namespace text {

struct Height;

/// What the drag changes. The numbers pass between the program and its texts.
enum class Spread : std::uint8_t {
  words = 0,
  lettersAndWords = 1,
  linesAndParagraphs = 2,
  lines = 3,
  letters = 4,
  paragraphs = 5
};

/// As if the whole text had become `factor` times as wide, or as high.
Edit spread(const Story& story, Spread what, double factor);

/// The same distances between lines and paragraphs, below letters that are so high.
void countIn(Spacing& spacing, SpacingUnit unit, const Height& letters);
/// Of all paragraphs that the range touches, each by its first letter.
std::shared_ptr<const Story> countedIn(const Story& story, Range range, SpacingUnit unit);

}  // namespace text
