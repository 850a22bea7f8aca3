// Where extruded bodies with round corners are measured.
#pragma once

#include <span>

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

}  // namespace tools
