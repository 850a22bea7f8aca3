/*
 * Lets the user edit one text in the view: keys, letters, compositions and the pointer come in,
 * and undo steps, a selection and a caret come out. Edits pass through change(), which ends in
 * refresh(); that logs what is pending, follows the caret and has everything drawn anew. While
 * begun_ is set, the text is new and not yet a step of the history; log() or keep() makes it one,
 * and removeEmpty() takes it back. leave() decides between the last two when the editing ends.
 */
#include "application/text/OnscreenText.h"

#include <algorithm>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/Status.h"
#include "application/text/ShownFrames.h"
#include "application/text/TextClipboard.h"
#include "application/text/TextDrop.h"
#include "application/text/TextPreferences.h"
#include "application/transient/CTransientObjectMgr.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/BegunText.h"
#include "document/Clones.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/FacingPages.h"
#include "document/FittingFrames.h"
#include "document/OneStep.h"
#include "document/TUSR.h"
#include "document/TextEdges.h"
#include "document/TextFrames.h"
#include "document/TransactionTable.h"
#include "document/operations/Objects.h"
#include "document/operations/text/TextLog.h"
#include "document/operations/text/WebCompatible.h"
#include "document/snapping/ObjectPoints.h"
#include "names/texts/text.h"
#include "windows/Keys.h"

using text::Range;
using text::Step;

namespace {

// The editor that was made or pressed last. It is not owned: the destructor clears it, but only if
// no other editor has taken its place.
OnscreenText* active = nullptr;

constexpr display::Pixel selectionColour = display::pixel(0x0B, 0x72, 0x85, 70);

// Control with an arrow goes by reading order, so left means the next word where the paragraph
// runs to the left. Plain arrows go by what is seen and need no swap. No value means that the key
// doesn't move the caret.
std::optional<Step> stepOf(int key, bool byWords, bool runsLeft) {
  switch (key) {
    case VK_LEFT:
      return !byWords ? Step::left : runsLeft ? Step::nextWord : Step::previousWord;
    case VK_RIGHT:
      return !byWords ? Step::right : runsLeft ? Step::previousWord : Step::nextWord;
    case VK_UP:
      return byWords ? Step::previousParagraph : Step::lineUp;
    case VK_DOWN:
      return byWords ? Step::nextParagraph : Step::lineDown;
    case VK_HOME:
      return byWords ? Step::textStart : Step::lineStart;
    case VK_END:
      return byWords ? Step::textEnd : Step::lineEnd;
    case VK_PRIOR:
      return Step::frameStart;
    case VK_NEXT:
      return Step::frameEnd;
    default:
      return std::nullopt;
  }
}

WNodeHandle frameOfCaret(const TEXT& text) {
  // Without a place for the caret, the last shown frame stands in for it, or the last frame of all
  // if none is shown.
  if (const auto caret = text.GetCaretInfo()) return caret->frame;
  // It stands where the text has no room.
  const auto shown = shownFrames(text.FirstFrame());
  return shown.empty() ? text.GetLastFrame() : shown.back();
}

/// The text may go on there. From then on the place is one of that page.
WNodeHandle frameOnFacingPage(const CZozivorView& view, const TEXT& text, Point& place) {
  const ZAdadTransDoc& document = *view.GetDocument();
  // Tried on a copy: the caller's place changes only when a frame is found. If turning leaves the
  // copy as it was, there is no other page to look at.
  Point there = place;
  const document::Version version = turnedTo(document.version(), there);
  const document::Node* const first = version.find(text.FirstFrame().GetStaticID());
  if (there == place || !first) return {};
  for (const document::NodeId id : framesOf(version, *first)) {
    const WNodeHandle frame = document.handle(id);
    if (version.pageOf(*version.find(id))->id != version.data().activePage ||
        !document::isInTextFrame(frame, there))
      continue;
    place = there;
    return frame;
  }
  return {};
}

/// Whether an effect is made from the text, or a dimension shows it: it waits for the next letters.
bool isNeeded(WNodeHandle text) {
  const document::Version& version = text.GetDocument()->version();
  const document::Node& node = *version.find(text.GetStaticID());
  return isPartOfDimension(version, node) || !effectsOn(version, node).empty();
}

}  // namespace

// Made at the first call, so it exists whoever asks first.
Event<char32_t>& onscreenTextTyped() {
  static Event<char32_t> event;
  return event;
}

Event<>& onscreenTextChanged() {
  static Event<> event;
  return event;
}

// The frame must hold a text, as the result of textOf is used unchecked. begun is given for a text
// that is not yet in the history, and is null for an existing one.
OnscreenText::OnscreenText(CZozivorView& view, WNodeHandle frame,
                           std::shared_ptr<document::BegunText> begun)
    : view_(view),
      document_(*view.GetDocument()),
      text_(*textOf(frame)),
      begun_(std::move(begun)),
      // Another view, undo or a macro may change the text too.
      changed_(document_.changed.listen([this](const ZAdadTransDoc::Changed&) { changed(); })) {
  // The destructor takes these three back in reverse order.
  text_.BeginEdit(TEXT::EditState::onScreen);
  view_.GetTransientObjectMgr().AddObject(*this);
  view_.TakeText(true);
  active = this;
}

OnscreenText::~OnscreenText() {
  view_.TakeText(false);
  view_.GetTransientObjectMgr().RemoveObject(*this);
  text_.EndEdit();
  if (active == this) active = nullptr;
  onscreenTextChanged().tell();
}

// An editor whose text has gone counts as none, even while the object itself still lives.
OnscreenText* OnscreenText::current() {
  return active && active->isThere() ? active : nullptr;
}

OnscreenText* OnscreenText::of(const ZAdadTransDoc& document) {
  return current() && &active->document_ == &document ? active : nullptr;
}

// True only if the frame is the whole selection; one more selected object makes it false.
bool OnscreenText::isSelected() const {
  const WNodeHandle selected = document_.TreeMgr()->FirstSelected();
  return document_.selection().size() == 1 && textOf(selected) == &text_ && isOnShownPage(selected);
}

// Holds through a whole composition, however long, and for two seconds after a key: with the last
// key at 10 s it is true at 11.5 s and false at 12 s. The steady clock keeps changes of the system
// time out of it.
bool OnscreenText::isBeingTyped() const {
  constexpr std::chrono::seconds pause(2);
  return !text_.GetComposition().isEmpty() || std::chrono::steady_clock::now() - lastKey_ < pause;
}

WNodeHandle OnscreenText::frame() const {
  // Who marks all words stays in his frame, though they end in another one, where the caret is.
  if (text_.HasSelection() && isSelected()) return document_.TreeMgr()->FirstSelected();
  return frameOfCaret(text_);
}

// Empty both where no frame of this text lies and where the place doesn't mean its words.
WNodeHandle OnscreenText::frameAt(Point place) const {
  const WNodeHandle frame = FindTextFrameAtPoint(view_, text_, place);
  return frame && areWordsMeant(view_, frame, place) ? frame : WNodeHandle();
}

bool OnscreenText::isInSelection(Point place) const {
  return text_.HasSelection() && text_.IsPointInSelection(frameAt(place), place);
}

// What the user does

bool OnscreenText::key(int key) {
  lastKey_ = std::chrono::steady_clock::now();
  const bool control = isKeyDown(VK_CONTROL);
  const bool shift = isKeyDown(VK_SHIFT);
  const bool runsLeft = text_.story()->paragraph(text_.GetCaret().paragraph).format->isRightToLeft;
  // Keys that move the caret come first. For the rest, true means that the key is used up, even if
  // there was nothing to delete.
  if (const auto step = stepOf(key, control, runsLeft)) {
    shift ? text_.ExtendSelectionBy(*step) : text_.MoveCaret(*step);
    refresh();
    return true;
  }
  switch (key) {
    case VK_BACK:
      change([&](TEXT& text) {
        return text.Delete(control ? Step::previousWord : Step::previousCharacter);
      });
      return true;
    case VK_DELETE:
      // Shift with Delete cuts; with Control held as well, it deletes up to the next word instead.
      if (shift && !control) {
        cut();
      } else {
        change([&](TEXT& text) {
          return text.Delete(control ? Step::nextWord : Step::nextCharacter);
        });
      }
      return true;
    case VK_INSERT:
      // Control copies and Shift pastes; with both or neither the key is left to others.
      if (control == shift) return false;
      control ? copy() : paste();
      return true;
    default:
      return false;
  }
}

void OnscreenText::type(char32_t character) {
  lastKey_ = std::chrono::steady_clock::now();
  const bool isEnter = character == U'\r' || character == U'\n';
  // Enter has to be sorted out before the test for control characters below, which would drop it.
  // Control makes a column break, Shift a line break, and neither a new paragraph. Where line
  // breaks are plain characters, it becomes a newline whatever is held.
  if (isEnter && !text_.LineBreaksAreCharacters()) {
    if (isKeyDown(VK_CONTROL)) {
      character = text::columnBreak;
    } else if (isKeyDown(VK_SHIFT)) {
      character = text::lineBreak;
    } else {
      if (change([](TEXT& text) { return text.InsertParagraphBreak(); }))
        onscreenTextTyped().tell(U'\n');
      return;
    }
  } else if (isEnter) {
    character = U'\n';
  } else if ((character < U' ' && character != U'\t') || character == 0x7F) {
    return;  // keys that have done their work already
  } else if (character == U'\t' && isWebText(frame())) {
    return;  // web pages have no tabs
  }
  const std::string typed = toUtf8(std::u32string_view(&character, 1));
  // Listeners hear only of letters that went in, and only after change() has refreshed the view.
  if (change([&](TEXT& text) { return text.Type(typed); })) onscreenTextTyped().tell(character);
}

// The focus counts from the start of the unfinished letters, not of the text; Draw adds the
// offset.
void OnscreenText::compose(const std::string& unfinished, Range focus) {
  focus_ = focus;
  if (unfinished.empty() && text_.GetComposition().isEmpty()) return;
  // Made once for a whole composition in an existing text and let go in refreshInPlace() when no
  // unfinished letters are left. A new text has its begun_ already.
  if (!begun_ && !unfinished_) unfinished_ = std::make_shared<document::BegunText>(document_);
  text_.Compose(unfinished);
  refresh();
}

// The view ends its composition first; the empty compose() then clears what may be left and does
// nothing if there is none.
void OnscreenText::settle() {
  view_.EndComposition();
  compose({});
}

// Unfinished letters are settled before the place is looked up, so the caret is set in the
// finished text. More than three clicks count as three.
void OnscreenText::press(Point place, bool extends, int clicks) {
  settle();
  active = this;
  const WNodeHandle in = frameAt(place);
  if (!in) return refresh();
  clicks_ = std::min(clicks, 3);
  extends ? text_.ExtendSelectionTo(in, place) : text_.SetCaretAt(in, place);
  if (clicks_ > 1) {
    text_.SelectUnitAt(text_.caret().position,
                       clicks_ == 2 ? TEXT::Unit::word : TEXT::Unit::paragraph);
  }
  // Kept as the fixed part of the selection while the pointer is dragged.
  pressed_ = text_.GetSelection();
  refresh();
}

void OnscreenText::drag(Point place) {
  // Looks under the pointer first, then on the facing page, which may change the place, and at
  // last falls back to the frame being edited, so a drag outside still extends the selection.
  WNodeHandle in = frameAt(place);
  if (!in) in = frameOnFacingPage(view_, text_, place);
  if (!in) in = frame();
  text_.ExtendSelectionTo(in, place);
  if (clicks_ > 1) {
    // All words, or paragraphs, from the one that was pressed to the one that is pointed at.
    text_.SelectUnitAt(text_.caret().position,
                       clicks_ == 2 ? TEXT::Unit::word : TEXT::Unit::paragraph);
    // Joins the unit pointed at with the one pressed, which thus stays marked in both directions.
    // With 10 to 15 pressed, pointing at 30 to 34 gives 10 to 34, and at 2 to 6 gives 2 to 15.
    const Range here = text_.GetSelection();
    text_.Select({std::min(here.begin, pressed_.begin), std::max(here.end, pressed_.end)});
  }
  refresh();
}

void OnscreenText::copy() const {
  if (text_.HasSelection()) copyText(text_.Copy());
}

void OnscreenText::cut() {
  if (!text_.HasSelection()) return;
  copy();
  change([](TEXT& text) { return text.DeleteSelection(); });
}

void OnscreenText::paste() {
  const auto kept = chooseKeptFormats();
  if (!kept) return;
  // The message is for text that was there but didn't go in; a clipboard without text passes in
  // silence.
  if (!change([&](TEXT& text) { return pasteText(text, *kept); }) && canPaste()) {
    StatusSetMessageText(loadString(texts::textNotPasted));
  }
}

bool OnscreenText::canPaste() {
  return isTextOnClipboard();
}

// What becomes of it

namespace {

/// A callout is drawn before its words are written, and becomes a step with them.
Result logNew(ZAdadTransDoc& document, WNodeHandle text) {
  const document::Version& version = document.version();
  const document::Node* const node = version.find(text.GetStaticID());
  const document::Node* const around = node ? version.parent(*node) : nullptr;
  return around && around->pathType == document::PathType::dimension
             ? LogDimensionCreate({document, {document.handle(*around)}})
             : LogObjectCreate({document, {text}});
}

}  // namespace

void OnscreenText::log() {
  const TEXT_GLOBALUNDORECORD* const pending = text_.GetUndoRecord();
  // A look that was chosen for a new text is no step before there are letters to show it.
  if (!pending || (begun_ && text_.IsEmpty())) return;
  // A copy, because fitting the frame and logging work on the same text and may change the pending
  // record.
  const TEXT_GLOBALUNDORECORD record = *pending;
  if (textPreferences().GetExpandShrinkTxtFrame()) fitFrameToText(text_.GetLastFrame());
  // An existing text needs only its record logged. A new one goes on below, where its creation,
  // first words and web setting form one step.
  if (!begun_) {
    (void)LogTextUndoRedo(record.frame, record);
    return;
  }
  // The text and its first words come and go together.
  const auto begun = std::exchange(begun_, nullptr);
  (void)document::allOrNothing(document_, [&] {
    (void)logNew(document_, record.frame);
    (void)LogTextUndoRedo(record.frame, record);
    const bool isForWeb = textPreferences().GetAutoHTMLText() && !text_.LineBreaksAreCharacters() &&
                          canBeWebText(record.frame);
    if (isForWeb) (void)SetTextWebCompatible(document_, {record.frame}, true);
    return Result();
  });
}

// Returns whether the edit took place, and refreshes in either case. A new text is edited
// directly, as log() will make its step; an existing one is edited inside LogTyping, which gets a
// draft to compare.
bool OnscreenText::change(const std::function<bool(TEXT& text)>& change) {
  bool isDone = false;
  if (begun_) {
    isDone = change(text_);
  } else {
    // The caret alone makes no step.
    bool isChanged = false;
    const auto put = [&](TEXT& text, document::Draft& draft) {
      const document::Version before = draft.version();
      isDone = change(text);
      isChanged = isDone && !draft.version().isSameAs(before);
      return isChanged;
    };
    const Result typed = LogTyping(text_.FirstFrame(), put);
    // If only the caret moved, no step is logged and yet the edit counts as done. If the text did
    // change, the step must have been logged as well.
    isDone = isDone && (typed || !isChanged);
  }
  refresh();
  return isDone;
}

// Pending edits are logged before the caret is followed, because logging may resize the frame in
// which it stands.
void OnscreenText::refresh() {
  if (!isThere()) return;
  log();
  followCaret();
  refreshInPlace();
}

void OnscreenText::refreshInPlace() {
  if (!isThere()) return;
  log();
  if (text_.GetComposition().isEmpty()) unfinished_.reset();
  // Shown at once after each edit or move, so that the caret isn't lost in the dark half of a
  // blink.
  isCaretShown_ = true;
  changed();
  onscreenTextChanged().tell();
}

void OnscreenText::followCaret() {
  const WNodeHandle in = frameOfCaret(text_);
  // The page is turned first, then the frame selected, then the view scrolled, so that the
  // scrolling happens on the right page.
  if (!isOnShownPage(in)) {
    const document::Version& version = document_.version();
    document_.SetActivePage(document_.handle(*version.pageOf(*version.find(in.GetStaticID()))));
  }
  CTreeMgr& tree = *document_.TreeMgr();
  // The selection is left alone if it is this very frame already.
  if (!tree.OneNodeSelected() || tree.FirstSelected() != in) {
    tree.restore(document::Selection({in.GetStaticID()}));
  }
  const auto caret = text_.GetCaretInfo();
  if (!caret) return;
  const WZoomManager& zoom = view_.zoom();
  const PixelPoint foot = zoom.toPixels(rounded(caret->foot));
  const PixelPoint head = zoom.toPixels(rounded(caret->head));
  // Foot and head may lie either way round in a turned frame. One pixel is added because an
  // upright caret has no width: x 120 for both gives 120 to 121.
  PixelRect line{std::min(foot.x, head.x), std::min(foot.y, head.y), std::max(foot.x, head.x) + 1,
                 std::max(foot.y, head.y) + 1};
  view_.SetCaretPlace(line);
  view_.AutoPanToPoints(Rect::between(rounded(caret->foot), rounded(caret->head)));
}

// Makes a new text a step without any words logged beside it, so its pending records are dropped
// first. It does nothing once begun_ is empty.
void OnscreenText::keep() {
  const auto begun = std::exchange(begun_, nullptr);
  if (!begun) return;
  text_.ClearUndoRecords();
  (void)logNew(document_, text_.FirstFrame());
}

void OnscreenText::leave() {
  // Unfinished letters must be dealt with before the text is asked whether it is empty.
  settle();
  if (!isThere()) return;
  const WNodeHandle frame = text_.FirstFrame();
  const bool isFree = text_.LineBreaksAreCharacters();
  // An empty frame of its own is something to go on with; in a shape nobody would see it.
  const bool isInShape = bool(shapeFilledBy(frame));
  // A new text goes if it is free or fills a shape; an existing one only if it is free and nothing
  // depends on it. All others stay, empty or not.
  const bool canGo = begun_ ? isFree || isInShape : isFree && !isNeeded(frame);
  if (text_.IsEmpty() && canGo) {
    removeEmpty();
  } else {
    keep();
  }
}

void OnscreenText::removeEmpty() {
  CTransactionMgr& history = *document_.GetTransactionMgr();
  text_.ClearUndoRecords();
  // A new text is in no step yet, so it is taken back without touching the history; if that
  // removes it, the next test ends the work.
  if (const auto begun = std::exchange(begun_, nullptr)) begun->takeBack();
  // A text that undo has emptied waits for redo.
  if (!isThere() || history.CanRedoTransaction()) return;
  // It goes in the step that took its last letters, so that undo brings back both.
  const WNodeHandle frame = text_.FirstFrame();
  const auto remove = [&](document::Work& work) {
    const document::Node& text = *work.draft.find(frame.GetStaticID());
    // The clones are found through the original, so they go before it.
    for (const document::NodeId clone : clonesOf(work.version(), text)) work.draft.remove(clone);
    work.draft.remove(frame.GetStaticID());
    work.continuesLastStep = true;
    return Result();
  };
  (void)history.Log(newTransaction(document_, document::Operation::type), {document_, {}}, remove);
}

// What is seen of it

void OnscreenText::blink() {
  isCaretShown_ = !isCaretShown_;
  changed();
}

void OnscreenText::drawStretch(Tarmis::IDrawingSurface& surface, Range range,
                               bool isUnfinished) const {
  const document::Version& version = document_.version();
  const auto layout = text_.layout();
  // What is marked on the facing page is seen there, too.
  const document::FacingPage other = besideActivePage(version);
  const document::Node* const first = version.find(text_.FirstFrame().GetStaticID());
  if (!first) return;
  for (const document::NodeId id : framesOf(version, *first)) {
    const document::Node& node = *version.find(id);
    const bool isBeside = other.page && version.pageOf(node) == other.page;
    if (!isBeside && !isOnShownPage(document_.handle(id))) continue;
    const Matrix aside = Matrix::translation(isBeside ? other.distance : 0, 0);
    // Frames out of sight are skipped before the layout has to work out their part of the range;
    // the boxes of the single pieces are tested again below.
    if (!aside.mapBox(version.paintedBox(node)).touches(surface.GetVisibleBounds())) continue;
    const Matrix toView = then(node.transformation, aside);
    for (const text::Quad& quad : layout->selection(range, node.details->frame)) {
      Rect box;
      for (const RealPoint corner : quad) box.include(rounded(toView.map(corner)));
      if (!box.touches(surface.GetVisibleBounds())) continue;
      geometry::Path path;
      path.moveTo(rounded(toView.map(quad[0])));
      path.lineTo(rounded(toView.map(quad[1])));
      // Unfinished letters get only the edge between the first two corners, as an open line; a
      // selection gets the whole closed shape, which the brush fills.
      if (!isUnfinished) {
        path.lineTo(rounded(toView.map(quad[2])));
        path.lineTo(rounded(toView.map(quad[3])));
        path.close();
      }
      surface.DrawCurve(path);
    }
  }
}

void OnscreenText::Draw(Tarmis::IDrawingSurface& surface) {
  if (!isThere()) return;
  const Range unfinished = text_.GetComposition();
  const bool isComposing = !unfinished.isEmpty();
  // Held within the unfinished letters: with these at 20 to 25, a focus of 3 to 9 becomes 23 to
  // 25.
  const Range focus{std::min(unfinished.begin + focus_.begin, unfinished.end),
                    std::min(unfinished.begin + focus_.end, unfinished.end)};
  // During a composition its focus is marked in place of the selection. The clear pen leaves the
  // filled shapes without an outline.
  if (const Range selected = isComposing ? focus : text_.GetSelection(); !selected.isEmpty()) {
    surface.PushPenStyle({.colour = display::clearPixel});
    surface.PushBrushStyle({selectionColour});
    drawStretch(surface, selected, false);
    surface.PopBrushStyle();
    surface.PopPenStyle();
  }
  if (isComposing) drawStretch(surface, unfinished, true);
  if (!isCaretShown_) return;
  const auto caret =
      text_.layout()->caretLine(isComposing ? text::Caret{focus.end, true} : text_.caret());
  if (!caret) return;
  WNodeHandle in = text_.FirstFrame();
  // The layout gives the frame as a number counted from the first, so the chain is walked that
  // many times.
  for (int i = 0; i < caret->frame; ++i) in = text_.NextFrame(in);
  // Unlike the selection, the caret isn't drawn on the facing page.
  if (!isOnShownPage(in)) return;
  const Matrix toPage = matrixOfText(in);
  surface.PushPenStyle({.width = 2});
  const Point line[] = {rounded(toPage.map(caret->foot)), rounded(toPage.map(caret->head))};
  surface.DrawPolyline(line);
  surface.PopPenStyle();
}
