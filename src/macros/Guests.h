// Plug-ins and components at work, on a turn of their own (com/Turn.h). What they only answer, such
// as whether a command can be used now, needs none.
#pragma once

#include <functional>

#include "com/Turn.h"
#include "com/Unknown.h"

namespace macros {

/// Only the steps that the call makes stay of it: a group of steps that it has opened, a meter, and
/// whatever it has set for itself end with it. What it throws is a failure.
HRESULT letWork(com::MacrosTurn::Cause cause, const std::function<HRESULT()>& call);

/// Tells plug-ins what has happened, as soon as the user is at rest. What they do then they don't
/// hear of: two of them would answer each other for ever.
void tellGuests(std::function<void()> tell);

}  // namespace macros
