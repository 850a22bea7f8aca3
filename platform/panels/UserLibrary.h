// Keeps the arrowheads, line styles and hatches that the user has added from start to start.
#pragma once

#include "base/Result.h"

namespace panels {

/// A damaged file is kept aside; what comes with the program stands in for it.
void loadUserLibrary();
Result saveUserLibrary();

}  // namespace panels
