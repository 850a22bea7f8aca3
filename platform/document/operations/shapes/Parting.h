// One object becomes several.
#pragma once

#include "document/Step.h"
#include "geometry/Path.h"

namespace document {

/// It becomes the first of some outlines on the page, and copies in front of it the others. When
/// they are selected, the last one leads. One undoable step.
Outcome<Nodes> part(ZAdadTransDoc& document, NodeId object,
                    const std::vector<geometry::Path>& parts, Selects selects);

}  // namespace document
