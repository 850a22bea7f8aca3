// Clones, their masters and parts with dimensions that were copied or cut, and come back into the
// same drawing.
#pragma once

#include <vector>

#include "document/Draft.h"

namespace document {

/// For copies of what a drawing had before: clones go on following their masters, if these are
/// still there. Masters that `wereCut` have their clones again, and parts the dimensions, callouts
/// and connectors that still end there, whichever of them were cut.
/// What follows nothing any more is taken from the copies.
void followMasters(Draft& draft, std::vector<NodeId>& copies, const Version& before,
                   const std::vector<NodeId>& originals, bool wereCut);

}  // namespace document
