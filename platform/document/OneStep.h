// Several operations as one step of the history.
#pragma once

#include "document/ZAdadTransDoc.h"

namespace document {

/// What `operations()` logs is undone together; when it answers a failure or throws, none of it has
/// happened.
template <class Operations>
Result allOrNothing(ZAdadTransDoc& document, Operations&& operations) {
  CTransactionMgr& history = *document.GetTransactionMgr();
  history.BeginTempTrans();
  history.StartGroup();
  // Taking it back closes the group too.
  Result result;
  try {
    result = operations();
  } catch (...) {
    history.EndTempTrans(false);
    throw;
  }
  if (result) history.EndGroup();
  history.EndTempTrans(result.ok());
  return result;
}

}  // namespace document
