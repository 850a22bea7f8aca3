// How builders of undoable operations make and log them.
#pragma once

#include "document/ZAdadTransDoc.h"

/// Null when there is no such type.
std::shared_ptr<IDrawTransaction> TRACreateTransaction(ZAdadTransDoc& document, int type);
Result TRALogTransaction(const std::shared_ptr<IDrawTransaction>& transaction,
                         const document::Subject& subject);

namespace document {

/// Logs an operation without data.
Result log(const Subject& subject, int type, int id = 0);

/// Logs an operation with its data, into which it writes what it gives back.
template <class Data>
Result log(const Subject& subject, int type, Data& data, int id = 0) {
  const auto transaction = TRACreateTransaction(subject.document(), type);
  if (!transaction || !transaction->data<Data>()) return log(subject, type, id);
  if (id != 0) transaction->SetTransactionID(id);
  *transaction->data<Data>() = data;
  Result result = TRALogTransaction(transaction, subject);
  data = *transaction->data<Data>();
  return result;
}

}  // namespace document
