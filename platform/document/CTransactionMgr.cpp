#include "document/CTransactionMgr.h"

#include <algorithm>
#include <ranges>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/Discard.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/HelpLayers.h"
#include "document/Symbols.h"
#include "document/TransactionTable.h"
#include "document/ZAdadTransDoc.h"
#include "names/texts/operations.h"

using document::Node;
using document::NodeId;
using document::Phase;
using document::Subject;
using document::Version;

namespace {

/// Operations that only mark or name a step.
constexpr int marker = 8;

/// Sets a value for as long as it lives.
template <class Value>
class Meanwhile {
 public:
  Meanwhile(Value& place, Value value) : place_(place), old_(std::exchange(place, value)) {}
  ~Meanwhile() { place_ = old_; }

 private:
  Value& place_;
  Value old_;
};

Result busy() {
  return document::refused(texts::operationBusy);
}

int typeOf(const auto& step) {
  return step.transactions.front()->type().type;
}

std::string textOf(const IDrawTransaction& transaction) {
  return transaction.GetName().empty() ? document::operationName(transaction.GetTransactionID())
                                       : transaction.GetName();
}

std::string nameOf(const auto& step) {
  return step.name.empty() ? textOf(*step.transactions.front()) : step.name;
}

using TransactionPtr = std::shared_ptr<IDrawTransaction>;

/// What a step leaves to be repeated.
TransactionPtr toRepeatAfter(const auto& step, const TransactionPtr& before) {
  const bool isSingle = step.transactions.size() == 1;
  const int known =
      step.name.empty() ? step.transactions.front()->GetTransactionID() : step.operation;
  const auto meant = std::ranges::find_if(step.transactions, [&](const auto& transaction) {
    return transaction->type().isRepeatable &&
           (isSingle || transaction->GetTransactionID() == known);
  });
  return meant == step.transactions.end() ? before : *meant;
}

/// A macro may repeat what it has done in the same step.
TransactionPtr toRepeatIn(const auto& openStep, const TransactionPtr& before) {
  for (const TransactionPtr& transaction : openStep.transactions | std::views::reverse) {
    if (transaction->type().isRepeatable) return transaction;
  }
  return before;
}

/// Steps are kept with the next one last.
const auto* nth(const auto& steps, std::size_t index) {
  return index < steps.size() ? &steps[steps.size() - 1 - index] : nullptr;
}

/// Leaves out what is gone, locked, or inside another node of the list. Effects and their controls
/// may bring their partners.
std::vector<NodeId> workable(const Version& version, const std::vector<NodeId>& ids,
                             document::Partners partners) {
  // Sorted only when one lies in a group, which few do.
  std::vector<NodeId> sorted;
  const auto isGiven = [&](NodeId id) {
    if (sorted.empty()) {
      sorted = ids;
      std::ranges::sort(sorted);
    }
    return std::ranges::binary_search(sorted, id);
  };
  std::vector<NodeId> nodes;
  nodes.reserve(ids.size());
  for (const NodeId id : ids) {
    const Node* node = version.find(id);
    if (node && node->details && !node->details->links.isEmpty() &&
        partners != document::Partners::none) {
      return workable(version, withPartners(version, ids, partners), document::Partners::none);
    }
    if (!node || node->flags.locked || node->flags.internallyLocked) continue;
    const Node* above = version.parent(*node);
    // It is a part of the container.
    if (isHolder(version, *node)) continue;
    if (above && symbolAround(version, *above)) continue;
    while (above && !isStructural(above->treeNodeType) && !isGiven(above->id)) {
      above = version.parent(*above);
    }
    if (!above || isStructural(above->treeNodeType)) nodes.push_back(id);
  }
  return nodes;
}

}  // namespace

CTransactionMgr::CTransactionMgr(ZAdadTransDoc& document) : document_(document) {}

CTransactionMgr::~CTransactionMgr() {
  // They may be the last that know an old version.
  document::discard(std::vector{std::move(current_), std::move(repeatable_)});
  document::discard(std::move(undoable_));
  document::discard(std::move(redoable_));
}

void CTransactionMgr::Init() {
  document::discard(std::exchange(undoable_, {}));
  document::discard(std::exchange(redoable_, {}));
  provisional_.clear();
  open_ = {};
  openGroups_ = 0;
  document::discard(
      std::vector{std::exchange(current_, nullptr), std::exchange(repeatable_, nullptr)});
  lastStepsEnd_ = document_.version();
}

Result CTransactionMgr::Log(const std::shared_ptr<IDrawTransaction>& transaction,
                            const Subject& subject) {
  if (isBusy_) return busy();
  const Version before = document_.version();
  if (user_) {
    user_->CheckMemory();
    user_->NotifyStateBefore(transaction->type().type);
  }
  StartGroup();
  Result result = carryOut(*transaction, subject);
  if (result) {
    transaction->before_ =
        open_.transactions.empty() ? open_.otherSide : open_.transactions.back()->after();
    transaction->after_ = document_.now_;
    open_.transactions.push_back(transaction);
    current_ = transaction;
    phase_ = Phase::done;
    tell(*transaction, Phase::done, before);
  }
  if (user_) user_->NotifyStateAfter(transaction->type().type);
  EndGroup();
  return result;
}

Result CTransactionMgr::carryOut(IDrawTransaction& transaction, const Subject& subject) {
  const auto& type = transaction.type();
  if (!type.apply) {
    return Result::failure(filled(loadString(texts::operationNotThereYet), {type.name}));
  }
  const Meanwhile working(isBusy_, true);
  document::Draft draft(document_.now_, document_.lastId_);
  document::Work work{document_, draft, {}, {}, {}};
  if (subject.isSelection()) {
    work.given = document_.selection().ids();
    work.isOnSelection = true;
  } else {
    for (const auto& node : subject.nodes()) {
      if (work.find(node)) work.given.push_back(node.GetStaticID());
    }
  }
  if (type.needsNodes) {
    work.nodes = workable(draft.version(), work.given, type.partners);
    if (work.nodes.empty()) return document::refused(texts::operationNoObject);
  }
  transaction.nodes_ = std::make_shared<document::Nodes>(document_.handles(work.nodes));

  if (Result result = type.apply(work, transaction.data_.get()); !result) return result;
  if (Result result = draft.settle(); !result) return result;
  if (!type.needsNodes) {
    transaction.nodes_ = std::make_shared<document::Nodes>(document_.handles(work.nodes));
  }
  addToStep(draft.changedBytes());
  open_.continues = work.continuesLastStep && open_.transactions.empty();
  if (draft.version().preferences_ != document_.now_.preferences_) {
    if (!open_.preferencesBefore) open_.preferencesBefore = document_.now_.preferences_;
    open_.preferencesAfter = draft.version().preferences_;
  }
  std::optional<document::Selection> selection;
  if (subject.isSelection() && work.result) selection = document::Selection(*work.result);
  transaction.result_ = std::move(work.result);
  document_.show(draft.version(), std::move(selection));
  return {};
}

void CTransactionMgr::tell(IDrawTransaction& transaction, Phase phase, const Version& before) {
  const Meanwhile telling(previousVersion_, &before);
  if (!user_) return;
  const int type = transaction.type().type;
  user_->OnTransactionDone(phase, type, transaction.nodes());
  user_->SetChanged(true);
  user_->RefreshUIForTransaction(transaction.GetTransactionID());
  if (phase == Phase::done) user_->CheckPresetGuidelines(type);
}

bool CTransactionMgr::StartGroup() {
  if (openGroups_++ > 0) return false;
  open_.otherSide = lastStepsEnd_;
  open_.otherSide.preferences_ = document_.now_.preferences_;
  open_.before = whereabouts();
  return true;
}

void CTransactionMgr::EndGroup() {
  if (openGroups_ == 0 || --openGroups_ > 0) return;
  const bool isStep = std::ranges::any_of(open_.transactions, [](const auto& transaction) {
    return transaction->type().type != marker;
  });
  if (isStep && !document_.now_.isSameAs(open_.otherSide)) {
    if (!continueLastStep()) keep(std::exchange(open_, {}));
  } else {
    // What was changed without being logged waits for the next step.
    const std::size_t bytes = open_.bytes;
    open_ = {};
    open_.bytes = bytes;
  }
}

bool CTransactionMgr::continueLastStep() {
  if (!open_.continues || open_.transactions.size() != 1 || undoable_.empty() ||
      !redoable_.empty() || !provisional_.empty()) {
    return false;
  }
  Step& last = undoable_.back();
  if (&last.transactions.back()->type() != &open_.transactions.front()->type()) return false;
  last.bytes += open_.bytes;
  repeatable_ = toRepeatAfter(open_, repeatable_);
  auto transactions = std::exchange(open_, {}).transactions;
  tellNews(Phase::done, std::exchange(lastStepsEnd_, document_.now_), std::move(transactions));
  return true;
}

void CTransactionMgr::keep(Step step) {
  if (step.transactions.empty()) {
    // Nobody has logged what was done.
    constexpr int directChange = 3;
    auto change =
        std::make_shared<IDrawTransaction>(document_, *document::transactionType(directChange));
    change->before_ = step.otherSide;
    change->after_ = document_.now_;
    step.transactions.push_back(std::move(change));
  }
  step.after = whereabouts();
  // What is provisional may never have happened.
  if (provisional_.empty()) repeatable_ = toRepeatAfter(step, repeatable_);
  const Version before = step.otherSide;
  auto transactions = step.transactions;
  undoable_.push_back(std::move(step));
  document::discard(std::exchange(redoable_, {}));
  lastStepsEnd_ = document_.now_;
  dropOldSteps();
  tellOfStep(Phase::done);
  tellNews(Phase::done, before, std::move(transactions));
}

void CTransactionMgr::tellNews(Phase phase, Version before,
                               std::vector<std::shared_ptr<IDrawTransaction>> transactions) {
  if (!provisional_.empty()) return;
  document_.stepDone.tell({phase, std::move(before), document_.now_, std::move(transactions)});
}

const std::vector<document::Change>& document::StepNews::changes() const {
  if (!foundChanges) foundChanges = diff(before, after);
  return *foundChanges;
}

void CTransactionMgr::tellOfStep(Phase phase) {
  if (!user_) return;
  user_->RefreshObjectManager();
  user_->RefreshObjectInfo();
  user_->RefreshHints();
  user_->TouchActiveState();
  user_->NotifyUndoDocker(int(phase));
}

CTransactionMgr::Whereabouts CTransactionMgr::whereabouts() const {
  const document::DocumentData& data = document_.now_.data();
  return {document_.selection(), data.activePage, data.activeLayer, data.shownFrames.active};
}

void CTransactionMgr::show(Version version, const Whereabouts& there) {
  document::NodeId noneMade = document::noNode;
  document::Draft draft(version, noneMade);
  draft.data().activePage = there.page;
  draft.data().activeLayer = there.layer;
  draft.data().shownFrames = document_.now_.data().shownFrames;
  draft.data().shownFrames.active = there.frame;
  document::showHelpLayers(draft);
  (void)draft.settle();
  lastStepsEnd_ = draft.version();
  document_.show(draft.version(), there.selection);
}

void CTransactionMgr::followPreferences(const Version& before) {
  Version end = lastStepsEnd_;
  end.preferences_ = before.preferences_;
  if (end.isSameAs(before)) lastStepsEnd_ = document_.now_;
}

void CTransactionMgr::NameStep(std::string name) {
  open_.name = std::move(name);
  open_.operation = 0;
}

void CTransactionMgr::NameStep(int operation) {
  open_.name = document::operationName(operation);
  open_.operation = operation;
}

void CTransactionMgr::BeginTempTrans() {
  provisional_.push_back({document_.now_, document_.selection(), lastStepsEnd_,
                          std::exchange(redoable_, {}), undoable_.size(), open_, openGroups_});
}

void CTransactionMgr::EndTempTrans(bool keepIt) {
  if (provisional_.empty()) return;
  Provisional start = std::move(provisional_.back());
  provisional_.pop_back();
  const auto firstStep = undoable_.begin() + std::min(start.steps, undoable_.size());

  if (!keepIt) {
    document::discard(std::vector<Step>(std::make_move_iterator(firstStep),
                                        std::make_move_iterator(undoable_.end())));
    undoable_.erase(firstStep, undoable_.end());
    document::discard(std::exchange(redoable_, std::move(start.redoable)));
    open_ = std::move(start.open);
    openGroups_ = start.openGroups;
    lastStepsEnd_ = start.lastStepsEnd;
    document_.show(start.version, start.selection);
    return;
  }
  while (openGroups_ > start.openGroups) EndGroup();
  if (document_.now_.isSameAs(start.version) && undoable_.size() <= start.steps) {
    redoable_ = std::move(start.redoable);
    return;
  }
  document::discard(std::move(start.redoable));
  if (start.openGroups > 0) return;

  Step whole;
  whole.otherSide = start.lastStepsEnd;
  const document::DocumentData& data = start.version.data();
  whole.before = {start.selection, data.activePage, data.activeLayer, data.shownFrames.active};
  for (auto step = firstStep; step != undoable_.end(); ++step) {
    if (whole.name.empty()) {
      whole.name = step->name;
      whole.operation = step->operation;
    }
    whole.transactions.insert(whole.transactions.end(), step->transactions.begin(),
                              step->transactions.end());
    whole.bytes += step->bytes;
    if (!whole.preferencesBefore) whole.preferencesBefore = step->preferencesBefore;
    if (step->preferencesAfter) whole.preferencesAfter = step->preferencesAfter;
  }
  whole.bytes += std::exchange(open_.bytes, 0);
  undoable_.erase(firstStep, undoable_.end());
  keep(std::move(whole));
}

void CTransactionMgr::TakeBackUnlogged() {
  if (isBusy_ || openGroups_ > 0) return;
  Version version = lastStepsEnd_;
  version.preferences_ = document_.now_.preferences_;
  if (version.isSameAs(document_.now_)) return;
  open_.bytes = 0;
  show(std::move(version), whereabouts());
}

Result CTransactionMgr::Undo() {
  if (!provisional_.empty() && undoable_.size() <= provisional_.back().steps) {
    return document::refused(texts::operationNothingToUndo);
  }
  return exchange(undoable_, redoable_, Phase::undone);
}

Result CTransactionMgr::Redo() {
  return exchange(redoable_, undoable_, Phase::redone);
}

Result CTransactionMgr::exchange(std::vector<Step>& from, std::vector<Step>& to, Phase phase) {
  if (isBusy_ || openGroups_ > 0) return busy();
  if (from.empty()) {
    return document::refused(phase == Phase::undone ? "nothing-to-undo" : "nothing-to-redo");
  }
  std::optional<Meanwhile<bool>> working(std::in_place, isBusy_, true);
  to.push_back(std::move(from.back()));
  from.pop_back();
  Step& step = to.back();
  const Version before = document_.now_;
  Version after = std::exchange(step.otherSide, before);
  after.preferences_ = before.preferences_;
  if (step.preferencesBefore) {
    auto preferences = std::make_shared<WPrefsDoc>(before.preferences());
    preferences->takeChanges(*step.preferencesAfter, *step.preferencesBefore);
    std::swap(step.preferencesBefore, step.preferencesAfter);
    after.preferences_ = std::move(preferences);
  }
  phase_ = phase;
  show(after, phase == Phase::undone ? step.before : step.after);

  auto transactions = step.transactions;
  if (phase == Phase::undone) std::ranges::reverse(transactions);
  for (const auto& transaction : transactions) {
    current_ = transaction;
    tell(*transaction, phase, before);
  }
  tellOfStep(phase);
  working.reset();
  tellNews(phase, before, std::move(transactions));
  return {};
}

Result CTransactionMgr::Repeat() {
  const TransactionPtr last = toRepeatIn(open_, repeatable_);
  return last ? Log(last->repeated(), document_)
              : document::refused(texts::operationNothingToRepeat);
}

int CTransactionMgr::CanUndoTransaction(std::size_t index) const {
  const Step* step = nth(undoable_, index);
  return step ? typeOf(*step) : 0;
}

int CTransactionMgr::CanRedoTransaction(std::size_t index) const {
  const Step* step = nth(redoable_, index);
  return step ? typeOf(*step) : 0;
}

std::vector<CTransactionMgr::Operations> CTransactionMgr::GetUndoableSteps() const {
  std::vector<Operations> steps;
  for (const Step& step : undoable_) steps.push_back(step.transactions);
  return steps;
}

int CTransactionMgr::CanRepeatTransaction() const {
  const TransactionPtr last = toRepeatIn(open_, repeatable_);
  return last && !document_.selection().isEmpty() ? last->GetTransactionID() : 0;
}

std::string CTransactionMgr::GetUndoName(std::size_t index) const {
  const Step* step = nth(undoable_, index);
  return step ? nameOf(*step) : "";
}

std::string CTransactionMgr::GetRedoName(std::size_t index) const {
  const Step* step = nth(redoable_, index);
  return step ? nameOf(*step) : "";
}

std::string CTransactionMgr::GetRepeatName() const {
  const TransactionPtr last = toRepeatIn(open_, repeatable_);
  return last ? textOf(*last) : "";
}

void CTransactionMgr::SetNumUndosAllowed(std::size_t steps) {
  stepsAllowed_ = steps;
  dropOldSteps();
}

void CTransactionMgr::SetMemoryAllowed(std::size_t bytes) {
  bytesAllowed_ = bytes;
  dropOldSteps();
}

void CTransactionMgr::dropOldSteps() {
  if (!provisional_.empty() || undoable_.empty()) return;
  constexpr std::size_t many = 1000;
  // Counting thousands of small steps after each of them takes longer than to make them.
  const bool isSmall = undoable_.back().bytes < bytesAllowed_ / many;
  if (stepsAllowed_ >= many && isSmall && undoable_.size() % 32 != 0) return;
  std::size_t bytes = 0;
  std::size_t kept = 0;
  while (kept < undoable_.size()) {
    bytes += undoable_[undoable_.size() - 1 - kept].bytes;
    if (kept > 0 && (kept >= stepsAllowed_ || bytes > bytesAllowed_)) break;
    ++kept;
  }
  const auto end = undoable_.end() - kept;
  // All others move up when some go: of thousands a few hundred go at a time.
  const bool canWait = stepsAllowed_ >= many && bytes <= bytesAllowed_ &&
                       undoable_.size() - kept < stepsAllowed_ / 32;
  if (end == undoable_.begin() || canWait) return;
  document::discard(
      std::vector<Step>(std::make_move_iterator(undoable_.begin()), std::make_move_iterator(end)));
  undoable_.erase(undoable_.begin(), end);
}

void CTransactionMgr::SetUser(ITransactionMgrUser* user) {
  user_ = user;
  if (user_) user_->SetDocument(&document_);
}
