// Drawings as tests need them, made at once and without a step.
#pragma once

#include "document/ZAdadTransDoc.h"

struct Unlogged {
  /// What is done so belongs to the next operation that is logged.
  static Result edit(ZAdadTransDoc& document,
                     const std::function<Result(document::Draft&)>& change) {
    return document.edit(change);
  }
  static void takeBack(ZAdadTransDoc& document) {
    document.GetTransactionMgr()->TakeBackUnlogged();
  }
};
