#include "document/ChosenLetters.h"

#include "document/TextFrames.h"
#include "document/ZAdadTransDoc.h"

namespace {

struct {
  WNodeHandle text;
  std::vector<text::Range> letters;
} chosen;

}  // namespace

void ChosenLetters::choose(WNodeHandle text, std::vector<text::Range> letters) {
  chosen = {text, std::move(letters)};
}

void ChosenLetters::clear() {
  chosen = {};
}

const std::vector<text::Range>& ChosenLetters::of(const ZAdadTransDoc& document,
                                                  document::NodeId text) {
  static const std::vector<text::Range> none;
  if (chosen.letters.empty() || chosen.text.GetDocument() != &document ||
      chosen.text.GetStaticID() != text) {
    return none;
  }
  const document::Node* const node = document.version().find(text);
  if (!node || !isText(*node)) return none;
  // The text may have become shorter since.
  const bool isThere = chosen.letters.back().end <= node->details->story->length();
  return isThere ? chosen.letters : none;
}
