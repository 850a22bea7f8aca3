// What shows in a drawing and is no step yet: a new text, until it has letters, and words that are
// not finished. The next step that is logged takes it along. Nothing else changes a drawing without
// a step.
#pragma once

#include <functional>
#include <optional>

#include "document/Draft.h"
#include "document/WNodeHandle.h"

namespace document {

struct BegunText {
  /// Puts a text there: `add` answers it, or nothing where there can be none.
  static WNodeHandle begin(ZAdadTransDoc& document,
                           const std::function<std::optional<NodeId>(Draft& draft)>& add);
  static Result change(ZAdadTransDoc& document, const std::function<void(Draft& draft)>& change);
  /// Forgets all that is no step yet.
  static void takeBack(ZAdadTransDoc& document);
};

}  // namespace document
