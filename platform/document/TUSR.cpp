/*
 * Lets callers ask about texts and change them through handles of their frames. Questions look the
 * frame up in the document's present version, and a frame that is gone gets a harmless answer such
 * as null, false, zero or an empty handle. Changes first work out the new frame or story from what
 * is there now, then hand a lambda to BegunText, which supplies the draft to write it into. Laying
 * all texts anew goes to the transaction manager instead, as a correction. Neighbours in a chain
 * of frames and the direction of writing are asked of the TEXT object, the rest of the node and
 * its layout.
 */
#include "document/TUSR.h"

#include <algorithm>
#include <memory>
#include <set>

#include "com/Turn.h"
#include "document/BegunText.h"
#include "document/DocumentData.h"
#include "document/FittingFrames.h"
#include "document/NewTexts.h"
#include "document/PageTree.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "document/WrittenFigures.h"
#include "document/ZAdadTransDoc.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Path.h"
#include "styles/WStyleList.h"
#include "text/Curve.h"
#include "text/Search.h"

using document::BegunText;
using document::Draft;
using document::findText;
using document::Node;
using document::Spot;
using text::Frame;
using text::Range;

namespace {

/// Null when the node is gone.
const Node* find(WNodeHandle node) {
  const ZAdadTransDoc* const document = node.GetDocument();
  return document ? document->version().find(node.GetStaticID()) : nullptr;
}

// The layout belongs to the whole story, whichever of its frames is asked. The pointer is borrowed
// from the node and is good only while something still holds that layout.
const text::Layout* layoutOf(WNodeHandle text) {
  const Node* const node = findText(text);
  return node ? node->details->layout.get() : nullptr;
}

// The layout lists the frames of the whole story; the node knows by its number which one is its
// own.
const Frame* frameOf(WNodeHandle text) {
  const Node* const node = findText(text);
  return node ? &node->details->layout->frames()[node->details->frame] : nullptr;
}

// Looking for the text first also makes sure that there is a document to dereference. False
// without calling `change` when the text is gone.
template <class Change>
bool change(WNodeHandle text, Change&& change) {
  return findText(text) && BegunText::change(*text.GetDocument(), change);
}

/// Macros write on any layer, and the user where he sees what he writes. noNode when he doesn't.
document::NodeId placeIn(const document::Version& version, WNodeHandle parent) {
  if (!parent) {
    const auto place = placeOfNewObjects(version);
    return place ? *place : document::noNode;
  }
  const document::NodeId id = parent.GetStaticID();
  // While a macro has its turn, the layer isn't asked. Otherwise the parent must exist in this
  // version, because what find() returns is dereferenced.
  const bool canWrite =
      com::MacrosTurn::now() || isFree(version, *version.find(id), document::toChoose);
  return canWrite ? id : document::noNode;
}

/// `add` answers what it has made in that place, if it can.
template <class Add>
WNodeHandle create(ZAdadTransDoc& document, WNodeHandle parent, Add&& add) {
  // The place is settled before a draft is begun, so a refusal leaves the document as it was and
  // gives an empty handle.
  const document::NodeId below = placeIn(document.version(), parent);
  if (below == document::noNode) return {};
  return BegunText::create(document, [&](Draft& draft) { return add(draft, below); });
}

// The text must be there. If a story has 100 characters and this frame shows 40 to 70, the scope
// `story` gives 0 to 100, `frame` gives 40 to 70, and the remaining case runs from this frame to
// the end, 40 to 100.
Range rangeOf(WNodeHandle frame, TextScope scope) {
  const Node& node = *findText(frame);
  const Range own = rangeOfFrame(node);
  return {scope == TextScope::story ? 0 : own.begin,
          scope == TextScope::frame ? own.end : node.details->layout->story()->length()};
}

}  // namespace

TEXT* textOf(WNodeHandle object) {
  ZAdadTransDoc* const document = object.GetDocument();
  return document ? document->text(object.GetStaticID()) : nullptr;
}

WNodeHandle createArtisticText(ZAdadTransDoc& document, Point baseline, std::string_view words,
                               WNodeHandle parent) {
  return create(document, parent, [&](Draft& draft, document::NodeId below) {
    return addArtisticText(draft, baseline, words, below);
  });
}

WNodeHandle createFramedText(ZAdadTransDoc& document, const Rect& area, WNodeHandle parent) {
  return create(document, parent, [&](Draft& draft, document::NodeId below) {
    return addFramedText(draft, area, below);
  });
}

WNodeHandle firstFrameOf(WNodeHandle frame) {
  const TEXT* const text = textOf(frame);
  return text ? text->FirstFrame() : WNodeHandle();
}

WNodeHandle lastFrameOf(WNodeHandle frame) {
  const TEXT* const text = textOf(frame);
  return text ? text->GetLastFrame() : WNodeHandle();
}

WNodeHandle nextFrameOf(WNodeHandle frame) {
  const TEXT* const text = textOf(frame);
  return text ? text->NextFrame(frame) : WNodeHandle();
}

WNodeHandle previousFrameOf(WNodeHandle frame) {
  const TEXT* const text = textOf(frame);
  return text ? text->PrevFrame(frame) : WNodeHandle();
}

Matrix matrixOfText(WNodeHandle frame) {
  const Node* const node = findText(frame);
  return node ? node->transformation : Matrix();
}

// Answers a copy, which the caller can keep while the text is changed.
std::optional<Frame> frameOfText(WNodeHandle frame) {
  const Frame* const found = frameOf(frame);
  return found ? std::optional(*found) : std::nullopt;
}

bool setColumns(WNodeHandle frame, const TXT_Columns& columns) {
  const Frame* const now = frameOf(frame);
  if (!now || now->kind == Frame::Kind::free || now->kind == Frame::Kind::curve) return false;
  // setFrame() takes a whole frame, so the present one is copied and all but its columns stays as
  // it is.
  Frame wanted = *now;
  wanted.columns = columns;
  return change(frame, [&](Draft& draft) { setFrame(draft, frame.GetStaticID(), wanted); });
}

bool fitFrameToText(WNodeHandle frame) {
  if (!frameOf(frame) || frameOf(frame)->kind != Frame::Kind::box) return false;
  // The call inside is the overload that works on a draft, not a recursion.
  return change(frame, [&](Draft& draft) { fitFrameToText(draft, frame.GetStaticID()); });
}

// The words of the whole story, even when the handle is one of several frames.
std::string wordsIn(WNodeHandle text) {
  const text::Layout* const layout = layoutOf(text);
  return layout ? layout->story()->text() : std::string();
}

bool setWords(WNodeHandle text, std::string_view words) {
  const text::Layout* const layout = layoutOf(text);
  // The limit is compared with bytes, so words with letters of several bytes reach it sooner.
  if (!layout || words.size() > std::size_t(text::Story::mostCharacters)) return false;
  const bool isFree = text.GetPathType() == document::PathType::artisticText;
  const auto edit = layout->story()->replace({0, layout->story()->length()}, words, {}, isFree);
  return change(text, [&](Draft& draft) { setStory(draft, text.GetStaticID(), edit.story); });
}

// Works on stories only and leaves the document alone; the caller decides whether to put the
// result in. The story is null when the text is gone, and the old one when nothing was replaced.
std::pair<std::shared_ptr<const text::Story>, int> withReplacedWords(WNodeHandle text,
                                                                     std::string_view wanted,
                                                                     std::string_view words,
                                                                     bool matchesCase) {
  const text::Layout* const layout = layoutOf(text);
  if (!layout) return {};
  const bool isFree = text.GetPathType() == document::PathType::artisticText;
  const document::Version& version = text.GetDocument()->version();
  const Node& node = *version.find(text.GetStaticID());
  const bool mayMeasure = isPartOfDimension(version, node);
  std::shared_ptr<const text::Story> story = layout->story();
  int count = 0;
  for (auto found = text::find(*story, wanted, 0, matchesCase); found;) {
    const text::Edit edit = story->replace(*found, words, {}, isFree);
    // In a text of a dimension, a replacement is dropped and not counted when replaceMeasure()
    // answers true for the words it would give.
    const bool staysTrue = !mayMeasure || !replaceMeasure(version, node, edit.story->text());
    if (staysTrue) story = edit.story;
    count += staysTrue;
    // Goes on behind the new words, so they are never searched themselves. Replacing "a" by "aa"
    // in "a b a" inserts at 0 to 2, next finds the "a" that now stands at 5, and ends with a count
    // of 2. After a dropped replacement it goes on behind the words found, or it would find them
    // forever.
    found = text::find(*story, wanted, staysTrue ? edit.inserted.end : found->end, matchesCase);
  }
  return {std::move(story), count};
}

int replaceWords(WNodeHandle text, std::string_view wanted, std::string_view words,
                 bool matchesCase) {
  const auto replaced = withReplacedWords(text, wanted, words, matchesCase);
  const auto put = [&](Draft& draft) { setStory(draft, text.GetStaticID(), replaced.first); };
  // With nothing replaced no change is begun, and a change that fails counts as 0.
  return replaced.second > 0 && change(text, put) ? replaced.second : 0;
}

// Counts digits and signs too, but no blanks, tabs or line feeds. "é a" has the bytes C3 A9 20 61:
// C3 and 61 count, A9 only continues a character, 20 is a blank, which makes 2.
int countOfLetters(WNodeHandle text) {
  return int(std::ranges::count_if(wordsIn(text), [](char c) {
    // Of each character its first byte.
    return (c & 0xC0) != 0x80 && c != ' ' && c != '\n' && c != '\t';
  }));
}

TXT_Attributes attributesOf(WNodeHandle frame) {
  const text::Layout* const layout = layoutOf(frame);
  if (!layout) return {};
  TXT_Attributes common = layout->story()->attributes(rangeOf(frame, TextScope::frame));
  common.columns = layout->columns(findText(frame)->details->frame);
  common.verticalAlignment = frameOf(frame)->verticalAlignment;
  // Columns and alignment come from the frame and not from the story, so they have to be marked as
  // set by hand.
  common.set = common.set | text::Fields{text::Field::columns, text::Field::verticalAlignment};
  return common;
}

void setAllTextsAnew(ZAdadTransDoc& document) {
  using Layouts = std::set<std::weak_ptr<const text::Layout>, std::owner_less<>>;
  // Undo brings back texts as they ran before. Each is set once.
  const auto known = std::make_shared<Layouts>();
  const bool wasModified = document.isModified();
  const Result result = document.GetTransactionMgr()->correct([known](Draft& draft) {
    // A copy, so that the nodes being walked through stay while the draft changes.
    const document::Version before = draft.version();
    for (const Node* const node : everything(before)) {
      // Setting a story once covers all its frames, so only the first one leads to it.
      if (!isText(*node) || node->details->frame != 0) continue;
      if (known->contains(node->details->layout)) continue;
      setAnew(draft, node->id);
      // Looked up again in the draft, because the node has a new layout now. Remembering that one
      // lets a later run pass it over.
      known->insert(draft.find(node->id)->details->layout);
    }
  });
  // New line breaks alone shouldn't make a saved document count as modified. If it was modified
  // before, the mark stays, for there is other work to save.
  if (result && !wasModified) document.markSaved(document.latest());
}

// Asks about the story as a whole, not about this one frame. A text that is gone counts as
// fitting.
bool fitsItsFrame(WNodeHandle text) {
  const text::Layout* const layout = layoutOf(text);
  return !layout || !layout->overflows();
}

bool isInRectangle(WNodeHandle frame) {
  const Frame* const found = frameOf(frame);
  return found && found->kind == Frame::Kind::box && found->slant == 0;
}

bool runsDown(WNodeHandle frame) {
  const TEXT* const text = textOf(frame);
  return text && text->IsVerticalText();
}

bool runsFromRight(WNodeHandle frame) {
  const TEXT* const text = textOf(frame);
  return text && text->IsRightToLeftStream();
}

bool hasSeveralColours(WNodeHandle text) {
  const text::Layout* const layout = layoutOf(text);
  if (!layout) return false;
  const text::Story& story = *layout->story();
  // The attributes of a range hold only what its letters have in common, so a missing fill means
  // that they differ.
  return !story.attributes({0, story.length()}).has(text::Field::fill);
}

bool canBreakTextApart(WNodeHandle text) {
  const Frame* const frame = frameOf(text);
  // Blanks don't count as letters: "A B" has two and can be broken apart, "A " has one and can't.
  return frame && frame->kind != Frame::Kind::curve && layoutOf(text)->frames().size() == 1 &&
         !find(text)->details->bends && countOfLetters(text) > 1;
}

bool usesTextStyle(WNodeHandle frame, std::string_view style) {
  const text::Layout* const layout = layoutOf(frame);
  if (!layout) return false;
  const text::Story& story = *layout->story();
  const Range range = rangeOf(frame, TextScope::frame);
  // Both ends are included, so a paragraph that stands only partly in this frame counts, and an
  // empty range still asks about the paragraph at its place.
  for (int i = story.place(range.begin).paragraph; i <= story.place(range.end).paragraph; ++i) {
    if (story.paragraph(i).format->style == style) return true;
  }
  return false;
}

// One closed part is enough, even when other parts of the path are open. The object is usually no
// text, hence find() and not findText().
bool canHoldText(WNodeHandle object) {
  const Node* const node = find(object);
  return node && node->path &&
         std::ranges::any_of(node->path->types, &geometry::NodeType::isClosed);
}

bool isWebText(WNodeHandle frame) {
  const Node* const node = findText(frame);
  if (!node || node->pathType != document::PathType::paragraphText) return false;
  // Nothing in the text itself says so; the layer it lies on decides.
  const Node* const layer = frame.GetDocument()->version().layerOf(*node);
  return layer && layer->pathType == document::PathType::webLayer;
}

bool canBeWebText(WNodeHandle frame) {
  // isInRectangle() has to come first: it is false for a text that is gone, and the later
  // conditions dereference what they find. The frame may be moved, but not turned or scaled.
  return isInRectangle(frame) && !runsDown(frame) &&
         findText(frame)->transformation.isTranslation() &&
         frameOf(frame)->columns.columns.size() < 2;
}

std::optional<TEXT_GLOBALUNDORECORD> recordOfText(WNodeHandle text) {
  const text::Layout* const layout = layoutOf(text);
  if (!layout) return std::nullopt;
  // Shares the story instead of copying it. That is enough, since changes put another story in its
  // place and leave this one alone.
  return TEXT_GLOBALUNDORECORD{text, layout->story(), false};
}

bool restoreText(const TEXT_GLOBALUNDORECORD& record) {
  return record.story && change(record.frame, [&](Draft& draft) {
           setStory(draft, record.frame.GetStaticID(), record.story);
         });
}

bool isFittedText(WNodeHandle text) {
  const Frame* const frame = frameOf(text);
  return frame && frame->kind == Frame::Kind::curve;
}

FITTEXTDATA fitOfText(WNodeHandle text) {
  const Frame* const frame = frameOf(text);
  // The fit is converted with the text's transformation to what it measures on the page. Texts on
  // no curve get an answer too, so ask isFittedText() first where that matters.
  return frame ? text::fitOnPage(frame->fit, findText(text)->transformation) : FITTEXTDATA();
}

WNodeHandle pathOfText(WNodeHandle text) {
  return isFittedText(text) ? text.GetDocument()->handle(shapeOf(*findText(text))) : WNodeHandle();
}

// Uses the same link to a shape as pathOfText(), but the kind of frame tells whether the text runs
// along it or fills it. For one text at most one of the two answers a handle.
WNodeHandle shapeFilledBy(WNodeHandle text) {
  const Frame* const frame = frameOf(text);
  return frame && frame->kind == Frame::Kind::shape
             ? text.GetDocument()->handle(shapeOf(*findText(text)))
             : WNodeHandle();
}

std::optional<CTxtRepelInfo> wrapAround(WNodeHandle object) {
  const Node* const node = find(object);
  // Works for objects of any kind, so it can't count on details being there.
  if (!node || !node->details || !node->details->wrap) return std::nullopt;
  return *node->details->wrap;
}
