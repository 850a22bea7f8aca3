#include "text/Search.h"

#include <unicode/uchar.h>

#include <algorithm>

#include "text/Plain.h"

namespace text {

std::optional<Range> find(const Story& story, std::string_view wanted, int from, bool matchesCase) {
  const auto folded = [matchesCase](char32_t c) {
    if (c == lineBreak || c == columnBreak) return U'\n';
    return matchesCase ? c : char32_t(u_foldCase(UChar32(c), U_FOLD_CASE_DEFAULT));
  };
  std::u32string letters = cleaned(wanted, true).front();
  std::ranges::transform(letters, letters.begin(), folded);
  if (letters.empty()) return std::nullopt;

  const Place start = story.place(from);
  int position = std::clamp(from, 0, story.length()) - start.offset;
  for (int i = start.paragraph; i < story.paragraphCount(); ++i) {
    const std::u32string& text = story.paragraph(i).characters;
    // What stands behind an offset of this paragraph, over the ends of paragraphs.
    const auto standsAt = [&](int offset) {
      int paragraph = i;
      for (const char32_t letter : letters) {
        if (paragraph >= story.paragraphCount()) return false;
        const std::u32string& in = story.paragraph(paragraph).characters;
        const bool isEnd = offset == int(in.size());
        if (letter != (isEnd ? U'\n' : folded(in[offset]))) return false;
        offset = isEnd ? 0 : offset + 1;
        paragraph += isEnd ? 1 : 0;
      }
      // The last paragraph has no break behind it.
      return paragraph < story.paragraphCount();
    };
    for (int offset = i == start.paragraph ? start.offset : 0; offset <= int(text.size());
         ++offset) {
      if (standsAt(offset)) {
        return Range{position + offset, position + offset + int(letters.size())};
      }
    }
    position += story.paragraph(i).extent();
  }
  return std::nullopt;
}

}  // namespace text
