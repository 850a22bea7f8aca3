// Several operations as one step of the history.
#pragma once

#include "document/ZAdadTransDoc.h"

namespace document {

/// What `operations()` logs is undone together; when it answers a failure, none of it has happened.
template <class Operations>
Result allOrNothing(ZAdadTransDoc& document, Operations&& operations) {
  CTransactionMgr& history = *document.GetTransactionMgr();
  history.BeginTempTrans();
  history.StartGroup();
  const Result result = operations();
  // Taking it back closes the group too.
  if (result) history.EndGroup();
  history.EndTempTrans(result.ok());
  return result;
}

}  // namespace document
