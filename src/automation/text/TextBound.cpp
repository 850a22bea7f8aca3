/*
 * Carries out changes to a text as single steps, and keeps a stretch of words in its place while
 * the text changes around it. Changes go through edit(), which works with the user's open editor
 * if there is one. A stretch remembers how many changes it has seen; before its range is used,
 * follow() brings it up to date from the record that all stretches of the text share.
 */
#include "module/automation/text/TextBound.h"

#include <algorithm>

#include "application/text/OnscreenText.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/text/TextLog.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macro-text.h"
#include "names/texts/macros.h"

using text::Range;

TextBound::TextBound(const com::Class& type, std::shared_ptr<BoundDrawing> drawing,
                     WNodeHandle node)
    : ShapePart(type, std::move(drawing), node, &document::isText) {}

TEXT& TextBound::stream() const {
  return *textOf(node());
}

// An open editor may be showing another text of the document, so the streams are compared by
// identity.
OnscreenText* TextBound::editor() const {
  OnscreenText* const shown = OnscreenText::of(document());
  return shown && &shown->stream() == &stream() ? shown : nullptr;
}

bool TextBound::isFramed() const {
  return data().pathType == document::PathType::paragraphText;
}
void TextBound::needFramed() const {
  if (!isFramed()) com::fail(E_NOINTERFACE, texts::automationWrongKind);
}

void TextBound::edit(const Change& change, std::optional<Range> selected,
                     const std::function<void(document::Draft&)>& also) const {
  using enum TEXT::EditState;
  OnscreenText* const shown = editor();
  if (shown) shown->settle();
  bool isDone = false;
  const auto put = [&](TEXT& text, document::Draft& draft) {
    // The editor is shared only if the change is for exactly what the user has selected; otherwise
    // the text is edited by the program, with a selection of its own.
    const bool isWithUser = shown && selected == text.GetSelection();
    if (!text.BeginEdit(isWithUser ? onScreen : byProgram)) return false;
    if (selected && !isWithUser) text.Select(*selected);
    isDone = change(text);
    if (shown) {
      text.BeginEdit(onScreen);
    } else {
      text.EndEdit();
    }
    if (!isDone) return false;
    if (also) also(draft);
    return true;
  };
  const Result logged = LogTextEdit(node(), put);
  // Asked before the result of the step, so that a change that answered false is reported as a
  // refusal.
  if (!isDone) com::fail(E_FAIL, texts::macroTextRefused);
  need(logged);
  if (shown) shown->refreshInPlace();
}

// ---- A stretch

TextStretch::TextStretch(const com::Class& type, const TextBound& text, Range range)
    : TextBound(type, text.drawing(), text.node()),
      followed_(FollowedText::of(text.stream())),
      range_(range),
      isStory_(range == Range{0, story()->length()}),
      seen_(followed_->changes()) {}
TextStretch::TextStretch(const com::Class& type, const TextStretch& other, Range range)
    : TextBound(type, other.drawing(), other.node()),
      followed_(other.followed_),
      range_(range),
      isStory_(other.isStory_ && range == other.range_),
      seen_(followed_->changes()) {}

void TextStretch::follow() const {
  const auto now = FollowedText::now({followed_, range_, seen_});
  // A stretch that means the whole story stays with its text; only one with words of its own goes
  // after them into another.
  if (!isStory_ && now.text != followed_) {
    standFor(now.text->frame());
    followed_ = now.text;
  }
  range_ = now.range;
  // Counted after a possible move, since each text numbers its own changes.
  seen_ = followed_->changes();
}

void TextStretch::checkAlive() const {
  follow();
  TextBound::checkAlive();
}

Range TextStretch::range() const {
  follow();
  if (isStory_) range_ = {0, story()->length()};
  return story()->clamped(range_);
}

void TextStretch::moveTo(Range range) {
  range_ = story()->clamped(range);
  isStory_ = isStory_ && range_ == Range{0, story()->length()};
  seen_ = followed_->changes();
}

// The new end follows from how much the story grew: with 5 to 8 replaced and a length going from
// 20 to 24, it is 8 + 4 = 12. The count is taken before the edit, because it is the number under
// which correct() finds this change.
void TextStretch::replaceWords(const Change& put) {
  const Range before = range();
  const std::size_t changes = followed_->changes();
  const int length = story()->length();
  edit(put, before);
  const int end = before.end + story()->length() - length;
  followed_->correct(changes, {before, {before.begin, end}});
  moveTo({before.begin, end});
}
