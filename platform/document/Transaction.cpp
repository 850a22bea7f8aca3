#include "document/Transaction.h"

#include "document/TransactionTable.h"
#include "document/ZAdadTransDoc.h"

IDrawTransaction::IDrawTransaction(ZAdadTransDoc& document, document::Operation operation,
                                   const document::TransactionType& type)
    : operation_(operation),
      type_(type),
      anyNode_(document.handle(document::pagesRoot)),
      data_(type_.copyData ? type_.copyData(nullptr) : nullptr) {
  static const auto none = std::make_shared<const document::Nodes>();
  nodes_ = none;
}

const GUID& IDrawTransaction::dataInterface() const {
  return type_.dataInterface;
}

std::shared_ptr<IDrawTransaction> IDrawTransaction::repeated() const {
  auto again = std::make_shared<IDrawTransaction>(*GetDocument(), operation_, type_);
  if (type_.copyData) again->data_ = type_.copyData(data_.get());
  return again;
}
