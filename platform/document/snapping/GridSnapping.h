// What keeps things to the grid while they are drawn or dragged.
#pragma once

#include "document/snapping/SnapFinder.h"

namespace document {

bool isOnGrid(RealPoint place, const DocumentGrid& grid, const Matrix& plane);

/// Where the pointer has to go for what it drags to lie on the grid with a corner: held somewhere
/// in its middle, a box would leave the grid otherwise. What lay there keeps to it: of a box the
/// same corner, of a hole the centre. `byLines` leads what runs as the grid does to its nearest
/// line, wherever that is crossed by others.
RealPoint placeOnGrid(const Version& version, const DocumentGrid& own, const SnapRequest& request,
                      bool byLines);

/// Whether a side or a line is dragged that runs as another one does: it is to lie on that.
bool isHeldAlong(const SnapLine& line, const SnapRequest& request);

/// Where a line of the grid that leads through a crossing meets another line: who goes there has
/// kept to the grid in one direction.
RealPoint alongGrid(RealPoint crossing, const SnapLine& line, const Matrix& plane);

}  // namespace document
