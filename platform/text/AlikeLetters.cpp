/*
 * Walks the paragraphs that a range touches and cuts their runs to it, with one piece for each run
 * that keeps letters.
 */
#include "text/AlikeLetters.h"

#include <algorithm>

namespace text {

std::vector<AlikeLetters> alikeLettersOf(const Story& story, Range range) {
  std::vector<AlikeLetters> pieces;
  const int last = story.place(range.end).paragraph;
  for (int i = story.place(range.begin).paragraph; i <= last; ++i) {
    const Paragraph& paragraph = story.paragraph(i);
    int begin = story.position({i, 0});
    for (const Run& run : paragraph.runs) {
      const int end = story.position({i, run.end});
      const Range letters{std::max(begin, range.begin), std::min(end, range.end)};
      // Without the second condition an empty paragraph would vanish with its format.
      if (!letters.isEmpty() || paragraph.length() == 0) pieces.push_back({letters, run.format});
      begin = end;
    }
  }
  return pieces;
}

}  // namespace text
