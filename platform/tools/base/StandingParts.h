// Parts that stand on a face and stick out of that, as lamps do on a door.
#pragma once

#include <span>

#include "tools/base/Ties.h"

namespace tools {

/// They are seen beside their place on the face: a lamp 15 mm from the edge of its door would be 9
/// mm away. Who measures on the plane of the face means where they stand, and so from one to
/// another that sticks out farther, or from a bore in one. Tells how far that lies from where he
/// has pointed.
double layOnFace(const document::Version& version, const Matrix& plane, std::span<End> ends);

}  // namespace tools
