/*
 * Finds the text that is being edited and lets other code change or question it. OnscreenText::of
 * supplies the text in the drawing, or null; the dialog's text is one handle shared by all
 * documents.
 */
#include "module/selection/text/EditedText.h"

#include "application/text/OnscreenText.h"
#include "document/Node.h"
#include "document/TUSR.h"
#include "document/ZAdadTransDoc.h"
#include "fills/Fill.h"
#include "fills/Outline.h"

WNodeHandle& textInDialog() {
  static WNodeHandle text;
  return text;
}

TEXT* GetTextStreamBeingEditedOnscreen(const ZAdadTransDoc& document, bool alsoInDialog) {
  if (const OnscreenText* const edited = OnscreenText::of(document)) return &edited->stream();
  const WNodeHandle inDialog = textInDialog();
  // The shared handle may belong to another document, so its owner is compared before the text is
  // handed out.
  return alsoInDialog && inDialog.GetDocument() == &document ? textOf(inDialog) : nullptr;
}

void RefreshEditedTextState(const ZAdadTransDoc& document) {
  if (OnscreenText* const edited = OnscreenText::of(document)) edited->refreshInPlace();
}

// The editor settles and keeps its state before the change runs. The refresh follows even if the
// change reports a failure.
Result withEditedText(const ZAdadTransDoc& document, const std::function<Result()>& change) {
  if (OnscreenText* const edited = OnscreenText::of(document)) {
    edited->settle();
    edited->keep();
  }
  const Result result = change();
  RefreshEditedTextState(document);
  return result;
}

std::optional<Overprint> GetEditedTextOverprint(const ZAdadTransDoc& document) {
  const TEXT* const text = GetTextStreamBeingEditedOnscreen(document);
  if (!text) return std::nullopt;
  const document::Node& object = *document.version().find(text->FirstFrame().GetStaticID());
  // Both flags start as true, and a single letter without overprint, or without a fill or outline
  // at all, turns its flag off for good.
  Overprint all;
  const auto include = [&](const text::CharacterFormat& look) {
    // A letter's own fill or outline goes before that of the text object.
    const auto& fill = look.fill ? look.fill : object.fill;
    const auto& outline = look.outline ? look.outline : object.outline;
    all.fill = all.fill && fill && fill->overprints;
    all.outline = all.outline && outline && outline->overprints;
  };
  if (text->HasSelection()) {
    const text::Fragment selected = text->Copy();
    for (const auto& paragraph : selected.paragraphs) {
      for (const text::Run& run : paragraph->runs) include(*run.format);
    }
  } else {
    include(text->GetSelectionAttributes().character);
  }
  return all;
}

WNodeHandle GetTextObjectBeingEdited(const ZAdadTransDoc& document) {
  const OnscreenText* const edited = OnscreenText::of(document);
  return edited ? edited->frame() : WNodeHandle();
}
