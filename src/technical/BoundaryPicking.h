// Waits for a click between lines, and outlines the region there.
#pragma once

#include "base/Result.h"

namespace technical {

/// The region is bounded by the objects that are selected now.
Result pickBoundary();
/// Once, before any view is made.
void initializeBoundaryPicking();

}  // namespace technical
