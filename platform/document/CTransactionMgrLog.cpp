// Operations: what they work on, what becomes of that, and who hears of it.
#include <algorithm>
#include <unordered_set>

#include "base/Meanwhile.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "com/Turn.h"
#include "document/Answer.h"
#include "document/CTransactionMgr.h"
#include "document/DesktopObjects.h"
#include "document/DocumentData.h"
#include "document/FittingFrames.h"
#include "document/KeyFrames.h"
#include "document/LongSteps.h"
#include "document/Reach.h"
#include "document/SeenAsOne.h"
#include "document/TransactionTable.h"
#include "document/UnderWay.h"
#include "document/ZAdadTransDoc.h"
#include "document/operations/Symbols.h"
#include "names/texts/operations.h"

using document::Phase;
using document::Subject;
using document::Version;

namespace {

/// Macros may name an object twice.
void keepEachOnce(std::vector<document::NodeId>& nodes) {
  std::vector<document::NodeId> sorted = nodes;
  std::ranges::sort(sorted);
  if (std::ranges::adjacent_find(sorted) == sorted.end()) return;
  std::unordered_set<document::NodeId> seen;
  std::erase_if(nodes, [&](document::NodeId id) { return !seen.insert(id).second; });
}

/// Whether an operation says when objects are seen, which one tells in any frame.
bool isAboutTime(document::Operation operation) {
  using enum document::Operation;
  return operation == timeLine || operation == loop || operation == insertKeyFrame ||
         operation == deleteKeyFrame;
}

}  // namespace

Result CTransactionMgr::Log(const std::shared_ptr<IDrawTransaction>& transaction,
                            const Subject& subject) {
  return Log(transaction, subject, {});
}

Result CTransactionMgr::Log(const std::shared_ptr<IDrawTransaction>& transaction,
                            const Subject& subject,
                            const std::function<Result(document::Work&)>& change) {
  if (isBusy_) return document::refused(texts::operationBusy);
  if (transaction->type().leadsElsewhere) document::leave(document_, document::Ground::place);
  if (user_) user_->CheckMemory();
  if (!open_.hasBegun) {
    document::leave(
        document_, document::Ground::version,
        subject.isSelection() ? document::Cause::stepOnSelection : document::Cause::step);
  }
  StartGroup();
  begin();
  const Version before = document_.now_;
  Result result;
  try {
    result = carryOut(*transaction, subject, change);
  } catch (...) {
    // Memory may be short: undo works on, and with it what could be given up.
    EndGroup();
    throw;
  }
  if (result) {
    auto& done = open_.step.transactions;
    transaction->before_ = done.empty() ? open_.step.otherSide : done.back()->after();
    if (done.size() > document::mostKeptApart) {
      transaction->before_ = done.back()->before();
      done.back()->after_ = done.back()->before();
    }
    transaction->after_ = document_.now_;
    transaction->isAnswer_ = open_.isAnswer;
    done.push_back(transaction);
    current_ = transaction;
    phase_ = Phase::done;
    tell(*transaction, Phase::done, before);
  }
  EndGroup();
  return result;
}

Result CTransactionMgr::carryOut(IDrawTransaction& transaction, const Subject& subject,
                                 const std::function<Result(document::Work&)>& change) {
  const auto& type = transaction.type();
  if (!type.apply) {
    return Result::failure(filled(loadString(texts::operationNotThereYet), {type.name}));
  }
  const Meanwhile working(isBusy_, true);
  document::Draft draft(document_.now_, document_.lastId_);
  document::Work work{document_, draft, {}, {}, {}};
  if (subject.isSelection()) {
    work.given = document_.selection().ids();
    // Objects stay selected while the user goes through the frames, and are left alone in those
    // that don't show them.
    if (!isAboutTime(type.operation)) work.given = seenNow(document_.now_, std::move(work.given));
    work.isOnSelection = true;
  } else {
    for (const auto& node : subject.nodes()) {
      if (work.find(node)) work.given.push_back(node.GetStaticID());
    }
    keepEachOnce(work.given);
  }
  const bool needsNodes = type.scope >= document::onObjects;
  if (type.scope == document::onPlaces) work.bars = document::toMove;
  if (type.scope == document::aroundContainers && !document_.now_.data().openContainers.empty())
    return document::refused(texts::operationPageStays);
  const document::Partners partners = work.partnersOf(type.partners);
  const bool isWhole = partners == document::Partners::together;
  const bool addsNodes = change && !subject.isSelection() && subject.nodes().empty();
  if (addsNodes) {
    // `change` says what it has put there.
  } else if (!change && type.scope == document::noted) {
    work.nodes = work.given;
    if (work.nodes.empty()) return document::refused(texts::operationNoObject);
  } else if (needsNodes) {
    work.nodes = nodesMeant(draft.version(), work.given, work.bars,
                            isWhole ? document::Partners::effects : partners);
    if (work.nodes.empty()) return document::refused(texts::operationNoObject);
  }
  if (change) {
    if (Result done = change(work); !done) return done;
  }
  if (needsNodes)
    transaction.nodes_ = std::make_shared<document::Nodes>(document_.handles(work.nodes));
  // Macros needn't name words or a shape that go along by themselves.
  if (isWhole) work.nodes = nodesMeant(draft.version(), work.nodes, work.bars, partners);

  const Result applied = type.apply(work, transaction.data_.get());
  if (work.lacksObjects) return document::refused(texts::operationNoObject);
  if (!applied) return applied;
  document::dateSymbols(draft, document_.now_);
  if (Result result = draft.settle(); !result) return result;
  document::growWithText(draft);
  document::followToDesktop(draft);
  if (Result result = draft.settle(); !result) return result;
  if (!needsNodes) {
    transaction.nodes_ = std::make_shared<document::Nodes>(document_.handles(work.nodes));
  }
  addToStep(draft.changedBytes());
  document::HistoryStep& step = open_.step;
  step.continues = work.continuesLastStep && step.transactions.empty();
  if (draft.version().preferences_ != document_.now_.preferences_) {
    if (!step.preferencesBefore) step.preferencesBefore = document_.now_.preferences_;
    step.preferencesAfter = draft.version().preferences_;
  }
  std::optional<document::Selection> selection;
  if ((subject.isSelection() || addsNodes) && work.result) {
    selection = document::Selection(*work.result);
    // What was put elsewhere can't be seen.
    if (addsNodes) selection = document_.tree_.choosable(draft.version(), std::move(*selection));
    if (!com::MacrosTurn::now())
      selection = document::seenAsOne(draft.version(), std::move(*selection));
  }
  transaction.result_ = std::move(work.result);
  document_.show(draft.version(), std::move(selection));
  return {};
}

void CTransactionMgr::tell(IDrawTransaction& transaction, Phase phase, const Version& before) {
  const Meanwhile telling(previousVersion_, &before);
  if (!user_) return;
  const document::Operation operation = transaction.type().operation;
  user_->OnTransactionDone(phase, operation, transaction.nodes());
  if (phase != Phase::done) return;
  const document::Answer answer(document_);
  user_->CheckPresetGuidelines(operation);
}
