// What every macro has otherwise than the user (com/Turn.h): steps that it begins and ends itself,
// a selection anywhere in the drawing, a working folder, and panels that wait for its end.
#pragma once

#include "com/Turn.h"

namespace macros {

void borrowWhatAllNeed(com::MacrosTurn& turn);

}  // namespace macros
