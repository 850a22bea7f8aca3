// What keeps things to the grid while they are drawn or dragged.
#pragma once

#include "document/snapping/SnapFinder.h"

namespace document {

/// Where the pointer has to go for what it drags to lie on the grid: with the centre or the corner
/// that lay there, else with the nearest corner. Held anywhere else, a box would leave the grid.
RealPoint placeOnGrid(const Version& version, const DocumentGrid& own, const SnapRequest& request);

/// Whether a dragged box is held by a side that runs as a line does: it is to lie on that.
bool isHeldAlong(const SnapLine& line, const SnapRequest& request);

/// Whether it is held by any side or its centre. A line that this only crosses is not meant: the
/// grid is.
bool isHeldBySideOrCentre(const SnapRequest& request);

}  // namespace document
