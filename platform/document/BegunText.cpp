#include "document/BegunText.h"

#include <algorithm>
#include <ranges>
#include <vector>

#include "document/Step.h"
#include "document/ZAdadTransDoc.h"
#include "text/Layout.h"

namespace document {

namespace {

/// The last begun comes last.
std::vector<BegunText*>& all() {
  thread_local std::vector<BegunText*> all;
  return all;
}

/// Frames are there also while they are empty.
bool waitsForLetters(const Node& node) {
  return node.pathType == PathType::artisticText && node.details->layout->story()->isEmpty();
}

}  // namespace

BegunText::BegunText(ZAdadTransDoc& document, std::function<void()> keep)
    : drawing_(document.key()), keep_(std::move(keep)) {
  all().push_back(this);
}

BegunText::~BegunText() {
  std::erase(all(), this);
  ZAdadTransDoc* const document = drawing_.document();
  if (document && !isIn(*document)) takeBack();
}

BegunText* BegunText::in(const ZAdadTransDoc& document) {
  const auto begun = all() | std::views::reverse;
  const auto found = std::ranges::find_if(
      begun, [&](const BegunText* each) { return &each->drawing_ == &document.key(); });
  return found == begun.end() ? nullptr : *found;
}

bool BegunText::isIn(const ZAdadTransDoc& document) {
  return in(document) != nullptr;
}

Drawing BegunText::leftOut(const ZAdadTransDoc& document) {
  Drawing drawing = document.snapshot();
  if (!isIn(document)) return drawing;
  const Version& step = document.history_.lastStepsEnd_;
  Draft draft(drawing.version, drawing.lastId);
  for (const Change& change : diff(step, drawing.version)) {
    const Node* made = change.before ? nullptr : change.after;
    if (!made || !waitsForLetters(*made) || !draft.find(made->id)) continue;
    while (!step.find(made->parent)) made = draft.find(made->parent);
    draft.remove(made->id);
  }
  if (draft.settle()) drawing.version = draft.version();
  return drawing;
}

void BegunText::finish() {
  keep_ = nullptr;
  unkept_.reset();
}

void BegunText::takeBack() {
  if (ZAdadTransDoc* const document = drawing_.document())
    document->GetTransactionMgr()->TakeBackUnlogged();
}

WNodeHandle BegunText::create(ZAdadTransDoc& document,
                              const std::function<std::optional<NodeId>(Draft&)>& add) {
  std::optional<NodeId> made;
  const auto put = [&](Draft& draft) -> Outcome<std::vector<NodeId>> {
    made = add(draft);
    return made ? std::vector{*made} : std::vector<NodeId>();
  };
  const Result done =
      isIn(document)
          ? change(document, [&](Draft& draft) { made = add(draft); })
          : addObjects(document, Operation::createObject, Selects::nothing, put).result();
  return done && made ? document.handle(*made) : WNodeHandle();
}

Result BegunText::change(ZAdadTransDoc& document, const std::function<void(Draft&)>& change) {
  const auto put = [&](Draft& draft) {
    change(draft);
    return Result();
  };
  BegunText* const begun = in(document);
  if (!begun) return changeDrawing(document, Operation::typeText, put);
  if (begun->keep_ && std::exchange(begun->isKept_, false)) {
    begun->unkept_.emplace(document, Ground::version, [begun] {
      begun->isKept_ = true;
      begun->keep_();
    });
  }
  return document.edit(put);
}

}  // namespace document
