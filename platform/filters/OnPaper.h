// What a page shows without having it: the grid.
#pragma once

#include "document/Draft.h"

namespace filters {

/// One that is printed becomes lines.
void drawGrid(document::Draft& draft);

}  // namespace filters
