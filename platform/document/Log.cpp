#include "document/Log.h"

#include "document/TransactionTable.h"

std::shared_ptr<IDrawTransaction> newTransaction(ZAdadTransDoc& document,
                                                 document::Operation operation) {
  return makePooled<IDrawTransaction>(document, operation, document::transactionType(operation));
}

Result logTransaction(const std::shared_ptr<IDrawTransaction>& transaction,
                      const document::Subject& subject) {
  return subject.document().GetTransactionMgr()->Log(transaction, subject);
}

namespace document {

Result log(const Subject& subject, Operation operation) {
  return logTransaction(newTransaction(subject.document(), operation), subject);
}

}  // namespace document
