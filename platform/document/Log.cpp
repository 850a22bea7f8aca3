#include "document/Log.h"

#include "document/TransactionTable.h"
#include "names/texts/operations.h"

std::shared_ptr<IDrawTransaction> TRACreateTransaction(ZAdadTransDoc& document, int type) {
  const auto* row = document::transactionType(type);
  return row ? std::make_shared<IDrawTransaction>(document, *row) : nullptr;
}

Result TRALogTransaction(const std::shared_ptr<IDrawTransaction>& transaction,
                         const document::Subject& subject) {
  return subject.document().GetTransactionMgr()->Log(transaction, subject);
}

namespace document {

Result log(const Subject& subject, int type, int id) {
  const auto transaction = TRACreateTransaction(subject.document(), type);
  if (!transaction) return refused(texts::operationUnknown);
  if (id != 0) transaction->SetTransactionID(id);
  return TRALogTransaction(transaction, subject);
}

}  // namespace document
