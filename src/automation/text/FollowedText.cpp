/*
 * Keeps a record of how a text's story changes, so that a stretch noted earlier can be found again
 * later. On each change of the document, look compares the story with the last one known and
 * appends the difference. A stretch carries the number of changes it has already seen, and now
 * applies the rest in order. If the end of a text moves to another one, the stretch moves on to
 * that text's own record.
 */
#include "module/automation/text/FollowedText.h"

#include <algorithm>
#include <map>

#include "document/TUSR.h"
#include "document/ZAdadTransDoc.h"

namespace {

// Follows the chain of frames from the first until the next handle is empty.
document::Nodes framesOf(const TEXT& text) {
  document::Nodes frames;
  for (WNodeHandle frame = text.FirstFrame(); frame; frame = text.NextFrame(frame))
    frames.push_back(frame);
  return frames;
}

}  // namespace

// The story and frames of this moment are the base for the first comparison, so they are taken
// before listening starts.
FollowedText::FollowedText(TEXT& text)
    : text_(text), frame_(text.FirstFrame()), known_(text.story()) {
  frames_ = framesOf(text);
  changed_ = frame_.GetDocument()->changed.listen([this](const auto&) { look(); });
}

// There is one record for each text while somebody holds it: the map has only weak pointers, so it
// keeps none alive. Expired entries are cleared whenever a new record is made.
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
  // Without a story the last known one stays as the base for the next comparison.
  if (!story || story == known_) return;
  const text::Rewording change = text::rewording(*known_, *story);
  if (!change.isEmpty()) {
    // Stored before the change is appended, so its key is the index of the change it belongs to.
    // parted also needs the old story and frames, which are replaced only below.
    if (auto gone = parted(change)) parted_.emplace(changes_.size(), std::move(*gone));
    changes_.push_back(change);
  }
  known_ = story;
  frames_ = framesOf(text_);
}

// Recognises a split: a frame that was in this text now belongs to another, nothing was inserted,
// and the other story equals the end of the old one. With 100 characters known and 40 in the other
// text, the moved part begins at 60, which must not lie before the removed range. A longer other
// story gives a negative begin and is refused there.
std::optional<FollowedText::Parted> FollowedText::parted(const text::Rewording& change) {
  const auto isElsewhere = [this](const WNodeHandle& frame) {
    const TEXT* const text = textOf(frame);
    return text && text != &text_;
  };
  const auto first = std::ranges::find_if(frames_, isElsewhere);
  if (first == frames_.end() || !change.inserted.isEmpty()) return std::nullopt;
  TEXT& other = *textOf(*first);
  const int begin = known_->length() - other.story()->length();
  if (begin < change.replaced.begin ||
      other.story()->text() != known_->text({begin, known_->length()}))
    return std::nullopt;
  const auto followed = of(other);
  // Brings the other record up to date first, so that the count noted with the split leaves out
  // changes its present story already contains.
  followed->look();
  return Parted{begin, {followed, {}, followed->changes()}};
}

// Replaces the record at this index and drops those after it: with three records, index 1 keeps
// record 0, replaces 1 and drops 2. An index not yet recorded does nothing.
void FollowedText::correct(std::size_t changes, const text::Rewording& change) {
  if (changes >= changes_.size()) return;
  changes_.resize(changes + 1);
  changes_.back() = change;
}

FollowedText::Stretch FollowedText::now(Stretch stretch) {
  while (stretch.changes < stretch.text->changes_.size()) {
    const FollowedText& text = *stretch.text;
    const auto gone = text.parted_.find(stretch.changes);
    // A stretch that begins in the moved part changes to the other text: with the split at 60, 70
    // to 75 becomes 10 to 15, and that text's later changes follow. One that begins earlier stays
    // here and is cut by the change itself.
    if (gone != text.parted_.end() && stretch.range.begin >= gone->second.begin) {
      const auto& [begin, rest] = gone->second;
      stretch = {rest.text, {stretch.range.begin - begin, stretch.range.end - begin}, rest.changes};
      continue;
    }
    stretch.range = text.after(stretch.range, text.changes_[stretch.changes++]);
  }
  return stretch;
}

// For a stretch 5 to 10, putting three characters in place of 2 to 4 gives 6 to 11. Removing 8 to
// 12 leaves 5 to 8.
text::Range FollowedText::after(text::Range stretch, const text::Rewording& change) const {
  const auto& [replaced, inserted] = change;
  const int growth = inserted.end - replaced.end;
  // What comes in at either end does not belong to it.
  if (stretch.begin >= replaced.end) {
    // An insertion right at the beginning lands here and pushes the stretch along, so it stays
    // outside.
    stretch.begin += growth;
  } else if (stretch.begin > replaced.begin) {
    stretch.begin = inserted.end;
  }
  if (stretch.end > replaced.begin)
    stretch.end = stretch.end >= replaced.end ? stretch.end + growth : replaced.begin;
  // A stretch wholly inside the replaced range would end before it begins; this leaves it empty,
  // just after the inserted text.
  stretch.end = std::max(stretch.begin, stretch.end);
  return stretch;
}
