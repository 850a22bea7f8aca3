// Operations that make others of their objects, and answer what stands for them now, also where
// that is not selected.
#pragma once

#include "document/Log.h"

namespace document {

Outcome<Nodes> make(const Subject& subject, Operation operation);
Outcome<Nodes> make(const Subject& subject, const std::shared_ptr<IDrawTransaction>& transaction);

template <class Data>
Outcome<Nodes> make(const Subject& subject, std::type_identity_t<OperationWith<Data>> operation,
                    const Data& data) {
  const std::shared_ptr<IDrawTransaction> transaction =
      newTransaction(subject.document(), operation);
  *transaction->data<Data>() = data;
  return make(subject, transaction);
}

}  // namespace document
