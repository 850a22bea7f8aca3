/*
 * Holds back changes to the look of text until they are applied together. Changes are gathered by
 * merge(), attributes() shows the current look with them laid over it, and apply() or drop() ends
 * the waiting. One set serves the whole program, and waitingFor() discards it once the document or
 * the current texts are others.
 */
#include "module/text/PendingText.h"

#include "module/selection/text/TextAttributes.h"

namespace {

struct Waiting {
  /// Stands for the document.
  WNodeHandle root;
  document::Nodes texts;
  TXT_SetAttributes change;
  TXT_Attributes shown;
};

/// Nothing when it was meant for another text.
std::optional<Waiting>& waitingFor(WVGDoc* document) {
  static std::optional<Waiting> waiting;
  // Without a document whatever waits is discarded, which is all that drop() needs.
  if (waiting && (!document || waiting->root != document->handle(document::pagesRoot) ||
                  waiting->texts != currentText(*document).texts)) {
    waiting.reset();
  }
  return waiting;
}

}  // namespace

void PendingText::merge(WVGDoc& document, const TXT_SetAttributes& change) {
  std::optional<Waiting>& waiting = waitingFor(&document);
  if (!waiting)
    waiting = {document.handle(document::pagesRoot), currentText(document).texts, {}, {}};
  waiting->change.Merge(change);
}

const TXT_Attributes& PendingText::attributes(WVGDoc& document) {
  std::optional<Waiting>& waiting = waitingFor(&document);
  if (!waiting) return GetCurrentTextAttributes(document);
  // Kept beside the change so that the returned reference outlives the call.
  waiting->shown = GetCurrentTextAttributes(document);
  waiting->shown.Merge(waiting->change);
  return waiting->shown;
}

Result PendingText::apply(WVGDoc& document, const TXT_SetAttributes& more) {
  // Taken out before it is applied, so it is gone even if that fails.
  const std::optional<Waiting> waiting = std::exchange(waitingFor(&document), std::nullopt);
  if (!waiting) return more.set == text::Fields() ? Result() : ApplyTextAttributes(document, more);
  TXT_SetAttributes all = waiting->change;
  all.Merge(more);
  return ApplyTextAttributes(document, all);
}

void PendingText::drop() {
  waitingFor(nullptr);
}
