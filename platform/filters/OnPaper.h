// What a page shows without having it: objects of the desktop around it, and the grid.
#pragma once

#include "document/Draft.h"

namespace filters {

/// What was put from the desktop onto the paper belongs to the active page, and to no other.
void takeFromDesktop(document::Draft& draft);
/// One that is printed becomes lines.
void drawGrid(document::Draft& draft);

}  // namespace filters
