#include "document/Trial.h"

namespace document {

Trial::Trial(ZAdadTransDoc& document) : drawing_(document.key()) {
  document.GetTransactionMgr()->BeginTempTrans();
}

void Trial::end(bool keeps) {
  if (std::exchange(isOver_, true) || !drawing_.document()) return;
  drawing_.document()->GetTransactionMgr()->EndTempTrans(keeps);
}

}  // namespace document
