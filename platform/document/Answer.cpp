#include "document/Answer.h"

#include "document/ZAdadTransDoc.h"

namespace document {

Answer::Answer(ZAdadTransDoc& document)
    : drawing_(document.key()),
      wasAnswer_(std::exchange(document.GetTransactionMgr()->open_.isAnswer, true)) {}

Answer::~Answer() {
  if (drawing_.document()) drawing_.document()->GetTransactionMgr()->open_.isAnswer = wasAnswer_;
}

}  // namespace document
