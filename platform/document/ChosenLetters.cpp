#include "document/ChosenLetters.h"

#include "document/TextFrames.h"
#include "document/ZAdadTransDoc.h"

namespace {

struct Chosen {
  WNodeHandle text;
  std::vector<text::Range> letters;
};

/// Each window may show one text with nodes.
std::vector<Chosen>& all() {
  static std::vector<Chosen> all;
  return all;
}

}  // namespace

void ChosenLetters::choose(WNodeHandle text, std::vector<text::Range> letters) {
  std::erase_if(all(), [&](const Chosen& each) { return each.text == text; });
  if (!letters.empty()) all().push_back({text, std::move(letters)});
}

const std::vector<text::Range>& ChosenLetters::of(const ZAdadTransDoc& document,
                                                  document::NodeId text) {
  static const std::vector<text::Range> none;
  const auto chosen = std::ranges::find_if(all(), [&](const Chosen& each) {
    return each.text.GetDocument() == &document && each.text.GetStaticID() == text;
  });
  if (chosen == all().end()) return none;
  const document::Node* const node = document.version().find(text);
  if (!node || !isText(*node)) return none;
  // The text may have become shorter since.
  const bool isThere = chosen->letters.back().end <= node->details->story->length();
  return isThere ? chosen->letters : none;
}
