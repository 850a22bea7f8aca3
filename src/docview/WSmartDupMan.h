// Duplicating again what has just been duplicated: if the copies were moved, turned or stretched
// meanwhile, so are the next ones.
#pragma once

#include "base/Event.h"
#include "base/Result.h"
#include "document/WNodeHandle.h"

class WVGDoc;

class WSmartDupMan {
 public:
  explicit WSmartDupMan(WVGDoc& document);

  /// Of what is selected, as one step.
  Result duplicate();
  /// The next copies come where they usually do.
  void OnUnselect() { copies_.clear(); }

 private:
  /// What leads from each original to its copy; nothing when the copies were changed otherwise.
  std::optional<Matrix> lastChange() const;

  WVGDoc& document_;
  document::Nodes originals_;
  document::Nodes copies_;
  Subscription selectionChanged_;
};
