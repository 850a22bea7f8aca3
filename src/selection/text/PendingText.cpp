#include "module/selection/text/PendingText.h"

#include <memory>

#include "application/text/OnscreenText.h"
#include "document/OneStep.h"
#include "document/UnderWay.h"
#include "module/selection/text/TextAttributes.h"
#include "tools/base/Creation.h"

namespace {

struct Waiting {
  /// Stands for the document.
  WNodeHandle root;
  document::Nodes texts;
  TXT_SetAttributes change;
  TXT_Attributes shown;
  /// Becomes a step before anybody else makes one, or turns to another text.
  std::unique_ptr<document::UnderWay> underWay;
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
  if (!waiting) {
    waiting = {
        document.handle(document::pagesRoot),
        currentText(document).texts,
        {},
        {},
        std::make_unique<document::UnderWay>(document, document::Ground::version, [&document] {
          tools::report(PendingText::apply(document));
        })};
  }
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
  TXT_SetAttributes all;
  if (auto& waiting = waitingFor(&document)) all = std::exchange(waiting, std::nullopt)->change;
  all.Merge(more);
  return all.set == text::Fields() ? Result() : ApplyTextAttributes(document, all);
}

Result PendingText::applyWith(WVGDoc& document, const std::function<Result()>& change) {
  const std::optional<Waiting> waiting = std::exchange(waitingFor(&document), std::nullopt);
  if (!waiting) return change();
  const auto both = [&] {
    const Result applied = ApplyTextAttributes(document, waiting->change);
    return applied ? change() : applied;
  };
  // A text without letters is no step yet, and goes when one begins.
  const OnscreenText* const edited = OnscreenText::of(document);
  return edited && edited->isUnlogged() ? both() : document::allOrNothing(document, both);
}

void PendingText::drop() {
  waitingFor(nullptr);
}
