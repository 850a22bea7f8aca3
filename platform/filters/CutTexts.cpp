#include "filters/CutTexts.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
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

std::string missingIn(const text::Layout& layout) {
  const text::Story& story = *layout.story();
  const text::Range cut{layout.shownEnd(), story.length()};
  std::string fields;
  for (const std::string& name : fieldsIn(story, cut))
    fields += (fields.empty() ? "" : ", ") + name;
  if (!fields.empty()) return fields;
  std::string words = story.text({cut.begin, std::min(cut.end, cut.begin + longestExcerpt)});
  std::ranges::replace(words, '\n', ' ');
  return "“" + std::string(trimmed(words)) + (cut.length() > longestExcerpt ? "…”" : "”");
}

}  // namespace

std::vector<CutText> cutTextsOf(const Outgoing& drawing) {
  std::vector<CutText> found;
  const Seen seen = drawing.seenInSmall();
  const std::vector<document::NodeId> all = drawing.pages();
  for (const document::NodeId page : seen.pages()) {
    const std::size_t number = std::size_t(std::ranges::find(all, page) - all.begin());
    seen.forEachOn(page, [&](const Node& node) {
      if (!document::isText(node)) return;
      const text::Layout& layout = *node.details->layout;
      const bool isLast = node.details->frame + 1 == int(layout.frames().size());
      if (isLast && layout.overflows()) found.push_back({number, missingIn(layout)});
    });
  }
  return found;
}

bool hasFramedTexts(const Outgoing& drawing) {
  bool hasOne = false;
  const Seen seen = drawing.seenInSmall();
  for (const document::NodeId page : seen.pages()) {
    seen.forEachOn(page, [&](const Node& node) {
      hasOne = hasOne || node.pathType == document::PathType::paragraphText;
    });
  }
  return hasOne;
}

std::string describe(const std::vector<CutText>& cut) {
  if (cut.empty()) return {};
  std::string places;
  for (std::size_t i = 0; i < std::min(cut.size(), mostNamed); ++i) {
    places +=
        (places.empty() ? "" : ", ") +
        filled(loadString(texts::exportCutText), {std::to_string(cut[i].page + 1), cut[i].missing});
  }
  if (cut.size() > mostNamed) places += ", …";
  return filled(loadString(texts::exportCutTexts), {places});
}

}  // namespace filters
