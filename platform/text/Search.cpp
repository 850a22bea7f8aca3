/*
 * Looks for letters in a story by trying one offset after another, paragraph by paragraph, from a
 * given position on. Both sides go through the same folding, and a match may run on into the next
 * paragraphs, because the end of a paragraph counts as a line feed.
 */
#include "text/Search.h"

#include <unicode/uchar.h>

#include <algorithm>

#include "text/Plain.h"

namespace text {

std::optional<Range> find(const Story& story, std::string_view wanted, int from, bool matchesCase) {
  std::u32string letters = cleaned(wanted, true).front();
  constexpr char32_t fixedBlank = U'\u00A0';
  // A fixed blank or a soft hyphen in the wanted text asks for exactly that; without one, the
  // story's fixed blanks pass for blanks and its soft hyphens are skipped.
  const bool asksBlanks = letters.find(fixedBlank) != std::u32string::npos;
  const bool asksHyphens = letters.find(softHyphen) != std::u32string::npos;
  const auto folded = [=](char32_t c) {
    if (c == lineBreak || c == columnBreak) return U'\n';
    if (c == fixedBlank && !asksBlanks) return U' ';
    return matchesCase ? c : char32_t(u_foldCase(UChar32(c), U_FOLD_CASE_DEFAULT));
  };
  std::ranges::transform(letters, letters.begin(), folded);
  if (letters.empty()) return std::nullopt;

  const Place start = story.place(from);
  // From here on this is where the current paragraph begins in the story, so that offsets can be
  // added to it.
  int position = std::clamp(from, 0, story.length()) - start.offset;
  for (int i = start.paragraph; i < story.paragraphCount(); ++i) {
    const std::u32string& text = story.paragraph(i).characters;
    // Where the letters end that stand behind an offset of this paragraph, or behind its end.
    const auto endOf = [&](const int begin) -> std::optional<Place> {
      Place at{i, begin};
      for (const char32_t letter : letters) {
        if (at.paragraph >= story.paragraphCount()) return std::nullopt;
        const std::u32string& in = story.paragraph(at.paragraph).characters;
        // Nobody sees where words may be divided.
        const bool isWithin = at != Place{i, begin} && !asksHyphens;
        while (isWithin && at.offset < int(in.size()) && in[at.offset] == softHyphen) ++at.offset;
        const bool isEnd = at.offset == int(in.size());
        if (letter != (isEnd ? U'\n' : folded(in[at.offset]))) return std::nullopt;
        at = isEnd ? Place{at.paragraph + 1, 0} : Place{at.paragraph, at.offset + 1};
      }
      // The last paragraph has no break behind it.
      return at.paragraph < story.paragraphCount() ? std::optional(at) : std::nullopt;
    };
    // The end of the paragraph is tried as well, since a match may begin with the break there.
    for (int offset = i == start.paragraph ? start.offset : 0; offset <= int(text.size());
         ++offset) {
      if (const auto end = endOf(offset)) return Range{position + offset, story.position(*end)};
    }
    position += story.paragraph(i).extent();
  }
  return std::nullopt;
}

}  // namespace text
