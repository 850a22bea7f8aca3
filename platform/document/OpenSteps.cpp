#include "document/OpenSteps.h"

#include "document/ZAdadTransDoc.h"

namespace document {

void OpenSteps::begin(ZAdadTransDoc& document) {
  document.GetTransactionMgr()->StartGroup();
}

void OpenSteps::end(ZAdadTransDoc& document) {
  document.GetTransactionMgr()->EndGroup();
}

}  // namespace document
