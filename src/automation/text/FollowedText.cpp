#include "module/automation/text/FollowedText.h"

#include <algorithm>
#include <map>

#include "document/ZAdadTransDoc.h"

FollowedText::FollowedText(TEXT& text)
    : text_(text), frame_(text.FirstFrame()), known_(text.story()) {
  changed_ = frame_.GetDocument()->changed.listen([this](const auto&) { look(); });
}

std::shared_ptr<FollowedText> FollowedText::of(TEXT& text) {
  static std::map<const TEXT*, std::weak_ptr<FollowedText>> all;
  std::shared_ptr<FollowedText> followed = all[&text].lock();
  // Another document may have its text where one that was closed had its own.
  if (followed && followed->frame_.GetDocument()) return followed;
  std::erase_if(all, [](const auto& each) { return each.second.expired(); });
  followed = std::make_shared<FollowedText>(text);
  all[&text] = followed;
  return followed;
}

void FollowedText::look() {
  const auto story = text_.story();
  if (!story || story == known_) return;
  const text::Rewording change = text::rewording(*known_, *story);
  if (!change.isEmpty()) changes_.push_back(change);
  known_ = story;
}

void FollowedText::correct(std::size_t changes, const text::Rewording& change) {
  if (changes >= changes_.size()) return;
  changes_.resize(changes + 1);
  changes_.back() = change;
}

text::Range FollowedText::now(text::Range stretch, std::size_t changes) const {
  for (; changes < changes_.size(); ++changes) {
    const auto& [replaced, inserted] = changes_[changes];
    const int growth = inserted.end - replaced.end;
    // What comes in at either end does not belong to it.
    if (stretch.begin >= replaced.end) {
      stretch.begin += growth;
    } else if (stretch.begin > replaced.begin) {
      stretch.begin = inserted.end;
    }
    if (stretch.end > replaced.begin)
      stretch.end = stretch.end >= replaced.end ? stretch.end + growth : replaced.begin;
    stretch.end = std::max(stretch.begin, stretch.end);
  }
  return stretch;
}
