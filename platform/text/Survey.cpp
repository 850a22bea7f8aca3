/*
 * Counts what a laid out text consists of and collects the fonts it asks for. Frames, lines and
 * overflow come from the layout, the rest from its story, paragraph by paragraph. The results for
 * several texts are summed with add.
 */
#include "text/Survey.h"

#include <unicode/uchar.h>

#include <algorithm>

#include "text/Breaks.h"
#include "text/Shaping.h"

void TXT_Statistics::add(const TXT_Statistics& other) {
  artisticTexts += other.artisticTexts;
  paragraphTexts += other.paragraphTexts;
  frames += other.frames;
  lines += other.lines;
  paragraphs += other.paragraphs;
  sentences += other.sentences;
  words += other.words;
  characters += other.characters;
  // One text without room is enough to mark the whole sum.
  overflows = overflows || other.overflows;
  for (const auto& [style, count] : other.styles) styles[style] += count;
}

namespace text {

namespace {

bool isPartOfWord(char32_t c) {
  return u_isalnum(UChar32(c));
}

}  // namespace

TXT_Statistics statisticsOf(const Layout& layout) {
  const Story& story = *layout.story();
  TXT_Statistics counts;
  counts.frames = int(layout.frames().size());
  counts.overflows = layout.overflows();
  for (int frame = 0; frame < counts.frames; ++frame) {
    counts.lines += int(layout.lines(frame).size());
  }
  counts.paragraphs = story.paragraphCount();
  for (int i = 0; i < story.paragraphCount(); ++i) {
    const Paragraph& paragraph = story.paragraph(i);
    const std::u32string_view text = paragraph.characters;
    // The language of the first run decides how the whole paragraph is divided into words and
    // sentences.
    const std::string& language = paragraph.runs.front().format->language;
    counts.characters += paragraph.length();
    ++counts.styles[paragraph.format->style];
    const auto countParts = [&](std::vector<int> starts) {
      // The length closes the last part. If "Hi, you" is divided at 0, 2, 3 and 4, the comma and
      // the space have no letter or digit, so 2 parts count.
      starts.push_back(int(text.size()));
      int parts = 0;
      for (std::size_t s = 0; s + 1 < starts.size(); ++s) {
        const auto part = text.substr(starts[s], starts[s + 1] - starts[s]);
        parts += std::ranges::any_of(part, isPartOfWord) ? 1 : 0;
      }
      return parts;
    };
    counts.words += countParts(wordsOf(text, language));
    counts.sentences += countParts(sentencesOf(text, language));
  }
  return counts;
}

std::map<std::string, fonts::StyleSet> fontsOf(const Story& story) {
  std::map<std::string, fonts::StyleSet> fonts;
  const auto add = [&](const Type& type) { fonts[type.family].add(type.style); };
  for (int i = 0; i < story.paragraphCount(); ++i) {
    const Paragraph& paragraph = story.paragraph(i);
    int begin = 0;
    for (const Run& run : paragraph.runs) {
      std::array<bool, scriptGroups> isUsed{};
      // `begin` runs on from one run to the next, so each character is looked at once. Only the
      // script groups found in a run ask for its fonts, and a run without characters asks for
      // none.
      for (; begin < run.end; ++begin) isUsed[int(scriptGroup(paragraph.characters[begin]))] = true;
      for (int group = 0; group < scriptGroups; ++group) {
        if (isUsed[group]) add(run.format->types[group]);
      }
    }
    const Bullet& bullet = paragraph.format->bullet;
    // A bullet needs its font even if no character of the text uses it.
    if (bullet.isOn && !bullet.family.empty()) fonts[bullet.family].add(bullet.style);
  }
  return fonts;
}

}  // namespace text
