// One step of a document's history, as it is kept to be undone, redone and repeated.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "document/Selection.h"
#include "document/Transaction.h"
#include "document/Version.h"

namespace document {

/// Where the user is: what he has selected, the page, the layer and the frame.
struct Whereabouts {
  Selection selection;
  NodeId page = noNode;
  NodeId layer = noNode;
  int frame = 1;
  NodeId pageOfFrame = noNode;
};

using TransactionPtr = std::shared_ptr<IDrawTransaction>;

struct HistoryStep {
  std::string name;
  /// That it was named by.
  std::optional<Operation> operation;
  /// In the order in which they were done.
  std::vector<TransactionPtr> transactions;
  /// The document as it is on the side where it isn't now.
  Version otherSide;
  Whereabouts before;
  Whereabouts after;
  /// Only of a step that changed them itself, whichever side the document is on.
  std::shared_ptr<const WPrefsDoc> preferencesBefore;
  std::shared_ptr<const WPrefsDoc> preferencesAfter;
  std::size_t bytes = 0;
  /// Becomes a part of the last step if it can.
  bool continues = false;

  Operation shownOperation() const;
  /// Its own name, or that of its first operation.
  std::string shownName() const;
  /// Whether it holds more than marks and names.
  bool hasOperations() const;
  /// The last one that can be repeated, or null.
  TransactionPtr lastRepeatable() const;
  /// The operation that is meant by all of them, if that can be repeated, or null.
  TransactionPtr meantRepeatable() const;

  /// What was done after it belongs to it.
  void add(HistoryStep next);
};

std::string shownName(const IDrawTransaction& transaction);

/// Drops the oldest, which stand first, where there are more than `most`, or they take more memory
/// than that. The last one always stays.
void dropOldSteps(std::vector<HistoryStep>& steps, std::size_t most, std::size_t mostBytes);

}  // namespace document
