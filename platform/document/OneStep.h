// Several operations as one step of the history.
#pragma once

#include <functional>

#include "document/ZAdadTransDoc.h"

namespace document {

/// What `operations()` logs is undone together; when it answers a failure or throws, none of it has
/// happened.
Result allOrNothing(ZAdadTransDoc& document, const std::function<Result()>& operations);

}  // namespace document
