// Brings the selection back after work that has to select other objects for a while. Views show a
// selection only when the program comes to rest, so that nothing flickers meanwhile.
#pragma once

#include "document/ZAdadTransDoc.h"

class CSelectionKeeper {
 public:
  CSelectionKeeper() = default;
  explicit CSelectionKeeper(ZAdadTransDoc* document) { Keep(document); }
  ~CSelectionKeeper() { Restore(); }
  CSelectionKeeper(const CSelectionKeeper&) = delete;
  CSelectionKeeper& operator=(const CSelectionKeeper&) = delete;

  /// False without a document, and while it keeps one already.
  bool Keep(ZAdadTransDoc* document) {
    if (!document || selector_) return false;
    selector_ = document->TreeMgr()->GetSelector();
    kept_ = document->selection();
    return true;
  }
  /// Selects what is still there of it. False when it keeps nothing, or the document was closed.
  bool Restore() {
    if (selector_) selector_.GetDocument()->TreeMgr()->restore(kept_);
    return Release();
  }
  /// Leaves the selection as it is now.
  bool Release() {
    kept_ = {};
    return std::exchange(selector_, {}).NodeInUse();
  }

 private:
  WNodeHandle selector_;
  document::Selection kept_;
};
