// Letters of a text that look as a search asks for.
#pragma once

#include <algorithm>

#include "document/Node.h"
#include "module/finding/CFindInfo.h"
#include "text/Story.h"

namespace finding {

/// Calls `see(letters, format, paragraph)` for each stretch of letters in a range that look the
/// same. An empty paragraph counts as one.
template <class See>
void eachStretch(const text::Story& story, text::Range range, See&& see) {
  const int last = story.place(range.end).paragraph;
  for (int i = story.place(range.begin).paragraph; i <= last; ++i) {
    const text::Paragraph& paragraph = story.paragraph(i);
    const int start = story.position({i, 0});
    int begin = 0;
    for (const text::Run& run : paragraph.runs) {
      const text::Range letters{std::max(start + begin, range.begin),
                                std::min(start + run.end, range.end)};
      begin = run.end;
      if (!letters.isEmpty() || paragraph.length() == 0) see(letters, *run.format, paragraph);
    }
  }
}

bool hasWords(const std::string& text, const std::string& wanted, bool matchesCase);

/// Whether some letters of the frame have all of it, and say the words if any are asked for.
bool hasLetters(const LetterTest& test, const document::Node& text);

/// Text on a curve has a place on it instead.
text::Alignment alignmentOf(const document::Node& text, const text::Paragraph& paragraph);

/// Whether a format is that of the test; the size is compared as it is seen under a transformation.
bool suits(const LetterTest& test, const text::CharacterFormat& letters,
           const Matrix& transformation);
bool suits(const LetterTest& test, const text::Type& type, const Matrix& transformation);

}  // namespace finding
