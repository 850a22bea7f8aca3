// What a step has done to a drawing, as the events of its object that macros hear.
#pragma once

#include <functional>
#include <vector>

#include "document/CTransactionMgr.h"

namespace macros {

struct DocumentNews {
  int event;
  /// Whom it concerns; none where objects are gone.
  document::NodeId node = document::noNode;
  /// How many are gone, or in which way the object was changed.
  std::int32_t number = 0;
};

/// In the order in which they are told. Only what somebody hears is looked for.
std::vector<DocumentNews> newsOf(const document::StepNews& step,
                                 const std::function<bool(int event)>& isHeard);

}  // namespace macros
