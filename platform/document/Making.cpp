#include "document/Making.h"

namespace document {

Outcome<Nodes> make(const Subject& subject, Operation operation) {
  return make(subject, newTransaction(subject.document(), operation));
}

Outcome<Nodes> make(const Subject& subject, const std::shared_ptr<IDrawTransaction>& transaction) {
  if (Result done = logTransaction(transaction, subject); !done) return done;
  return transaction->result() ? subject.document().handles(*transaction->result())
                               : transaction->nodes();
}

}  // namespace document
