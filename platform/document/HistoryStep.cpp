#include "document/HistoryStep.h"

#include <algorithm>
#include <bit>
#include <ranges>

#include "document/Discard.h"
#include "document/TransactionTable.h"

namespace document {

Operation HistoryStep::shownOperation() const {
  return transactions.front()->operation();
}

std::string shownName(const IDrawTransaction& transaction) {
  return transaction.GetName().empty() ? operationName(transaction.operation())
                                       : transaction.GetName();
}

std::string HistoryStep::shownName() const {
  return name.empty() ? document::shownName(*transactions.front()) : name;
}

bool HistoryStep::hasOperations() const {
  return std::ranges::any_of(transactions, [](const TransactionPtr& each) {
    return each->type().operation != Operation::marker;
  });
}

TransactionPtr HistoryStep::lastRepeatable() const {
  for (const TransactionPtr& each : transactions | std::views::reverse) {
    if (each->type().isRepeatable) return each;
  }
  return nullptr;
}

TransactionPtr HistoryStep::meantRepeatable() const {
  const bool isSingle = transactions.size() == 1;
  const std::optional<Operation> known =
      name.empty() ? transactions.front()->operation() : operation;
  const auto meant = std::ranges::find_if(transactions, [&](const TransactionPtr& each) {
    return each->type().isRepeatable && (isSingle || each->operation() == known);
  });
  return meant == transactions.end() ? nullptr : *meant;
}

void HistoryStep::add(HistoryStep next) {
  std::ranges::move(next.transactions, std::back_inserter(transactions));
  bytes += next.bytes;
  if (!preferencesBefore) preferencesBefore = std::move(next.preferencesBefore);
  if (next.preferencesAfter) preferencesAfter = std::move(next.preferencesAfter);
}

void dropOldSteps(std::vector<HistoryStep>& steps, std::size_t most, std::size_t mostBytes) {
  if (steps.empty()) return;
  constexpr std::size_t many = 1000;
  // Counting thousands of small steps after each of them takes longer than to make them.
  const bool isSmall = steps.back().bytes < mostBytes / std::max(many, steps.size());
  const bool areMany = most >= many || steps.size() >= many;
  // A power of two stands still while the steps grow by half of them; a part of their number would
  // grow with it, and be met at each 16th.
  if (areMany && isSmall &&
      steps.size() % std::max<std::size_t>(32, std::bit_floor(steps.size() / 16)) != 0)
    return;
  std::size_t bytes = 0;
  std::size_t kept = 0;
  std::size_t counted = 0;
  while (kept < steps.size()) {
    const HistoryStep& next = steps[steps.size() - 1 - kept];
    bytes += next.bytes;
    if (kept > 0 && (counted >= most || bytes > mostBytes)) break;
    ++kept;
    // Those of a macro that runs are not counted before its end.
    if (!next.continues) ++counted;
  }
  const auto end = steps.end() - std::ptrdiff_t(kept);
  // All others move up when some go: of thousands a few hundred go at a time.
  const bool canWait = most >= many && bytes <= mostBytes && steps.size() - kept < most / 32;
  if (end == steps.begin() || canWait) return;
  discard(std::vector<HistoryStep>(std::make_move_iterator(steps.begin()),
                                   std::make_move_iterator(end)));
  steps.erase(steps.begin(), end);
}

}  // namespace document
