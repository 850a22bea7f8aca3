// Clones and their masters that were copied or cut, and come back into the same drawing.
#pragma once

#include <vector>

#include "document/Draft.h"

namespace document {

/// For copies of what a drawing had before: clones go on following their masters, if these are
/// still there, and masters that `wereCut` have their clones again.
/// What follows nothing any more is taken from the copies.
void followMasters(Draft& draft, std::vector<NodeId>& copies, const Version& before,
                   const std::vector<NodeId>& originals, bool wereCut);

}  // namespace document
