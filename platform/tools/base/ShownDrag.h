// What a drag would give, shown in the drawing itself while the mouse is down. It becomes a step of
// the history only when it is kept.
#pragma once

#include <utility>

#include "application/CZozivorDoc.h"
#include "document/CTransactionMgr.h"

namespace tools {

class ShownDrag {
 public:
  /// What is changed from now on takes the place of what was shown before.
  void begin(CZozivorDoc& document) {
    end(document, false);
    document.GetTransactionMgr()->BeginTempTrans();
    isShown_ = true;
  }
  void end(CZozivorDoc& document, bool keep) {
    if (std::exchange(isShown_, false)) document.GetTransactionMgr()->EndTempTrans(keep);
  }

 private:
  bool isShown_ = false;
};

}  // namespace tools
