#include "module/selection/text/PendingText.h"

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
  waiting->shown = GetCurrentTextAttributes(document);
  waiting->shown.Merge(waiting->change);
  return waiting->shown;
}

double PendingText::growth(WVGDoc& document) {
  constexpr auto size = text::Field::size;
  const std::optional<Waiting>& waiting = waitingFor(&document);
  if (!waiting || !waiting->change.has(size)) return 1;
  const CurrentText& now = currentText(document);
  const std::int32_t before = now.attributes.character.types[0].size;
  if (now.texts.empty() || now.hasFramed || !now.attributes.has(size) || before <= 0) return 1;
  return double(waiting->change.character.types[0].size) / before;
}

Result PendingText::apply(WVGDoc& document, const TXT_SetAttributes& more) {
  const std::optional<Waiting> waiting = std::exchange(waitingFor(&document), std::nullopt);
  if (!waiting) return more.set == text::Fields() ? Result() : ApplyTextAttributes(document, more);
  TXT_SetAttributes all = waiting->change;
  all.Merge(more);
  return ApplyTextAttributes(document, all);
}

void PendingText::drop() {
  waitingFor(nullptr);
}
