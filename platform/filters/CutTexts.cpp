/*
 * Finds the part of each visible text that can't be seen and words it for a message. cutTexts()
 * walks the pages and asks a function it is given for the range that is cut off; the two forms of
 * cutTextsOf() differ in that function. An empty range means that nothing is missing. Ranges with
 * visible characters become entries, which describe() joins into one sentence.
 */
#include "filters/CutTexts.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/PageData.h"
#include "document/TextFields.h"
#include "document/TextFrames.h"
#include "names/texts/print.h"
#include "text/Layout.h"

namespace filters {

namespace {

using document::Node;

/// The user knows a text again by so many characters.
constexpr int longestExcerpt = 40;
/// More of them only make a message that nobody reads.
constexpr std::size_t mostNamed = 5;

/// Who has pressed Enter behind the last line misses nothing.
bool isSeen(const text::Story& story, text::Range cut) {
  constexpr std::u32string_view unseen = U" \t\n\f\u00A0\u200B\u2028";
  for (int i = cut.begin; i < cut.end; ++i)
    if (unseen.find(story.characterAt(i)) == std::u32string_view::npos) return true;
  return false;
}

std::string missingIn(const text::Story& story, text::Range cut) {
  std::string fields;
  // Names of cut fields take precedence; the words are quoted only when there are none.
  for (const std::string& name : fieldsIn(story, cut))
    fields += (fields.empty() ? "" : ", ") + name;
  if (!fields.empty()) return fields;
  std::string words = story.text({cut.begin, std::min(cut.end, cut.begin + longestExcerpt)});
  std::ranges::replace(words, '\n', ' ');
  return "“" + std::string(trimmed(words)) + (cut.length() > longestExcerpt ? "…”" : "”");
}

/// What has no room in the last frame.
text::Range beyondFrame(const Node& text) {
  const text::Layout& layout = *text.details->layout;
  // A story can run through several frames. Only the last one reports the overflow, so it is told
  // once; the others give an empty range.
  const bool isLast = text.details->frame + 1 == int(layout.frames().size());
  const int end = layout.story()->length();
  return isLast && layout.overflows() ? text::Range{layout.shownEnd(), end} : text::Range{end, end};
}

/// The lines that leave the paper, and what lies between them.
text::Range beyondPaper(const Node& text, const Rect& paper) {
  text::Range beyond;
  for (const text::Line& line : text.details->layout->lines(text.details->frame)) {
    const auto isOn = [&](RealPoint place) {
      return paper.contains(rounded(text.transformation.map(place)));
    };
    if (line.range.isEmpty() || (isOn(line.start) && isOn(line.end))) continue;
    beyond = {beyond.isEmpty() ? line.range.begin : beyond.begin, line.range.end};
  }
  return beyond;
}

template <class Cut>
std::vector<CutText> cutTexts(const Outgoing& drawing, Cut&& cutOf) {
  std::vector<CutText> found;
  const Seen seen = drawing.seenInSmall();
  const std::vector<document::NodeId> all = drawing.pages();
  for (const document::NodeId page : seen.pages()) {
    // The place among all pages, not among the seen ones, so hidden pages count too.
    const std::size_t number = std::size_t(std::ranges::find(all, page) - all.begin());
    const Rect paper = seen.version().find(page)->details->page->area();
    seen.forEachOn(page, [&](const Node& node) {
      if (!document::isText(node)) return;
      const text::Story& story = *node.details->layout->story();
      if (const text::Range cut = cutOf(node, paper); isSeen(story, cut))
        found.push_back({number, missingIn(story, cut)});
    });
  }
  return found;
}

}  // namespace

std::vector<CutText> cutTextsOf(const Outgoing& drawing) {
  return cutTexts(drawing, [](const Node& text, const Rect&) { return beyondFrame(text); });
}

std::vector<CutText> cutTextsOf(const Outgoing& copy, const Outgoing& drawing) {
  const Seen before = drawing.seenInSmall();
  return cutTexts(copy, [&](const Node& text, const Rect& paper) {
    const text::Range cut = beyondFrame(text);
    const Node* const former = before.version().find(text.id);
    // A text that is new, or that left the paper before, is judged by its frame alone.
    if (!former || !document::isText(*former) || !beyondPaper(*former, paper).isEmpty()) return cut;
    const text::Range beyond = beyondPaper(text, paper);
    return beyond.isEmpty() ? cut : text::Range{beyond.begin, cut.isEmpty() ? beyond.end : cut.end};
  });
}

bool hasTexts(const Outgoing& drawing) {
  bool hasOne = false;
  const Seen seen = drawing.seenInSmall();
  for (const document::NodeId page : seen.pages())
    seen.forEachOn(page, [&](const Node& node) { hasOne = hasOne || document::isText(node); });
  return hasOne;
}

std::string describe(const std::vector<CutText>& cut) {
  if (cut.empty()) return {};
  std::string places;
  // Of seven cut texts five are named, and an ellipsis stands for the rest.
  for (std::size_t i = 0; i < std::min(cut.size(), mostNamed); ++i) {
    places +=
        (places.empty() ? "" : ", ") +
        filled(loadString(texts::exportCutText), {std::to_string(cut[i].page + 1), cut[i].missing});
  }
  if (cut.size() > mostNamed) places += ", …";
  return filled(loadString(texts::exportCutTexts), {places});
}

}  // namespace filters
