// How builders of undoable operations make and log them.
#pragma once

#include "document/Operation.h"
#include "document/ZAdadTransDoc.h"

std::shared_ptr<IDrawTransaction> newTransaction(ZAdadTransDoc& document,
                                                 document::Operation operation);
Result logTransaction(const std::shared_ptr<IDrawTransaction>& transaction,
                      const document::Subject& subject);

namespace document {

/// Logs an operation without data.
Result log(const Subject& subject, Operation operation);

/// Logs an operation with its data, into which it writes what it gives back.
template <class Data>
Result log(const Subject& subject, std::type_identity_t<OperationWith<Data>> operation,
           Data& data) {
  const std::shared_ptr<IDrawTransaction> transaction =
      newTransaction(subject.document(), operation);
  *transaction->data<Data>() = data;
  Result result = logTransaction(transaction, subject);
  data = *transaction->data<Data>();
  return result;
}

}  // namespace document
