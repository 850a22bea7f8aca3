// Reads the look of the current text.

#include <algorithm>

#include "application/text/OnscreenText.h"
#include "application/text/TextPreferences.h"
#include "base/Text.h"
#include "document/ChosenLetters.h"
#include "document/DocumentData.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/TextMeasures.h"
#include "module/selection/text/Placements.h"
#include "module/selection/text/TextAttributes.h"
#include "module/states/ToolMeasures.h"
#include "names/commands.h"
#include "tools/base/StateMachine.h"

// Prepares stored attributes for display: they are measured on the page, a type without a family
// gets the default one, and in an endless frame the alignment comes from the placement on the
// path. GetAttributesOfNewText passes a null frame.
TXT_Attributes asShown(TXT_Attributes attributes, WNodeHandle frame) {
  attributes = document::measuredOnPage(std::move(attributes), frame);
  for (text::Type& type : attributes.character.types) {
    if (type.family.empty()) type.family = fonts::Library::installed().defaultFamily();
  }
  if (const auto shape = frameOfText(frame); shape && shape->isEndless) {
    attributes.paragraph.alignment = MapFitTextPlacementToJustify(*shape);
  }
  return attributes;
}

TXT_Attributes GetAttributesOfNewText(const WVGDoc& document, styles::Kind kind) {
  TXT_Attributes look = document.version().data().styles->defaultOf(kind)->GetProperties();
  // A new text has no mixed values, so every field is marked as set.
  look.set = text::Fields::all();
  return asShown(std::move(look), {});
}

namespace {

// Any tool other than the one for framed text leads to the style of artistic text.
styles::Kind kindOfTextTool() {
  return textPreferences().GetCurrentTextTool() == int(cmd::framedTextTool)
             ? styles::Kind::paragraphText
             : styles::Kind::artisticText;
}

/// Of the letters that are chosen, or else of all in the frame.
TXT_Attributes lookOf(const WVGDoc& document, WNodeHandle text) {
  TXT_Attributes common = attributesOf(text);
  const auto& chosen = ChosenLetters::of(document, text.GetStaticID());
  if (chosen.empty()) return common;
  const text::Story& story = *textOf(text)->story();
  // The common look starts from the first range, and merging the others leaves only what they
  // agree on as definite.
  TXT_Attributes letters = story.attributes(chosen.front());
  for (const text::Range& each : chosen)
    letters.MergeTXTAttribsForAmbigiousState(story.attributes(each));
  // Columns and vertical alignment belong to the frame and not to letters, so they come from the
  // whole text and are marked as set.
  letters.columns = common.columns;
  letters.verticalAlignment = common.verticalAlignment;
  letters.set = letters.set | text::Fields{text::Field::columns, text::Field::verticalAlignment};
  return letters;
}

// A text edited on screen takes precedence over the selection. Without any text, the result holds
// the defaults for what the text tool would create. Otherwise the looks of all texts are merged
// into one.
CurrentText read(const WVGDoc& document) {
  CurrentText current;
  const OnscreenText* const edited = OnscreenText::of(document);
  if (edited) {
    current.texts = {edited->frame()};
  } else {
    // The shadow of a text stands for the text.
    for (const document::NodeId id : nodesMeant(document.version(), document.selection().ids(), {},
                                                document::Partners::controls)) {
      // For a dimension the texts are among its children, so these are tested instead of the node
      // itself.
      const auto add = [&](const document::Node& node) {
        if (isText(node)) current.texts.push_back(document.handle(node));
      };
      const document::Node& node = *document.version().find(id);
      node.pathType == document::PathType::dimension ? document.version().forEachChild(node, add)
                                                     : add(node);
    }
  }
  if (current.texts.empty())
    current.attributes = GetAttributesOfNewText(document, kindOfTextTool());
  // all_of is true for an empty list, so emptiness has to be ruled out separately.
  current.isForWeb = !current.texts.empty() && std::ranges::all_of(current.texts, &isWebText);
  for (const WNodeHandle& text : current.texts) {
    const TXT_Attributes own =
        asShown(edited ? edited->stream().GetSelectionAttributes() : lookOf(document, text), text);
    const bool isFramed = text.GetPathType() == document::PathType::paragraphText;
    if (text == current.texts.front()) {
      current.attributes = own;
    } else {
      current.attributes.MergeTXTAttribsForAmbigiousState(own);
    }
    // The exchange lets this block run once: for an artistic text followed by frames A and B, it
    // runs at A only.
    if (isFramed && !std::exchange(current.hasFramed, true)) {
      // What only frames have is that of the first.
      current.attributes.columns = own.columns;
      current.attributes.verticalAlignment = own.verticalAlignment;
      current.attributes.set.add(text::Field::columns);
      current.attributes.set.add(text::Field::verticalAlignment);
    }
    if (!current.fitted && isFittedText(text)) current.fitted = text;
  }
  return current;
}

}  // namespace

// Keeps the last result and reads again only after the document, its selection or the text on
// screen has changed. The reference points into static storage, so a later call, also for another
// document, can overwrite what it shows.
const CurrentText& currentText(WVGDoc& document) {
  static struct {
    /// Stands for the document: another one never has the same.
    WNodeHandle root;
    std::vector<Subscription> changes;
    bool isValid = false;
    CurrentText current;
  } kept;
  if (const WNodeHandle root = document.handle(document::pagesRoot); root != kept.root) {
    const auto forget = [](const auto&...) { kept.isValid = false; };
    kept.root = root;
    kept.changes = {document.changed.listen(forget), document.selectionChanged.listen(forget),
                    onscreenTextChanged().listen(forget)};
    // A document that is new here has not signalled any change yet, so what was kept for the
    // previous one must be dropped by hand.
    forget();
  }
  // Marked as valid before reading, so that a change signalled during the reading still makes the
  // next call read again.
  if (!std::exchange(kept.isValid, true)) kept.current = read(document);
  return kept.current;
}

bool meansText(WVGDoc& document) {
  return !currentText(document).texts.empty() || isToolInUse(cmd::textTool);
}

// A closed text is sampled from its start, an edited one from the start of the caret's line, or
// just its selection if it has one.
std::string GetFontSample(const TEXT& text) {
  constexpr int longest = 39;
  const auto story = text.story();
  if (!story) return {};
  text::Range range{0, story->length()};
  if (text.GetEditState() != TEXT::EditState::closed) {
    range.begin = text.layout()->step(text.caret(), text::Step::lineStart).position;
    if (text.HasSelection()) range = text.GetSelection();
  }
  // Takes at most 39 positions: in a story of length 100, a start at 50 gives 50 to 89, and a
  // start at 80 gives 80 to 100.
  std::string words = story->text({range.begin, std::min(range.end, range.begin + longest)});
  // Breaks and tabs become spaces before the trimming, so they also vanish at both ends.
  std::ranges::replace_if(
      words, [](char c) { return c == '\n' || c == '\t'; }, ' ');
  return std::string(trimmed(words));
}

std::string GetFontSample(WVGDoc& document) {
  const document::Nodes& texts = currentText(document).texts;
  return texts.empty() ? std::string() : GetFontSample(*textOf(texts.front()));
}
