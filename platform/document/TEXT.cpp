/*
 * Edits and reads a run of text that lives in a document node and may flow through several frames.
 * Edits of the words go through change(), which records the old story for undo, carries both
 * selections along and holds the new story until publish() writes it into the document or the
 * current draft. While a group of changes is open, the story is only held, and asking for the
 * layout publishes it early. Reading starts at node(), which moves on to another frame when the
 * home frame is gone. Selections are positions in the story, so selection() first calls follow(),
 * which notices stories that were exchanged from outside, as by undo.
 */
#include "document/TEXT.h"

#include <algorithm>

#include "base/Meanwhile.h"
#include "document/BegunText.h"
#include "document/Looks.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "document/TextMeasures.h"
#include "document/WrittenFigures.h"
#include "document/ZAdadTransDoc.h"
#include "names/commands.h"
#include "text/Breaks.h"
#include "text/Commands.h"
#include "text/Rewording.h"
#include "text/Search.h"

using document::Node;
using text::Caret;
using text::Range;
using text::Step;
using text::Story;

namespace {

bool isBlank(char32_t c) {
  return c == U' ' || c == U'\t' || c == U'\n' || c == text::lineBreak;
}

/// Typing is undone word by word.
bool beginsWord(const Story& before, const text::Edit& edit) {
  const char32_t last = before.characterAt(edit.replaced.begin - 1);
  // After "one " a typed t begins a step of its own, while the blank before it still belongs to
  // the step of "one".
  return !edit.inserted.isEmpty() && isBlank(last) &&
         !isBlank(edit.story->characterAt(edit.inserted.begin));
}

/// Whether no word ends among some characters.
bool isInWord(const Story& story, int begin, int count) {
  for (int i = begin; i < begin + count; ++i)
    if (isBlank(story.characterAt(i))) return false;
  return true;
}

// The anchor may lie behind the caret, so the two are put in order here.
Range between(int a, int b) {
  return {std::min(a, b), std::max(a, b)};
}

/// Where a position has gone with an edit.
int moved(int position, const text::Edit& edit) {
  // With 3 to 6 replaced by 3 to 8, position 3 stays, 5 goes to 8, 6 to 8 and 10 to 12. The first
  // test comes first so that a position where something is merely inserted stays in front of it.
  if (position <= edit.replaced.begin) return position;
  if (position >= edit.replaced.end) return position - edit.replaced.end + edit.inserted.end;
  return edit.inserted.end;
}

}  // namespace

// Knowing the story from the start keeps follow() from taking it for a new one, which would send
// both carets to its end.
TEXT::TEXT(WNodeHandle frame) : home_(frame) {
  known_ = story();
}

// Within ChangeIn() everything is read from the draft, so that each change sees those made before
// it.
const document::Version& TEXT::version() const {
  return draft_ ? draft_->version() : document()->version();
}

bool TEXT::edit(const std::function<void(document::Draft&)>& change) const {
  if (draft_) {
    change(*draft_);
    return draft_->settle().ok();
  }
  return document::BegunText::change(*document(), change).ok();
}

// What is still held has to reach the draft while draft_ points to it. publish() therefore stands
// first in the condition and runs even when the change has reported failure.
bool TEXT::ChangeIn(document::Draft& draft, const std::function<bool(TEXT& text)>& change) {
  const Meanwhile<document::Draft*> here(draft_, &draft);
  const bool isDone = change(*this);
  return held_ ? publish() && isDone : isDone;
}

// Finds the node through its id each time, as a version may have lost it or its layout. When the
// home frame is gone, the first of the frames last known that still has a layout becomes the home,
// so the text outlives the deletion of a frame.
const Node* TEXT::node() const {
  ZAdadTransDoc* const document = this->document();
  if (!document) return nullptr;
  const auto find = [&](document::NodeId id) {
    const Node* node = version().find(id);
    return node && node->details && node->details->layout ? node : nullptr;
  };
  if (const Node* node = find(home_.GetStaticID())) {
    // The layout serves as the key of the cache: the list of frames is gathered again only when
    // the node has another one.
    if (node->details->layout != framesOf_) {
      frames_ = document::framesOf(version(), *node);
      framesOf_ = node->details->layout;
    }
    return node;
  }
  for (const document::NodeId id : frames_) {
    if (find(id)) {
      home_ = document->handle(id);
      return this->node();
    }
  }
  return nullptr;
}

// node() has to run first, for it brings frames_ up to date. The reference is to that member, so a
// later call can change what it shows.
const std::vector<document::NodeId>& TEXT::frames() const {
  static const std::vector<document::NodeId> none;
  return node() ? frames_ : none;
}

// Where the caret is on no line of a frame, the home node stands in.
const Node* TEXT::nodeAtCaret() const {
  const auto info = GetCaretInfo();
  return info ? version().find(info->frame.GetStaticID()) : node();
}

// A held story has no lines yet, so it is published first. Asking for the layout within a group of
// changes thus writes to the document, though the method is const.
std::shared_ptr<const text::Layout> TEXT::layout() const {
  if (held_) publish();
  const Node* const home = node();
  return home ? home->details->layout : nullptr;
}

// The held story goes before that of the node, which is behind until publish() has run.
std::shared_ptr<const Story> TEXT::story() const {
  if (held_) return held_;
  const Node* const home = node();
  return home ? home->details->layout->story() : nullptr;
}

// An index out of range gives an empty handle; the methods for the last, next and previous frame
// rely on that at both ends.
WNodeHandle TEXT::frame(int index) const {
  const auto& all = frames();
  const bool isOne = index >= 0 && index < int(all.size());
  return isOne ? document()->handle(all[index]) : WNodeHandle();
}

// An id means something only within its document, so a handle from another one gives -1 even if
// the number is found.
int TEXT::indexOf(WNodeHandle frame) const {
  const auto& all = frames();
  const auto found = std::ranges::find(all, frame.GetStaticID());
  return frame.GetDocument() == document() && found != all.end() ? int(found - all.begin()) : -1;
}

WNodeHandle TEXT::GetLastFrame() const {
  return frame(int(frames().size()) - 1);
}

WNodeHandle TEXT::NextFrame(WNodeHandle frame) const {
  const int index = indexOf(frame);
  // Without this test an unknown frame, at -1, would be followed by frame 0. PrevFrame() needs
  // none, because -2 is out of range as well.
  return index < 0 ? WNodeHandle() : this->frame(index + 1);
}

WNodeHandle TEXT::PrevFrame(WNodeHandle frame) const {
  return this->frame(indexOf(frame) - 1);
}

bool TEXT::FrameHasText(WNodeHandle frame) const {
  const int index = indexOf(frame);
  const auto all = layout();
  return all && index >= 0 && !all->shown(index).isEmpty();
}

bool TEXT::LineBreaksAreCharacters() const {
  const Node* const home = node();
  return home && home->pathType == document::PathType::artisticText;
}

bool TEXT::IsVerticalText() const {
  const auto all = story();
  return all && all->isVertical();
}

// The first paragraph decides for the whole text.
bool TEXT::IsRightToLeftStream() const {
  const auto all = story();
  return all && all->paragraph(0).format->isRightToLeft;
}

int TEXT::ParagraphCount() const {
  const auto all = story();
  return all ? all->paragraphCount() : 0;
}

int TEXT::ParagraphLength(int paragraph) const {
  const auto all = story();
  if (!all || paragraph >= all->paragraphCount()) return 0;
  // A negative index asks for all paragraphs together, without the ends between them: three
  // paragraphs of 4 characters make a story of 14, and 14 - 3 + 1 = 12.
  return paragraph < 0 ? all->length() - all->paragraphCount() + 1
                       : all->paragraph(paragraph).length();
}

// The state has to be set before selection() is called, since it chooses which of the two
// selections is meant. A program starts with a fresh one and leaves the user's alone; clearing
// typedEnd_ makes the next typing a new step.
bool TEXT::BeginEdit(EditState state) {
  if (!IsThere() || !isFree(version(), *node(), document::toChange)) return false;
  state_ = state;
  typedEnd_ = -1;
  if (state == EditState::byProgram) selection() = {};
  return true;
}

// Groups may be nested, and only the end of the outermost one publishes. A call without an open
// group does nothing.
void TEXT::EndChange() {
  if (openChanges_ == 0 || --openChanges_ > 0) return;
  if (held_) publish();
}

// Caret and selection

TEXT::Selection& TEXT::selection() const {
  // Positions are brought up to date before anyone gets them, so callers should come here rather
  // than read selections_ themselves.
  follow();
  return selections_[state_ == EditState::byProgram ? 1 : 0];
}

// Compares pointers, which suffices to notice an exchanged story. If the wording is the same, the
// selections stay; otherwise both collapse behind the part that differs, or at the end of a story
// where there was none before.
void TEXT::follow() const {
  const auto now = story();
  if (now == known_) return;
  const bool isNew = now && !known_;
  const text::Rewording said = now && known_ ? text::rewording(*known_, *now) : text::Rewording();
  if (isNew || !said.isEmpty()) {
    for (Selection& each : selections_) {
      // Undo leads to where it has changed something. Who takes the correction of a word back
      // stands behind the sign that ended it.
      const int behind = known_ ? each.caret.position - said.replaced.end : 0;
      // The character just before the caret is left out, as it may be the blank that ended the
      // word. If the changed part ends at 3, a caret at 4 stays one behind it, but one at 7 with a
      // blank at 3 goes to the end of the change.
      const bool isBehindWord = behind > 0 && isInWord(*known_, said.replaced.end, behind - 1);
      const int end = isNew ? now->length() : said.inserted.end + (isBehindWord ? behind : 0);
      each = {Caret{end, true}, end, {}, {}};
    }
  }
  known_ = now;
}

// Every placing of the caret ends a composition and drops the formats chosen for typing. The goal
// is left alone, so that it can last from one move to the next; callers that jump elsewhere reset
// it.
void TEXT::put(Caret caret, bool extends) {
  Selection& chosen = selection();
  chosen.caret = caret;
  if (!extends) chosen.anchor = caret.position;
  chosen.typing.reset();
  composition_.reset();
}

bool TEXT::SetCaret(text::Place place) {
  const auto all = story();
  // An offset equal to the length is allowed: it is the place behind the last character.
  if (!all || place.paragraph < 0 || place.paragraph >= all->paragraphCount() || place.offset < 0 ||
      place.offset > all->paragraph(place.paragraph).length()) {
    return false;
  }
  put({all->position(place)}, false);
  selection().goal.reset();
  return true;
}

bool TEXT::move(Step step, bool extends) {
  const auto lines = layout();
  if (!lines) return false;
  Selection& chosen = selection();
  const Range range = GetSelection();
  const bool isBack = step == Step::previousCharacter || step == Step::left;
  const bool isOn = step == Step::nextCharacter || step == Step::right;
  // Without extending, a step sideways from a selection only collapses it to one of its edges.
  if (!extends && !range.isEmpty() && (isBack || isOn)) {
    const auto& paragraph = lines->story()->paragraph(lines->story()->place(range.begin).paragraph);
    // Left and right go by what is seen, previous and next by the order of the text. In a
    // right-to-left paragraph, left therefore leads to the end of the selection, but
    // previousCharacter to its beginning.
    const bool isMirrored =
        paragraph.format->isRightToLeft && (step == Step::left || step == Step::right);
    put(isBack != isMirrored ? Caret{range.begin} : Caret{range.end, true}, false);
    chosen.goal.reset();
    return true;
  }
  const Caret next = lines->step(chosen.caret, step, chosen.goal);
  const bool hasMoved = next != chosen.caret;
  put(next, extends);
  return hasMoved;
}

// Maps a point on the page into the frame's own coordinates. There is no place for a frame that
// isn't one of this text, or whose transformation can't be inverted.
std::optional<std::pair<int, RealPoint>> TEXT::placeIn(WNodeHandle frame, Point point) const {
  const int index = indexOf(frame);
  if (index < 0) return std::nullopt;
  const Matrix& toPage = version().find(frame.GetStaticID())->transformation;
  if (!toPage.isInvertible()) return std::nullopt;
  return std::pair{index, toPage.inverted().map(RealPoint(point))};
}

void TEXT::pointAt(WNodeHandle frame, Point point, bool extends) {
  const auto lines = layout();
  const auto place = placeIn(frame, point);
  if (!lines || !place) return;
  put(lines->caretAt(place->first, place->second), extends);
  selection().goal.reset();
}

bool TEXT::IsPointInSelection(WNodeHandle frame, Point point) const {
  const auto lines = layout();
  const auto place = placeIn(frame, point);
  if (!lines || !place) return false;
  const RealPoint p = place->second;
  return std::ranges::any_of(lines->selection(GetSelection(), place->first), [&](const auto& quad) {
    // On the same side of all four edges.
    int sides = 0;
    // Each edge adds 1 or -1. A point beyond one edge ends at 2 or -2, so only 4 or -4 means
    // inside, whichever way round the corners run.
    for (int i = 0; i < 4; ++i) {
      sides += cross(quad[(i + 1) % 4] - quad[i], p - quad[i]) >= 0 ? 1 : -1;
    }
    return std::abs(sides) == 4;
  });
}

// Words and sentences are sought within one paragraph, in offsets from its beginning; `start`
// turns them into positions of the story.
void TEXT::SelectUnitAt(int position, Unit unit) {
  const auto all = story();
  if (!all) return;
  const text::Place place = all->place(position);
  const text::Paragraph& paragraph = all->paragraph(place.paragraph);
  const int start = all->position({place.paragraph, 0});
  const std::string& language = paragraph.formatAt(place.offset)->language;
  switch (unit) {
    case Unit::word: {
      const text::Word word = text::wordAt(paragraph.characters, place.offset, language);
      return Select({start + word.begin, start + word.end});
    }
    case Unit::sentence: {
      const auto starts = text::sentencesOf(paragraph.characters, language);
      // The first start beyond the offset ends the sentence, and the one before it begins it. With
      // starts at 0, 12 and 30, offset 12 selects 12 to 30, and offset 35 selects from 30 to the
      // paragraph's end.
      const auto next = std::ranges::upper_bound(starts, place.offset);
      const int end = next == starts.end() ? paragraph.length() : *next;
      return Select({start + (next == starts.begin() ? 0 : *std::prev(next)), start + end});
    }
    case Unit::paragraph:
      // Without its end: other words in its place stay apart from the next paragraph.
      return Select({start, start + paragraph.length()});
  }
}

// The range is taken by value because put() resets composition_, which Compose() and Type() pass
// in. It is clamped to the story, so SelectAll() can ask for more than there is. The caret ends up
// behind the range and the anchor before it.
void TEXT::Select(Range range) {
  const auto all = story();
  if (!all) return;
  range = all->clamped(range);
  put({range.end, !range.isEmpty()}, false);
  selection().anchor = range.begin;
  selection().goal.reset();
}

void TEXT::SelectAll() {
  Select({0, text::Story::mostCharacters});
}

text::Place TEXT::GetCaret() const {
  const auto all = story();
  return all ? all->place(selection().caret.position) : text::Place();
}

const Caret& TEXT::caret() const {
  return selection().caret;
}

Range TEXT::GetSelection() const {
  const Selection& chosen = selection();
  return between(chosen.anchor, chosen.caret.position);
}

// Nothing is returned when the caret's line isn't in a frame. The points come from the layout in
// the frame's coordinates and are mapped to the page.
std::optional<TEXT::CaretInfo> TEXT::GetCaretInfo() const {
  const auto lines = layout();
  const auto line = lines ? lines->caretLine(caret()) : std::nullopt;
  if (!line) return std::nullopt;
  const WNodeHandle in = frame(line->frame);
  if (!in) return std::nullopt;
  const Matrix& toPage = version().find(in.GetStaticID())->transformation;
  return CaretInfo{in, toPage.map(line->foot), toPage.map(line->head), toPage.map(line->base)};
}

// Changes

bool TEXT::publish() const {
  // held_ is emptied first, so that story() and layout() read from the node again and can't
  // publish a second time.
  const auto story = std::exchange(held_, nullptr);
  const Node* const home = node();
  if (!home) return false;
  const document::NodeId id = home->id;
  const bool isDone = edit([&](document::Draft& draft) {
    // The old story has to be fetched before setStory() replaces it, since keepWritten() needs it.
    const auto before = draft.find(id)->details->story;
    setStory(draft, id, story);
    keepWritten(draft, id, *before);
  });
  // The held story is lost, so the next follow() takes the node's story for a new one and puts the
  // carets at its end, unless change() restores them.
  if (!isDone) known_ = nullptr;
  return isDone;
}

// The way of every edit of the story: record, move the selections, hold, publish. Both selections
// follow the edit, so a program's change leaves the user's selection at its words.
bool TEXT::change(const text::Edit& edit, Kind kind) {
  const auto before = story();
  if (!before) return false;
  const bool hadRecord = record_.has_value();
  // Only the first change makes a record; later ones keep it, and with it the story from before
  // them all.
  if (!hadRecord) {
    // Typing goes on where the last typing ended, forwards or backwards. After "cat" at 0 to 3, an
    // s replaces 3 to 3, and deleting the t replaces 2 to 3; both touch 3 and join the step.
    const bool goesOn = kind == Kind::typing &&
                        (typedEnd_ == edit.replaced.begin || typedEnd_ == edit.replaced.end);
    record_ = {home_, before, goesOn && !beginsWord(*before, edit)};
  }
  Selection& chosen = selection();
  // Copied after selection() has followed outside changes, and before the edit moves anything, for
  // the case that publishing fails.
  const Selection carets[] = {selections_[0], selections_[1]};
  for (Selection& each : selections_) {
    each.caret.position = moved(each.caret.position, edit);
    each.anchor = moved(each.anchor, edit);
  }
  // Setting known_ as well keeps follow() from treating this edit as one from outside.
  held_ = known_ = edit.story;
  chosen.caret = {edit.inserted.end, !edit.inserted.isEmpty()};
  chosen.anchor = edit.inserted.end;
  chosen.goal.reset();
  typedEnd_ = kind == Kind::typing ? edit.inserted.end : -1;
  // Whether the document accepts the story shows only when the group ends or someone asks for the
  // layout.
  if (openChanges_ > 0) return true;
  if (publish()) {
    // It is a step already.
    if (!draft_ && !document::BegunText::isIn(*document())) record_.reset();
    return true;
  }
  // Text without a frame has grown beyond the drawing's edge.
  std::ranges::copy(carets, selections_);
  // publish() has cleared known_; left so, the carets just restored would jump to the end.
  known_ = before;
  typedEnd_ = -1;
  if (!hadRecord) record_.reset();
  return false;
}

bool TEXT::insert(std::string_view text, Kind kind) {
  const auto all = story();
  // Bytes are compared with the room for characters. There are never fewer bytes than characters,
  // so this can refuse too early but not too late.
  if (!all || text.size() > std::size_t(Story::mostCharacters - all->length())) return false;
  const auto typing = selection().typing;
  text::Edit edit = all->replace(GetSelection(), text, {}, LineBreaksAreCharacters());
  // Only the story is taken from apply(), because the edit must go on telling what was replaced
  // and inserted.
  if (typing) edit.story = edit.story->apply(edit.inserted, *typing).story;
  // Corrected words lead where the others did.
  const bool keepsLink = kind == Kind::other && HasSelection() &&
                         all->attributes(GetSelection()).has(text::Field::link);
  edit.story = text::keptOutside(edit, keepsLink);
  edit.story = text::directed(edit);
  return change(edit, kind);
}

// Each call replaces what the last one wrote. Composing "k" at 5 marks 5 to 6; "ka" then replaces
// that and marks 5 to 7. The mark is set after insert(), as selecting the old text has cleared it.
bool TEXT::Compose(std::string_view text) {
  if (composition_) Select(*composition_);
  const int begin = GetSelection().begin;
  if (!insert(text, Kind::typing)) return false;
  composition_ = Range{begin, caret().position};
  if (text.empty()) {
    composition_.reset();
    // A composition that was given up and left the story as recorded leaves nothing to undo.
    if (record_ && *record_->story == *story()) record_.reset();
  }
  return true;
}

bool TEXT::Type(std::string_view text) {
  // The final text takes the place of the composed one. It touches typedEnd_ there, so it can stay
  // in the same step.
  if (composition_) {
    Select(*composition_);
    return insert(text, Kind::typing);
  }
  // What is written over words begins a step.
  if (HasSelection()) typedEnd_ = -1;
  return insert(text, Kind::typing);
}

bool TEXT::ReplaceSelection(std::string_view text) {
  return insert(text, Kind::other);
}

bool TEXT::Paste(const text::Fragment& seen) {
  const Node* const text = nodeAtCaret();
  return text && Insert(wordsFor(*text, seen));
}

bool TEXT::Insert(const text::Fragment& words) {
  const auto all = story();
  if (!all || words.length() > Story::mostCharacters - all->length()) return false;
  // Artistic text gets the words as a single paragraph.
  const text::Fragment own = LineBreaksAreCharacters() ? words.asOneParagraph() : words;
  text::Edit edit = all->replace(GetSelection(), own);
  // A single paragraph leaves its format behind, but runs the way it did where it is all there is.
  const bool runsLeft = own.paragraphs.size() == 1 && own.paragraphs.front()->format &&
                        own.paragraphs.front()->format->isRightToLeft;
  if (runsLeft) edit.story = text::directed(edit);
  return change(edit);
}

bool TEXT::DeleteSelection() {
  const auto all = story();
  return all && HasSelection() && change(all->erase(GetSelection()));
}

// Without a selection, this deletes as far as the caret would go with the step. That counts as
// typing, so corrections while writing join its undo step. At the edge of the text the range is
// empty and nothing happens.
bool TEXT::Delete(Step step) {
  if (HasSelection()) return DeleteSelection();
  const auto lines = layout();
  if (!lines) return false;
  const Range range = between(caret().position, lines->step(caret(), step).position);
  return !range.isEmpty() && change(lines->story()->erase(range), Kind::typing);
}

// For edits that change the form of words rather than replace them: change() would leave the caret
// behind the edited part, so the selection is put back afterwards. An edit that changes nothing
// succeeds without a record.
bool TEXT::reform(const text::Edit& edit) {
  if (*edit.story == *story()) return true;
  const Selection chosen = selection();
  const int growth = edit.story->length() - story()->length();
  if (!change(edit)) return false;
  Selection& now = selection();
  now = chosen;
  // Whichever end lies behind moves with the growth: 2 to 6 becomes 2 to 7 when the text grows by
  // one. An empty selection stays where it is.
  if (now.anchor < now.caret.position) {
    now.caret.position += growth;
  } else if (now.anchor > now.caret.position) {
    now.anchor += growth;
  }
  return true;
}

bool TEXT::ChangeCase(text::Case wanted) {
  const auto all = story();
  if (!all) return false;
  const bool isAtCaret = !HasSelection();
  const int position = caret().position;
  if (isAtCaret) SelectUnitAt(position, Unit::word);
  // Counted from the end, because another case can lengthen a word. With the caret at 14 in a word
  // from 10 to 16, this is 2; should the word then end at 17, the caret goes to 15.
  const int behind = GetSelection().end - position;
  if (!HasSelection() || !reform(text::changeCase(*all, GetSelection(), wanted))) return false;
  // What is typed next goes on in the word, and doesn't replace it.
  const int now = GetSelection().end - behind;
  if (isAtCaret) Select({now, now});
  return true;
}

TXT_Attributes TEXT::GetSelectionAttributes() const {
  const auto all = story();
  if (!all) return {};
  TXT_Attributes common = all->attributes(GetSelection());
  // Formats chosen for the next typing go over those of the text.
  if (const auto& typing = selection().typing) common.Merge(*typing);
  if (const auto lines = layout()) {
    const auto line = lines->caretLine(caret());
    // Columns and vertical alignment belong to the frame and not to the story, so they are taken
    // from the caret's frame, or the first one if its line isn't shown.
    const int frame = line ? line->frame : 0;
    common.columns = lines->columns(frame);
    common.verticalAlignment = lines->frames()[frame].verticalAlignment;
    common.set = common.set | text::Fields{text::Field::columns, text::Field::verticalAlignment};
  }
  return common;
}

TXT_Attributes TEXT::GetCharacterAttributes(text::Place place) const {
  const auto all = story();
  if (!all) return {};
  const int position = all->position(place);
  return all->attributes({position, position + 1});
}

// A change can go to three places: the selected text, the characters typed next, and the frame.
// The latter two follow only once the story has taken it.
bool TEXT::ApplyAttributes(const TXT_SetAttributes& change) {
  const auto all = story();
  if (!all) return false;
  const bool isForTyping = !HasSelection() && ParagraphLength(GetCaret().paragraph) > 0;
  if (!reform(all->apply(GetSelection(), change))) return false;
  if (isForTyping) SetTypingAttributes(change);
  return applyToFrame(change);
}

void TEXT::SetTypingAttributes(const TXT_SetAttributes& change) {
  TXT_SetAttributes characters = change;
  // Paragraph and frame attributes are left out here, as typed characters can't carry them. What
  // remains adds to earlier choices until the caret is placed anew.
  characters.set = change.set & text::Fields::ofCharacters();
  Selection& chosen = selection();
  if (!chosen.typing) chosen.typing.emplace();
  chosen.typing->Merge(characters);
}

bool TEXT::applyToFrame(const TXT_SetAttributes& change) {
  const bool hasColumns = change.has(text::Field::columns);
  const bool hasAlignment = change.has(text::Field::verticalAlignment);
  // Having nothing to do counts as success, also for artistic text, where columns and alignment
  // are ignored.
  if ((!hasColumns && !hasAlignment) || LineBreaksAreCharacters()) return true;
  const auto lines = layout();
  const auto line = lines->caretLine(caret());
  const int index = line ? line->frame : 0;
  text::Frame shape = lines->frames()[index];
  if (hasColumns) shape.columns = change.columns;
  if (hasAlignment) shape.verticalAlignment = change.verticalAlignment;
  // An unchanged shape must not make a record or an edit.
  if (shape == lines->frames()[index]) return true;
  KeepUndoRecord();
  const document::NodeId id = frames()[index];
  return edit([&](document::Draft& draft) { setFrame(draft, id, shape); });
}

bool TEXT::ChangeSizes(const std::function<std::int32_t(std::int32_t size)>& next) {
  bool hasChanged = false;
  const auto resize = [&](text::CharacterFormat& format) {
    for (text::Type& type : format.types) {
      const std::int32_t size = next(type.size);
      hasChanged = hasChanged || size != type.size;
      type.size = size;
    }
  };
  const auto all = story();
  if (!all) return false;
  const text::Edit edit =
      all->reformat(HasSelection() ? GetSelection() : Range{0, all->length()}, resize);
  // reformat() has to run before this, since resize() sets hasChanged during it. The result is
  // false when no size changes.
  return hasChanged && reform(edit);
}

bool TEXT::ApplySpacing(text::Spread what, double factor) {
  const auto all = story();
  return all && reform(text::spread(*all, what, factor));
}

bool TEXT::RunEditCommand(int command) {
  constexpr int firstMove = cmd::firstCaretMove;
  constexpr int firstSelect = cmd::firstCaretSelection;
  constexpr int wider = cmd::moveLettersApart;
  constexpr text::Millionths kerningStep = text::whole / 10;

  // Move commands come first, then the same ones for selecting, then the letter spacing; their
  // numbers have to stay in this order.
  if (command >= firstMove && command < wider) {
    const bool extends = command >= firstSelect;
    const int index = command - (extends ? firstSelect : firstMove);
    const bool isInRow = index < int(Step::frameEnd);
    // Commands follow the order of Step but leave out its value 0 and those between frameEnd and
    // textStart: index 0 is step 1, and the index equal to frameEnd is textStart. A change to
    // either list has to keep them matched.
    move(Step(isInRow ? index + 1 : index - int(Step::frameEnd) + int(Step::textStart)), extends);
    return true;
  }
  switch (command) {
    case wider:
    case cmd::moveLettersTogether: {
      const auto all = story();
      if (!all) return true;
      // Without a selection, the gap in which the caret stands.
      const int position = caret().position;
      // The kerning of a gap is set on the character before it; clamped() takes care of position
      // 0, which has none.
      const Range range = HasSelection() ? GetSelection() : all->clamped({position - 1, position});
      reform(all->reformat(range, [&](text::CharacterFormat& format) {
        format.kerning += command == wider ? kerningStep : -kerningStep;
      }));
      return true;
    }
    case cmd::deleteWordBefore:
      Delete(Step::previousWord);
      return true;
    case cmd::deleteWordBehind:
      Delete(Step::nextWord);
      return true;
    default: {
      const Node* const text = nodeAtCaret();
      TXT_SetAttributes change;
      // The one case that answers false: there is no text node, or the command isn't one for text.
      // Other commands count as handled even if nothing changed.
      if (!text || !HandleTXTCmd(command, measuredOnPage(GetSelectionAttributes(), *text), change))
        return false;
      ApplyAttributes(measuredInText(change, *text));
      return true;
    }
  }
}

void TEXT::KeepUndoRecord() {
  // A record that exists is older and stays. Clearing typedEnd_ keeps later typing from joining
  // the step before.
  if (!record_) record_ = {home_, story()};
  typedEnd_ = -1;
}

// Out and in

std::string TEXT::GetSelectedText() const {
  const auto all = story();
  return all ? all->text(GetSelection()) : std::string();
}

text::Fragment TEXT::Copy() const {
  const Node* const text = nodeAtCaret();
  return text ? seenWords(*text, GetSelection()) : text::Fragment();
}

bool TEXT::FindText(std::string_view wanted, bool fromStart, bool matchesCase) {
  const auto all = story();
  if (!all) return false;
  // The search begins behind the selection, and a match becomes the selection, so repeated calls
  // go on from match to match. Without a match, the selection stays.
  const auto found = text::find(*all, wanted, fromStart ? 0 : GetSelection().end, matchesCase);
  if (found) Select(*found);
  return found.has_value();
}
