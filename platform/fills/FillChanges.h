// What a user has changed in a fill, done to others of its kind.
#pragma once

#include "fills/Fill.h"

namespace fills {

/// Gives `own` what differs between two states of a fill, and leaves the rest. One of another kind
/// becomes as is wanted.
void takeOver(Fill& own, const Fill& shown, const Fill& wanted);

}  // namespace fills
