// Where extruded bodies with round corners are measured.
#pragma once

#include <span>

#include "document/Recipe.h"
#include "tools/base/Ties.h"

namespace tools {

/// Such a body is as high as the line is long along which it is seen to end. Both ends of a length
/// that lie so near to those of one are meant to be there: small round corners have other points
/// right beside them. Tells whether there is one.
bool layOnSeenEdge(const document::Version& version, std::span<End> ends, double within);

/// It is as wide as from where its sides would meet. On the left and right it is seen to end
/// somewhere on the arc between them: that means the corner, and so do the ends of a small arc and
/// the empty space beside it.
void layOnRoundCorners(const document::Version& version, std::span<End> ends, double within);

/// The line along which a rod is seen to end lies nearer to the viewer than its axis, or less near:
/// 18 mm across would read 25.46, and a tank 40 mm high 34.14. Who measures from there means the
/// place that is outermost on the plane in use. Tells whether both ends lie on the gap between two
/// columns now, which is as wide wherever these end.
bool layOnRoundSides(const document::Version& version, document::DimensionRecipe::Kind kind,
                     std::span<End> ends, std::span<End> pointed, double within);

}  // namespace tools
