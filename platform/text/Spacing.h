// Letters, words and lines moved apart by dragging the size of a text, without changing its
// letters.
#pragma once

#include "text/Story.h"

namespace text {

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

}  // namespace text
