// Reads the look of the current text.

#include "application/text/OnscreenText.h"
#include "application/text/TextPreferences.h"
#include "document/DocumentData.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "module/text/Placements.h"
#include "module/text/TextAttributes.h"
#include "styles/WStyleList.h"
#include "text/Sizes.h"

namespace {

/// As the user sees them.
TXT_Attributes asShown(TXT_Attributes attributes, WNodeHandle frame) {
  // New text has no frame yet, so its sizes go through the identity matrix.
  const Matrix toPage = frame ? TUSRGetTextMatrix(frame) : Matrix();
  for (text::Type& type : attributes.character.types) {
    // A text that was scaled as an object keeps its own type size, and the scale sits in its
    // matrix. The size on the page needs both.
    type.size = TXTCC_DistortPointSize(toPage, type.size, true);
    if (type.family.empty()) type.family = fonts::Library::installed().defaultFamily();
  }
  // For an endless frame the alignment is taken from its placement, not from what the paragraphs
  // say.
  if (const auto shape = TUSRGetFrameAttributes(frame); shape && shape->isEndless) {
    attributes.paragraph.alignment = MapFitTextPlacementToJustify(*shape);
  }
  return attributes;
}

TXT_Attributes ofNewText(const WVGDoc& document) {
  constexpr int framedText = 32923;
  const auto kind = textPreferences().GetCurrentTextTool() == framedText
                        ? styles::Kind::paragraphText
                        : styles::Kind::artisticText;
  TXT_Attributes look = document.version().data().styles->defaultOf(kind)->GetProperties();
  // A single style can't disagree with itself, so each field is marked as known. A field that is
  // not marked would be shown as if the letters differed.
  look.set = text::Fields::all();
  return asShown(std::move(look), {});
}

CurrentText read(const WVGDoc& document) {
  CurrentText current;
  const OnscreenText* const edited = OnscreenText::of(document);
  // A text that is being edited goes before the selection and is then the only one.
  if (edited) {
    current.texts = {edited->frame()};
  } else {
    for (const document::NodeId id : document.selection().ids()) {
      const auto add = [&](const document::Node& node) {
        if (isText(node)) current.texts.push_back(document.handle(node));
      };
      const document::Node& node = *document.version().find(id);
      // A dimension is not a text itself but can have one among its children, so these are tested
      // in its place.
      node.pathType == document::PathType::dimension ? document.version().forEachChild(node, add)
                                                     : add(node);
    }
  }
  // With no text at hand, the loop below does nothing and the look of the next new text stands.
  if (current.texts.empty()) current.attributes = ofNewText(document);
  for (const WNodeHandle& text : current.texts) {
    const TXT_Attributes own = asShown(
        edited ? edited->stream().GetSelectionAttributes() : TUSRGetFrameTextAttributes(text),
        text);
    const bool isFramed = text.GetPathType() == document::PathType::paragraphText;
    // The first text gives the whole look, and the others are merged into it one after another.
    if (text == current.texts.front()) {
      current.attributes = own;
    } else {
      current.attributes.MergeTXTAttribsForAmbigiousState(own);
    }
    // True just once, at the first framed text, because the exchange sets the mark. With a free
    // text, then frames A and B, the columns are taken from A, and the two fields are marked as
    // known although the free text came first.
    if (isFramed && !std::exchange(current.hasFramed, true)) {
      // What only frames have is that of the first.
      current.attributes.columns = own.columns;
      current.attributes.verticalAlignment = own.verticalAlignment;
      current.attributes.set.add(text::Field::columns);
      current.attributes.set.add(text::Field::verticalAlignment);
    }
    if (!current.fitted && WKNFTIsFittedText(text)) current.fitted = text;
  }
  return current;
}

}  // namespace

// Keeps what was read until the document, its selection or the edited text changes. The reference
// leads to that one kept copy, so a later call can overwrite it, also one for another document:
// copy what has to last.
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
    // Takes the place of the subscriptions to the document that was asked about before.
    kept.changes = {document.changed.listen(forget), document.selectionChanged.listen(forget),
                    onscreenTextChanged().listen(forget)};
    // Turning to another document sends no news by itself, so the old contents are dropped by
    // hand.
    forget();
  }
  // Marked as valid before reading, so that news arriving during the reading still leads to a new
  // one.
  if (!std::exchange(kept.isValid, true)) kept.current = read(document);
  return kept.current;
}
